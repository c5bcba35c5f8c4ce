/*
 * Edits one widget in a dialog: its name, kind, SQL, settings and place on the grid. Opening a
 * widget that has SQL runs its query through look, because the settings fields appear only once
 * columns are known; the test button runs the query on request. The ref tried remembers which text
 * was last run, so that submit can use the reply at hand or look again after an edit. Submit then
 * brings settings and position into shape and passes them to onSave.
 */
import { Button, Group, NumberInput, Stack, Text, TextInput } from '@mantine/core';
import { useEffect, useRef, useState } from 'react';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { useOnOpen } from '@/kit/dialogs/useOnOpen';
import { notice } from '@/shared/notices';
import { SqlEditor } from '@/sql/components/SqlEditor';
import { columnsOf } from '@/sql/rules/biReply';
import { useTestRun } from '../data/useTestRun';
import {
  type BiChartConfig,
  type BiWidgetPosition,
  type BiWidgetRecord,
  biWidgetKinds,
} from '../rules/records';
import styles from './dialogs.module.css';
import { ChartKinds, configFor, KindButtons, WidgetSettings, withoutLost } from './WidgetSettings';

/**
 * Unlike the record, the changes have no null chart_config: the form puts {} in its place.
 */
export type WidgetChanges = Pick<BiWidgetRecord, 'name' | 'type' | 'custom_sql' | 'position'> & {
  chart_config: BiChartConfig;
};

type Props = {
  /**
   * Doubles as the open state: the dialog is open exactly while there is a widget.
   */
  widget: BiWidgetRecord | null;
  onClose: () => void;
  onSave: (id: string, changes: WidgetChanges) => Promise<unknown>;
};

/**
 * With 12 columns counted from 0, x ends at 11 and w at 12. Rows have no max, so y and h are open
 * upwards. min is also what a cleared input falls back to.
 */
const places: { side: keyof BiWidgetPosition; label: string; min: number; max?: number }[] = [
  { side: 'x', label: 'Coluna (X)', min: 0, max: 11 },
  { side: 'y', label: 'Linha (Y)', min: 0 },
  { side: 'w', label: 'Largura (W)', min: 2, max: 12 },
  { side: 'h', label: 'Altura (H)', min: 2 },
];

const settingsTitles: Record<string, string> = {
  kpi: 'Configuração do KPI',
  chart: 'Configuração do Gráfico',
  table: 'Configuração da Tabela',
};

/**
 * Gives the inputs values to show before the first widget is opened, while widget is still null.
 */
const blank: WidgetChanges = {
  name: '',
  type: 'kpi',
  custom_sql: '',
  chart_config: {},
  position: { x: 0, y: 0, w: 6, h: 4 },
};

