import { ActionIcon } from '@mantine/core';
import {
  IconArrowRight,
  IconPlayerPauseFilled,
  IconPlayerPlayFilled,
  IconRotate,
  IconTrendingDown,
  IconTrendingUp,
  IconWallet,
} from '@tabler/icons-react';
import { useEffect, useState } from 'react';
import { toneClass } from '@/kit/marks/tones';
import { formatMoney } from '@/shared/money';
import styles from './FlexVisualTutorial.module.css';

type Step = {
  id: number;
  title: string;
  description: string;
  type: 'neutral' | 'credit' | 'margin' | 'debit';
  priceBase: number;
  priceApplied: number;
  balanceBefore: number;
  balanceAfter: number;
  highlight?: string;
};

/** Worked with a tolerance of 2%. */
export const flexTutorialSteps: readonly Step[] = [
  {
    id: 0,
    title: 'Saldo Inicial',
    description: 'O cliente começa sem saldo FLEX.',
    type: 'neutral',
    priceBase: 100,
    priceApplied: 100,
    balanceBefore: 0,
    balanceAfter: 0,
  },
  {
    id: 1,
    title: 'Venda com Ágio',
    description: 'O produto é vendido acima do preço base, e a diferença vira crédito.',
    type: 'credit',
    priceBase: 100,
    priceApplied: 115,
    balanceBefore: 0,
    balanceAfter: 15,
    highlight: '+R$ 15 de crédito',
  },
  {
    id: 2,
    title: 'Outra Venda com Ágio',
    description: 'Mais um produto acima do preço base: o crédito se acumula.',
    type: 'credit',
    priceBase: 80,
    priceApplied: 90,
    balanceBefore: 15,
    balanceAfter: 25,
    highlight: '+R$ 10 de crédito',
  },
  {
    id: 3,
    title: 'Margem de Tolerância',
    description: 'Um desconto de 2% está dentro da margem de 2% e não consome FLEX.',
    type: 'margin',
    priceBase: 100,
    priceApplied: 98,
    balanceBefore: 25,
    balanceAfter: 25,
    highlight: 'Dentro da margem!',
  },
  {
    id: 4,
    title: 'Venda com Desconto',
    description: 'Abaixo do limite de R$ 98, a diferença sai do saldo.',
    type: 'debit',
    priceBase: 100,
    priceApplied: 90,
    balanceBefore: 25,
    balanceAfter: 17,
    highlight: '-R$ 8 do saldo',
  },
];

const STEP_MS = 2_500;
const CHANGE_MS = 300;
const JUMP_MS = 200;
const LAST = flexTutorialSteps.length - 1;

const TONES = { neutral: 'neutral', credit: 'success', margin: 'warning', debit: 'danger' } as const;

/** `next` is what follows once the old content has faded. */
type State = {
  step: number;
  isPlaying: boolean;
  isVisible: boolean;
  next?: { step: number; isPlaying: boolean; isVisible: boolean; after: number };
};

export function FlexVisualTutorial() {
  const [state, setState] = useState<State>({ step: 0, isPlaying: false, isVisible: false });
  const { step, isPlaying, isVisible, next } = state;

  useEffect(() => {
    if (next) {
      const timer = setTimeout(() => setState(next), next.after);
      return () => clearTimeout(timer);
    }
    if (!isPlaying) return;
    const timer = setTimeout(
      () =>
        setState(
          step === LAST
            ? { step, isPlaying: false, isVisible: true }
            : fadeTo(step, { step: step + 1, isPlaying: true, isVisible: true, after: CHANGE_MS }),
        ),
      STEP_MS,
    );
    return () => clearTimeout(timer);
  }, [step, isPlaying, next]);

  const play = () =>
    setState(
      step === LAST
        ? fadeTo(0, { step: 0, isPlaying: true, isVisible: true, after: CHANGE_MS })
        : { step, isPlaying: true, isVisible: true },
    );
  const isOn = isPlaying || !!next?.isPlaying;
  return (
    <div className={styles.tutorial}>
      <div className={styles.head}>
        <strong>Tutorial Visual</strong>
        <ActionIcon
          aria-label={isOn ? 'Pausar tutorial' : 'Iniciar tutorial'}
          onClick={isOn ? () => setState({ step, isPlaying: false, isVisible: true }) : play}
        >
          {isOn ? <IconPlayerPauseFilled size={18} /> : <IconPlayerPlayFilled size={18} />}
        </ActionIcon>
        <ActionIcon
          aria-label="Reiniciar tutorial"
          onClick={() =>
            setState(fadeTo(step, { step: 0, isPlaying: false, isVisible: false, after: JUMP_MS }))
          }
        >
          <IconRotate size={18} />
        </ActionIcon>
      </div>
      <div className={styles.dots}>
        {flexTutorialSteps.map(({ id, title }) => (
          <button
            key={id}
            type="button"
            aria-label={`Passo ${id + 1}: ${title}`}
            aria-current={id === step ? 'step' : undefined}
            data-past={id < step || undefined}
            onClick={() =>
              setState(fadeTo(step, { step: id, isPlaying: false, isVisible: true, after: JUMP_MS }))
            }
          />
        ))}
      </div>
      <div className={styles.stage} aria-live="polite">
        {/* Before the first start there is nothing to see, and nothing to read out either. */}
        <StepView step={flexTutorialSteps[step]!} isVisible={isVisible} />
      </div>
      <p className={styles.hint}>Clique em ▶️ para iniciar ou nos pontos para navegar</p>
    </div>
  );
}

const fadeTo = (step: number, next: NonNullable<State['next']>): State => ({
  step,
  isPlaying: false,
  isVisible: false,
  next,
});

const StepView = ({ step, isVisible }: { step: Step; isVisible: boolean }) => (
  <div
    className={`${styles.step} ${toneClass(TONES[step.type])}`}
    data-visible={isVisible || undefined}
    aria-hidden={!isVisible}
  >
    <strong>{step.title}</strong>
    <p>{step.description}</p>
    <div className={styles.boxes}>
      <Box name="Preço Base" value={step.priceBase} />
      <IconArrowRight size={14} aria-hidden />
      <Box name="Preço Aplicado" value={step.priceApplied} isTinted={step.type !== 'neutral'} />
      <IconArrowRight size={14} aria-hidden />
      <Box name="Saldo FLEX" value={step.balanceAfter} hasWallet />
    </div>
    {step.highlight && (
      <span className={styles.highlight}>
        {step.type === 'credit' && <IconTrendingUp size={16} aria-hidden />}
        {step.type === 'debit' && <IconTrendingDown size={16} aria-hidden />}
        {step.type === 'margin' && '✓ '}
        {step.highlight}
      </span>
    )}
  </div>
);

const Box = ({
  name,
  value,
  isTinted,
  hasWallet,
}: {
  name: string;
  value: number;
  isTinted?: boolean;
  hasWallet?: boolean;
}) => (
  <span className={styles.box} data-tinted={isTinted || undefined}>
    <small>
      {hasWallet && <IconWallet size={14} aria-hidden />} {name}
    </small>
    <strong>{formatMoney(value)}</strong>
  </span>
);
