/*
 * Shows the stock of the catalog as cards, as rows or as a grid for typing counts. Search, group,
 * letter and view live in the address, and the products run through a chain of memoized steps:
 * search first, then group and letter, then the counters per status. Each step feeds the next, so
 * a change of letter does not repeat the search. The typed counts are held here, above the views,
 * and shared by the grid and the bar that saves them.
 */
import { IconPackage } from '@tabler/icons-react';
import { useCallback, useEffect, useMemo } from 'react';
import { useIsAdmin } from '@/access/data/roles';
import { SearchField } from '@/kit/fields/SearchField';
import { QueryState } from '@/kit/lists/QueryState';
import { toneClass } from '@/kit/marks/tones';
import { useAddressParam } from '@/kit/page/useAddressParam';
import { useAddressSearch } from '@/kit/page/useAddressSearch';
import { runWhenIdle } from '@/shared/runWhenIdle';
import { countOf } from '@/shared/text';
import { AppPage } from '@/shell/components/AppPage';
import { NextStep } from '@/shell/components/NextStep';
import { type Product, productFinder } from '../products/rules/product';
import { EstoqueDigitacaoGrid, StockCountsBar } from '../stock/components/EstoqueDigitacaoGrid';
import { GroupFilter } from '../stock/components/GroupFilter';
import { LetterButton } from '../stock/components/LetterButton';
import { useStockDialogs } from '../stock/components/StockDialogs';
import { StockCards, StockRows } from '../stock/components/StockList';
import { StockTools, type StockView } from '../stock/components/StockTools';
import { useStockCounts } from '../stock/components/useStockCounts';
import { useShownStock } from '../stock/data/shownStock';
import { availableLetters, filterStock } from '../stock/rules/stockFilter';
import { countByStatus, STOCK_STATUSES } from '../stock/rules/stockStatus';
import styles from './EstoquePage.module.css';

const NO_PRODUCTS: Product[] = [];

/** Drawn again with every letter of the search: what the search does not change is memoized in its own component. */
export function EstoquePage() {
  // While the role is loading or could not be read the user counts as no admin.
  const isAdmin = useIsAdmin().data === true;
  const [search, setSearch] = useAddressSearch();
  const [group, setGroup] = useAddressParam<string>('grupo', 'all');
  const [chosenLetter, setLetter] = useAddressParam<string>('letra', '');
  // The address holds text only, so an empty letter stands for none and becomes null for the
  // filter and the button.
  const letter = chosenLetter || null;
  // Keeps its identity between draws; a new function each time would make the memoized
  // LetterButton draw again with every letter typed.
  const changeLetter = useCallback((next: string | null) => setLetter(next ?? ''), [setLetter]);
  const [chosenView, setView] = useAddressParam<StockView>('ver', 'cards');
  const products = useShownStock(isAdmin);
  const { open, dialogs } = useStockDialogs(products);
  // Called at this level so that counts outlive a switch of view or a filter that hides their
  // rows.
  const stockCounts = useStockCounts();

  // Preparing the texts is the costly part, so the finder is rebuilt only when the products
  // change, not when the search does.
  const find = useMemo(() => productFinder(products.data ?? NO_PRODUCTS), [products.data]);
  // Made ready before the first letter, which would otherwise wait for thousands of texts.
  useEffect(() => runWhenIdle(() => find('a')), [find]);
  const found = useMemo(() => find(search), [find, search]);
  // Taken from the search result before the letter filter. Taken from shown, choosing B would
  // leave B as the only letter on offer.
  const letters = useMemo(() => availableLetters(found), [found]);
  const shown = useMemo(() => filterStock(found, group, letter), [found, group, letter]);
  // The counters follow the filters: they add up what is on screen, not the whole stock.
  const counts = useMemo(() => countByStatus(shown), [shown]);
  // An address with ver=grid can reach someone who is no admin; they get the cards, and the
  // address stays as it is.
  const view = chosenView === 'grid' && !isAdmin ? 'cards' : chosenView;
  // Decides which empty text appears: nothing matched, or there is nothing to match yet.
  const isFiltered = !!search || group !== 'all' || !!letter;

  // One object for all rows or cards, replaced only when isAdmin or open changes, so that memoized
  // items below can skip a draw.
  const actions = useMemo(
    () => ({
      isAdmin,
      onEdit: (product: Product) => open('form', product),
      onManageUnits: (product: Product) => open('units', product),
      onViewMovimentacoes: (product: Product) => open('movements', product),
    }),
    [isAdmin, open],
  );

  return (
    <AppPage title="Estoque" subtitle={products.data && countOf(shown.length, 'produto', 'produtos')}>
      <div className={styles.page}>
        <StockTools view={view} onViewChange={setView} isAdmin={isAdmin} onOpen={open} />
        <div className={styles.filters}>
          <div className={styles.search}>
            <SearchField
              value={search}
              onChange={setSearch}
              placeholder="Buscar por nome, código ou categoria..."
            />
          </div>
          <LetterButton letter={letter} onChange={changeLetter} available={letters} />
          <GroupFilter value={group} onChange={setGroup} />
        </div>
        <div className={styles.counters}>
          {STOCK_STATUSES.map(({ kind, label, tone }) => (
            <div key={kind} className={`${styles.counter} ${toneClass(tone)}`}>
              <b>{products.data ? counts[kind] : '—'}</b>
              {label}
            </div>
          ))}
        </div>
        <QueryState
          query={products}
          // The typing view keeps what was counted, also while a search finds nothing.
          isEmpty={() => view !== 'grid' && shown.length === 0}
          empty={{
            icon: IconPackage,
            title: isFiltered ? 'Nenhum produto encontrado' : 'Nenhum produto cadastrado',
            text: !isFiltered && <NextStep />,
          }}
        >
          {() => {
            // The grid also gets an empty list and shows its own message for it, since isEmpty
            // lets this view through.
            if (view === 'grid')
              return <EstoqueDigitacaoGrid produtos={shown} isAdmin={isAdmin} {...stockCounts} />;
            // Both choices are components from the module and take the same props. A component
            // made inside this function would be mounted anew on every draw.
            const Products = view === 'list' ? StockRows : StockCards;
            return <Products products={shown} actions={actions} />;
          }}
        </QueryState>
        <StockCountsBar {...stockCounts} />
      </div>
      {dialogs}
    </AppPage>
  );
}
