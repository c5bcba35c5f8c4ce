/*
 * Draws a store's front page: banners, coupons, search, category chips, combos and product cards.
 * Search text, category and view live in the address, while the cart comes from a provider that
 * wraps the whole page. Products wait for the campaigns, then are filtered, given their discount
 * and split into promoted and usual ones. Cards are drawn in growing portions, so a long list does
 * not hold up the first paint.
 */
import { Skeleton, Stack } from '@mantine/core';
import { IconLayoutGrid, IconList } from '@tabler/icons-react';
import { startTransition, useEffect, useState } from 'react';
import { FilterChips } from '@/kit/fields/FilterChips';
import { SearchField } from '@/kit/fields/SearchField';
import { QueryState } from '@/kit/lists/QueryState';
import { useAddressParam } from '@/kit/page/useAddressParam';
import { useAddressSearch } from '@/kit/page/useAddressSearch';
import { notice } from '@/shared/notices';
import { runWhenIdle } from '@/shared/runWhenIdle';
import { matchesSearch } from '@/shared/text';
import { lojaCampaignDiscount } from '../../rules/promotions';
import { LojaBanners } from '../components/LojaBanners';
import { LojaCartProvider, useLojaCartContext } from '../components/LojaCart';
import { LojaLayout, StoreOfAddress } from '../components/LojaLayout';
import { LojaCombos, LojaCouponChips } from '../components/LojaOffers';
import { LojaProductCard } from '../components/LojaProductCard';
import styles from '../components/LojaProductCard.module.css';
import type { Store, StoreKit } from '../data/shopRows';
import { useLojaProducts, useLojaPromotions } from '../data/store';
import type { LojaProduct } from '../rules/cart';
import page from './LojaPage.module.css';

const ALL = '';

const VIEWS = [
  ['cards', 'Cards', IconLayoutGrid],
  ['lista', 'Lista', IconList],
] as const;
/**
 * Taken from the first entry of each tuple, so it is 'cards' or 'lista'. Without "as const" above,
 * the literal names would be lost.
 */
type View = (typeof VIEWS)[number][0];

/** As many as an old phone draws at once; the others follow in as many steps as they need. */
const DRAWN_AT_ONCE = 8;

/**
 * Tells how many cards may be drawn by now. With 30 products it goes 8, 24, 40 and then rests, as
 * 40 is no longer below 30. While the products load the total is 0 and the count stays at 8. It
 * does not shrink.
 */
function useGrowingCount(total: number) {
  const [count, setCount] = useState(DRAWN_AT_ONCE);
  useEffect(() => {
    // Setting the count runs this effect again, which plans the next step. The transition lets
    // typing and clicks go ahead of drawing the added cards.
    if (count < total) runWhenIdle(() => startTransition(() => setCount(count + 2 * DRAWN_AT_ONCE)));
  }, [count, total]);
  return count;
}

