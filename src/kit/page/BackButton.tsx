import { ActionIcon } from '@mantine/core';
import { IconArrowLeft } from '@tabler/icons-react';
import { Link, useNavigate } from 'react-router';
import { isPreviousPage } from '../dialogs/backButton';

type Props = { back: string | (() => void); className?: string };

export function BackButton({ back, className }: Props) {
  const navigate = useNavigate();
  const icon = <IconArrowLeft size={22} aria-hidden />;
  return typeof back === 'string' ? (
    <ActionIcon
      component={Link}
      to={back}
      onClick={(event) => {
        // The link itself opens new windows, and the page above one that was opened directly.
        if (event.ctrlKey || event.metaKey || event.shiftKey || !isPreviousPage(back)) return;
        event.preventDefault();
        navigate(-1);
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
