/*
 * Lists the products with their unit cost, counts how many have one, and opens a dialog to edit a
 * single product. Products and cost snapshots come from two queries, which are joined here by
 * product id through a map of the latest costs. The tiles count the whole catalogue, while the
 * search narrows only the table. Costs can also be generated in bulk, with the progress shown
 * above the tiles.
 */
import { ActionIcon, Button } from '@mantine/core';
import { IconPackage, IconPencil, IconWand } from '@tabler/icons-react';
import { useMemo, useState } from 'react';
import { useProdutos } from '@/catalog/products/data/products';
import type { Product } from '@/catalog/products/rules/product';
import { SearchField } from '@/kit/fields/SearchField';
import { DataTable } from '@/kit/lists/DataTable';
import { MessageCard } from '@/kit/lists/MessageCard';
import { ProgressList } from '@/kit/lists/ProgressList';
import { QueryState } from '@/kit/lists/QueryState';
import parts from '@/kit/look/parts.module.css';
import { KpiGrid, KpiTile } from '@/kit/marks/KpiTile';
import { StatusPill } from '@/kit/marks/StatusPill';
import { Section } from '@/kit/page/Section';
import { useAddressSearch } from '@/kit/page/useAddressSearch';
import { formatMoney } from '@/shared/money';
import { textFinder } from '@/shared/text';
import { NextStep } from '@/shell/components/NextStep';
import { useBulkSeedPricingCtu, usePricingCtuSnapshots } from '../data/unitCosts';
import { latestCosts } from '../rules/unitCost';
import { CtuDialog } from './CtuDialog';
import { waitFor } from './waitFor';

/**
 * Limits the rows rendered, not the search: all products are searched first, and a note below the
 * table gives the full number of matches.
 */
const LISTED = 50;
/**
 * One shared array, so that `all` keeps its identity while the products are still loading. A new
 * `[]` at each render would make the memoised finder below be rebuilt each time.
 */
const NO_PRODUCTS: Product[] = [];

/** What each product costs until it stands at the customer's door. */
export function CtuCustosSection() {
  const [text, setText] = useAddressSearch();
  // The product whose dialog is open, or null for none. Closing the dialog sets it back to null.
  const [edited, setEdited] = useState<Product | null>(null);
  const products = useProdutos();
  const costs = usePricingCtuSnapshots();
  const seed = useBulkSeedPricingCtu();
  const all = products.data ?? NO_PRODUCTS;
  // Maps a product id to its latest cost. The memo depends on costs.data and not on the fallback
  // array, so typing in the search doesn't compute it again.
  const latest = useMemo(() => latestCosts(costs.data ?? []), [costs.data]);
  // The finder is built once per product list and then called with the current text at each
  // render, which keeps typing cheap.
  const find = useMemo(() => textFinder(all, ({ codigo, nome }) => [codigo, nome]), [all]);
  const matching = find(text);
  // Counts products that have a cost, not entries in the map, so a cost whose product isn't in the
  // list can't push the coverage above 100% or `missing` below zero. With 199 of 200 covered,
  // missing is 1 and the coverage tile shows 99%: 99.5 is rounded down, so 100% appears only when
  // nothing is missing.
  const covered = all.filter(({ id }) => latest.has(id)).length;
  const missing = all.length - covered;
  // Before both queries have data the counts mislead: with products read but costs still loading,
  // each product would seem to lack a cost. The bulk button therefore waits for this flag.
  const isRead = products.data !== undefined && costs.data !== undefined;

  return (
    <Section
      plain
      title="CTU - Custo Total Unitário"
      description="Configure o custo aterrissado de cada produto para o simulador de preços."
      actions={
        isRead &&
        missing > 0 && (
          <Button
            variant="default"
            leftSection={<IconWand size={18} aria-hidden />}
            loading={seed.isPending}
            onClick={() => seed.mutate(all.map(({ id, custo, preco_base }) => ({ id, custo, preco_base })))}
          >
            Gerar CTU em Massa ({missing})
          </Button>
        )
      }
    >
      <QueryState query={waitFor(products, costs)}>
        {() => (
          <>
            {seed.progress && <ProgressList steps={[{ name: 'Produtos', ...seed.progress }]} />}
            <KpiGrid>
              <KpiTile title="Total de Produtos" value={all.length} />
              <KpiTile title="Com CTU" value={covered} />
              <KpiTile title="Sem CTU" value={missing} tone={missing ? 'warning' : undefined} />
              <KpiTile
                title="Cobertura"
                value={`${all.length ? Math.floor((covered / all.length) * 100) : 0}%`}
              />
            </KpiGrid>
            <Section plain title="Produtos" description="Clique em um produto para configurar seu CTU">
              <SearchField value={text} onChange={setText} placeholder="Buscar por código ou nome..." />
              {matching.length === 0 && (
                <MessageCard
                  icon={IconPackage}
                  tone="neutral"
                  title="Nenhum produto encontrado"
                  text={!text && <NextStep />}
                />
              )}
              {matching.length > 0 && (
                <DataTable
                  label="Produtos"
                  rows={matching.slice(0, LISTED)}
                  rowKey={({ id }) => id}
                  onRowClick={setEdited}
                  columns={[
                    { key: 'codigo', title: 'Código', onPhone: 'line', cell: ({ codigo }) => codigo },
                    { key: 'nome', title: 'Nome', isMain: true, onPhone: 'title', cell: ({ nome }) => nome },
                    {
                      key: 'custo',
                      title: 'Custo',
                      align: 'right',
                      // Zero and an absent cost both show a dash here, as neither is truthy.
                      cell: ({ custo }) => (custo ? formatMoney(custo) : '-'),
                    },
                    {
                      key: 'ctu',
                      title: 'CTU',
                      align: 'right',
                      // Asks whether there is an entry, not whether the amount is truthy, so a
                      // calculated cost of zero is shown as money. The same check makes the
                      // non-null assertion hold.
                      cell: ({ id }) => (latest.has(id) ? formatMoney(latest.get(id)!.ctu) : '-'),
                    },
                    {
                      key: 'status',
                      title: 'Status',
                      cell: ({ id }) => (
                        <StatusPill
                          size="sm"
                          tone={latest.has(id) ? 'success' : 'warning'}
                          label={latest.has(id) ? 'Calculado' : 'Pendente'}
                        />
                      ),
                    },
                    {
                      key: 'acoes',
                      title: 'Ações',
                      align: 'right',
                      onPhone: 'corner',
                      // The button sets the same product as a click on its row. If the click also
                      // reaches the row, the second call changes nothing.
                      cell: (product) => (
                        <ActionIcon
                          aria-label={`Configurar CTU de ${product.nome}`}
                          onClick={() => setEdited(product)}
                        >
                          <IconPencil size={19} aria-hidden />
                        </ActionIcon>
                      ),
                    },
                  ]}
                />
              )}
              {matching.length > LISTED && (
                <p className={parts.quiet}>
                  Mostrando {LISTED} de {matching.length} produtos. Use a busca para filtrar.
                </p>
              )}
            </Section>
          </>
        )}
      </QueryState>
      <CtuDialog
        product={edited}
        latest={edited ? latest.get(edited.id) : undefined}
        onClose={() => setEdited(null)}
      />
    </Section>
  );
}
