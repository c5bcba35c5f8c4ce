/*
 * Ties a salesperson's record to a login account and undoes it, through the `user_id` column of
 * `vendedores`. Linking goes from a typed email to the profile's id, past a check that no other
 * salesperson holds that id, and then to the write it shares with unlinking. The email shown for a
 * link is read back from `profiles` by that id.
 */
import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import { updateRow } from '@/backend/rowWrites';
import { useWrite } from '@/backend/useWrite';
import { asLoginId, type VendedorId } from '@/shared/ids';

export type LinkableVendedor = { id: VendedorId; nome: string; codigo: string; user_id: string | null };

/** The address of the login that a salesperson enters with; null when the stored id belongs to nobody. */
export const useLinkedEmail = (userId: string | null | undefined) =>
  useQuery({
    queryKey: ['vendedor-login-email', userId],
    reads: ['profiles'],
    enabled: Boolean(userId),
    // `enabled` keeps this from running by itself without a user id, which the cast below relies
    // on.
    queryFn: async () => {
      const answer = await supabase
        .from('profiles')
        .select('email')
        .eq('id', userId as string)
        .maybeSingle();
      return dataOrThrow(answer)?.email ?? null;
    },
  });

/**
 * A null `user_id` removes the link, so both directions share one write.
 */
const writeLogin = (id: VendedorId, user_id: string | null) =>
  updateRow('vendedores', id, { user_id } as never);

export async function linkLogin({ vendedor, email }: { vendedor: LinkableVendedor; email: string }) {
  const profile = dataOrThrow(
    await supabase.from('profiles').select('id, email').eq('email', email).maybeSingle(),
  );
  if (!profile) {
    throw new Error(
      'Usuário não encontrado com este email. Verifique se o usuário já se cadastrou no sistema.',
    );
  }
  // The salesperson's own row is left out, so linking the same login again passes and just
  // rewrites the same id.
  const holder = dataOrThrow(
    await supabase
      .from('vendedores')
      .select('id, nome')
      .eq('user_id', asLoginId(profile.id))
      .neq('id', vendedor.id)
      .maybeSingle(),
  );
  if (holder) throw new Error(`Este usuário já está vinculado ao vendedor "${holder.nome}".`);
  await writeLogin(vendedor.id, profile.id);
}

export const useLinkLogin = () =>
  useWrite({
    write: linkLogin,
    success: (_done, { vendedor, email }) => ({
      title: 'Vendedor vinculado',
      description: `O vendedor ${vendedor.nome} foi vinculado ao usuário ${email}.`,
    }),
    failure: null,
    changes: ['vendedores'],
  });

export const useUnlinkLogin = () =>
  useWrite({
    write: (vendedor: LinkableVendedor) => writeLogin(vendedor.id, null),
    success: (_done, vendedor) => ({
      title: 'Vendedor desvinculado',
      description: `O vendedor ${vendedor.nome} foi desvinculado do usuário.`,
    }),
    failure: null,
    changes: ['vendedores'],
  });
