/*
 * Lets a user tick many products and move them to one target, or take them out of theirs, in a
 * single write. Search text and filter decide which products are shown, while the ticked ids are
 * held separately and go to `assign` together with the chosen target. The caller says what a
 * target is through `targetOf`, `targetNameOf` and the texts, so the dialog itself knows nothing
 * of groups or lines. Its choices are cleared on opening and, after a successful write, only as
 * far as they were saved.
 */
import { Badge, Button, Checkbox, Group, Stack, Text } from '@mantine/core';
import { IconCheck } from '@tabler/icons-react';
import { useMemo, useState } from 'react';
import type { DialogState } from '@/kit/dialogs/dialogState';
import { useOnOpen } from '@/kit/dialogs/useOnOpen';
import { ViewDialog } from '@/kit/dialogs/ViewDialog';
import { QueryState } from '@/kit/lists/QueryState';
import { SelectField } from '@/kit/pickers/SelectField';
import { CheckList } from '@/kit/records/CheckList';
import { countOf, textFinder } from '@/shared/text';
import { toggled } from '@/shared/toggled';
import { useProdutos } from '../data/products';
import type { Product } from '../rules/product';

/**
 * Both values stand in select lists next to the ids of targets, so no target may have one of them
 * as its id.
 */
const ALL = 'all';
const NONE = 'none';

type Target = { id: string; nome: string; cor?: string | null };

type Props = DialogState & {
  title: string;
  description?: string;
  /** What products are put into, such as groups or lines. */
  targets: readonly Target[];
  /**
   * Gives the id of the product's present target; null and undefined both count as having none.
   */
  targetOf: (product: Product) => string | null | undefined;
  /** Names it also where it is no longer among the targets. */
  targetNameOf: (product: Product) => string | null | undefined;
  texts: {
    filter: string;
    all: string;
    none: string;
    target: string;
    targetPlaceholder: string;
    remove: string;
    search: string;
    /**
     * Gets the number of ticked products, for the text of the button.
     */
    apply: (count: number) => string;
  };
  /** `target` is null where the products are taken out of theirs. */
  assign: (productIds: string[], target: Target | null) => Promise<unknown>;
  /**
   * Shows the button as loading during the write; the list itself stays usable.
   */
  isAssigning: boolean;
};

