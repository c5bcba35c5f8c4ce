/*
 * Draws one tab of the customer portfolio and decides what stands in its place when there are no
 * rows. The screen object brings rows, paging, links, overdue and action facts; the list joins
 * them by customer id and passes them to a card or a line. Failure is asked first, then loading,
 * then emptiness, so an empty message is never shown for data that failed or is still on its way.
 * For the empty case, title, text and button are worked out from tab, search, filters, role and
 * connection.
 */
import { Button } from '@mantine/core';
import { IconDatabaseOff, IconUsers } from '@tabler/icons-react';
import { type ReactNode, useCallback } from 'react';
import { MessageCard } from '@/kit/lists/MessageCard';
import { QueryState, SkeletonRows } from '@/kit/lists/QueryState';
import { SavedCopyMark } from '@/kit/lists/SavedCopies';
import { VirtualList } from '@/kit/lists/VirtualList';
import { PageSpinner } from '@/kit/page/PageSpinner';
import { isOfflineNow } from '@/offline/connection/monitor';
import { isCatalogReady } from '@/offline/store/catalogReadiness';
import { getOfflineScope } from '@/offline/store/offlineContext';
import { NextStep } from '@/shell/components/NextStep';
import type { ClientesTab, useClientesOnScreen } from '../data/clientesOnScreen';
import { useClientesComBoletosAbertos } from '../data/filterFacts';
import type { Cliente } from '../rules/customer';
import { ClienteCard, ClienteListItem } from './ClienteCard';
import type { ClientesView } from './ClientesToolbar';
import { useCustomerDesk } from './CustomerDialogs';
import { LoadMore } from './LoadMore';

type Props = {
  /**
   * Typed from the hook itself, so a change in what it returns shows up here at compile time.
   */
  screen: ReturnType<typeof useClientesOnScreen>;
  tab: ClientesTab;
  view: ClientesView;
  hasSearch: boolean;
  hasFilters: boolean;
  onCreateOrder: (cliente: Cliente) => void;
  onShowFree: () => void;
  onNew?: () => void;
};

/** Of a usual row. Guessed too low, a search draws more of them than the screen shows. */
const HEIGHTS = { cards: { phone: 176, desk: 134 }, list: { phone: 80, desk: 50 } };

export function ClientesList({ screen, tab, view, onCreateOrder, ...rest }: Props) {
  const { openDialog, isPhone } = useCustomerDesk();
  // `openDialog` keeps its identity in CustomerDialogs, so this function does too and gives the
  // cards no new prop at each render.
  const viewBoletos = useCallback((cliente: Cliente) => openDialog('bills', cliente), [openDialog]);
  const openBills = useClientesComBoletosAbertos();
  const rows = screen.tabs[tab];
  // False when no page is left. That value draws nothing below the rows, and with no rows it lets
  // the `||` further down fall through to the empty message.
  const more = screen.hasMore && <LoadMore isLoading={screen.isLoadingMore} onReached={screen.loadMore} />;

  // QueryState serves here for its failure display alone, hence the child that draws nothing.
  if (screen.failed) {
    return <QueryState<unknown> query={screen.failed}>{() => null}</QueryState>;
  }
  if (screen.isLoading) return <SkeletonRows count={3} height={132} />;
  if (rows.length === 0) {
    // Those who pass the filters may stand on a later page.
    return more || <NoClientes screen={screen} tab={tab} {...rest} />;
  }
  // Both components take the same props, so one `renderItem` serves the two views. The list is
  // keyed by view and mounts anew on a switch, since row heights and gaps differ.
  const Item = view === 'cards' ? ClienteCard : ClienteListItem;
  return (
    <>
      <SavedCopyMark query={screen.rowsQuery} />
      <VirtualList
        key={view}
        label="Clientes"
        items={rows}
        itemKey={({ id }) => id}
        refill
        estimatedHeight={HEIGHTS[view][isPhone ? 'phone' : 'desk']}
        gap={view === 'cards' ? 10 : 6}
        renderItem={(cliente) => {
          // A missing map and a missing entry mean different things: without `overdueInfo` the
          // card gets undefined, that is, not known; with a map that lacks this id it gets false.
          const overdue = screen.overdueInfo?.get(cliente.id);
          const actions = screen.actions?.get(cliente.id);
          return (
            <Item
              cliente={cliente}
              isVinculado={screen.isLinked(cliente.id)}
              showVinculoActions
              hasBoletoVencido={screen.overdueInfo && overdue !== undefined}
              hasBoletoAberto={openBills.data?.has(cliente.id)}
              diasAtraso={overdue?.diasAtraso}
              pendingActionsCount={actions?.count}
              pendingActionsMaxPriority={actions?.maxPrioridade}
              onViewBoletos={viewBoletos}
              onCreateOrder={onCreateOrder}
            />
          );
        }}
      />
      {more}
    </>
  );
}

