/*
 * Leads through three steps to a new widget: its kind, its data, and how the result is shown. All
 * steps share the state held here, so going back loses nothing. The SQL comes from the editor,
 * from a generated text that lands in that editor, or from a saved query. A successful test
 * supplies the columns that the last step offers and opens the way to it. The final submit hands
 * the parent a widget with only the settings of its kind.
 */
import { Button, Stack, Text, Textarea, TextInput } from '@mantine/core';
import { useState } from 'react';
import { useBiSavedQueries } from '@/bi/workbench/data/useBiSavedQueries';
import { useGenerateSql } from '@/bi/workbench/data/useGenerateSql';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { useOnOpen } from '@/kit/dialogs/useOnOpen';
import { SegmentedFilter } from '@/kit/fields/SegmentedFilter';
import { SelectField } from '@/kit/pickers/SelectField';
import { notice } from '@/shared/notices';
import { SqlEditor } from '@/sql/components/SqlEditor';
import { columnsOf } from '@/sql/rules/biReply';
import { useTestRun } from '../data/useTestRun';
import { type BiChartConfig, type BiWidgetPosition, biWidgetKinds } from '../rules/records';
import styles from './dialogs.module.css';
import { ChartKinds, configFor, KindButtons, WidgetSettings } from './WidgetSettings';

/**
 * What the parent receives to store; it carries no id.
 */
export type NewWidget = {
  name: string;
  type: string;
  custom_sql: string;
  chart_config: BiChartConfig;
  position: BiWidgetPosition;
};

type Props = {
  opened: boolean;
  onClose: () => void;
  /** Closes after the widget is saved; a failure keeps the wizard with all that was typed. */
  onAdd: (widget: NewWidget) => Promise<unknown>;
};

/**
 * Indexed by `step`, so the order must match the steps drawn below, and the highest step is 2.
 */
const titles = ['Tipo de Widget', 'Configurar Dados', 'Configurar Visualização'];
const sources = [
  { value: 'ia', label: 'IA' },
  { value: 'sql', label: 'SQL' },
  { value: 'saved', label: 'Salvas' },
] as const;
type Source = (typeof sources)[number]['value'];

/**
 * The starting data, also used for resetting. The casts widen the types, which would otherwise be
 * inferred too narrowly for a chosen id or another source.
 */
const empty = { name: '', sql: '', savedId: null as string | null, question: '', source: 'sql' as Source };

