import { ActionIcon } from '@mantine/core';
import { IconSearch } from '@tabler/icons-react';
import { useState } from 'react';

type Props = { title: string; onLookup: () => Promise<void> };

/** Stands inside a field and fills others from it; one question at a time. */
export function LookupButton({ title, onLookup }: Props) {
  const [isBusy, setIsBusy] = useState(false);
  async function handleClick() {
    setIsBusy(true);
    await onLookup().finally(() => setIsBusy(false));
  }
  return (
    <ActionIcon
      size={38}
      variant="light"
      color="accent"
      title={title}
      aria-label={title}
      loading={isBusy}
      onClick={handleClick}
    >
      <IconSearch size={19} aria-hidden />
    </ActionIcon>
  );
}
