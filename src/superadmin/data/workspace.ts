/*
 * Binds the settings and users of one company to the workspace actions. Each hook takes the tenant
 * id and leaves the calling, the merging and the notices to the shared list and write helpers.
 * Only the settings have a query of their own here, because they are a single record and not a
 * list.
 */
import { useQuery } from '@/backend/queries';
import { callWorkspaceAction } from './callWorkspaceAction';
import { useWorkspaceList, useWorkspaceWrite } from './workspaceAccess';

export type WorkspaceConfig = {
  razao_social: string | null;
  nome_fantasia: string | null;
  email: string | null;
  telefone: string | null;
  website: string | null;
  logo_url: string | null;
  cidade: string | null;
  uf: string | null;
  cep: string | null;
  erp_integration_type: string | null;
  /**
   * Left unknown, so code that reads it must check its shape first.
   */
  erp_config: unknown;
  erp_api_url: string | null;
  erp_api_token: string | null;
  erp_status_pos_envio: string | null;
  erp_envio_intervalo_min: number | null;
};

export type WorkspaceUser = {
  id: string;
  user_id: string;
  role: string;
  ativo: boolean;
  profile: { nome: string | null; email: string | null; aprovado: boolean | null } | null;
};

/**
 * A null reply becomes an empty object, so readers may take fields from it directly; all of them
 * can be undefined.
 */
const fetchConfig = async (tenantId: string) =>
  (await callWorkspaceAction<Partial<WorkspaceConfig>>('list_config', tenantId)) ?? {};

export const useWorkspaceConfig = (tenantId: string) =>
  useQuery({
    queryKey: ['workspace-config', tenantId],
    reads: ['empresa_configuracoes'],
    meta: { secret: true },
    queryFn: () => fetchConfig(tenantId),
  });

/**
 * `stored` reads the settings again just before saving, so the edit is merged with what the server
 * holds by then and not with the cached copy.
 */
export const useUpdateWorkspaceConfig = (tenantId: string) =>
  useWorkspaceWrite<Partial<WorkspaceConfig>>(tenantId, 'update_config', {
    success: 'Configuração salva',
    changes: ['empresa_configuracoes'],
    stored: () => fetchConfig(tenantId),
  });

/**
 * Used for the list's `reads` and for the `changes` of the three user writes, which keeps them
 * matched. A table dropped here is dropped on both sides.
 */
const people = ['tenant_members', 'profiles', 'user_roles'] as const;

export const useWorkspaceUsers = (tenantId: string) =>
  useWorkspaceList<WorkspaceUser>(tenantId, {
    head: 'workspace-users',
    action: 'list_users',
    reads: people,
  });

/**
 * Takes `user_id`, unlike the next two writes, which take the row's `id` as `member_id`.
 */
export const useApproveWorkspaceUser = (tenantId: string) =>
  useWorkspaceWrite<{ user_id: string }>(tenantId, 'approve_user', {
    success: 'Usuário aprovado',
    changes: people,
  });

export const useUpdateWorkspaceUserRole = (tenantId: string) =>
  useWorkspaceWrite<{ member_id: string; role: string }>(tenantId, 'update_user_role', {
    success: 'Role atualizada',
    changes: people,
  });

export const useToggleWorkspaceUserActive = (tenantId: string) =>
  useWorkspaceWrite<{ member_id: string; ativo: boolean }>(tenantId, 'toggle_user_active', {
    // The notice follows the value that was sent, not the reply.
    success: ({ ativo }) => ({ title: ativo ? 'Usuário ativado' : 'Usuário desativado' }),
    changes: people,
  });

/**
 * Takes no input and gives no success notice or changed tables, so the caller has to act on the
 * reply, which carries `pass` or is null.
 */
export const useEnterCompany = (tenantId: string) =>
  useWorkspaceWrite<undefined, { pass: string }>(tenantId, 'enter_company', {});
