/*
 * Draws a help button whose popover shows a title, a description, an optional list and an optional
 * tip. One boolean holds whether it is open: the button's events raise and lower it, while the
 * popover's own `onChange` can only lower it.
 */
import { ActionIcon, Popover } from '@mantine/core';
import { useDisclosure } from '@mantine/hooks';
import { IconHelpCircle } from '@tabler/icons-react';
import styles from './LeadershipHelpPopover.module.css';

/**
 * Each of `items` serves as its own React key, so the strings in one list have to differ.
 */
export type LeadershipHelp = { title: string; description: string; items?: readonly string[]; tip?: string };

/** What a page is for. Opens by pointing, by focus and, on a touch screen, by a tap. */
export function LeadershipHelpPopover({ title, description, items = [], tip }: LeadershipHelp) {
  // A tap can bring focus and then a click. Both call `open`, which leaves an open popover open; a
  // toggle on click would close what focus had just opened.
  const [opened, { open, close }] = useDisclosure(false);
  return (
    <Popover opened={opened} onChange={(next) => !next && close()} position="bottom" width={300} withArrow>
      <Popover.Target>
        <ActionIcon
          className={styles.button}
          aria-label={`Ajuda: ${title}`}
          onMouseEnter={open}
          onMouseLeave={close}
          onFocus={open}
          onBlur={close}
          onClick={open}
        >
          <IconHelpCircle size={20} aria-hidden />
        </ActionIcon>
      </Popover.Target>
      <Popover.Dropdown className={styles.help} role="tooltip">
        <strong>{title}</strong>
        <p>{description}</p>
        {items.length > 0 && (
          <ul>
            {items.map((item) => (
              <li key={item}>{item}</li>
            ))}
          </ul>
        )}
        {tip && <p className={styles.tip}>💡 {tip}</p>}
      </Popover.Dropdown>
    </Popover>
  );
}
