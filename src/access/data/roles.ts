import { dataOrThrow, supabase } from '@/backend/client';
import { withNetworkTimeout } from '@/backend/network';
import { queryOptions, useQuery } from '@/backend/queries';
import { fetchOrReadSaved } from '@/offline/queries/fetchOrReadSaved';
import {
  getOfflineUserSnapshot,
  loadOfflineContext,
  patchOfflineContext,
  saveOfflineContext,
} from '@/offline/store/offlineContext';
import { asLoginId, asVendedorId, type LoginId, type VendedorId } from '@/shared/ids';
import { isLeaderCargo } from '../rules/cargos';
import { useAdminSimulation } from './AdminSimulationProvider';
import { useAuth } from './AuthProvider';
import { fetchCurrentUser, fetchCurrentUserId } from './currentUser';
import { type Vendedor, vendedorColumns } from './vendedores';

export async function hasRole(userId: string, role: 'admin' | 'cliente'): Promise<boolean> {
  const answer = await supabase
    .from('user_roles')
    .select('role')
    .eq('user_id', userId)
    .eq('role', role)
    .maybeSingle();
  return dataOrThrow(answer) !== null;
}

async function askIsAdmin(): Promise<boolean> {
  const userId = await fetchCurrentUserId();
  const isAdmin = await hasRole(userId, 'admin');
  saveOfflineContext(userId, { isAdmin });
  return isAdmin;
}

function fetchIsAdmin(userId: string): Promise<boolean> {
  const saved = loadOfflineContext(userId)?.isAdmin;
  if (typeof saved !== 'boolean') return askIsAdmin();
  return fetchOrReadSaved(
    askIsAdmin,
    () => saved,
    () => true,
  );
}

/** The real right, also during a simulation: for guards and for the way back out of the simulation. */
export function useIsAdminRole() {
  const { user } = useAuth();
  return useQuery({
    queryKey: ['is-admin', user?.id],
    reads: ['user_roles'],
    queryFn: () => fetchIsAdmin(user!.id),
    enabled: user !== null,
  });
}

/** For menus and data: an administrator who looks through a user's eyes is none. */
export function useIsAdmin() {
  const query = useIsAdminRole();
  const { simulation } = useAdminSimulation();
  return simulation.active ? { ...query, data: false } : query;
}

export type ClienteAccess = { isCliente: boolean; clienteId: string | null };

/** Who buys for several customers comes in for the first of them, as in the backend. */
export async function fetchClienteAccess(userId: string): Promise<ClienteAccess> {
  if (!(await hasRole(userId, 'cliente'))) return { isCliente: false, clienteId: null };
  const link = dataOrThrow(
    await supabase
      .from('clientes_usuarios')
      .select('cliente_id')
      .eq('user_id', userId)
      .eq('ativo', true)
      .order('created_at')
      .order('id')
      .limit(1)
      .maybeSingle(),
  ) as { cliente_id: string } | null;
  return { isCliente: true, clienteId: link?.cliente_id ?? null };
}

/** A person who buys for one of the company's customers. */
export function useIsCliente(enabled = true) {
  const { user } = useAuth();
  const userId = user?.id;
  return useQuery({
    queryKey: ['is-cliente', userId],
    reads: ['clientes_usuarios', 'user_roles'],
    queryFn: () => fetchClienteAccess(userId!),
    enabled: enabled && userId !== undefined,
  });
}

async function fetchIsLeader(userId: LoginId): Promise<boolean> {
  if (await hasRole(userId, 'admin')) return true;
  const vendedor = dataOrThrow(
    await supabase.from('vendedores').select('cargo').eq('user_id', userId).eq('ativo', true).maybeSingle(),
  ) as { cargo: string | null } | null;
  return isLeaderCargo(vendedor?.cargo);
}

/** The signed-in person leads a team or administers the company; a simulation changes nothing here. */
export function useIsLeader() {
  const { user } = useAuth();
  const userId = user?.id;
  const { data, isLoading, refetch } = useQuery({
    queryKey: ['is-leader', userId],
    reads: ['user_roles', 'vendedores'],
    queryFn: () => fetchIsLeader(userId!),
    enabled: userId !== undefined,
  });
  return { isLeader: data ?? false, isLoading, isUnknown: data === undefined, refetch };
}