function LojaStorefront({ store }: { store: Store }) {
  const products = useLojaProducts(store.id);
  const { campanhas, combos, cupons } = useLojaPromotions(store.id);
  const { items, addItem } = useLojaCartContext();
  const [search, setSearch] = useAddressSearch();
  const [wanted, setCategory] = useAddressParam<string>('categoria', ALL);
  const [view, setView] = useAddressParam<View>('exibicao', 'cards');
  // Empty until the campaigns arrive. The products are held back that long, so no discount is
  // worked out from this stand-by list.
  const running = campanhas.data ?? [];
  // Lines of other stores count neither in the cart total nor on the cards.
  const own = items.filter(({ produto }) => produto.vitrine_id === store.id);
  const shape = view === 'lista' ? styles.list : styles.grid;
  // Measured against all loaded products, not the filtered ones, so a search does not restart the
  // growth.
  const most = useGrowingCount(products.data?.length ?? 0);

  // Puts the parts of a combo into the cart one by one, each as its full product marked with the
  // combo's id and in the quantity the combo asks for.
  function addCombo(combo: StoreKit) {
    for (const { id, quantidade } of combo.itens) {
      const produto = products.data?.find((each) => each.id === id);
      if (produto) addItem({ ...produto, combo_id: combo.id }, quantidade);
    }
    notice.success(`${combo.nome} está no carrinho`);
  }

  // Draws one group of goods. The limit applies to each group by itself: at 8, up to 8 promoted
  // and 8 usual cards appear. The quantity on a card is a sum because a product may stand in
  // several cart lines: lines of 2 and 1 show 3.
  const cards = (goods: { produto: LojaProduct; discount: number }[]) => (
    <div className={shape}>
      {goods.slice(0, most).map(({ produto, discount }) => (
        <LojaProductCard
          key={produto.id}
          produto={produto}
          campanhaDesconto={discount}
          isRow={view === 'lista'}
          onAdd={addItem}
          qtdCarrinho={own.reduce(
            (sum, line) => sum + (line.produto.id === produto.id ? line.quantidade : 0),
            0,
          )}
        />
      ))}
    </div>
  );

  // The total counts pieces, not lines: two lines with 2 and 1 give 3.
  return (
    <LojaLayout store={store} totalCarrinho={own.reduce((sum, { quantidade }) => sum + quantidade, 0)}>
      <Stack gap="sm">
        <LojaBanners campanhas={running} />
        <LojaCouponChips campanhas={running} cupons={cupons.data ?? []} />
        <div className={page.tools}>
          <SearchField value={search} onChange={setSearch} placeholder="Buscar produtos por nome..." />
          <fieldset className={page.views} aria-label="Exibição">
            {VIEWS.map(([name, label, Icon]) => (
              <button key={name} type="button" aria-pressed={view === name} onClick={() => setView(name)}>
                <Icon size={20} aria-hidden />
                <span>{label}</span>
              </button>
            ))}
          </fieldset>
        </div>
        <QueryState
          // Without the campaigns a price would change under the shopper's eyes.
          query={campanhas.data ? products : { ...campanhas, data: undefined }}
          loading={
            <div className={shape} role="status" aria-label="Carregando">
              {[1, 2, 3, 4].map((place) => (
                <Skeleton key={place} className={styles.placeholder} />
              ))}
            </div>
          }
        >
          {(goods) => {
            // A product without a category adds nothing, as an empty array vanishes in flatMap.
            // The list is built from all goods, not the ones shown, so the chips stay in place
            // while the shopper searches.
            const categories = [...new Set(goods.flatMap(({ categoria }) => categoria || []))];
            // The shop may have renamed it since the address was written.
            const category = categories.includes(wanted) ? wanted : ALL;
            // The discount is worked out once per product here, so the split below and the price
            // on the card rest on the same number.
            const shown = goods
              .filter(
                ({ nome, categoria }) =>
                  matchesSearch(nome, search) && (category === ALL || categoria === category),
              )
              .map((produto) => ({
                produto,
                discount: lojaCampaignDiscount(running, produto.id, produto.categoria),
              }));
            // A product with a discount appears under the promotions and not again in the list
            // below.
            const promoted = shown.filter(({ discount }) => discount > 0);
            // The two filters that draw this list put featured goods first and otherwise keep the
            // order in which the products came.
            const usual = shown.filter(({ discount }) => discount === 0);
            return (
              <>
                {categories.length > 0 && (
                  <FilterChips
                    label="Categoria"
                    value={category}
                    onChange={setCategory}
                    options={[
                      { value: ALL, label: 'Todos' },
                      ...categories.map((name) => ({ value: name, label: name })),
                    ]}
                  />
                )}
                <LojaCombos combos={combos.data ?? []} addCombo={addCombo} />
                {promoted.length > 0 && (
                  <section className={page.section}>
                    <h2>🔥 Promoções</h2>
                    {cards(promoted)}
                  </section>
                )}
                {cards([
                  ...usual.filter(({ produto }) => produto.destaque),
                  ...usual.filter(({ produto }) => !produto.destaque),
                ])}
                {shown.length === 0 && <p>Nenhum produto encontrado.</p>}
              </>
            );
          }}
        </QueryState>
      </Stack>
    </LojaLayout>
  );
}

export const LojaPage = () => (
  <LojaCartProvider>
    <StoreOfAddress>{(store) => <LojaStorefront store={store} />}</StoreOfAddress>
  </LojaCartProvider>
);
