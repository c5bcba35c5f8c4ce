/*
 * Proposes products for an order in tabs by reason, lets the user search, tick and change
 * quantities, and hands the choice to the parent. The engine's answer is priced, then narrowed in
 * steps: less what was already added, then by tab and search, then by the ticks. Counts, totals
 * and buttons each read from one of these steps, so it matters which one is used. Added products
 * leave the list before the parent has answered and return if it refuses them. The parent owns the
 * order and the open state; search, ticks, quantities and added products live here.
 */
import { ActionIcon, Button, UnstyledButton } from '@mantine/core';
import {
  IconBulb,
  IconHelp,
  IconList,
  IconPackageOff,
  IconRepeat,
  IconTargetArrow,
  type TablerIcon,
} from '@tabler/icons-react';
import { useMemo, useState } from 'react';
import { PlainDialog } from '@/kit/dialogs/PlainDialog';
import { SearchField } from '@/kit/fields/SearchField';
import { QueryState, SkeletonRows } from '@/kit/lists/QueryState';
import { type Tone, toneClass } from '@/kit/marks/tones';
import { formatMoney } from '@/shared/money';
import { countOf } from '@/shared/text';
import { useSmartOrderSuggestions } from '../data/smartOrder';
import {
  type EditedQuantities,
  handedOver,
  isInTab,
  matchesSuggestion,
  type PriceOf,
  pricedSuggestions,
  type SmartOrderSuggestion,
  type SmartOrderTab,
  suggestedQuantity,
  suggestedTotal,
} from '../rules/smartOrder';
import { SmartOrderSuggestionCard } from './SmartOrderSuggestionCard';
import { SmartOrderTourDialog } from './SmartOrderTourDialog';
import styles from './smartOrder.module.css';
import { useSmartOrderTour } from './useSmartOrderTour';

type Props = {
  open: boolean;
  onOpenChange: (open: boolean) => void;
  /**
   * Without a customer no request is built, and the engine isn't asked.
   */
  clienteId: string | null;
  clienteNome?: string;
  /**
   * Part of the request: a new array makes a new request, so the parent should pass the same one
   * while the order is unchanged.
   */
  itensAtuais?: readonly { produto_id: string; quantidade: number }[];
  priceTableId?: string | null;
  /** What the order will charge for one unit of a product that the engine knows at this price. */
  priceOf: PriceOf;
  /** Answers whether the product is in the order now. */
  onAddItem: (suggestion: SmartOrderSuggestion, quantity: number, runId: string) => Promise<boolean>;
  /** Answers with the ids of the products that are in the order now. */
  onApplyAll: (suggestions: readonly SmartOrderSuggestion[], runId: string) => Promise<readonly string[]>;
};

/**
 * Shown in this order. Each badge counts what isInTab admits among the products not yet added,
 * whatever the search says.
 */
const TABS: readonly { tab: SmartOrderTab; label: string; icon: TablerIcon; tone: Tone }[] = [
  { tab: 'recorrente', label: 'Recorrentes', icon: IconRepeat, tone: 'info' },
  { tab: 'ruptura', label: 'Ruptura', icon: IconPackageOff, tone: 'danger' },
  { tab: 'mix_ideal', label: 'Mix Ideal', icon: IconTargetArrow, tone: 'success' },
  { tab: 'nbo', label: 'Oportunidades', icon: IconBulb, tone: 'warning' },
  { tab: 'todos', label: 'Todos', icon: IconList, tone: 'neutral' },
];

/**
 * One array for all renders: a fresh [] as the default would differ each time and defeat the
 * useMemo that builds the request.
 */
const NO_LINES: NonNullable<Props['itensAtuais']> = [];
/**
 * Shared as the starting value of two states, which is fine as long as each update copies the set
 * instead of changing it.
 */
const NOTHING: ReadonlySet<string> = new Set();

