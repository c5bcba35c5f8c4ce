import type { ReactNode } from 'react';
import styles from './FactList.module.css';

type Props = {
  /** What is missing (`null`, `undefined`, `false`, an empty text) is left out with its name. */
  facts: readonly (readonly [name: string, value: ReactNode])[];
};

const isMissing = (value: ReactNode) =>
  value === null || value === undefined || value === false || value === '';

/** Names at the left, values at the right: the head of a record. */
export const FactList = ({ facts }: Props) => (
  <dl className={styles.facts}>
    {facts.map(
      ([name, value]) =>
        !isMissing(value) && (
          <div key={name}>
            <dt>{name}</dt>
            <dd>{value}</dd>
          </div>
        ),
    )}
  </dl>
);
