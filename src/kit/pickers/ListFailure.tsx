import { Anchor } from '@mantine/core';
import { explainFailure } from '@/shared/errors';
import type { QueryLike } from '@/shared/queryLike';
import { useTold } from '../lists/toldFailures';

/** In place of the options that could not be read: an empty list would say that there are none. */
export function ListFailure({ query }: { query: QueryLike<unknown> }) {
  useTold([query]);
  return (
    <span role="alert">
      {query.fetchStatus === 'paused'
        ? 'Sem conexão: esta lista ainda não foi salva neste aparelho.'
        : `Não foi possível carregar esta lista. ${explainFailure(query.error)}`}{' '}
      <Anchor component="button" type="button" inherit onClick={() => query.refetch()}>
        Tentar novamente
      </Anchor>
    </span>
  );
}
