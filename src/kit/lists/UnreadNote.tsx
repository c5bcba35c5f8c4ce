import { Alert, Button } from '@mantine/core';
import { IconCloudOff } from '@tabler/icons-react';
import type { ReactNode } from 'react';
import type { QueryLike } from '@/shared/queryLike';
import { useTold } from './toldFailures';

type Props = {
  /** What is missing, as the beginning of a sentence: "Os nomes dos vendedores". */
  what: string;
  queries: readonly QueryLike<unknown>[];
};

/** For what completes a list: it stands without these reads, but must not look as if there were nothing to add. */
export function UnreadNote({ what, queries }: Props) {
  const failed = queries.filter(({ data, isError }) => isError && data === undefined);
  useTold(failed);
  if (failed.length === 0) return null;
  return (
    <UnreadAlert
      isAsking={failed.some(({ fetchStatus }) => fetchStatus === 'fetching')}
      onAsk={() => {
        for (const query of failed) void query.refetch();
      }}
    >
      {what} não puderam ser carregados.
    </UnreadAlert>
  );
}

type AlertProps = { isAsking: boolean; onAsk: () => void; children: ReactNode };

export const UnreadAlert = ({ isAsking, onAsk, children }: AlertProps) => (
  <Alert color="yellow" icon={<IconCloudOff size={20} aria-hidden />} role="status">
    {children}{' '}
    <Button variant="subtle" size="compact-md" loading={isAsking} onClick={onAsk}>
      Tentar novamente
    </Button>
  </Alert>
);
