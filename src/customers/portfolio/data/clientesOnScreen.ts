import { useMemo } from 'react';
import { useIsAdmin, useIsLeaderCargo, useMeuCargo } from '@/access/data/roles';
import { isOfflineNow } from '@/offline/connection/monitor';
import { textFinder } from '@/shared/text';
import { byRazaoSocial, type Cliente } from '../rules/customer';
import { findClientes, type ListRequest, searchedFieldsOf } from '../rules/customerList';
import {
  asksWhatWasNotBought,
  type ClienteFilters,
  countActiveClienteFilters,
  distinctTexts,
  passesFilters,
} from '../rules/filters';
import { useClientesInfinite } from './clientes';
import { useDeviceClientes } from './deviceClientes';
import {
  useBoletosVencidosResumo,
  useClientesComAcoes,
  useClientesComBoletosVencidos,
  useClientesNaoCompraram,
  useClientesUltimaCompra,
} from './filterFacts';
import { useClientesSemVinculo, useClientesVinculados } from './portfolioLinks';

export type ClientesTab = 'meus' | 'todos';

export type ClientesQuestion = {
  search: string;
  /** Exactly this customer. */
  code: string | null;
  letter: string;
  filters: ClienteFilters;
  /** The page was opened to see who owes. */
  isOverduePage: boolean;
};

const NOBODY: Cliente[] = [];

const placesOf = (rows: readonly Cliente[]) => ({
  cidades: distinctTexts(rows.map(({ cidade }) => cidade)),
  ufs: distinctTexts(rows.map(({ uf }) => uf)),
});