/** Proposes what to add to the order, and how much of it. Keeps its choices while it is closed. */
export function SmartOrderDialog(props: Props) {
  const { open, onOpenChange, clienteId, clienteNome, itensAtuais = NO_LINES, priceTableId = null } = props;
  const { priceOf, onAddItem, onApplyAll } = props;
  // Until the first tour is completed it opens with the dialog, and leaving it closes the dialog
  // as well. Later the help button opens it, and leaving it ends just the tour.
  const tour = useSmartOrderTour();
  const [tab, setTab] = useState<SmartOrderTab>('recorrente');
  const [search, setSearch] = useState('');
  // Ids ticked in any tab. They outlast a change of tab or search, but only those in view are
  // acted upon.
  const [selection, setSelection] = useState(NOTHING);
  // Quantities the user typed, by product id; a product without an entry keeps the one suggested.
  const [edited, setEdited] = useState<EditedQuantities>({});
  // Ids handed to the order, including those still waiting for its answer.
  const [added, setAdded] = useState(NOTHING);
  const request = useMemo(
    () => clienteId && { cliente_id: clienteId, itens_atuais: itensAtuais, tabela_preco_id: priceTableId },
    [clienteId, itensAtuais, priceTableId],
  );
  // Asked only while it is shown: each line of the order would be another question to the engine.
  const reply = useSmartOrderSuggestions(open && request ? request : null);
  // Each product taken asks anew: the rest of the list stays meanwhile, also where the signal is lost on the way.
  const [last, setLast] = useState(reply.data);
  // Setting state during render makes React start over at once with the new value, before the
  // children are drawn. The comparison is what ends it: on the second pass both are the same.
  if (reply.data && reply.data !== last) setLast(reply.data);
  // While a new request is under way the previous answer stands in; only before the first one is
  // there none at all.
  const answer = reply.data ?? last;
  // Goes back to the parent with each addition, so that it can be tied to the run that proposed
  // it.
  const runId = answer?.suggestion_run_id ?? '';
  const priced = pricedSuggestions(answer?.sugestoes ?? [], priceOf);
  // The basis for the tab counts and for applying everything: independent of tab, search and
  // ticks.
  const left = priced.filter(({ produto_id }) => !added.has(produto_id));
  const shown = left.filter((each) => isInTab(each, tab) && matchesSuggestion(each, search));
  // Cut to what is in view, so a product ticked in one tab is neither counted nor added from
  // another. Its tick remains and counts again once it is back in view.
  const selected = shown.filter(({ produto_id }) => selection.has(produto_id));
  // An empty list doesn't count as fully selected, or the button would offer to untick nothing.
  const isAllSelected = shown.length > 0 && selected.length === shown.length;
  const close = () => onOpenChange(false);

  // Set.delete answers whether the id was there, so one call either removes it or shows that it
  // must be added. The copy is needed because React skips an update that returns the same set.
  const toggle = (id: string) =>
    setSelection((before) => {
      const next = new Set(before);
      if (!next.delete(id)) next.add(id);
      return next;
    });

  /** Off the list at once, against a second tap; what the order refused comes back. */
  async function takeOff(suggestions: readonly SmartOrderSuggestion[], adding: Promise<readonly string[]>) {
    // Fixed before the wait, so that the ids taken back afterwards are just those of this call.
    const ids = suggestions.map(({ produto_id }) => produto_id);
    // Built from the state at the time of the update, as several additions may be under way at
    // once; a set captured at render would lose the ids of the others.
    setAdded((before) => new Set([...before, ...ids]));
    // Untick them as well, or a product that is refused would come back already ticked.
    setSelection((before) => new Set([...before].filter((id) => !ids.includes(id))));
    const taken = await adding;
    // Of a, b and c with a and c taken, only b leaves the set and is listed again. Ids from other
    // calls aren't in ids and stay where they are.
    setAdded((before) => new Set([...before].filter((id) => !ids.includes(id) || taken.includes(id))));
  }

  async function addEach(suggestions: readonly SmartOrderSuggestion[]) {
    // The additions start together instead of one after another. Promise.all keeps the order of
    // the suggestions whichever finishes first, and the filter below relies on that to match
    // answers by index.
    const answers = await Promise.all(
      suggestions.map((each) => onAddItem(each, handedOver(each, edited), runId)),
    );
    return suggestions.filter((_, index) => answers[index]).map(({ produto_id }) => produto_id);
  }
  // The additions have already started when takeOff runs, since its arguments are evaluated first;
  // it hides the products in the same tick and only then waits.
  const add = (suggestions: readonly SmartOrderSuggestion[]) =>
    void takeOff(suggestions, addEach(suggestions));

  // The engine's own counts for the whole answer. Unlike the badges of the tabs they don't drop as
  // products are added, and neither does the total beside them, which is taken from priced.
  const { resumo } = answer ?? {};
  return (
    <PlainDialog
      opened={open}
      onClose={close}
      fillsPhone
      size="xl"
      title={
        <span className={styles.title}>
          Pedido Inteligente{clienteNome && ` — ${clienteNome}`}
          <ActionIcon aria-label="Ver tour guiado" title="Ver tour guiado" onClick={tour.startTour}>
            <IconHelp size={20} aria-hidden />
          </ActionIcon>
        </span>
      }
      classNames={{ content: styles.content, body: styles.body }}
    >
      <SmartOrderTourDialog
        open={tour.showTour || !tour.tourCompleted}
        // The first tour can't be put aside, but Escape and the back button must lead out of it.
        onOpenChange={tour.tourCompleted ? tour.setShowTour : close}
        onComplete={tour.markCompleted}
      />
      {resumo && (
        <div className={styles.summary}>
          {resumo.total_ruptura > 0 && (
            <span className={`${styles.badge} ${toneClass('danger')}`}>
              {resumo.total_ruptura} em ruptura
            </span>
          )}
          <span>{resumo.total_recorrentes} recorrentes</span>
          <span>{resumo.total_mix} mix ideal</span>
          {resumo.total_nbo > 0 && <span>{resumo.total_nbo} oportunidades</span>}
          <b>Sugestão total: {formatMoney(suggestedTotal(priced))}</b>
        </div>
      )}
      <div className={styles.search}>
        <SearchField
          label="Buscar produto"
          placeholder="Buscar produto..."
          value={search}
          onChange={setSearch}
        />
        <Button
          variant="default"
          onClick={() =>
            setSelection(isAllSelected ? NOTHING : new Set(shown.map(({ produto_id }) => produto_id)))
          }
        >
          {isAllSelected ? 'Desmarcar todos' : 'Selecionar todos'}
        </Button>
      </div>
      <div className={styles.tabs} role="tablist">
        {TABS.map(({ tab: id, label, icon: Icon, tone }) => (
          <UnstyledButton
            key={id}
            role="tab"
            aria-selected={id === tab}
            aria-label={label}
            className={`${styles.tab} ${toneClass(tone)}`}
            onClick={() => setTab(id)}
          >
            <Icon size={18} aria-hidden />
            <span className={styles.tabLabel}>{label}</span>
            <b>{left.filter((each) => isInTab(each, id)).length}</b>
          </UnstyledButton>
        ))}
      </div>
      <div className={styles.list}>
        {answer ? (
          <QueryState query={{ ...reply, data: shown }}>
            {(suggestions) =>
              suggestions.length === 0 ? (
                <p className={styles.note}>Nenhuma sugestão nesta categoria</p>
              ) : (
                <ul>
                  {suggestions.map((suggestion) => (
                    <SmartOrderSuggestionCard
                      key={suggestion.produto_id}
                      sugestao={suggestion}
                      selected={selection.has(suggestion.produto_id)}
                      quantity={suggestedQuantity(suggestion, edited)}
                      onToggleSelect={() => toggle(suggestion.produto_id)}
                      onQuantityChange={(quantity) =>
                        setEdited((before) => ({ ...before, [suggestion.produto_id]: quantity }))
                      }
                      onAdd={() => add([suggestion])}
                    />
                  ))}
                </ul>
              )
            }
          </QueryState>
        ) : reply.isLoading ? (
          <SkeletonRows count={5} height={120} />
        ) : (
          <div className={styles.note} role="alert">
            <p>Erro ao carregar sugestões</p>
            <Button variant="default" loading={reply.isFetching} onClick={() => reply.refetch()}>
              Tentar novamente
            </Button>
          </div>
        )}
      </div>
      <div className={styles.foot}>
        <Button variant="default" onClick={close}>
          Cancelar
        </Button>
        {selected.length > 0 ? (
          <Button
            className={styles.chosen}
            onClick={() => {
              // Not awaited: the dialog closes at once, and the answer is still dealt with
              // afterwards because this component keeps its state while closed. The total on the
              // button uses the edited quantities, as does each addition.
              add(selected);
              close();
            }}
          >
            Adicionar {countOf(selected.length, 'item', 'itens')} (
            {formatMoney(suggestedTotal(selected, edited))})
          </Button>
        ) : null}
        <Button
          variant={selected.length > 0 ? 'default' : 'filled'}
          disabled={!answer?.sugestoes.length}
          onClick={() => {
            if (priced.length === 0) return;
            // What is only shown, with quantity 0, is chosen one by one.
            const proposed = left.filter(({ quantidade_sugerida }) => quantidade_sugerida > 0);
            // Works on what is left in every tab, not just the one in view, and ignores search and
            // ticks. The whole list goes to the parent in one call, and the ids it answers with
            // decide what stays off the list.
            void takeOff(proposed, onApplyAll(proposed, runId));
            close();
          }}
        >
          Aplicar tudo
        </Button>
      </div>
    </PlainDialog>
  );
}
