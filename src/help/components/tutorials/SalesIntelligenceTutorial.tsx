/*
 * Presents the sales analysis in eight steps that follow its own course: key figures, customer
 * groups, detected events, a forecast, recommended actions, learning from the answers, and the
 * settings. The steps are constant data with mockup drawings, which the component at the end gives
 * to the player. Nothing is computed from real orders; the money formatters only turn sample
 * amounts into text. The buttons in the drawings are given no handlers, so accepting or postponing
 * an action has no effect here.
 */
import {
  IconAlertTriangle,
  IconArrowRight,
  IconChartLine,
  IconLayoutDashboard,
  IconRefresh,
  IconSettings,
  IconSparkles,
  IconTargetArrow,
  IconTrendingDown,
  IconTrendingUp,
  IconUsersGroup,
} from '@tabler/icons-react';
import { StatusPill } from '@/kit/marks/StatusPill';
import { formatCompactMoney, formatMoney } from '@/shared/money';
import { Box, DrawnButton, IntroCard, Line, Note, Panel, Row, Rows, Tiles } from './mockups';
import { TutorialPlayer, type TutorialStep } from './TutorialPlayer';

/**
 * Several samples depend on one another. The three customer groups, 52, 59 and 31, add up to the
 * 142 active customers of the dashboard. The forecast starts above the dashboard's 125.000:
 * January rises to 128.000 and February to 131.000, while March falls to 126.000 and therefore
 * gets the downward icon, as each arrow compares with the month before. The customer in the
 * recommended action has not bought for 52 days, which is beyond the 45 days named for the churn
 * risk, so that step continues the one about events.
 */
export const salesIntelligenceTutorialSteps: readonly TutorialStep[] = [
  {
    title: 'O que é Sales Intelligence?',
    description: 'Ele lê os pedidos da empresa, aponta o que mudou e sugere o que fazer.',
    visual: (
      <IntroCard
        icon={IconSparkles}
        accent="violet"
        title="Sales Intelligence & Forecast"
        text="O que mudou em cada cliente"
      />
    ),
  },
  {
    title: 'Dashboard Executivo',
    description: 'Quatro números resumem o mês.',
    visual: (
      <Panel icon={IconLayoutDashboard} accent="violet" title="Dashboard">
        <Tiles
          tiles={[
            { name: 'Faturamento', value: formatCompactMoney(125_000) },
            { name: 'Clientes Ativos', value: '142' },
            { name: 'Ticket Médio', value: formatMoney(1_250) },
            { name: 'Adoção Sugestões', value: '67%' },
          ]}
        />
      </Panel>
    ),
    highlight: { type: 'info', text: 'Atualize quando quiser' },
  },
  {
    title: 'Clusterização de Clientes (RFM)',
    description: 'Os clientes são agrupados por quando, com que frequência e quanto compram.',
    visual: (
      <Panel icon={IconUsersGroup} accent="violet" title="Clusters Dinâmicos">
        <Rows>
          <Row hasDot tone="success" isTinted name="Campeões" value="52" />
          <Row hasDot tone="info" isTinted name="Fiéis" value="59" />
          <Row hasDot tone="danger" isTinted name="Se Afastando" value="31" />
        </Rows>
      </Panel>
    ),
    highlight: { type: 'success', text: 'Toque em um grupo para ver os clientes' },
  },
  {
    title: 'Detecção de Eventos',
    description: 'O sistema avisa quando um cliente muda seu jeito de comprar.',
    visual: (
      <Panel icon={IconAlertTriangle} accent="violet" title="Eventos Detectados">
        <Rows>
          <Row icon={IconTrendingDown} tone="orange" name="Queda de Volume" detail="Mais de 20% em 30 dias" />
          <Row
            icon={IconAlertTriangle}
            tone="danger"
            name="Risco de Churn"
            detail="Mais de 45 dias sem comprar"
          />
          <Row
            icon={IconTrendingUp}
            tone="success"
            name="Crescimento Anormal"
            detail="Mais de 50% acima do histórico"
          />
        </Rows>
      </Panel>
    ),
    highlight: { type: 'warning', text: 'Os limites são definidos pela empresa' },
  },
  {
    title: 'Forecast de Vendas',
    description: 'A previsão parte dos últimos meses, da tendência e da época do ano.',
    visual: (
      <Panel icon={IconChartLine} accent="violet" title="Previsão Próximos Meses">
        <Rows>
          <Row
            icon={IconTrendingUp}
            tone="success"
            name="Janeiro"
            detail="Confiança alta"
            value={formatMoney(128_000)}
          />
          <Row
            icon={IconTrendingUp}
            tone="success"
            name="Fevereiro"
            detail="Confiança alta"
            value={formatMoney(131_000)}
          />
          <Row
            icon={IconTrendingDown}
            tone="danger"
            name="Março"
            detail="Confiança média"
            value={formatMoney(126_000)}
          />
        </Rows>
      </Panel>
    ),
    highlight: { type: 'info', text: 'Cada mês traz também a faixa provável' },
  },
  {
    title: 'Ações Recomendadas',
    description: 'Cada evento pede uma resposta, com prioridade e prazo.',
    visual: (
      <Panel
        icon={IconTargetArrow}
        accent="violet"
        title="Sugestões de Ação"
        aside={<StatusPill tone="danger" label="critico" size="sm" />}
      >
        <Rows>
          <Row name="Reativar cliente" detail="Restaurante Exemplo não compra há 52 dias" />
        </Rows>
        <Line>
          <DrawnButton>Aceitar</DrawnButton>
          <DrawnButton isQuiet>Adiar</DrawnButton>
        </Line>
      </Panel>
    ),
    highlight: { type: 'success', text: 'Da sugestão direto para a venda' },
  },
  {
    title: 'Human-in-the-Loop Learning',
    description: 'Ações que a equipe quase sempre dispensa passam a chegar com menos prioridade.',
    visual: (
      <Panel icon={IconRefresh} accent="violet" title="Ciclo de Aprendizado">
        <Line>
          <Box name="IA" detail="sugere" tone="purple" />
          <IconArrowRight size={15} role="img" aria-label="depois" />
          <Box name="Vendedor" detail="decide" tone="info" />
          <IconArrowRight size={15} role="img" aria-label="depois" />
          <Box name="Sistema" detail="aprende" tone="success" />
        </Line>
      </Panel>
    ),
    highlight: { type: 'info', text: 'A decisão é sempre de uma pessoa' },
  },
  {
    title: 'Configuração no Admin',
    description: 'Lá se ligam as análises e se definem os limites.',
    visual: (
      <Panel icon={IconSettings} accent="violet" title="Configuração">
        <Note>Admin → Pedido Inteligente → Sales Intelligence</Note>
        <Tiles
          tiles={[
            { name: 'Clusterização' },
            { name: 'Eventos' },
            { name: 'Forecast' },
            { name: 'Ações automáticas' },
          ]}
        />
      </Panel>
    ),
    highlight: { type: 'info', text: 'Somente para administradores' },
  },
];

/**
 * The delay is longer than the 3_500 given to the player in the KPI tutorial, so it has to be
 * changed here and not in a shared place. The array is built when the module loads, which is also
 * when its amounts are formatted, and each render passes on the same steps.
 */
export const SalesIntelligenceTutorial = () => (
  <TutorialPlayer
    steps={salesIntelligenceTutorialSteps}
    title="Como funciona o Sales Intelligence"
    autoPlayDelay={4_000}
  />
);
