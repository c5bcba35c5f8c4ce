/*
 * Frames the storefront's pages with the shop's header, navigation and footer, and finds the shop
 * that the address names. StoreOfAddress reads the slug, waits for the query and passes the shop
 * to its children function, which can hand it on to LojaLayout. The layout sets the colour scheme
 * and accent on the document's root element, outside its own tree, and undoes this when it goes.
 * The cart count comes from the caller, as the layout does not read the cart itself.
 */
import { IconBuildingStore, IconHome, IconReceipt, IconShoppingCart } from '@tabler/icons-react';
import { type CSSProperties, type ReactNode, useLayoutEffect } from 'react';
import { Link, useParams } from 'react-router';
import { MessageScreen } from '@/kit/lists/MessageCard';
import { QueryState } from '@/kit/lists/QueryState';
import { UnreadReads } from '@/kit/lists/UnreadReads';
import { PageSpinner } from '@/kit/page/PageSpinner';
import { storedCustomer } from '../data/account';
import type { Store } from '../data/shopRows';
import { useLojaBySlug } from '../data/store';
import { isReadableOn } from '../rules/readable';
import styles from './LojaLayout.module.css';

type Props = { store: Store; totalCarrinho?: number; narrow?: boolean; children: ReactNode };

/** The page wears the shop's colour and theme, dialogs and notices included. */
function useShopLook({ cor_primaria, tema }: Store) {
  // A layout effect runs before the browser paints, so the page is not first seen in the look it
  // had before.
  useLayoutEffect(() => {
    const root = document.documentElement;
    const before = root.dataset.mantineColorScheme;
    // Only 'escuro' is dark; null and any other text give the light scheme.
    root.dataset.mantineColorScheme = tema === 'escuro' ? 'dark' : 'light';
    // Darkened as far as white text on it needs.
    const accent = `oklch(from ${cor_primaria} min(l, 0.53) calc(c * min(1, 0.53 / l)) h)`;
    // The formula caps lightness at 0.53 and shrinks chroma in step: a lightness of 0.7 becomes
    // 0.53 with chroma times about 0.76, while 0.4 stays as it is. CSS.supports turns down a
    // colour that does not parse, and browsers without this syntax; the accent then stays unset.
    if (cor_primaria && CSS.supports('color', accent)) root.style.setProperty('--accent', accent);
    return () => {
      root.dataset.mantineColorScheme = before;
      root.style.removeProperty('--accent');
    };
  }, [cor_primaria, tema]);
}

export function LojaLayout({ store, totalCarrinho = 0, narrow, children }: Props) {
  useShopLook(store);
  // The orders link below depends on storedCustomer, which is read from the device during render,
  // so signing in or out shows only once the layout draws again.
  const home = `/loja/${store.slug}`;
  const ground = store.cor_primaria ?? '';
  const text = store.cor_fonte ?? '#FFFFFF';
  // Spreading false adds nothing, so a pair that isReadableOn turns down leaves both variables
  // unset here. The header wears the shop's colours either way.
  const ownButtons = isReadableOn(text, ground) && { '--shop-fill': ground, '--shop-text': text };
  return (
    <div className={styles.shop} style={{ ...ownButtons } as CSSProperties}>
      <title>{store.nome_loja}</title>
      <header
        className={styles.header}
        data-banner={store.banner_url ? true : undefined}
        style={{ background: store.cor_primaria ?? undefined, color: text }}
      >
        {store.banner_url && (
          <>
            <img className={styles.banner} src={store.banner_url} alt="Header background" />
            <span className={styles.veil} />
          </>
        )}
        <div className={styles.bar}>
          <Link to={home} className={styles.name}>
            {store.logo_url ? (
              <img src={store.logo_url} alt={store.nome_loja} />
            ) : (
              <IconBuildingStore aria-hidden />
            )}
            <span>{store.nome_loja}</span>
          </Link>
          <nav className={styles.links} aria-label="Loja">
            <Link to={home}>
              <IconHome size={22} aria-hidden />
              <span className={styles.word}>Loja</span>
            </Link>
            {storedCustomer() && (
              <Link to={`${home}/meus-pedidos`} title="Meus Pedidos">
                <IconReceipt size={22} aria-hidden />
                <span className={styles.word}>Meus Pedidos</span>
              </Link>
            )}
            <Link to={`${home}/carrinho`}>
              <span className={styles.icon}>
                <IconShoppingCart size={22} aria-hidden />
                {totalCarrinho > 0 && <span className={styles.count}>{totalCarrinho}</span>}
              </span>
              <span className={styles.word}>Carrinho</span>
            </Link>
          </nav>
        </div>
      </header>
      <main className={styles.main} data-narrow={narrow || undefined}>
        <UnreadReads />
        {children}
      </main>
      <footer className={styles.footer}>Powered by Korvalo</footer>
    </div>
  );
}

/** Finds the shop of the address, or says that there is none. */
export function StoreOfAddress({ children }: { children: (store: Store) => ReactNode }) {
  const { slug = '' } = useParams();
  // Its data is undefined until a first answer is there, and null once the answer is that no shop
  // has this slug.
  const query = useLojaBySlug(slug);
  const page = (
    <QueryState query={query} loading={<PageSpinner fullScreen label="Carregando..." />}>
      {(store) =>
        store ? (
          children(store)
        ) : (
          <MessageScreen
            icon={IconBuildingStore}
            title="Loja não encontrada"
            text="Essa loja não existe ou não está ativa no momento."
          />
        )
      }
    </QueryState>
  );
  // The shop brings its own.
  return query.data === undefined ? <main>{page}</main> : page;
}
