/*
 * Explains product affinities in six steps, from what they are to where a seller meets them in an
 * order. The steps are plain data with ready-made drawings, and the component at the end hands
 * them to the player. All products and figures are fixed samples, so nothing is loaded and nothing
 * can be created from here.
 */
import { IconAdjustments, IconArrowRight, IconArrowsJoin, IconBulb, IconSparkles } from '@tabler/icons-react';
import { Box, DrawnButton, IntroCard, Line, Note, Panel, Row, Rows, Tiles } from './mockups';
import { TutorialPlayer, type TutorialStep } from './TutorialPlayer';

/**
 * The player receives the steps in this order. The figures illustrate the terms: a support of 5%
 * means 5 of 100 orders hold both products, and a confidence of 70% means 7 of 10 orders with the
 * first also hold the second. With a lift of 1,5x, that 70% compares with about 47% among all
 * orders, as 70 / 1,5 is 46,7. Tilápia and Camarão appear as a pair in the third step and again in
 * the last, so change them together. The first step has no highlight, which the type allows.
 */
export const affinitiesTutorialSteps: readonly TutorialStep[] = [
  {
    title: 'O que são Afinidades?',
    description: 'Relações entre produtos: quem leva um é bom candidato ao outro.',
    visual: (
      <IntroCard
        icon={IconArrowsJoin}
        accent="info"
        title="Afinidades de Produtos"
        text="O próximo produto a oferecer"
      />
    ),
  },
  {
    title: 'Tipos de Relação',
    description: 'Cada par de produtos tem um dos quatro tipos.',
    visual: (
      <Panel icon={IconArrowsJoin} accent="info" title="Tipos de Relação">
        <Tiles
          tiles={[
            { name: 'Cross-Sell', detail: 'Costumam ser comprados juntos', tone: 'info' },
            { name: 'Up-Sell', detail: 'Versão superior ou maior', tone: 'purple' },
            { name: 'Substituto', detail: 'Alternativa ao que está em falta', tone: 'orange' },
            { name: 'Combo', detail: 'Complementar: completa a compra', tone: 'success' },
          ]}
        />
      </Panel>
    ),
    highlight: { type: 'info', text: 'O tipo diz quando oferecer' },
  },
  {
    title: 'Exemplo de Cross-Sell',
    description: 'Quem leva peixe para a grelha costuma levar também camarão.',
    visual: (
      <Panel icon={IconArrowsJoin} accent="info" title="Cross-Sell">
        <Line>
          <Box name="🐟 Tilápia" detail="Produto principal" />
          <IconArrowRight size={20} aria-label="leva a" role="img" />
          <Box name="🦐 Camarão" detail="Sugestão" tone="success" />
        </Line>
      </Panel>
    ),
    highlight: { type: 'success', text: 'Mais itens no mesmo pedido' },
  },
  {
    title: 'Descoberta Automática com IA',
    description: 'O botão Sugestões IA procura nos pedidos os produtos comprados juntos.',
    visual: (
      <Panel icon={IconSparkles} accent="info" title="Sugestões da IA">
        <Tiles
          columns={3}
          tiles={[
            { name: 'Padrões', value: '12', detail: 'encontrados' },
            { name: 'Confiança', value: '70%', detail: 'em média' },
            { name: 'Lift', value: '1,8x', detail: 'em média' },
          ]}
        />
      </Panel>
    ),
    highlight: { type: 'info', text: 'Você escolhe quais criar' },
  },
  {
    title: 'Parâmetros de Análise',
    description: 'Três números dizem quanto vale uma relação encontrada.',
    visual: (
      <Panel icon={IconAdjustments} accent="info" title="Parâmetros">
        <Rows>
          <Row name="Suporte" detail="Pedidos que têm os dois produtos" value="5%" />
          <Row name="Confiança" detail="Quem leva o primeiro e também o segundo" value="70%" />
          <Row name="Lift" detail="Mais provável do que ao acaso" value="1,5x" />
        </Rows>
      </Panel>
    ),
    highlight: { type: 'warning', text: 'Mínimos baixos trazem relações fracas' },
  },
  {
    title: 'Sugestões no Pedido',
    description: 'O vendedor encontra as afinidades na aba Oportunidades do Pedido Inteligente.',
    visual: (
      <Panel icon={IconBulb} accent="warning" title="Oportunidades (NBO)">
        <Rows>
          <Row name="Camarão Rosa 400g" value="6 un" />
        </Rows>
        <Note>Quem compra também leva: Filé de Tilápia 1kg</Note>
        <DrawnButton>Adicionar sugestão</DrawnButton>
      </Panel>
    ),
    highlight: { type: 'success', text: 'A oferta certa na hora da venda' },
  },
];

/**
 * The steps live outside the component, so every render passes the player the same array and the
 * same drawings. The panels use the info accent, the colour that the help centre gives this
 * section, except the last, which pictures a different screen.
 */
export const AffinitiesTutorial = () => (
  <TutorialPlayer steps={affinitiesTutorialSteps} title="Como usar Afinidades" autoPlayDelay={3_500} />
);
