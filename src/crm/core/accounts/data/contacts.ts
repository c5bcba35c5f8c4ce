import { deleteRow, insertRow, updateRow } from '@/backend/rowWrites';
import { useWrite } from '@/backend/useWrite';
import { useCrmCompanyId } from '../../data/catalogs';
import type { ContactColumns } from '../rules/contactForm';

const changes = ['crm_contacts'] as const;

export function useCreateCrmContact() {
  const company_id = useCrmCompanyId();
  return useWrite({
    write: (contact: ContactColumns & { id: string }) =>
      insertRow('crm_contacts', { ...contact, company_id }),
    success: 'Contato criado com sucesso!',
    failure: 'Erro ao criar contato',
    changes,
  });
}

export const useUpdateCrmContact = () =>
  useWrite({
    write: ({ id, ...columns }: Partial<ContactColumns> & { id: string }) =>
      updateRow('crm_contacts', id, columns),
    success: 'Contato atualizado com sucesso!',
    failure: 'Erro ao atualizar contato',
    changes,
  });

export const useDeleteCrmContact = () =>
  useWrite({
    write: (id: string) => deleteRow('crm_contacts', id),
    success: 'Contato excluído com sucesso!',
    failure: 'Erro ao excluir contato',
    changes: [...changes, 'crm_opportunities', 'crm_activities'],
  });
