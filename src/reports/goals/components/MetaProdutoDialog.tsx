/*
 * Creates or edits a product goal, for a fixed login or for a seller picked in the dialog. The
 * form is drawn by a function of its current values, because the products on offer depend on whose
 * goal it is. Each change of person rebuilds the list and clears the chosen product. The seller
 * field is exported for the revenue goal dialog too.
 */
import { useProdutos } from '@/catalog/products/data/products';
import type { DialogState } from '@/kit/dialogs/dialogState';
import { RecordDialog } from '@/kit/records/RecordDialog';
import { RecordFields, type RecordForm } from '@/kit/records/RecordFields';
import type { LoginId } from '@/shared/ids';
import type { RecordField } from '@/shared/recordForm';
import type { adminMetasProdutos, MetaProduto } from '../data/goals';
import type { GoalMonth } from '../rules/goalMonth';
import { quantityField } from './goalFields';

type Values = { vendedor_id: LoginId | null; produto_id: string | null; quantidade_meta: number | null };

type Props = DialogState & {
  month: GoalMonth;
  meta: MetaProduto | null;
  /** The month's product goals: no product gets a second one from the same person. */
  existing: readonly MetaProduto[];
  /**
   * The caller passes the writes, so the same form serves the administration and a person's own
   * goals.
   */
  writes: typeof adminMetasProdutos;
  /** Whose goal it will be; without it the dialog asks, among `vendedores`. */
  login?: LoginId;
  vendedores?: { value: string; label: string }[];
};

/** A month's quantity of one product, for oneself or, in the administration, for anybody. */
export function MetaProdutoDialog({ month, meta, existing, writes, login, vendedores, ...state }: Props) {
  // Tied to `open`, since the dialog stays mounted while closed.
  const products = useProdutos(state.open);

  // Called with the defaults for the checked fields and with the live values for the drawn ones.
  // Both need the same set of fields, so a new field belongs in here and not in the markup.
  function fieldsOf({ vendedor_id }: Values): RecordField<Values>[] {
    // Counts only goals of the person in the form: if A has products 1 and 2 and B has 2, then A
    // is offered neither, while B is still offered 1.
    const taken = new Set(
      existing.filter((goal) => goal.vendedor_id === vendedor_id).map(({ produto_id }) => produto_id),
    );
    const choices = (products.data ?? [])
      .filter(({ id }) => !taken.has(id))
      .map(({ id, codigo, nome }) => ({ value: id, label: `${codigo} - ${nome}` }));
    // When editing, the goal's own product is in `taken` and so missing from `choices`. It is
    // therefore offered as the single option, with a general label if the product itself didn't
    // come along.
    const stored = meta && {
      value: meta.produto_id,
      label: meta.produto ? `${meta.produto.codigo} - ${meta.produto.nome}` : 'Produto',
    };
    // The seller field appears only if a list was given. With `login` the id is already in the
    // defaults and the product can be chosen at once; without it the product stays disabled until
    // a person is picked.
    return [
      ...(vendedores ? [sellerField(vendedores)] : []),
      {
        name: 'produto_id',
        label: 'Produto',
        kind: 'choice',
        required: true,
        fixed: true,
        disabled: vendedor_id === null,
        placeholder: vendedor_id === null ? 'Selecione um vendedor primeiro' : 'Selecione um produto',
        options: stored ? [stored] : choices,
        query: products,
      },
      quantityField,
    ];
  }

  const defaults: Values = { vendedor_id: login ?? null, produto_id: null, quantidade_meta: null };
  return (
    <RecordDialog
      {...state}
      titles={['Nova Meta de Produto', 'Editar Meta de Produto']}
      submitLabels={['Salvar', 'Salvar']}
      fields={[]}
      checkedFields={fieldsOf(defaults)}
      defaults={defaults}
      stored={meta}
      toColumns={({ vendedor_id, produto_id, quantidade_meta }: Values) => ({
        ...month,
        vendedor_id: vendedor_id!,
        produto_id: produto_id!,
        quantidade_meta: quantidade_meta!,
      })}
      writes={writes}
    >
      {(form: RecordForm<Values>) => (
        <RecordFields
          {...form}
          fields={fieldsOf(form.values)}
          onChange={(changes) =>
            // Another person may have a goal for the chosen product already.
            form.onChange('vendedor_id' in changes ? { ...changes, produto_id: null } : changes)
          }
        />
      )}
    </RecordDialog>
  );
}

/**
 * The placeholder tells an empty list from one not yet chosen from. `as const` keeps `name` and
 * `kind` as literal types, which lets the field fit the form of either dialog that uses it.
 */
export const sellerField = (options: { value: string; label: string }[]) =>
  ({
    name: 'vendedor_id',
    label: 'Vendedor',
    kind: 'choice',
    required: true,
    fixed: true,
    placeholder: options.length > 0 ? 'Selecione o vendedor' : 'Nenhum vendedor sem meta',
    options,
  }) as const;
