import { ActionIcon, Tooltip } from '@mantine/core';
import { IconBuildingStore, IconHome, IconSettings } from '@tabler/icons-react';
import type { ReactNode } from 'react';
import { Link, useLocation } from 'react-router';
import { PageFrame } from '@/kit/page/PageFrame';
import { useCurrentPromotor } from '../data/promotores';

type Props = {
  title?: string;
  subtitle?: string;
  back?: string | (() => void);
  /** Stays in reach under the title. */
  search?: ReactNode;
  children: ReactNode;
};

/** Promoters work in a frame of their own, without the salesperson's menus. */
export function TradeLayout({ title = 'Trade Marketing', back = '/', ...frame }: Props) {
  const promotor = useCurrentPromotor();
  return (
    <PageFrame
      {...frame}
      title={title}
      back={back}
      narrow
      actions={
        <>
          <HeadLink
            label="Clientes"
            to="/trade/clientes"
            icon={<IconBuildingStore size={20} aria-hidden />}
          />
          <HeadLink label="Hub" to="/trade" icon={<IconHome size={20} aria-hidden />} />
          {promotor.data === null && (
            <HeadLink
              label="Configurações"
              to="/trade/configuracoes"
              icon={<IconSettings size={20} aria-hidden />}
            />
          )}
        </>
      }
    />
  );
}

function HeadLink({ label, to, icon }: { label: string; to: string; icon: ReactNode }) {
  const isCurrent = useLocation().pathname === to;
  return (
    <Tooltip label={label}>
      <ActionIcon
        component={Link}
        to={to}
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