/** Whose customers these are, and what of them is asked: the rows of both tabs, their marks and their state. */
export function useClientesOnScreen({ search, code, letter, filters, isOverduePage }: ClientesQuestion) {
  const admin = useIsAdmin();
  const me = useMeuCargo();
  const isAdmin = admin.data === true;
  const isLeader = useIsLeaderCargo();
  const isWide = isAdmin || isLeader;
  const isOverdueMode = isOverduePage || filters.credito.includes('boleto_vencido');

  const portfolio = useClientesVinculados();
  const free = useClientesSemVinculo(isWide);
  const isReady = !admin.isLoading && !me.isLoading && !portfolio.isLoading;
  const request = useMemo(
    (): ListRequest => ({
      search,
      letter,
      customerIds: isWide ? null : (portfolio.data ?? []),
      includeInactive:
        code !== null ||
        search.trim() !== '' ||
        filters.tiposCliente.length > 0 ||
        // Nobody blocked is active.
        filters.credito.includes('blocked'),
      typeIds: filters.tiposCliente,
    }),
    [search, letter, code, filters, isWide, portfolio.data],
  );
  const list = useClientesInfinite(request, isReady && !portfolio.isError);
  const device = useDeviceClientes();

  const overdue = useClientesComBoletosVencidos(isOverdueMode);
  const overdueInfo = useBoletosVencidosResumo();
  const actions = useClientesComAcoes();
  const lastPurchases = useClientesUltimaCompra(filters.diasSemCompra !== null);
  const nonBuyers = useClientesNaoCompraram(
    filters.produtosNaoComprados,
    filters.gruposNaoComprados,
    filters.janelaNaoComprou,
  );

  const findOverdue = useMemo(() => textFinder(overdue.data ?? NOBODY, searchedFieldsOf), [overdue.data]);

  const loaded = useMemo(() => list.data?.pages.flatMap(({ data }) => data) ?? NOBODY, [list.data]);
  const hasMore = !isOverdueMode && list.hasNextPage;
  // What only the loaded pages are asked for would appear drop by drop: the device shows the rest meanwhile. It
  // knows no debts, so questions about credit wait for the backend.
  const isNarrowed =
    countActiveClienteFilters({ ...filters, tiposCliente: [] }) > 0 || (isLeader && !isAdmin);
  const helpsOut = hasMore && isNarrowed && filters.credito.length === 0;

  const rows = useMemo(() => {
    let base: readonly Cliente[] = loaded;
    if (isOverdueMode) base = findOverdue(search);
    else if (helpsOut && device) {
      const known = new Set(loaded.map(({ id }) => id));
      base = [...loaded, ...findClientes(device, request).filter(({ id }) => !known.has(id))];
    }
    const facts = {
      overdueIds: new Set(overdue.data?.map(({ id }) => id)),
      lastPurchases: lastPurchases.data,
      openActions: actions.data,
      nonBuyers: nonBuyers.data,
    };
    return base
      .filter((row) => (code === null || row.codigo === code) && passesFilters(row, filters, facts))
      .sort(byRazaoSocial);
  }, [
    loaded,
    isOverdueMode,
    overdue.data,
    findOverdue,
    helpsOut,
    device,
    request,
    search,
    code,
    filters,
    lastPurchases.data,
    actions.data,
    nonBuyers.data,
  ]);

  const linkedIds = useMemo(() => new Set(portfolio.data), [portfolio.data]);
  const freeIds = useMemo(() => new Set(free.data), [free.data]);
  const tabs = useMemo(
    (): Record<ClientesTab, Cliente[]> => ({
      meus: rows.filter(({ id }) => linkedIds.has(id)),
      todos: isAdmin ? rows : rows.filter(({ id }) => freeIds.has(id)),
    }),
    [rows, linkedIds, freeIds, isAdmin],
  );

  const devicePlaces = useMemo(() => placesOf((device ?? []).map(({ cliente }) => cliente)), [device]);
  const placesKey = useMemo(() => {
    const { cidades, ufs } = placesOf(loaded);
    return JSON.stringify({
      cidades: distinctTexts([...cidades, ...devicePlaces.cidades]),
      ufs: distinctTexts([...ufs, ...devicePlaces.ufs]),
    });
  }, [loaded, devicePlaces]);
  // Every letter typed loads other rows, mostly from the same places: the filters need not be drawn again.
  const places = useMemo((): ReturnType<typeof placesOf> => JSON.parse(placesKey), [placesKey]);

  const rowsQuery = isOverdueMode ? overdue : list;
  const isLoading = !isReady || (free.isLoading && !isAdmin) || rowsQuery.isLoading;
  const needed = [admin, me, portfolio, ...(isLeader && !isAdmin ? [free] : []), rowsQuery];
  /** The read without which no list can be told from an empty one. */
  const failed = needed.find((query) => query.isError && query.data === undefined);
  const unanswered = [
    ...(filters.diasSemCompra !== null ? [lastPurchases] : []),
    ...(filters.acoes !== 'all' ? [actions] : []),
    ...(asksWhatWasNotBought(filters) ? [nonBuyers] : []),
  ].filter((query) => query.isError || isOfflineNow());

  return {
    rowsQuery,
    tabs,
    isAdmin,
    isLeader,
    isWide,
    isRoleKnown: !admin.isLoading && !me.isLoading,
    isOverdueMode,
    places,
    /** For administrators: linked to anybody, since they are the ones who undo it. */
    isLinked: (id: string) => linkedIds.has(id) || (isAdmin && free.data !== undefined && !freeIds.has(id)),
    overdueInfo: overdueInfo.data,
    /** Without it no card warns of who owes. */
    overdueRead: overdueInfo,
    actions: actions.data,
    isLoading,
    failed,
    /** How many a tab shows; null while nobody can say, which is not the same as nobody. */
    countOf: (tab: ClientesTab): number | null => {
      if (isLoading || failed) return null;
      const mayStillCome = hasMore && (tab === 'todos' || linkedIds.size > 0);
      return tabs[tab].length || (mayStillCome ? null : 0);
    },
    /** Filters that the backend could not answer: what is shown may be too much or too little. */
    hasUnansweredFilters: unanswered.length > 0,
    hasMore,
    isLoadingMore: list.isFetchingNextPage,
    loadMore: () => {
      if (!list.isFetchingNextPage && !list.isPlaceholderData) void list.fetchNextPage();
    },
  };
}
