/*
 * Reads the logins of the company and holds the writes that change them. Profiles and roles are
 * joined here into one record per login, which the table and the dialogs share. Status, approval
 * and roles are written straight to their tables, whereas creating a login, inviting, and changing
 * name, address or password go through server functions. Queries name the tables they read and
 * writes name those they change, so a new write has to list all tables it touches.
 */
import { callFunction } from '@/backend/callFunction';
import { dataOrThrow, supabase } from '@/backend/client';
import { overStored } from '@/backend/overNewest';
import { useQuery } from '@/backend/queries';
import { changeRows, updateRow } from '@/backend/rowWrites';
import { useWrite } from '@/backend/useWrite';
import { groupBy } from '@/shared/groupBy';

/** A login of the company. Only a stored `false` means waiting or switched off. */
export type AdminUsuario = {
  /**
   * The id of the profile, which is also the user_id under which the roles are stored.
   */
  id: string;
  email: string | null;
  nome: string;
  created_at: string;
  /**
   * Null is possible here and in aprovado, so code that tests for truth treats it differently from
   * code that compares with false.
   */
  ativo: boolean | null;
  aprovado: boolean | null;
  roles: string[];
};

const LIST = 'admin-usuarios';

async function fetchUsuarios(): Promise<AdminUsuario[]> {
  // The two reads do not depend on each other and run side by side. Sorting by id after nome gives
  // people of the same name a steady order.
  const [profiles, roles] = await Promise.all([
    supabase.from('profiles').select('*').order('nome').order('id'),
    supabase.from('user_roles').select('*').order('id'),
  ]);
  // Groups the roles once, so that each profile finds its own by a lookup instead of a search
  // through all of them. An error in either read rejects the whole list, so no login is shown as
  // having no roles because the roles failed to load.
  const rolesOf = groupBy(dataOrThrow(roles), ({ user_id }) => user_id);
  // A profile without roles gets an empty list and a missing name becomes an empty string, so
  // callers need no check for null on either. Two role rows, admin and user, for one id become
  // roles ['admin', 'user'].
  return dataOrThrow(profiles).map((profile) => ({
    ...profile,
    nome: profile.nome ?? '',
    roles: (rolesOf.get(profile.id) ?? []).map(({ role }) => role),
  }));
}

export const useAdminUsuarios = () =>
  useQuery({
    queryKey: [LIST],
    reads: ['profiles', 'user_roles'],
    // Who has signed up since is counted in the menu already.
    staleTime: 0,
    queryFn: fetchUsuarios,
  });

/**
 * Limits direct writes on a profile to the two flags; name and address take the way through a
 * server function.
 */
const updateProfile = (userId: string, changes: { ativo?: boolean; aprovado?: boolean }) =>
  updateRow('profiles', userId, changes);

export const useUpdateUsuarioStatus = () =>
  useWrite({
    write: ({ userId, ativo }: { userId: string; ativo: boolean }) => updateProfile(userId, { ativo }),
    success: {
      title: 'Status atualizado',
      description: 'O status do usuário foi atualizado com sucesso.',
    },
    failureTitle: 'Erro ao atualizar status',
    changes: ['profiles'],
  });

type RoleChange = { userId: string; role: string };

export const useAddUserRole = () =>
  useWrite({
    // Asking for the new row with single makes an insert that returns nothing an error instead of
    // a silent success.
    write: async ({ userId, role }: RoleChange) =>
      dataOrThrow(await supabase.from('user_roles').insert({ user_id: userId, role }).select('id').single()),
    success: { title: 'Papel adicionado', description: 'O papel foi adicionado ao usuário com sucesso.' },
    failureTitle: 'Erro ao adicionar papel',
    changes: ['user_roles'],
  });

export const useRemoveUserRole = () =>
  useWrite({
    // A delete that matches no row is not an error for the database. The deleted ids are therefore
    // asked back and handed to changeRows together with the number 1.
    write: ({ userId, role }: RoleChange) =>
      changeRows(supabase.from('user_roles').delete().eq('user_id', userId).eq('role', role).select('id'), 1),
    success: { title: 'Papel removido', description: 'O papel foi removido do usuário com sucesso.' },
    failureTitle: 'Erro ao remover papel',
    changes: ['user_roles'],
  });

