import { deleteRow, type Id, insertRow, type TableWithId, updateRow } from '@/backend/rowWrites';
import type { Insert, Update } from '@/backend/types';
import { useWrite } from '@/backend/useWrite';
import type { TitledNotice } from '@/shared/notices';
import { useTenant } from './TenantProvider';

type Told = { success: string | TitledNotice; failure: string };
type Texts = { create: Told; update: Told; remove: Told };

/**
 * Create, change and delete for any table with an id, with its notices; `RecordDialog` takes the result whole. With
 * `retireRow` what others use is only switched off.
 */
export function tableWrites<T extends TableWithId>(
  table: T,
  texts: Texts,
  remove: (table: T, id: Id<T>) => Promise<void> = deleteRow,
) {
  const told = ({ success, failure }: Told) => ({
    success: typeof success === 'string' ? { title: success } : success,
    failureTitle: failure,
    changes: [table],
  });
  return {
    useCreate() {
      const { tenantId, withTenant } = useTenant();
      return useWrite({
        ...told(texts.create),
        // Who buys for a customer is no member of the company: the backend knows which one it is.
        write: (record: Insert<T> & { id: Id<T> }) =>
          insertRow(table, (tenantId ? withTenant(record) : record) as never),
      });
    },
    useUpdate: () =>
      useWrite({
        ...told(texts.update),
        write: ({ id, ...changes }: Update<T> & { id: Id<T> }) =>
          updateRow(table, id as Id<T>, changes as Update<T>),
      }),
    useDelete: () =>
      useWrite({
        ...told(texts.remove),
        write: (id: Id<T>) => remove(table, id),
      }),
  };
}
