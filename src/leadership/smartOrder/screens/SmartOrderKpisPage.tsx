/*
 * Shows how a team uses the suggestions of the smart order in one month. The page first checks
 * that the module is enabled, then reads month and seller from the address and fetches the rows of
 * that month. The seller is applied only afterwards, in the summary, so changing it needs no new
 * read. The tiles, bars and ring follow the chosen seller, while the ranking keeps comparing all
 * the rows.
 */
import { Box, Progress, SimpleGrid } from '@mantine/core';
import { IconChartBarOff, IconLock } from '@tabler/icons-react';
import { useModulos } from '@/access/data/useModulos';
import { DataTable } from '@/kit/lists/DataTable';
import { MessageCard } from '@/kit/lists/MessageCard';
import { QueryState } from '@/kit/lists/QueryState';
import parts from '@/kit/look/parts.module.css';
import { KpiGrid, KpiTile } from '@/kit/marks/KpiTile';
import { ProgressRing } from '@/kit/marks/ProgressRing';
import { StatusPill } from '@/kit/marks/StatusPill';
import { Section } from '@/kit/page/Section';
import { useAddressParam } from '@/kit/page/useAddressParam';
import { SelectField } from '@/kit/pickers/SelectField';
import { dateOfDay, formatMonthOfYear, todayKey } from '@/shared/dates';
import { formatPercent, shareOf } from '@/shared/numbers';
import { NextStep } from '@/shell/components/NextStep';
import { LeadershipLayout } from '../../frame/components/LeadershipLayout';
import { useLeadershipTeam } from '../../frame/data/leader';
import { monthAround } from '../../frame/rules/month';
import { type NamedKpiRow, useSmartOrderKpis } from '../data/smartOrderKpis';
import { acceptanceTone, smartOrderRanking, smartOrderSummary } from '../rules/smartOrderKpis';

/**
 * The title is used twice, as the heading of the help and as the subtitle of the page.
 */
const help = {
  title: 'KPIs do Pedido Inteligente',
  description: 'Como a equipe usa as sugestões.',
  items: [
    'Adoção: % de pedidos que receberam sugestões',
    'Aceitação: % de itens sugeridos aceitos pelos vendedores',
    'Acurácia: Precisão das sugestões de quantidade',
    'NBO: Conversão das ofertas de cross-sell',
  ],
};

/**
 * Stands for no chosen seller in the select and in the address; it is turned into null before it
 * reaches the rules.
 */
const ALL = 'all';

/**
 * The current month comes first, followed by the eleven before it, since the index is negated as a
 * month offset.
 */
const lastMonths = () =>
  Array.from({ length: 12 }, (_, index) => {
    // Only year and month are kept as the value, so a first day of 2025-03-01 becomes 2025-03. The
    // same text is compared with periodo_referencia in the query, so the two formats must agree.
    const { primeiro } = monthAround(todayKey(), -index);
    return { value: primeiro.slice(0, 7), label: formatMonthOfYear(dateOfDay(primeiro)) };
  });

/**
 * The check sits in a component of its own so that the hooks that read the team and the figures
 * run only once the module is allowed. Putting them here would start them for companies without
 * it.
 */
export function SmartOrderKpisPage() {
  const { pedidoInteligentePermitido } = useModulos();
  return pedidoInteligentePermitido ? (
    <SmartOrderKpis />
  ) : (
    <LeadershipLayout title="Pedido Inteligente">
      <MessageCard
        icon={IconLock}
        title="Módulo não habilitado"
        text="O módulo Pedido Inteligente não está ativo para sua empresa."
      />
    </LeadershipLayout>
  );
}

function SmartOrderKpis() {
  // The list is built on each render from today's date, so it moves on with the calendar without
  // any stored state.
  const months = lastMonths();
  // The list has twelve entries by construction, which is why the first can be asserted. The
  // current month is the default when the address names none.
  const [month, setMonth] = useAddressParam<string>('mes', months[0]!.value);
  // The id from the address is not compared with the options. One that has no rows in the month
  // leads to a summary of zeros, not to an error.
  const [seller, setSeller] = useAddressParam<string>('vendedor', ALL);
  const { equipe } = useLeadershipTeam();
  const { query, isWhole } = useSmartOrderKpis(month);
  // An administrator without a team has no members to list, so the names come from the rows
  // themselves and the choice is limited to sellers with figures in that month. For a leader the
  // whole team is offered, including members without figures. Until the rows arrive, the
  // company-wide list is empty and just the entry for all remains.
  const sellers = isWhole
    ? (query.data ?? []).map(({ vendedor_id, vendedores }) => ({ id: vendedor_id, nome: vendedores?.nome }))
    : equipe.map(({ id, vendedor }) => ({ id: id as string, nome: vendedor.nome }));
  // Clearing the month is ignored because the query needs one, whereas clearing the seller falls
  // back to all. The controls lie outside QueryState, so the period can still be changed when a
  // month is empty or its read fails.
  return (
    <LeadershipLayout
      title="Pedido Inteligente"
      subtitle={help.title}
      help={help}
      actions={
        <>
          <SelectField
            label="Período"
            hideLabel
            value={month}
            onChange={(next) => next && setMonth(next)}
            options={months}
          />
          <SelectField
            label="Vendedor"
            hideLabel
            value={seller}
            onChange={(next) => setSeller(next ?? ALL)}
            options={[
              { value: ALL, label: 'Todos' },
              ...sellers.map(({ id, nome }) => ({ value: id, label: nome || 'Vendedor' })),
            ]}
          />
        </>
      }
    >
      <QueryState
        query={query}
        empty={{
          icon: IconChartBarOff,
          title: 'Sem dados no período',
          text: (
            <>
              Nenhum pedido com sugestões foi registrado neste período.
              <Box mt="sm">
                <NextStep />
              </Box>
            </>
          ),
        }}
      >
        {(rows) => <Figures rows={rows} seller={seller === ALL ? null : seller} />}
      </QueryState>
    </LeadershipLayout>
  );
}

