/*
 * Shows the owner's dashboard: figures, best sellers, margins, top customers and quick links. The
 * layout supplies the shop, and Dashboard loads its orders once and derives a single summary that
 * feeds the figures and two of the tables. Product counts and margins come from useGoodsOnSale
 * instead, so they can appear before or after the order figures. The only thing written from here
 * is the switch that puts the shop online or offline.
 */
import { Badge, Button, SimpleGrid, Switch } from '@mantine/core';
import {
  IconCash,
  IconPackage,
  IconReceipt,
  IconRepeat,
  IconShoppingCart,
  IconUsers,
} from '@tabler/icons-react';
import { useMemo } from 'react';
import { Link, Navigate } from 'react-router';
import { DataTable } from '@/kit/lists/DataTable';
import { QueryState } from '@/kit/lists/QueryState';
import parts from '@/kit/look/parts.module.css';
import { KpiGrid, KpiTile } from '@/kit/marks/KpiTile';
import { StatusPill } from '@/kit/marks/StatusPill';
import { PageFrame } from '@/kit/page/PageFrame';
import { Section } from '@/kit/page/Section';
import { formatMoney } from '@/shared/money';
import { formatPercentPoint } from '@/shared/numbers';
import { shopAddress } from '../../rules/address';
import { VitrineLayout } from '../components/VitrineLayout';
import { useExternalGoods, useOffers } from '../data/goods';
import { useShopOrders } from '../data/orders';
import { useUpdateVitrine, type Vitrine } from '../data/vitrine';
import { bestMargins, shopSummary } from '../rules/summary';

/**
 * An owner without a shop is sent to the setup page. With replace, the dashboard does not stay in
 * the browser history, so going back does not land on it and redirect again.
 */
export const VitrineDashboardPage = () => (
  <VitrineLayout withoutShop={<Navigate to="/b2b/vitrine/setup" replace />}>
    {(vitrine) => <Dashboard vitrine={vitrine} />}
  </VitrineLayout>
);

/**
 * The switch shows vitrine.ativo and keeps no state of its own, so it moves only once the shop
 * arrives here with the new value. It is disabled while a write is pending, because a second click
 * would negate the same old value again.
 */
function Dashboard({ vitrine }: { vitrine: Vitrine }) {
  const update = useUpdateVitrine();
  const orders = useShopOrders(vitrine.id);
  // The summary is undefined until the orders are loaded and is recalculated only when orders.data
  // changes. The tables below may write summary! because isEmpty counts a missing summary as
  // empty, so their rows are drawn only when there is one.
  const summary = useMemo(() => orders.data && shopSummary(orders.data), [orders.data]);
  return (
    <PageFrame
      title={
        <span className={parts.line}>
          Dashboard{' '}
          <Badge color={vitrine.ativo ? 'green' : 'gray'}>{vitrine.ativo ? 'Online' : 'Offline'}</Badge>
        </span>
      }
      actions={
        <Switch
          label="Loja ativa"
          checked={vitrine.ativo}
          disabled={update.isPending}
          onChange={() => update.mutate({ id: vitrine.id, ativo: !vitrine.ativo })}
        />
      }
    >
      <Figures vitrineId={vitrine.id} summary={summary} />
      <SimpleGrid cols={{ base: 1, lg: 2 }}>
        <Section title="Produtos Mais Vendidos">
          <QueryState
            query={orders}
            isEmpty={() => !summary?.maisVendidos.length}
            empty={{ title: 'Sem dados' }}
          >
            {() => (
              <DataTable
                label="Produtos Mais Vendidos"
                rows={summary!.maisVendidos}
                rowKey={({ nome }) => nome}
                columns={[
                  { key: 'nome', title: 'Produto', cell: ({ nome }) => nome, isMain: true, onPhone: 'title' },
                  { key: 'qtd', title: 'Qtd', cell: ({ qtd }) => qtd, align: 'right' },
                  {
                    key: 'receita',
                    title: 'Receita',
                    cell: ({ receita }) => formatMoney(receita),
                    align: 'right',
                  },
                ]}
              />
            )}
          </QueryState>
        </Section>
        <Margins vitrineId={vitrine.id} />
        <Section title="Top Clientes">
          <QueryState
            query={orders}
            isEmpty={() => !summary?.topClientes.length}
            empty={{ title: 'Sem dados' }}
          >
            {() => (
              <DataTable
                label="Top Clientes"
                rows={summary!.topClientes}
                rowKey={({ telefone }) => telefone}
                columns={[
                  { key: 'nome', title: 'Cliente', cell: ({ nome }) => nome, isMain: true, onPhone: 'title' },
                  { key: 'count', title: 'Pedidos', cell: ({ count }) => count, align: 'right' },
                  {
                    key: 'total',
                    title: 'Total Gasto',
                    cell: ({ total }) => formatMoney(total),
                    align: 'right',
                  },
                  {
                    key: 'status',
                    title: 'Status',
                    onPhone: 'corner',
                    // The limit of two orders is the same one shopSummary uses for returning
                    // customers; change both together, or the labels here will disagree with the
                    // recurrence figure.
                    cell: ({ count }) =>
                      count >= 2 ? (
                        <StatusPill tone="success" label="Recorrente" />
                      ) : (
                        <StatusPill tone="neutral" label="Novo" />
                      ),
                  },
                ]}
              />
            )}
          </QueryState>
        </Section>
        <Section title="Ações Rápidas">
          <div className={parts.toolbar}>
            <Button variant="default" component={Link} to="/b2b/vitrine/produtos">
              Produtos
            </Button>
            <Button variant="default" component={Link} to="/b2b/vitrine/produtos-externos">
              Externos
            </Button>
            <Button variant="default" component={Link} to="/b2b/vitrine/pedidos">
              Pedidos
            </Button>
            {vitrine.ativo && (
              <Button
                component="a"
                href={shopAddress(vitrine.slug)}
                target="_blank"
                rel="noopener noreferrer"
              >
                Ver Loja
              </Button>
            )}
          </div>
        </Section>
      </SimpleGrid>
    </PageFrame>
  );
}

