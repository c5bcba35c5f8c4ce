import { ActionIcon, Button } from '@mantine/core';
import { useMediaQuery } from '@mantine/hooks';
import {
  IconArrowsExchange,
  IconHistory,
  IconLayoutGrid,
  IconList,
  IconPackage,
  IconPencil,
  IconPlus,
} from '@tabler/icons-react';
import { useCallback, useMemo, useState } from 'react';
import { useIsAdmin } from '@/access/data/roles';
import { SearchField } from '@/kit/fields/SearchField';
import { SegmentedFilter } from '@/kit/fields/SegmentedFilter';
import { QueryState } from '@/kit/lists/QueryState';
import { VirtualList } from '@/kit/lists/VirtualList';
import { toneClass } from '@/kit/marks/tones';
import { useIsPhone } from '@/kit/page/useIsPhone';
import { SelectField } from '@/kit/pickers/SelectField';
import { chunksOf } from '@/shared/chunks';
import { AppPage } from '@/shell/components/AppPage';
import { ProdutoFormDialog } from '../products/components/ProdutoFormDialog';
import { ProdutoUnidadesDialog } from '../products/components/ProdutoUnidadesDialog';
import { useGruposProdutosAtivos } from '../products/data/productGroups';
import { useProdutos } from '../products/data/products';
import { findProducts, type Product } from '../products/rules/product';
import { EstoqueDigitacaoGrid } from '../stock/components/EstoqueDigitacaoGrid';
import { LetterButton } from '../stock/components/LetterButton';
import { MovimentacaoManualDialog } from '../stock/components/MovimentacaoManualDialog';
import { MovimentacoesEstoqueDialog } from '../stock/components/MovimentacoesEstoqueDialog';
import type { ProductActions } from '../stock/components/ProductButtons';
import { ProdutoEstoqueCard } from '../stock/components/ProdutoEstoqueCard';
import { ProdutoEstoqueRow } from '../stock/components/ProdutoEstoqueRow';
import { availableLetters, filterStock } from '../stock/rules/stockFilter';
import { countByStatus, STOCK_STATUSES } from '../stock/rules/stockStatus';
import styles from './EstoquePage.module.css';

type View = 'cards' | 'list' | 'grid';
type DialogName = 'units' | 'form' | 'movements' | 'manual';

const VIEWS = [
  { value: 'cards', label: 'Cards', icon: IconLayoutGrid },
  { value: 'list', label: 'Lista', icon: IconList },
  { value: 'grid', label: 'Digitação', icon: IconPencil },
] as const;

const NO_PRODUCTS: Product[] = [];