/**
 * Rates are rounded for display only; the tones and the order of the ranking use the unrounded
 * values.
 */
const whole = (value: number) => formatPercent(value, 0);

/**
 * Takes the rows of everybody together with the choice, because the summary needs the one seller
 * and the ranking needs them all.
 */
function Figures({ rows, seller }: { rows: NamedKpiRow[]; seller: string | null }) {
  // The summary is null only for an empty list, so this component must be given at least one row.
  // A chosen seller without rows still yields an object of zeros.
  const sums = smartOrderSummary(rows, seller)!;
  const suggested = sums.total_itens_sugeridos;
  // An empty or null name becomes undefined, so that the ranking's fallback name applies; its ??
  // operator would let an empty string through.
  const names = new Map(
    rows.map(({ vendedor_id, vendedores }) => [vendedor_id, vendedores?.nome || undefined]),
  );
  // The bars divide by the suggested items, not by the sum of the three counts, so together they
  // need not fill 100. The ring is capped at 100, while the number inside it shows the mean as it
  // is.
  return (
    <>
      <KpiGrid>
        <KpiTile
          title="Adoção"
          value={whole(sums.taxaAdocaoPedidos)}
          subtitle={`${sums.pedidos_com_sugestao}/${sums.total_pedidos} pedidos`}
        />
        <KpiTile
          title="Aceitação Itens"
          value={whole(sums.taxaAceitacaoItens)}
          subtitle={`${sums.itens_aceitos}/${suggested} itens`}
        />
        <KpiTile
          title="Acurácia"
          value={whole(sums.acuracia)}
          subtitle={`Erro médio: ${sums.erroMedioAbsoluto.toFixed(1)}`}
        />
        <KpiTile
          title="Conversão NBO"
          value={whole(sums.taxaConversaoNBO)}
          subtitle={`${sums.nbo_aceitos}/${sums.total_nbo_exibidos} ofertas`}
        />
      </KpiGrid>
      <SimpleGrid cols={{ base: 1, md: 2 }}>
        <Section title="Distribuição de Ações" description="Como os vendedores tratam as sugestões">
          {(
            [
              ['Aceitos', sums.itens_aceitos, 'green'],
              ['Editados', sums.itens_editados, 'blue'],
              ['Zerados/Rejeitados', sums.itens_zerados, 'red'],
            ] as const
          ).map(([label, count, color]) => (
            <div key={label}>
              <div className={parts.line} data-spread>
                <span>{label}</span>
                <strong>{count}</strong>
              </div>
              <Progress value={shareOf(count, suggested)} color={color} aria-label={label} />
            </div>
          ))}
        </Section>
        <Section title="Mix Score Médio" description="Aderência ao mix ideal por cliente">
          <div style={{ display: 'grid', placeItems: 'center' }}>
            <ProgressRing progress={Math.min(100, sums.mixScoreMedio)} value={whole(sums.mixScoreMedio)} />
          </div>
        </Section>
      </SimpleGrid>
      <Ranking rows={smartOrderRanking(rows, (id) => names.get(id))} />
    </>
  );
}

/**
 * The index is the place in the ranking, starting at zero. There is no tone from the fourth place
 * on, and without a tone no pill is drawn.
 */
const PLACE_TONES = ['warning', 'neutral', 'orange'];

/**
 * Expects the rows already sorted and cut, since the places are taken from their positions.
 */
const Ranking = ({ rows }: { rows: ReturnType<typeof smartOrderRanking> }) => (
  <Section title="Ranking por Vendedor">
    <DataTable
      label="Ranking por Vendedor"
      rows={rows}
      rowKey={({ id }) => id}
      columns={[
        {
          key: 'vendedor',
          title: 'Vendedor',
          isMain: true,
          onPhone: 'title',
          cell: (row) => {
            // The place is looked up by object identity in the full ranking, so it does not depend
            // on where the table draws the row. A copied row would give -1 and lose its pill.
            const place = rows.indexOf(row);
            const tone = PLACE_TONES[place];
            return (
              <span className={parts.line}>
                {tone && <StatusPill size="sm" tone={tone} label={`${place + 1}º`} />}
                {row.vendedor_nome}
              </span>
            );
          },
        },
        { key: 'pedidos', title: 'Pedidos', align: 'right', cell: (row) => row.total_pedidos },
        {
          key: 'aceitacao',
          title: 'Aceitação',
          align: 'right',
          // The tone is chosen from the exact rate, and the rounding applies to the label alone.
          cell: ({ taxa_aceitacao }) => (
            <StatusPill tone={acceptanceTone(taxa_aceitacao)} label={whole(taxa_aceitacao)} />
          ),
        },
        { key: 'nbo', title: 'Conv. NBO', align: 'right', cell: (row) => whole(row.taxa_nbo) },
        { key: 'mix', title: 'Mix Score', align: 'right', cell: (row) => whole(row.mix_score_medio) },
      ]}
    />
  </Section>
);
