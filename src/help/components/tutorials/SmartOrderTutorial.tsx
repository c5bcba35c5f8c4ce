/*
 * Holds the steps of a tutorial about the Pedido Inteligente, with the component that plays them.
 * The steps go from where the feature is opened, through its kinds of suggestion and the counting
 * of stock, to taking several suggestions into the order. Products and quantities are written out
 * as text, so nothing here is calculated or loaded. TutorialPlayer frames each picture and gives
 * its highlight a colour.
 */
import {
  IconArrowRight,
  IconBrain,
  IconBulb,
  IconCheck,
  IconClipboardCheck,
  IconPackageOff,
  IconRepeat,
  IconTargetArrow,
} from '@tabler/icons-react';
import { StatusPill } from '@/kit/marks/StatusPill';
import { Box, DrawnButton, IntroCard, Line, Note, Panel, Row, Rows } from './mockups';
import { TutorialPlayer, type TutorialStep } from './TutorialPlayer';

/**
 * The figures of the Ruptura step belong together and must be changed together: 4 units at 2 a day
 * last 2 days, a coverage of 20% therefore means 10 days until the delivery, and those need 20
 * units, of which 16 are missing. At 20% the case is also below the 30% that the help texts call
 * critical, which suits the danger tone. In the Oportunidades step the arrow has a role and a
 * label, since it alone tells a screen reader that one product leads to the other.
 */
export const smartOrderTutorialSteps: readonly TutorialStep[] = [
  {
    title: 'Bem-vindo ao Pedido Inteligente',
    description: 'Abra um pedido, vá até a aba Itens e toque em Pedido Inteligente.',
    visual: (
      <IntroCard
        icon={IconBrain}
        accent="accent"
        title="Pedido Inteligente"
        text="O que oferecer, e quanto"
      />
    ),
    highlight: { type: 'success', text: 'Você decide o que entra no pedido' },
  },
  {
    title: 'Sugestões Recorrentes',
    description: 'O que o cliente compra sempre, na quantidade que ele consome.',
    visual: (
      <Panel icon={IconRepeat} accent="info" title="Recorrentes">
        <Rows>
          <Row name="Filé de Tilápia 1kg" value="24 un" />
          <Row name="Camarão Sete Barbas 400g" value="18 un" />
          <Row name="Sardinha Fresca 1kg" value="12 un" />
        </Rows>
      </Panel>
    ),
    highlight: { type: 'info', text: 'Baseado no consumo médio' },
  },
  {
    title: 'Alertas de Ruptura',
    description: 'O que vai acabar na loja antes da próxima entrega.',
    visual: (
      <Panel icon={IconPackageOff} accent="danger" title="Ruptura Iminente">
        <Rows>
          <Row
            tone="danger"
            isTinted
            name="Camarão Sete Barbas 400g"
            detail="Cobertura de 20%"
            value="+16 un"
          />
        </Rows>
        <Note>Estoque atual: 4 un • Consumo diário: 2 un</Note>
      </Panel>
    ),
    highlight: { type: 'error', text: 'Comece sempre por aqui' },
  },
  {
    title: 'Mix Ideal',
    description: 'O que um cliente deste tipo deveria ter e ainda não compra.',
    visual: (
      <Panel icon={IconTargetArrow} accent="success" title="Mix Ideal (Restaurante)">
        <Rows>
          <Row name="Salmão Premium 1kg" detail="Linha Premium" icon={IconCheck} tone="success" />
          <Row name="Polvo Congelado 800g" detail="Frutos do Mar" icon={IconCheck} tone="success" />
        </Rows>
      </Panel>
    ),
    highlight: { type: 'success', text: 'Definido para cada tipo de cliente' },
  },
  {
    title: 'Oportunidades (NBO)',
    description: 'O que combina com os produtos que o cliente já compra.',
    visual: (
      <Panel icon={IconBulb} accent="warning" title="Next Best Offer">
        <Line>
          <Box name="Filé de Tilápia" />
          <IconArrowRight size={20} aria-label="leva a" role="img" />
          <Box name="Camarão Rosa" tone="success" />
        </Line>
        <Note>65% dos clientes que compram um levam também o outro.</Note>
      </Panel>
    ),
    highlight: { type: 'info', text: 'Ofereça depois do que é recorrente' },
  },
  {
    title: 'Registro de Estoque PDV',
    description: 'Conte o que há na loja, e as próximas sugestões descontam esse estoque.',
    visual: (
      <Panel icon={IconClipboardCheck} accent="purple" title="Estoque no Cliente">
        <Rows>
          <Row name="Filé de Tilápia 1kg" value="PDV: 12 un" />
        </Rows>
        <Note>Ao digitar o pedido, toque na linha do produto e depois na prancheta.</Note>
      </Panel>
    ),
    highlight: { type: 'warning', text: 'Funciona também sem conexão' },
  },
  {
    title: 'Aceite com um Clique',
    description: 'Marque várias sugestões e leve todas juntas para o pedido.',
    visual: (
      <Panel
        icon={IconCheck}
        accent="success"
        title="Sugestões Selecionadas"
        aside={<StatusPill tone="success" label="3 itens" />}
      >
        <DrawnButton>Adicionar ao Pedido</DrawnButton>
      </Panel>
    ),
    highlight: { type: 'success', text: 'A quantidade pode ser alterada antes' },
  },
];

/**
 * Gives the player the same array at each render, with 3.5 seconds for a step, as in
 * SalesRulesAndKpisTutorial. Since every step here has a highlight, the reader has a title, a
 * description, a picture and a highlight to take in during that time.
 */
export const SmartOrderTutorial = () => (
  <TutorialPlayer
    steps={smartOrderTutorialSteps}
    title="Como usar o Pedido Inteligente"
    autoPlayDelay={3_500}
  />
);