/**
 * Joins the shop's own offers and the external goods, keeping only the active ones. Each list
 * stays undefined until its query has data, which lets callers tell "not loaded" from "none on
 * sale".
 */
function useGoodsOnSale(vitrineId: string) {
  const offers = useOffers(vitrineId);
  const external = useExternalGoods(vitrineId);
  return {
    // One that is missing keeps both from being counted.
    query: offers.data ? external : offers,
    offers: offers.data?.filter(({ ativo }) => ativo),
    external: external.data?.filter(({ ativo }) => ativo),
  };
}

/**
 * The summary is undefined while the orders have no data; its type follows whatever shopSummary
 * returns.
 */
type FiguresProps = { vitrineId: string; summary: ReturnType<typeof shopSummary> | undefined };

/**
 * Each tile shows a dash until its own data is there. An empty shop shows 0 and not a dash: empty
 * arrays are truthy, and ?? replaces only null and undefined. The product count waits for both
 * lists, since one alone would give a total that is too low.
 */
function Figures({ vitrineId, summary }: FiguresProps) {
  const { offers, external } = useGoodsOnSale(vitrineId);
  return (
    <KpiGrid>
      <KpiTile
        title="Produtos"
        icon={IconPackage}
        value={offers && external ? offers.length + external.length : '—'}
      />
      <KpiTile title="Pedidos" icon={IconShoppingCart} value={summary?.totalPedidos ?? '—'} />
      <KpiTile title="Faturamento" icon={IconCash} value={summary ? formatMoney(summary.faturamento) : '—'} />
      <KpiTile
        title="Ticket Médio"
        icon={IconReceipt}
        value={summary ? formatMoney(summary.ticketMedio) : '—'}
      />
      <KpiTile title="Clientes" icon={IconUsers} value={summary?.clientesUnicos ?? '—'} />
      <KpiTile
        title="Recorrência"
        icon={IconRepeat}
        value={summary ? formatPercentPoint(summary.taxaRecorrencia) : '—'}
        subtitle={summary && `${summary.clientesRecorrentes} recorrentes`}
      />
    </KpiGrid>
  );
}

/**
 * The limits belong to the better tone: 30 is still success and 15 still warning, while 14.9 is
 * danger. Negative margins are danger too.
 */
const marginTone = (margin: number) => (margin >= 30 ? 'success' : margin >= 15 ? 'warning' : 'danger');

/**
 * Ranks offers and external goods together. The query handed to QueryState is the offers query
 * until that has data and the external one afterwards, so a wait or failure in either reaches the
 * section.
 */
function Margins({ vitrineId }: { vitrineId: string }) {
  const { query, offers, external } = useGoodsOnSale(vitrineId);
  // The two kinds keep their cost in different columns, preco_base_distribuidor and preco_custo,
  // and are brought to one shape here. An offer row is labelled with the first six characters of
  // its product id. Lists not yet loaded count as empty, and bestMargins drops goods without a
  // price or a cost.
  const rows = bestMargins([
    ...(offers ?? []).map((offer) => ({
      id: offer.id,
      nome: `Prod #${offer.produto_id.slice(0, 6)}`,
      venda: offer.preco_venda,
      custo: offer.preco_base_distribuidor,
    })),
    ...(external ?? []).map(({ id, nome, preco_venda, preco_custo }) => ({
      id,
      nome,
      venda: preco_venda,
      custo: preco_custo,
    })),
  ]);
  // The query may be either of two with different row types, hence unknown; the table takes its
  // rows from the list above and not from the query's own data. The section also counts as empty
  // when there are goods but none has both a price and a cost.
  return (
    <Section title="Margem Estimada por Produto">
      <QueryState<unknown>
        query={query}
        isEmpty={() => rows.length === 0}
        empty={{ title: 'Sem dados de custo' }}
      >
        {() => (
          <DataTable
            label="Margem Estimada por Produto"
            rows={rows}
            rowKey={({ id }) => id}
            columns={[
              { key: 'nome', title: 'Produto', cell: ({ nome }) => nome, isMain: true, onPhone: 'title' },
              { key: 'custo', title: 'Custo', cell: ({ custo }) => formatMoney(custo), align: 'right' },
              { key: 'venda', title: 'Venda', cell: ({ venda }) => formatMoney(venda), align: 'right' },
              {
                key: 'margem',
                title: 'Margem',
                onPhone: 'corner',
                // The tone is chosen from the exact margin, not from the formatted label, so a
                // value just under 30 is a warning however it is displayed.
                cell: ({ margem }) => (
                  <StatusPill tone={marginTone(margem)} label={formatPercentPoint(margem)} />
                ),
              },
            ]}
          />
        )}
      </QueryState>
    </Section>
  );
}
