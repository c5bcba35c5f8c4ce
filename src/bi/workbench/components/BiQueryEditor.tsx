/*
 * Lets the user write SQL, run it, export the rows and save the text, or have the SQL written from
 * a question. The text is the centre: typing and generation both set it through change, which also
 * tells the parent, while running and saving read it. The result shown is the one held by the
 * latest-reply hook, and exporting works on those rows without running the query again. A single
 * state value decides which of the two dialogs is open.
 */
import { Alert, Button, Group, Stack, Switch, Text, Textarea, TextInput } from '@mantine/core';
import {
  IconClock,
  IconDeviceFloppy,
  IconFileSpreadsheet,
  IconJson,
  IconPlayerPlay,
  IconSparkles,
} from '@tabler/icons-react';
import { useState } from 'react';
import { closeWhenDone } from '@/kit/dialogs/closeWhenDone';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { PageFrame } from '@/kit/page/PageFrame';
import { useIsPhone } from '@/kit/page/useIsPhone';
import { csvText } from '@/shared/csv';
import { notice } from '@/shared/notices';
import { formatNumber } from '@/shared/numbers';
import { saveFile } from '@/shared/saveFile';
import { BiResultsTable } from '@/sql/components/BiResultsTable';
import { SqlEditor } from '@/sql/components/SqlEditor';
import { useBiQuery } from '@/sql/data/useBiQuery';
import { useLatestReply } from '@/sql/data/useLatestReply';
import { columnsOf } from '@/sql/rules/biReply';
import { useBiSavedQueries } from '../data/useBiSavedQueries';
import { useGenerateSql } from '../data/useGenerateSql';

/**
 * initialQuery is read only on mount. A later change of the prop leaves the text alone, so a
 * parent that wants to load another query has to mount the editor anew.
 */
type Props = { initialQuery?: string; onQueryChange?: (text: string) => void };

/**
 * Shown as a plain list in the question dialog. Each text is also its React key, so no two may be
 * equal.
 */
const examples = [
  'Total de pedidos por status',
  'Vendas por vendedor nos últimos 30 dias',
  'Clientes sem pedidos há mais de 90 dias',
  'Ticket médio por tipo de cliente',
];
/**
 * Start value of the save form, and what it returns to after a save. Closing the dialog without
 * saving does not reset it, so the typed name and description are still there when it opens again.
 */
const blankSave = { name: '', description: '', is_public: false };