/**
 * Answers whether local data can be relied on to explain an empty list.
 */
type CatalogState = 'loading' | 'ready' | 'no-catalog';

/**
 * Reads the present state at each render without subscribing to it. With no user in scope the
 * answer is "loading" offline and "ready" online; with a user, readiness of the catalog decides,
 * whatever the connection.
 */
function catalogState(): CatalogState {
  const { userId, tenantId } = getOfflineScope();
  if (!userId) return isOfflineNow() ? 'loading' : 'ready';
  return isCatalogReady(userId, tenantId) ? 'ready' : 'no-catalog';
}

const OFFLINE_READY = 'Você está offline. Só aparecem os clientes baixados na última sincronização.';
const OFFLINE_EMPTY =
  'Você está offline e ainda não há uma carga completa neste aparelho. Conecte-se uma vez para baixar sua carteira.';

type NoneProps = Pick<Props, 'screen' | 'tab' | 'hasSearch' | 'hasFilters' | 'onShowFree' | 'onNew'>;

function NoClientes({ screen, tab, hasSearch, hasFilters, onShowFree, onNew }: NoneProps) {
  const state = catalogState();
  const isOffline = isOfflineNow();
  if (state === 'loading') return <PageSpinner label="Restaurando dados locais…" />;
  // A catalog that is not ready matters only offline; online the state "no-catalog" changes
  // nothing in the message.
  const lacksCatalog = isOffline && state === 'no-catalog';

  // Starting title by tab; the assignments below overwrite it, so their order is their precedence.
  let title =
    tab === 'meus' ? 'Nenhum cliente na sua carteira' : 'Todos os clientes já estão na sua carteira';
  // Overdue mode beats a search or filter, which beats a missing catalog: offline without a
  // catalog but with a search, the title is still "Nenhum cliente encontrado".
  if (screen.isOverdueMode) title = 'Nenhum cliente com boletos vencidos';
  else if (hasSearch || hasFilters) title = 'Nenhum cliente encontrado';
  else if (lacksCatalog) title = 'Nenhuma carga offline disponível';

  // An administrator sees everybody, and a portfolio of his own would be news to him.
  if (screen.isAdmin && !hasSearch && !hasFilters && !screen.isOverdueMode && !isOffline)
    title = 'Nenhum cliente cadastrado';

  // On "meus" this is false and draws nothing, unless the next condition finds a plain, unfiltered
  // portfolio to explain.
  let text: ReactNode = tab === 'todos' && <NextStep />;
  if (tab === 'meus' && !hasSearch && !hasFilters && !screen.isOverdueMode)
    text = 'Os clientes aparecem aqui quando o escritório os vincula a você.';
  if (isOffline) text = lacksCatalog ? OFFLINE_EMPTY : tab === 'meus' ? OFFLINE_READY : null;

  let deed: ReactNode;
  // Leaders are sent to the free customers. A search withholds the button, filters alone do not.
  if (tab === 'meus' && screen.isLeader && !screen.isOverdueMode && !hasSearch && !lacksCatalog) {
    deed = (
      <Button variant="default" onClick={onShowFree}>
        Ver clientes disponíveis
      </Button>
    );
  } else if (tab === 'todos' && !isOffline && onNew) {
    deed = (
      <Button variant="default" onClick={onNew}>
        Cadastrar novo cliente
      </Button>
    );
  }
  return (
    <MessageCard icon={lacksCatalog ? IconDatabaseOff : IconUsers} title={title} text={text} actions={deed} />
  );
}
