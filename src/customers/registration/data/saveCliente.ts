import { useQueryClient } from '@tanstack/react-query';
import { useTenant } from '@/access/data/TenantProvider';
import { supabase } from '@/backend/client';
import { fetchAllPages } from '@/backend/network';
import { insertRow, updateRow } from '@/backend/rowWrites';
import type { Insert, Json } from '@/backend/types';
import { useWrite } from '@/backend/useWrite';
import type { ClienteInput } from '@/customers/rules/clienteInput';
import { useOnlineStatus } from '@/offline/connection/useOnlineStatus';
import { enqueueMutation, registerInsertRemedy } from '@/offline/outbox/mutationQueue';
import { sendOrQueue } from '@/offline/outbox/sendOrQueue';
import { fetchOrReadSaved } from '@/offline/queries/fetchOrReadSaved';
import {
  type CatalogRow,
  readCatalogRow,
  readCatalogTable,
  upsertCatalogRows,
} from '@/offline/store/catalogRows';
import { getOfflineUserSnapshot } from '@/offline/store/offlineContext';
import { requestSync } from '@/offline/sync/scheduler';
import { changedColumns } from '@/shared/changedColumns';
import { errorMessageOf } from '@/shared/errors';
import { newId, type VendedorId } from '@/shared/ids';
import { notice } from '@/shared/notices';
import { refreshDeviceClientes } from '../../portfolio/data/deviceClientes';
import { fetchOwnVendedorId } from '../../portfolio/data/linkWrites';
import { type Cliente, clienteColumns } from '../../portfolio/rules/customer';
import { addressFields, contactFields, creditFields, identityFields } from '../rules/clienteForm';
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

type NewRow = Insert<'clientes'> & { id: string };

/** For where there is no signal later on. What was saved stays saved, also on a device without room. */
const keepOnDevice = (table: string, row: CatalogRow) =>
  upsertCatalogRows(table, [row]).catch((error) => console.warn('Cópia no aparelho falhou:', error));

/** The new customer belongs to whoever made it, on the device at once, too. */
async function linkToCreator({ id, tenant_id }: NewRow, isSent: boolean) {
  const linkId = newId();
  const linkTo = (vendedor_id: VendedorId) => ({ id: linkId, cliente_id: id, vendedor_id, tenant_id });
  try {
    const link = await sendOrQueue<CatalogRow | null>(
      isSent,
      async () => {
        const own = await fetchOwnVendedorId();
        return own && insertRow('clientes_vendedores', linkTo(own));
      },
      async () => {
        const own = getOfflineUserSnapshot()?.vendedor?.id;
        if (!own) return null;
        await enqueueMutation({ type: 'insert', table: 'clientes_vendedores', data: linkTo(own) });
        return { ...linkTo(own), ativo: true };
      },
    );
    if (link) await keepOnDevice('clientes_vendedores', link);
  } catch (error) {
    // Somebody was quicker, and the customer is where it belongs.
    if (/duplicate key/.test(errorMessageOf(error))) return;
    console.warn('Cliente criado sem vínculo:', error);
    notice.warning('O cliente foi salvo, mas ainda não está na sua carteira', {
      description: 'Peça a um administrador que o vincule a você.',
    });
  }
}

const takenCode = (codigo: string, cause?: unknown) =>
  new Error(`O código ${codigo} já é de outro cliente. Escolha outro.`, { cause });

/** What the device can tell at once, the backend would refuse only when the salesperson has left the door. */
async function refuseCodeOnDevice({ id, codigo }: NewRow) {
  const known = await readCatalogTable<{ id: string; codigo: string }>('clientes').catch(() => []);
  if (known.some((cliente) => cliente.codigo === codigo && cliente.id !== id)) throw takenCode(codigo);
}

/** Says whether the backend has the customer; if not, it waits on the device together with its link. */
export async function saveNewCliente(row: NewRow, isOnline: boolean): Promise<boolean> {
  const isSent = await sendOrQueue(
    isOnline,
    () => insertRow('clientes', row).then(() => true),
    async () => {
      await refuseCodeOnDevice(row);
      await enqueueMutation({ type: 'insert', table: 'clientes', data: row });
      return false;
    },
  );
  await keepOnDevice('clientes', row);
  await linkToCreator(row, isSent);
  return isSent;
}

function tellSaved(isSent: boolean) {
  if (isSent) return notice.success('Cliente cadastrado com sucesso!');
  notice.info('Cliente salvo localmente', {
    description: 'Será sincronizado quando a conexão for restaurada',
    isDone: true,
  });
  requestSync('cliente enfileirado');
}

/** The code is the only thing that two customers of a company cannot share. */
function explainTakenCode(error: unknown, codigo: string): never {
  if (!/duplicate key.*codigo/.test(errorMessageOf(error))) throw error;
  throw takenCode(codigo, error);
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
      const isSent = await saveNewCliente(row, isOnline).catch((error) =>
        explainTakenCode(error, input.codigo),
      );
      await refreshDeviceClientes(queryClient);
      tellSaved(isSent);
    },
    changes: ['clientes', 'clientes_vendedores'],
    failure: 'Erro ao cadastrar cliente',
  });
}

type Change = {
  /** As the form showed it at first. */
  cliente: Cliente;
  input: ClienteInput;
};

/** What the form left alone stays as it is: the office may have changed it since the list was read. */
export async function updateCliente({ cliente, input }: Change): Promise<Cliente> {
  const changes = changedColumns(cliente, clienteColumns(input), {
    fields: [...identityFields, ...contactFields, ...addressFields, ...creditFields],
  });
  if (Object.keys(changes).length === 0) return cliente;
  const saved = await updateRow('clientes', cliente.id, changes).catch((error) =>
    explainTakenCode(error, input.codigo),
  );
  const onDevice = await readCatalogRow<Cliente>('clientes', cliente.id).catch(() => undefined);
  if (onDevice) await keepOnDevice('clientes', { ...onDevice, ...saved });
  return saved;
}

export function useUpdateCliente() {
  const queryClient = useQueryClient();
  return useWrite({
    write: async (change: Change) => {
      const cliente = await updateCliente(change);
      await refreshDeviceClientes(queryClient);
      return cliente;
    },
    changes: ['clientes'],
    success: 'Cliente atualizado com sucesso!',
    failure: 'Erro ao atualizar cliente',
  });
}
