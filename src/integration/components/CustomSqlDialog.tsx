/*
 * Edits a named SQL query and lets the user run it against the external or the local database
 * before saving. The name and text live in the dialog's form, while the chosen database and the
 * last test's outcome are separate state that is not saved. A test runs a limited form of the text
 * and leaves either rows or an error, which decides what appears under the button. Saving needs a
 * name, a text and no fault from the check for SELECT, but no successful test.
 */
import { Alert, Button, Stack, Text, TextInput } from '@mantine/core';
import { IconPlayerPlay } from '@tabler/icons-react';
import { useState } from 'react';
import { closeWhenDone } from '@/kit/dialogs/closeWhenDone';
import type { DialogState } from '@/kit/dialogs/dialogState';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { useOnOpen } from '@/kit/dialogs/useOnOpen';
import { SegmentedFilter } from '@/kit/fields/SegmentedFilter';
import parts from '@/kit/look/parts.module.css';
import { useDialogForm } from '@/kit/records/useDialogForm';
import { notice } from '@/shared/notices';
import { SqlEditor } from '@/sql/components/SqlEditor';
import type { SqlCatalog, SqlRow } from '@/sql/rules/biReply';
import type { CustomSql, CustomSqlInput } from '../data/customSqls';
import { type ExternalDbReply, useExternalDb } from '../data/externalDb';
import { withLimit } from '../rules/limitedQuery';
import { selectOnlyFault } from '../rules/selectOnly';
import { RowsTable } from './RowsTable';

type Target = 'external' | 'local';
/**
 * `told` is written for the middle of a sentence in the success notice, and `result` for the
 * heading above the rows.
 */
const targets = {
  external: { choice: 'Banco Externo', short: 'Externo', result: '🔗 Banco Externo', told: 'banco externo' },
  local: { choice: 'Banco Local (Projeto)', short: 'Local', result: '📦 Banco Local', told: 'banco local' },
};
/**
 * Object.keys is typed as string[], hence the cast. The order of the members above is the order of
 * the choices.
 */
const targetOptions = (Object.keys(targets) as Target[]).map((value) => ({
  value,
  label: targets[value].choice,
}));

type Props = DialogState & {
  /** None for a new one. */
  customSql?: CustomSql | null;
  /** The dialog stays open, with all that was typed, when it fails. */
  onSave: (customSql: CustomSqlInput) => Promise<unknown>;
  /**
   * This and initialSql are proposals for a new query; the values of a given customSql win over
   * them.
   */
  initialName?: string;
  initialSql?: string;
};

/**
 * Null until a test has ended. The target is kept with its rows, so the heading still names the
 * database that answered after the user picks the other one.
 */
type Tested = { target: Target; rows: SqlRow[] } | { error: string } | null;

/** Writes a query that tables can be filled from, and tries it on either database. */
export function CustomSqlDialog({
  open,
  onOpenChange,
  customSql,
  onSave,
  initialName = '',
  initialSql = '',
}: Props) {
  const {
    form: { name, sql },
    seen,
    change,
  } = useDialogForm(open, { name: customSql?.name ?? initialName, sql: customSql?.sql ?? initialSql });
  const [target, setTarget] = useState<Target>('external');
  const [tested, setTested] = useState<Tested>(null);
  const [isTesting, setIsTesting] = useState(false);
  const database = useExternalDb();
  // State without a setter, so that the editor gets the same catalog object on each render. A
  // reply without data becomes an empty list, which leaves the editor without suggestions but
  // raises no error.
  const [externalCatalog] = useState(
    (): SqlCatalog => ({
      listTables: async () => (await database.listTables()).data ?? [],
      getColumns: async (table) => (await database.getColumns(table)).data ?? [],
    }),
  );
  // The outcome of a test is not part of the form, so it has to be cleared separately when the
  // dialog opens again.
  useOnOpen(open, () => setTested(null));
  // Worked out anew on each render. The same value is the editor's error message and, unless it is
  // null, blocks saving.
  const fault = selectOnlyFault(sql);

  async function tryOut() {
    // The earlier outcome goes first, so that old rows are not taken for the answer to the new
    // text while it runs.
    setTested(null);
    setIsTesting(true);
    const run = target === 'local' ? database.queryLocal : database.query;
    // The 5 must agree with "5 primeiros registros" in the heading of the result.
    const { success, data, error }: ExternalDbReply = await run(withLimit(sql, 5));
    setIsTesting(false);
    // An empty array is truthy, so a query that finds nothing still succeeds: the notice says 0
    // registros and the heading stands without a table.
    if (success && data) {
      setTested({ target, rows: data });
      notice.success(`${data.length} registros retornados (${targets[target].told})`);
    } else {
      // With || an empty error text gets the general message too.
      const message = error || 'Erro ao executar SQL';
      setTested({ error: message });
      notice.error(message);
    }
  }

  // The key on the editor makes React build a new one when the database changes. The typed text
  // survives this because it is held in the form and not in the editor.
  return (
    <FormDialog
      opened={open}
      onClose={() => onOpenChange(false)}
      title={customSql ? 'Editar SQL Customizado' : 'Nova Consulta SQL'}
      size="lg"
      submitDisabled={!name.trim() || !sql.trim() || fault !== null}
      onSubmit={() =>
        closeWhenDone(onSave({ id: customSql?.id, name: name.trim(), sql: sql.trim(), seen }), () =>
          onOpenChange(false),
        )
      }
    >
      <p className={parts.quiet}>
        Crie consultas SQL customizadas para usar nos mapeamentos de sincronização. Você pode testar contra o
        banco externo ou o banco local do projeto.
      </p>
      <TextInput
        label="Nome da Consulta"
        placeholder="Ex: clientes_ativos, produtos_com_estoque"
        value={name}
        onChange={({ currentTarget }) => change({ name: currentTarget.value })}
      />
      <SqlEditor
        // Each database has names of its own.
        key={target}
        label="Consulta SQL"
        placeholder="SELECT * FROM tabela WHERE condição..."
        description="Apenas consultas SELECT são permitidas. Use o seletor abaixo para testar contra o banco externo ou local."
        error={fault ?? undefined}
        value={sql}
        onChange={(text) => change({ sql: text })}
        catalog={target === 'external' ? externalCatalog : undefined}
      />
      <div className={parts.toolbar}>
        <span aria-hidden>Testar em:</span>
        <SegmentedFilter label="Testar em:" options={targetOptions} value={target} onChange={setTarget} />
      </div>
      <Button
        variant="default"
        leftSection={<IconPlayerPlay size={16} aria-hidden />}
        style={{ alignSelf: 'flex-start' }}
        disabled={!sql.trim()}
        loading={isTesting}
        onClick={() => void tryOut()}
      >
        Testar SQL ({targets[target].short})
      </Button>
      {tested && 'error' in tested && (
        <Alert color="red" role="alert">
          {tested.error}
        </Alert>
      )}
      {tested && 'rows' in tested && (
        <Stack gap="xs">
          <Text fw={600}>Resultado do Teste — {targets[tested.target].result} (5 primeiros registros)</Text>
          {tested.rows.length > 0 && (
            <RowsTable label="Resultado do teste" rows={tested.rows} maxHeight={200} />
          )}
        </Stack>
      )}
    </FormDialog>
  );
}