export function BiEditWidgetDialog({ widget, onClose, onSave }: Props) {
  const [form, setForm] = useState(blank);
  const run = useTestRun();
  useOnOpen(!!widget, () => {
    // Narrows the type for the lines below; the callback can't know that the condition passed
    // beside it held.
    if (!widget) return;
    const { name, type, custom_sql, chart_config, position } = widget;
    // The dialog reads chartType straight from chart_config, which would throw on null, hence the
    // {}.
    setForm({ name, type, custom_sql, chart_config: chart_config ?? {}, position });
  });
  // Only its columns are wanted; a query that fails shows that in its card.
  const { clear, look } = run;
  // The trimmed SQL that was last looked at or tested. It is a ref because nothing on screen
  // depends on it, so setting it needs no render.
  const tried = useRef<string>(undefined);
  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each widget that is opened
  useEffect(() => {
    // Comes before look, so that the columns of the widget opened before aren't offered for this
    // one while its query runs.
    clear();
    tried.current = widget?.custom_sql?.trim();
    if (widget?.custom_sql) void look(widget.custom_sql);
  }, [widget?.id]);
  const change = (changes: Partial<WidgetChanges>) => setForm((before) => ({ ...before, ...changes }));
  // Merges one level deeper than change: configure({ chartType: 'bar' }) keeps the other settings,
  // whereas change({ chart_config }) replaces them all.
  const configure = (changes: BiChartConfig) =>
    setForm((before) => ({ ...before, chart_config: { ...before.chart_config, ...changes } }));
  const sql = form.custom_sql ?? '';
  /** The columns of this text, whether it was tested or not; none where it can't be read. */
  const columnsNow = async () => {
    // Both sides are trimmed, so a space or line break added at the end still uses the reply at
    // hand. Any other edit runs the query again.
    const reply = sql.trim() === tried.current ? run.reply : await look(sql);
    return reply?.success ? columnsOf(reply) : [];
  };
  async function test() {
    const reply = await run.test(sql, { missing: 'Digite uma query', found: 'registros retornados' });
    if (!reply) return;
    // sql is the text from the render that started the test, so what was typed while the query ran
    // isn't marked as tried.
    tried.current = sql.trim();
    configure(withoutLost(form.chart_config, columnsOf(reply)));
  }

  async function submit() {
    if (!widget) return;
    // Text of spaces alone counts as missing. Nothing is saved then, and no query is run.
    if (!form.name.trim() || !sql.trim()) {
      notice.error('Preencha todos os campos obrigatórios');
      return;
    }
    // Taken apart because the greatest x depends on the width: with w 6 and x 10, the smaller of
    // 10 and 12 - 6 is 6, and the widget ends at the right edge.
    const { x, y, w, h } = form.position;
    // columnsNow may run the query first, so saving can take as long as that. The form is spread
    // first, so that the adjusted chart_config and position replace its own.
    await onSave(widget.id, {
      ...form,
      chart_config: configFor(form.type, form.name, withoutLost(form.chart_config, await columnsNow())),
      // Also typed places stay on the grid.
      position: { x: Math.min(x, 12 - w), y, w, h },
    });
  }

  // The four places write through Number(value) || min: an emptied width gives Number('') = 0 and
  // so becomes 2, an emptied column becomes 0. The position object is copied with one side
  // replaced.
  return (
    <FormDialog
      opened={!!widget}
      onClose={onClose}
      title="Editar Widget"
      size="lg"
      submitLabel="Salvar Alterações"
      onSubmit={submit}
    >
      <Stack>
        <Text c="dimmed">Modifique as configurações do widget</Text>
        <TextInput
          label="Nome do Widget"
          placeholder="Ex: Vendas do Mês"
          value={form.name}
          onChange={(event) => change({ name: event.currentTarget.value })}
        />
        <KindButtons
          label="Tipo de Widget"
          kinds={biWidgetKinds.map(({ value, label }) => ({ value, label }))}
          value={form.type}
          onChange={(type) => change({ type })}
        />
        {form.type === 'chart' && (
          <ChartKinds
            value={form.chart_config.chartType ?? 'bar'}
            onChange={(chartType) => configure({ chartType })}
          />
        )}
        <SqlEditor
          label="Query SQL"
          placeholder="SELECT ..."
          value={sql}
          onChange={(text) => change({ custom_sql: text })}
          onRun={test}
        />
        <Group>
          <Button variant="default" loading={run.isRunning} onClick={test}>
            Testar
          </Button>
          {run.reply && <Text c="dimmed">{run.reply.data?.length ?? 0} registros</Text>}
        </Group>
        {run.columns.length > 0 && (
          <div>
            <span className={styles.caption}>{settingsTitles[form.type]}</span>
            <WidgetSettings
              type={form.type}
              columns={run.columns}
              config={form.chart_config}
              onChange={configure}
            />
          </div>
        )}
        <div>
          <span className={styles.caption}>Posição e Tamanho</span>
          <div
            className={styles.pair}
            style={{ gridTemplateColumns: 'repeat(auto-fit, minmax(110px, 1fr))' }}
          >
            {places.map(({ side, label, min, max }) => (
              <NumberInput
                key={side}
                label={label}
                min={min}
                max={max}
                allowDecimal={false}
                clampBehavior="blur"
                value={form.position[side]}
                onChange={(value) => change({ position: { ...form.position, [side]: Number(value) || min } })}
              />
            ))}
          </div>
          <Text size="sm" c="dimmed" mt={6}>
            Grade de 12 colunas. Altura em unidades de 80px.
          </Text>
        </div>
      </Stack>
    </FormDialog>
  );
}
