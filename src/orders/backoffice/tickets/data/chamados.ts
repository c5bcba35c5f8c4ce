/*
 * Reads tickets and what belongs to them from Supabase and gives them to the screens as cached
 * queries. A hook builds its cache key from its arguments, names the tables it depends on and
 * passes a function that fetches the rows, with a failed request thrown rather than shown as an
 * empty answer. The list and the detail also listen to live tables, so changes by other people
 * reach an open screen. The figures per sector and per requester come from backend functions;
 * refreshChamadosKpis just calls the backend, so its caller has to refetch them afterwards.
 */
import { keepPreviousData } from '@tanstack/react-query';
import { useAuth } from '@/access/data/AuthProvider';
import { fetchProfiles } from '@/access/data/profiles';
import { dataOrThrow, supabase } from '@/backend/client';
import { fetchAllPages } from '@/backend/network';
import { useQuery } from '@/backend/queries';
import type { Row } from '@/backend/types';
import { useLiveTable } from '@/backend/useLiveTable';
import { dateOfDay, todayKey } from '@/shared/dates';
import { type Perfil, topCausas } from '../rules/tickets';
import { CLOSED_STATUSES } from '../rules/vocabulary';

export type Chamado = Row<'chamados_operacionais'>;
export type ChamadoScope = 'todos' | 'meus' | 'meu_setor' | 'atrasados' | 'criticos';
/**
 * Absent or empty fields filter nothing, and the given ones apply together. Scope 'meu_setor' with
 * setor 'fiscal' therefore finds fiscal tickets just for a user who is a member of fiscal.
 */
export type ChamadosFilters = {
  scope?: ChamadoScope;
  status?: readonly string[];
  setor?: string;
  clienteId?: string;
  pedidoId?: string;
};

/**
 * Becomes "(resolvido,cancelado)". The not() filter sends its value as written, so the brackets
 * and commas of the list must already be in the string.
 */
const CLOSED = `(${CLOSED_STATUSES.join(',')})`;
/**
 * Read at the time of the call, so a repeated query compares deadlines with the current moment and
 * not with the moment the module was loaded.
 */
const now = () => new Date().toISOString();

async function fetchMySetores(userId: string): Promise<string[]> {
  const rows = dataOrThrow(
    await supabase.from('chamados_setor_membros').select('setor').eq('user_id', userId).order('id'),
  );
  return rows.map(({ setor }) => setor);
}

async function fetchChamados(filters: ChamadosFilters, userId: string): Promise<Chamado[]> {
  const { scope = 'todos', status = [], setor, clienteId, pedidoId } = filters;
  // Looked up once before paging, so the pages share one list. A user without memberships gets an
  // empty list, and the in() filter below then matches no ticket.
  const setores = scope === 'meu_setor' ? await fetchMySetores(userId) : [];
  // The query is built anew for a requested range, because the builder collects filters and a
  // range as it is chained.
  return fetchAllPages((from, to) => {
    let tickets = supabase.from('chamados_operacionais').select('*');
    if (scope === 'meus') tickets = tickets.eq('usuario_solicitante_id', userId);
    if (scope === 'meu_setor') tickets = tickets.in('setor_destino', setores);
    // In SQL a null deadline does not satisfy a comparison, so tickets without a deadline stay out
    // of this scope.
    if (scope === 'atrasados') tickets = tickets.lt('data_limite', now()).not('status', 'in', CLOSED);
    if (scope === 'criticos') tickets = tickets.eq('prioridade', 'critica').not('status', 'in', CLOSED);
    if (status.length > 0) tickets = tickets.in('status', [...status]);
    if (setor) tickets = tickets.eq('setor_destino', setor);
    if (clienteId) tickets = tickets.eq('cliente_id', clienteId);
    if (pedidoId) tickets = tickets.eq('pedido_id', pedidoId);
    // The id settles the order of tickets created at the same instant. Without it that order could
    // differ between requests, and paging could repeat one ticket and skip another.
    return tickets.order('created_at', { ascending: false }).order('id').range(from, to);
  });
}

