import { Button, Checkbox, CloseButton, Modal, TextInput } from '@mantine/core';
import { IconSearch } from '@tabler/icons-react';
import { type KeyboardEvent, useDeferredValue, useMemo, useRef, useState } from 'react';
import { useLayer } from '@/kit/layers';
import { useIsPhone } from '@/kit/useIsPhone';
import { VirtualList } from '@/kit/VirtualList';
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
};

/** Finds a product by a few letters or its code. */
export function ProductSearchDialog({ open, onOpenChange, ...props }: Props) {
  const isPhone = useIsPhone();
  const isTop = useLayer(open);
  const [onlyPriced, setOnlyPriced] = useState(true);
  // The quantity of the chosen product is typed next, so the focus must not go back to the button.
  const [isPicked, setIsPicked] = useState(false);
  const close = () => {
    setIsPicked(false);
    onOpenChange(false);
  };
  return (
    <Modal
      opened={open}
      onClose={() => isTop() && close()}
      returnFocus={!isPicked}
      fullScreen={isPhone}
      radius={isPhone ? 0 : undefined}
      size="lg"
      withCloseButton={!isPhone}
      title={
        isPhone ? (
          <span className={styles.phoneTitle}>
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
      <ProductSearch
        {...props}
        onlyPriced={onlyPriced}
        onOnlyPricedChange={setOnlyPriced}
        onPick={(product) => {
          setIsPicked(true);
          onOpenChange(false);
          props.onSelectProduct(product);
        }}
      />
    </Modal>
  );
}

type SearchProps = Omit<Props, 'open' | 'onOpenChange' | 'onSelectProduct'> & {
  onlyPriced: boolean;
  onOnlyPricedChange: (onlyPriced: boolean) => void;
  onPick: (product: OrderProduct) => void;
};

type Index = ProductIndex<OrderProduct>;
type PriceOf = Props['getProductPrice'];

/** Texts and prices of ten thousand products are made ready once for each list and table, not at each opening. */
const indexes = new WeakMap<PriceOf, { products: readonly OrderProduct[]; index: Index }>();

function indexOf(products: readonly OrderProduct[], priceOf: PriceOf): Index {
  const known = indexes.get(priceOf);
  if (known?.products === products) return known.index;
  const index = indexProducts(products, priceOf);
  indexes.set(priceOf, { products, index });
  return index;
}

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
  const [text, setText] = useState('');
  const search = useDeferredValue(text);
  const bought = useProdutosComHistorico(clienteCodigo).data ?? NOT_BOUGHT;
  const [historyOf, setHistoryOf] = useState<OrderProduct | null>(null);
  const list = useRef<HTMLDivElement>(null);
  const find = (search: string) => searchProducts(indexOf(products, priceOf), { search, onlyPriced, bought });
  // biome-ignore lint/correctness/useExhaustiveDependencies: `find` is made of these
  const { shown, hiddenCount } = useMemo(() => find(search), [products, search, onlyPriced, priceOf, bought]);

  const stockOf = (product: OrderProduct) => {
    const inOrder = getAlreadyAddedQty(product.id);
    const freeStock = toNumber(product.estoque_disponivel) - inOrder;
    return { inOrder, freeStock, isBlocked: freeStock <= 0 && !allowSalesWithoutStock };
  };

  const rows = () => [...(list.current?.querySelectorAll<HTMLElement>('[data-product]:enabled') ?? [])];

  function handleSearchKey(event: KeyboardEvent) {
    if (event.key === 'ArrowDown') {
      event.preventDefault();
      rows()[0]?.focus();
    } else if (event.key === 'Enter') {
      // The list may still show the letters before the last one.
      const found = find(text).shown.map(({ product }) => product);
      const code = text.trim().toLowerCase();
      const only = found.length === 1 ? found[0] : found.find(({ codigo }) => codigo.toLowerCase() === code);
      if (only && !stockOf(only).isBlocked) onPick(only);
      else rows()[0]?.focus();
    }
  }

  function handleListKey(event: KeyboardEvent) {
    if (event.key !== 'ArrowDown' && event.key !== 'ArrowUp') return;
    event.preventDefault();
    const all = rows();
    const at = all.indexOf(document.activeElement as HTMLElement);
    all[at + (event.key === 'ArrowDown' ? 1 : -1)]?.focus();
  }

  return (
    <>
      <TextInput
        data-autofocus
        aria-label="Pesquisar produto"
        placeholder="Digite o nome ou código do produto..."
        value={text}
        onChange={(event) => setText(event.currentTarget.value)}
        onKeyDown={handleSearchKey}
        autoComplete="off"
        autoCorrect="off"
        autoCapitalize="off"
        spellCheck={false}
        enterKeyHint="search"
        leftSection={<IconSearch size={18} aria-hidden />}
        rightSection={
          text && <CloseButton size={36} aria-label="Limpar pesquisa" onClick={() => setText('')} />
        }
      />
      <div className={styles.options}>
        <span>Exibindo até {shown.length} produto(s)</span>
        <Checkbox
          size="sm"
          label="Somente com preço"
          checked={onlyPriced}
          onChange={(event) => onOnlyPricedChange(event.currentTarget.checked)}
        />
      </div>
      {onlyPriced && hiddenCount > 0 && (
        <button type="button" className={styles.hidden} onClick={() => onOnlyPricedChange(false)}>
          {hiddenCount} produto(s) oculto(s) por não ter preço nesta tabela. <b>Mostrar</b>
        </button>
      )}
      {shown.length === 0 && <p className={styles.note}>Nenhum produto encontrado</p>}
      {/* biome-ignore lint/a11y/noStaticElementInteractions: the arrows move between the buttons inside */}
      <div ref={list} className={styles.list} onKeyDown={handleListKey}>
        {shown.length > 0 && (
          <VirtualList
            // Another search begins at its top.
            key={search}
            items={shown}
            itemKey={({ product }) => product.id}
            estimatedHeight={showStock ? 84 : 64}
            height="100%"
            label="Produtos"
            renderItem={({ product, price }) => (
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
            )}
          />
        )}
      </div>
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
