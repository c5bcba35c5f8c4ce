/*
 * Shows the open deals as a board or a list and holds the state that the toolbar, filters, detail
 * sheet and dialogs share. The loaded deals pass through `useDealMoves`, then through the search
 * and the filters, before either view draws them. Customers, order counts and activity statuses
 * reach the views through `DealDeskContext`, along with the callbacks that open a deal or a
 * purchase history. The view, search, filters and linked deal are kept in the address, while what
 * was clicked open is local state. Stages have to be there before the deals are drawn, since both
 * views take them as columns.
 */
import { Button } from '@mantine/core';
import { IconFilter, IconLayoutKanban, IconLayoutList, IconPlus } from '@tabler/icons-react';
import { useMemo, useState } from 'react';
import { HistoricoComprasDialog } from '@/customers/health/components/HistoricoComprasDialog';
import { SegmentedFilter } from '@/kit/fields/SegmentedFilter';
import { QueryState } from '@/kit/lists/QueryState';
import { UnreadNote } from '@/kit/lists/UnreadNote';
import parts from '@/kit/look/parts.module.css';
import { useAddressFilters } from '@/kit/page/useAddressFilters';
import { useAddressParam } from '@/kit/page/useAddressParam';
import { useAddressSearch } from '@/kit/page/useAddressSearch';
import { textFinder } from '@/shared/text';
import { CrmPage } from '../../components/CrmPage';
import { useCrmStages } from '../../data/catalogs';
import { DealBoard } from '../components/DealBoard';
import { DealFilters } from '../components/DealFilters';
import { DealFormDialog } from '../components/DealFormDialog';
import { DealList } from '../components/DealList';
import { DealSheet } from '../components/DealSheet';
import { type DealDesk, DealDeskContext } from '../components/dealContext';
import { useCrmDeals, useDealCustomers, usePendingActivityStatuses } from '../data/deals';
import { useDealMoves } from '../data/useDealMoves';
import { type Deal, noFilters, passesFilters } from '../rules/deals';

/**
 * The icons are the only content of each option, so they carry the names that screen readers
 * announce. `as const` keeps the values as the two literals that `setView` accepts.
 */
const views = [
  { value: 'kanban', label: <IconLayoutKanban size={20} role="img" aria-label="Quadro" /> },
  { value: 'list', label: <IconLayoutList size={20} role="img" aria-label="Lista" /> },
] as const;

/** The open deals of the company, as a board of stages or as a list. */
export function CrmPipelinePage() {
  const query = useCrmDeals();
  const stages = useCrmStages();
  // The search, the sheet and both views read `deals` from here and not `query.data`; mixing the
  // two could let them show different states of one deal.
  const { deals, move } = useDealMoves(query.data);
  const { customers, orderCounts } = useDealCustomers(query.data);
  const { statuses: activities, query: pending } = usePendingActivityStatuses();
  const [view, setView] = useAddressParam<'kanban' | 'list'>('visao', 'kanban');
  const [search, setSearch] = useAddressSearch();
  const [filters, setFilters] = useAddressFilters(noFilters);
  const [areFiltersOpen, setAreFiltersOpen] = useState(false);
  const [isCreating, setIsCreating] = useState(false);
  // This is the deal as it was when clicked, so it can grow stale; the sheet looks up the current
  // one by its id.
  const [selected, setSelected] = useState<Deal | null>(null);
  /** The deal that a link from elsewhere leads to. */
  const [linkedId, setLinkedId] = useAddressParam<string>('opportunity', '');
  const [history, setHistory] = useState<{ id: string; name: string } | null>(null);

  // A clicked deal goes before the linked one. The link is looked up in all deals, not in `shown`,
  // so filters cannot hide it; an id that is not in the list opens nothing.
  const opened = selected ?? deals.find(({ id }) => id === linkedId) ?? null;
  // The finder is rebuilt only when the deals change, so typing in the search reuses it. A deal
  // may have no contact, and then only its title can match.
  const find = useMemo(
    () => textFinder(deals, ({ title, contact }) => [title, contact?.name, contact?.phone]),
    [deals],
  );
  const shown = useMemo(() => find(search).filter(passesFilters(filters)), [find, search, filters]);
  // Consumers of the context render again whenever this object changes. Memoizing it keeps typing
  // in the search or opening a dialog from replacing it.
  const desk = useMemo(
    (): DealDesk => ({
      customers,
      orderCounts,
      activities,
      onOpen: setSelected,
      // The id meant here is a customer's, not a deal's: it goes on to the purchase history dialog
      // as `clienteId`.
      onHistory: (id, name) => setHistory({ id, name }),
    }),
    [customers, orderCounts, activities],
  );
  // Zero is a filter in use, so the test is for null and empty text rather than for falsy values.
  // A search text plus a minimum of 0 gives "Filtros (2)".
  const used = [search, ...Object.values(filters)].filter((value) => value !== null && value !== '').length;

  return (
    <CrmPage
      title="Pipeline"
      subtitle="Gerencie suas oportunidades de venda"
      actions={
        <Button leftSection={<IconPlus size={18} aria-hidden />} onClick={() => setIsCreating(true)}>
          Nova Oportunidade
        </Button>
      }
      search={
        <div className={parts.toolbar}>
          <SegmentedFilter label="Visão" options={views} value={view} onChange={setView} />
          <Button
            variant={used > 0 ? 'light' : 'default'}
            leftSection={<IconFilter size={18} aria-hidden />}
            aria-expanded={areFiltersOpen}
            onClick={() => setAreFiltersOpen(!areFiltersOpen)}
          >
            {used > 0 ? `Filtros (${used})` : 'Filtros'}
          </Button>
        </div>
      }
    >
      {areFiltersOpen && (
        <DealFilters
          search={search}
          onSearch={setSearch}
          filters={filters}
          onChange={setFilters}
          found={used > 0 ? shown.length : null}
        />
      )}
      <UnreadNote what="Os avisos de atividades pendentes" queries={[pending]} />
      <DealDeskContext value={desk}>
        <QueryState query={stages}>
          {(columns) => (
            <QueryState query={query}>
              {() =>
                view === 'kanban' ? (
                  <DealBoard stages={columns} deals={shown} onMove={move} />
                ) : (
                  <DealList stages={columns} deals={shown} />
                )
              }
            </QueryState>
          )}
        </QueryState>
      </DealDeskContext>
      <DealSheet
        // As it stands now; one that has left the list stays readable until it is closed.
        deal={opened && (deals.find(({ id }) => id === opened.id) ?? opened)}
        customerId={opened ? customers.get(opened.id) : undefined}
        onClose={() => {
          // Both sources of `opened` have to be cleared. If the linked id stayed, its deal would
          // open again as soon as the clicked one was closed.
          setSelected(null);
          if (linkedId) setLinkedId('');
        }}
      />
      <DealFormDialog open={isCreating} onOpenChange={setIsCreating} deal={null} />
      <HistoricoComprasDialog
        open={history !== null}
        onOpenChange={() => setHistory(null)}
        clienteId={history?.id ?? null}
        clienteName={history?.name}
      />
    </CrmPage>
  );
}
