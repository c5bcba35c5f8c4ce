/*
 * Leads the user through a fixed list of steps in a dialog, one step at a time. Tour holds the
 * position and draws the step; its close button, its skip button and the button of the last step
 * all call the same finish function. That function stores the completion under TOUR_KEY, which
 * useSmartOrderTour reads when it starts, and then tells the parent. A close that comes from
 * PlainDialog itself goes through onOpenChange instead and stores nothing, so the tour does not
 * count as completed.
 */
import { Button, CloseButton, Modal, Progress } from '@mantine/core';
import {
  IconBulb,
  IconCheck,
  IconClick,
  IconClipboardCheck,
  IconFlag,
  IconPackageOff,
  IconRepeat,
  IconTargetArrow,
  IconWand,
  type TablerIcon,
} from '@tabler/icons-react';
import { useState } from 'react';
import { PlainDialog } from '@/kit/dialogs/PlainDialog';
import { type Tone, toneClass } from '@/kit/marks/tones';
import { kvSet } from '@/offline/store/keyValue';
import styles from './tour.module.css';
import { TOUR_KEY } from './useSmartOrderTour';

/**
 * Everything Tour needs to draw one step. The tone colours the whole block of the step through
 * toneClass.
 */
type Step = {
  /**
   * Serves as the React key of the step's block, so it must be unique. A new id makes React build
   * the block afresh instead of patching the previous step's elements.
   */
  id: string;
  title: string;
  text: string;
  icon: TablerIcon;
  tone: Tone;
  /**
   * Exactly four entries, so a step with more or fewer does not compile. Each text is also the key
   * of its list item and must not repeat within a step.
   */
  details: readonly [string, string, string, string];
  tip: string;
};

/**
 * The order here is the order of the tour. The counter, the progress bar and the test for the last
 * step use the length, so a step can be added or removed without touching Tour, as long as one
 * remains. The texts describe behaviour found elsewhere, such as tapping the quantity to type it,
 * and have to change along with it.
 */
const STEPS: readonly Step[] = [
  {
    id: 'welcome',
    title: 'Bem-vindo ao Pedido Inteligente!',
    text: 'Ele sugere o que colocar no pedido de cada cliente, e quanto.',
    icon: IconWand,
    tone: 'accent',
    details: [
      'Olha o histórico de compras',
      'Calcula o consumo médio por dia',
      'Desconta o estoque da loja, quando registrado',
      'Cobre o período até a próxima visita',
    ],
    tip: 'Você decide: toda quantidade pode ser alterada.',
  },
  {
    id: 'recorrentes',
    title: 'Produtos Recorrentes',
    text: 'O que o cliente compra sempre.',
    icon: IconRepeat,
    tone: 'info',
    details: [
      'Quantidade pelo consumo diário',
      'Considera a frequência das visitas',
      'Inclui produtos que ele deixou de comprar',
      'Mostra a data da última compra',
    ],
    tip: 'Registre o estoque da loja para quantidades mais certeiras.',
  },
  {
    id: 'ruptura',
    title: 'Risco de Ruptura',
    text: 'O que pode faltar na prateleira antes da próxima visita.',
    icon: IconPackageOff,
    tone: 'danger',
    details: [
      'Estoque baixo para o consumo da loja',
      'Cobertura abaixo de 30% do ideal',
      'Marcado em vermelho',
      'Prioridade máxima',
    ],
    tip: 'Comece sempre por aqui.',
  },
  {
    id: 'mix_ideal',
    title: 'Mix Ideal',
    text: 'O que um cliente deste tipo deveria ter.',
    icon: IconTargetArrow,
    tone: 'success',
    details: [
      'Recomendado para o tipo de cliente',
      'Compara com clientes parecidos',
      'Preenche o que falta no sortimento',
      'Respeita o mix definido pela empresa',
    ],
    tip: 'Bom assunto para apresentar um produto novo.',
  },
  {
    id: 'nbo',
    title: 'Oportunidades (NBO)',
    text: 'As próximas melhores ofertas para este pedido.',
    icon: IconBulb,
    tone: 'warning',
    details: [
      'Produtos que costumam ser comprados juntos',
      'Versões maiores ou superiores',
      'Encontradas nos pedidos de todos os clientes',
      'Mantidas em Administração, em afinidade de produtos',
    ],
    tip: 'Ofereça depois de fechar o que é recorrente.',
  },
  {
    id: 'estoque_pdv',
    title: 'Registro de Estoque PDV',
    text: 'Conte o que há na prateleira e as próximas sugestões melhoram.',
    icon: IconClipboardCheck,
    tone: 'purple',
    details: [
      'Toque na prancheta da linha do pedido',
      'Informe quantas unidades há na loja',
      'Funciona também sem conexão',
      'A última contagem aparece na linha',
    ],
    tip: 'Conte primeiro os produtos que mais giram.',
  },
  {
    id: 'acoes',
    title: 'Ações Rápidas',
    text: 'Do jeito que for mais rápido para você.',
    icon: IconClick,
    tone: 'success',
    details: [
      'Adicione uma sugestão de cada vez',
      'Marque várias e adicione juntas',
      'Use "Aplicar tudo" para levar todas',
      'Altere a quantidade antes de adicionar',
    ],
    tip: 'Toque na quantidade para digitar o número.',
  },
  {
    id: 'fim',
    title: 'Pronto para começar!',
    text: 'O botão "Pedido Inteligente" fica na aba Itens do pedido.',
    icon: IconFlag,
    tone: 'accent',
    details: [
      'Escolha o cliente e a tabela de preços',
      'Abra o Pedido Inteligente',
      'Os ajustes ficam em Administração, em pedido inteligente',
      'Lá também se acompanha o uso das sugestões',
    ],
    tip: 'Para rever este tour, toque no botão "?".',
  },
];

