import { Button } from '@mantine/core';
import { IconChevronDown, IconChevronUp } from '@tabler/icons-react';
import { useState } from 'react';
import { VirtualList } from '@/kit/lists/VirtualList';
import parts from '@/kit/look/parts.module.css';
import { FigureRow } from '@/kit/marks/FigureRow';
import { StatusPill } from '@/kit/marks/StatusPill';
import { toneClass } from '@/kit/marks/tones';
import { formatMoney } from '@/shared/money';
import { formatPercentPoint, shareOf } from '@/shared/numbers';
import {
  type CustomerMetricsPayload,
  type HealthStatus,
  healthGroups,
  trendOf,
} from '../rules/customerMetrics';
import { Part } from './Part';
import styles from './reports.module.css';
import { SplitBar } from './SplitBar';

export function CustomerHealthCard({ metrics }: { metrics: CustomerMetricsPayload }) {
  const [selected, setSelected] = useState<HealthStatus | null>(null);
  const groups = healthGroups.map((group) => ({
    ...group,
    count: metrics[group.count],
    onClick: () => setSelected(group.id === selected ? null : group.id),
  }));
  const total = groups.reduce((sum, { count }) => sum + count, 0);
  const chosen = groups.find(({ id }) => id === selected);
  return (
    <Part
      boxed
      title="Saúde do Cliente"
      info="Índice composto baseado em Recência (30%), Frequência (25%), Valor (25%) e Tendência (20%). Score ≥70 = Saudável, 40-69 = Atenção, <40 = Crítico."
    >
      <div className={parts.line} data-spread>
        <strong>Distribuição por Health Score</strong>
        <span>{total} clientes</span>
      </div>
      <SplitBar label="Distribuição por Health Score" shares={groups} />
      <div className={styles.tiles}>
        {groups.map(({ id, label, tone, count, onClick }) => {
          const Chevron = id === selected ? IconChevronUp : IconChevronDown;
          return (
            <button
              key={id}
              type="button"
              className={`${styles.tile} ${toneClass(tone)}`}
              aria-pressed={id === selected}
              onClick={onClick}
            >
              <b className={parts.line} data-spread>
                {label}
                <Chevron size={16} aria-hidden />
              </b>
              <strong>{count}</strong>
              <small>{formatPercentPoint(shareOf(count, total))}</small>
            </button>
          );
        })}
      </div>
      {chosen && (
        <>
          <div className={parts.line} data-spread>
            <strong>{chosen.label}</strong>
            <Button variant="subtle" size="sm" onClick={() => setSelected(null)}>
              Fechar
            </Button>
          </div>
          <VirtualList
            items={metrics.allCustomers
              .filter(({ healthStatus }) => healthStatus === selected)
              .sort((a, b) => b.ltvHistorico - a.ltvHistorico)}
            height={300}
            label={chosen.label}
            renderItem={({ nome, totalPedidos, diasDesdeUltimaCompra, ltvHistorico, tendencia }) => (
              <div className={styles.person}>
                <div>
                  {nome}
                  <small>
                    {totalPedidos} pedidos • Último: {diasDesdeUltimaCompra} dias
                  </small>
                </div>
                <div>
                  {formatMoney(ltvHistorico)}
                  <br />
                  <StatusPill size="sm" {...trendOf(tendencia)} />
                </div>
              </div>
            )}
          />
        </>
      )}
      <strong>Componentes do Health Score:</strong>
      <FigureRow
        plain
        figures={[
          { key: 'recencia', title: 'Recência', value: '30%' },
          { key: 'frequencia', title: 'Frequência', value: '25%' },
          { key: 'valor', title: 'Valor', value: '25%' },
          { key: 'tendencia', title: 'Tendência', value: '20%' },
        ]}
      />
    </Part>
  );
}