export type MeuCargo = {
  id: VendedorId;
  cargo: string | null;
  nome: string;
  codigo: string | null;
  ativo?: boolean | null;
};

/** The salesperson who signs in with this login. */
export async function fetchCargoOf(userId: LoginId): Promise<MeuCargo | null> {
  const answer = await supabase
    .from('vendedores')
    .select('id, cargo, nome, codigo, ativo')
    .eq('user_id', userId)
    .maybeSingle();
  return dataOrThrow(answer) as unknown as MeuCargo | null;
}

function fetchMeuCargo(loginId: LoginId): Promise<MeuCargo | null> {
  const saved = getOfflineUserSnapshot(loginId)?.vendedor;
  if (!saved) return askMeuCargo();
  const { id, cargo, nome, codigo } = saved;
  return fetchOrReadSaved<MeuCargo | null>(
    askMeuCargo,
    () => ({ id: asVendedorId(id), cargo, nome, codigo }),
    () => true,
  );
}

async function askMeuCargo(): Promise<MeuCargo | null> {
  const userId = await fetchCurrentUserId();
  const row = await fetchCargoOf(userId);
  if (row) {
    const { id, cargo, nome, codigo, ativo } = row;
    patchOfflineContext(userId, { vendedor: { id, cargo, nome, codigo, ativo: ativo !== false } });
  }
  return row;
}

/** The salesperson whose data the screens show: the simulated one during a simulation. */
export function useMeuCargo() {
  const { user } = useAuth();
  const { simulation } = useAdminSimulation();
  const simulatedId = simulation.userId;
  return useQuery({
    queryKey: ['meu-cargo', user?.id, simulatedId],
    reads: ['vendedores'],
    queryFn: () => (simulatedId ? fetchCargoOf(asLoginId(simulatedId)) : fetchMeuCargo(user!.id)),
    enabled: user !== null,
  });
}

export const useIsLeaderCargo = (): boolean => isLeaderCargo(useMeuCargo().data?.cargo);

/** What a device without network still knows of its salesperson. */
export type VendedorAtual = Pick<Vendedor, 'id' | 'user_id' | 'codigo' | 'nome' | 'ativo'> &
  Partial<Vendedor>;

function savedVendedor(): VendedorAtual | null {
  const snapshot = getOfflineUserSnapshot();
  if (!snapshot?.vendedor) return null;
  const { vendedor, nome, userId } = snapshot;
  return {
    id: asVendedorId(vendedor.id),
    user_id: asLoginId(userId),
    codigo: vendedor.codigo ?? '',
    nome: vendedor.nome || nome || '',
    ativo: vendedor.ativo !== false,
  };
}

const fetchVendedorAtual = () =>
  fetchOrReadSaved<VendedorAtual | null>(askVendedorAtual, savedVendedor, () => savedVendedor() !== null);

async function askVendedorAtual(): Promise<VendedorAtual | null> {
  const userId = (await fetchCurrentUser())?.id;
  if (!userId) return null;
  const row = dataOrThrow(
    await withNetworkTimeout(
      supabase.from('vendedores').select(vendedorColumns).eq('user_id', userId).maybeSingle(),
    ),
  ) as unknown as Vendedor | null;
  if (row) {
    const { id, cargo, nome, codigo, ativo } = row;
    patchOfflineContext(userId, {
      vendedor: { id, cargo: cargo || 'vendedor', nome, codigo, ativo: ativo !== false },
    });
  }
  return row;
}

export const vendedorAtualQuery = queryOptions({
  queryKey: ['vendedor-atual'],
  reads: ['vendedores'],
  queryFn: fetchVendedorAtual,
  retry: false,
  staleTime: 5 * 60_000,
});

/** The signed-in person's own salesperson record, whatever is simulated; null for people who do not sell. */
export function useVendedorAtual() {
  const { user } = useAuth();
  // Asked for nobody, "none" would still be the answer when somebody has signed in.
  return useQuery({ ...vendedorAtualQuery, enabled: user !== null });
}
