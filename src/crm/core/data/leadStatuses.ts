/*
 * Creates, changes and retires the lead statuses of a company. The three hooks hand useWrite their
 * write, the messages for success and failure, and the table that changes. Creating takes two
 * steps, reading the highest place in use and then inserting behind it; the other two are plain
 * updates by id, and removing is one of them.
 */
import { dataOrThrow, supabase } from '@/backend/client';
import { insertRow, updateRow } from '@/backend/rowWrites';
import { useWrite } from '@/backend/useWrite';

type Label = { nome: string; cor: string };
const changes = ['crm_lead_statuses'] as const;

/** After all others, the removed ones included: their places are never given away. */
export async function createLeadStatus({
  company_id,
  ...status
}: Label & { id: string; company_id: string }) {
  // With 4 as the highest ordem the new status gets 5; in a company without any it gets 0. The
  // status's own id is left out, so running the same creation again does not count a row it has
  // already stored.
  const [last] = dataOrThrow(
    await supabase
      .from('crm_lead_statuses')
      .select('ordem')
      .eq('company_id', company_id)
      .neq('id', status.id)
      .order('ordem', { ascending: false })
      .order('id')
      .limit(1),
  );
  return insertRow('crm_lead_statuses', { ...status, company_id, ordem: last ? last.ordem + 1 : 0 });
}

export const useCreateCrmLeadStatus = () =>
  useWrite({
    write: (status: Label & { company_id: string }, ids) => createLeadStatus({ ...status, id: ids() }),
    success: 'Status criado com sucesso!',
    failure: 'Erro ao criar status',
    changes,
  });

export const useUpdateCrmLeadStatus = () =>
  useWrite({
    // Takes the id apart from the label, so only the fields that were passed are written.
    write: ({ id, ...label }: Partial<Label> & { id: string }) => updateRow('crm_lead_statuses', id, label),
    success: 'Status atualizado!',
    failure: 'Erro ao atualizar status',
    changes,
  });

/** It stays in the table: deals that carry it keep it until they get another one. */
export const useDeleteCrmLeadStatus = () =>
  useWrite({
    write: (id: string) => updateRow('crm_lead_statuses', id, { ativo: false }),
    success: 'Status removido!',
    failure: 'Erro ao remover status',
    changes,
  });
