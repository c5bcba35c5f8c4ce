/*
 * Creates or edits one person's own revenue goal. There is no seller field: the owner is the given
 * `login`, added together with the month when the values become columns.
 */
import type { DialogState } from '@/kit/dialogs/dialogState';
import { RecordDialog } from '@/kit/records/RecordDialog';
import type { LoginId } from '@/shared/ids';
import { type MetaVendas, minhasMetasVendas } from '../data/goals';
import type { GoalMonth } from '../rules/goalMonth';
import { revenueField } from './goalFields';

/**
 * A null `meta` means a new goal. Note that `toColumns` writes `login` when editing too, so `meta`
 * has to belong to that same person.
 */
type Props = DialogState & { month: GoalMonth; login: LoginId; meta: MetaVendas | null };

/** The own revenue goal of a month. */
export const MetaVendasDialog = ({ month, login, meta, ...state }: Props) => (
  <RecordDialog
    {...state}
    titles={['Nova Meta de Faturamento', 'Editar Meta de Faturamento']}
    submitLabels={['Salvar', 'Salvar']}
    fields={[revenueField]}
    defaults={{ valor_meta: null as number | null }}
    stored={meta}
    toColumns={({ valor_meta }: { valor_meta: number | null }) => ({
      ...month,
      vendedor_id: login,
      valor_meta: valor_meta!,
    })}
    writes={minhasMetasVendas}
  />
);