/** Let in here, a buyer would stand before an empty app: his request names the customer that he orders for. */
async function refuseBuyer(userId: string) {
  // One pending request is enough to refuse, so the read stops at one. A request that has already
  // been decided does not stand in the way.
  const requests = dataOrThrow(
    await supabase
      .from('solicitacoes_b2b')
      .select('id')
      .eq('user_id', userId)
      .eq('status', 'pendente')
      .limit(1),
  );
  if (requests.length > 0) {
    throw new Error('Esta pessoa pediu acesso ao portal do cliente. Decida em "Solicitações B2B".');
  }
}

/** The approval stands, whatever becomes of the e-mail; the answer tells whether it went out. */
export async function approveUsuario(userId: string): Promise<{ isToldByEmail: boolean }> {
  // Has to come before the update: it throws when a request is open, and the profile is then left
  // as it was.
  await refuseBuyer(userId);
  // Stands outside the try on purpose of the result: a failed update rejects the whole call,
  // whereas a failed e-mail further down is only reported in the answer.
  await updateProfile(userId, { aprovado: true });
  try {
    await callFunction('send-approval-email', { userId });
    return { isToldByEmail: true };
  } catch (error) {
    console.error('Failed to send approval email:', error);
    return { isToldByEmail: false };
  }
}

export const useApproveUsuario = () =>
  useWrite({
    write: approveUsuario,
    // A function instead of a fixed text, because the notice depends on the answer. Without the
    // e-mail the title still reports success, and the description says that no message was sent.
    success: ({ isToldByEmail }) => ({
      title: 'Usuário aprovado',
      description: isToldByEmail
        ? 'O usuário agora pode acessar o sistema e foi notificado por email.'
        : 'O usuário agora pode acessar o sistema, mas o email de aviso não foi enviado.',
    }),
    failureTitle: 'Erro ao aprovar usuário',
    changes: ['profiles'],
  });

export type InviteRole = 'user' | 'admin';

export const useGenerateTenantInvite = () =>
  useWrite({
    // An empty address is left out of the body rather than sent as an empty string, which gives an
    // invitation that names nobody. The role is user unless the caller says otherwise.
    write: async ({ email, inviteRole = 'user' }: { email?: string; inviteRole?: InviteRole }) => {
      const answer = await callFunction<{ success?: boolean; inviteUrl?: string }>('tenant-invite', {
        ...(email ? { email } : {}),
        inviteRole,
      });
      // An answer without success or without a link counts as a failure, so the caller either gets
      // a usable link or an error.
      if (!answer?.success || !answer.inviteUrl) throw new Error('Não foi possível gerar o convite');
      return answer.inviteUrl;
    },
    changes: ['profiles', 'user_roles', 'tenant_members'],
    success: 'Link de convite gerado com sucesso',
  });

export const useCreateUsuario = () =>
  useWrite({
    // Sends the three fields as they are. A login made this way is approved at once and does not
    // join the waiting ones.
    write: (login: { email: string; nome: string; password: string }) =>
      callFunction('admin-create-user', login),
    success: 'Usuário criado com sucesso',
    changes: ['profiles', 'user_roles', 'tenant_members'],
  });

export const useUpdateUsuario = () =>
  useWrite({
    // The changes go through overStored together with a function that reads the stored name and
    // address. If nothing remains to be changed, the server is not called, and the write still
    // ends as a success.
    write: async ({ userId, changes }: { userId: string; changes: { nome?: string; email?: string } }) => {
      const merged = await overStored(changes, async () =>
        dataOrThrow(await supabase.from('profiles').select('nome, email').eq('id', userId).single()),
      );
      if (Object.keys(merged).length > 0) await callFunction('admin-update-user', { userId, ...merged });
    },
    success: 'Dados do usuário atualizados com sucesso',
    changes: ['profiles', 'user_roles', 'tenant_members'],
  });

export const useUpdatePassword = () =>
  useWrite({
    // Sets the password of another person by id; the old password is not part of the request.
    write: (change: { userId: string; newPassword: string }) => callFunction('admin-update-password', change),
    changes: ['profiles', 'user_roles', 'tenant_members'],
    success: 'Senha alterada com sucesso',
  });
