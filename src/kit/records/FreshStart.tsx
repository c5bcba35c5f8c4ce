import type { ComponentProps } from 'react';
import { QueryState } from '../lists/QueryState';
import { useFreshStart } from './useFreshStart';

/** `QueryState` around a form: see `useFreshStart`. A `key` of the record begins another one anew. */
export const FreshStart = <Data,>({ query, ...state }: ComponentProps<typeof QueryState<Data>>) => (
  <QueryState {...state} query={useFreshStart<Data, typeof query>(query)} />
);
