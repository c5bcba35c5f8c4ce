/*
 * Lists the campaigns of a shop and edits them in a dialog. The list frame comes from
 * PromotionList, which opens CampaignDialog with the chosen row or with null for a new one. In the
 * form, the type of campaign decides what is asked: a banner needs only its looks and period, the
 * other types also a discount and the goods it is for. Stored rows pass through withDays on their
 * way into the form, and toColumns makes a row of the values again.
 */
import { Badge, ColorInput, SimpleGrid, Stack, TextInput } from '@mantine/core';
import { IconSpeakerphone } from '@tabler/icons-react';
import { useId } from 'react';
import type { DialogState } from '@/kit/dialogs/dialogState';
import { useMarkChanged } from '@/kit/dialogs/formChanges';
import { MultiSelectField } from '@/kit/pickers/MultiSelectField';
import { RecordDialog } from '@/kit/records/RecordDialog';
import { RecordFields, type RecordForm } from '@/kit/records/RecordFields';
import { formatDate } from '@/shared/dates';
import type { RecordField } from '@/shared/recordForm';
import { joinFilled } from '@/shared/text';
import { dayOf } from '../../rules/promotions';
import { useSoldGoods } from '../data/goods';
import { type CampaignRow, campaignWrites, useCampaigns } from '../data/promotions';
import { dateFields, periodColumns, withDays } from '../rules/period';
import { CardText, CardTitle, PromotionList } from './PromotionList';
import styles from './Promotions.module.css';

export function VitrineCampaignsTab({ vitrineId }: { vitrineId: string }) {
  const campaigns = useCampaigns(vitrineId);
  const remove = campaignWrites.useDelete();
  // The swatch previews the campaign in its own two colours: a discount of 15 reads "15%", and 0,
  // which is stored when none was typed, gives the target sign. The no-break space keeps the end
  // date on one line with its label.
  return (
    <PromotionList
      table="vitrine_campanhas"
      query={campaigns}
      description="Banners e campanhas promocionais na loja"
      newLabel="Nova campanha"
      empty={{ icon: IconSpeakerphone, title: 'Nenhuma campanha criada', newLabel: 'Criar campanha' }}
      nameOf={({ titulo }) => titulo}
      renderRow={(campaign) => (
        <>
          <CardTitle title={campaign.titulo}>
            <span
              className={styles.swatch}
              style={{ background: campaign.cor_fundo, color: campaign.cor_texto }}
            >
              {campaign.desconto_percentual > 0 ? `${campaign.desconto_percentual}%` : '🎯'}
            </span>
            <Badge variant="outline" color="gray">
              {campaign.tipo}
            </Badge>
          </CardTitle>
          <CardText>
            {joinFilled(
              [
                campaign.categoria_filtro && `Cat: ${campaign.categoria_filtro}`,
                campaign.data_fim && `Até:\u00a0${formatDate(dayOf(campaign.data_fim))}`,
              ],
              ' · ',
            )}
          </CardText>
        </>
      )}
      onRemove={(id) => remove.mutate(id)}
      dialog={(state) => <CampaignDialog vitrineId={vitrineId} {...state} />}
    />
  );
}

/**
 * Gives the starting values of a new campaign and, through Values, the type of the whole form.
 * Optional entries start as null and need their casts, or the type would allow nothing but null.
 */
const newCampaign = {
  titulo: '',
  descricao: null as string | null,
  banner_url: null as string | null,
  altura_banner: 'grande',
  cor_fundo: '#FF4444',
  cor_texto: '#FFFFFF',
  tipo: 'banner',
  desconto_percentual: null as number | null,
  categoria_filtro: null as string | null,
  produto_ids: [] as string[],
  data_inicio: null as string | null,
  data_fim: null as string | null,
  ordem: 0 as number | null,
};
type Values = typeof newCampaign;

/**
 * Kept apart from the list below because it is used twice: drawn with the other fields there, and
 * given to the dialog as the field to check.
 */
const title: RecordField<Values> = {
  name: 'titulo',
  label: 'Título',
  kind: 'text',
  placeholder: 'Super Promoção de Verão',
  required: true,
};
const look: readonly RecordField<Values>[] = [
  title,
  { name: 'descricao', label: 'Descrição', kind: 'text', lines: 2 },
  { name: 'banner_url', label: 'URL do banner', kind: 'text', placeholder: 'https://…' },
  {
    name: 'altura_banner',
    label: 'Altura do banner',
    kind: 'choice',
    options: [
      { value: 'pequeno', label: 'Pequeno (80px)' },
      { value: 'medio', label: 'Médio (120px)' },
      { value: 'grande', label: 'Grande (160px)' },
    ],
  },
];
/**
 * The value chosen here steers the form: 'banner' hides the discount and its goods,
 * 'desconto_produto' asks for products, and 'desconto_categoria' for the name of a category.
 */