/** Tickets, newest first; follows what others change. */
export function useChamados(filters: ChamadosFilters = {}) {
  const userId = useAuth().user?.id;
  useLiveTable({ table: 'chamados_operacionais', enabled: userId !== undefined });
  // The user id belongs in the key because 'meus' and 'meu_setor' give different rows for
  // different users; without it a second login could be shown the first one's list.
  return useQuery({
    queryKey: ['chamados', filters, userId],
    reads: ['chamados_operacionais', 'chamados_setor_membros'],
    enabled: userId !== undefined,
    // What others have opened while no screen was listening.
    staleTime: 0,
    // The assertion holds because the query stays disabled until the user id is known.
    queryFn: () => fetchChamados(filters, userId!),
  });
}

/**
 * A head request with an exact count brings back the number without the rows. Being a function, it
 * starts a new query per figure, so the filters of one do not leak into another.
 */
const countTickets = () =>
  supabase.from('chamados_operacionais').select('id', { count: 'exact', head: true });

/**
 * 'atrasados' and 'criticos' repeat the filters of the scopes of the same name in fetchChamados.
 * Change both together, or the figure and the list behind it will disagree.
 */
const kpiCounts = {
  abertos: () => countTickets().not('status', 'in', CLOSED),
  atrasados: () => countTickets().lt('data_limite', now()).not('status', 'in', CLOSED),
  criticos: () => countTickets().eq('prioridade', 'critica').not('status', 'in', CLOSED),
  'resolvidos-hoje': () => countTickets().gte('data_resolucao', dateOfDay(todayKey()).toISOString()),
} as const;

/**
 * Null stands for "not known yet" and 0 for a real count. An error is thrown so that it cannot
 * pass for zero tickets.
 */
function useKpiCount(name: keyof typeof kpiCounts): number | null {
  const { data } = useQuery({
    queryKey: ['chamados-kpi', name],
    reads: ['chamados_operacionais'],
    staleTime: 0,
    queryFn: async () => {
      const { count, error } = await kpiCounts[name]();
      if (error) throw new Error(error.message, { cause: error });
      return count ?? 0;
    },
  });
  return data ?? null;
}

/** Null until counted: no figure is better than a wrong all-clear. */
export const useChamadosKpiCounts = () => ({
  abertos: useKpiCount('abertos'),
  atrasados: useKpiCount('atrasados'),
  criticos: useKpiCount('criticos'),
  resolvidosHoje: useKpiCount('resolvidos-hoje'),
});

type PartTable = 'chamados_mensagens' | 'chamados_movimentos' | 'chamados_anexos';

/**
 * Loads the rows of one child table for a ticket, oldest first. The key extends the ['chamado',
 * id] of useChamado, so invalidating that prefix reaches the parts too.
 */
function useParts<Table extends PartTable>(table: Table, name: string, id: string | null) {
  return useQuery({
    queryKey: ['chamado', id, name],
    reads: [table],
    enabled: id !== null,
    queryFn: async () =>
      dataOrThrow(
        await supabase
          // The client cannot follow a table chosen by a variable.
          .from(table as 'chamados_mensagens')
          .select('*')
          .eq('chamado_id', id!)
          .order('created_at')
          .order('id'),
      ) as unknown as Row<Table>[],
  });
}

/**
 * maybeSingle turns "no such ticket" into null instead of an error, so callers must tell null data
 * from data still loading.
 */
export const useChamado = (id: string | null) =>
  useQuery({
    queryKey: ['chamado', id],
    reads: ['chamados_operacionais'],
    enabled: id !== null,
    queryFn: async () =>
      dataOrThrow(
        await supabase.from('chamados_operacionais').select('*').eq('id', id!).maybeSingle(),
      ) as Chamado | null,
  });

/** One ticket with what was said and done about it; follows what others add. */
export function useChamadoDetail(id: string | null) {
  // Limits the live messages and movements to this ticket. With a null id the text is meaningless,
  // but enabled is then false for the three subscriptions.
  const filter = `chamado_id=eq.${id}`;
  const enabled = id !== null;
  useLiveTable({ table: 'chamados_mensagens', filter, enabled });
  useLiveTable({ table: 'chamados_movimentos', filter, enabled });
  useLiveTable({ table: 'chamados_operacionais', enabled });

  const chamado = useChamado(id);
  const mensagens = useParts('chamados_mensagens', 'mensagens', id);
  const movimentos = useParts('chamados_movimentos', 'movimentos', id);
  const anexos = useParts('chamados_anexos', 'anexos', id);
  // Attachments are left out of isLoading, so a slow attachment list does not hold back the
  // conversation.
  return {
    chamado,
    mensagens,
    movimentos,
    anexos,
    isLoading: chamado.isLoading || mensagens.isLoading || movimentos.isLoading,
  };
}

