/*
 * Frames the owner's pages about his shop with a header, tabs and the content of the page. The
 * shop is read once here and handed to the page through the children function. As long as there is
 * no shop to hand over, the content gives way to the state of the query or, once that has answered
 * with none, to an invitation to create one. The tabs follow the address and bring the open one
 * into view.
 */
import { Button } from '@mantine/core';
import {
  IconBuildingStore,
  IconClipboardList,
  IconDiscount2,
  IconLayoutDashboard,
  IconPackage,
  IconPercentage,
  IconSettings,
  IconTruckDelivery,
} from '@tabler/icons-react';
import { type ReactNode, useEffect, useRef } from 'react';
import { Link, NavLink, useLocation } from 'react-router';
import { MessageCard } from '@/kit/lists/MessageCard';
import { QueryState } from '@/kit/lists/QueryState';
import { BackButton } from '@/kit/page/BackButton';
import { PageFrame } from '@/kit/page/PageFrame';
import { PageSpinner } from '@/kit/page/PageSpinner';
import { shopAddress } from '../../rules/address';
import { useVitrine, type Vitrine } from '../data/vitrine';
import styles from './VitrineLayout.module.css';

/**
 * The address of the first entry is the beginning of all the others. That is why the links below
 * are matched with end; without it the Dashboard tab would be lit on every page.
 */
const vitrineNavItems = [
  { label: 'Dashboard', to: '/b2b/vitrine', Icon: IconLayoutDashboard },
  { label: 'Produtos', to: '/b2b/vitrine/produtos', Icon: IconPackage },
  { label: 'Outros Fornecedores', to: '/b2b/vitrine/produtos-externos', Icon: IconTruckDelivery },
  { label: 'Markup', to: '/b2b/vitrine/markup', Icon: IconPercentage },
  { label: 'Promoções', to: '/b2b/vitrine/promocoes', Icon: IconDiscount2 },
  { label: 'Pedidos B2C', to: '/b2b/vitrine/pedidos', Icon: IconClipboardList },
  { label: 'Configurações', to: '/b2b/vitrine/configuracoes', Icon: IconSettings },
] as const;

type Props = {
  /** In place of the invitation to make a shop. */
  withoutShop?: ReactNode;
  /**
   * Called only with a shop that is there, so pages need not deal with loading, failure or a
   * missing shop.
   */
  children: (vitrine: Vitrine) => ReactNode;
};

/** Every page on which a customer looks after his shop: its name, the way to its other pages, and the shop itself. */
export function VitrineLayout({ withoutShop, children }: Props) {
  const query = useVitrine();
  // Looked at before the state of the query: a shop already at hand stays on the screen while it
  // is being read again. The link to the shop further down appears only while it is active.
  const vitrine = query.data;
  return (
    <div className={styles.page}>
      <header className={styles.header}>
        <div className={styles.band}>
          <BackButton back="/b2b" />
          <IconBuildingStore size={22} className={styles.icon} aria-hidden />
          <b className={styles.name}>{vitrine?.nome_loja || 'Vitrine Digital'}</b>
          {vitrine?.ativo && (
            <a
              className={styles.visit}
              href={shopAddress(vitrine.slug)}
              target="_blank"
              rel="noopener noreferrer"
            >
              Ver loja →
            </a>
          )}
        </div>
        <Tabs />
      </header>
      {vitrine ? (
        children(vitrine)
      ) : (
        <PageFrame>
          <QueryState query={query} loading={<PageSpinner />}>
            {() => withoutShop ?? <NoShop />}
          </QueryState>
        </PageFrame>
      )}
    </div>
  );
}

function Tabs() {
  const { pathname } = useLocation();
  const list = useRef<HTMLElement>(null);

  // On a phone the open page may stand outside of the row, and nothing would tell where one is.
  // biome-ignore lint/correctness/useExhaustiveDependencies: another address lights another tab
  useEffect(() => {
    // The effect runs after the nav has been put into the page, so the ref is filled.
    const row = list.current!;
    // NavLink sets this attribute on the link of the open page. An address that has no tab finds
    // nothing, and the row stays where it is.
    const tab = row.querySelector<HTMLElement>('[aria-current="page"]');
    // Puts the middle of the tab in the middle of the row. A tab 100 wide at 500, in a row 300
    // wide, gives 500 - (300 - 100) / 2 = 400. Near either end the browser limits the value to
    // what can be scrolled.
    if (tab) row.scrollLeft = tab.offsetLeft - (row.clientWidth - tab.offsetWidth) / 2;
  }, [pathname]);

  return (
    <nav ref={list} className={styles.tabs} aria-label="Vitrine">
      {vitrineNavItems.map(({ label, to, Icon }) => (
        <NavLink key={to} to={to} end className={styles.tab}>
          <Icon size={18} aria-hidden />
          {label}
        </NavLink>
      ))}
    </nav>
  );
}

const NoShop = () => (
  <MessageCard
    icon={IconBuildingStore}
    title="Vitrine não encontrada"
    text="Crie a sua loja online em 3 passos."
    actions={
      <Button component={Link} to="/b2b/vitrine/setup">
        Criar vitrine
      </Button>
    }
  />
);
