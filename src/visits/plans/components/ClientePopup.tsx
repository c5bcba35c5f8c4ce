/*
 * Shows one customer of the plan with a button for each weekday. Taps are collected here as days
 * to be turned and reported to the parent through `onPending`, while `dias`, the plan itself, is
 * left alone. The parent thus decides when the plan changes.
 */
import { useState } from 'react';
import { customerNameOf } from '@/customers/rules/customerNameOf';
import { joinFilled } from '@/shared/text';
import { toggled } from '@/shared/toggled';
import { type DiaRoteiro, diasRoteiro } from '@/visits/rules/schedule';
import type { ClienteRoteiro } from '../rules/plan';
import { dayColors, frequencyText } from '../rules/planMap';
import styles from './plans.module.css';

type Props = {
  cliente: ClienteRoteiro;
  dias: readonly DiaRoteiro[];
  /** The days whose state is to be turned. */
  onPending: (days: readonly DiaRoteiro[]) => void;
};

export function ClientePopup({ cliente, dias, onPending }: Props) {
  // Holds the days to turn, not the days that result. It starts empty with each mount.
  const [pending, setPending] = useState<readonly DiaRoteiro[]>([]);
  const address = joinFilled([cliente.endereco, cliente.numero, cliente.bairro], ', ');
  // Filtering the full list of days gives them in the order of that list, whatever order `dias`
  // has.
  const short = diasRoteiro.filter(({ value }) => dias.includes(value)).map((day) => day.short);
  return (
    <div className={styles.popup}>
      <strong>{customerNameOf(cliente)}</strong>
      <span>{joinFilled([cliente.cidade, frequencyText(cliente)], ' · ')}</span>
      {address && <span>{address}</span>}
      {short.length > 0 && <span>Dias: {short.join(', ')}</span>}
      <div className={styles.popupDays}>
        {diasRoteiro.map(({ value, label, short: text }) => {
          // A day is on when exactly one of the two lists has it: planned and untouched is on,
          // planned and pending is off, unplanned and pending is on.
          const isOn = dias.includes(value) !== pending.includes(value);
          return (
            <button
              key={value}
              type="button"
              aria-label={label}
              aria-pressed={isOn}
              className={styles.dayButton}
              style={isOn ? { background: dayColors[value] } : undefined}
              onClick={() => {
                // The parent gets the whole new list with each tap, so it replaces what it held
                // and does not add to it.
                const next = toggled(pending, value);
                setPending(next);
                onPending(next);
              }}
            >
              {text}
            </button>
          );
        })}
      </div>
    </div>
  );
}