/** Puts many products into a group or line at once, or takes them out of theirs. */
export function AssignProductsDialog({ open, onOpenChange, title, description, ...props }: Props) {
  const { targets, targetOf, targetNameOf, texts, assign, isAssigning } = props;
  const [search, setSearch] = useState('');
  const [filter, setFilter] = useState(ALL);
  // Ids stay in here when search or filter hide their rows, so `apply` also sends products that
  // are ticked but not in view.
  const [selected, setSelected] = useState<string[]>([]);
  // Null means that nothing is chosen yet and keeps the button disabled; taking products out is a
  // choice of its own, `NONE`.
  const [target, setTarget] = useState<string | null>(null);
  const products = useProdutos(open);
  // The finder is rebuilt only when the product data changes, not on each key typed or box ticked.
  const find = useMemo(
    () => textFinder(products.data ?? [], ({ nome, codigo, categoria }) => [nome, codigo, categoria]),
    [products.data],
  );
  // The state outlives a closed dialog as long as the component stays mounted, so without this the
  // next opening would start with old ticks.
  useOnOpen(open, () => {
    setSearch('');
    setFilter(ALL);
    setSelected([]);
    setTarget(null);
  });

  // Serves two lookups by id: the chosen target in `apply` and the colour of a product's present
  // target.
  const byId = new Map(targets.map((each) => [each.id, each]));
  // Three cases: `ALL` lets everything through, `NONE` only products without a target, and any
  // other value is the id that the product's target must equal.
  const isInFilter = (product: Product) => {
    const current = targetOf(product) ?? null;
    return filter === ALL || (filter === NONE ? current === null : current === filter);
  };
  // Shared by the filter and the destination; each puts its own entries in front.
  const options = targets.map(({ id, nome }) => ({ value: id, label: nome }));

  // Sends the ticked products to the chosen target. `NONE` is not a key of `byId`, so the lookup
  // gives null, which tells `assign` to take the products out. `assign` has to reject on failure,
  // since a resolved promise unticks the products.
  function apply() {
    assign(selected, byId.get(target ?? '') ?? null).then(
      () => {
        // More may be ticked while a slow line saves the first ones.
        const saved = new Set(selected);
        // Works on the present list, not the one from the click: with a and b sent and c ticked
        // meanwhile, c stays ticked.
        setSelected((now) => now.filter((id) => !saved.has(id)));
        // Another batch needs its destination chosen anew.
        setTarget(null);
      },
      () => {
        // The write has told it, and everything stays chosen for another try.
      },
    );
  }

  return (
    <ViewDialog opened={open} onClose={() => onOpenChange(false)} title={title} size="lg">
      <Stack gap="sm">
        {description && <Text c="dimmed">{description}</Text>}
        <SelectField
          label={texts.filter}
          options={[{ value: ALL, label: texts.all }, { value: NONE, label: texts.none }, ...options]}
          value={filter}
          onChange={(next) => setFilter(next ?? ALL)}
        />
        <QueryState query={products} isEmpty={() => false}>
          {() => {
            // The search runs over all products first, then the filter narrows what it found.
            const shown = find(search).filter(isInFilter);
            // A set keeps the check below quick when many products are ticked.
            const ticked = new Set(selected);
            // `every` is true for an empty list, so without the length check the box would appear
            // ticked when nothing is found.
            const isAllTicked = shown.length > 0 && shown.every(({ id }) => ticked.has(id));
            return (
              <>
                <Group gap="sm" mih={44}>
                  <Checkbox
                    label={
                      selected.length > 0
                        ? `${selected.length} produto(s) selecionado(s)`
                        : countOf(shown.length, 'produto', 'produtos')
                    }
                    checked={isAllTicked}
                    onChange={() => setSelected(isAllTicked ? [] : shown.map(({ id }) => id))}
                  />
                  {selected.length > 0 && (
                    <Button variant="subtle" onClick={() => setSelected([])}>
                      Limpar seleção
                    </Button>
                  )}
                </Group>
                <CheckList
                  label="Produtos"
                  items={shown.map((product) => ({
                    id: product.id,
                    label: product.nome,
                    note: (
                      <Note
                        product={product}
                        current={targetNameOf(product)}
                        color={byId.get(targetOf(product) ?? '')?.cor}
                        none={texts.none}
                      />
                    ),
                  }))}
                  selected={selected}
                  onToggle={(id) => setSelected((before) => toggled(before, id))}
                  search={search}
                  onSearchChange={setSearch}
                  placeholder={texts.search}
                  emptyText="Nenhum produto encontrado"
                />
              </>
            );
          }}
        </QueryState>
        <SelectField
          label={texts.target}
          placeholder={texts.targetPlaceholder}
          disabled={selected.length === 0}
          options={[{ value: NONE, label: texts.remove }, ...options]}
          value={target}
          onChange={setTarget}
        />
        <Text size="sm" c="dimmed" hidden={selected.length > 0}>
          Marque os produtos para escolher o destino.
        </Text>
        <Button
          leftSection={<IconCheck size={18} aria-hidden />}
          disabled={selected.length === 0 || !target}
          loading={isAssigning}
          onClick={apply}
        >
          {texts.apply(selected.length)}
        </Button>
      </Stack>
    </ViewDialog>
  );
}

type NoteProps = {
  product: Product;
  current: string | null | undefined;
  /**
   * Looked up among the present targets, so a product whose target is no longer listed can have a
   * name here but no colour.
   */
  color: string | null | undefined;
  none: string;
};

/**
 * Code and present target of one product, below its name in the list. Without a target the badge
 * turns grey and shows the text for none. The elements are spans, which HTML allows inside a label
 * or a line of text, where a div is not.
 */
const Note = ({ product, current, color, none }: NoteProps) => (
  <Group gap={8} component="span">
    Cód: {product.codigo}
    <Badge
      component="span"
      size="sm"
      color={current ? undefined : 'gray'}
      leftSection={color && <ColorDot color={color} />}
    >
      {current ?? none}
    </Badge>
  </Group>
);

/**
 * A span is inline by default and would ignore width and height, hence `display: 'block'`. A
 * radius of 4 on a side of 8 makes it round.
 */
const ColorDot = ({ color }: { color: string }) => (
  <span style={{ display: 'block', width: 8, height: 8, borderRadius: 4, background: color }} />
);
