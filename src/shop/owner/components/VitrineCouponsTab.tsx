/*
 * Lists the coupons of a shop and edits them in a dialog. A card tells the code, the discount and
 * the limits, and is dimmed once the coupon has expired or is used up, even if its switch is on.
 * In the form, the type of discount decides whether a percentage, an amount or no value is asked
 * for. The code is put in capitals while typing and once more on saving, where it is also trimmed.
 */
import { Badge } from '@mantine/core';
import { IconTicket } from '@tabler/icons-react';
import type { DialogState } from '@/kit/dialogs/dialogState';
import { CopyTextButton } from '@/kit/marks/CopyTextButton';
import { RecordDialog } from '@/kit/records/RecordDialog';
import { RecordFields } from '@/kit/records/RecordFields';
import { formatDate } from '@/shared/dates';
import type { RecordField } from '@/shared/recordForm';
import { joinFilled } from '@/shared/text';
import { priceTag } from '../../rules/markup';
import { dayOf, isOver, isUsedUp } from '../../rules/promotions';
import { type Coupon, couponWrites, useCoupons } from '../data/promotions';
import { dateFields, periodColumns, withDays } from '../rules/period';
import { CardText, CardTitle, PromotionList } from './PromotionList';
import styles from './Promotions.module.css';

export function VitrineCouponsTab({ vitrineId }: { vitrineId: string }) {
  const coupons = useCoupons(vitrineId);
  const remove = couponWrites.useDelete();
  // Expiry and use are judged apart, so a card can carry both red badges. A minimum order of 0 and
  // a missing or zero limit of uses are left out of the text line.
  return (
    <PromotionList
      table="vitrine_cupons"
      query={coupons}
      description="Cupons de desconto para seus clientes"
      newLabel="Novo cupom"
      empty={{ icon: IconTicket, title: 'Nenhum cupom criado', newLabel: 'Criar cupom' }}
      nameOf={({ codigo }) => codigo}
      isSpent={(coupon) => isOver(coupon) || isUsedUp(coupon)}
      renderRow={(coupon) => (
        <>
          <CardTitle title={<span className={styles.code}>{coupon.codigo}</span>}>
            <Badge>{discountText(coupon)}</Badge>
            {isOver(coupon) && <Badge color="red">Expirado</Badge>}
            {isUsedUp(coupon) && <Badge color="red">Esgotado</Badge>}
          </CardTitle>
          <CardText>
            {joinFilled(
              [
                coupon.valor_minimo_pedido > 0 && `Mín: ${priceTag(coupon.valor_minimo_pedido)}`,
                !!coupon.limite_uso && `Usos: ${coupon.usos_realizados}/${coupon.limite_uso}`,
                coupon.data_fim && `Até:\u00a0${formatDate(dayOf(coupon.data_fim))}`,
              ],
              ' · ',
            )}
          </CardText>
        </>
      )}
      rowActions={({ codigo }) => (
        <CopyTextButton text={codigo} label={`Copiar ${codigo}`} success="Código copiado!" />
      )}
      onRemove={(id) => remove.mutate(id)}
      dialog={(state) => <CouponDialog vitrineId={vitrineId} {...state} />}
    />
  );
}

/**
 * The sign comes before the number: 10 percent reads "% 10" and a fixed 20 reads "R$ 20". Free
 * shipping has no number to show, so its value is ignored.
 */
const discountText = ({ tipo_desconto, valor_desconto }: Coupon) =>
  tipo_desconto === 'frete_gratis'
    ? 'Frete Grátis'
    : `${tipo_desconto === 'percentual' ? '%' : 'R$'} ${valor_desconto}`;

/**
 * A null limit of uses stands for unlimited, and null dates leave the period open. The casts keep
 * Values wide enough for what is typed later.
 */
const newCoupon = {
  codigo: '',
  tipo_desconto: 'percentual' as string,
  valor_desconto: null as number | null,
  valor_minimo_pedido: null as number | null,
  limite_uso: null as number | null,
  data_inicio: null as string | null,
  data_fim: null as string | null,
};
type Values = typeof newCoupon;

/**
 * Stands on its own because the dialog both draws it and gets it as the field to check.
 */
const code: RecordField<Values> = {
  name: 'codigo',
  label: 'Código do cupom',
  kind: 'text',
  placeholder: 'PROMO10',
  required: true,
};
const kind: RecordField<Values> = {
  name: 'tipo_desconto',
  label: 'Tipo de desconto',
  kind: 'choice',
  options: [
    { value: 'percentual', label: 'Percentual (%)' },
    { value: 'valor_fixo', label: 'Valor fixo (R$)' },
    { value: 'frete_gratis', label: 'Frete grátis' },
  ],
};
/**
 * Shared by the two fields below, which fill the same column. A 10 typed as a percentage is
 * therefore still there as an amount of 10 after the type is changed. The const assertion keeps
 * the name a literal, as RecordField needs one of the form's own keys.
 */
const value = { name: 'valor_desconto', label: 'Valor do desconto', required: true } as const;
const percent: RecordField<Values> = { ...value, kind: 'percent', placeholder: '10' };
const amount: RecordField<Values> = { ...value, kind: 'money', placeholder: '20,00' };
const terms: readonly RecordField<Values>[] = [
  { name: 'valor_minimo_pedido', label: 'Valor mínimo do pedido', kind: 'money' },
  {
    name: 'limite_uso',
    label: 'Limite de usos (vazio = ilimitado)',
    kind: 'whole',
    min: 0,
    placeholder: '100',
  },
  ...dateFields,
];

/**
 * The period columns have to follow the spread to replace the form's dates. A code typed as "
 * promo10 " is stored as "PROMO10". The missing value of a free shipping coupon becomes 0, as does
 * an empty minimum order, but an empty limit of uses stays null, because that means unlimited.
 */
const toColumns = (vitrineId: string) => (values: Values) => ({
  ...values,
  ...periodColumns(values),
  vitrine_id: vitrineId,
  codigo: values.codigo.trim().toUpperCase(),
  valor_desconto: values.valor_desconto ?? 0,
  valor_minimo_pedido: values.valor_minimo_pedido ?? 0,
});

type Props = DialogState & { vitrineId: string; editing: Coupon | null };

/**
 * onChange is taken out of the form's props so that the wrapped one can take its place. It puts a
 * changed code in capitals at once and passes on changes to other fields untouched; the check for
 * undefined tells the two apart, so that an emptied code still counts as a change.
 */
const CouponDialog = ({ vitrineId, editing, ...state }: Props) => (
  <RecordDialog
    {...state}
    titles={['Novo Cupom', 'Editar Cupom']}
    fields={[]}
    checkedFields={[code]}
    defaults={newCoupon}
    stored={editing}
    toValues={withDays}
    toColumns={toColumns(vitrineId)}
    writes={couponWrites}
  >
    {({ onChange, ...form }) => (
      <RecordFields
        {...form}
        fields={[
          code,
          kind,
          ...(form.values.tipo_desconto === 'frete_gratis'
            ? []
            : [form.values.tipo_desconto === 'percentual' ? percent : amount]),
          ...terms,
        ]}
        onChange={(changes) =>
          onChange(
            changes.codigo === undefined ? changes : { ...changes, codigo: changes.codigo.toUpperCase() },
          )
        }
      />
    )}
  </RecordDialog>
);
