import { fetchProfiles } from '@/access/data/profiles';
import { dataOrThrow, readOrNone, supabase } from '@/backend/client';
import { fetchAllPages } from '@/backend/network';
import { useQuery } from '@/backend/queries';
import { changeRows, deleteRow, updateRow } from '@/backend/rowWrites';
import { useWrite } from '@/backend/useWrite';
import type { LoginId } from '@/shared/ids';

async function fetchLinks() {
  const links = await fetchAllPages((first, last) =>
    supabase
      .from('clientes_usuarios')
      .select('id, cliente_id, user_id, ativo, created_at, cliente:clientes(id, razao_social, codigo)')
      .order('created_at', { ascending: false })
      .order('id')
      .range(first, last),
  );
  // An access can be switched off without the address of its login.
  const profiles = await readOrNone(fetchProfiles([...new Set(links.map(({ user_id }) => user_id))]), null);
  const emails = profiles && new Map(profiles.map(({ id, email }) => [id, email]));
  return links.map((link) => ({
    ...link,
    usuario_email: emails ? (emails.get(link.user_id) ?? 'Email não encontrado') : '—',
  }));
}

export type ClienteUsuario = Awaited<ReturnType<typeof fetchLinks>>[number];

export const useClientesUsuarios = () =>
  useQuery({
    queryKey: ['clientes-usuarios'],
    reads: ['clientes', 'clientes_usuarios', 'profiles'],
    queryFn: fetchLinks,
  });

/** An administrator who also buys stays one; somebody who had left comes back without his earlier rank. */
async function letIntoCompany(tenant_id: string, user_id: string) {
  const membership = dataOrThrow(
    await supabase
      .from('tenant_members')
      .select('id, ativo')
      .eq('tenant_id', tenant_id)
      .eq('user_id', user_id)
      .maybeSingle(),
  ) as { id: string; ativo: boolean } | null;
  if (membership?.ativo) return;
  if (membership) await updateRow('tenant_members', membership.id, { ativo: true, role: 'user' });
  else dataOrThrow(await supabase.from('tenant_members').insert({ tenant_id, user_id, role: 'user' }));
}

/** Addresses are stored in small letters; phones begin them with a capital. */
const findLogin = async (email: string) =>
  dataOrThrow(
    await supabase.from('profiles').select('id').eq('email', email.trim().toLowerCase()).maybeSingle(),
  ) as { id: string } | null;

const findSalesperson = async (user_id: string) =>
  dataOrThrow(
    await supabase
      .from('vendedores')
      .select('nome')
      .eq('user_id', user_id as LoginId)
      .eq('ativo', true)
      .maybeSingle(),
  ) as { nome: string } | null;

/** The salesperson behind an address, who would find the customers' portal at the next sign-in. */
export async function findColleague(email: string): Promise<string | null> {
  const login = await findLogin(email);
  return login && ((await findSalesperson(login.id))?.nome ?? null);
}

/** The link comes last: after a failure halfway the same pair can be linked again, which completes it. */
export async function linkClienteUsuario({ clienteId, email }: { clienteId: string; email: string }) {
  const profile = await findLogin(email);
  if (!profile) throw new Error('Usuário não encontrado com este email');
  const user_id = profile.id;
  const existing = dataOrThrow(
    await supabase
      .from('clientes_usuarios')
      .select('id')
      .eq('cliente_id', clienteId)
      .eq('user_id', user_id)
      .limit(1),
  );
  if (existing.length > 0) throw new Error('Este usuário já está vinculado a este cliente');
  const { tenant_id } = dataOrThrow(
    await supabase.from('clientes').select('tenant_id').eq('id', clienteId).single(),
  );
  await letIntoCompany(tenant_id, user_id);
  dataOrThrow(
    await supabase
      .from('user_roles')
      .upsert({ user_id, role: 'cliente' }, { onConflict: 'user_id,role', ignoreDuplicates: true }),
  );
  dataOrThrow(
    await supabase
      .from('clientes_usuarios')
      .insert({ cliente_id: clienteId, user_id, ativo: true, tenant_id }),
  );
  return user_id;
}

export const useLinkClienteUsuario = () =>
  useWrite({
    write: linkClienteUsuario,
    success: { title: 'Vínculo criado', description: 'Usuário vinculado ao cliente com sucesso.' },
    failureTitle: 'Erro ao vincular',
    changes: ['clientes_usuarios', 'tenant_members', 'user_roles'],
  });

export const useToggleClienteUsuarioAtivo = () =>
  useWrite({
    write: ({ id, ativo }: { id: string; ativo: boolean }) => updateRow('clientes_usuarios', id, { ativo }),
    success: (_row, { ativo }) => ({
      title: ativo ? 'Acesso ativado' : 'Acesso desativado',
      description: `O acesso do usuário foi ${ativo ? 'ativado' : 'desativado'}.`,
    }),
    failureTitle: 'Erro',
    changes: ['clientes_usuarios'],
  });

/** Salespeople who buy for nobody any more are no customers; of others the role keeps the company's data away. */
export async function unlinkClienteUsuario({ id, user_id }: Pick<ClienteUsuario, 'id' | 'user_id'>) {
  const others = dataOrThrow(
    await supabase.from('clientes_usuarios').select('id').eq('user_id', user_id).neq('id', id).limit(1),
  );
  if (others.length === 0 && (await findSalesperson(user_id))) {
    // Gone already where an earlier try ended after this step.
    await changeRows(
      supabase.from('user_roles').delete().eq('user_id', user_id).eq('role', 'cliente').select('id'),
      'any',
    );
  }
  await deleteRow('clientes_usuarios', id);
}

export const useUnlinkClienteUsuario = () =>
  useWrite({
    write: unlinkClienteUsuario,
    success: { title: 'Vínculo removido', description: 'O vínculo foi removido com sucesso.' },
    failureTitle: 'Erro',
    changes: ['clientes_usuarios', 'user_roles'],
  });
