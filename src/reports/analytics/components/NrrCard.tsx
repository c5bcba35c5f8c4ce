import { LineChart } from '@/kit/charts/LineChart';
import parts from '@/kit/look/parts.module.css';
import { FigureRow } from '@/kit/marks/FigureRow';
import { StatusPill } from '@/kit/marks/StatusPill';
import { formatPercentPoint } from '@/shared/numbers';
import { type CustomerMetricsPayload, nrrBand } from '../rules/customerMetrics';
import { Part } from './Part';

type Props = Pick<CustomerMetricsPayload, 'nrrEvolution'> & { currentNrr: number };

export function NrrCard({ nrrEvolution, currentNrr }: Props) {
  const rates = nrrEvolution.map(({ nrr }) => nrr);
  const low = Math.min(80, ...rates.map((rate) => rate - 5));
  const high = Math.max(120, ...rates.map((rate) => rate + 5));
  return (
    <Part
      boxed
      title="Net Revenue Retention (NRR)"
      info="Retenção de Receita Líquida: mede quanto da receita de clientes existentes foi mantida ou cresceu. >100% indica crescimento via upsell/cross-sell."
    >
      <div className={parts.line} data-spread>
        <span className={parts.quiet}>Evolução da retenção de receita nos últimos 6 meses</span>
        <span className={parts.line}>
          <strong>{formatPercentPoint(currentNrr)}</strong>
          <StatusPill {...nrrBand(currentNrr)} />
        </span>
      </div>
      <LineChart
        label="Retenção de receita por mês"
        rows={nrrEvolution}
        category="mes"
        series={[{ key: 'nrr', label: 'NRR', tone: 'accent' }]}
        format={(value) => `${value}%`}
        formatAxis={(value) => `${Math.round(value)}%`}
        ticks={[low, 100, high]}
        marks={[{ value: 100, tone: 'neutral' }]}
        height={200}
        empty="Dados insuficientes para gerar gráfico"
      />
      <FigureRow
        plain
        figures={[
          { key: 'perda', title: '< 100%', value: 'Perda de receita', tone: 'danger' },
          { key: 'estavel', title: '= 100%', value: 'Estável', tone: 'info' },
          { key: 'crescimento', title: '> 100%', value: 'Crescimento', tone: 'success' },
        ]}
      />
      <p className={parts.quiet}>
        O NRR mede quanto da receita de clientes existentes foi mantida ou cresceu. Um NRR &gt; 100% indica
        que o valor dos clientes atuais está crescendo (upsell/cross-sell).
      </p>
    </Part>
  );
}
