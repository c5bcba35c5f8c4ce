/*
 * Offers suggested products for one customer, to be added singly or as a marked group. The reply
 * is first reduced to products not yet in the order and repriced with priceOf; list, count, total
 * and adding work from that reduced list. Marks and quantities are local state and reach the order
 * only through add, which hands over one product after another and logs each one that got in.
 * Changing the customer mounts the inner component anew and so clears this state.
 */
import { Button, Checkbox, Collapse, UnstyledButton } from '@mantine/core';
import {
  IconArrowsJoin,
  IconChevronDown,
  IconHistory,
  IconRefresh,
  IconSparkles,
  IconStar,
  IconUsers,
  type TablerIcon,
} from '@tabler/icons-react';
import { useState } from 'react';
import { QuantityField } from '@/kit/fields/QuantityField';
import { SkeletonRows } from '@/kit/lists/QueryState';
import { type Tone, toneClass } from '@/kit/marks/tones';
import { formatMoneyPoint } from '@/shared/money';
import { useLogSugestaoMix, useMixSuggestions } from '../../data/mixSuggestions';
import {
  type ChosenQuantities,
  type MixSuggestion,
  quantityBaseLabel,
  quantityFor,
  suggestionValue,
} from '../../rules/mixSuggestion';
import styles from './mix.module.css';

type Props = {
  /**
   * Serves both to ask for suggestions and to hide products that the order already has.
   */
  clienteId: string | null;
  itensAtuais: readonly { produto_id: string; quantidade: number }[];
  /** What the order will charge for one unit of a product with this base price. */
  priceOf: (productId: string, price: number | null | undefined) => number;
  /** Answers whether the product is in the order now. */
  onAddProduto: (
    productId: string,
    name: string,
    price: number | null | undefined,
    quantity: number,
  ) => Promise<boolean>;
};

/**
 * Keyed by tipo_motivo of a suggestion; a key that is missing here is drawn with a neutral tone
 * and a star.
 */
const mixMotiveStyles: Readonly<Record<string, { tone: Tone; icon: TablerIcon }>> = {
  historico: { tone: 'info', icon: IconHistory },
  similares: { tone: 'success', icon: IconUsers },
  cross_sell: { tone: 'purple', icon: IconArrowsJoin },
  reativacao: { tone: 'orange', icon: IconRefresh },
  recomendado: { tone: 'warning', icon: IconStar },
};

const amount = (value: number) => formatMoneyPoint(value);
const countText = (count: number) => `${count} ${count === 1 ? 'item' : 'itens'}`;

/** Products that this customer's mix still lacks. */
export function MixSuggestionsPanel(props: Props) {
  // What was chosen and added belongs to one customer.
  return props.clienteId ? <CustomerSuggestions key={props.clienteId} {...props} /> : null;
}

/**
 * Shared as the starting value of two states and for clearing the marks, so it must stay empty;
 * changes build a new Set instead.
 */
const NOTHING: ReadonlySet<string> = new Set();

