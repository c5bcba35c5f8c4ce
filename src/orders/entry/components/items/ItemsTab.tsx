/*
 * Lays out the tab with the order's lines, the buttons that add to them and the combo groups,
 * suggested ones before applied ones. It gathers what the lines need from the draft, the purchase
 * history and the last stock checks, and packs the part shared by the lines into one memoised
 * context. Changes leave as events through `send`, while searches, the smart order and stock
 * checks are left to the parent's callbacks. After a quantity is entered, the tab leads on to the
 * next product, by a new search on a compact layout or by focus on the search button otherwise.
 */
import { Button } from '@mantine/core';
import { IconGift, IconWand } from '@tabler/icons-react';
import { type ReactNode, useMemo, useRef } from 'react';
import { customerNameOf } from '@/customers/rules/customerNameOf';
import { useIsBelowDesktop } from '@/kit/page/useIsBelowDesktop';
import { type ShelfStock, useLastStockChecks } from '@/mix/data/stockChecks';
import { useProdutosComHistorico } from '../../data/purchaseHistory';
import { stateCeiling } from '../../rules/checks/lineChecks';
import { appliedComboGroups, comboGroupSuggestions } from '../../rules/combos/groupCombos';
import type { OrderDraft } from '../../rules/draft';
import type { DraftEvent } from '../../rules/events';
import { customerOf, paysST } from '../../rules/header/customer';
import { ComboGrupoSuggestionCard } from '../combos/ComboGrupoSuggestionCard';
import styles from './items.module.css';
import type { LineContext } from './lineContext';
import { OrderLines } from './OrderLines';
import { SearchButton, TableHint } from './SearchButton';

/**
 * The draft is read here and never changed directly; an optional callback that is left out also
 * takes its button away.
 */
type Props = {
  draft: OrderDraft;
  send: (event: DraftEvent) => unknown;
  /**
   * Called from the search button and, on a compact layout, again after each finished quantity.
   */
  onSearch: () => void;
  /**
   * Can be reached just where the company has a price table for bonuses, since its button is
   * hidden otherwise.
   */
  onBonusSearch: () => void;
  /** Left out where the company doesn't work with the smart order. */
  onSmartOrder?: () => void;
  /**
   * Travels to the lines inside the context; without it they show no stock button.
   */
  onStockCheck?: LineContext['onStockCheck'];
  /** What the mix says about the order, between the buttons and the lines. */
  children?: ReactNode;
};

/**
 * These empty values live outside the component so that they stay the same objects from render to
 * render. An empty map made inside it would be a changed prop for `OrderLines` each time, for as
 * long as there is no data.
 */
const NOTHING_BOUGHT: ReadonlyMap<string, number> = new Map();
const NO_STOCKS: ReadonlyMap<string, ShelfStock> = new Map();
const NO_POLICIES: LineContext['policies'] = [];

/** The order's lines and everything that adds to them. */
export function ItemsTab({
  draft,
  send,
  onSearch,
  onBonusSearch,
  onSmartOrder,
  onStockCheck,
  children,
}: Props) {
  const isCompact = useIsBelowDesktop();
  // Stays null on a compact layout, where the button isn't rendered here, hence the optional call
  // when a quantity is done.
  const search = useRef<HTMLButtonElement>(null);
  const { company, policies } = draft.market;
  const customer = customerOf(draft);
  // An edited order can name a customer who isn't found among the present ones; its own client
  // code then still leads to the purchase history. The name has no such fallback and stays null.
  const code = customer?.codigo ?? draft.editedOrder?.clientCode ?? null;
  const bought = useProdutosComHistorico(code).data ?? NOTHING_BOUGHT;
  const shelfStocks = useLastStockChecks(draft.clientId).data ?? NO_STOCKS;
  const name = customer ? customerNameOf(customer) : null;
  // Worked out before the memo so that their results, and not the whole draft, are its
  // dependencies.
  const hasST = paysST(draft);
  const highest = stateCeiling(draft);
  // The draft changes with each edit, but this object changes only when one of the listed values
  // does, which lets memoised lines skip renders that don't concern them. A new field must be
  // added to the dependencies too, or lines would go on with an old value. Where the company sets
  // no flexibility limit, 10 is used.
  const context = useMemo(
    (): LineContext => ({
      send,
      clientId: draft.clientId,
      customerCode: code,
      customerName: name,
      policies: policies ?? NO_POLICIES,
      flexLimit: company?.limite_flexibilidade_preco ?? 10,
      paysST: hasST,
      stateCeiling: highest,
      onStockCheck,
    }),
    [send, draft.clientId, code, name, policies, company, hasST, highest, onStockCheck],
  );
  // Without a price table the search and the smart order are disabled, and a hint is shown.
  const hasTable = draft.priceTableId !== '';

  return (
    <div className={styles.tab}>
      <h2 className={styles.title}>Itens Unitários</h2>
      {/* On a touch layout the search stands in the bottom bar, under the thumb. */}
      {!isCompact && (
        <div className={styles.stuck}>
          <SearchButton disabled={!hasTable} onClick={onSearch} buttonRef={search} />
        </div>
      )}
      {!hasTable && <TableHint />}
      {(company?.tabela_preco_bonificacao_id || onSmartOrder) && (
        <div className={styles.deeds}>
          {company?.tabela_preco_bonificacao_id && (
            <Button
              variant="default"
              size="sm"
              leftSection={<IconGift size={18} aria-hidden />}
              onClick={onBonusSearch}
            >
              Adicionar Bonificação
            </Button>
          )}
          {onSmartOrder && (
            <Button
              variant="default"
              size="sm"
              disabled={!hasTable}
              leftSection={<IconWand size={18} aria-hidden />}
              onClick={onSmartOrder}
            >
              Pedido Inteligente
            </Button>
          )}
        </div>
      )}
      {children}
      <OrderLines
        draft={draft}
        context={context}
        bought={bought}
        shelfStocks={shelfStocks}
        // The customer goes on naming products: a phone is ready for the next one, a desk one key away from it.
        onQuantityDone={() => (isCompact ? onSearch() : search.current?.focus())}
      />
      {comboGroupSuggestions(draft).map((group) => (
        <ComboGrupoSuggestionCard
          key={group.comboGrupoId}
          sugestao={group}
          onAplicar={(suggestion) => send({ type: 'comboGroupApplied', suggestion })}
        />
      ))}
      {appliedComboGroups(draft).map((group) => (
        <ComboGrupoSuggestionCard
          key={group.comboGrupoId}
          sugestao={group}
          aplicado
          onRemover={() => send({ type: 'comboGroupReopened', group, tab: 'itens' })}
        />
      ))}
    </div>
  );
}
