/*
 * Runs the import of a price sheet and shows its course. usePriceImport holds the progress and the
 * result, and its return value is spread into both the button and the report, so the two agree on
 * what is going on. A run reads the file, imports the records, tells the outcome in notices and
 * then refreshes the prices.
 */
import { Alert, Button, FileButton, List, Text } from '@mantine/core';
import { IconUpload } from '@tabler/icons-react';
import { useQueryClient } from '@tanstack/react-query';
import { type ReactNode, useState } from 'react';
import { refreshTables } from '@/backend/queries';
import { ProgressList } from '@/kit/lists/ProgressList';
import { VirtualList } from '@/kit/lists/VirtualList';
import { notice } from '@/shared/notices';
import type { Product } from '../../products/rules/product';
import { importPrices, type PriceImport } from '../data/importPrices';
import { readSheetFile } from '../data/priceSheetFile';

const SHOWN_IN_NOTICE = 3;

/** Imports filled price sheets into one table, one at a time. */
export function usePriceImport(tableId: string | undefined, products: readonly Product[]) {
  const queryClient = useQueryClient();
  // Doubles as the busy flag: null means that no import is running.
  const [progress, setProgress] = useState<{ done: number; total: number } | null>(null);
  const [result, setResult] = useState<PriceImport | null>(null);

  async function run(file: File | null) {
    // The file is null when nothing was chosen. A run in progress turns away another one.
    if (!file || !tableId || progress) return;
    // Set before the file is read, so the button is locked from the start, even though the total
    // is still unknown.
    setProgress({ done: 0, total: 0 });
    setResult(null);
    try {
      // A file that can't be read is caught here and gets its own message; the outer catch would
      // advise importing the same file again.
      const records = await readSheetFile(file).catch((error) => {
        console.error('Erro ao ler arquivo:', error);
        notice.error('Erro ao ler arquivo. Verifique se é um arquivo Excel válido.');
        return null;
      });
      // Returning from inside the try still runs the finally, which unlocks the button.
      if (!records) return;
      const imported = await importPrices({
        tableId,
        records,
        products,
        onProgress: (done, total) => setProgress({ done, total }),
      });
      setResult(imported);
      tellResult(imported);
      // Awaited, so the import counts as running until the refresh has settled.
      await refreshTables(queryClient, 'precos_produto');
    } catch (error) {
      console.error('Erro na importação de preços:', error);
      notice.error('Não foi possível importar os preços. Importe o mesmo arquivo de novo para continuar.');
    } finally {
      // Going back to null also changes the key of the FileButton and so mounts a new file input.
      // A browser reports no change when an input is given the file it already holds, so without
      // this the same file couldn't be picked twice in a row.
      setProgress(null);
    }
  }

  return { run, progress, result, dismissResult: () => setResult(null) };
}

function tellResult({ imported, problems }: PriceImport) {
  if (imported > 0) notice.success(`${imported} preço(s) importado(s) com sucesso!`);
  // With 5 problems the notice says 5, quotes the first 3 and ends in "..."; ImportReport lists
  // them all. Success and warning can both appear after one import.
  if (problems.length > 0) {
    const first = problems.slice(0, SHOWN_IN_NOTICE).map(({ message }) => message);
    notice.warning(`${problems.length} erro(s) na importação`, {
      description: first.join(', ') + (problems.length > SHOWN_IN_NOTICE ? '...' : ''),
    });
  }
  if (imported === 0 && problems.length === 0) {
    notice.info("Nenhum preço encontrado para importar. Preencha a coluna 'preco_tabela' no arquivo.");
  }
}

type Import = ReturnType<typeof usePriceImport>;

/** Without the products every line of a sheet would count as unknown. */
export const ImportButton = ({ run, progress, isReady }: Import & { isReady: boolean }): ReactNode => (
  <FileButton
    accept=".xlsx,.xls"
    onChange={run}
    disabled={progress !== null || !isReady}
    key={progress ? 'busy' : 'idle'}
  >
    {(props) => (
      <Button
        {...props}
        variant="default"
        disabled={progress !== null || !isReady}
        leftSection={<IconUpload size={18} aria-hidden />}
      >
        {progress ? 'Importando...' : 'Importar'}
      </Button>
    )}
  </FileButton>
);

/** How far the import is, and afterwards every line that could not be taken. */
export function ImportReport({ progress, result, dismissResult }: Import) {
  if (progress) return <ProgressList steps={[{ name: 'Importando preços', ...progress }]} />;
  // Without a result, after a dismissal or after an import without problems, the instructions are
  // shown. The list of problems grows by 26 a line up to 160, which it reaches at the seventh.
  if (!result?.problems.length) {
    return (
      <Alert title="Importação via Excel:" color="accent">
        <List type="ordered" size="sm">
          <List.Item>Clique em "Template" para baixar a planilha modelo</List.Item>
          <List.Item>Preencha a coluna "preco_tabela" com os preços desejados</List.Item>
          <List.Item>Clique em "Importar" e selecione o arquivo preenchido</List.Item>
        </List>
      </Alert>
    );
  }
  return (
    <Alert
      title={`${result.problems.length} linha(s) não importada(s)`}
      color="yellow"
      withCloseButton
      onClose={dismissResult}
    >
      <VirtualList
        label="Linhas não importadas"
        items={result.problems.map(({ message }, line) => ({ message, line }))}
        itemKey={({ line }) => line}
        renderItem={({ message }) => <Text size="sm">{message}</Text>}
        estimatedHeight={24}
        height={Math.min(160, result.problems.length * 26)}
      />
    </Alert>
  );
}
