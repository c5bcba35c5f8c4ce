/*
 * Reads and changes the companies, their members and invitations through callSuperAdminFunction.
 * The queries run only while the console is open. The writes name the tables they touch in
 * `changes`, using the same table names that the queries list in `reads`. Updating a company takes
 * an extra step: the stored record is fetched first and the edit is combined with it before it is
 * sent.
 */
import type { ModulosPermitidos } from '@/access/rules/modulos';
import type { Tenant } from '@/access/rules/tenant';
import { overStored } from '@/backend/overNewest';
import { useQuery } from '@/backend/queries';
import { useWrite } from '@/backend/useWrite';
import type { TenantColumns } from '../rules/tenants';
import { callSuperAdminFunction } from './callSuperAdminFunction';
import { useIsConsoleOpen } from './consoleSession';

export type TenantMember = {
  id: string;
  role: string;
  ativo: boolean;
  profile: { nome: string | null; email: string | null } | null;
};

/** Kept in the memory alone. */
const inConsole = { meta: { secret: true }, retry: false } as const;

/**
 * Shared by the list and by the update below, which looks up a single company in it.
 */
const fetchTenants = async () => (await callSuperAdminFunction<Tenant[]>('tenants', 'GET')) ?? [];

/**
 * The key has to keep its `super-admin-` beginning, since closeConsole finds the entries to drop
 * by it.
 */
export const useSuperAdminTenants = () =>
  useQuery({
    ...inConsole,
    queryKey: ['super-admin-tenants'],
    reads: ['tenants'],
    refetchOnMount: 'always',
    enabled: useIsConsoleOpen(),
    queryFn: fetchTenants,
  });

/**
 * Accepts null so that the hook can be called before a company is chosen; the query then stays
 * disabled.
 */
export function useSuperAdminTenantMembers(tenantId: string | null) {
  const isOpen = useIsConsoleOpen();
  return useQuery({
    ...inConsole,
    queryKey: ['super-admin-tenant-members', tenantId],
    reads: ['tenant_members', 'profiles'],
    // Who has taken up an invitation since.
    staleTime: 0,
    enabled: isOpen && tenantId !== null,
    // The `!` holds because `enabled` keeps the query from running while `tenantId` is null.
    queryFn: async () =>
      (await callSuperAdminFunction<TenantMember[]>('users', 'GET', undefined, { tenant_id: tenantId! })) ??
      [],
  });
}

/**
 * The caller supplies the id of the new company along with its columns.
 */
export const useCreateTenant = () =>
  useWrite({
    write: (tenant: TenantColumns & { id: string }) => callSuperAdminFunction('tenants', 'POST', tenant),
    success: 'Tenant criado com sucesso',
    failureTitle: 'Erro ao criar tenant',
    changes: ['tenants'],
  });

/**
 * Partial, so an edit may send a few columns only; the permitted modules can be changed here but
 * are not among the columns typed for creation.
 */
type TenantChanges = Partial<TenantColumns> & { modulos_permitidos?: ModulosPermitidos };

export const useUpdateTenant = () =>
  useWrite({
    write: async ({ id, ...changes }: TenantChanges & { id: string }) => {
      // The whole list is fetched to find one record, and an unknown id gives undefined. `id` is
      // taken out of the changes beforehand and travels in the query string: `{ id: 'a', nome: 'X'
      // }` leaves `{ nome: 'X' }` to merge.
      const merged = await overStored(changes, async () =>
        (await fetchTenants()).find((tenant) => tenant.id === id),
      );
      return callSuperAdminFunction('tenants', 'PUT', merged, { id });
    },
    success: 'Tenant atualizado com sucesso',
    failureTitle: 'Erro ao atualizar tenant',
    changes: ['tenants'],
  });

export const useDeleteTenant = () =>
  useWrite({
    // The id goes in the query string, and the request has no body.
    write: (id: string) => callSuperAdminFunction('tenants', 'DELETE', undefined, { id }),
    success: 'Tenant excluído com sucesso',
    failureTitle: 'Erro ao excluir tenant',
    changes: ['tenants'],
  });

export type NewTenantUser = {
  tenant_id: string;
  nome: string;
  email: string;
  password: string;
  role: string;
  is_platform_admin: boolean;
};

export const useCreateTenantUser = () =>
  useWrite({
    // Shares its address and method with the invitation below; this body has no `action` field.
    write: (user: NewTenantUser) => callSuperAdminFunction('users', 'POST', user),
    success: 'Usuário criado com sucesso',
    failureTitle: 'Erro ao criar usuário',
    changes: ['tenant_members'],
  });

export const useRemoveTenantMember = () =>
  useWrite({
    // Both ids are sent, the membership to remove and the company it belongs to.
    write: ({ memberId, tenantId }: { memberId: string; tenantId: string }) =>
      callSuperAdminFunction('users', 'DELETE', undefined, { member_id: memberId, tenant_id: tenantId }),
    success: 'Membro removido com sucesso',
    failureTitle: 'Erro ao remover membro',
    changes: ['tenant_members'],
  });

export const useGenerateTenantInvite = () =>
  useWrite({
    // The `action` field sets this apart from creating a user. An empty email becomes undefined,
    // which JSON leaves out of the body. `changes` is empty, so no table is reported as changed,
    // and the link itself comes back as `invite_url`, which may be absent.
    write: ({ tenantId, email, role }: { tenantId: string; email: string; role: string }) =>
      callSuperAdminFunction<{ invite_url?: string }>('users', 'POST', {
        action: 'generate_invite',
        tenant_id: tenantId,
        email: email || undefined,
        role,
      }),
    success: 'Link de convite gerado com sucesso',
    failureTitle: 'Erro ao gerar convite',
    changes: [],
  });
