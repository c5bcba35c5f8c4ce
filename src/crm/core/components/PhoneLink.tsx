import { Anchor } from '@mantine/core';
import { formatCrmPhone, normalizeCrmPhone, realPhone } from '../rules/fields';

/** A number to read and to call; nothing where none is known. */
export function PhoneLink({ phone }: { phone: string | null | undefined }) {
  const real = realPhone(phone);
  if (!real) return null;
  return (
    <Anchor
      href={`tel:+${normalizeCrmPhone(real).replace('+', '')}`}
      inherit
      style={{ whiteSpace: 'nowrap' }}
      onClick={(event) => event.stopPropagation()}
    >
      {formatCrmPhone(real)}
    </Anchor>
  );
}
