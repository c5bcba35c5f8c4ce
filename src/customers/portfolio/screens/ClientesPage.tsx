/*
 * Puts the customer page together: what is searched, the tab, the view, the letter and the filters
 * are read from the address, and `useClientesOnScreen` turns them into the lists, counts and role
 * flags that the page draws. Links from other screens are first rewritten into an ordinary search
 * by `useWantedCliente`. The tab in the address is a wish; the role decides in the end which one
 * is shown. Of the page's own state, just the open registration form is kept outside the address.
 */
import { Alert, Tabs } from '@mantine/core';
import { IconCloudOff } from '@tabler/icons-react';
import { useCallback, useEffect, useState } from 'react';
import { useSearchParams } from 'react-router';
import { useEmpresaConfig } from '@/access/data/companySettings';
import { openOrderForm, useOrderFormAtHand } from '@/calls/orderForm';
import { SearchField } from '@/kit/fields/SearchField';
import { UnreadNote } from '@/kit/lists/UnreadNote';
import { InfoMark } from '@/kit/marks/InfoMark';
import { PageErrorBoundary } from '@/kit/page/PageErrorBoundary';
import { currentParams } from '@/kit/page/typedAddress';
import { useAddressFilters } from '@/kit/page/useAddressFilters';
import { useAddressParam } from '@/kit/page/useAddressParam';
import { useAddressSearch } from '@/kit/page/useAddressSearch';
import { formatNumber } from '@/shared/numbers';
import { AppPage } from '@/shell/components/AppPage';
import { ClienteFormDialog } from '../../registration/components/ClienteFormDialog';
import { ActiveFilters } from '../components/ActiveFilters';
import { ClienteFiltersSheet } from '../components/ClienteFiltersSheet';
import { ClientesList } from '../components/ClientesList';
import { ClientesToolbar, type ClientesView } from '../components/ClientesToolbar';
import styles from '../components/ClientesToolbar.module.css';
import { CustomerDialogs } from '../components/CustomerDialogs';
import { useClientesLetras } from '../data/clientes';
import { type ClientesTab, useClientesOnScreen } from '../data/clientesOnScreen';
import {
  useClientesVinculadosRealtime,
  useRefreshAfterSending,
  useTotalClientesVinculados,
} from '../data/portfolioLinks';
import type { Cliente } from '../rules/customer';
import { countActiveClienteFilters, defaultClienteFilters } from '../rules/filters';

/**
 * The content is a component of its own because a React error boundary catches errors from
 * components below it; the hooks of the content therefore have to run inside the wrappers.
 */
export const ClientesPage = () => (
  <PageErrorBoundary>
    <CustomerDialogs>
      <ClientesPageContent />
    </CustomerDialogs>
  </PageErrorBoundary>
);

/**
 * One shared set, so that the prop keeps its identity between renders while no letters have been
 * loaded.
 */
const NO_LETTERS: ReadonlySet<string> = new Set();

/** Keeps the line, so that the title does not jump when the count arrives. */
const NOT_COUNTED = '\u00a0';

/**
 * Null means not known and shows nothing, while a known 0 shows as " (0)".
 */
const inBrackets = (count: number | null) => (count === null ? '' : ` (${count})`);

/** `encontrar` is the tab in which the customer stands to whom another screen has led. */
type WantedTab = ClientesTab | 'encontrar' | '';

/** What is asked for stands in the address. A link to one customer becomes a search like any other. */
function useWantedCliente() {
  const [params, setParams] = useSearchParams();
  const linkedCode = params.get('codigo');
  // `||` and not `??`, so that an empty `codigo` gives way to `search`; where both are filled,
  // `codigo` wins.
  const linked = linkedCode || params.get('search');
  const [typed, setText] = useAddressSearch();
  const [tab, setTab] = useAddressParam<WantedTab>('aba', '');
  // Turns `?codigo=123` into `?busca=123&aba=encontrar&exato=123`; a `search` link gets no
  // `exato`. The old names are deleted first, which also ends the effect: on the next run `linked`
  // is empty. Replacing the history entry keeps Back from landing on the link and being sent
  // forward again.
  useEffect(() => {
    if (!linked) return;
    const rest = currentParams();
    for (const name of ['codigo', 'search', 'exato']) rest.delete(name);
    rest.set('busca', linked);
    rest.set('aba', 'encontrar' satisfies WantedTab);
    if (linkedCode) rest.set('exato', linkedCode);
    setParams(rest, { replace: true });
  }, [linked, linkedCode, setParams]);
  // The link counts from the first render, before the effect has rewritten the address, so the
  // page does not first ask for the unsearched list.
  const text = linked ?? typed;
  // The exact code holds as long as the search text equals it: with `exato=123`, the text 123
  // gives the code, while 1234 gives null even though `exato` still stands in the address.
  const code = linkedCode || params.get('exato');
  return {
    text,
    setText,
    /** Whatever else is typed is an ordinary search. */
    code: code === text ? code : null,
    tab: linked ? 'encontrar' : tab,
    setTab,
    isOverduePage: params.get('filter') === 'boletos_vencidos',
    leaveOverduePage: useCallback(() => {
      const rest = currentParams();
      rest.delete('filter');
      setParams(rest, { replace: true });
    }, [setParams]),
  };
}

