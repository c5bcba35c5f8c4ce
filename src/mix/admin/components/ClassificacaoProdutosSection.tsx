/*
 * Lets an administrator give products a strategic role, one at a time in the table or several at
 * once through ticks. The outer component waits for the products and hands them to Classification,
 * which filters them by text, line, curve and role. The tiles count the whole catalogue and not
 * the filtered rows. Both ways of assigning go through the same function and the same mutation,
 * whose pending state blocks the controls for either.
 */
import { Badge, Button, NativeSelect } from '@mantine/core';
import { IconInbox } from '@tabler/icons-react';
import { useMemo, useState } from 'react';
import { useLinhasProdutoAtivas } from '@/catalog/products/data/productLines';
import { useProdutos } from '@/catalog/products/data/products';
import type { Product } from '@/catalog/products/rules/product';
import { SearchField } from '@/kit/fields/SearchField';
import { DataTable } from '@/kit/lists/DataTable';
import { MessageCard } from '@/kit/lists/MessageCard';
import { QueryState } from '@/kit/lists/QueryState';
import { KpiGrid, KpiTile } from '@/kit/marks/KpiTile';
import { Section } from '@/kit/page/Section';
import { useAddressFilters } from '@/kit/page/useAddressFilters';
import { useAddressSearch } from '@/kit/page/useAddressSearch';
import { SelectField } from '@/kit/pickers/SelectField';
import { formatNumber } from '@/shared/numbers';
import { textFinder } from '@/shared/text';
import { NextStep } from '@/shell/components/NextStep';
import { useSetStrategicRole } from '../data/strategicRoles';
import { type StrategicRole, strategicRoleOptions } from '../rules/strategicRoles';
import styles from './mixAdmin.module.css';

const ROWS_A_PAGE = 50;
/**
 * Two markers that are not stored values: ALL switches a filter off, and NONE, used by the role
 * filter, asks for products without a role.
 */
const ALL = 'all';
const NONE = 'none';
/**
 * Gives useAddressFilters its three keys and the state in which no filter applies.
 */
const noFilters = { linha: ALL, curva: ALL, papel: ALL };

/**
 * Widened to string so that the roles can share an option list with ALL, NONE and the empty value
 * of the native selects.
 */
const roles = strategicRoleOptions.map(({ value, label }) => ({ value: value as string, label }));
const curves = [
  { value: ALL, label: 'Todas as Curvas' },
  ...['A', 'B', 'C'].map((curve) => ({ value: curve, label: `Curva ${curve}` })),
];

/** What each product is sold for: volume, margin, strategy or an opportunity. */
export const ClassificacaoProdutosSection = () => (
  <QueryState query={useProdutos()}>{(products) => <Classification products={products} />}</QueryState>
);

/**
 * Mounted once the products are there, so the counts and the finder below need no case for missing
 * data.
 */
