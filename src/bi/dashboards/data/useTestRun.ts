import { notice } from '@/shared/notices';
import { useBiQuery } from '@/sql/data/useBiQuery';
import { useLatestReply } from '@/sql/data/useLatestReply';
import { type BiQueryReply, columnsOf } from '@/sql/rules/biReply';

/** Tries out a query that a dialog will store, and keeps what it answered. */
export function useTestRun() {
  const { executeQuery } = useBiQuery();
  const { run, ...latest } = useLatestReply();
  async function test(sql: string, { missing, found }: { missing: string; found: string }) {
    if (!sql.trim()) {
      notice.error(missing);
      return null;
    }
    const reply = await run(() => executeQuery(sql));
    if (reply?.success) notice.success(`${reply.data?.length ?? 0} ${found}`);
    else if (reply) notice.error(reply.error || 'Erro ao executar query');
    return reply?.success ? reply : null;
  }
  /** Says nothing: for a query that was stored earlier. */
  const look = (sql: string): Promise<BiQueryReply | null> => run(() => executeQuery(sql));
  const columns = latest.reply ? columnsOf(latest.reply).filter((name) => name.trim()) : [];
  return { ...latest, columns, test, look };
}
