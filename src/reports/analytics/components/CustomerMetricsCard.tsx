import { IconUsers } from '@tabler/icons-react';
import { QueryState } from '@/kit/lists/QueryState';
import parts from '@/kit/look/parts.module.css';
import { KpiGrid, KpiTile } from '@/kit/marks/KpiTile';
import { formatMoney } from '@/shared/money';
import { formatPercentPoint } from '@/shared/numbers';
import type { SellerFilter } from '../data/salesReport';
import { useAnalyticsSnapshot } from '../data/snapshots';
import type { CustomerMetricsPayload } from '../rules/customerMetrics';
import { ChurnCard } from './ChurnCard';
import { CustomerHealthCard } from './CustomerHealthCard';
import { emptyAnalysis } from './emptyAnalysis';
import { LtvCard } from './LtvCard';
import { NrrCard } from './NrrCard';
import styles from './reports.module.css';
import { TopLtvTable } from './TopLtvTable';

/** What customers are worth, how many stay, and how each is doing. */
export function CustomerMetricsCard({ vendedorId }: { vendedorId: SellerFilter }) {
  const analysis = useAnalyticsSnapshot('customer_metrics', vendedorId);
  return (
    <QueryState
      query={analysis}
      isEmpty={(metrics) => !metrics?.allCustomers.length}
      empty={emptyAnalysis(analysis, {
        icon: IconUsers,
        title: 'Sem dados para análise',
        text: 'Não há pedidos suficientes para calcular os indicadores estratégicos de clientes.',
      })}
    >
      {(metrics) => <Metrics metrics={metrics!} />}
    </QueryState>
  );
}

const Metrics = ({ metrics }: { metrics: CustomerMetricsPayload }) => (
  <>
    <p className={parts.quiet}>LTV, Churn, Retenção de Receita e Saúde do Cliente</p>
    <KpiGrid>
      <KpiTile
        title="LTV Médio"
        description="Lifetime Value: Valor total que um cliente gerou durante todo o relacionamento."
        value={formatMoney(metrics.ltvMedioHistorico)}
        subtitle="Histórico"
      />
      <KpiTile
        title="NRR"
        description="Net Revenue Retention: Quanto da receita de clientes existentes foi mantida. >100% indica crescimento via upsell/cross-sell."
        value={formatPercentPoint(metrics.nrr)}
        subtitle={metrics.nrr >= 100 ? 'Crescimento' : 'Retração'}
      />
      <KpiTile
        title="Churn Rate"
        description="Taxa de Evasão: Percentual de clientes inativos há mais de 90 dias sem compras."
        value={formatPercentPoint(metrics.churnRate)}
        subtitle={`${metrics.clientesInativos} inativos`}
      />
      <KpiTile
        title="Clientes Ativos"
        description={'Clientes com compras nos últimos 90 dias. "Saudáveis" têm alta frequência e valor.'}
        value={metrics.clientesAtivos}
        subtitle={`${metrics.clientesSaudaveis} saudáveis`}
      />
    </KpiGrid>
    <div className={styles.columns} data-even>
      <LtvCard metrics={metrics} />
      <ChurnCard metrics={metrics} />
      <NrrCard nrrEvolution={metrics.nrrEvolution} currentNrr={metrics.nrr} />
      <CustomerHealthCard metrics={metrics} />
    </div>
    <TopLtvTable customers={metrics.topClientesPorLTV} />
  </>
);
