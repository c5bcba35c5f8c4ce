/*
 * Decides which buttons a customer gets and draws them, for the card and for the line. The rules
 * give the list of deeds; useDeeds joins each one to its looks, its handler and its busy state,
 * and the two exported components drop what does not belong in their place. What remains is split
 * into plain buttons and a menu behind three dots, which is used on phones. Changes to the
 * portfolio run through the shared customer desk, which also tells whose change is under way.
 */
import { Loader, Menu } from '@mantine/core';
import {
  IconDotsVertical,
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
import { type ComponentProps, useState } from 'react';
import { useNavigate } from 'react-router';
import { PageMenu } from '@/kit/dialogs/PageMenu';
import { clienteStatusKey } from '../rules/credit';
import { type Deed, deedsFor } from '../rules/deeds';
import styles from './ClienteCard.module.css';
import { useCustomerDesk } from './CustomerDialogs';
import type { ClienteCardProps } from './clienteCardProps';

type Look = { label: string; title: string; icon: TablerIcon; tone?: string };

/**
 * Typed as a full record, so a new deed does not compile until it has a look here and a handler in
 * useDeeds.
 */
const looks: Record<Deed, Look> = {
  order: { label: 'Pedido', title: 'Novo Pedido', icon: IconShoppingCart },
  link: { label: 'Vincular', title: 'Vincular', icon: IconUserPlus },
  linkSeller: { label: 'Vincular a Vendedor', title: 'Vincular a Vendedor', icon: IconUserPlus },
  bills: { label: 'Boletos', title: 'Boletos', icon: IconFileDollar },
  orders: { label: 'Listar', title: 'Listar Pedidos', icon: IconListDetails },
  health: { label: 'Saúde', title: 'Saúde', icon: IconHeartbeat },
  edit: { label: 'Editar', title: 'Editar', icon: IconEdit },
  move: { label: 'Realocar', title: 'Realocar', icon: IconSwitchHorizontal, tone: 'warning' },
  unlink: { label: 'Desvincular', title: 'Desvincular', icon: IconUserMinus, tone: 'danger' },
};

/** On a phone these stand behind the three dots: of a card, and of a line. */
const SELDOM_ON_CARD: readonly Deed[] = ['orders', 'health', 'move', 'unlink'];
const SELDOM_IN_LINE: readonly Deed[] = ['linkSeller', 'orders', 'edit', 'move', 'unlink'];

/**
 * While one of these runs for a customer, the whole group is locked for that customer, so a second
 * change cannot be started over the first.
 */
const CHANGES_PORTFOLIO: readonly Deed[] = ['link', 'linkSeller', 'move', 'unlink'];

/**
 * Busy shows a spinner, locked disables the button. They differ: during a change, unlink is both,
 * while move is locked without a spinner.
 */
type OfferedDeed = Look & {
  deed: Deed;
  onClick: () => void;
  isBusy: boolean;
  isLocked: boolean;
};

function useDeeds(props: ClienteCardProps): OfferedDeed[] {
  const { cliente, isVinculado = true } = props;
  const navigate = useNavigate();
  const { openDialog, link, unlink, changingId, isAdmin } = useCustomerDesk();
  // One id for the whole desk: the buttons of other customers stay usable while this one changes.
  const isChanging = changingId === cliente.id;
  // Linking and unlinking go to the desk at once, while linkSeller, move and edit open a dialog
  // first. The optional calls do nothing when the parent gave no callback.
  const run: Record<Deed, () => void> = {
    order: () => props.onCreateOrder?.(cliente),
    bills: () => props.onViewBoletos?.(cliente),
    orders: () => navigate(`/pedidos?cliente=${cliente.id}`),
    health: () => navigate(`/clientes/${cliente.id}/saude`),
    edit: () => openDialog('edit', cliente),
    link: () => link(cliente.id),
    linkSeller: () => openDialog('linkSeller', cliente),
    move: () => openDialog('move', cliente),
    unlink: () => unlink(cliente.id),
  };
  // Whether a callback was passed tells the rules if orders and bills can be offered at all, so a
  // parent turns these buttons on by giving the handler. A customer counts as linked unless told
  // otherwise.
  const deeds = deedsFor({
    statusKey: clienteStatusKey(cliente, props.hasBoletoVencido ?? false),
    isVinculado,
    isAdmin,
    showVinculoActions: props.showVinculoActions ?? false,
    hasOrder: props.onCreateOrder !== undefined,
    hasBills: props.onViewBoletos !== undefined,
  });
  // Overdue wins over open: a customer with both kinds of bills gets 'danger'. With neither, or
  // while nothing is known, the button has no tone.
  const billsTone = props.hasBoletoVencido ? 'danger' : props.hasBoletoAberto ? 'success' : undefined;
  // The tone must come after the spread of the looks, or the fixed look would overwrite the one
  // worked out for bills.
  return deeds.map((deed) => ({
    deed,
    ...looks[deed],
    tone: deed === 'bills' ? billsTone : looks[deed].tone,
    onClick: run[deed],
    isBusy: isChanging && (deed === 'link' || deed === 'unlink'),
    isLocked: isChanging && CHANGES_PORTFOLIO.includes(deed),
  }));
}

/** A plain button: a list draws dozens of them with every letter of a search. */
function DeedButton({ offered, withLabel }: { offered: OfferedDeed; withLabel?: boolean }) {
  // With a label the visible text names the button. Without one the title also becomes the
  // aria-label, since the icon is hidden from screen readers.
  const { deed, label, title, icon: Icon, tone, onClick, isBusy, isLocked } = offered;
  return (
    <button
      type="button"
      className={styles.deed}
      data-deed={deed}
      data-tone={tone}
      title={title}
      aria-label={withLabel ? undefined : title}
      disabled={isLocked}
      onClick={onClick}
    >
      {isBusy ? <Loader size={17} /> : <Icon size={withLabel ? 17 : 20} aria-hidden />}
      {withLabel && label}
    </button>
  );
}

type DeedsProps = {
  clienteId: string;
  deeds: readonly OfferedDeed[];
  seldom: readonly Deed[];
  withLabels?: boolean;
};

/**
 * Each deed lands in exactly one place, as both filters test the same list in opposite ways. An
 * empty seldom list makes everything a button and leaves the menu with nothing to show.
 */
const Deeds = ({ clienteId, deeds, seldom, withLabels }: DeedsProps) => (
  <>
    {deeds
      .filter(({ deed }) => !seldom.includes(deed))
      .map((offered) => (
        <DeedButton key={offered.deed} offered={offered} withLabel={withLabels} />
      ))}
    <SeldomDeeds clienteId={clienteId} deeds={deeds.filter(({ deed }) => seldom.includes(deed))} />
  </>
);

/** The menu adds a class of its own to the button that opens it. */
const ThreeDots = ({ className = '', ...props }: ComponentProps<'button'>) => (
  <button
    type="button"
    className={`${styles.deed} ${className}`}
    data-deed="more"
    aria-label="Mais ações"
    {...props}
  >
    <IconDotsVertical size={20} aria-hidden />
  </button>
);

/**
 * The menu itself is made at the first tap: most cards are only looked at. It is one customer's: in a search the card
 * goes on to the next.
 */
function SeldomDeeds({ clienteId, deeds }: Pick<DeedsProps, 'clienteId' | 'deeds'>) {
  // Null until the first tap. Afterwards it remembers whose menu it is, so the state outlives
  // closing but not a change of customer.
  const [menu, setMenu] = useState<{ clienteId: string; isOpen: boolean } | null>(null);
  const setIsOpen = (isOpen: boolean) => setMenu({ clienteId, isOpen });
  if (deeds.length === 0) return null;
  // Tapped for A, the state is A and open; closed, it is A and not open, and the menu stays
  // mounted. When the card moves on to B the ids differ, so the plain button is back and A's open
  // menu does not appear over B.
  if (menu?.clienteId !== clienteId)
    return <ThreeDots aria-haspopup="menu" onClick={() => setIsOpen(true)} />;
  return (
    <PageMenu position="bottom-end" opened={menu.isOpen} onChange={setIsOpen}>
      <Menu.Target>
        <ThreeDots />
      </Menu.Target>
      <Menu.Dropdown>
        {deeds.map(({ deed, label, icon: Icon, onClick, isLocked }) => (
          <Menu.Item
            key={deed}
            color={deed === 'unlink' ? 'red' : undefined}
            leftSection={<Icon size={18} aria-hidden />}
            disabled={isLocked}
            onClick={onClick}
          >
            {deed === 'orders' ? 'Listar pedidos' : label}
          </Menu.Item>
        ))}
      </Menu.Dropdown>
    </PageMenu>
  );
}

/** The buttons at the foot of a card: words on a desk, signs and a menu on a phone. */
export function ClienteCardDeeds(props: ClienteCardProps) {
  const { isPhone } = useCustomerDesk();
  // A card offers no change into a portfolio: that is for the lines of the list.
  const deeds = useDeeds(props).filter(({ deed }) => deed !== 'link' && deed !== 'linkSeller');
  // On a phone, orders, health, move and unlink go behind the dots, and the other offered deeds
  // stay as signs. On a desk nothing is seldom and the buttons carry words.
  return (
    <div className={styles.deeds}>
      <Deeds
        clienteId={props.cliente.id}
        deeds={deeds}
        seldom={isPhone ? SELDOM_ON_CARD : []}
        withLabels={!isPhone}
      />
    </div>
  );
}

/** The same as signs alone, for one line of a list. */
export function ClienteRowDeeds(props: ClienteCardProps) {
  const { isPhone } = useCustomerDesk();
  // Health has no button in a line, on a phone or on a desk.
  const deeds = useDeeds(props).filter(({ deed }) => deed !== 'health');
  return (
    <div className={styles.rowDeeds}>
      <Deeds clienteId={props.cliente.id} deeds={deeds} seldom={isPhone ? SELDOM_IN_LINE : []} />
    </div>
  );
}
