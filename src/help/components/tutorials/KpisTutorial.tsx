/*
 * Walks through the sales figures in eight steps: revenue, average order, premium mix, quality
 * score, ranking, risk alerts and exports. Most steps draw their own panel from sample numbers,
 * while the risk alerts come as a finished component from a neighbouring module. Some amounts pass
 * through the shared money formatter and others are written out as text, so the two kinds have to
 * be kept alike by hand.
 */
import {
  IconChartBar,
  IconChartDonut,
  IconDownload,
  IconFileTypeCsv,
  IconFileTypePdf,
  IconGauge,
  IconMedal,
  IconReceipt,
  IconShoppingCart,
  IconTrophy,
} from '@tabler/icons-react';
import { ProgressRing } from '@/kit/marks/ProgressRing';
import { StatusPill } from '@/kit/marks/StatusPill';
import { formatMoney } from '@/shared/money';
import { Bar, IntroCard, Line, Panel, Row, Rows, Tiles } from './mockups';
import { RiskAlerts } from './riskAlerts';
import { TutorialPlayer, type TutorialStep } from './TutorialPlayer';

/**
 * The samples can be checked by hand. An average order of R$ 1.250 against R$ 2.000 is 62,5%,
 * shown as 63%. The score of 78 follows from its parts with the weights 40, 35 and 25 used in the
 * mix tutorial: 0,40 × 82 + 0,35 × 77 + 0,25 × 73 = 32,8 + 26,95 + 18,25 = 78. The three shares of
 * the mix make 100. Each ring takes its progress and its printed value separately, so both must be
 * edited together, and the premium ring must also match the first row beside it.
 */
export const kpisTutorialSteps: readonly TutorialStep[] = [
  {
    title: 'KPIs Comerciais',
    description: 'Quanto se vende, e com que qualidade.',
    visual: (
      <IntroCard
        icon={IconChartBar}
        accent="cyan"
        title="KPIs Comerciais"
        text="Os números que guiam a equipe"
      />
    ),
  },
  {
    title: 'Faturamento',
    description: 'A soma dos pedidos do mês. A meta está na tela Metas.',
    visual: (
      <Panel
        icon={IconShoppingCart}
        accent="cyan"
        title="Faturamento do Mês"
        aside={<StatusPill tone="success" label="+4% vs mês anterior" size="sm" />}
      >
        <Tiles columns={1} tiles={[{ name: 'Dezembro', value: formatMoney(125_000) }]} />
        <Rows>
          <Bar name="Meta atingida" percent={83} tone="success" />
        </Rows>
      </Panel>
    ),
    highlight: { type: 'success', text: 'Acompanhe antes do fim do mês' },
  },
  {
    title: 'Ticket Médio',
    description: 'O valor médio de um pedido. No IQV, R$ 2.000 valem a nota máxima.',
    visual: (
      <Panel icon={IconReceipt} accent="cyan" title="Ticket Médio">
        <Tiles
          columns={3}
          tiles={[
            { name: 'Atual', value: 'R$ 1.250' },
            { name: 'Meta', value: 'R$ 2.000' },
            { name: 'Atingido', value: '63%', tone: 'warning' },
          ]}
        />
      </Panel>
    ),
    highlight: { type: 'info', text: 'Cresce com um item a mais por pedido' },
  },
  {
    title: 'Mix Premium',
    description: 'A parte das vendas que vem das linhas acima da básica.',
    visual: (
      <Panel icon={IconChartDonut} accent="cyan" title="Mix Premium">
        <Line>
          <ProgressRing progress={35} value="35%" label="premium" size={104} tone="success" />
          <Rows>
            <Row hasDot tone="success" name="Premium" value="35%" />
            <Row hasDot tone="info" name="Padrão" value="40%" />
            <Row hasDot tone="neutral" name="Básica" value="25%" />
          </Rows>
        </Line>
      </Panel>
    ),
    highlight: { type: 'success', text: 'Mais valor com o mesmo cliente' },
  },
  {
    title: 'IQV - Índice de Qualidade de Venda',
    description: 'Mix, ticket e margem em uma nota de até 100 pontos. Aqui, a média de todos.',
    visual: (
      <Panel icon={IconGauge} accent="cyan" title="IQV Médio da Equipe">
        <Line>
          <ProgressRing progress={78} value="78" label="pontos" size={104} tone="warning" />
          <Rows>
            <Row name="Mix" value="82" />
            <Row name="Ticket" value="77" />
            <Row name="Margem" value="73" />
          </Rows>
        </Line>
      </Panel>
    ),
    highlight: { type: 'info', text: 'Os pesos são definidos pela empresa' },
  },
  {
    title: 'Ranking de Vendedores',
    description: 'As maiores notas do mês, em Sua conta → Análise de Mix.',
    visual: (
      <Panel icon={IconTrophy} accent="cyan" title="Top 3 Vendedores">
        <Rows>
          <Row icon={IconMedal} tone="warning" name="1º Ana" value="85" />
          <Row icon={IconMedal} tone="neutral" name="2º Bruno" value="77" />
          <Row icon={IconMedal} tone="orange" name="3º Carla" value="66" />
        </Rows>
      </Panel>
    ),
    highlight: { type: 'success', text: 'Aprenda com quem vende melhor' },
  },
  {
    title: 'Alertas de Risco',
    description: 'Pedidos recentes em que quase tudo vem da linha básica.',
    visual: <RiskAlerts />,
    highlight: { type: 'error', text: 'Bom assunto para a próxima visita' },
  },
  {
    title: 'Exportar Relatórios',
    description: 'O fechamento do FLEX sai em dois formatos, na aba Fechamento.',
    visual: (
      <Panel icon={IconDownload} accent="cyan" title="Opções de Exportação">
        <Tiles
          tiles={[
            { icon: IconFileTypePdf, name: 'PDF', detail: 'Para imprimir e enviar', tone: 'danger' },
            { icon: IconFileTypeCsv, name: 'CSV', detail: 'Para abrir em planilhas', tone: 'success' },
          ]}
        />
      </Panel>
    ),
    highlight: { type: 'info', text: 'A carteira de clientes sai em CSV' },
  },
];

/**
 * Because the steps are a module constant, formatMoney runs once on import and not when the
 * tutorial opens. The sellers and scores in the ranking are the same as in the mix tutorial, so a
 * change to one list leaves the other behind unless it is made in both.
 */
export const KpisTutorial = () => (
  <TutorialPlayer steps={kpisTutorialSteps} title="Como usar os KPIs Comerciais" autoPlayDelay={3_500} />
);
