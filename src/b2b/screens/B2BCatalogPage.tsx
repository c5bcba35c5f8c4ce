/*
 * Shows the products that a customer can browse, narrowed first by group and then by the search
 * text. Each step is memoised on the one before: the group picks the list, the list makes a
 * finder, and the finder with the typed text gives what is shown. Search, group and view are held
 * by the address hooks, not by local state. The group chips load on their own, so the products
 * don't wait for them.
 */
import { IconSearchOff } from '@tabler/icons-react';
import { useEffect, useMemo } from 'react';
import { FilterChips } from '@/kit/fields/FilterChips';
import { SearchField } from '@/kit/fields/SearchField';
import { SegmentedFilter } from '@/kit/fields/SegmentedFilter';
import { QueryState } from '@/kit/lists/QueryState';
import { UnreadNote } from '@/kit/lists/UnreadNote';
import parts from '@/kit/look/parts.module.css';
import { useAddressParam } from '@/kit/page/useAddressParam';
import { useAddressSearch } from '@/kit/page/useAddressSearch';
import { runWhenIdle } from '@/shared/runWhenIdle';
import { countOf, textFinder } from '@/shared/text';
import { PortalPage } from '../components/PortalPage';
import { ProductCards } from '../components/ProductCards';
import { useB2BGroups, useB2BProducts } from '../data/catalog';
import { useClienteId } from '../data/cliente';
import type { PortalProduct } from '../rules/product';

/**
 * Stands for no group filter. It is both the default of the parameter and the value of the first
 * chip, so the two must stay the same.
 */
const ALL = 'todos';
/**
 * Takes the place of the products until they are read, so filter and finder work on an empty list
 * instead of undefined.
 */
const NO_PRODUCTS: PortalProduct[] = [];

export function B2BCatalogPage() {
  const products = useB2BProducts(useClienteId());
  const [search, setSearch] = useAddressSearch();
  const [group, setGroup] = useAddressParam<string>('grupo', ALL);
  const [view, setView] = useAddressParam<'cards' | 'lista'>('ver', 'cards');

  // A product without a group matches no chip and appears only under `ALL`.
  const inGroup = useMemo(() => {
    const all = products.data ?? NO_PRODUCTS;
    return group === ALL ? all : all.filter(({ grupoId }) => grupoId === group);
  }, [products.data, group]);
  // Depends on the list alone, so typing reuses the finder instead of preparing the texts again
  // for each letter. A new group or fresh products make a new one, which the effect below then
  // warms up again.
  const find = useMemo(() => textFinder(inGroup, ({ codigo, nome }) => [codigo, nome]), [inGroup]);
  // Made ready before the first letter, which would otherwise wait for thousands of texts.
  useEffect(() => runWhenIdle(() => find('a')), [find]);
  const shown = useMemo(() => find(search), [find, search]);

  // Emptiness is judged by `shown`, not by what was loaded: a search without a match gets the
  // empty message even when there are thousands of products. The count below the cards is likewise
  // that of the filtered list.
  return (
    <PortalPage
      title="Catálogo de Produtos"
      subtitle="Explore nossos produtos e adicione ao carrinho"
      search={
        <SearchField
          value={search}
          onChange={setSearch}
          placeholder="Buscar produtos por nome ou código..."
        />
      }
    >
      <SegmentedFilter
        label="Visualização"
        options={[
          { value: 'cards', label: 'Cards' },
          { value: 'lista', label: 'Lista' },
        ]}
        value={view}
        onChange={setView}
      />
      <B2BCategoryChips selectedId={group} onSelect={setGroup} />
      <QueryState
        query={products}
        isEmpty={() => shown.length === 0}
        empty={{
          icon: IconSearchOff,
          title: 'Nenhum produto encontrado',
          text: 'Tente ajustar os filtros ou termo de busca',
        }}
      >
        {() => (
          <>
            <ProductCards products={shown} view={view} />
            <p className={parts.quiet} role="status">
              Exibindo {countOf(shown.length, 'produto', 'produtos')}
            </p>
          </>
        )}
      </QueryState>
    </PortalPage>
  );
}

type ChipsProps = { selectedId: string; onSelect: (id: string) => void };

/**
 * The chosen id belongs to the page; this component only reads the groups and reports a choice.
 */
function B2BCategoryChips({ selectedId, onSelect }: ChipsProps) {
  const groups = useB2BGroups();
  // Covers groups that are loading, failed or empty alike: no chips are drawn, not even the one
  // for all products, and the note is given the query to judge by.
  if (!groups.data?.length) return <UnreadNote what="Os grupos de produtos" queries={[groups]} />;
  return (
    <FilterChips
      label="Grupos de produtos"
      options={[
        { value: ALL, label: 'Todos' },
        ...groups.data.map(({ id, nome }) => ({ value: id, label: nome })),
      ]}
      value={selectedId}
      onChange={onSelect}
    />
  );
}
