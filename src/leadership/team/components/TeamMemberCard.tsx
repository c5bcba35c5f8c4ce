/*
 * Draws one member of the team as a single link, with name, code and state above and four figures
 * of the month below. The person and the figures arrive separately, so the card can be shown and
 * followed before the figures are there. The share of the goal gets its own colour and arrow.
 */
import { IconTrendingDown, IconTrendingUp } from '@tabler/icons-react';
import type { ReactNode } from 'react';
import { Link } from 'react-router';
import { FigureRow } from '@/kit/marks/FigureRow';
import { StatusPill } from '@/kit/marks/StatusPill';
import { toneClass } from '@/kit/marks/tones';
import { formatCompactMoney } from '@/shared/money';
import { formatPercent } from '@/shared/numbers';
import type { TeamPerson } from '../../frame/rules/team';
import { goalTone, type VendedorPerformance } from '../rules/performance';
import styles from './team.module.css';

/**
 * Without performance the card shows waiting in its place, and if that is missing too, only the
 * person remains.
 */
type Props = { vendedor: TeamPerson; performance?: VendedorPerformance; waiting?: ReactNode };

/** One salesperson with the figures of the month; all of it leads to the details. */
export const TeamMemberCard = ({ vendedor, performance, waiting }: Props) => (
  <Link to={`/lideranca/vendedor/${vendedor.id}`} className={styles.member}>
    <span className={styles.person}>
      <span>
        <strong>{vendedor.nome}</strong>
        <small>{vendedor.codigo}</small>
      </span>
      <StatusPill
        size="sm"
        tone={vendedor.ativo ? 'success' : 'neutral'}
        label={vendedor.ativo ? 'Ativo' : 'Inativo'}
      />
    </span>
    {performance ? (
      <span className={styles.figures}>
        <FigureRow
          plain
          figures={[
            { key: 'vendas', title: 'Vendas', value: formatCompactMoney(performance.totalVendas) },
            { key: 'meta', title: 'Meta', value: <GoalShare percent={performance.metaAtingida} /> },
            { key: 'conversao', title: 'Conv.', value: formatPercent(performance.taxaConversao, 0) },
            { key: 'positivacao', title: 'Posit.', value: formatPercent(performance.positivacao, 0) },
          ]}
        />
      </span>
    ) : (
      waiting
    )}
  </Link>
);

/**
 * Colour and arrow follow from the same tone, so they cannot contradict each other. The arrow
 * points down for danger alone and up for every other tone; it tells how the goal stands, not a
 * change against an earlier month.
 */
function GoalShare({ percent }: { percent: number }) {
  const tone = goalTone(percent);
  const Icon = tone === 'danger' ? IconTrendingDown : IconTrendingUp;
  return (
    <span className={`${styles.goal} ${toneClass(tone)}`}>
      {formatPercent(percent, 0)}
      <Icon size={15} aria-hidden />
    </span>
  );
}