export function BiWidgetWizard({ opened, onClose, onAdd }: Props) {
  const [step, setStep] = useState(0);
  const [type, setType] = useState('kpi');
  const [config, setConfig] = useState<BiChartConfig>({});
  const [data, setData] = useState(empty);
  const saved = useBiSavedQueries().query;
  const { generate, isGenerating } = useGenerateSql();
  const run = useTestRun();
  const [isTested, setIsTested] = useState(false);
  // After a widget was added the next one starts from its looks; whoever closed the dialog begins anew.
  useOnOpen(opened, () => {
    // On opening, name, SQL and chosen query are cleared, while the question and the source stay.
    // The test mark is dropped too, so an earlier reply is not previewed and the query must be
    // tested again.
    setStep(0);
    setData(({ question, source }) => ({ ...empty, question, source }));
    setIsTested(false);
  });
  // Closing by hand also clears the question, the source and the table's column settings, which a
  // reopening alone would keep.
  function dismiss() {
    setData(empty);
    configure({ columns: [] });
    onClose();
  }

  // Merges into the latest state, so several changes made before the next render do not overwrite
  // each other.
  const change = (changes: Partial<typeof empty>) => setData((before) => ({ ...before, ...changes }));
  // A key passed as undefined overwrites the old value, which is how a choice gets cleared.
  const configure = (changes: BiChartConfig) => setConfig((before) => ({ ...before, ...changes }));
  // Derived on each render rather than stored, so the text of a saved query follows the loaded
  // list. It is empty while the list is loading or nothing is chosen; both other sources use the
  // editor's text.
  const sql =
    data.source === 'saved' ? (saved.data?.find(({ id }) => id === data.savedId)?.sql ?? '') : data.sql;

  async function writeSql() {
    if (!data.question.trim()) {
      notice.error('Descreva o que deseja visualizar');
      return;
    }
    const written = await generate(data.question);
    // Without a text there is nothing to take over, and what was typed stays as it is.
    if (!written) return;
    // Switching the source shows the generated SQL in the editor, where it can be corrected before
    // the test.
    change({ sql: written, source: 'sql' });
    notice.success('SQL gerado com sucesso!');
  }

  // Runs the current SQL and presets the display settings from the columns that came back.
  async function test() {
    const reply = await run.test(sql, {
      missing: 'Digite ou selecione uma query',
      found: 'registros retornados',
    });
    // Without a reply the earlier settings remain untouched.
    if (!reply) return;
    const columns = columnsOf(reply);
    const [first, second] = columns;
    setIsTested(true);
    // The value column is set to the first column on each successful test, while the comparison
    // column survives only if the result still has it. The axes are set only when there are two
    // columns: `mes` and `total` give `mes` for X and `total` for Y.
    setConfig(({ previousColumn, ...before }) => ({
      ...before,
      valueColumn: first,
      previousColumn: columns.includes(previousColumn ?? '') ? previousColumn : undefined,
      ...(second ? { xAxis: first, yAxis: second } : {}),
    }));
  }

  // Serves the one submit button of all steps: it moves on during the first two and saves on the
  // last.
  async function submit() {
    if (step < 2) {
      setStep(step + 1);
      return;
    }
    // Trimming is for the check only; name and SQL are passed on as typed. It also stops SQL made
    // of nothing but spaces, which the button's own condition lets through.
    if (!data.name.trim() || !sql.trim()) {
      notice.error('Preencha todos os campos obrigatórios');
      return;
    }
    // Awaited so that the submit lasts as long as the saving and a rejection reaches the dialog. A
    // KPI starts at 3 by 2 grid units, the other kinds at 6 by 4.
    await onAdd({
      name: data.name,
      type,
      custom_sql: sql,
      chart_config: configFor(type, data.name, config),
      position: { x: 0, y: 0, ...(type === 'kpi' ? { w: 3, h: 2 } : { w: 6, h: 4 }) },
    });
  }

  return (
    <FormDialog
      opened={opened}
      onClose={dismiss}
      title={titles[step]}
      size="lg"
      onSubmit={submit}
      submitLabel={step < 2 ? 'Próximo' : 'Adicionar Widget'}
      submitDisabled={step === 1 && !(data.name.trim() && sql && isTested)}
      extraActions={
        step > 0 && (
          <Button variant="subtle" onClick={() => setStep(step - 1)}>
            Voltar
          </Button>
        )
      }
    >
      {step === 0 && (
        <Stack>
          <KindButtons label="Tipo" kinds={biWidgetKinds} value={type} onChange={setType} />
          {type === 'chart' && (
            <ChartKinds
              value={config.chartType ?? 'bar'}
              onChange={(chartType) => configure({ chartType })}
            />
          )}
        </Stack>
      )}
      {step === 1 && (
        <Stack>
          <TextInput
            label="Nome do Widget"
            placeholder="Ex: Vendas do Mês"
            value={data.name}
            onChange={(event) => change({ name: event.currentTarget.value })}
          />
          <SegmentedFilter
            label="Origem dos dados"
            options={sources}
            value={data.source}
            onChange={(source) => change({ source })}
            fullWidth
          />
          {data.source === 'ia' && (
            <>
              <Textarea
                label="Descreva o que deseja visualizar"
                placeholder="Ex: Total de pedidos por mês, Top 10 produtos mais vendidos, Valor médio por cliente..."
                minRows={3}
                autosize
                value={data.question}
                onChange={(event) => change({ question: event.currentTarget.value })}
              />
              <Button
                variant="default"
                loading={isGenerating}
                disabled={!data.question.trim()}
                onClick={writeSql}
              >
                Gerar SQL com IA
              </Button>
            </>
          )}
          {data.source === 'sql' && (
            <SqlEditor
              label="SQL"
              value={data.sql}
              onChange={(text) => change({ sql: text })}
              onRun={test}
              placeholder="SELECT status, COUNT(*) as total FROM pedidos GROUP BY status"
              description="Use {{parametro}} para parâmetros dinâmicos. Digite para ver sugestões de tabelas."
            />
          )}
          {data.source === 'saved' && (
            <SelectField
              label="Selecionar Query"
              placeholder="Escolha uma query salva"
              query={saved}
              toOption={({ id, name, description }) => ({
                value: id,
                label: name,
                description: description ?? undefined,
              })}
              value={data.savedId}
              onChange={(savedId) => change({ savedId })}
              emptyText="Nenhuma query salva"
            />
          )}
          <Button variant="default" loading={run.isRunning} onClick={test}>
            Testar Query
          </Button>
          {isTested && run.reply && (
            <div>
              <Text fw={500}>Preview ({run.reply.data?.length ?? 0} registros)</Text>
              <pre className={styles.preview}>{JSON.stringify(run.reply.data?.slice(0, 3), null, 2)}</pre>
            </div>
          )}
        </Stack>
      )}
      {step === 2 && (
        <WidgetSettings type={type} columns={run.columns} config={config} onChange={configure} />
      )}
    </FormDialog>
  );
}
