/*
 * Teaches the commercial mix in six steps: product lines, the ideal share of each for one kind of
 * customer, the quality score of sellers, and the suggestions that follow in an order. The
 * drawings are built once from fixed samples, and the exported component only passes them to the
 * player. The samples lean on one another from step to step, so a number or colour changed in one
 * may have to change in another.
 */
import {
  IconCategory,
  IconChartDonut,
  IconGauge,
  IconSparkles,
  IconTargetArrow,
  IconTrophy,
} from '@tabler/icons-react';
import { StatusPill } from '@/kit/marks/StatusPill';
import { Bar, IntroCard, Note, Panel, Row, Rows, Tiles } from './mockups';
import { TutorialPlayer, type TutorialStep } from './TutorialPlayer';

/**
 * The figures are typed by hand but add up. The restaurant's shares, 40, 35 and 25, make 100, and
 * so do the three weights of the IQV. The team average of 76 is the mean of the three sellers in
 * the ranking: 85 + 77 + 66 is 228, and a third of that is 76. A product line keeps its tone
 * between the list of lines and the restaurant's bars, for example orange for Frutos do Mar, and
 * that same line is the one found short in the last step.
 */
export const commercialMixTutorialSteps: readonly TutorialStep[] = [
  {
    title: 'O que é o Mix Comercial?',
    description: 'Ele mostra como as vendas se dividem entre as linhas de produto.',
    visual: (
      <IntroCard
        icon={IconChartDonut}
        accent="success"
        title="Mix Comercial"
        text="Vender melhor, e não só mais"
      />
    ),
  },
  {
    title: 'Linhas de Produto',
    description: 'A empresa divide seus produtos em linhas, cada uma com sua faixa nas vendas.',
    visual: (
      <Panel icon={IconCategory} accent="success" title="Linhas de Produto">
        <Rows>
          <Row hasDot tone="info" name="Peixes Frescos" />
          <Row hasDot tone="purple" name="Congelados" />
          <Row hasDot tone="orange" name="Frutos do Mar" />
          <Row hasDot tone="success" name="Linha Premium" />
        </Rows>
      </Panel>
    ),
    highlight: { type: 'info', text: 'Cada produto pertence a uma linha' },
  },
  {
    title: 'Mix Ideal por Tipo de Cliente',
    description: 'Um restaurante precisa de outro sortimento que uma peixaria.',
    visual: (
      <Panel icon={IconTargetArrow} accent="success" title="Restaurante">
        <Rows>
          <Bar name="Peixes Frescos" percent={40} tone="info" />
          <Bar name="Frutos do Mar" percent={35} tone="orange" />
          <Bar name="Linha Premium" percent={25} tone="success" />
        </Rows>
      </Panel>
    ),
    highlight: { type: 'success', text: 'Guia as sugestões no pedido' },
  },
  {
    title: 'IQV - Índice de Qualidade de Venda',
    description: 'A nota de cada vendedor tem três partes, com os pesos que a empresa define.',
    visual: (
      <Panel icon={IconGauge} accent="success" title="Composição do IQV">
        <Tiles
          columns={3}
          tiles={[
            { name: 'Mix', value: '40%', tone: 'info' },
            { name: 'Ticket', value: '35%', tone: 'success' },
            { name: 'Margem', value: '25%', tone: 'purple' },
          ]}
        />
        <Rows>
          <Row name="IQV médio da equipe" value="76" tone="success" />
        </Rows>
      </Panel>
    ),
    highlight: { type: 'info', text: 'Quanto maior, melhor a venda' },
  },
  {
    title: 'Ranking de Vendedores',
    description: 'Quem vende com mais qualidade aparece primeiro.',
    visual: (
      <Panel icon={IconTrophy} accent="success" title="Top Vendedores">
        <Rows>
          <Row name="1º Ana" detail="IQV 85" value="+4" tone="success" />
          <Row name="2º Bruno" detail="IQV 77" value="+2" tone="success" />
          <Row name="3º Carla" detail="IQV 66" value="-3" tone="danger" />
        </Rows>
      </Panel>
    ),
    highlight: { type: 'success', text: 'Mostra o que cada um pode melhorar' },
  },
  {
    title: 'Sugestões de Mix no Pedido',
    description: 'Ao digitar um pedido, o vendedor vê o que falta ao cliente.',
    visual: (
      <Panel
        icon={IconSparkles}
        accent="success"
        title="Completar Mix (Restaurante)"
        aside={<StatusPill tone="warning" label="Frutos do Mar" size="sm" />}
      >
        <Note>Frutos do Mar está abaixo do ideal.</Note>
        <Rows>
          <Row name="Polvo Congelado 800g" value="+6 un" tone="success" />
        </Rows>
      </Panel>
    ),
    highlight: { type: 'success', text: 'Um toque adiciona ao pedido' },
  },
];

/**
 * Takes no props and holds no state of its own, which lets the table of help looks refer to it as
 * a plain component. The step array is created when the module loads, not on each render, so the
 * player keeps getting the same one.
 */
export const CommercialMixTutorial = () => (
  <TutorialPlayer
    steps={commercialMixTutorialSteps}
    title="Como usar o Mix Comercial"
    autoPlayDelay={3_500}
  />
);