/**
 * There are two ways out: onOpenChange(false) for a plain close, and onComplete when the tour was
 * finished or skipped.
 */
type Props = { open: boolean; onOpenChange: (open: boolean) => void; onComplete: () => void };

/** Explains the smart order the first time it is opened. */
export function SmartOrderTourDialog({ open, onOpenChange, onComplete }: Props) {
  // Does not call onOpenChange, so onComplete must also close the dialog, as markCompleted in
  // useSmartOrderTour does by setting showTour to false.
  const finish = () => {
    // Must be exactly the text 'true', because useSmartOrderTour compares with that. Any other
    // value would read as not completed at the next start.
    kvSet(TOUR_KEY, 'true');
    onComplete();
  };
  // Clicks outside are ignored, so a stray tap does not end the tour. The dialog's own close
  // button is off because Tour draws one that calls finish and thereby records the completion.
  return (
    <PlainDialog
      opened={open}
      onClose={() => onOpenChange(false)}
      closeOnClickOutside={false}
      withCloseButton={false}
      size="sm"
    >
      <Tour onFinish={finish} />
    </PlainDialog>
  );
}

/**
 * Never sets the position back by itself, so starting again at the first step depends on being
 * mounted anew.
 */
function Tour({ onFinish }: { onFinish: () => void }) {
  // Counts from 0 and stays within the list: "Anterior" exists only above 0, and on the last step
  // the main button finishes instead of moving on.
  const [at, setAt] = useState(0);
  // The assertion relies on that range. The icon is renamed to Icon because JSX treats a lowercase
  // tag as an HTML element.
  const { id, title, text, icon: Icon, tone, details, tip } = STEPS[at]!;
  // With eight steps the last one is at 7, where the counter shows 8 de 8 and the bar (7 + 1) / 8
  // * 100 = 100. The first step starts the bar at 12.5.
  const isLast = at === STEPS.length - 1;
  return (
    <>
      <div className={styles.head}>
        <span className={styles.badge}>Tour Guiado</span>
        <span>
          {at + 1} de {STEPS.length}
        </span>
        <CloseButton aria-label="Fechar tour" onClick={onFinish} />
      </div>
      <Progress value={((at + 1) / STEPS.length) * 100} size="sm" aria-label="Andamento do tour" />
      <div key={id} className={`${styles.step} ${toneClass(tone)}`}>
        <span className={styles.icon}>
          <Icon size={30} aria-hidden />
        </span>
        <Modal.Title>{title}</Modal.Title>
        <p>{text}</p>
        <ul>
          {details.map((detail) => (
            <li key={detail}>
              <IconCheck size={16} aria-hidden />
              {detail}
            </li>
          ))}
        </ul>
        <p className={styles.tip}>
          <b>Dica:</b> {tip}
        </p>
      </div>
      <div className={styles.deeds}>
        {at > 0 && (
          <Button variant="default" onClick={() => setAt(at - 1)}>
            Anterior
          </Button>
        )}
        <Button variant="subtle" onClick={onFinish}>
          Pular tour
        </Button>
        <Button data-autofocus onClick={() => (isLast ? onFinish() : setAt(at + 1))}>
          {isLast ? 'Começar a usar' : 'Próximo'}
        </Button>
      </div>
    </>
  );
}
