/*
 * Draws the back arrow as a real link for an address, or as a plain button for a callback. A plain
 * click on the link becomes a step back in the history when the previous page is that address;
 * otherwise the link navigates by itself.
 */
import { ActionIcon } from '@mantine/core';
import { IconArrowLeft } from '@tabler/icons-react';
import { Link } from 'react-router';
import { isPreviousPage, useLeavePage } from '../dialogs/backButton';
import { mayLeave } from '../dialogs/mayLeave';

type Props = { back: string | (() => void); className?: string };

export function BackButton({ back, className }: Props) {
  const leavePage = useLeavePage();
  const icon = <IconArrowLeft size={22} aria-hidden />;
  return typeof back === 'string' ? (
    <ActionIcon
      component={Link}
      to={back}
      onClick={(event) => {
        // The link itself opens new windows, and the page above one that was opened directly.
        if (event.ctrlKey || event.metaKey || event.shiftKey || !isPreviousPage(back)) return;
        // Must come before the wait for `mayLeave`: the link checks it as soon as this handler
        // returns.
        event.preventDefault();
        void mayLeave().then((isLeaving) => void (isLeaving && leavePage(back)));
      }}
      aria-label="Voltar"
      className={className}
    >
      {icon}
    </ActionIcon>
  ) : (
    <ActionIcon onClick={back} aria-label="Voltar" className={className}>
      {icon}
    </ActionIcon>
  );
}
