import { IconUsers } from '@tabler/icons-react';
import { QueryState } from '@/kit/lists/QueryState';
import parts from '@/kit/look/parts.module.css';
import { KpiGrid, KpiTile } from '@/kit/marks/KpiTile';
import { formatMoney } from '@/shared/money';
import { formatPercentPoint } from '@/shared/numbers';
import type { SellerFilter } from '../data/salesReport';
import { useAnalyticsSnapshot } from '../data/snapshots';
import { rfmShares } from '../rules/rfm';
import { emptyAnalysis } from './emptyAnalysis';
import { RfmMatrix } from './RfmMatrix';

/** Customers by how lately, how often and for how much they buy. */
export function RfmAnalysisCard({ vendedorId }: { vendedorId: SellerFilter }) {
  const analysis = useAnalyticsSnapshot('rfm', vendedorId);
  return (
    <QueryState
      query={analysis}
      isEmpty={(payload) => !payload?.customers.length}
      empty={emptyAnalysis(analysis, {
        icon: IconUsers,
        title: 'Sem dados para análise RFM',
        text: 'Não há pedidos suficientes para realizar a análise de Recência, Frequência e Valor Monetário.',
      })}
    >
      {(payload) => {
        const { customers, summary } = payload!;
        const { healthy, atRisk } = rfmShares(customers);
        const total = customers.reduce((sum, { monetary }) => sum + monetary, 0);
        return (
          <>
            <p className={parts.quiet}>Segmentação de clientes por Recência, Frequência e Valor Monetário</p>
            <KpiGrid>
              <KpiTile title="Total de Clientes" value={summary.totalCustomers} />
              <KpiTile title="Valor Total" value={formatMoney(total)} />
              <KpiTile
                title="Base Saudável"
                value={formatPercentPoint(healthy)}
                subtitle="Campeões + Leais"
              />
              <KpiTile title="Em Risco" value={formatPercentPoint(atRisk)} subtitle="Hibernando + Perdidos" />
            </KpiGrid>
            <RfmMatrix customers={customers} />
          </>
        );
      }}
    </QueryState>
  );
}