/**
 * The flag is part of the key, which keeps the list of active types apart from the full one.
 */
export const useChamadoTipos = (onlyActive = true) =>
  useQuery({
    queryKey: ['chamado-tipos', onlyActive],
    reads: ['chamados_tipos'],
    queryFn: async () => {
      const types = supabase.from('chamados_tipos').select('*');
      const wanted = onlyActive ? types.eq('ativo', true) : types;
      return dataOrThrow(await wanted.order('ordem').order('nome').order('id'));
    },
  });

/**
 * Without a sector the filter is skipped and the members of all sectors come back.
 */
export const useChamadoSetorMembros = (setor?: string) =>
  useQuery({
    queryKey: ['chamados-setor-membros', setor ?? 'all'],
    reads: ['chamados_setor_membros'],
    queryFn: async () => {
      const members = supabase.from('chamados_setor_membros').select('*');
      return dataOrThrow(
        await (setor ? members.eq('setor', setor) : members).order('created_at').order('id'),
      );
    },
  });

export const useChamadoAprovacoes = (chamadoId: string | null) =>
  useQuery({
    queryKey: ['chamado-aprovacoes', chamadoId],
    reads: ['chamados_aprovacoes'],
    enabled: chamadoId !== null,
    queryFn: async () =>
      dataOrThrow(
        await supabase
          .from('chamados_aprovacoes')
          .select('*')
          .eq('chamado_id', chamadoId!)
          .order('created_at', { ascending: false })
          .order('id'),
      ),
  });

/** Names; people whose profile cannot be read are shown by their id. */
export function useChamadoPerfis(userIds: readonly string[]) {
  // Removing duplicates and sorting gives the same people the same key: ['b', 'a', 'b'] and ['a',
  // 'b'] both become "a,b" and share one cached answer.
  const ids = [...new Set(userIds)].sort();
  return useQuery({
    queryKey: ['aprov-profs', ids.join(',')],
    reads: ['profiles'],
    enabled: ids.length > 0,
    // One person more must not turn all the others into ids for a moment.
    placeholderData: keepPreviousData,
    queryFn: (): Promise<Perfil[]> => fetchProfiles(ids),
  });
}

/**
 * Stops at the first 500 profiles by name; there is no paging here.
 */
export const useChamadoUsuarios = () =>
  useQuery({
    queryKey: ['chamados-users-quick'],
    reads: ['profiles'],
    queryFn: async (): Promise<Perfil[]> =>
      dataOrThrow(
        await supabase.from('profiles').select('id, nome, email').order('nome').order('id').limit(500),
      ),
  });

export const useChamadosKpisSetor = () =>
  useQuery({
    queryKey: ['chamados-kpis-setor'],
    reads: ['chamados_operacionais'],
    queryFn: async () => dataOrThrow(await supabase.rpc('get_chamados_kpis_setor')),
  });

export const useChamadosKpisVendedor = () =>
  useQuery({
    queryKey: ['chamados-kpis-vendedor'],
    reads: ['chamados_operacionais'],
    queryFn: async () => dataOrThrow(await supabase.rpc('get_chamados_kpis_vendedor')),
  });

/**
 * Counts causes among the 500 newest tickets, not over the whole history. The grouping happens in
 * topCausas, on the titles alone.
 */
export const useChamadosTopCausas = () =>
  useQuery({
    queryKey: ['chamados-top-causas'],
    reads: ['chamados_operacionais'],
    queryFn: async () => {
      const newest = dataOrThrow(
        await supabase
          .from('chamados_operacionais')
          .select('titulo, setor_destino')
          .order('created_at', { ascending: false })
          .order('id')
          .limit(500),
      );
      return topCausas(newest.map(({ titulo }) => titulo));
    },
  });

/**
 * Resolves without data. Queries already on screen keep their old figures until they are
 * refetched.
 */
export async function refreshChamadosKpis() {
  const { error } = await supabase.rpc('refresh_chamados_kpis');
  if (error) throw new Error(error.message, { cause: error });
}
