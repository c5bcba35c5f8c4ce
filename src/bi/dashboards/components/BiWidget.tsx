/*
 * Runs a widget's SQL and draws the reply as a single figure, a table or a chart. An effect fills
 * the parameters into the query and executes it, at first, when its inputs change, on request and
 * on a timer. Each outcome, failures included, passes through `run`, and `body` picks what to draw
 * from the resulting state. The figure is worked out by `Kpi` from the first row alone.
 */
import { Button, Loader, Text } from '@mantine/core';
import {
  IconMinus,
  IconPencil,
  IconRefresh,
  IconTrash,
  IconTrendingDown,
  IconTrendingUp,
} from '@tabler/icons-react';
import { useEffect, useState } from 'react';
import { RowMenu } from '@/kit/lists/RowMenu';
import { errorMessageOf } from '@/shared/errors';
import { formatPercentPoint } from '@/shared/numbers';
import { useBiQuery } from '@/sql/data/useBiQuery';
import { useLatestReply } from '@/sql/data/useLatestReply';
import { columnsOf, type SqlRow } from '@/sql/rules/biReply';
import { figureText, numberIn } from '../rules/cells';
import { type BiParameterValues, substituteBiParameters } from '../rules/parameters';
import type { BiWidgetRecord } from '../rules/records';
import { BiChart } from './BiChart';
import styles from './BiWidget.module.css';
import { BiWidgetTable } from './BiWidgetTable';
import { kpiIconOptions } from './kpiIconOptions';

/**
 * Taken off the card's height to get the chart's: a card of 300 pixels leaves 228 for the drawing.
 */
const CHROME_PX = 72;

type Props = {
  widget: BiWidgetRecord;
  parameterValues: BiParameterValues;
  isEditing?: boolean;
  /** Of the card, in pixels. */
  height: number;
  onEdit: () => void;
  onDelete: () => void;
};

/** A card that runs its own query with the dashboard's values, and draws what comes back. */
export function BiWidget({ widget, parameterValues, isEditing = false, height, onEdit, onDelete }: Props) {
  const { executeQuery } = useBiQuery();
  const { run, clear, ...latest } = useLatestReply();
  // A counter whose value means nothing; a new number makes the effect run again, which also
  // replaces the refresh timer.
  const [repeat, setRepeat] = useState(0);
  const { id, name, custom_sql, refresh_interval } = widget;

  // biome-ignore lint/correctness/useExhaustiveDependencies: `repeat` asks for another run of the same
  useEffect(() => {
    // Runs the query once. The effect compares `parameterValues` by identity, so the parent must
    // pass the same object while the values are unchanged, or each render would query again.
    function start() {
      // A missing query is reported as a failed reply, so it shows up in the same error box as a
      // failed run.
      if (!custom_sql) {
        void run(async () => ({ success: false, error: 'Nenhuma query configurada' }));
        return;
      }
      // Filled in along the way for the log: `sql` is still empty in the error entry if the
      // substitution itself threw.
      const told = { widgetId: id, widgetName: name, parameterValues, sql: '' };
      void run(async () => {
        try {
          const filled = substituteBiParameters(custom_sql, parameterValues);
          // A null from the substitution counts as a successful result without rows, so nothing is
          // sent and the card shows its empty text.
          if (filled === null) return { success: true, data: [] };
          told.sql = filled;
          console.debug('[BI] Executing widget SQL', told);
          // The `await` matters: without it a rejected query would slip past the `catch` below.
          return await executeQuery(filled);
        } catch (error) {
          console.error('[BI] Widget query failed', { ...told, error });
          return { success: false, error: errorMessageOf(error) };
        }
      });
    }
    start();
    // With no interval, zero or a negative one, the query runs once per change and no timer is
    // set.
    if (!refresh_interval || refresh_interval <= 0) return;
    // The interval is in seconds, so 30 becomes 30000 milliseconds.
    const timer = setInterval(start, refresh_interval * 1000);
    // Stops the old timer before the effect runs again and on unmount; otherwise timers would pile
    // up, each with outdated values.
    return () => clearInterval(timer);
  }, [custom_sql, parameterValues, refresh_interval, repeat]);

  return (
    <section className={styles.card} aria-label={widget.name}>
      <header className={styles.head}>
        <h3 title={widget.name}>{widget.name}</h3>
        {isEditing && (
          <RowMenu
            label={`Ações de ${widget.name}`}
            items={[
              { label: 'Editar', icon: IconPencil, onClick: onEdit },
              { label: 'Atualizar', icon: IconRefresh, onClick: () => setRepeat(repeat + 1) },
              { label: 'Remover', icon: IconTrash, danger: true, onClick: onDelete },
            ]}
          />
        )}
      </header>
      {/* biome-ignore lint/a11y/noNoninteractiveTabindex: a box that scrolls must be reachable by keyboard */}
      <div className={styles.body} tabIndex={0}>
        {body()}
      </div>
    </section>
  );

  // The order of the checks decides what is seen: a run in progress hides an earlier error or
  // result, and an error hides rows.
  function body() {
    if (latest.isRunning) return <Loader size="sm" aria-label="Carregando" className={styles.middle} />;
    if (latest.error)
      return (
        <div className={styles.middle} role="alert">
          <Text c="red" size="sm">
            {latest.error}
          </Text>
          <Button
            size="compact-sm"
            variant="default"
            leftSection={<IconRefresh size={16} aria-hidden />}
            onClick={() => setRepeat(repeat + 1)}
          >
            Tentar novamente
          </Button>
        </div>
      );
    const rows = latest.reply?.data ?? [];
    const [first] = rows;
    // Past this point there is at least one row, which the figure and the column fallbacks rely
    // on.
    if (!latest.reply || !first)
      return (
        <Text c="dimmed" size="sm" className={styles.middle}>
          Sem dados para exibir
        </Text>
      );
    const columns = columnsOf(latest.reply);
    const config = widget.chart_config ?? {};
    if (widget.type === 'kpi') return <Kpi row={first} config={config} />;
    if (widget.type === 'table')
      return (
        <BiWidgetTable rows={rows} columns={columns} settings={config.columns} isCut={latest.reply.is_cut} />
      );
    // The axes fall back with `||` because an unchosen axis may be stored as an empty string. With
    // columns `mes` and `total` and nothing chosen, `mes` gives the categories and `total` the
    // values; a lone column serves as both.
    return (
      <>
        <BiChart
          label={widget.name}
          kind={config.chartType ?? 'bar'}
          rows={rows}
          category={config.xAxis || columns[0]!}
          value={config.yAxis || columns[1] || columns[0]!}
          height={height - CHROME_PX}
        />
        {latest.reply.is_cut && <Text size="xs">Resultado cortado: há mais registros do que estes.</Text>}
      </>
    );
  }
}

