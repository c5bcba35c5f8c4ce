import type { UseQueryResult } from '@tanstack/react-query';

/**
 * For editors that write back all they show: what an earlier read left on the device does not count, since
 * somebody else may have changed it in the meantime.
 */
export const storedNow = <Data>(query: UseQueryResult<Data>) => ({
  ...query,
  data: query.isFetching || query.isError ? undefined : query.data,
});
