import type { ComponentProps } from 'react';
import { RecordDialog } from './RecordDialog';

type RecordProps<Values extends object> = ComponentProps<typeof RecordDialog<Values>>;

type Props<Values extends object, Stored extends Partial<Values>> = Omit<
  RecordProps<Values>,
  'save' | 'stored'
> & {
  stored: Stored | null | undefined;
  /** Creates the record, or changes the stored one: `useSave` of `masterWrites`. */
  useSave: (stored: Stored | null | undefined) => RecordProps<Values>['save'];
};

/** Creates or edits one row of a table of master data. */
export function MasterDialog<Values extends object, Stored extends Partial<Values>>({
  useSave,
  ...dialog
}: Props<Values, Stored>) {
  return <RecordDialog {...dialog} save={useSave(dialog.stored)} />;
}
