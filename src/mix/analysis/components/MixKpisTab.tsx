/*
 * Shows a month's mix indicators: key figures, sales by line, the seller ranking and critical
 * orders. The data comes in steps: the mix settings arrive as a prop, the company settings are
 * loaded next for the IQV weights, and with both the indicators of the chosen month are asked for.
 * Indicators then just lays out the result, apart from choosing the tones.
 */
import { NativeSelect, SimpleGrid } from '@mantine/core';
import { useEmpresaConfig } from '@/access/data/companySettings';
import { RingChart } from '@/kit/charts/RingChart';
import { QueryState } from '@/kit/lists/QueryState';
import { FigureRow } from '@/kit/marks/FigureRow';
import { KpiGrid, KpiTile } from '@/kit/marks/KpiTile';
import { Section } from '@/kit/page/Section';
import type { useMixComercialConfig } from '@/mix/data/mixSettings';
import { useGoalMonth } from '@/reports/goals/components/useGoalMonth';
import { metasMonthNames } from '@/shared/dates';
import { formatCompactMoney, formatMoney } from '@/shared/money';
import { formatNumber, formatPercent } from '@/shared/numbers';
import { salesCounted } from '@/shared/salesCounted';
import { NextStep } from '@/shell/components/NextStep';
import { useMixKpis } from '../data/mixIndicators';
import { type IqvWeights, type MixIndicators, ticketChange, toneOfShare } from '../rules/indicators';
import { AlertasMixCritico } from './AlertasMixCritico';
import styles from './analysis.module.css';
import { RankingIqv } from './RankingIqv';

/**
 * NonNullable leaves out the loading and empty states, so the parent has to have the settings
 * before it renders this tab.
 */
type Settings = NonNullable<ReturnType<typeof useMixComercialConfig>['data']>;

/**
 * Kpis is rendered from the loaded company settings, so its own query does not start without them.
 * They may be null, and that null is passed on as the weights.
 */
export function MixKpisTab({ settings }: { settings: Settings }) {
  const company = useEmpresaConfig();
  return <QueryState query={company}>{(config) => <Kpis settings={settings} weights={config} />}</QueryState>;
}

function Kpis({ settings, weights }: { settings: Settings; weights: IqvWeights | null }) {
  // The chosen month comes from the hook that the goal reports use, and both selects write back
  // through it.
  const { month, setMes, setAno } = useGoalMonth();
  const indicators = useMixKpis(month, settings, weights);
  const thisYear = new Date().getFullYear();
  // The chosen year is added so that the select has an option for it even when it is older than
  // the last three; the Set drops it when it is already there. In 2030 with 2025 chosen, the
  // options are 2030, 2029, 2028 and 2025.
  const years = new Set([thisYear, thisYear - 1, thisYear - 2, month.ano]);
  // Months count from 1 while the array counts from 0, hence place + 1. The selects stand outside
  // QueryState, so another month can be picked while the indicators load or after they fail.
  return (
    <div className={styles.tab}>
      <div className={styles.month}>
        <NativeSelect
          label="Mês"
          size="md"
          data={metasMonthNames.map((label, place) => ({ value: String(place + 1), label }))}
          value={month.mes}
          onChange={(event) => setMes(event.currentTarget.value)}
        />
        <NativeSelect
          label="Ano"
          size="md"
          data={[...years].map(String)}
          value={month.ano}
          onChange={(event) => setAno(event.currentTarget.value)}
        />
      </div>
      <QueryState query={indicators}>{(data) => <Indicators {...data} />}</QueryState>
    </div>
  );
}

/**
 * Takes the loaded result as its props, so it holds no state and runs no query.
 */
function Indicators({ kpis, distribuicao, ranking, alertas }: MixIndicators) {
  // The premium share is judged against the configured target and 80 percent of it: a target of 30
  // gives the limits 30 and 24. The adherent share has no target of its own and uses the fixed
  // limits 80 and 60.
  const { percentualPremium, metaPremium, percentualAderente } = kpis;
  // This text reaches the section title just when there are alerts, so "0 pedidos" is not shown.
  const count = `${alertas.length} ${alertas.length === 1 ? 'pedido' : 'pedidos'}`;
  // A month without orders still shows its tiles, with NextStep above them. A line without a
  // colour hands the chart undefined instead of null, with the neutral tone beside it. The
  // ticket's trend comes from ticketChange, which gets the whole kpis object.
  return (
    <>
      {kpis.totalPedidos === 0 && <NextStep />}
      <KpiGrid>
        <KpiTile
          title="% Linhas Premium"
          value={formatPercent(percentualPremium, 1)}
          subtitle={`Meta: ${metaPremium}%`}
          tone={toneOfShare(percentualPremium, metaPremium, 0.8 * metaPremium)}
          description="Percentual do faturamento que vem de todas as linhas de produto acima da básica, a primeira na ordem das linhas. Quanto maior, melhor a qualidade das vendas."
        />
        <KpiTile
          title="Mix Aderente"
          value={formatPercent(percentualAderente, 1)}
          tone={toneOfShare(percentualAderente, 80, 60)}
          description="Percentual de linhas de produto onde a distribuição de vendas está dentro das faixas configuradas (mín/máx). 100% significa que todas as linhas estão no intervalo ideal."
        />
        <KpiTile
          title="Ticket Médio"
          value={formatMoney(kpis.ticketMedio)}
          trend={{ value: ticketChange(kpis), label: 'sobre o mês anterior' }}
          description={`Faturamento total dividido pela quantidade de pedidos. ${salesCounted.goal}`}
        />
        <KpiTile
          title="Total de Pedidos"
          value={formatNumber(kpis.totalPedidos)}
          description={salesCounted.goal}
        />
      </KpiGrid>
      <SimpleGrid cols={{ base: 1, md: 2 }}>
        <Section title="Distribuição por Linha">
          <RingChart
            label="Vendas por linha de produto"
            slices={distribuicao.map(({ linhaNome, linhaCor, valor }) => ({
              name: linhaNome,
              value: valor,
              tone: 'neutral',
              color: linhaCor ?? undefined,
            }))}
            format={formatCompactMoney}
            empty="Sem dados de distribuição"
          />
        </Section>
        <Section title="Top Vendedores (IQV)">
          <RankingIqv ranking={ranking} />
        </Section>
      </SimpleGrid>
      <Section title={`Alertas de Mix Crítico${alertas.length > 0 ? ` (${count})` : ''}`}>
        <AlertasMixCritico alertas={alertas} />
      </Section>
      <FigureRow
        figures={[
          {
            key: 'faturamento',
            title: 'Faturamento Total',
            value: formatMoney(kpis.totalFaturamento),
            hint: salesCounted.goal,
          },
          { key: 'pedidos', title: 'Pedidos no Período', value: formatNumber(kpis.totalPedidos) },
        ]}
      />
    </>
  );
}
