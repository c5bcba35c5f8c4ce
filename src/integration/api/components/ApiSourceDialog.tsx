/*
 * Edits one REST source in a form of three tabs and can try its address before anything is saved.
 * The values live in a single form object from useDialogForm; the editors in the tabs receive it
 * and hand partial changes back through `change`. Testing sends the form as it stands, saved or
 * not, shows a report and fills in the response path and field mappings from what the answer held.
 * Saving goes through useSaveApiSource under the stored id or a new one, and closeWhenDone gets
 * the promise together with `close`.
 */
import { Button, Checkbox, Tabs, Textarea } from '@mantine/core';
import { IconPlugConnected } from '@tabler/icons-react';
import { useEffect, useRef, useState } from 'react';
import { SyncScheduleEditor } from '@/integration/components/SyncScheduleEditor';
import { scheduleOf } from '@/integration/rules/schedule';
import { closeWhenDone } from '@/kit/dialogs/closeWhenDone';
import type { DialogState } from '@/kit/dialogs/dialogState';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { useOnOpen } from '@/kit/dialogs/useOnOpen';
import { useDialogForm } from '@/kit/records/useDialogForm';
import { type ApiTestResult, useSaveApiSource, useTestApi } from '../data/apiSources';
import { adoptDetectedFields } from '../rules/apiMapping';
import { type ApiSource, type ApiSourceForm, apiSourceForm } from '../rules/apiSource';
import { ApiAddressFields } from './ApiAddressFields';
import { ApiFieldMappingEditor } from './ApiFieldMappingEditor';
import { ApiTestReport } from './ApiTestReport';
import styles from './api.module.css';
import { DryRun } from './DryRun';

type Props = DialogState & {
  /** A stored row, a copy without its id, or nothing. */
  source: Partial<ApiSource> | null;
  /** What the list's own test has found. */
  firstResult: ApiTestResult | null;
};

export function ApiSourceDialog({ open, onOpenChange, source, firstResult }: Props) {
  // Only an id marks a row that exists. A copy has none, so it is saved under `newId` with `seen`
  // null, which makes useSaveApiSource insert it instead of updating, and it gets no dry run,
  // which needs a stored row.
  const stored = source?.id ? (source as ApiSource) : null;
  const { form, seen, change, newId } = useDialogForm<ApiSourceForm>(open, apiSourceForm(source));
  const [result, setResult] = useState<ApiTestResult | null>(null);
  const [tab, setTab] = useState<string | null>('config');
  // The list keeps this component mounted between openings, so the report and the tab of the last
  // source would linger if they weren't set again here.
  useOnOpen(open, () => {
    setResult(firstResult);
    setTab('config');
  });
  const save = useSaveApiSource();
  const test = useTestApi();
  const close = () => onOpenChange(false);

  // An answer may come after more was typed.
  const latest = useRef(form);
  // Without a dependency list this runs after each render, so `latest` holds the newest form when
  // runTest goes on after its await.
  useEffect(() => {
    latest.current = form;
  });
  // The old report goes first, so a failed call leaves none behind. A failure is turned into null
  // and changes no field.
  async function runTest() {
    setResult(null);
    const found = await test.mutateAsync(form).catch(() => null);
    if (!found) return;
    setResult(found);
    // `form` is still the one from the click here. Building on it would undo a path or mappings
    // entered while the answer was under way.
    const { response_path, field_mappings } = latest.current;
    // A path already typed wins: if 'data.items' is detected, an empty response_path becomes
    // 'data.items', while any other text stays.
    change({
      response_path: response_path || found.auto_detected_path || '',
      field_mappings: adoptDetectedFields(field_mappings, found.fields ?? []),
    });
  }

  // Only the chosen tab is mounted. The form and the test result outlive a change of tab because
  // they are held up here, but a dry run's result lives in its own panel and is lost. Emptying the
  // table and deactivating missing records exclude each other: ticking the first clears the second
  // in the same change and disables its box.
  return (
    <FormDialog
      opened={open}
      onClose={close}
      title={source ? 'Editar Fonte API' : 'Nova Fonte API'}
      size="xl"
      submitDisabled={!form.nome.trim() || !form.url.trim()}
      onSubmit={() =>
        closeWhenDone(save.mutateAsync({ id: stored?.id ?? newId, form, seen: stored && seen }), close)
      }
      extraActions={
        <Button
          variant="default"
          leftSection={<IconPlugConnected size={18} aria-hidden />}
          disabled={!form.url.trim()}
          loading={test.isPending}
          onClick={runTest}
        >
          Testar API
        </Button>
      }
    >
      <p className={styles.intro}>Configure o endpoint REST para importar dados</p>
      <Tabs value={tab} onChange={setTab} keepMounted={false}>
        <Tabs.List aria-label="Fonte API" mb="md" className={styles.tabs}>
          <Tabs.Tab value="config">Configuração</Tabs.Tab>
          <Tabs.Tab value="mapping">Mapeamento</Tabs.Tab>
          <Tabs.Tab value="advanced">Avançado</Tabs.Tab>
        </Tabs.List>
        <Tabs.Panel value="config" className={styles.panel}>
          <ApiAddressFields form={form} onChange={change} />
          {result && <ApiTestReport result={result} />}
        </Tabs.Panel>
        <Tabs.Panel value="mapping" className={styles.panel}>
          <ApiFieldMappingEditor form={form} onChange={change} />
          {stored && <DryRun sourceId={stored.id} />}
        </Tabs.Panel>
        <Tabs.Panel value="advanced" className={styles.panel}>
          <SyncScheduleEditor value={scheduleOf(form)} onChange={change} />
          <Checkbox
            color="red"
            label="Limpar tabela antes de importar"
            description="Remove todos os registros da tabela destino (do tenant) antes de inserir os novos dados. Use com cuidado."
            checked={form.truncate_before_insert}
            onChange={({ currentTarget: { checked } }) =>
              change({
                truncate_before_insert: checked,
                ...(checked && { soft_delete_enabled: false }),
              })
            }
          />
          <Checkbox
            label="Desativar registros ausentes na resposta"
            description="Registros existentes que não estiverem na resposta da API serão marcados como inativos."
            disabled={form.truncate_before_insert}
            checked={form.soft_delete_enabled}
            onChange={({ currentTarget }) => change({ soft_delete_enabled: currentTarget.checked })}
          />
          <Textarea
            label="SQL Pós-Importação (opcional)"
            description="SQL executado após a sincronização para normalizar dados. Apenas comandos DML (UPDATE, INSERT, DELETE)."
            placeholder={'UPDATE clientes SET uf = upper(uf);\n-- Executado após a sincronização'}
            rows={4}
            classNames={{ input: styles.code }}
            value={form.post_import_sql}
            onChange={({ currentTarget }) => change({ post_import_sql: currentTarget.value })}
          />
        </Tabs.Panel>
      </Tabs>
    </FormDialog>
  );
}
