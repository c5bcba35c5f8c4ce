/*
 * Draws the team's visit statistics in two views: a summary with charts and reasons, and a
 * comparison of sellers as chart and table. Both take the finished result of teamVisitStats as
 * props and only shorten, format or colour it. The ring shows visits with a sale, without a sale
 * and not made, so open visits are absent: of 10 planned, 7 made with 4 sales and 2 not made, the
 * slices are 4, 3 and 2.
 */
import { SimpleGrid } from '@mantine/core';
import { IconUsers } from '@tabler/icons-react';
import { BarChart } from '@/kit/charts/BarChart';
import { RingChart } from '@/kit/charts/RingChart';
import { DataTable } from '@/kit/lists/DataTable';
import { MessageCard } from '@/kit/lists/MessageCard';
import parts from '@/kit/look/parts.module.css';
import { StatusPill } from '@/kit/marks/StatusPill';
import { Section } from '@/kit/page/Section';
import { formatDayMonth } from '@/shared/dates';
import { formatPercent } from '@/shared/numbers';
import {
  GOOD_CONVERSION_RATE,
  GOOD_VISIT_RATE,
  type ReasonCount,
  type TeamVisitStats,
} from '../rules/visitStats';

const NO_DATA = 'Sem dados para exibir';
/**
 * Reasons past the fifth are dropped without a remainder row, so the counts shown may add up to
 * less than the total.
 */
const SHOWN_REASONS = 5;

/** How the visits ended, day by day, and why some came to nothing. */
export const VisitSummary = (stats: TeamVisitStats) => (
  <SimpleGrid cols={{ base: 1, md: 2 }}>
    <Section title="Distribuição de Visitas">
      <RingChart
        label="Distribuição de Visitas"
        empty={NO_DATA}
        slices={[
          { name: 'Com Venda', value: stats.totalComVenda, tone: 'success' },
          { name: 'Sem Venda', value: stats.totalSemVenda, tone: 'warning' },
          { name: 'Não Realizada', value: stats.totalNaoRealizadas, tone: 'danger' },
        ]}
      />
    </Section>
    <Section title="Evolução Diária">
      <BarChart
        label="Evolução Diária"
        empty={NO_DATA}
        rows={stats.visitasPorDia.map((day) => ({ ...day, dia: formatDayMonth(day.data) }))}
        category="dia"
        series={[
          { key: 'realizadas', label: 'Realizadas', tone: 'info' },
          { key: 'comVenda', label: 'Com Venda', tone: 'success' },
        ]}
      />
    </Section>
    <Reasons title="Motivos de Não Visita" reasons={stats.motivosNaoVisita} />
    <Reasons title="Motivos Sem Venda" reasons={stats.motivosSemVenda} />
  </SimpleGrid>
);

/**
 * Cuts the list without sorting, so it depends on the reasons arriving with the most frequent
 * first. The reason text is the React key and must be unique within a list.
 */
const Reasons = ({ title, reasons }: { title: string; reasons: ReasonCount[] }) => (
  <Section title={title}>
    {reasons.length === 0 && <p className={parts.quiet}>Nenhum registro</p>}
    {reasons.slice(0, SHOWN_REASONS).map(([reason, count]) => (
      <div key={reason} className={parts.line} data-spread>
        <span>{reason}</span>
        <StatusPill tone="neutral" label={String(count)} />
      </div>
    ))}
  </Section>
);

/**
 * One decimal for the values in the bar chart; its axis and the table pills use whole per cents.
 */
const percent = (value: number) => formatPercent(value, 1);
const wholePercent = (value: number) => formatPercent(value, 0);
/**
 * Compares the unrounded value with the limit, which itself counts as good: with a limit of 80, 80
 * is green and 79.6 stays neutral, however the label rounds it.
 */
const rate = (value: number, good: number) => (
  <StatusPill tone={value >= good ? 'success' : 'neutral'} label={wholePercent(value)} />
);

/**
 * The chart labels a seller by the first word of the name, so 'Ana Souza' becomes 'Ana', while the
 * table keeps the full name. Both draw on the same rows, which already carry each seller's own
 * rates.
 */
export function VisitsBySeller({ visitasPorVendedor: sellers }: TeamVisitStats) {
  // Returns before the section, so neither an empty chart nor an empty table is drawn.
  if (sellers.length === 0) return <MessageCard icon={IconUsers} title="Nenhum dado disponível" />;
  return (
    <Section title="Performance por Vendedor">
      <BarChart
        lying
        label="Performance por Vendedor"
        rows={sellers.map((seller) => ({ ...seller, nome: seller.vendedorNome.split(' ')[0] }))}
        category="nome"
        format={percent}
        formatAxis={wholePercent}
        ticks={[0, 25, 50, 75, 100]}
        series={[
          { key: 'taxaVisitacao', label: 'Taxa Visitação', tone: 'info' },
          { key: 'taxaConversao', label: 'Taxa Conversão', tone: 'success' },
        ]}
      />
      <DataTable
        label="Visitas por vendedor"
        rows={sellers}
        rowKey={({ vendedorId }) => vendedorId}
        columns={[
          {
            key: 'nome',
            title: 'Vendedor',
            isMain: true,
            onPhone: 'title',
            cell: ({ vendedorNome }) => vendedorNome,
            sortBy: ({ vendedorNome }) => vendedorNome,
          },
          {
            key: 'programadas',
            title: 'Prog.',
            align: 'right',
            cell: ({ programadas }) => programadas,
            sortBy: ({ programadas }) => programadas,
          },
          {
            key: 'realizadas',
            title: 'Real.',
            align: 'right',
            cell: ({ realizadas }) => realizadas,
            sortBy: ({ realizadas }) => realizadas,
          },
          {
            key: 'vendas',
            title: 'Vendas',
            align: 'right',
            // The column titled 'Vendas' counts visits that ended in a sale, not money.
            cell: ({ comVenda }) => comVenda,
            sortBy: ({ comVenda }) => comVenda,
          },
          {
            key: 'visitacao',
            title: 'Visit.',
            align: 'right',
            cell: ({ taxaVisitacao }) => rate(taxaVisitacao, GOOD_VISIT_RATE),
            // Sorts by the raw rate, since the cell is a rendered pill and rounded labels could
            // hide differences.
            sortBy: ({ taxaVisitacao }) => taxaVisitacao,
          },
          {
            key: 'conversao',
            title: 'Conv.',
            align: 'right',
            cell: ({ taxaConversao }) => rate(taxaConversao, GOOD_CONVERSION_RATE),
            sortBy: ({ taxaConversao }) => taxaConversao,
          },
        ]}
      />
    </Section>
  );
}
