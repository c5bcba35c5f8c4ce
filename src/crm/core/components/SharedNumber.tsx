/*
 * Warns when another contact already has the number, comparing both sides in normalized form.
 */
import { Alert } from '@mantine/core';
import { useCrmContacts } from '../data/catalogs';
import { formatCrmPhone, NO_PHONE, normalizeCrmPhone } from '../rules/fields';

/** Two people may share a telephone; mostly it is one person, written down twice. */
export function SharedNumber({ phone, contactId }: { phone: string; contactId?: string }) {
  const contacts = useCrmContacts().data;
  const number = normalizeCrmPhone(phone);
  const other =
    number && number !== NO_PHONE
      ? contacts?.find((each) => each.id !== contactId && normalizeCrmPhone(each.phone) === number)
      : undefined;
  // The status region stays on the page even when empty, because screen readers announce a change
  // within a region more reliably than one that appears together with its text.
  return (
    <div role="status">
      {other && (
        <Alert color="yellow">
          O número {formatCrmPhone(number)} já está em Contatos{other.name && `: ${other.name}`}.
        </Alert>
      )}
    </div>
  );
}
