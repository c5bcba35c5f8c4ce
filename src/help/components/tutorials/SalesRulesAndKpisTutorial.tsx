/*
 * Holds the steps of a tutorial about sales rules and commercial KPIs, with the component that
 * plays them. The steps are fixed data with invented figures: nothing is loaded, and no real
 * setting or order is read. TutorialPlayer receives the array, frames each picture and turns the
 * kind of highlight into a colour. The money values pass through the shared formatters when the
 * module loads, so the pictures write amounts as those formatters do.
 */
import {
  IconAdjustments,
  IconChartBar,
  IconGauge,
  IconLock,
  IconMapPin,
  IconPercentage,
  IconReceipt,
  IconShoppingCart,
  IconStar,
} from '@tabler/icons-react';
import { formatCompactMoney, formatMoney } from '@/shared/money';
import { IntroCard, Panel, Row, Rows, Tiles } from './mockups';
import { RiskAlerts } from './riskAlerts';
import { TutorialPlayer, type TutorialStep } from './TutorialPlayer';

/**
 * The order carries the lesson: an IntroCard opens the rules and a second one, at the fifth step,
 * opens the figures, so a new step belongs behind the card of its subject. The two cards have no
 * highlight, which the type allows. The example figures fit together: a Faturamento of 125,000
 * with a Ticket Médio of 1,250 means 100 orders, and the shares in RiskAlerts (100%, 84% and 76%)
 * all lie above the 70% that the help texts name. Tile names serve as React keys, so they must
 * differ.
 */
export const salesRulesAndKpisTutorialSteps: readonly TutorialStep[] = [
  {
    title: 'Regras de Venda',
    description: 'O que um pedido precisa cumprir para ser gravado.',
    visual: (
      <IntroCard
        icon={IconAdjustments}
        accent="neutral"
        title="Regras de Venda"
        text="Cada regra é ligada ou desligada"
      />
    ),
  },
  {
    title: 'Bloqueio de Inadimplentes',
    description: 'Com a regra ligada, quem tem boleto vencido não faz pedidos.',
    visual: (
      <Panel icon={IconLock} accent="danger" title="Cliente Bloqueado">
        <Rows>
          <Row
            name="Restaurante Exemplo"
            detail="3 boletos vencidos"
            value={formatMoney(2450)}
            tone="danger"
          />
          <Row icon={IconLock} tone="danger" isTinted name="Pedido bloqueado até regularização" />
        </Rows>
      </Panel>
    ),
    highlight: { type: 'error', text: 'Vale para toda a empresa' },
  },
  {
    title: 'Exigência de Geolocalização',
    description: 'O pedido guarda onde foi digitado, e quem o confere vê a distância até o cliente.',
    visual: (
      <Panel icon={IconMapPin} accent="success" title="Validação de Localização">
        <Rows>
          <Row icon={IconMapPin} tone="info" name="Vendedor" detail="Rua Exemplo, 120" />
          <Row icon={IconMapPin} tone="success" name="Cliente" detail="Rua Exemplo, 150" />
          <Row name="Distância até o cliente" value="35 m" />
        </Rows>
      </Panel>
    ),
    highlight: { type: 'success', text: 'Sem localização, nada é gravado' },
  },
  {
    title: 'Flexibilidade de Preço',
    description: 'A empresa define até onde o vendedor decide sozinho. Um exemplo:',
    visual: (
      <Panel icon={IconPercentage} accent="neutral" title="Faixas de Desconto">
        <Rows>
          <Row hasDot tone="success" name="0% a 5%" value="Livre" />
          <Row hasDot tone="warning" name="5% a 10%" value="Alerta" />
          <Row hasDot tone="danger" name="Acima de 10%" value="Aprovação" />
        </Rows>
      </Panel>
    ),
    highlight: { type: 'warning', text: 'Acima do limite, um líder decide' },
  },
  {
    title: 'KPIs Comerciais',
    description: 'Depois das regras, os números: quanto se vende, e com que qualidade.',
    visual: (
      <IntroCard
        icon={IconChartBar}
        accent="cyan"
        title="KPIs Comerciais"
        text="Em Sua conta → Análise de Mix"
      />
    ),
  },
  {
    title: 'Métricas Disponíveis',
    description: 'Escolha o mês e compare.',
    visual: (
      <Panel icon={IconChartBar} accent="cyan" title="Métricas">
        <Tiles
          tiles={[
            { icon: IconShoppingCart, name: 'Faturamento', value: formatCompactMoney(125_000) },
            { icon: IconReceipt, name: 'Ticket Médio', value: formatMoney(1_250) },
            { icon: IconStar, name: 'Mix Premium', value: '58%' },
            { icon: IconGauge, name: 'IQV', value: '78' },
          ]}
        />
      </Panel>
    ),
    highlight: { type: 'info', text: 'Calculadas dos pedidos do mês' },
  },
  {
    title: 'Alertas de Risco',
    description: 'Pedidos recentes em que quase tudo vem da linha básica.',
    visual: <RiskAlerts />,
    highlight: { type: 'error', text: 'Bom assunto para a próxima visita' },
  },
];

/**
 * The array lives outside the component, so each render passes the same one. The delay is in
 * milliseconds: seven steps of 3.5 seconds make 24.5 seconds for one run through.
 */
export const SalesRulesAndKpisTutorial = () => (
  <TutorialPlayer
    steps={salesRulesAndKpisTutorialSteps}
    title="Regras de Venda e KPIs"
    autoPlayDelay={3_500}
  />
);
