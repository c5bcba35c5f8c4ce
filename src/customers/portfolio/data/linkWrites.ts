/*
 * Creates, switches off and moves the links between customers and salespeople. Everything rests on
 * two steps: `activateLink` revives or inserts one link, and `endLinks` switches off the active
 * links of a customer, except one that may be kept. `moveCliente` runs them in that order, and the
 * hooks wrap these steps with messages and name `clientes_vendedores` as the table that changed.
 * The steps are separate requests, not one transaction, so a failure between them leaves the
 * earlier ones in place.
 */
import { dataOrThrow, supabase } from '@/backend/client';
import { changeRows, updateRow } from '@/backend/rowWrites';
import type { Insert } from '@/backend/types';
import { useWrite } from '@/backend/useWrite';
import { asLoginId, type VendedorId } from '@/shared/ids';

/** Gives customers to salespeople. A link in `clientes_vendedores` is switched off, never deleted. */

const ALREADY_YOURS = 'Este cliente já está vinculado a você.';

/** The id of the link that is now active, and whether it was before. */
export async function activateLink(clienteId: string, vendedorId: VendedorId) {
  // A pair may have several rows. In descending order true comes before false, so an active link
  // is preferred to one that was switched off, and the id settles ties.
  const links = dataOrThrow(
    await supabase
      .from('clientes_vendedores')
      .select('id, ativo')
      .eq('cliente_id', clienteId)
      .eq('vendedor_id', vendedorId)
      .order('ativo', { ascending: false })
      .order('id')
      .limit(1),
  );
  const [earlier] = links;
  if (earlier) {
    // An already active link is written as well, which moves its `data_vinculo` to now.
    await updateRow('clientes_vendedores', earlier.id, {
      ativo: true,
      data_vinculo: new Date().toISOString(),
    });
    // `earlier` was read before the update, so `ativo` still tells the former state.
    return { id: earlier.id, wasActive: earlier.ativo };
  }
  const link = { cliente_id: clienteId, vendedor_id: vendedorId } as Insert<'clientes_vendedores'>;
  const created = dataOrThrow(await supabase.from('clientes_vendedores').insert(link).select('id').single());
  return { id: created.id, wasActive: false };
}

async function endLinks(clienteId: string, keptId?: string) {
  const active = supabase
    .from('clientes_vendedores')
    .select('id')
    .eq('cliente_id', clienteId)
    .eq('ativo', true);
  // Without a `keptId` no id matches, and all active links of the customer are ended.
  const ended = dataOrThrow(await active).flatMap(({ id }) => (id === keptId ? [] : id));
  // Having nothing to end is a normal outcome, for instance when a customer is moved to the one
  // salesperson who already had the link.
  if (ended.length === 0) return;
  // The update returns the ids it touched, and the number of links read just before goes along as
  // the expected count.
  await changeRows(
    supabase.from('clientes_vendedores').update({ ativo: false }).in('id', ended).select('id'),
    ended.length,
  );
}

/**
 * Leaves the customer with this salesperson alone. The new link comes first: a signal lost halfway leaves one
 * salesperson too many, never a customer whom nobody serves.
 */
export async function moveCliente(clienteId: string, vendedorId: VendedorId) {
  const kept = await activateLink(clienteId, vendedorId);
  // Passing the id of the new link is what spares it; otherwise the customer would end up with no
  // active link.
  await endLinks(clienteId, kept.id);
}

/** Of the person who is signed in, whoever an administrator looks at the app as. */
export async function fetchOwnVendedorId(): Promise<VendedorId | null> {
  const { data } = await supabase.auth.getSession();
  const userId = data.session?.user.id;
  // Null stands for two cases: nobody is signed in, or the login has no row in `vendedores`. A
  // failed query throws instead.
  if (!userId) return null;
  const own = dataOrThrow(
    await supabase.from('vendedores').select('id').eq('user_id', asLoginId(userId)).maybeSingle(),
  );
  return own?.id ?? null;
}

async function linkToMe(clienteId: string) {
  const own = await fetchOwnVendedorId();
  if (!own) throw new Error('Cadastro de vendedor não encontrado. Complete seu cadastro primeiro.');
  // `activateLink` would accept an existing link and merely renew its date. This check comes first
  // so that the person is told that the customer was already theirs.
  const { data: active, error } = await supabase
    .from('clientes_vendedores')
    .select('id')
    .eq('cliente_id', clienteId)
    .eq('vendedor_id', own)
    .eq('ativo', true)
    .limit(1);
  if (error) throw new Error(error.message, { cause: error });
  if (active.length > 0) throw new Error(ALREADY_YOURS);
  try {
    await activateLink(clienteId, own);
  } catch (failure) {
    // 23505 is the Postgres code for a unique violation, looked up in the cause of the thrown
    // error. Any other failure is passed on unchanged.
    const { cause } = failure as { cause?: { code?: string } };
    // Another device of the same person was quicker.
    throw cause?.code === '23505' ? new Error(ALREADY_YOURS) : failure;
  }
}

export const useVincularCliente = () =>
  useWrite({
    write: linkToMe,
    success: { title: 'Cliente vinculado', description: 'O cliente foi adicionado à sua carteira.' },
    failureTitle: 'Erro ao vincular cliente',
    changes: ['clientes_vendedores'],
  });

export const useVincularClienteVendedor = () =>
  useWrite({
    write: ({ clienteId, vendedorId }: { clienteId: string; vendedorId: VendedorId }) =>
      activateLink(clienteId, vendedorId),
    success: { title: 'Cliente vinculado', description: 'O cliente foi adicionado à carteira do vendedor.' },
    failureTitle: 'Erro ao vincular cliente',
    changes: ['clientes_vendedores'],
  });

export const useDesvincularClienteTodos = () =>
  useWrite({
    // Called without a link to keep, so the customer is left with no salesperson.
    write: (clienteId: string) => endLinks(clienteId),
    success: { title: 'Cliente desvinculado', description: 'O cliente foi desvinculado do vendedor.' },
    failureTitle: 'Erro ao desvincular cliente',
    changes: ['clientes_vendedores'],
  });

export const useRealocarCliente = () =>
  useWrite({
    write: ({ clienteId, novoVendedorId }: { clienteId: string; novoVendedorId: VendedorId }) =>
      moveCliente(clienteId, novoVendedorId),
    success: { title: 'Cliente realocado', description: 'O cliente foi transferido para o novo vendedor.' },
    failureTitle: 'Erro ao realocar cliente',
    changes: ['clientes_vendedores'],
  });

type Move = { clienteIds: readonly string[]; vendedorId: VendedorId; onMoved?: (count: number) => void };

export function useRealocarClientes() {
  return useWrite({
    // Customers are moved one after another, and `onMoved` gets the running total after each. If
    // the second of three fails, `onMoved` has received only 1, the first stays moved and the
    // third is not tried. An empty list resolves to 0.
    write: async ({ clienteIds, vendedorId, onMoved }: Move) => {
      let moved = 0;
      for (const clienteId of clienteIds) {
        await moveCliente(clienteId, vendedorId);
        moved += 1;
        onMoved?.(moved);
      }
      return moved;
    },
    success: (count) => ({
      title: 'Realocação concluída',
      description: `${count} cliente(s) foram transferidos com sucesso.`,
    }),
    failureTitle: 'Erro na realocação',
    changes: ['clientes_vendedores'],
  });
}