function Classification({ products }: { products: readonly Product[] }) {
  const [search, setSearch] = useAddressSearch();
  // Each select spreads the current filters and replaces its own key; a cleared select sends null,
  // which turns back into ALL.
  const [filters, setFilters] = useAddressFilters(noFilters);
  // Holds product ids. The filter handlers do not touch it, so changing a filter is not in itself
  // a way to clear the ticks.
  const [selected, setSelected] = useState<string[]>([]);
  // Null until a role is picked for the ticked products. The native select cannot hold null, so
  // its empty value stands for it, and Aplicar stays disabled meanwhile.
  const [role, setRole] = useState<string | null>(null);
  const lines = useLinhasProdutoAtivas();
  const save = useSetStrategicRole();
  // The finder over names and codes is rebuilt when the products change, not at each keystroke or
  // tick.
  const find = useMemo(() => textFinder(products, ({ nome, codigo }) => [nome, codigo]), [products]);
  // The text search comes first, and a product must then pass all three filters. An empty or
  // missing role is read as NONE: such a product passes with the role filter on ALL or NONE and
  // fails with any named role.
  const shown = find(search).filter(
    ({ linha_produto_id, curva_abc, papel_estrategico }) =>
      (filters.linha === ALL || linha_produto_id === filters.linha) &&
      (filters.curva === ALL || curva_abc === filters.curva) &&
      (filters.papel === ALL || (papel_estrategico || NONE) === filters.papel),
  );
  // Counts in products, not in shown, so the tiles hold still while filtering. Tiles exist for the
  // first three entries of strategicRoleOptions, so reordering that list changes which roles are
  // counted on top.
  const countOf = (wanted: string) =>
    products.filter(({ papel_estrategico }) => papel_estrategico === wanted).length;
  const classified = products.filter(({ papel_estrategico }) => papel_estrategico).length;
  // The check avoids 0 / 0, which would print NaN for an empty catalogue. With 37 of 120
  // classified the tile reads 37 (31%).
  const percent = products.length > 0 ? Math.round((classified / products.length) * 100) : 0;
  // Serves the bulk button with all ticked ids and the select in a row with an array of one.
  const assign = (ids: readonly string[], wanted: string) =>
    save.mutate(
      { ids, role: wanted as StrategicRole },
      {
        // Ticks and chosen role are cleared on success alone, so after a failure the same choice
        // can be applied again. A change made in a single row clears them as well.
        onSuccess: () => {
          setSelected([]);
          setRole(null);
        },
      },
    );

  return (
    <>
      <KpiGrid>
        <KpiTile title="Total de Produtos" value={formatNumber(products.length)} />
        <KpiTile title="Classificados" value={`${formatNumber(classified)} (${percent}%)`} />
        {strategicRoleOptions.slice(0, 3).map(({ value, label, tone }) => (
          <KpiTile key={value} title={label} value={formatNumber(countOf(value))} tone={tone} />
        ))}
      </KpiGrid>
      <div className={styles.filters} data-four>
        <SearchField
          label="Buscar"
          value={search}
          onChange={setSearch}
          placeholder="Buscar por nome ou código..."
        />
        <SelectField
          label="Linha de Produto"
          query={lines}
          options={[
            { value: ALL, label: 'Todas as Linhas' },
            ...(lines.data ?? []).map(({ id, nome }) => ({ value: id, label: nome })),
          ]}
          value={filters.linha}
          onChange={(linha) => setFilters({ ...filters, linha: linha ?? ALL })}
        />
        <SelectField
          label="Curva ABC"
          options={curves}
          value={filters.curva}
          onChange={(curva) => setFilters({ ...filters, curva: curva ?? ALL })}
        />
        <SelectField
          label="Papel Estratégico"
          options={[{ value: ALL, label: 'Todos' }, { value: NONE, label: 'Sem Classificação' }, ...roles]}
          value={filters.papel}
          onChange={(papel) => setFilters({ ...filters, papel: papel ?? ALL })}
        />
      </div>
      {selected.length > 0 && (
        <div className={styles.chosen}>
          <strong>{selected.length} produto(s) selecionado(s)</strong>
          <NativeSelect
            aria-label="Definir papel"
            data={[{ value: '', label: 'Definir papel...' }, ...roles]}
            value={role ?? ''}
            onChange={(event) => setRole(event.currentTarget.value || null)}
          />
          <Button disabled={!role} loading={save.isPending} onClick={() => role && assign(selected, role)}>
            Aplicar
          </Button>
        </div>
      )}
      <Section plain title={`Produtos (${formatNumber(shown.length)})`}>
        {shown.length === 0 ? (
          <MessageCard
            icon={IconInbox}
            title={
              products.length === 0
                ? 'Nenhum produto cadastrado'
                : 'Nenhum produto encontrado com os filtros aplicados'
            }
            text={products.length === 0 && <NextStep />}
          />
        ) : (
          <DataTable
            label="Produtos"
            rows={shown}
            rowKey={({ id }) => id}
            selection={{ selected, onChange: setSelected }}
            pageSize={ROWS_A_PAGE}
            columns={[
              { key: 'codigo', title: 'Código', cell: ({ codigo }) => codigo, onPhone: 'line' },
              { key: 'nome', title: 'Nome', cell: ({ nome }) => nome, isMain: true, onPhone: 'title' },
              { key: 'linha', title: 'Linha', cell: ({ linha_nome }) => linha_nome ?? '-' },
              {
                key: 'curva',
                title: 'Curva',
                cell: ({ curva_abc }) => (curva_abc ? <Badge color="gray">{curva_abc}</Badge> : '-'),
              },
              {
                key: 'papel',
                title: 'Papel Estratégico',
                width: 215,
                onPhone: 'wide',
                // Picking a role saves at once, with no further button. A product without a role
                // shows the placeholder, which is disabled and so cannot be picked to remove a
                // role. As save is shared, all these selects are locked while any assignment is
                // pending.
                cell: ({ id, nome, papel_estrategico }) => (
                  <NativeSelect
                    aria-label={`Papel estratégico de ${nome}`}
                    data={[{ value: '', label: 'Selecionar...', disabled: true }, ...roles]}
                    value={papel_estrategico ?? ''}
                    disabled={save.isPending}
                    onChange={(event) => assign([id], event.currentTarget.value)}
                  />
                ),
              },
            ]}
          />
        )}
      </Section>
    </>
  );
}
