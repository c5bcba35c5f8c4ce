import { ActionIcon, Button } from '@mantine/core';
import {
  IconEdit,
  IconFileDollar,
  IconHeartbeat,
  IconListDetails,
  IconShoppingCart,
  IconSwitchHorizontal,
  IconUserMinus,
  IconUserPlus,
  type TablerIcon,
} from '@tabler/icons-react';
import { useNavigate } from 'react-router';
import { useIsAdmin } from '@/access/data/roles';
import { RowMenu } from '@/kit/RowMenu';
import { useIsPhone } from '@/kit/useIsPhone';
import { useDesvincularClienteTodos, useVincularCliente } from '../data/portfolioLinks';
import { clienteStatusKey } from '../rules/credit';
import { type Deed, deedsFor } from '../rules/deeds';
import styles from './ClienteCard.module.css';
import { useOpenCustomerDialog } from './CustomerDialogs';
import type { ClienteCardProps } from './clienteCardProps';

type Look = { label: string; title: string; icon: TablerIcon; color?: string };

const looks: Record<Deed, Look> = {
  order: { label: 'Pedido', title: 'Novo Pedido', icon: IconShoppingCart },
  link: { label: 'Vincular', title: 'Vincular', icon: IconUserPlus },
  linkSeller: { label: 'Vincular a Vendedor', title: 'Vincular a Vendedor', icon: IconUserPlus },
  bills: { label: 'Boletos', title: 'Boletos', icon: IconFileDollar },
  orders: { label: 'Listar', title: 'Listar Pedidos', icon: IconListDetails },
  health: { label: 'Saúde', title: 'Saúde', icon: IconHeartbeat },
  edit: { label: 'Editar', title: 'Editar', icon: IconEdit },
  move: { label: 'Realocar', title: 'Realocar', icon: IconSwitchHorizontal, color: 'yellow' },
  unlink: { label: 'Desvincular', title: 'Desvincular', icon: IconUserMinus, color: 'red' },
};

/** On a phone these stand behind the three dots. */
const SELDOM: readonly Deed[] = ['orders', 'health', 'move', 'unlink'];

function useDeeds(props: ClienteCardProps) {
  const { cliente, isVinculado = true } = props;
  const isAdmin = useIsAdmin().data === true;
  const navigate = useNavigate();
  const openDialog = useOpenCustomerDialog();
  const link = useVincularCliente();
  const unlink = useDesvincularClienteTodos();
  const isChanging = link.isPending || unlink.isPending;
  const run: Record<Deed, () => void> = {
    order: () => props.onCreateOrder?.(cliente),
    bills: () => props.onViewBoletos?.(cliente),
    orders: () => navigate(`/pedidos?cliente=${cliente.id}`),
    health: () => navigate(`/clientes/${cliente.id}/saude`),
    edit: () => openDialog('edit', cliente),
    link: () => link.mutate(cliente.id),
    linkSeller: () => openDialog('linkSeller', cliente),
    move: () => openDialog('move', cliente),
    unlink: () => unlink.mutate(cliente.id),
  };
  const deeds = deedsFor({
    statusKey: clienteStatusKey(cliente, props.hasBoletoVencido ?? false),
    isVinculado,
    isAdmin,
    showVinculoActions: props.showVinculoActions ?? false,
    hasOrder: props.onCreateOrder !== undefined,
    hasBills: props.onViewBoletos !== undefined,
  });
  const billsColor = props.hasBoletoVencido ? 'red' : props.hasBoletoAberto ? 'green' : undefined;
  return deeds.map((deed) => ({
    deed,
    ...looks[deed],
    color: deed === 'bills' ? billsColor : looks[deed].color,
    onClick: run[deed],
    disabled: isChanging && ['link', 'linkSeller', 'move', 'unlink'].includes(deed),
    loading: isChanging && (deed === 'link' || deed === 'unlink'),
  }));
}

/** The buttons at the foot of a card: words on a desk, signs and a menu on a phone. */
export function ClienteCardDeeds(props: ClienteCardProps) {
  const isPhone = useIsPhone();
  // A card offers no change into a portfolio: that is for the rows of the list.
  const deeds = useDeeds(props).filter(({ deed }) => deed !== 'link' && deed !== 'linkSeller');
  const isSeldom = ({ deed }: { deed: Deed }) => isPhone && SELDOM.includes(deed);
  const inMenu = deeds.filter(isSeldom);
  return (
    <div className={styles.deeds}>
      {deeds
        .filter((deed) => !isSeldom(deed))
        .map(({ deed, label, title, icon: Icon, color, ...button }) =>
          isPhone ? (
            <ActionIcon
              key={deed}
              variant={deed === 'order' ? 'filled' : 'default'}
              color={deed === 'order' ? 'accent' : undefined}
              c={deed === 'order' ? undefined : color}
              aria-label={label}
              title={title}
              {...button}
            >
              <Icon size={20} aria-hidden />
            </ActionIcon>
          ) : (
            <Button
              key={deed}
              size="sm"
              px="sm"
              variant={deed === 'order' ? 'light' : 'default'}
              c={color}
              leftSection={<Icon size={17} aria-hidden />}
              {...button}
            >
              {label}
            </Button>
          ),
        )}
      {inMenu.length > 0 && (
        <RowMenu
          label="Mais ações"
          items={inMenu.map(({ deed, label, icon, onClick }) => ({
            label: deed === 'orders' ? 'Listar pedidos' : label,
            icon,
            onClick,
            danger: deed === 'unlink',
          }))}
        />
      )}
    </div>
  );
}

/** The same as signs alone, for one line of a list. */
export const ClienteRowDeeds = (props: ClienteCardProps) => (
  <div className={styles.rowDeeds}>
    {useDeeds(props)
      .filter(({ deed }) => deed !== 'health')
      .map(({ deed, title, icon: Icon, color, label: _label, ...button }) => (
        <ActionIcon key={deed} size={40} c={color} title={title} aria-label={title} {...button}>
          <Icon size={19} aria-hidden />
        </ActionIcon>
      ))}
  </div>
);
