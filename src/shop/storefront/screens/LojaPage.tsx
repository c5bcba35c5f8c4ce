import { Stack } from '@mantine/core';
import { useState } from 'react';
import { FilterChips } from '@/kit/fields/FilterChips';
import { SearchField } from '@/kit/fields/SearchField';
import { SegmentedFilter } from '@/kit/fields/SegmentedFilter';
import { QueryState } from '@/kit/lists/QueryState';
import { notice } from '@/shared/notices';
import { lojaCampaignDiscount } from '../../rules/promotions';
import { LojaBanners } from '../components/LojaBanners';
import { LojaCartProvider, useLojaCartContext } from '../components/LojaCart';
import { LojaLayout, StoreOfAddress } from '../components/LojaLayout';
import { LojaCombos, LojaCouponChips } from '../components/LojaOffers';
import { LojaProductCard } from '../components/LojaProductCard';
import styles from '../components/Storefront.module.css';
import { type Store, type StoreKit, useLojaProducts, useLojaPromotions } from '../data/store';
import type { LojaProduct } from '../rules/cart';

const ALL = '';

function LojaStorefront({ store }: { store: Store }) {
  const products = useLojaProducts(store.id);
  const { campanhas, combos, cupons } = useLojaPromotions(store.id);
  const { items, addItem } = useLojaCartContext();
  const [search, setSearch] = useState('');
  const [category, setCategory] = useState(ALL);
  const [view, setView] = useState('cards');
  const running = campanhas.data ?? [];
  const own = items.filter(({ produto }) => produto.vitrine_id === store.id);

  function addCombo(combo: StoreKit) {
    for (const { id, quantidade } of combo.itens) {
      const produto = products.data?.find((each) => each.id === id);
      if (produto) addItem({ ...produto, combo_id: combo.id }, quantidade);
    }
    notice.success(`${combo.nome} está no carrinho`);
  }

  const cards = (goods: { produto: LojaProduct; discount: number }[]) => (
    <div className={view === 'cards' ? styles.grid : styles.list}>
      {goods.map(({ produto, discount }) => (
        <LojaProductCard
          key={produto.id}
          produto={produto}
          campanhaDesconto={discount}
          isRow={view !== 'cards'}
          onAdd={addItem}
          qtdCarrinho={own.reduce(
            (sum, line) => sum + (line.produto.id === produto.id ? line.quantidade : 0),
            0,
          )}
        />
      ))}
    </div>
  );

  return (
    <LojaLayout store={store} totalCarrinho={own.reduce((sum, { quantidade }) => sum + quantidade, 0)}>
      <Stack gap="md">
        <LojaBanners campanhas={running} />
        <LojaCouponChips campanhas={running} cupons={cupons.data ?? []} />
        <SearchField value={search} onChange={setSearch} placeholder="Buscar produtos por nome..." />
        <SegmentedFilter
          label="Exibição"
          value={view}
          onChange={setView}
          options={[
            { value: 'cards', label: 'Cards' },
            { value: 'lista', label: 'Lista' },
          ]}
        />
        <QueryState query={products}>
          {(goods) => {
            const categories = [...new Set(goods.flatMap(({ categoria }) => categoria || []))];
            const shown = goods
              .filter(
                ({ nome, categoria }) =>
                  nome.toLowerCase().includes(search.toLowerCase()) &&
                  (category === ALL || categoria === category),
              )
              .map((produto) => ({
                produto,
                discount: lojaCampaignDiscount(running, produto.id, produto.categoria),
              }));
            const promoted = shown.filter(({ discount }) => discount > 0);
            const usual = shown.filter(({ discount }) => discount === 0);
            return (
              <>
                {categories.length > 0 && (
                  <FilterChips
                    label="Categoria"
                    value={category}
                    onChange={(next: string) => setCategory(next)}
                    options={[
                      { value: ALL, label: 'Todos' },
                      ...categories.map((name) => ({ value: name, label: name })),
                    ]}
                  />
                )}
                <LojaCombos combos={combos.data ?? []} addCombo={addCombo} />
                {promoted.length > 0 && (
                  <section>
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
