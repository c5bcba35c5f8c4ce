/*
 * Writes accounts and reads what hangs on one account, its opportunities and documents. The three
 * write hooks hand useWrite a write function, the notices to show and the tables that the write
 * touches. Creation may take two inserts, first the account and then its contact, while update and
 * delete touch one row by id. Both reads filter by account and company and stay disabled while the
 * company id is empty.
 */
import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import { deleteRow, insertRow, updateRow } from '@/backend/rowWrites';
import { useWrite } from '@/backend/useWrite';
import { notice } from '@/shared/notices';
import { useCrmCompanyId } from '../../data/catalogs';
import type { AccountColumns } from '../rules/accountForm';

export function useCreateCrmAccount() {
  const company_id = useCrmCompanyId();
  return useWrite({
    // The contact is split off because it belongs to another table; what remains in account is the
    // row for crm_accounts.
    write: async ({ contact, ...account }: AccountColumns & { id: string }, ids) => {
      // Stops before the first insert, so no account is written without a company.
      if (!company_id) throw new Error('Empresa não encontrada');
      const created = await insertRow('crm_accounts', { ...account, company_id });
      if (contact) {
        try {
          // Runs after the account insert because the contact needs created.id as its account_id.
          await insertRow('crm_contacts', { ...contact, id: ids(), company_id, account_id: created.id });
          notice.success('Contato criado com sucesso!');
        } catch (error) {
          console.error('Erro ao criar contato:', error);
          // The error goes no further than here, since the account already stands; rethrowing
          // would report the whole creation as failed.
          notice.error('Conta criada, mas erro ao criar contato');
        }
      }
      return created;
    },
    success: 'Conta criada com sucesso!',
    failure: 'Erro ao criar conta',
    changes: ['crm_accounts', 'crm_contacts'],
  });
}

export const useUpdateCrmAccount = () =>
  useWrite({
    // accountColumns may add a contact, which is no column of crm_accounts, so it is dropped here
    // and an update never writes one.
    write: ({ id, contact: _, ...changes }: Partial<AccountColumns> & { id: string }) =>
      updateRow('crm_accounts', id, changes),
    success: 'Conta atualizada com sucesso!',
    failure: 'Erro ao atualizar conta',
    changes: ['crm_accounts'],
  });

export const useDeleteCrmAccount = () =>
  useWrite({
    write: (id: string) => deleteRow('crm_accounts', id),
    success: 'Conta excluída com sucesso!',
    failure: 'Erro ao excluir conta',
    changes: ['crm_accounts', 'crm_contacts', 'crm_opportunities'],
  });

export function useCrmAccountOpportunities(accountId: string) {
  const companyId = useCrmCompanyId();
  return useQuery({
    queryKey: ['crm-account-opportunities', accountId],
    reads: ['crm_opportunities', 'crm_pipeline_stages'],
    enabled: companyId !== '',
    // Newest first, with id settling rows of the same created_at so that their order stays the
    // same between reads.
    queryFn: async () =>
      dataOrThrow(
        await supabase
          .from('crm_opportunities')
          .select('*, stage:crm_pipeline_stages(id, name, color)')
          .eq('account_id', accountId)
          .eq('company_id', companyId)
          .order('created_at', { ascending: false })
          .order('id'),
      ),
  });
}

export function useCrmAccountDocuments(accountId: string) {
  const companyId = useCrmCompanyId();
  return useQuery({
    queryKey: ['crm-documents', companyId, accountId],
    reads: ['crm_documents'],
    enabled: companyId !== '',
    queryFn: async () =>
      dataOrThrow(
        await supabase
          .from('crm_documents')
          .select('*')
          .eq('account_id', accountId)
          .eq('company_id', companyId)
          .order('created_at', { ascending: false })
          .order('id'),
      ),
  });
}
