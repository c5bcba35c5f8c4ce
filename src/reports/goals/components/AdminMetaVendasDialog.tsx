/*
 * Creates or edits any seller's revenue goal for a month through the shared record dialog. The
 * caller decides who may be picked; the month comes from outside the form and is added only when
 * the values become columns.
 */
import type { DialogState } from '@/kit/dialogs/dialogState';
import { RecordDialog } from '@/kit/records/RecordDialog';
import type { LoginId } from '@/shared/ids';
import { adminMetasVendas, type MetaVendas } from '../data/goals';
import type { GoalMonth } from '../rules/goalMonth';
import { revenueField } from './goalFields';
import { sellerField } from './MetaProdutoDialog';

type Values = { vendedor_id: LoginId | null; valor_meta: number | null };

type Props = DialogState & {
  month: GoalMonth;
  editing: MetaVendas | null;
  /** Those who may get a goal; one who has it already is offered only with it. */
  vendedores: { value: string; label: string }[];
};

/**
 * The `!` marks rest on both fields being filled in before `toColumns` runs; null is only their
 * starting value. A field made optional here would send null as a column.
 */
export const AdminMetaVendasDialog = ({ month, editing, vendedores, ...state }: Props) => (
  <RecordDialog
    {...state}
    titles={['Nova Meta de Vendas', 'Editar Meta de Vendas']}
    submitLabels={['Salvar', 'Salvar']}
    fields={[sellerField(vendedores), revenueField]}
    defaults={{ vendedor_id: null, valor_meta: null } as Values}
    stored={editing}
    toColumns={({ vendedor_id, valor_meta }: Values) => ({
      ...month,
      vendedor_id: vendedor_id!,
      valor_meta: valor_meta!,
    })}
    writes={adminMetasVendas}
  />
);