const kind: RecordField<Values> = {
  name: 'tipo',
  label: 'Tipo',
  kind: 'choice',
  options: [
    { value: 'banner', label: 'Banner visual' },
    { value: 'desconto_categoria', label: 'Desconto por categoria' },
    { value: 'desconto_produto', label: 'Desconto em produtos' },
  ],
};
/**
 * Whole percentages only, as no decimal digits are allowed.
 */
const discount: RecordField<Values> = {
  name: 'desconto_percentual',
  label: 'Desconto (%)',
  kind: 'percent',
  maxDigits: 0,
};
const terms: readonly RecordField<Values>[] = [
  ...dateFields,
  { name: 'ordem', label: 'Ordem de exibição', kind: 'whole', whenEmpty: 0 },
];

/**
 * The order counts: the columns from periodColumns come after the spread values and so replace the
 * dates as the form holds them. Texts use || so that an emptied field is stored as null and not as
 * an empty string; numbers use ?? so that only a missing one is replaced by 0.
 */
const toColumns = (vitrineId: string) => (values: Values) => ({
  ...values,
  ...periodColumns(values),
  vitrine_id: vitrineId,
  descricao: values.descricao || null,
  banner_url: values.banner_url || null,
  categoria_filtro: values.categoria_filtro || null,
  desconto_percentual: values.desconto_percentual ?? 0,
  ordem: values.ordem ?? 0,
});

type Props = DialogState & { vitrineId: string; editing: CampaignRow | null };

/**
 * The fields are drawn by the children, since the colour inputs and the goods stand between them.
 * withDays and periodColumns belong together: one prepares the dates of a stored row for the form,
 * the other prepares them for storing, so a change to one has to be matched in the other.
 */
const CampaignDialog = ({ vitrineId, editing, ...state }: Props) => (
  <RecordDialog
    {...state}
    titles={['Nova Campanha', 'Editar Campanha']}
    fields={[]}
    checkedFields={[title]}
    defaults={newCampaign}
    stored={editing}
    toValues={withDays}
    toColumns={toColumns(vitrineId)}
    writes={campaignWrites}
  >
    {(form) => (
      <Stack>
        <RecordFields fields={look} {...form} />
        <SimpleGrid cols={2}>
          <ColorInput
            label="Cor de fundo"
            value={form.values.cor_fundo}
            onChange={(cor_fundo) => form.onChange({ cor_fundo })}
          />
          <ColorInput
            label="Cor do texto"
            value={form.values.cor_texto}
            onChange={(cor_texto) => form.onChange({ cor_texto })}
          />
        </SimpleGrid>
        <RecordFields fields={form.values.tipo === 'banner' ? [kind] : [kind, discount]} {...form} />
        {form.values.tipo !== 'banner' && <DiscountedGoods vitrineId={vitrineId} {...form} />}
        <RecordFields fields={terms} {...form} />
      </Stack>
    )}
  </RecordDialog>
);

/** What the discount is for: a category by its name, or chosen products. */
function DiscountedGoods({ vitrineId, values, onChange }: RecordForm<Values> & Pick<Props, 'vitrineId'>) {
  // All hooks run before the early return below, because React needs them in the same order on
  // every render, also after the type has been changed.
  const goods = useSoldGoods(vitrineId);
  const markChanged = useMarkChanged();
  // Ties the input to its own datalist by an id that is unique on the page.
  const listId = useId();
  // The dialog does not draw this component for a banner, so what remains after this branch is the
  // discount by category.
  if (values.tipo === 'desconto_produto') {
    return (
      <MultiSelectField
        label="Produtos"
        placeholder="Selecionar produtos..."
        query={goods}
        toOption={({ id, nome }) => ({ value: id, label: nome })}
        value={values.produto_ids}
        onChange={(produto_ids) => onChange({ produto_ids })}
      />
    );
  }
  // Goods without a category add nothing, and the set keeps each name once: 'Bebidas', null,
  // 'Bebidas' gives one suggestion. While the goods are loading the set is empty, but a name can
  // be typed all the same, since the datalist only suggests.
  const categories = new Set(goods.data?.flatMap(({ categoria }) => categoria ?? []));
  return (
    <>
      <TextInput
        label="Categoria"
        placeholder="Nome da categoria"
        list={listId}
        value={values.categoria_filtro ?? ''}
        onChange={(event) => {
          // A plain Mantine input knows nothing of the dialog around it, so the form is marked as
          // changed by hand.
          markChanged();
          onChange({ categoria_filtro: event.currentTarget.value });
        }}
      />
      <datalist id={listId}>
        {[...categories].map((category) => (
          <option key={category} value={category} />
        ))}
      </datalist>
    </>
  );
}
