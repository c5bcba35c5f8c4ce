import { Anchor } from '@mantine/core';
import { webAddress } from '../rules/fields';

type Props = { address: string | null; label?: string };

/** Opens in a new window, and only what is an address of the web. */
export function WebLink({ address, label }: Props) {
  const safe = webAddress(address);
  return safe ? (
    <Anchor
      href={safe}
      target="_blank"
      rel="noopener noreferrer"
      inherit
      onClick={(event) => event.stopPropagation()}
    >
      {label ?? safe}
    </Anchor>
  ) : (
    address
  );
}
