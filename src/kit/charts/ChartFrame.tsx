/*
 * Gives charts with axes a common frame and delays their drawing until the rest of the page is
 * there. The frame checks for data, then lays out legend, drawing and table. Legend and drawing
 * are hidden from screen readers, which get the table instead, with a dash for a missing value and
 * each series' own format before the chart's. The drawing's script is loaded on demand, with a
 * skeleton of the same height in its place.
 */
import { Skeleton, VisuallyHidden } from '@mantine/core';
import { IconChartBar } from '@tabler/icons-react';
import { type ReactNode, Suspense, use, useDeferredValue } from 'react';
import { MessageCard } from '../lists/MessageCard';
import { colorOf, type GridChartProps } from './chartParts';
import styles from './charts.module.css';
import { loadDrawing } from './loadDrawing';

/** With the script that draws. */
export type Draw = (drawing: typeof import('./drawing')) => ReactNode;

/** The figures of a page are there before its drawings, which take long; their place is kept. */
export function DrawnLast({ height, round, children }: { height: number; round?: boolean; children: Draw }) {
  // False on the first render and true in a deferred one right after, so the page is painted with
  // the skeleton before the drawing is begun.
  const isTurn = useDeferredValue(true, false);
  const place = <Skeleton height={height} circle={round} />;
  return isTurn ? (
    <Suspense fallback={place}>
      <Drawing draw={children} />
    </Suspense>
  ) : (
    place
  );
}

/**
 * `use` suspends up to the boundary above until the script is loaded. It needs the same promise on
 * each render, or it would suspend anew.
 */
const Drawing = ({ draw }: { draw: Draw }) => draw(use(loadDrawing()));

/** What every chart with axes shares: its legend, the same figures as a table, and the words in place of no data. */
export function ChartFrame<Row extends object>({
  chart: { label, rows, category, series, format = String, height = 260, empty },
  children,
}: {
  chart: GridChartProps<Row>;
  children: Draw;
}) {
  // Zero counts as no data: rows of 0 and 0 give the empty card, 0 and 5 give the chart. No rows
  // at all end here too.
  if (!rows.some((row) => series.some(({ key }) => row[key]))) return <EmptyChart text={empty} />;
  return (
    <figure className={styles.chart} aria-label={label}>
      {series.length > 1 && (
        <ul className={styles.legend} aria-hidden>
          {series.map((one) => (
            <li key={one.key}>
              <i style={{ background: colorOf(one.tone) }} />
              {one.label}
            </li>
          ))}
        </ul>
      )}
      <div aria-hidden style={{ height }}>
        <DrawnLast height={height}>{children}</DrawnLast>
      </div>
      <VisuallyHidden>
        <table>
          <caption>{label}</caption>
          <thead>
            <tr>
              <td />
              {series.map((one) => (
                <th key={one.key} scope="col">
                  {one.label}
                </th>
              ))}
            </tr>
          </thead>
          <tbody>
            {rows.map((row, place) => (
              <tr key={place}>
                <th scope="row">{String(row[category])}</th>
                {series.map(({ key, format: write = format }) => (
                  <td key={key}>{row[key] == null ? '–' : write(Number(row[key]))}</td>
                ))}
              </tr>
            ))}
          </tbody>
        </table>
      </VisuallyHidden>
    </figure>
  );
}

export const EmptyChart = ({
  text = 'Os valores aparecem aqui assim que houver movimento.',
}: {
  text?: ReactNode;
}) => <MessageCard icon={IconChartBar} tone="neutral" title="Nada a mostrar no período" text={text} />;
