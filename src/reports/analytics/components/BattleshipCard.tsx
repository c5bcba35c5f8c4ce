import { IconChevronRight } from '@tabler/icons-react';
import { useState } from 'react';
import { QueryState } from '@/kit/lists/QueryState';
import parts from '@/kit/look/parts.module.css';
import { toneClass } from '@/kit/marks/tones';
import { SelectField } from '@/kit/pickers/SelectField';
import { shareOf } from '@/shared/numbers';
import type { SellerFilter } from '../data/salesReport';
import { useBattleship } from '../data/snapshots';
import {
  type BattleshipPeriod,
  battleshipPeriodOptions,
  type Granularity,
  type PositivacaoStatus,
  positivacaoStatusBands,
  type StatusCounts,
  USUAL_PERIOD,
  usualGranularity,
} from '../rules/battleship';
import { BattleshipBoard } from './BattleshipBoard';
import styles from './reports.module.css';

const GRANULARITIES = [
  { value: 'semana', label: 'Semanal' },
  { value: 'mes', label: 'Mensal' },
];

/** How regularly each customer buys: a board of customers against weeks or months. */
export function BattleshipCard({ vendedorId }: { vendedorId: SellerFilter }) {
  const [period, setPeriod] = useState<BattleshipPeriod>(USUAL_PERIOD);
  const [granularity, setGranularity] = useState<Granularity>('semana');
  const [status, setStatus] = useState<PositivacaoStatus | null>(null);
  const { counts, board } = useBattleship(vendedorId, period, granularity, status !== null);

  function choosePeriod(next: BattleshipPeriod) {
    setPeriod(next);
    setGranularity(usualGranularity(next));
    setStatus(null);
  }

  return (
    <>
      <p className={parts.quiet}>
        Visualize a frequência de compras dos clientes ao longo do tempo. Clique em um status para ver os
        clientes e sua matriz de positivação.
      </p>
      <div className={styles.filters}>
        <SelectField
          label="Período da positivação"
          options={battleshipPeriodOptions}
          value={period}
          onChange={(value) => value && choosePeriod(value as BattleshipPeriod)}
        />
        <SelectField
          label="Granularidade"
          options={GRANULARITIES}
          value={granularity}
          onChange={(value) => {
            if (value) setGranularity(value as Granularity);
            setStatus(null);
          }}
        />
      </div>
      <QueryState query={counts}>
        {(found) => <StatusTiles counts={found ?? {}} selected={status} onSelect={setStatus} />}
      </QueryState>
      {status && (
        <QueryState query={board}>
          {(found) =>
            found && (
              <BattleshipBoard key={status} board={found} status={status} onBack={() => setStatus(null)} />
            )
          }
        </QueryState>
      )}
    </>
  );
}

type TilesProps = {
  counts: StatusCounts;
  selected: PositivacaoStatus | null;
  onSelect: (status: PositivacaoStatus | null) => void;
};

function StatusTiles({ counts, selected, onSelect }: TilesProps) {
  const total = Object.values(counts).reduce((sum, count) => sum + count, 0);
  return (
    <div className={styles.tiles}>
      {positivacaoStatusBands.map(({ id, label, description, tone }) => {
        const count = counts[id] ?? 0;
        const isSelected = id === selected;
        return (
          <button
            key={id}
            type="button"
            className={`${styles.tile} ${toneClass(tone)}`}
            aria-pressed={isSelected}
            disabled={count === 0}
            onClick={() => onSelect(isSelected ? null : id)}
          >
            <b className={parts.line} data-spread>
              {label}
              {count > 0 && (
                <IconChevronRight
                  size={16}
                  aria-hidden
                  style={{ rotate: isSelected ? '90deg' : undefined }}
                />
              )}
            </b>
            <strong>{count}</strong>
            <small>{Math.round(shareOf(count, total))}% dos clientes</small>
            <small>{description}</small>
          </button>
        );
      })}
    </div>
  );
}
