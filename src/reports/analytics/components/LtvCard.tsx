import { Progress } from '@mantine/core';
import { IconTrendingUp } from '@tabler/icons-react';
import parts from '@/kit/look/parts.module.css';
import { FigureRow } from '@/kit/marks/FigureRow';
import { formatMoney } from '@/shared/money';
import { formatPercentPoint, shareOf } from '@/shared/numbers';
import { type CustomerMetricsPayload, healthGroups } from '../rules/customerMetrics';
import { Part } from './Part';

const toneOf = (segment: string) => healthGroups.find(({ label }) => label === segment)?.tone ?? 'danger';

export function LtvCard({ metrics }: { metrics: CustomerMetricsPayload }) {
  const { ltvPorSegmento, frequenciaMediaCompra, arpuVariacao } = metrics;
  const total = ltvPorSegmento.reduce((sum, { ltv }) => sum + ltv, 0);
  return (
    <Part
      boxed
      title="Lifetime Value (LTV)"
      info="Valor total gerado por um cliente durante todo o relacionamento. LTV Projetado estima o valor futuro baseado em ticket médio, frequência e tempo de vida estimado (3 anos)."
    >
      <FigureRow
        figures={[
          {
            key: 'historico',
            title: 'LTV Histórico',
            value: formatMoney(metrics.ltvMedioHistorico),
          },
          {
            key: 'projetado',
            title: 'LTV Projetado',
            value: formatMoney(metrics.ltvMedioProjetado),
          },
        ]}
      />
      <p className={parts.quiet}>Histórico: média por cliente. Projetado: estimativa 3 anos.</p>
      <FigureRow
        plain
        figures={[
          { key: 'ticket', title: 'Ticket Médio', value: formatMoney(metrics.ticketMedioGeral) },
          {
            key: 'frequencia',
            title: 'Frequência',
            value: frequenciaMediaCompra > 0 ? `${Math.round(frequenciaMediaCompra)} dias` : 'N/A',
          },
          { key: 'vida', title: 'Vida Média', value: `${Math.round(metrics.tempoVidaMediaCliente)} meses` },
        ]}
      />
      <strong>LTV por Segmento de Saúde</strong>
      {ltvPorSegmento.map(({ segmento, clientes, ltv }) => (
        <div key={segmento}>
          <div className={parts.line} data-spread>
            <span>
              {segmento} ({clientes})
            </span>
            <span>{formatMoney(ltv)}</span>
          </div>
          <Progress
            value={shareOf(ltv, total)}
            color={`var(--${toneOf(segmento)})`}
            aria-label={`LTV: ${segmento}`}
          />
        </div>
      ))}
      <div className={parts.line} data-spread>
        <span>
          ARPU (6 meses) <strong>{formatMoney(metrics.arpu)}</strong>
        </span>
        <span className={parts.line} style={{ color: `var(--${arpuVariacao >= 0 ? 'success' : 'danger'})` }}>
          <IconTrendingUp size={18} aria-hidden />
          {arpuVariacao >= 0 && '+'}
          {formatPercentPoint(arpuVariacao)}
        </span>
      </div>
    </Part>
  );
}
