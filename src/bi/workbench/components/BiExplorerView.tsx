/*
 * Shows the table explorer beside a preview pane and fetches the rows of whichever table the user
 * picks. The parent holds the preview: a request first reports the table name with a null reply,
 * then the same name with the rows once they have come, and the pane draws what returns through
 * the prop. Only the running flag and the error text come from the local hook.
 */
import { Text } from '@mantine/core';
import { notice } from '@/shared/notices';
import { BiResultsTable } from '@/sql/components/BiResultsTable';
import { useBiQuery } from '@/sql/data/useBiQuery';
import { useLatestReply } from '@/sql/data/useLatestReply';
import type { BiQueryReply } from '@/sql/rules/biReply';
import styles from './BiExplorerView.module.css';
import { BiTableExplorer } from './BiTableExplorer';

/**
 * A null reply means there are no rows to draw: the request is still running, it failed, or the
 * page was left before it ended.
 */
export type TablePreview = { table: string; reply: BiQueryReply | null };

type Props = {
  preview: TablePreview | null;
  onPreviewChange: (preview: TablePreview) => void;
  onInsertTable: (text: string) => void;
};

/** The tables, and beside them the first rows of one. */
export function BiExplorerView({ preview, onPreviewChange, onInsertTable }: Props) {
  const { previewTable } = useBiQuery();
  const latest = useLatestReply();

  async function show(table: string) {
    // Goes out before the request, so that the rows of the previous table do not stand under the
    // new name.
    onPreviewChange({ table, reply: null });
    const reply = await latest.run(() => previewTable(table, 100));
    if (!reply) return;
    // A failed reply is not handed to the parent, so the preview keeps the name with a null reply.
    if (!reply.success) {
      notice.error(reply.error || 'Erro ao carregar preview');
      return;
    }
    onPreviewChange({ table, reply });
    notice.success(`Mostrando ${reply.data?.length ?? 0} registros de ${table}`);
  }

  return (
    <main className={styles.panes}>
      <BiTableExplorer onPreview={show} onInsertTable={onInsertTable} />
      <section className={styles.preview} aria-label="Preview" aria-busy={latest.isRunning}>
        {preview ? (
          <>
            <h2>Preview: {preview.table}</h2>
            {preview.reply ? (
              <>
                <Text c="dimmed">{preview.reply.data?.length ?? 0} registros</Text>
                <BiResultsTable data={preview.reply.data} columns={preview.reply.columns} height="64vh" />
              </>
            ) : (
              <Text c="dimmed">
                {latest.error ??
                  // Left and opened again, the page still has the name, but nothing is on its way.
                  (latest.isRunning ? 'Carregando...' : 'Selecione uma tabela para ver o preview')}
              </Text>
            )}
          </>
        ) : (
          <Text c="dimmed" ta="center" m="auto">
            Selecione uma tabela para ver o preview
          </Text>
        )}
      </section>
    </main>
  );
}
