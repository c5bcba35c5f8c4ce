/*
 * Lists the best sellers in order, each with the rounded index, a bar in the colour of its tone
 * and the three scores behind it. The ranking is taken as it arrives: mixIndicators has already
 * sorted it and cut it to ten, so the first five are simply kept and the position in the array
 * becomes the place.
 */
import { Progress, Text } from '@mantine/core';
import { IconMedal, IconTrophy } from '@tabler/icons-react';
import { formatNumber } from '@/shared/numbers';
import { type MixIndicators, toneOfShare } from '../rules/indicators';
import styles from './analysis.module.css';

/**
 * Keyed by what toneOfShare answers: an index of 85 or more is green, from 70 up to 85 yellow,
 * anything less red.
 */
const COLORS = { success: 'green', warning: 'yellow', danger: 'red' } as const;
const MOST_SHOWN = 5;

/** Who sells best: mix, ticket and margin in one figure. */
export function RankingIqv({ ranking }: Pick<MixIndicators, 'ranking'>) {
  if (ranking.length === 0) return <Text c="dimmed">Sem dados de vendedores</Text>;
  return (
    <ol className={styles.ranking}>
      {ranking.slice(0, MOST_SHOWN).map((seller, place) => (
        <li key={seller.vendedorId}>
          <Place place={place} />
          <div>
            <div className={styles.ends}>
              <strong>{seller.vendedorNome}</strong>
              <strong data-figures>{formatNumber(seller.iqvTotal, 0)}</strong>
            </div>
            <Progress
              value={Math.max(0, seller.iqvTotal)}
              color={COLORS[toneOfShare(seller.iqvTotal, 85, 70)]}
              aria-label={`IQV de ${seller.vendedorNome}`}
            />
            <span className={styles.quiet} data-figures>
              <span>Mix: {formatNumber(seller.scoreMix, 0)}</span>
              <span>Ticket: {formatNumber(seller.scoreTicket, 0)}</span>
              <span>Margem: {formatNumber(seller.scoreMargem, 0)}</span>
            </span>
          </div>
        </li>
      ))}
    </ol>
  );
}

/**
 * Places count from 0: the trophy goes to 0, a medal to 1 and 2, and place 3 is written as the
 * number 4.
 */
function Place({ place }: { place: number }) {
  if (place > 2) return <span className={styles.place}>{place + 1}</span>;
  const Icon = place === 0 ? IconTrophy : IconMedal;
  return <Icon size={24} className={styles.place} data-place={place} aria-label={`${place + 1}º lugar`} />;
}
