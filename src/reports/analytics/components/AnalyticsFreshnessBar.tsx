import { Button } from '@mantine/core';
import { IconRefresh } from '@tabler/icons-react';
import { useQueryClient } from '@tanstack/react-query';
import { useEffect, useState } from 'react';
import { refreshTables } from '@/backend/queries';
import { QueryState, SkeletonRows } from '@/kit/lists/QueryState';
import parts from '@/kit/look/parts.module.css';
import { formatDateTime } from '@/shared/dates';
import { useAnalyticsMoment, useRefreshAnalytics } from '../data/snapshots';

/** The backend tells nobody when it is done, and a large company takes a while. */
const LONGEST_WAIT_MS = 60_000;

/** Tells how old the analyses are, and has them made anew. */
export function AnalyticsFreshnessBar() {
  const queryClient = useQueryClient();
  const refresh = useRefreshAnalytics();
  /** The moment that stood here when new analyses were asked for; undefined while none are awaited. */
  const [earlier, setEarlier] = useState<string | null>();
  const isAwaited = earlier !== undefined;
  const analysed = useAnalyticsMoment(isAwaited);
  const { data: moment } = analysed;

  useEffect(() => {
    if (!isAwaited) return;
    if (moment !== earlier) {
      setEarlier(undefined);
      void refreshTables(queryClient, 'analytics_snapshot');
      return;
    }
    const timer = setTimeout(() => setEarlier(undefined), LONGEST_WAIT_MS);
    return () => clearTimeout(timer);
  }, [isAwaited, moment, earlier, queryClient]);

  return (
    <QueryState query={analysed} loading={<SkeletonRows count={1} height={44} />}>
      {(known) => (
        <div className={parts.toolbar} data-spread>
          <div>
            Análises atualizadas em: <strong>{formatDateTime(known) || 'ainda não calculado'}</strong>
            <p className={parts.quiet}>
              O período escolhido no alto não as muda: RFM e Curva ABC contam os últimos 12 meses.
            </p>
          </div>
          <Button
            variant="default"
            leftSection={<IconRefresh size={18} aria-hidden />}
            loading={refresh.isPending}
            onClick={() => refresh.mutate(undefined, { onSuccess: () => setEarlier(known) })}
          >
            {refresh.isPending ? 'Atualizando...' : 'Atualizar agora'}
          </Button>
        </div>
      )}
    </QueryState>
  );
}
