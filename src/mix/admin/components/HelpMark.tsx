/*
 * Draws an info button that opens a popover with a title and a paragraph, followed by a list and a
 * closing sentence when they are given. The title doubles as the button's accessible name.
 */
import { ActionIcon, Popover } from '@mantine/core';
import { IconInfoCircle } from '@tabler/icons-react';
import { usePopoverLayer } from '@/kit/dialogs/layers';
import styles from './mixAdmin.module.css';

type Props = {
  title: string;
  text: string;
  listTitle?: string;
  /**
   * Each name is the React key of its row, so names within one list must differ. With no items the
   * list is left out.
   */
  items?: readonly (readonly [name: string, text: string])[];
  close?: string;
};

/** Tells what a section is for. */
export const HelpMark = ({ title, text, listTitle, items = [], close }: Props) => (
  <Popover width={320} withArrow shadow="md" {...usePopoverLayer()}>
    <Popover.Target>
      <ActionIcon aria-label={title} size="lg">
        <IconInfoCircle size={19} aria-hidden />
      </ActionIcon>
    </Popover.Target>
    <Popover.Dropdown className={styles.help}>
      <strong>{title}</strong>
      <p>{text}</p>
      {listTitle && <strong>{listTitle}</strong>}
      {items.length > 0 && (
        <ul>
          {items.map(([name, meaning]) => (
            <li key={name}>
              <b>{name}:</b> {meaning}
            </li>
          ))}
        </ul>
      )}
      {close && <p>{close}</p>}
    </Popover.Dropdown>
  </Popover>
);
