/*
 * Offers five kinds of catalog entries as tabs, each a searchable checklist, with a summary of
 * what is chosen below them. The selection belongs to the caller: it comes in as targets, and a
 * toggle hands a whole new object back through onChange. TargetLists brings four catalog queries
 * into one array of uniform entries, from which tabs, panels and summary are all drawn. TargetList
 * draws one entry and keeps nothing but its search text.
 */
import { Tabs } from '@mantine/core';
import { useMemo, useState } from 'react';
import { useCombos } from '@/catalog/combos/data/fixedCombos';
import { useCombosGrupo } from '@/catalog/combos/data/groupCombos';
import { useGruposProdutosAtivos } from '@/catalog/products/data/productGroups';
import { useProdutos } from '@/catalog/products/data/products';
import parts from '@/kit/look/parts.module.css';
import { CheckList } from '@/kit/records/CheckList';
import { formatNumber, formatPercent } from '@/shared/numbers';
import type { QueryLike } from '@/shared/queryLike';
import { countOf, textFinder } from '@/shared/text';
import { toggled } from '@/shared/toggled';
import type { TargetKind, Targets } from '../rules/generation';
import styles from './leads.module.css';

type Item = { id: string; label: string; note?: string; chip?: string };
/**
 * The kind does double duty as key into Targets and as value that ties a tab to its panel, so it
 * must be unique among the lists. The texts one and many are the singular and plural for the
 * summary.
 */
type List = {
  kind: TargetKind;
  tab: string;
  placeholder: string;
  emptyText: string;
  one: string;
  many: string;
  items: Item[];
  query: QueryLike<unknown>;
};

/**
 * Code '12' with name 'Cola' gives the label '12 - Cola', which the search looks through, and the
 * chip 'Cola'.
 */
const coded = ({ id, codigo, nome }: { id: string; codigo: string | null; nome: string }): Item => ({
  id,
  label: `${codigo} - ${nome}`,
  chip: nome,
});

type Props = { targets: Targets; onChange: (targets: Targets) => void };

/** What a customer should have bought, chosen in five ways. */
export function TargetLists({ targets, onChange }: Props) {
  const products = useProdutos();
  const groups = useGruposProdutosAtivos();
  const combos = useCombos();
  const groupCombos = useCombosGrupo();
  // Categories have no query of their own. Products without one add nothing, as the empty array
  // flattens away, and the Set drops repeats: 'Tintas', null, 'Cola', 'Tintas' become 'Cola',
  // 'Tintas'. Until products arrive the list is empty.
  const categories = useMemo(
    () => [...new Set(products.data?.flatMap(({ categoria }) => categoria || []))].sort(),
    [products.data],
  );
  // Items are empty until their query has data. Products clear the chip that coded sets, so a
  // chosen product shows its full label with the code. A category is its own id and borrows the
  // query of the products.
  const lists: List[] = [
    {
      kind: 'produtos',
      tab: 'Produtos',
      placeholder: 'Buscar produtos...',
      emptyText: 'Nenhum produto encontrado',
      one: 'produto selecionado',
      many: 'produtos selecionados',
      items: products.data?.map((product) => ({ ...coded(product), chip: undefined })) ?? [],
      query: products,
    },
    {
      kind: 'grupos',
      tab: 'Grupos',
      placeholder: 'Buscar grupos...',
      emptyText: 'Nenhum grupo encontrado',
      one: 'grupo selecionado',
      many: 'grupos selecionados',
      items: groups.data?.map(coded) ?? [],
      query: groups,
    },
    {
      kind: 'categorias',
      tab: 'Categorias',
      placeholder: 'Buscar categorias...',
      emptyText: 'Nenhuma categoria encontrada',
      one: 'categoria selecionada',
      many: 'categorias selecionadas',
      items: categories.map((name) => ({ id: name, label: name })),
      query: products,
    },
    {
      kind: 'combos',
      tab: 'C. Fixos',
      placeholder: 'Buscar combos fixos...',
      emptyText: 'Nenhum combo fixo encontrado',
      one: 'combo fixo selecionado',
      many: 'combos fixos selecionados',
      items: combos.data?.map(coded) ?? [],
      query: combos,
    },
    {
      kind: 'combosGrupo',
      tab: 'C. Variáveis',
      placeholder: 'Buscar combos variáveis...',
      emptyText: 'Nenhum combo variável encontrado',
      one: 'combo variável selecionado',
      many: 'combos variáveis selecionados',
      items:
        groupCombos.data?.map((combo) => ({
          ...coded(combo),
          note: `(mín: ${formatNumber(combo.quantidade_minima ?? 0, 3)}, desc: ${formatPercent(combo.desconto_percentual ?? 0)})`,
        })) ?? [],
      query: groupCombos,
    },
  ];
  // Looks at all kinds, not just the open tab; with nothing chosen the summary is left out
  // altogether.
  const chosen = lists.filter(({ kind }) => targets[kind].length > 0);
  // A toggle copies targets and replaces just the array of its own kind, so choices made under
  // other tabs stay.
  return (
    <section className={styles.group}>
      <h3>Itens Alvo</h3>
      <Tabs defaultValue="produtos">
        <Tabs.List>
          {lists.map(({ kind, tab }) => (
            <Tabs.Tab key={kind} value={kind}>
              {tab}
            </Tabs.Tab>
          ))}
        </Tabs.List>
        {lists.map((list) => (
          <Tabs.Panel key={list.kind} value={list.kind} pt="sm" className={styles.stack}>
            <TargetList
              list={list}
              selected={targets[list.kind]}
              onToggle={(id) => onChange({ ...targets, [list.kind]: toggled(targets[list.kind], id) })}
            />
          </Tabs.Panel>
        ))}
      </Tabs>
      {chosen.length > 0 && (
        <div className={parts.quiet}>
          Resumo da seleção:
          {chosen.map(({ kind, one, many }) => (
            <div key={kind}>• {countOf(targets[kind].length, one, many)}</div>
          ))}
        </div>
      )}
    </section>
  );
}

type ListProps = { list: List; selected: string[]; onToggle: (id: string) => void };

function TargetList({ list, selected, onToggle }: ListProps) {
  const [search, setSearch] = useState('');
  const { tab, items, ...texts } = list;
  // Typing renders this component alone with the same items, so the finder is built once and
  // reused for each new text.
  const find = useMemo(() => textFinder(items, ({ label }) => label), [items]);
  // A chosen id may have no item, as while the catalog loads; then the bare id is shown, and the
  // chip can still be drawn.
  const nameOf = (id: string) => {
    const item = items.find((one) => one.id === id);
    return item?.chip ?? item?.label ?? id;
  };
  return (
    <CheckList
      label={tab}
      placeholder={texts.placeholder}
      emptyText={texts.emptyText}
      query={texts.query}
      items={find(search)}
      selected={selected}
      onToggle={onToggle}
      search={search}
      onSearchChange={setSearch}
      chipOf={nameOf}
    />
  );
}