export function BiQueryEditor({ initialQuery = '', onQueryChange }: Props) {
  // An empty initialQuery also falls back to the sample, because || treats '' as absent. The
  // sample is not reported through onQueryChange; the parent hears of the text only from the first
  // change on.
  const [sql, setSql] = useState(initialQuery || 'SELECT * FROM pedidos LIMIT 100');
  const isPhone = useIsPhone();
  const [dialog, setDialog] = useState<'save' | 'ask' | null>(null);
  const [saving, setSaving] = useState(blankSave);
  const [question, setQuestion] = useState('');
  const { executeQuery, listTables } = useBiQuery();
  const latest = useLatestReply();
  const { save } = useBiSavedQueries();
  const { generate, isGenerating } = useGenerateSql();
  // Rows of an earlier query must not stand under the failure of this one.
  const reply = latest.error ? null : latest.reply;

  // Every new text has to pass through here and not through setSql alone, or the parent's copy
  // falls behind the editor.
  function change(text: string) {
    setSql(text);
    onQueryChange?.(text);
  }

  async function run() {
    // The run button is disabled for blank text, but the editor calls run through onRun without
    // that button, so the check is needed here too.
    if (!sql.trim()) {
      notice.error('Digite uma query para executar');
      return;
    }
    // Without an answer there is no notice from here; an error held by the hook is shown in the
    // alert under the editor.
    const answer = await latest.run(() => executeQuery(sql));
    if (answer?.success) notice.success(`Query executada: ${answer.data?.length ?? 0} registros`);
    else if (answer) notice.error(answer.error || 'Erro ao executar query');
  }

  async function ask() {
    // Ctrl+Enter in the textarea submits the form without going through the button, so a blank
    // question is checked here as well.
    if (!question.trim()) {
      notice.error('Descreva o que você quer consultar');
      return;
    }
    // The generator gets the table names only, as one string such as "pedidos, clientes".
    const tables = (await listTables()).map(({ table_name }) => table_name).join(', ');
    const written = await generate(question, tables);
    // generate has already told the user why nothing came. The dialog stays open with the question
    // in it, ready for another try.
    if (!written) return;
    // Replaces the whole text in the editor. The new query is not run; that is left to the user.
    change(written);
    setDialog(null);
    setQuestion('');
    notice.success('Query gerada com sucesso!');
  }

  // Builds the file from the rows on screen. JSON takes the row objects whole, while CSV lays out
  // each row in the order of columnsOf, so that the cells line up with their headers. A kind of
  // 'CSV' gives a file name ending in ".csv".
  async function download(kind: 'CSV' | 'JSON') {
    const rows = reply?.data ?? [];
    // reply is also null after a failed run, so rows of an earlier query cannot be exported once a
    // later one has failed.
    if (!reply || rows.length === 0) {
      notice.error('Nenhum resultado para exportar');
      return;
    }
    const columns = columnsOf(reply);
    // A cell holding an object goes out as its JSON, so { a: 1 } becomes {"a":1} and not "[object
    // Object]". Null needs its own test because typeof null is 'object' too, and it would
    // otherwise turn into the text "null".
    const asText = (value: unknown) =>
      typeof value === 'object' && value !== null ? JSON.stringify(value) : value;
    const text =
      kind === 'JSON'
        ? JSON.stringify(rows, null, 2)
        : csvText(
            columns,
            rows.map((row) => columns.map((column) => asText(row[column]))),
          );
    const type = kind === 'JSON' ? 'application/json' : 'text/csv;charset=utf-8';
    // The first ten characters of the ISO form are the year, month and day, counted in UTC.
    const day = new Date().toISOString().slice(0, 10);
    await saveFile(new Blob([text], { type }), `bi_export_${day}.${kind.toLowerCase()}`);
    notice.success(`${kind} exportado com sucesso`);
  }

  const deeds = (
    <Group gap="xs">
      <Button
        variant="default"
        leftSection={<IconSparkles size={18} aria-hidden />}
        onClick={() => setDialog('ask')}
      >
        Gerar com IA
      </Button>
      <Button
        variant="default"
        leftSection={<IconDeviceFloppy size={18} aria-hidden />}
        disabled={!sql.trim()}
        onClick={() => setDialog('save')}
      >
        Salvar
      </Button>
      <Button
        leftSection={<IconPlayerPlay size={18} aria-hidden />}
        loading={latest.isRunning}
        disabled={!sql.trim()}
        onClick={run}
      >
        Executar (Ctrl+Enter)
      </Button>
    </Group>
  );

  return (
    <PageFrame title="Editor SQL" actions={!isPhone && deeds}>
      <Stack>
        {isPhone && deeds}
        <SqlEditor
          label="Consulta SQL"
          hideLabel
          placeholder="SELECT * FROM tabela WHERE ..."
          value={sql}
          onChange={change}
          onRun={run}
        />
        {latest.error && (
          <Alert color="red" role="alert">
            {latest.error}
          </Alert>
        )}
        {!!reply?.execution_time_ms && (
          <Group gap="xs">
            <IconClock size={17} aria-hidden />
            <Text c="dimmed">{reply.execution_time_ms}ms</Text>
            {!!reply.count && (
              <Text c="dimmed">
                {formatNumber(reply.count)} {reply.is_cut ? 'primeiros registros' : 'registros totais'}
              </Text>
            )}
            <Group gap="xs" ml="auto">
              <Button
                variant="default"
                leftSection={<IconFileSpreadsheet size={17} aria-hidden />}
                onClick={() => download('CSV')}
              >
                CSV
              </Button>
              <Button
                variant="default"
                leftSection={<IconJson size={17} aria-hidden />}
                onClick={() => download('JSON')}
              >
                JSON
              </Button>
            </Group>
          </Group>
        )}
        {reply ? (
          <BiResultsTable data={reply.data} columns={reply.columns} isCut={reply.is_cut} />
        ) : (
          <Text c="dimmed" ta="center" py="xl">
            Execute uma query para ver os resultados
          </Text>
        )}
      </Stack>

      <FormDialog
        opened={dialog === 'ask'}
        onClose={() => setDialog(null)}
        changed={false}
        title="Gerar Query com IA"
        submitLabel="Gerar Query"
        submitDisabled={!question.trim()}
        busy={isGenerating}
        onSubmit={ask}
      >
        <Stack>
          <Text c="dimmed">
            Descreva em português o que você quer consultar e a IA vai gerar a query SQL.
          </Text>
          <Textarea
            label="O que você quer consultar?"
            placeholder="Ex: Total de vendas por mês em 2024, Top 10 clientes com mais pedidos, Produtos mais vendidos..."
            autosize
            minRows={3}
            value={question}
            onChange={(event) => setQuestion(event.currentTarget.value)}
            onKeyDown={(event) => {
              // Plain Enter stays a line break. With Ctrl or Cmd the surrounding form is
              // submitted; requestSubmit fires the submit event, which form.submit() would skip.
              if (event.key === 'Enter' && (event.ctrlKey || event.metaKey))
                event.currentTarget.form?.requestSubmit();
            }}
          />
          <div>
            <Text fw={500}>Exemplos de prompts:</Text>
            <ul>
              {examples.map((example) => (
                <li key={example}>{example}</li>
              ))}
            </ul>
          </div>
        </Stack>
      </FormDialog>

      <FormDialog
        opened={dialog === 'save'}
        onClose={() => setDialog(null)}
        changed={false}
        title="Salvar Query"
        submitDisabled={!saving.name.trim()}
        onSubmit={() =>
          closeWhenDone(save.mutateAsync({ ...saving, sql }), () => {
            // The form is cleared here, after the save, so that the next query does not start with
            // the name and description of this one.
            setDialog(null);
            setSaving(blankSave);
          })
        }
      >
        <Stack>
          <TextInput
            label="Nome"
            placeholder="Minha query..."
            value={saving.name}
            onChange={({ currentTarget: { value } }) => setSaving((before) => ({ ...before, name: value }))}
          />
          <TextInput
            label="Descrição (opcional)"
            placeholder="O que essa query faz..."
            value={saving.description}
            onChange={({ currentTarget: { value } }) =>
              setSaving((before) => ({ ...before, description: value }))
            }
          />
          <Switch
            label="Compartilhar com outros usuários BI"
            checked={saving.is_public}
            onChange={({ currentTarget: { checked } }) =>
              setSaving((before) => ({ ...before, is_public: checked }))
            }
          />
        </Stack>
      </FormDialog>
    </PageFrame>
  );
}
