/*
 * Shows in six steps how a sales team is arranged: the four posts, the tree of people, moving
 * someone to another leader, who sees what, and who approves an order. Everything is a drawing
 * made of mockup parts with invented people, so the drag handle and the drop zone do nothing here.
 * The component at the end passes the steps to the player.
 */
import {
  IconArrowRight,
  IconChevronDown,
  IconCircleCheck,
  IconEye,
  IconGripVertical,
  IconSitemap,
  IconUser,
} from '@tabler/icons-react';
import { StatusPill } from '@/kit/marks/StatusPill';
import { Box, IntroCard, Line, Panel, Row, Rows } from './mockups';
import styles from './mockups.module.css';
import { TutorialPlayer, type TutorialStep } from './TutorialPlayer';

/**
 * The chain Diretor, Gerente, Coordenador, Vendedor from the opening card is repeated in later
 * steps and must keep its order. The level of a row is its distance from the top: none for the
 * Diretor, then 1, 2 and 3 down to the Vendedor. Posts also keep their tones, purple, info,
 * success and orange, in the lists and in the tree; only the pill of the dragged Vendedor is
 * neutral. Chevrons in the list of posts are hidden from screen readers, while the arrow and the
 * check mark in the approval flow carry labels, because there they are part of the sentence.
 */
export const commercialStructureTutorialSteps: readonly TutorialStep[] = [
  {
    title: 'Estrutura Comercial',
    description: 'Ela diz quem lidera quem na equipe de vendas.',
    visual: (
      <IntroCard
        icon={IconSitemap}
        accent="orange"
        title="Estrutura Comercial"
        text="Diretor → Gerente → Coordenador → Vendedor"
      />
    ),
  },
  {
    title: 'Níveis Hierárquicos',
    description: 'Cada pessoa tem um cargo, e cada cargo responde ao de cima.',
    visual: (
      <Panel icon={IconSitemap} accent="orange" title="Cargos">
        <Rows>
          <Row hasDot tone="purple" name="Diretor" value={<IconChevronDown size={16} aria-hidden />} />
          <Row
            hasDot
            tone="info"
            name="Gerente"
            level={1}
            value={<IconChevronDown size={16} aria-hidden />}
          />
          <Row
            hasDot
            tone="success"
            name="Coordenador"
            level={2}
            value={<IconChevronDown size={16} aria-hidden />}
          />
          <Row hasDot tone="orange" name="Vendedor" level={3} />
        </Rows>
      </Panel>
    ),
    highlight: { type: 'info', text: 'O cargo é trocado com um toque' },
  },
  {
    title: 'Visualização em Árvore',
    description: 'No organograma, a equipe de cada líder aparece abaixo dele.',
    visual: (
      <Panel icon={IconSitemap} accent="orange" title="Organograma">
        <Rows>
          <Row
            icon={IconChevronDown}
            name="Pessoa A"
            value={<StatusPill size="sm" tone="purple" label="Diretor" />}
          />
          <Row
            icon={IconChevronDown}
            level={1}
            name="Pessoa B"
            detail="3 subordinados"
            value={<StatusPill size="sm" tone="info" label="Gerente" />}
          />
          <Row
            icon={IconUser}
            level={2}
            name="Pessoa C"
            value={<StatusPill size="sm" tone="success" label="Coordenador" />}
          />
        </Rows>
      </Panel>
    ),
    highlight: { type: 'info', text: 'Toque na seta para abrir uma equipe' },
  },
  {
    title: 'Arrastar e Soltar',
    description: 'Arraste uma pessoa até o novo superior para mudá-la de equipe.',
    visual: (
      <Panel icon={IconSitemap} accent="orange" title="Organograma">
        <Rows>
          <Row
            icon={IconGripVertical}
            name="Pessoa D"
            value={<StatusPill size="sm" tone="neutral" label="Vendedor" />}
          />
        </Rows>
        <div className={styles.zone}>Solte aqui para vincular a outro superior</div>
      </Panel>
    ),
    highlight: { type: 'success', text: 'A mudança é salva na hora' },
  },
  {
    title: 'Permissões por Cargo',
    description: 'Quem lidera acompanha todos que estão abaixo dele na árvore.',
    visual: (
      <Panel icon={IconEye} accent="orange" title="Visibilidade por Cargo">
        <Rows>
          <Row hasDot tone="purple" name="Diretor" detail="Toda a empresa" />
          <Row hasDot tone="info" name="Gerente" detail="Sua região e equipe" />
          <Row hasDot tone="success" name="Coordenador" detail="Seus vendedores" />
          <Row hasDot tone="orange" name="Vendedor" detail="Somente seus clientes" />
        </Rows>
      </Panel>
    ),
    highlight: { type: 'warning', text: 'Confira os vínculos de quem entra' },
  },
  {
    title: 'Aprovação de Pedidos',
    description: 'O que passa dos limites da empresa espera a decisão de um líder.',
    visual: (
      <Panel icon={IconCircleCheck} accent="orange" title="Fluxo de Aprovação">
        <Line>
          <Box name="Vendedor" detail="Cria o pedido" />
          <IconArrowRight size={15} aria-label="depois" role="img" />
          <Box name="Coordenador" detail="Aprova" />
          <IconCircleCheck size={22} color="var(--success)" role="img" aria-label="Aprovado" />
        </Line>
      </Panel>
    ),
    highlight: { type: 'success', text: 'O líder vê logo o que espera por ele' },
  },
];

/**
 * The array is shared by all renders, so the elements inside the steps are reused and not built
 * anew. The drop zone in the fourth step takes its class straight from the stylesheet of the
 * mockups, so renaming that class there affects this tutorial as well.
 */
export const CommercialStructureTutorial = () => (
  <TutorialPlayer
    steps={commercialStructureTutorialSteps}
    title="Como usar a Estrutura Comercial"
    autoPlayDelay={3_500}
  />
);
