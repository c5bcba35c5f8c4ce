import { Alert, Button } from '@mantine/core';
import { IconCloudOff } from '@tabler/icons-react';
import type { QueryLike } from '@/shared/queryLike';

type Props = {
  /** What is missing, as the beginning of a sentence: "Os nomes dos vendedores". */
  what: string;
  queries: readonly QueryLike<unknown>[];
};

/** For what completes a list: it stands without these reads, but must not look as if there were nothing to add. */
export function UnreadNote({ what, queries }: Props) {
  const failed = queries.filter(({ data, isError }) => isError && data === undefined);
  if (failed.length === 0) return null;
  return (
    <Alert color="yellow" icon={<IconCloudOff size={20} aria-hidden />} role="status">
      {what} não puderam ser carregados.{' '}
      <Button
        variant="subtle"
        size="compact-md"
        loading={failed.some(({ fetchStatus }) => fetchStatus === 'fetching')}
        onClick={() => {
          for (const query of failed) void query.refetch();
        }}
      >
        Tentar novamente
      </Button>
    </Alert>
  );
}
