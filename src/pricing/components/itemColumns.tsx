/*
 * Builds the columns of the item list, including the price cells that turn into input fields. It
 * holds no state: which field is open and which prices were refused come in through `Deeds`, and
 * each click goes back out through `edit` or `remove`. Whether `edit` is given decides between a
 * list that can be worked on and one that can only be read. A price cell is thus plain text, a
 * button or an input, in step with the owner's state.
 */
import {
  IconAlertTriangle,
  IconPencil,
  IconTrash,
  IconTrendingDown,
  IconTrendingUp,
} from '@tabler/icons-react';
import { RowMenu } from '@/kit/lists/RowMenu';
import type { TableColumn } from '@/kit/lists/tableView';
import { formatMoney } from '@/shared/money';
import type { PricingItem } from '../data/tableItems';
import { type EditedPrice, marginText, marginTone } from '../rules/tableItems';
import { ItemPriceField } from './ItemPriceField';
import styles from './pricing.module.css';

export type Editing = { id: string; field: EditedPrice };

type Deeds = {
  tableId: string;
  editing: Editing | null;
  /** Missing in a table that can only be read. */
  edit?: (editing: Editing | null) => void;
  /** Prices that were typed and not stored, by `refusedKey`. */
  refused: Readonly<Record<string, number>>;
  /**
   * The key must come from `refusedKey`, as the cells look refused prices up by it.
   */
  onRefused: (key: string, price: number) => void;
  remove: (item: PricingItem) => void;
};

const toneColour = {
  danger: 'var(--danger)',
  warning: 'var(--warning)',
  success: 'var(--success)',
  neutral: 'var(--ink-quiet)',
};

/**
 * Draws a margin with its tone and perhaps an icon. `mark` chooses the icon for losses and whether
 * good margins get one: at -3 `warning` gives the triangle and `trend` the falling arrow, at 12
 * only `trend` gives the rising arrow, and at 5 neither gives an icon.
 */
function Margin({ value, mark }: { value: number | null; mark: 'warning' | 'trend' }) {
  // Null means that no margin is known and must be caught before the comparisons, where it would
  // count as 0.
  if (value === null) return '-';
  const falling = mark === 'warning' ? IconAlertTriangle : IconTrendingDown;
  const Icon = value < 0 ? falling : mark === 'trend' && value >= 10 ? IconTrendingUp : null;
  return (
    <span style={{ color: toneColour[marginTone(value)], whiteSpace: 'nowrap' }}>
      {Icon && <Icon size={14} aria-hidden />} {marginText(value)}
    </span>
  );
}

/**
 * Joins item and price into one key, such as `a1:preco_min`, because the two prices of an item can
 * be refused independently. The editor uses it to drop entries and the cells to find them, so both
 * sides have to go through here.
 */
export const refusedKey = ({ id, field }: Editing) => `${id}:${field}`;

export function itemColumns(deeds: Deeds): TableColumn<PricingItem>[] {
  const { tableId, editing, edit, refused, onRefused, remove } = deeds;
  // Returns the cell renderer for one of the two prices, so both behave alike. `name` is the
  // wording for screen readers and for the input's label.
  const priceOf = (field: EditedPrice, name: string) => (item: PricingItem) => {
    const key = refusedKey({ id: item.id, field });
    // A refused price goes before the stored one, so what the user typed stays in sight. With 12
    // stored and 15 refused the cell reads 15. The `??` lets a refused 0 through as well.
    const value = refused[key] ?? item[field];
    const text = value === null ? '-' : formatMoney(value);
    // Comes before the check for an open field, since closing that field needs `edit`.
    if (!edit) return text;
    // Both item and price must match; by the item alone, its two price cells would open together.
    if (editing?.id === item.id && editing.field === field)
      return (
        <span className={styles.edited}>
          <span aria-hidden>{text}</span>
          <ItemPriceField
            tableId={tableId}
            item={item}
            field={field}
            label={name}
            refused={refused[key]}
            onRefused={(price) => onRefused(key, price)}
            onClose={() => edit(null)}
          />
        </span>
      );
    // A real button, so the price can be reached by keyboard. Its label replaces the content for
    // screen readers, which is why it repeats the price.
    return (
      <button
        type="button"
        className={styles.price}
        data-price={field}
        aria-label={`${name} de ${item.produto?.nome ?? 'produto'}: ${text}`}
        onClick={() => edit({ id: item.id, field })}
      >
        {text}
        {key in refused && <small className={styles.refused}>Não salvo</small>}
      </button>
    );
  };
  return [
    {
      key: 'codigo',
      title: 'Código',
      onPhone: 'line',
      // Sorting gets the bare value while the cell draws the display. `produto` may be missing,
      // hence the optional access.
      sortBy: ({ produto }) => produto?.codigo,
      cell: ({ produto }) => produto?.codigo,
    },
    {
      key: 'produto',
      title: 'Produto',
      isMain: true,
      onPhone: 'title',
      sortBy: ({ produto }) => produto?.nome,
      cell: ({ produto }) => produto?.nome,
    },
    {
      key: 'ctu',
      title: 'CTU',
      align: 'right',
      // Tests for null and not for falsiness, so a cost of 0 is shown as money and not as a dash.
      cell: ({ ctu_snapshot }) => (ctu_snapshot === null ? '-' : formatMoney(ctu_snapshot)),
    },
    { key: 'min', title: 'P. Mínimo', align: 'right', cell: priceOf('preco_min', 'P. Mínimo') },
    {
      key: 'mcMin',
      title: 'MC Min%',
      align: 'right',
      // Sorts by the number, as the cell yields an element that has no order of its own.
      sortBy: ({ mc_min_pct }) => mc_min_pct,
      cell: ({ mc_min_pct }) => <Margin value={mc_min_pct} mark="warning" />,
    },
    { key: 'alvo', title: 'P. Alvo', align: 'right', cell: priceOf('preco_alvo', 'P. Alvo') },
    {
      key: 'mcAlvo',
      title: 'MC Alvo%',
      align: 'right',
      sortBy: ({ mc_alvo_pct }) => mc_alvo_pct,
      cell: ({ mc_alvo_pct }) => <Margin value={mc_alvo_pct} mark="trend" />,
    },
    ...(edit
      ? [
          {
            key: 'acoes',
            title: 'Ações',
            align: 'right' as const,
            onPhone: 'corner' as const,
            cell: (item: PricingItem) => (
              <RowMenu
                label={`Ações de ${item.produto?.nome ?? 'produto'}`}
                items={[
                  {
                    label: 'Editar P.Mínimo',
                    icon: IconPencil,
                    // Opens the same field as a click on the price itself, so both ways share the
                    // handling of refused prices.
                    onClick: () => edit({ id: item.id, field: 'preco_min' }),
                  },
                  {
                    label: 'Editar P.Alvo',
                    icon: IconPencil,
                    onClick: () => edit({ id: item.id, field: 'preco_alvo' }),
                  },
                  { label: 'Remover', icon: IconTrash, danger: true, onClick: () => remove(item) },
                ]}
              />
            ),
          },
        ]
      : []),
  ];
}