const startOrder = ({ id }: Cliente) => openOrderForm({ clienteId: id });

function ClientesPageContent() {
  const wanted = useWantedCliente();
  const [view, setView] = useAddressParam<ClientesView>('ver', 'cards');
  const [letter, setLetter] = useAddressParam<string>('letra', '');
  const [filters, setFilters] = useAddressFilters(defaultClienteFilters);
  const [isRegistering, setIsRegistering] = useState(false);
  const { data: config } = useEmpresaConfig();
  const portfolioSize = useTotalClientesVinculados();
  const letters = useClientesLetras().data ?? NO_LETTERS;
  useClientesVinculadosRealtime();
  useRefreshAfterSending();

  const screen = useClientesOnScreen({
    search: wanted.text,
    code: wanted.code,
    letter,
    filters,
    isOverduePage: wanted.isOverduePage,
  });
  // Whoever sees more than a portfolio is led to a customer who may stand outside of it.
  const isOutside = screen.tabs.todos.length > 0 || screen.tabs.meus.length === 0;
  let tab: ClientesTab =
    wanted.tab === 'todos' || (wanted.tab === 'encontrar' && isOutside) ? 'todos' : 'meus';
  if (screen.isAdmin) tab = 'todos';
  else if (!screen.isWide) tab = 'meus';

  // Just an explicit false forbids registration; while the settings are loading or lack the field,
  // it is allowed. Without permission the toolbar and the list get no handler at all.
  const mayRegister = config?.permitir_cadastro_cliente !== false;
  const openForm = useCallback(() => setIsRegistering(true), []);
  const register = mayRegister ? openForm : undefined;
  useOrderFormAtHand();
  const shown = screen.countOf('meus');
  // Whoever is no salesperson has no portfolio to be counted; while nothing could be read, nobody knows who that is.
  const hasNone =
    screen.isRoleKnown &&
    screen.countOf('todos') !== null &&
    portfolioSize.fetchStatus === 'idle' &&
    portfolioSize.isPending;
  const total = portfolioSize.data ?? (hasNone ? 0 : null);

  // One panel serves both tabs, since its value is the current tab. The search field is locked in
  // overdue mode. For the list, a search of blanks counts as none, and a chosen letter counts as a
  // filter although it is kept apart from `filters`.
  return (
    <AppPage
      title="Clientes"
      subtitle={total === null ? NOT_COUNTED : `${formatNumber(total)} clientes na sua carteira`}
      search={
        <div className={styles.search}>
          <SearchField
            label="Buscar clientes"
            placeholder="Buscar por código, nome, fantasia, CNPJ ou cidade..."
            value={wanted.text}
            onChange={wanted.setText}
            disabled={screen.isOverdueMode}
          />
          <ClienteFiltersSheet
            compact
            filters={filters}
            onChange={setFilters}
            {...screen.places}
            letter={letter}
            onLetterChange={setLetter}
            letters={letters}
          />
        </div>
      }
    >
      <ActiveFilters
        filters={filters}
        onChange={setFilters}
        isOverdueMode={screen.isOverdueMode}
        onLeaveOverdueMode={wanted.leaveOverduePage}
      />
      <ClientesToolbar isAdmin={screen.isAdmin} onNew={register} view={view} onViewChange={setView} />
      {screen.hasUnansweredFilters && (
        <Alert color="yellow" icon={<IconCloudOff size={20} aria-hidden />}>
          Parte dos filtros depende de dados que não chegaram. A lista pode mudar quando houver conexão.
        </Alert>
      )}
      <UnreadNote what="Os boletos vencidos" queries={[screen.overdueRead]} />
      <Tabs value={tab} onChange={(next) => wanted.setTab(next as ClientesTab)} keepMounted={false}>
        <Tabs.List grow aria-label="Clientes">
          <Tabs.Tab value="meus">
            Carteira{inBrackets(shown)}
            {shown !== null && total !== null && (
              <InfoMark text={`${shown} exibidos após filtros / ${total} total na carteira`} />
            )}
          </Tabs.Tab>
          {screen.isWide && (
            <Tabs.Tab value="todos">
              {screen.isAdmin ? 'Todos' : 'Disponíveis'}
              {inBrackets(screen.countOf('todos'))}
            </Tabs.Tab>
          )}
        </Tabs.List>
        <Tabs.Panel value={tab} className={styles.panel}>
          <ClientesList
            screen={screen}
            tab={tab}
            view={view}
            hasSearch={wanted.text.trim() !== ''}
            hasFilters={letter !== '' || countActiveClienteFilters(filters) > 0}
            onCreateOrder={startOrder}
            onShowFree={() => wanted.setTab('todos')}
            onNew={register}
          />
        </Tabs.Panel>
      </Tabs>
      <ClienteFormDialog open={isRegistering} onOpenChange={setIsRegistering} />
    </AppPage>
  );
}
