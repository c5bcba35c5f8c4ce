import { type QueryClient, useQueryClient } from '@tanstack/react-query';
import { useTenant } from '@/access/data/TenantProvider';
import { supabase } from '@/backend/client';
import { fetchAllPages } from '@/backend/network';
import { insertRow, updateRow } from '@/backend/rowWrites';
import type { Insert, Json } from '@/backend/types';
import { useWrite } from '@/backend/useWrite';
import { isOfflineNow } from '@/offline/connection/monitor';
import { useOnlineStatus } from '@/offline/connection/useOnlineStatus';
import { enqueueMutation, registerInsertRemedy } from '@/offline/outbox/mutationQueue';
import { fetchOrReadSaved } from '@/offline/queries/fetchOrReadSaved';
import { readCatalogTable, upsertCatalogRows } from '@/offline/store/catalogRows';
import { getOfflineUserSnapshot } from '@/offline/store/offlineContext';
import { requestSync } from '@/offline/sync/scheduler';
import { newId } from '@/shared/ids';
import { notice } from '@/shared/notices';
import { refreshDeviceClientes } from '../../portfolio/data/deviceClientes';
import { activateLink, fetchOwnVendedorId } from '../../portfolio/data/linkWrites';
import { type Cliente, type ClienteInput, clienteColumns } from '../../portfolio/rules/customer';
import { isProposedCodigo, nextClienteCodigo } from '../rules/nextCode';

/** The code to propose for a new customer; offline from those on the device. */
export async function proposeClienteCodigo(): Promise<string> {
  try {
    const rows = await fetchOrReadSaved(
      () =>
        fetchAllPages((from, to) =>
          supabase.from('clientes').select('codigo').like('codigo', 'CLI%').order('id').range(from, to),
        ),
      () => readCatalogTable<{ codigo: string }>('clientes'),
    );
    return nextClienteCodigo(rows.map(({ codigo }) => codigo));
  } catch {
    return nextClienteCodigo([]);
  }
}

// Without signal a device knows only its own portfolio: the code that it proposed may be somebody else's by now.
registerInsertRemedy('clientes', async (row, refusal) => {
  if (!/duplicate key.*codigo/.test(refusal) || !isProposedCodigo(row.codigo)) return null;
  const renumbered = { ...row, codigo: await proposeClienteCodigo() };
  await upsertCatalogRows('clientes', [renumbered as unknown as { id: string }]);
  return renumbered;
});

/** Not waited for: a long list reads page after page, and the dialog that saved is to close at once. */
export function invalidateClientesQueries(queryClient: QueryClient) {
  for (const head of ['clientes', 'clientes-infinite', 'clientes-vinculados']) {
    void queryClient.invalidateQueries({ queryKey: [head] });
  }
}

type NewRow = Insert<'clientes'> & { id: string };

/** The new customer belongs to whoever made it. */
async function linkToCreator(clienteId: string) {
  try {
    const own = await fetchOwnVendedorId();
    if (own) await activateLink(clienteId, own);
  } catch (error) {
    console.warn('Cliente criado sem vínculo:', error);
    notice.warning('O cliente foi salvo, mas ainda não está na sua carteira', {
      description: 'Vincule-o pela lista de clientes.',
    });
  }
}

/** Customer and link wait on the device together, and stand in its list at once. */
async function queueCliente(row: NewRow): Promise<Cliente> {
  await enqueueMutation({ type: 'insert', table: 'clientes', data: row });
  await upsertCatalogRows('clientes', [row]);
  const vendedorId = getOfflineUserSnapshot()?.vendedor?.id;
  if (vendedorId) {
    const link = { id: newId(), cliente_id: row.id, vendedor_id: vendedorId, tenant_id: row.tenant_id };
    await enqueueMutation({ type: 'insert', table: 'clientes_vendedores', data: link });
    await upsertCatalogRows('clientes_vendedores', [{ ...link, ativo: true } as { id: string }]);
  }
  notice.info('Cliente salvo localmente', {
    description: 'Será sincronizado quando a conexão for restaurada',
  });
  requestSync('cliente enfileirado');
  return row as unknown as Cliente;
}

type Creation = {
  /** Made once for each new customer, before the first attempt to save it. */
  id: string;
  input: ClienteInput;
  camposCustom?: Record<string, Json>;
};

export function useCreateCliente() {
  const { withTenant } = useTenant();
  const { isOnline } = useOnlineStatus();
  const queryClient = useQueryClient();
  return useWrite({
    write: async ({ id, input, camposCustom }: Creation) => {
      const row = withTenant({
        id,
        ...clienteColumns(input),
        status: 'ativo',
        ...(camposCustom && { campos_custom: camposCustom }),
      }) as NewRow;
      const cliente = isOnline ? await insertRow('clientes', row) : await queueCliente(row);
      if (isOnline) await linkToCreator(cliente.id);
      else await refreshDeviceClientes(queryClient);
      invalidateClientesQueries(queryClient);
      return cliente;
    },
    success: () => (isOfflineNow() ? null : 'Cliente cadastrado com sucesso!'),
    failure: 'Erro ao cadastrar cliente',
  });
}

export function useUpdateCliente() {
  const queryClient = useQueryClient();
  return useWrite({
    write: async ({ id, input }: { id: string; input: ClienteInput }) => {
      const cliente = await updateRow('clientes', id, clienteColumns(input));
      invalidateClientesQueries(queryClient);
      return cliente;
    },
    success: 'Cliente atualizado com sucesso!',
    failure: 'Erro ao atualizar cliente',
  });
}
