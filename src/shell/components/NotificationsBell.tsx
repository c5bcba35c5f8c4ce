/*
 * Shows a bell with the number of unread notifications and, in a popover, the list of them. The
 * rows and the unread count come from one query, so badge, label and list agree. Clicking an
 * unread row marks it as read, and the button in the head marks them all; both writes declare the
 * table that the query reads as changed, and no local copy of the read state is kept here.
 */
import { ActionIcon, Button, Popover } from '@mantine/core';
import { IconBell, IconBellOff } from '@tabler/icons-react';
import { useState } from 'react';
import { usePopoverLayer } from '@/kit/dialogs/layers';
import { QueryState } from '@/kit/lists/QueryState';
import { formatAge } from '@/shared/dates';
import { useMarkAllNotificacoesLidas, useMarkNotificacaoLida, useNotificacoes } from '../data/notificacoes';
import { CountBadge } from './CountBadge';
import styles from './NotificationsBell.module.css';

export function NotificationsBell() {
  // The popover is controlled: the bell toggles this value, and `onChange` brings back the
  // closings that the popover starts itself, such as Escape or a click outside. Without it those
  // would have no effect.
  const [opened, setOpened] = useState(false);
  // Spread before the other props of the popover, so the ones written out there win over a prop of
  // the same name.
  const layer = usePopoverLayer();
  const notificacoes = useNotificacoes();
  const { naoLidas } = notificacoes;
  // Called only for a row that is still unread; a click on a read one writes nothing.
  const markRead = useMarkNotificacaoLida();
  const markAllRead = useMarkAllNotificacoesLidas();
  // The label replaces the button's content for assistive technology, so the number on the badge
  // has to be repeated in it: with 3 unread it reads "Notificações: 3 não lidas", with 0 just
  // "Notificações".
  const label = naoLidas > 0 ? `Notificações: ${naoLidas} não lidas` : 'Notificações';
  return (
    <Popover
      {...layer}
      opened={opened}
      onChange={setOpened}
      position="bottom-end"
      width="min(24rem, calc(100vw - 1rem))"
      trapFocus
    >
      <Popover.Target>
        <ActionIcon onClick={() => setOpened(!opened)} aria-label={label} className={styles.bell}>
          <IconBell size={22} stroke={1.7} aria-hidden />
          <CountBadge count={naoLidas} />
        </ActionIcon>
      </Popover.Target>
      <Popover.Dropdown p={0}>
        <div className={styles.head}>
          <h2>Notificações</h2>
          {naoLidas > 0 && (
            <Button
              size="compact-sm"
              variant="subtle"
              loading={markAllRead.isPending}
              onClick={() => markAllRead.mutate()}
            >
              Marcar todas como lidas
            </Button>
          )}
        </div>
        <div className={styles.list}>
          <QueryState query={notificacoes} empty={{ icon: IconBellOff, title: 'Nenhuma notificação' }}>
            {(rows) =>
              rows.map(({ id, titulo, mensagem, tipo, lida, created_at }) => (
                <button
                  key={id}
                  type="button"
                  className={styles.item}
                  data-unread={!lida || undefined}
                  data-kind={tipo ?? undefined}
                  onClick={() => !lida && markRead.mutate(id)}
                >
                  <strong>{titulo}</strong>
                  <span>{mensagem}</span>
                  <small>
                    {formatAge(created_at)}
                    {!lida && <span className="mantine-visually-hidden"> (não lida)</span>}
                  </small>
                </button>
              ))
            }
          </QueryState>
        </div>
      </Popover.Dropdown>
    </Popover>
  );
}