function CustomerSuggestions({ clienteId, itensAtuais, priceOf, onAddProduto }: Props) {
  const reply = useMixSuggestions(clienteId, itensAtuais);
  const log = useLogSugestaoMix();
  const [opened, setOpened] = useState(false);
  // Ids added from this panel. They stay hidden even if the line later leaves the order, until the
  // component is mounted anew.
  const [added, setAdded] = useState(NOTHING);
  const [marked, setMarked] = useState(NOTHING);
  // Holds only quantities that the user changed; quantityFor receives it together with the
  // suggestion to find the quantity that counts.
  const [chosen, setChosen] = useState<ChosenQuantities>({});
  const [isAdding, setIsAdding] = useState(false);

  if (reply.isLoading) return <SkeletonRows count={1} height={52} />;
  // Comes after the loading check, since data is missing then, too, and the error would flash up
  // first.
  if (!reply.data) return <p className={styles.note}>Erro ao carregar sugestões</p>;

  const inOrder = new Set(itensAtuais.map((item) => item.produto_id));
  // From here on preco_venda is the price that priceOf gives, so the rows, the total and what add
  // passes on agree. The reply's own objects are copied, not changed.
  const shown = reply.data.sugestoes
    .filter(({ produto_id }) => !inOrder.has(produto_id) && !added.has(produto_id))
    .map((each) => ({ ...each, preco_venda: priceOf(each.produto_id, each.preco_venda) }));
  // Also reached when the reply had suggestions but each of them is already in the order or was
  // added here.
  if (shown.length === 0) {
    return <p className={styles.note}>{reply.data.mensagem || 'Sem sugestões de mix para este cliente'}</p>;
  }
  // Taken from the shown rows, because marked can still hold the id of a product that has
  // meanwhile entered the order another way. With three ids marked and one of them no longer
  // shown, two are counted, totalled and added.
  const selected = shown.filter(({ produto_id }) => marked.has(produto_id));
  const total = selected.reduce((sum, suggestion) => sum + suggestionValue(suggestion, chosen), 0);
  const toggle = ({ produto_id }: MixSuggestion) =>
    setMarked(
      new Set(
        marked.has(produto_id) ? [...marked].filter((id) => id !== produto_id) : [...marked, produto_id],
      ),
    );

  // Serves the button of one row and that of the marked group alike. The suggestions and chosen
  // quantities are those of the render in which the button was pressed, so a quantity changed
  // while this runs does not count for it.
  async function add(suggestions: readonly MixSuggestion[]) {
    setIsAdding(true);
    try {
      // One at a time: the next product waits until the previous one is added and its log call has
      // settled. If onAddProduto rejects, the loop ends there and the products already added
      // remain.
      for (const suggestion of suggestions) {
        const { produto_id, nome, preco_venda, score, motivo } = suggestion;
        const isAdded = await onAddProduto(produto_id, nome, preco_venda, quantityFor(suggestion, chosen));
        // A product that did not get in stays listed and marked, and the rest are still tried.
        if (!isAdded) continue;
        // Built from the latest state, not from the set seen at the click; in a loop with awaits
        // that older set would drop the ids added in earlier rounds.
        setAdded((before) => new Set([...before, produto_id]));
        setMarked((before) => new Set([...before].filter((id) => id !== produto_id)));
        // Awaited, but a failure only goes to the console, so it neither stops the remaining
        // products nor takes back the added one.
        await log
          .mutateAsync({ cliente_id: clienteId, produto_id, score, motivo, aceito: true })
          // The line is in the order, which is what matters to the user.
          .catch((error) => console.error('Erro ao logar sugestão:', error));
      }
    } finally {
      // Runs after a rejection, too; otherwise the add buttons would stay locked.
      setIsAdding(false);
    }
  }

  return (
    <section className={styles.panel}>
      <UnstyledButton className={styles.head} aria-expanded={opened} onClick={() => setOpened(!opened)}>
        <IconSparkles size={20} aria-hidden />
        <b>Sugestões de Mix Ideal</b>
        <span className={styles.count}>{shown.length}</span>
        <IconChevronDown size={20} className={styles.chevron} aria-hidden />
      </UnstyledButton>
      <Collapse expanded={opened}>
        <div className={styles.bar}>
          <Button
            size="sm"
            variant="subtle"
            onClick={() =>
              setMarked(
                selected.length === shown.length ? NOTHING : new Set(shown.map((each) => each.produto_id)),
              )
            }
          >
            {selected.length === shown.length ? 'Desmarcar todos' : 'Selecionar todos'}
          </Button>
          {selected.length > 0 && (
            <>
              <span data-figures>{amount(total)}</span>
              <Button size="sm" loading={isAdding} onClick={() => add(selected)}>
                Adicionar {countText(selected.length)}
              </Button>
            </>
          )}
        </div>
        <ul className={styles.list}>
          {shown.map((suggestion) => (
            <li key={suggestion.produto_id} data-marked={marked.has(suggestion.produto_id) || undefined}>
              <Suggestion
                suggestion={suggestion}
                chosen={chosen}
                isMarked={marked.has(suggestion.produto_id)}
                isAdding={isAdding}
                onToggle={() => toggle(suggestion)}
                onQuantity={(quantity) => setChosen({ ...chosen, [suggestion.produto_id]: quantity })}
                onAdd={() => add([suggestion])}
              />
            </li>
          ))}
        </ul>
      </Collapse>
    </section>
  );
}

type SuggestionProps = {
  suggestion: MixSuggestion;
  chosen: ChosenQuantities;
  isMarked: boolean;
  isAdding: boolean;
  onToggle: () => void;
  /**
   * Gets a whole number of at least 1: the field's value is truncated and then raised if needed,
   * so 2.7 gives 2, and 0 or a missing value gives 1.
   */
  onQuantity: (quantity: number) => void;
  onAdd: () => void;
};

function Suggestion({
  suggestion,
  chosen,
  isMarked,
  isAdding,
  onToggle,
  onQuantity,
  onAdd,
}: SuggestionProps) {
  const { nome, codigo, motivo, tipo_motivo, preco_venda, base_calculo } = suggestion;
  const { tone, icon: Icon } = mixMotiveStyles[tipo_motivo] ?? { tone: 'neutral', icon: IconStar };
  return (
    <>
      <Checkbox
        className={styles.name}
        label={`${nome} (${codigo})`}
        checked={isMarked}
        onChange={onToggle}
        size="sm"
      />
      <span className={`${styles.motive} ${toneClass(tone)}`}>
        <Icon size={14} aria-hidden /> {motivo}
      </span>
      <div className={styles.figures} data-figures>
        <span title={quantityBaseLabel(base_calculo)}>
          <QuantityField
            label={`Quantidade de ${nome}`}
            hideLabel
            value={quantityFor(suggestion, chosen)}
            min={1}
            maxDigits={0}
            onChange={(quantity) => onQuantity(Math.max(1, Math.trunc(quantity ?? 1)))}
          />
        </span>
        <span>
          × {preco_venda ? amount(preco_venda) : 'R$ 0,00'} ={' '}
          <b>{amount(suggestionValue(suggestion, chosen))}</b>
        </span>
        <Button size="sm" variant="default" disabled={isAdding} onClick={onAdd}>
          Adicionar
        </Button>
      </div>
    </>
  );
}