const directions = {
  up: { icon: IconTrendingUp, color: 'var(--success)' },
  down: { icon: IconTrendingDown, color: 'var(--danger)' },
  neutral: { icon: IconMinus, color: 'var(--ink-quiet)' },
};

function Kpi({ row, config }: { row: SqlRow; config: NonNullable<BiWidgetRecord['chart_config']> }) {
  const { format = 'number', prefix = '', suffix = '', previousLabel } = config;
  const [first = 'value'] = Object.keys(row);
  // The configured column comes first, then one called `value`, then the first of the row. A null,
  // empty or absent cell becomes 0.
  const value = row[config.valueColumn || ('value' in row ? 'value' : first)] || 0;
  const previous = numberIn(config.previousColumn && row[config.previousColumn]);
  const Icon = kpiIconOptions.find(({ id }) => id === config.icon)?.icon;
  // The change in percent against the previous figure: 120 after 100 gives 20, and 80 after 100
  // gives -20. A missing or zero previous figure gives null, which avoids dividing by zero and
  // hides the comparison.
  const change = previous ? (((numberIn(value) ?? 0) - previous) / previous) * 100 : null;
  // Null and 0 both count as neutral, but a change of 0 is still drawn, since the display below
  // tests for null only.
  const direction = directions[!change ? 'neutral' : change > 0 ? 'up' : 'down'];
  return (
    <div className={styles.kpi}>
      {Icon && (
        <span className={styles.icon}>
          <Icon size={20} aria-hidden />
        </span>
      )}
      <strong>
        {prefix}
        {figureText(value, format) ?? String(value)}
        {suffix}
      </strong>
      {change !== null && (
        <span className={styles.change} style={{ color: direction.color }}>
          <direction.icon size={16} aria-hidden />
          {change > 0 && '+'}
          {formatPercentPoint(change)}
          {previousLabel && <Text span inherit fw={400} c="dimmed">{` vs ${previousLabel}`}</Text>}
        </span>
      )}
    </div>
  );
}
