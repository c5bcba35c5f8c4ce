/*
 * Frames the trade pages with a title, a way back and links to the clients, the hub and, for
 * administrators, the settings. If the page supplies leave, both the back control and the links go
 * through it instead of navigating directly, which gives a page with unsaved work the chance to
 * step in. The remaining props, children among them, are passed on to PageFrame unchanged.
 */
import { ActionIcon, Tooltip } from '@mantine/core';
import { IconBuildingStore, IconHome, IconSettings } from '@tabler/icons-react';
import type { ReactNode } from 'react';
import { Link, useLocation } from 'react-router';
import { PageFrame } from '@/kit/page/PageFrame';
import { useTradeRole } from '../data/promotores';

type Props = {
  title?: string;
  subtitle?: string;
  back?: string;
  /** The way out of a page with unsaved work; without an address it leads back. */
  leave?: (to?: string) => void;
  /** Stays in reach under the title. */
  search?: ReactNode;
  children: ReactNode;
};

/** Promoters work in a frame of their own, without the salesperson's menus. */
export function TradeLayout({ title = 'Trade Marketing', back = '/', leave, ...frame }: Props) {
  const { isAdmin } = useTradeRole();
  // The back handler is wrapped so that leave is called without an argument; anything the frame
  // passes to it would otherwise be taken for an address.
  return (
    <PageFrame
      {...frame}
      title={title}
      back={leave ? () => leave() : back}
      narrow
      actions={
        <>
          <HeadLink
            label="Clientes"
            to="/trade/clientes"
            leave={leave}
            icon={<IconBuildingStore size={20} aria-hidden />}
          />
          <HeadLink label="Hub" to="/trade" leave={leave} icon={<IconHome size={20} aria-hidden />} />
          {isAdmin && (
            <HeadLink
              label="Configurações"
              to="/trade/configuracoes"
              leave={leave}
              icon={<IconSettings size={20} aria-hidden />}
            />
          )}
        </>
      }
    />
  );
}

type HeadLinkProps = Pick<Props, 'leave'> & { label: string; to: string; icon: ReactNode };

function HeadLink({ label, to, leave, icon }: HeadLinkProps) {
  // Compares the whole path, so on /trade/clientes the link to /trade is not marked as current
  // too.
  const isCurrent = useLocation().pathname === to;
  return (
    <Tooltip label={label}>
      <ActionIcon
        component={Link}
        to={to}
        onClick={(event) => {
          // Without leave the router link navigates as usual. Otherwise preventDefault holds the
          // router back, and leave receives the target and decides when to go there.
          if (!leave) return;
          event.preventDefault();
          leave(to);
        }}
        size={40}
        variant={isCurrent ? 'light' : 'subtle'}
        aria-label={label}
        aria-current={isCurrent ? 'page' : undefined}
      >
        {icon}
      </ActionIcon>
    </Tooltip>
  );
}
