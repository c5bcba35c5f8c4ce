/*
 * Lists the expense categories a company can pick from and lets them be created, changed and
 * retired. The list joins the rows without a tenant with the company's own and shows only those
 * with ativo set. Retiring a category merely clears that flag, so the row stays for the expenses
 * that point to it.
 */
import { useTenant } from '@/access/data/TenantProvider';
import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import { insertRow, updateRow } from '@/backend/rowWrites';
import type { Insert, Update } from '@/backend/types';
import { useWrite } from '@/backend/useWrite';

/** The active ones: those that everybody has, and the company's own. */
export function useExpenseCategories() {
  const { tenantId } = useTenant();
  return useQuery({
    queryKey: ['expense-categories', tenantId],
    reads: ['expense_categories'],
    // The id breaks ties between equal ordem and nome, so the order is the same on each read.
    // Without a tenantId the query stays off, as the filter would be built with the word null.
    queryFn: async () =>
      dataOrThrow(
        await supabase
          .from('expense_categories')
          .select('*')
          .eq('ativo', true)
          .or(`tenant_id.is.null,tenant_id.eq.${tenantId}`)
          .order('ordem')
          .order('nome')
          .order('id'),
      ),
    enabled: tenantId !== null,
  });
}

const LAST_PLACE = 99;

const useCreateCategory = () => {
  const { withTenant } = useTenant();
  return useWrite({
    // The fixed fields follow the spread, so they win over any ativo or ordem that the caller
    // passes in.
    write: (category: Omit<Insert<'expense_categories'>, 'id'> & { id: string }) =>
      insertRow('expense_categories', {
        ...withTenant(category),
        id: category.id,
        ativo: true,
        ordem: LAST_PLACE,
      }),
    success: 'Categoria criada com sucesso',
    failure: 'Erro ao criar categoria',
    changes: ['expense_categories'],
  });
};

const useUpdateCategory = () =>
  useWrite({
    write: ({ id, ...changes }: Update<'expense_categories'> & { id: string }) =>
      updateRow('expense_categories', id, changes),
    success: 'Categoria atualizada',
    failure: 'Erro ao atualizar categoria',
    changes: ['expense_categories'],
  });

/** Recorded expenses keep showing it. */
export const useDeleteCategory = () =>
  useWrite({
    write: (id: string) => updateRow('expense_categories', id, { ativo: false }),
    success: 'Categoria excluída',
    failure: 'Erro ao excluir categoria',
    changes: ['expense_categories'],
  });

export const categoryWrites = { useCreate: useCreateCategory, useUpdate: useUpdateCategory };
