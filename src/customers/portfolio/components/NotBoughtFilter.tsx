/*
 * Edits the part of the filter draft that concerns products and groups not bought, and the window
 * of days it applies to. It keeps only the two search texts; the selections live in the draft
 * above and go back through `change`. Both lists are searched locally, with finders that are
 * rebuilt only when their data changes.
 */
import { useMemo, useState } from 'react';
import { useGruposProdutos } from '@/catalog/products/data/productGroups';
import { useProdutos } from '@/catalog/products/data/products';
import { CheckList } from '@/kit/records/CheckList';
import { joinFilled, textFinder } from '@/shared/text';
import { toggled } from '@/shared/toggled';
import { type ClienteFilters, janelaNaoComprouOptions } from '../rules/filters';
import styles from './ClienteFilters.module.css';
import { DaysChoice } from './DaysChoice';
import { FilterGroup } from './FilterGroup';

/**
 * Limits the rows drawn for a broad search. Products beyond the limit are reached by typing more,
 * and ones already ticked stay selected.
 */
const MOST_PRODUCTS = 100;

type Props = { draft: ClienteFilters; change: (changes: Partial<ClienteFilters>) => void };
/**
 * The shape that products and groups have in common, so one set of helpers serves both.
 */
type Named = { id: string; codigo: string | null; nome: string };

const textOf = ({ codigo, nome }: Named) => [codigo, nome];
/**
 * One shared array for "no data yet". A fresh `[]` at each render would change the memo's
 * dependency and rebuild the finder every time.
 */
const NOTHING: readonly Named[] = [];
/**
 * Code "10" and name "Café" become "10 · Café".
 */
const itemOf = ({ id, codigo, nome }: Named) => ({ id, label: joinFilled([codigo, nome], ' · ') });

/** Products and groups that a customer did not buy, and since when. */
export function NotBoughtFilter({ draft, change }: Props) {
  const [productSearch, setProductSearch] = useState('');
  const [groupSearch, setGroupSearch] = useState('');
  const { produtosNaoComprados: products, gruposNaoComprados: groups } = draft;
  // True once something is typed or a product is already chosen, because the chips of chosen
  // products need names too. Blanks alone do not count as a search.
  const productList = useProdutos(productSearch.trim() !== '' || products.length > 0);
  const groupList = useGruposProdutos();
  const allProducts = productList.data ?? NOTHING;
  const allGroups = groupList.data ?? NOTHING;
  const findProducts = useMemo(() => textFinder(allProducts, textOf), [allProducts]);
  const findGroups = useMemo(() => textFinder(allGroups, textOf), [allGroups]);
  // Names a chip by its id. While the list is absent, or lacks the id, the first eight characters
  // stand in: "a1b2c3d4-e5f6" shows as "a1b2c3d4".
  const nameIn = (rows: readonly Named[], id: string) =>
    rows.find((row) => row.id === id)?.nome ?? id.slice(0, 8);
  return (
    <FilterGroup title="Não comprou">
      <p className={styles.hint}>Mostra clientes que NÃO compraram nenhum dos itens selecionados abaixo.</p>
      <h4>Janela (deixe vazio = todo histórico)</h4>
      <DaysChoice
        label="Janela"
        presets={janelaNaoComprouOptions}
        presetLabel={(days) => `${days}d`}
        placeholder="Ou número de dias"
        value={draft.janelaNaoComprou}
        onChange={(janelaNaoComprou) => change({ janelaNaoComprou })}
      />
      <h4>Produtos</h4>
      <CheckList
        label="Produtos"
        placeholder="Buscar produto..."
        emptyText={productSearch.trim() ? 'Nenhum produto' : 'Digite para buscar um produto'}
        items={productSearch.trim() ? findProducts(productSearch).slice(0, MOST_PRODUCTS).map(itemOf) : []}
        selected={products}
        onToggle={(id) => change({ produtosNaoComprados: toggled(products, id) })}
        chipOf={(id) => nameIn(allProducts, id)}
        query={productList}
        search={productSearch}
        onSearchChange={setProductSearch}
      />
      <h4>Grupos de produto</h4>
      <CheckList
        label="Grupos de produto"
        placeholder="Buscar grupo..."
        emptyText="Nenhum grupo"
        items={findGroups(groupSearch).map(itemOf)}
        selected={groups}
        onToggle={(id) => change({ gruposNaoComprados: toggled(groups, id) })}
        chipOf={(id) => nameIn(allGroups, id)}
        query={groupList}
        search={groupSearch}
        onSearchChange={setGroupSearch}
      />
    </FilterGroup>
  );
}
