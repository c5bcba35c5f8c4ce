/** What lists, fields and pickers need of a query; every result of `useQuery` fits. */
export type QueryLike<Data> = {
  data: Data | undefined;
  isError: boolean;
  error: unknown;
  isFetching: boolean;
  fetchStatus: 'fetching' | 'paused' | 'idle';
  dataUpdatedAt: number;
  errorUpdatedAt?: number;
  refetch: (options?: { cancelRefetch?: boolean }) => unknown;
};

/** The server was asked again since it gave this, and did not answer. */
export const isCopy = ({
  dataUpdatedAt,
  errorUpdatedAt = 0,
}: Pick<QueryLike<unknown>, 'dataUpdatedAt' | 'errorUpdatedAt'>) =>
  dataUpdatedAt > 0 && errorUpdatedAt > dataUpdatedAt;

/** For a dialog that opens on a row of a list: somebody else may have changed it since the list was read. */
export function readAnew({ refetch }: Pick<QueryLike<unknown>, 'refetch'>) {
  void refetch({ cancelRefetch: false });
}
