/*
 * Leads a backup file from picking to result inside one dialog. A single `step` state decides what
 * is shown: reading a file moves it from upload to preview, starting moves it on to importing, and
 * the end of the run to done, or back to preview when the run throws. Closing resets it to upload
 * but does not stop a run that is under way.
 */
import { Stack, Text } from '@mantine/core';
import { useQueryClient } from '@tanstack/react-query';
import { useRef, useState } from 'react';
import { refreshTables } from '@/backend/queries';
import { ViewDialog } from '@/kit/dialogs/ViewDialog';
import { FilePicker } from '@/kit/fields/FilePicker';
import { decodeText } from '@/shared/decodeText';
import { explainFailure } from '@/shared/errors';
import { beginLongOperation, endLongOperation } from '@/shared/longOperation';
import { notice } from '@/shared/notices';
import { type ImportTallies, importBackup } from '../data/importBackup';
import { allBackupParts, type BackupEntries, type BackupPart, readBackup } from '../rules/backupFile';
import { BackupPreview } from './BackupPreview';
import { ImportProgress } from './ImportProgress';
import { ImportResult } from './ImportResult';

type Props = { open: boolean; onOpenChange: (open: boolean) => void };
/**
 * Each step carries just the data its view needs, so entries cannot be read before a file was
 * accepted, nor tallies before a run ended.
 */
type Step =
  | { name: 'upload' }
  | { name: 'preview'; entries: BackupEntries }
  | { name: 'importing'; percent: number; part: BackupPart | null }
  | { name: 'done'; tallies: ImportTallies };

/** Brings a company's master data and orders over from a backup file. */
export function JsonBackupImportDialog({ open, onOpenChange }: Props) {
  const [step, setStep] = useState<Step>({ name: 'upload' });
  const queryClient = useQueryClient();
  // A run goes on after its dialog was closed, and must not open its result over the next file.
  const shownRun = useRef(0);

  // Used for the dialog's own closing, for cancelling the preview and for leaving the result, so
  // all of them reset the step.
  function close() {
    // Must change on closing: it is what makes `show` in a running import fall silent.
    shownRun.current += 1;
    setStep({ name: 'upload' });
    onOpenChange(false);
  }

  // Two ways to fail, both leaving the upload step in place: text that is no JSON throws and lands
  // in the catch, while valid JSON without a known kind gives null.
  async function take(file: File) {
    try {
      const entries = readBackup(decodeText(await file.arrayBuffer()));
      if (entries) setStep({ name: 'preview', entries });
      else notice.error('Arquivo JSON inválido. Não contém dados reconhecidos.');
    } catch (error) {
      console.error('Erro ao ler JSON:', error);
      notice.error('Erro ao ler o arquivo JSON');
    }
  }

  async function run(entries: BackupEntries, chosen: readonly BackupPart[]) {
    // The number is copied once, the ref is read again at each `show`. A run started at 0 finds 1
    // after the dialog was closed, and its later steps are dropped.
    const mine = shownRun.current;
    const show = (next: Step) => mine === shownRun.current && setStep(next);
    show({ name: 'importing', percent: 0, part: null });
    // Paired with endLongOperation in the finally block, so the mark is lifted on failure as well.
    beginLongOperation();
    try {
      const tallies = await importBackup({
        entries,
        chosen,
        onProgress: (percent, part) => show({ name: 'importing', percent, part }),
      });
      const all = Object.values(tallies);
      const imported = all.reduce((sum, tally) => sum + tally.imported, 0);
      // Counts messages, not records: a batch of 100 lost to the network adds 1.
      const faults = all.reduce((sum, tally) => sum + tally.errors.length, 0);
      // The notices do not go through `show`, so a run whose dialog was closed still tells how it
      // ended.
      if (faults > 0)
        notice.warning(`Importação concluída com erros. ${imported} importados, ${faults} erros.`);
      else notice.success(`Importação concluída! ${imported} registros importados.`);
      show({ name: 'done', tallies });
    } catch (error) {
      console.error('Erro na importação:', error);
      notice.error(`Erro na importação: ${explainFailure(error)}`);
      // Back to the same entries, so the user can start again without picking the file. The
      // preview is mounted anew and has everything ticked again.
      show({ name: 'preview', entries });
    } finally {
      endLongOperation();
      // Runs after a failure too, since earlier batches may already be stored, and covers
      // companions such as precos_produto, which `chosen` does not name.
      void refreshTables(queryClient, ...allBackupParts);
    }
  }

  return (
    <ViewDialog opened={open} onClose={close} title="Importar Dados (JSON)" size="lg">
      {step.name === 'upload' && (
        <Stack gap="md">
          <Text c="dimmed">Importe dados a partir de um arquivo JSON de dump.</Text>
          <FilePicker
            label="Clique para selecionar ou arraste o arquivo JSON"
            files={[]}
            accept=".json"
            refusedTypeText="Por favor, selecione um arquivo JSON"
            hint="Suporta: vendedores, tabelas de preço, formas de pagamento, tipos de cliente, unidades, condições, produtos, clientes, vínculos e pedidos"
            onChange={([file]) => file && void take(file)}
          />
        </Stack>
      )}
      {step.name === 'preview' && (
        <BackupPreview
          entries={step.entries}
          onCancel={close}
          onStart={(chosen) => void run(step.entries, chosen)}
        />
      )}
      {step.name === 'importing' && <ImportProgress {...step} />}
      {step.name === 'done' && <ImportResult tallies={step.tallies} onClose={close} />}
    </ViewDialog>
  );
}
