/*
 * Turns an already fetched sales report into tiles, a bar chart and a ring, without fetching or
 * keeping anything itself. The functions in `rules/salesReport` do the sums during render, and
 * what is left here is to give their results the labels, tones and number formats that the charts
 * expect. The period is passed beside the report because the bars are laid out over its days,
 * while the tiles and the ring need the report alone. A period without orders still renders
 * everything, with `NextStep` put on top.
 */
import { Text } from '@mantine/core';
import { IconClock, IconCurrencyReal, IconReceipt, IconShoppingCart } from '@tabler/icons-react';
import { BarChart } from '@/kit/charts/BarChart';
import { toneAt } from '@/kit/charts/chartParts';
import { RingChart } from '@/kit/charts/RingChart';
import { KpiGrid, KpiTile } from '@/kit/marks/KpiTile';
import { Section } from '@/kit/page/Section';
import { useIsPhone } from '@/kit/page/useIsPhone';
import { formatDayMonth } from '@/shared/dates';
import { formatCompactMoney, formatMoney } from '@/shared/money';
import { formatNumber } from '@/shared/numbers';
import { salesCounted } from '@/shared/salesCounted';
import { countOf } from '@/shared/text';
import { NextStep } from '@/shell/components/NextStep';
import type { ReportPeriod } from '../rules/reportPeriod';
import {
  type SalesReport,
  salesByDay,
  salesByStatus,
  salesInOtherStates,
  salesSummary,
} from '../rules/salesReport';
import styles from './reports.module.css';

/** As high as the states beside it. */
const BESIDE_RING_PX = 390;

/** The period in four figures, by day and by state. */
export function SalesFigures({ report, period }: { report: SalesReport; period: ReportPeriod }) {
  const summary = salesSummary(report);
  const isPhone = useIsPhone();
  // The chart finds its category by field name, so the readable day is added to each row as
  // `label`, the name given to `category` below.
  const days = salesByDay(report, period).map((day) => ({ ...day, label: formatDayMonth(day.date) }));
  // The tone follows the place in the list, not the state itself, so a state may change colour
  // when the list before it grows or shrinks.
  const slices = salesByStatus(report).map(({ name, count }, place) => ({
    name,
    value: count,
    tone: toneAt(place),
  }));
  // Orders that get no slice. They decide two texts: the note under the ring, and what an empty
  // ring says. With no slices but 2 such orders it must not claim that the period had none.
  const others = salesInOtherStates(report);
  return (
    <>
      {summary.totalPedidos === 0 && <NextStep />}
      <KpiGrid>
        <KpiTile
          title="Total Vendas"
          icon={IconCurrencyReal}
          value={formatMoney(summary.totalVendas)}
          description={salesCounted.net}
        />
        <KpiTile title="Pedidos" icon={IconShoppingCart} value={formatNumber(summary.totalPedidos)} />
        <KpiTile title="Ticket Médio" icon={IconReceipt} value={formatMoney(summary.ticketMedio)} />
        <KpiTile
          title="Aguardando"
          icon={IconClock}
          value={formatNumber(summary.pedidosPendentes)}
          description="Pedidos enviados que o escritório ainda não aprovou nem exportou."
        />
      </KpiGrid>
      <div className={styles.columns}>
        <Section title="Vendas por Dia">
          <BarChart
            label="Vendas por dia"
            rows={days}
            category="label"
            series={[{ key: 'total', label: 'Total', tone: 'accent' }]}
            format={formatMoney}
            formatAxis={formatCompactMoney}
            height={isPhone ? 250 : BESIDE_RING_PX}
            empty="Nenhuma venda no período"
          />
        </Section>
        <Section title="Distribuição por Status">
          <RingChart
            label="Pedidos por status"
            slices={slices}
            format={(count) => `${formatNumber(count)} ${count === 1 ? 'pedido' : 'pedidos'}`}
            empty={others > 0 ? 'Nenhum pedido nestas situações' : 'Nenhum pedido no período'}
          />
          {others > 0 && (
            <Text size="sm" c="dimmed">
              {countOf(others, 'pedido em outra situação', 'pedidos em outras situações')}, fora das
              porcentagens
            </Text>
          )}
        </Section>
      </div>
    </>
  );
}
