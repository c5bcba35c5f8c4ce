/*
 * Filters products by first letter through a button that opens an alphabet. The chosen letter
 * belongs to the parent; only whether the popover is open is kept here. The button shows the
 * current letter, or A-Z while there is none.
 */
import { Button, Popover, Stack, Text } from '@mantine/core';
import { memo, useState } from 'react';
import { usePopoverLayer } from '@/kit/dialogs/layers';
import { AlphabetPicker } from '@/kit/pickers/AlphabetPicker';

type Props = {
  /**
   * null stands for no filter.
   */
  letter: string | null;
  onChange: (letter: string | null) => void;
  /** The letters that have products, as one text. */
  available: string;
};

/** Opens the letters with which products begin. */
export const LetterButton = memo(function LetterButton({ letter, onChange, available }: Props) {
  const [opened, setOpened] = useState(false);

  const layer = usePopoverLayer();

  // Every choice closes the popover, the clearing ones included. Picking the current letter again
  // hands over null: with B active, B clears the filter and C replaces it.
  function choose(next: string | null) {
    onChange(next);
    setOpened(false);
  }

  // layer is spread first, so opened and onChange given here win over the same keys in it. The
  // text of available becomes a set of its characters: 'ABC' gives A, B and C.
  return (
    <Popover {...layer} opened={opened} onChange={setOpened} trapFocus>
      <Popover.Target>
        <Button
          h="calc(2.75rem * var(--mantine-scale))"
          miw={72}
          variant={letter ? 'outline' : 'default'}
          aria-label={letter ? `Letra ${letter}` : 'Filtrar por letra'}
          onClick={() => setOpened(!opened)}
        >
          {letter ?? 'A-Z'}
        </Button>
      </Popover.Target>
      <Popover.Dropdown>
        <Stack gap="xs">
          <Text fw={600}>Selecionar letra</Text>
          <AlphabetPicker
            value={letter}
            available={new Set(available)}
            onSelect={(next) => choose(next === letter ? null : next)}
          />
          <Text size="sm" c="dimmed">
            Letras destacadas possuem produtos
          </Text>
          {letter && (
            <Button variant="subtle" onClick={() => choose(null)}>
              Limpar filtro
            </Button>
          )}
        </Stack>
      </Popover.Dropdown>
    </Popover>
  );
});
