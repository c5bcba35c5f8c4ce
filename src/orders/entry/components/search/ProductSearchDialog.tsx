/*
 * Shows a dialog in which a product is looked up by text and handed to the order form. The outer
 * part owns opening, closing and the price filter; the inner part owns the search text, the
 * purchase history of the customer and how many rows are drawn. Typed text goes from the input
 * into the search state, through an index shared by all openings, and comes out as the shown rows.
 * A pick by click or by Enter takes one common path: the dialog is closed first, then the product
 * goes to the caller. Stock is worked out while rows are drawn and is not part of the index.
 */
import { Button, Checkbox, CloseButton, TextInput } from '@mantine/core';
import { IconSearch } from '@tabler/icons-react';
import { type KeyboardEvent, memo, type ReactNode, useLayoutEffect, useMemo, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { PlainDialog } from '@/kit/dialogs/PlainDialog';
import { useTypedUpdate } from '@/kit/fields/useTypedUpdate';
import parts from '@/kit/look/parts.module.css';
import { useIsPhone } from '@/kit/page/useIsPhone';
import { toNumber } from '@/shared/toNumber';
import { useProdutosComHistorico } from '../../data/purchaseHistory';
import type { OrderProduct } from '../../rules/market';
import { indexProducts, type ProductIndex, searchProducts } from '../../rules/search/productSearch';
import { ProductRow } from './ProductRow';
import { ProductSalesHistoryDialog } from './ProductSalesHistoryDialog';
import styles from './search.module.css';

type Props = {
  open: boolean;
  onOpenChange: (open: boolean) => void;
  products: readonly OrderProduct[];
  onSelectProduct: (product: OrderProduct) => void;
  getProductPrice: (productId: string, basePrice: number) => number;
  /** In base units, like the stock. */
  getAlreadyAddedQty: (productId: string) => number;
  allowSalesWithoutStock: boolean;
  showStock?: boolean;
  clienteCodigo?: string | null;
  clienteNome?: string | null;
  /** Above the search. */
  head?: ReactNode;
};

/** Finds a product by a few letters or its code. While it is closed, changes of the order pass it by. */
export const ProductSearchDialog = memo(SearchDialog, (before, after) => !before.open && !after.open);

/**
 * The memo around this looks at `open` alone. While the dialog stays closed its props may be old
 * ones; the render that opens it brings the current ones, and the render that closes it still
 * passes because `open` was true before.
 */
function SearchDialog({ open, onOpenChange, head, ...props }: Props) {
  const isPhone = useIsPhone();
  // Kept out here and not in the search below, so the choice does not depend on how long the
  // dialog's content stays mounted.
  const [onlyPriced, setOnlyPriced] = useState(true);
  // The quantity of the chosen product is typed next, so the focus must not go back to the button.
  const [isPicked, setIsPicked] = useState(false);
  // The way out without a choice. A flag left by an earlier pick is cleared together with the
  // closing, so this time the focus may return to the button.
  const close = () => {
    setIsPicked(false);
    onOpenChange(false);
  };
  return (
    <PlainDialog
      opened={open}
      onClose={close}
      returnFocus={!isPicked}
      fillsPhone
      size="lg"
      withCloseButton={!isPhone}
      title={
        isPhone ? (
          <span className={parts.line} data-spread>
            Pesquisar Produto
            <Button variant="subtle" size="sm" onClick={close}>
              Fechar
            </Button>
          </span>
        ) : (
          'Pesquisar Produto'
        )
      }
      classNames={{ content: styles.content, body: styles.body, title: styles.title, header: styles.header }}
    >
      {head}
      <ProductSearch
        {...props}
        onlyPriced={onlyPriced}
        onOnlyPricedChange={setOnlyPriced}
        onPick={(product) => {
          // Set in the same batch as the closing, so the dialog already has `returnFocus` false
          // when it closes.
          setIsPicked(true);
          onOpenChange(false);
          props.onSelectProduct(product);
        }}
      />
    </PlainDialog>
  );
}

type SearchProps = Omit<Props, 'open' | 'onOpenChange' | 'onSelectProduct' | 'head'> & {
  onlyPriced: boolean;
  onOnlyPricedChange: (onlyPriced: boolean) => void;
  onPick: (product: OrderProduct) => void;
};

type Index = ProductIndex<OrderProduct>;
type PriceOf = Props['getProductPrice'];

/** Texts and prices of ten thousand products are made ready once for each list and table, not at each opening. */
const indexes = new WeakMap<PriceOf, { products: readonly OrderProduct[]; index: Index }>();

/**
 * An entry is valid for one price function and one product array, both compared by identity. The
 * caller must therefore pass the same function while prices stand still, or each call builds the
 * index anew, and must pass a new one when they change. Products altered inside the same array
 * would go unnoticed.
 */
function indexOf(products: readonly OrderProduct[], priceOf: PriceOf): Index {
  const known = indexes.get(priceOf);
  if (known?.products === products) return known.index;
  const index = indexProducts(products, priceOf);
  indexes.set(priceOf, { products, index });
  return index;
}

/** As many as a tall window shows; the others are drawn when the list is scrolled, not at every letter. */
const FIRST_ROWS = 16;
/**
 * Added at each step of scrolling: 16 rows become 56, then 96.
 */
const MORE_ROWS = 40;

/**
 * One constant map for "no history yet". A new empty map at each render would change a dependency
 * of the search memo, and so search again and throw away the count of drawn rows.
 */
const NOT_BOUGHT: ReadonlyMap<string, number> = new Map();

function ProductSearch({
  products,
  getProductPrice: priceOf,
  getAlreadyAddedQty,
  allowSalesWithoutStock,
  showStock = false,
  clienteCodigo = null,
  clienteNome = null,
  onlyPriced,
  onOnlyPricedChange,
  onPick,
}: SearchProps) {
  const [search, setSearch] = useState('');
  const bought = useProdutosComHistorico(clienteCodigo).data ?? NOT_BOUGHT;
  const [historyOf, setHistoryOf] = useState<OrderProduct | null>(null);
  const list = useRef<HTMLUListElement>(null);
  // Takes the text as an argument because Enter may have to search for letters that have not
  // reached the `search` state.
  const find = (search: string) => searchProducts(indexOf(products, priceOf), { search, onlyPriced, bought });
  // biome-ignore lint/correctness/useExhaustiveDependencies: `find` is made of these
  const { shown, hiddenCount } = useMemo(() => find(search), [products, search, onlyPriced, priceOf, bought]);

  // The count belongs to one result, remembered by identity. With 56 rows drawn and another letter
  // typed, `of` no longer matches and the same render falls back to 16, without an effect that
  // would first draw too many.
  const [drawn, setDrawn] = useState({ of: shown, count: FIRST_ROWS });
  const count = drawn.of === shown ? drawn.count : FIRST_ROWS;

  // biome-ignore lint/correctness/useExhaustiveDependencies: another search begins at its top
  useLayoutEffect(() => {
    if (list.current?.scrollTop) list.current.scrollTop = 0;
  }, [search]);

  // Takes what this order already holds off the available stock, both in base units. With 10
  // available and 10 in the order, 0 is free and the product is blocked, unless sales without
  // stock are allowed.
  const stockOf = (product: OrderProduct) => {
    const inOrder = getAlreadyAddedQty(product.id);
    const freeStock = toNumber(product.estoque_disponivel) - inOrder;
    return { inOrder, freeStock, isBlocked: freeStock <= 0 && !allowSalesWithoutStock };
  };

  // Read from the page at the moment of the call, so it holds just the rows drawn so far, without
  // the disabled ones.
  const rows = () => [...(list.current?.querySelectorAll<HTMLElement>('[data-product]:enabled') ?? [])];

  /** Enter takes the product when there is no doubt which one is meant. */
  function pickTyped(text: string) {
    // The list may still show the letters before the last one.
    const found = find(text).shown.map(({ product }) => product);
    // A full code wins over its longer neighbours: "12" may find 12, 120 and 312, and Enter still
    // takes 12. A single hit is taken even if the text is just part of its name.
    const code = text.trim().toLowerCase();
    const only = found.length === 1 ? found[0] : found.find(({ codigo }) => codigo.toLowerCase() === code);
    if (only && !stockOf(only).isBlocked) {
      onPick(only);
      return;
    }
    // Not the first row of the list before.
    flushSync(() => setSearch(text));
    // The flush above has already put the new rows on the page, so this focuses the first enabled
    // one of them. Nothing happens when there is none.
    rows()[0]?.focus();
  }

  // Moves the focus among the rows. At either end the index falls outside the array and the focus
  // stays where it is. With the focus on no row, `at` is -1, so the down arrow goes to the first
  // row and the up arrow does nothing.
  function handleListKey(event: KeyboardEvent) {
    if (event.key !== 'ArrowDown' && event.key !== 'ArrowUp') return;
    event.preventDefault();
    const all = rows();
    const at = all.indexOf(document.activeElement as HTMLElement);
    all[at + (event.key === 'ArrowDown' ? 1 : -1)]?.focus();
  }

  return (
    <>
      <SearchInput onSearch={setSearch} onEnter={pickTyped} onArrowDown={() => rows()[0]?.focus()} />
      <div className={styles.options}>
        <span>Exibindo até {shown.length} produto(s)</span>
        <OnlyPriced checked={onlyPriced} onChange={onOnlyPricedChange} />
      </div>
      {onlyPriced && hiddenCount > 0 && (
        <button type="button" className={styles.hidden} onClick={() => onOnlyPricedChange(false)}>
          {hiddenCount} produto(s) oculto(s) por não ter preço nesta tabela. <b>Mostrar</b>
        </button>
      )}
      {shown.length === 0 && <p className={styles.note}>Nenhum produto encontrado</p>}
      <ul
        ref={list}
        className={styles.list}
        data-with-history={bought.size > 0 || undefined}
        aria-label="Produtos"
        onKeyDown={handleListKey}
        onScroll={(event) => {
          const { scrollHeight, scrollTop, clientHeight } = event.currentTarget;
          // True when less than one more screenful lies below the visible part. With a height of
          // 600 and 1000 of content, at the top, 1000 is less than 1200 and more rows are drawn. A
          // count beyond the end does no harm, since `slice` stops there.
          if (count < shown.length && scrollHeight - scrollTop < 2 * clientHeight) {
            setDrawn({ of: shown, count: count + MORE_ROWS });
          }
        }}
      >
        {shown.slice(0, count).map(({ product, price }) => (
          <li key={product.id}>
            <ProductRow
              codigo={product.codigo}
              nome={product.nome}
              price={price}
              {...stockOf(product)}
              lastQuantity={clienteCodigo ? bought.get(product.codigo) : undefined}
              showStock={showStock}
              onPick={() => onPick(product)}
              onHistory={() => setHistoryOf(product)}
            />
          </li>
        ))}
      </ul>
      {historyOf && (
        <ProductSalesHistoryDialog
          open
          onOpenChange={() => setHistoryOf(null)}
          productCodigo={historyOf.codigo}
          productNome={historyOf.nome}
          clienteCodigo={clienteCodigo}
          clienteNome={clienteNome}
        />
      )}
    </>
  );
}

type InputProps = {
  onSearch: (text: string) => void;
  onEnter: (text: string) => void;
  onArrowDown: () => void;
};

/** Holds its own text: a letter is there at once, and the list follows. */
function SearchInput({ onSearch, onEnter, onArrowDown }: InputProps) {
  const [text, setText] = useState('');
  const update = useTypedUpdate();
  const change = (next: string) =>
    update(
      () => setText(next),
      () => onSearch(next),
    );
  return (
    <TextInput
      data-autofocus
      aria-label="Pesquisar produto"
      placeholder="Digite o nome ou código do produto..."
      value={text}
      onChange={(event) => change(event.currentTarget.value)}
      onKeyDown={(event) => {
        if (event.key !== 'Enter' && event.key !== 'ArrowDown') return;
        // Else the same key press would reach the row that gets the focus, and choose it.
        event.preventDefault();
        // Passes the input's own text, because the search state of the parent may be some letters
        // behind.
        if (event.key === 'Enter') onEnter(text);
        else onArrowDown();
      }}
      autoComplete="off"
      autoCorrect="off"
      autoCapitalize="off"
      spellCheck={false}
      enterKeyHint="search"
      leftSection={<IconSearch size={18} aria-hidden />}
      rightSection={text && <CloseButton size={36} aria-label="Limpar pesquisa" onClick={() => change('')} />}
    />
  );
}

/**
 * The change handler is a state setter and stays the same, so the memo spares the checkbox a
 * render while letters are typed.
 */
const OnlyPriced = memo(function OnlyPriced(props: {
  checked: boolean;
  onChange: (checked: boolean) => void;
}) {
  return (
    <Checkbox
      size="xs"
      label="Somente com preço"
      checked={props.checked}
      onChange={(event) => props.onChange(event.currentTarget.checked)}
    />
  );
});
