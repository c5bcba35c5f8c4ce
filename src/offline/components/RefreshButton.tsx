/*
 * Refetches the query it is given, and is disabled with a spinner while that query is fetching.
 */
import { Button, Loader } from '@mantine/core';
import { IconRefresh } from '@tabler/icons-react';

/**
 * Structural, so queries of different data types fit.
 */
type Props = { query: { isFetching: boolean; refetch: () => unknown } };

export const RefreshButton = ({ query: { isFetching, refetch } }: Props) => (
  <Button
    size="sm"
    px="sm"
    variant="default"
    disabled={isFetching}
    onClick={() => refetch()}
    leftSection={isFetching ? <Loader size={16} /> : <IconRefresh size={16} aria-hidden />}
  >
    Atualizar
  </Button>
);
