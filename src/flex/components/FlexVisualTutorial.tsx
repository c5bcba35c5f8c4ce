/*
 * Plays a worked example of a FLEX balance, from nothing through two credits and a tolerated
 * discount to a debit. FlexVisualTutorial turns the fixed steps into what StepPlayer shows: Sale
 * draws the prices and the balance, Effect the highlighted line, and TONES gives both the same
 * tone. Nothing is calculated here, so prices, balances and the sums written into the texts must
 * be kept in agreement by hand.
 */
import { IconArrowRight, IconTrendingDown, IconTrendingUp, IconWallet } from '@tabler/icons-react';
import { StepPlayer } from '@/kit/marks/StepPlayer';
import { toneClass } from '@/kit/marks/tones';
import { formatMoney } from '@/shared/money';
import styles from './FlexVisualTutorial.module.css';

type Step = {
  id: number;
  title: string;
  description: string;
  type: 'neutral' | 'credit' | 'margin' | 'debit';
  /**
   * Differences are measured from here: 115 over a base of 100 adds 15. Below the base the
   * tolerance counts first: 2% of 100 puts the limit at 98, so a price of 90 takes 98 - 90 = 8.
   */
  priceBase: number;
  priceApplied: number;
  /**
   * Must equal the balanceAfter of the step before, as the steps are one running account: 0, 15,
   * 25, 25, 17.
   */
  balanceBefore: number;
  balanceAfter: number;
  /**
   * Without it StepPlayer gets no highlight for the step, as at the start, where nothing has been
   * sold.
   */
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

/**
 * The literal names survive through "as const", and a new step type without a tone here fails to
 * compile where it is looked up.
 */
const TONES = { neutral: 'neutral', credit: 'success', margin: 'warning', debit: 'danger' } as const;

const HINT = 'Clique em ▶️ para iniciar ou nos pontos para navegar';

/**
 * Sale and Effect are constants defined further down. That works because they are first read on
 * rendering, when the module has run to its end.
 */
export const FlexVisualTutorial = () => (
  <StepPlayer
    steps={flexTutorialSteps.map((step) => ({
      title: step.title,
      description: step.description,
      visual: <Sale {...step} />,
      highlight: step.highlight ? { text: <Effect {...step} />, tone: TONES[step.type] } : undefined,
    }))}
    stepMs={STEP_MS}
    startsEmpty
    hint={() => HINT}
  />
);

const Sale = ({ type, priceBase, priceApplied, balanceAfter }: Step) => (
  <div className={`${styles.boxes} ${toneClass(TONES[type])}`}>
    <Box name="Preço Base" value={priceBase} />
    <IconArrowRight size={14} aria-hidden />
    <Box name="Preço Aplicado" value={priceApplied} isTinted={type !== 'neutral'} />
    <IconArrowRight size={14} aria-hidden />
    <Box name="Saldo FLEX" value={balanceAfter} hasWallet />
  </div>
);

const Effect = ({ type, highlight }: Step) => (
  <>
    {type === 'credit' && <IconTrendingUp size={16} aria-hidden />}
    {type === 'debit' && <IconTrendingDown size={16} aria-hidden />}
    {type === 'margin' && '✓ '}
    {highlight}
  </>
);

const Box = ({
  name,
  value,
  isTinted,
  hasWallet,
}: {
  name: string;
  value: number;
  /**
   * False is turned into undefined before it reaches data-tinted, as React would otherwise write
   * the attribute out with the value "false".
   */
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
