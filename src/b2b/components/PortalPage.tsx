/*
 * Frames the portal's pages with a header of links, and clears up after an order whose answer
 * never came. The header reads the company, the customer and the cart through hooks of its own, so
 * pages pass it nothing. On each page, the cart's unanswered id is looked up among the orders;
 * once that order is found, its items leave the cart and a notice says so.
 */
import {
  IconBuildingStore,
  IconClipboardList,
  IconLogout,
  IconShoppingBag,
  IconShoppingCart,
  IconWorld,
} from '@tabler/icons-react';
import { type ComponentProps, memo, useEffect } from 'react';
import { NavLink, useNavigate } from 'react-router';
import { useAuth } from '@/access/data/AuthProvider';
import { useEmpresaConfig } from '@/access/data/companySettings';
import { useModulos } from '@/access/data/useModulos';
import { OnScreen } from '@/backend/queries';
import { PageFrame } from '@/kit/page/PageFrame';
import { notice } from '@/shared/notices';
import header from '@/shell/components/AppHeader.module.css';
import { CountBadge } from '@/shell/components/CountBadge';
import { useB2BCart } from '../data/B2BCartProvider';
import { readCart, settleOrder } from '../data/cartStore';
import { useB2BCliente, useClienteId } from '../data/cliente';
import { useArrivedOrder } from '../data/orders';
import styles from './PortalPage.module.css';

/**
 * The first path is the beginning of the others, which is why the links are drawn with "end":
 * without it, the shop would be marked as current on every page. The cart's path is compared again
 * in the header to place the badge, so the two must change together.
 */
const links = [
  { to: '/b2b', label: 'Loja', Icon: IconShoppingBag },
  { to: '/b2b/pedidos', label: 'Meus Pedidos', Icon: IconClipboardList },
  { to: '/b2b/carrinho', label: 'Carrinho', Icon: IconShoppingCart },
] as const;
const ownShop = { to: '/b2b/vitrine', label: 'Minha Vitrine', Icon: IconWorld } as const;

/**
 * It takes no props, so memo keeps it from being drawn again along with the page; what redraws it
 * are the hooks it calls.
 */
const B2BHeader = memo(function B2BHeader() {
  const { signOut } = useAuth();
  const navigate = useNavigate();
  const company = useEmpresaConfig().data;
  const cliente = useB2BCliente(useClienteId()).data;
  const { vitrineDigitalPermitido } = useModulos();
  const units = useB2BCart().getItemCount();

  // The session ends before the page changes. If signOut rejects, the customer stays where he is.
  async function leave() {
    await signOut();
    await navigate('/auth');
  }

  return (
    <header className={header.header}>
      <div className={header.band}>
        <span className={styles.logo}>
          {company?.logo_url ? (
            <img src={company.logo_url} alt={company.nome_fantasia || 'Logo'} />
          ) : (
            <IconBuildingStore size={22} aria-hidden />
          )}
        </span>
        <div className={styles.names}>
          <b>{company?.nome_fantasia || 'Loja B2B'}</b>
          {cliente && <span>{cliente.nome_fantasia || cliente.razao_social}</span>}
        </div>
        <nav className={styles.links} aria-label="Portal">
          {(vitrineDigitalPermitido ? [...links, ownShop] : links).map(({ to, label, Icon }) => (
            <NavLink key={to} to={to} end className={styles.link}>
              <span className={styles.icon}>
                <Icon size={21} aria-hidden />
                {to === '/b2b/carrinho' && <CountBadge count={units} />}
              </span>
              <span className={styles.label}>{label}</span>
            </NavLink>
          ))}
        </nav>
        <button type="button" className={styles.link} onClick={() => void leave()}>
          <IconLogout size={21} aria-hidden />
          <span className={styles.label}>Sair</span>
        </button>
      </div>
    </header>
  );
});

/** An order whose answer was lost has left the cart as it was: the same goods must not be ordered twice. */
function useEmptiedByArrival() {
  const userId = useAuth().user?.id;
  const { unanswered } = useB2BCart();
  const order = useArrivedOrder(unanswered).data;
  useEffect(() => {
    // The ids are compared because only the order that this cart is waiting for may empty it.
    // Settling sets unanswered to null, so the next run of the effect ends here and the notice
    // isn't repeated.
    if (!userId || !unanswered || order?.id !== unanswered) return;
    // This must come before the notice, which reads the cart straight from the store to choose its
    // text. The cart of this render still holds the ordered items.
    settleOrder(userId, order.items);
    notice.success(`Seu pedido ${order.numero} já tinha chegado`, {
      description:
        readCart(userId).items.length > 0
          ? 'No carrinho ficou só o que você acrescentou depois.'
          : 'O carrinho foi esvaziado.',
    });
  }, [userId, unanswered, order]);
}

/** The frame of the portal's pages: customers have no other menu. */
export function PortalPage(frame: ComponentProps<typeof PageFrame>) {
  useEmptiedByArrival();
  return (
    <div className={styles.page}>
      <OnScreen value={false}>
        <B2BHeader />
      </OnScreen>
      <PageFrame {...frame} />
    </div>
  );
}
