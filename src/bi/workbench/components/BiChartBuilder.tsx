/*
 * Lets a user run a query and see its result as a chart straight away. The editor and the button
 * share load, which runs the SQL through useTestRun and picks the first two columns as axes. The
 * rows and the column choices are derived from the latest reply, while the kind of chart and the
 * axes are state of their own, so changing them redraws the chart without running the query again.
 */
import { Button, Stack, Text } from '@mantine/core';
import { useState } from 'react';
import { BiChart } from '@/bi/dashboards/components/BiChart';
import { ChartKinds } from '@/bi/dashboards/components/WidgetSettings';
import { useTestRun } from '@/bi/dashboards/data/useTestRun';
import { PageFrame } from '@/kit/page/PageFrame';
import { SelectField } from '@/kit/pickers/SelectField';
import { SqlEditor } from '@/sql/components/SqlEditor';
import { columnsOf } from '@/sql/rules/biReply';
import styles from './BiChartBuilder.module.css';

/** Draws one query at once; nothing of it is kept. */
export function BiChartBuilder() {
  const [sql, setSql] = useState('SELECT status, COUNT(*) as total FROM pedidos GROUP BY status');
  const [kind, setKind] = useState('bar');
  // Both axes are null until a result names two columns, and the chart waits for both.
  const [axes, setAxes] = useState<{ x: string | null; y: string | null }>({ x: null, y: null });
  const run = useTestRun();
  // Without a reply there are no rows, and the hint stands in place of the chart.
  const rows = run.reply?.data ?? [];
  const options = run.columns.map((value) => ({ value, label: value }));

  async function load() {
    // test reports a blank or failing query itself and answers null, so no message is needed here.
    const reply = await run.test(sql, { missing: 'Digite uma query', found: 'registros carregados' });
    const [x, y] = reply ? columnsOf(reply) : [];
    // The first column becomes the category and the second the value: the starting query gives
    // status and total, labelled "total por status". With fewer than two named columns the axes
    // stay as they were.
    if (x && y) setAxes({ x, y });
  }

  // The axis fields appear only once there are columns to offer. Each one updates from the state
  // before it, so setting one axis keeps the other.
  return (
    <PageFrame title="Construtor de Gráficos">
      <Stack>
        <SqlEditor
          label="Query SQL"
          minHeight={80}
          placeholder="SELECT categoria, SUM(valor) as total FROM pedidos GROUP BY categoria"
          value={sql}
          onChange={setSql}
          onRun={load}
        />
        <div className={styles.choices}>
          <Button loading={run.isRunning} onClick={load}>
            Carregar Dados
          </Button>
          <ChartKinds value={kind} onChange={setKind} />
          {options.length > 0 && (
            <>
              <SelectField
                label="Eixo X"
                placeholder="Selecione"
                options={options}
                value={axes.x}
                onChange={(x) => setAxes((before) => ({ ...before, x }))}
              />
              <SelectField
                label="Eixo Y"
                placeholder="Selecione"
                options={options}
                value={axes.y}
                onChange={(y) => setAxes((before) => ({ ...before, y }))}
              />
            </>
          )}
        </div>
        <div className={styles.chart}>
          {rows.length > 0 && axes.x && axes.y ? (
            <BiChart
              label={`${axes.y} por ${axes.x}`}
              kind={kind}
              rows={rows}
              category={axes.x}
              value={axes.y}
            />
          ) : (
            <Text c="dimmed" m="auto">
              Execute uma query e configure os eixos
            </Text>
          )}
        </div>
      </Stack>
    </PageFrame>
  );
}