export function EstoquePage() {
  const isPhone = useIsPhone();
  const isAdmin = useIsAdmin().data === true;
  const [search, setSearch] = useState('');
  const [group, setGroup] = useState('all');
  const [letter, setLetter] = useState<string | null>(null);
  const [chosenView, setView] = useState<View>('cards');
  const [dialog, setDialog] = useState<{ name: DialogName | null; product: Product | null }>({
    name: null,
    product: null,
  });
  const products = useProdutos();
  const { data: groups = [] } = useGruposProdutosAtivos();

  const all = useMemo(() => findProducts(products.data ?? NO_PRODUCTS, search), [products.data, search]);
  const letters = useMemo(() => availableLetters(all), [all]);
  const shown = useMemo(() => filterStock(all, group, letter), [all, group, letter]);
  const counts = useMemo(() => countByStatus(shown), [shown]);
  const view = chosenView === 'grid' && !isAdmin ? 'cards' : chosenView;
  const isFiltered = !!search || group !== 'all' || !!letter;

  const openDialog = useCallback(
    (name: DialogName, product: Product | null = null) => setDialog({ name, product }),
    [],
  );
  // The product stays while its dialog fades out.
  const dialogState = (name: DialogName) => ({
    open: dialog.name === name,
    onOpenChange: (open: boolean) => !open && setDialog((before) => ({ ...before, name: null })),
  });
  const actions = useMemo(
    () => ({
      isAdmin,
      onEdit: (product: Product) => openDialog('form', product),
      onManageUnits: (product: Product) => openDialog('units', product),
      onViewMovimentacoes: (product: Product) => openDialog('movements', product),
    }),
    [isAdmin, openDialog],
  );

  return (
    <AppPage title="Estoque" subtitle={products.data && `${shown.length} produtos`}>
      <div className={styles.page}>
        <div className={styles.tools}>
          <SegmentedFilter<View>
            label="Visualização"
            options={VIEWS.filter(({ value }) => value !== 'grid' || isAdmin).map(
              ({ value, label, icon: Icon }) => ({
                value,
                label: isPhone ? <Icon size={20} aria-label={label} /> : label,
              }),
            )}
            value={view}
            onChange={setView}
          />
          <span className={styles.spacer} />
          <ToolButton label="Movimentações" icon={IconHistory} onClick={() => openDialog('movements')} />
          {isAdmin && (
            <>
              <ToolButton
                label="Movimentação"
                icon={IconArrowsExchange}
                onClick={() => openDialog('manual')}
              />
              <ToolButton label="Novo" icon={IconPlus} variant="filled" onClick={() => openDialog('form')} />
            </>
          )}
        </div>
        <div className={styles.filters}>
          <div className={styles.search}>
            <SearchField
              value={search}
              onChange={setSearch}
              placeholder="Buscar por nome, código ou categoria..."
            />
          </div>
          <LetterButton letter={letter} onChange={setLetter} available={letters} />
          <SelectField
            label="Grupo"
            hideLabel
            options={[
              { value: 'all', label: 'Todos os grupos' },
              { value: 'sem-grupo', label: 'Sem grupo' },
              ...groups.map(({ id, nome }) => ({ value: id, label: nome })),
            ]}
            value={group}
            onChange={(next) => setGroup(next ?? 'all')}
          />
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
          }}
        >
          {() =>
            view === 'grid' ? (
              <EstoqueDigitacaoGrid produtos={shown} isAdmin={isAdmin} />
            ) : (
              <Products view={view} products={shown} actions={actions} />
            )
          }
        </QueryState>
      </div>
      <ProdutoUnidadesDialog {...dialogState('units')} produto={dialog.product} />
      <ProdutoFormDialog {...dialogState('form')} editingProduto={dialog.product} />
      <MovimentacoesEstoqueDialog
        {...dialogState('movements')}
        produtoId={dialog.product?.id}
        produtoNome={dialog.product?.nome}
      />
      <MovimentacaoManualDialog {...dialogState('manual')} />
    </AppPage>
  );
}

type ToolProps = {
  label: string;
  icon: typeof IconHistory;
  variant?: 'default' | 'filled';
  onClick: () => void;
};

function ToolButton({ label, icon: Icon, variant = 'default', onClick }: ToolProps) {
  return useIsPhone() ? (
    <ActionIcon variant={variant} color="accent" aria-label={label} title={label} onClick={onClick}>
      <Icon size={20} aria-hidden />
    </ActionIcon>
  ) : (
    <Button variant={variant} leftSection={<Icon size={18} aria-hidden />} onClick={onClick}>
      {label}
    </Button>
  );
}

type ProductsProps = {
  view: 'cards' | 'list';
  products: readonly Product[];
  actions: Omit<ProductActions, 'produto'>;
};

function Products({ view, products, actions }: ProductsProps) {
  const isWide = useMediaQuery('(min-width: 75em)', false, { getInitialValueInEffect: false });
  const isPhone = useIsPhone();
  const columns = isPhone ? 1 : isWide ? 3 : 2;
  const lines = useMemo(() => chunksOf(products, columns), [products, columns]);
  if (view === 'list') {
    return (
      <VirtualList
        label="Produtos"
        items={products}
        itemKey={(product) => product.id}
        renderItem={(product) => <ProdutoEstoqueRow produto={product} {...actions} />}
        estimatedHeight={57}
      />
    );
  }
  return (
    <VirtualList
      label="Produtos"
      items={lines}
      itemKey={(line) => line[0]!.id}
      renderItem={(line) => (
        <div className={styles.cards} style={{ gridTemplateColumns: `repeat(${columns}, minmax(0, 1fr))` }}>
          {line.map((product) => (
            <ProdutoEstoqueCard key={product.id} produto={product} {...actions} />
          ))}
        </div>
      )}
      estimatedHeight={170}
      gap={12}
    />
  );
}
