/*
 * Reads and writes the members of the CRM. The company's id comes first and is the key for the
 * members, which are put together from three tables; the writes name the tables they change,
 * matching the tables that the queries declare as read.
 */
import { fetchProfiles } from '@/access/data/profiles';
import { dataOrThrow, readOrNone, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import { deleteRow, insertRow, updateRow } from '@/backend/rowWrites';
import { useWrite } from '@/backend/useWrite';

/**
 * The value is what the membership stores. These roles apply within the CRM and are separate from
 * the login's roles in user_roles.
 */
export const crmMemberRoles = [
  { value: 'owner', label: 'Proprietário' },
  { value: 'admin', label: 'Administrador' },
  { value: 'supervisor', label: 'Supervisor' },
  { value: 'attendant', label: 'Atendente' },
];

/** The company's CRM, which the first visit makes. */
export const useCrmGlobalCompany = () =>
  useQuery({
    queryKey: ['crm-global-company'],
    reads: ['crm_companies', 'preparar_crm'],
    queryFn: async () => dataOrThrow(await supabase.rpc('preparar_crm')),
  });

async function fetchMembers(companyId: string) {
  // The second order by id keeps members with the same created_at in a steady sequence.
  const members = dataOrThrow(
    await supabase
      .from('crm_company_members')
      .select('id, user_id, role')
      .eq('company_id', companyId)
      .order('created_at')
      .order('id'),
  );
  const userIds = members.map(({ user_id }) => user_id);
  // Names are an extra: an empty list stands in for them, and the members still appear.
  const profiles = await readOrNone(fetchProfiles(userIds), []);
  // This read throws instead, since isAdmin decides what the question before a removal says.
  const admins = dataOrThrow(
    await supabase.from('user_roles').select('user_id').eq('role', 'admin').in('user_id', userIds),
  );
  // One result per membership: a user without a profile gets null, and one missing from admins
  // gets isAdmin false.
  return members.map((member) => ({
    ...member,
    profile: profiles.find(({ id }) => id === member.user_id) ?? null,
    isAdmin: admins.some(({ user_id }) => user_id === member.user_id),
  }));
}

/**
 * Derived from the fetch, so a column added to the select reaches the type by itself.
 */
export type CrmMember = Awaited<ReturnType<typeof fetchMembers>>[number];

export const useCrmMembers = (companyId: string | undefined) =>
  useQuery({
    queryKey: ['crm-members', companyId],
    reads: ['crm_company_members', 'profiles', 'user_roles'],
    enabled: companyId !== undefined,
    // The assertion holds because enabled keeps the query from running without an id.
    queryFn: () => fetchMembers(companyId!),
  });

type NewMember = { companyId: string; userId: string; role: string };

/** The login gets the role of the CRM first: without it the membership would open nothing. */
export const useAddCrmMember = () =>
  useWrite({
    write: async ({ companyId, userId, role }: NewMember, ids) => {
      // A login that already has the role keeps its row and causes no error. If this step fails it
      // throws, and no membership is inserted.
      dataOrThrow(
        await supabase
          .from('user_roles')
          .upsert({ user_id: userId, role: 'crm' }, { onConflict: 'user_id,role', ignoreDuplicates: true }),
      );
      return insertRow('crm_company_members', { id: ids(), company_id: companyId, user_id: userId, role });
    },
    success: 'Membro adicionado',
    failureTitle: 'Erro ao adicionar membro',
    changes: ['crm_company_members', 'user_roles'],
  });

export const useChangeCrmRole = () =>
  useWrite({
    // The id is that of the membership row; the login's own roles stay untouched.
    write: ({ id, role }: { id: string; role: string }) => updateRow('crm_company_members', id, { role }),
    success: 'Função atualizada',
    failureTitle: 'Erro ao atualizar função',
    changes: ['crm_company_members'],
  });

export const useRemoveCrmMember = () =>
  useWrite({
    write: (id: string) => deleteRow('crm_company_members', id),
    success: 'Membro removido',
    failureTitle: 'Erro ao remover membro',
    changes: ['crm_company_members'],
  });
