import { Alert } from '@mantine/core';
import parts from '@/kit/look/parts.module.css';
import { FigureRow } from '@/kit/marks/FigureRow';
import { StatusPill } from '@/kit/marks/StatusPill';
import { formatPercentPoint } from '@/shared/numbers';
import { type CustomerMetricsPayload, churnBand } from '../rules/customerMetrics';
import { Part } from './Part';
import { SplitBar } from './SplitBar';

export function ChurnCard({ metrics }: { metrics: CustomerMetricsPayload }) {
  const { churnRate, clientesAtivos, clientesInativos, diasMedioInatividade, allCustomers } = metrics;
  const { label, tone, advice } = churnBand(churnRate);
  const declining = allCustomers.filter(({ tendencia }) => tendencia === 'caindo').length;
  return (
    <Part
      boxed
      title="Análise de Churn"
      info="Taxa de evasão: percentual de clientes inativos há mais de 90 dias. Quanto menor, melhor a retenção."
    >
      <div className={parts.line} data-spread>
        <span>
          Taxa de Churn <strong>{formatPercentPoint(churnRate)}</strong>
        </span>
        <StatusPill tone={tone} label={label} />
      </div>
      <div className={parts.line} data-spread>
        <strong>Distribuição de Clientes</strong>
        <span>{clientesAtivos + clientesInativos} total</span>
      </div>
      <SplitBar
        label="Distribuição de Clientes"
        shares={[
          { label: 'Ativos', count: clientesAtivos, tone: 'success' },
          { label: 'Inativos', count: clientesInativos, tone: 'danger' },
        ]}
      />
      <div className={parts.line} data-spread>
        <span>Ativos: {clientesAtivos}</span>
        <span>Inativos: {clientesInativos}</span>
      </div>
      <FigureRow
        plain
        figures={[
          {
            key: 'inatividade',
            title: 'Inatividade Média',
            value: diasMedioInatividade > 0 ? `${Math.round(diasMedioInatividade)} dias` : 'N/A',
          },
          { key: 'declinio', title: 'Em Declínio', value: `${declining} clientes` },
        ]}
      />
      <Alert color={`var(--${tone})`} p="sm">
        {advice}
      </Alert>
    </Part>
  );
}
