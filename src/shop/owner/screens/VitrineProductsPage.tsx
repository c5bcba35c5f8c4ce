/*
 * Lists the distributor's catalogue and lets the owner offer its products in the shop. Catalogue,
 * offers and pricing are read separately, and each product is matched to its offer by product id.
 * A product without an offer gets a button that adds one; a product with an offer gets fields for
 * price, stock, highlight and sale, which save one by one. The list waits for the offers, but not
 * for the pricing, without which the cards just lack the charged price.
 */
import { ActionIcon, Badge, Button, Switch } from '@mantine/core';
import { IconPackage, IconPlus, IconStar, IconStarFilled } from '@tabler/icons-react';
import { useMemo } from 'react';
import { DecimalField } from '@/kit/fields/DecimalField';
import { MoneyField } from '@/kit/fields/MoneyField';
import { SavedNumberField } from '@/kit/fields/SavedNumberField';
import { SearchField } from '@/kit/fields/SearchField';
import { DataList } from '@/kit/lists/DataList';
import { QueryState } from '@/kit/lists/QueryState';
import { UnreadNote } from '@/kit/lists/UnreadNote';
import parts from '@/kit/look/parts.module.css';
import { PageFrame } from '@/kit/page/PageFrame';
import { useAddressSearch } from '@/kit/page/useAddressSearch';
import { formatMoneyPoint } from '@/shared/money';
import { formatNumber } from '@/shared/numbers';
import { textFinder } from '@/shared/text';
import { GoodCard } from '../components/GoodCard';
import styles from '../components/GoodCard.module.css';
import { VitrineLayout } from '../components/VitrineLayout';
import { useAddOffer, useEditOffer, useOffers, usePricing, useShopCatalog } from '../data/goods';
import type { Vitrine } from '../data/vitrine';
import { type CatalogProduct, chargedPrice, type Offer, offeredGood } from '../rules/goods';

export const VitrineProductsPage = () => (
  <VitrineLayout>{(vitrine) => <Products vitrine={vitrine} />}</VitrineLayout>
);

function Products({ vitrine }: { vitrine: Vitrine }) {
  const catalog = useShopCatalog();
  const offers = useOffers(vitrine.id);
  const pricing = usePricing(vitrine.id);
  const add = useAddOffer(vitrine);
  // The promise form is taken because the number fields hand the outcome of a save back to their
  // caller.
  const { mutateAsync: edit } = useEditOffer();
  const [text, setText] = useAddressSearch();
  // Searches name and code, and is built again only when the catalogue changes, not with each
  // keystroke.
  const find = useMemo(
    () => textFinder(catalog.data ?? [], ({ nome, codigo }) => [nome, codigo]),
    [catalog.data],
  );
  // Offers by product id, so that each row finds its own without going through the whole list.
  // Before the offers are read the map is empty. Should two offers name the same product, the
  // later one in the list counts.
  const offerOf = useMemo(
    () => new Map(offers.data?.map((offer) => [offer.produto_id, offer])),
    [offers.data],
  );
  // Stays undefined until the offers are read, so the title shows no badge rather than a false "0
  // ativos". A true zero is shown.
  const activeCount = useMemo(() => offers.data?.filter(({ ativo }) => ativo).length, [offers.data]);

  return (
    <PageFrame
      title={
        <span className={parts.toolbar}>
          Produtos do Distribuidor {activeCount !== undefined && <Badge>{activeCount} ativos</Badge>}
        </span>
      }
      search={<SearchField placeholder="Buscar produto..." value={text} onChange={setText} />}
    >
      <UnreadNote what="Os preços na loja" queries={[pricing]} />
      {/* A product whose offer could not be read would be offered a second time. */}
      <QueryState query={offers}>
        {() => (
          <DataList
            query={catalog}
            label="Produtos"
            items={() => find(text)}
            itemKey={({ id }) => id}
            estimatedHeight={86}
            empty={{ icon: IconPackage, title: 'Nenhum produto encontrado' }}
            renderItem={(product: CatalogProduct) => {
              // Undefined means the product is not offered yet. This one value decides between the
              // button and the fields, and whether a charged price is worked out.
              const offer = offerOf.get(product.id);
              // The pricing is asked with the id of the offer, not of the product, while the
              // category comes from the product. A cost of zero or null shows as a dash, a missing
              // stock as 0. While one product is being added all the add buttons are disabled, but
              // only the pressed one shows the spinner.
              return (
                <GoodCard
                  name={product.nome}
                  picture={product.imagem_url}
                  detail={`Custo: ${product.preco_base ? formatMoneyPoint(product.preco_base) : '—'} · Estoque: ${formatNumber(product.estoque_disponivel ?? 0, 3)}`}
                  hasFields={!!offer}
                  charged={
                    offer &&
                    pricing.data &&
                    chargedPrice(pricing.data, {
                      id: offer.id,
                      good: offeredGood(offer, product),
                      category: product.categoria,
                    })
                  }
                >
                  {offer ? (
                    <OfferFields name={product.nome} offer={offer} onEdit={edit} />
                  ) : (
                    <Button
                      variant="default"
                      leftSection={<IconPlus size={18} aria-hidden />}
                      aria-label={`Adicionar ${product.nome}`}
                      loading={add.isPending && add.variables.id === product.id}
                      disabled={add.isPending}
                      onClick={() => add.mutate(product)}
                    >
                      Adicionar
                    </Button>
                  )}
                </GoodCard>
              );
            }}
          />
        )}
      </QueryState>
    </PageFrame>
  );
}

type OfferProps = {
  name: string;
  offer: Offer;
  /**
   * Only the id is required, so each control sends its own column and leaves the others as they
   * are.
   */
  onEdit: (changes: Partial<Offer> & { id: string }) => Promise<unknown>;
};

/** Each saves itself as it is left or pressed. */
function OfferFields({ name, offer, onEdit }: OfferProps) {
  // The star and the switch show the offer as it was handed in and keep no state of their own.
  const { id, preco_venda, estoque_vitrine, destaque, ativo } = offer;
  const Star = destaque ? IconStarFilled : IconStar;
  // The failure is told by the write.
  const change = (changes: Partial<Offer>) => void onEdit({ id, ...changes }).catch(() => {});
  // A stored price of 0 is given to the field as null, and an emptied price is saved as null.
  // Stock differs: emptying it saves 0, so the column never gets null from here.
  return (
    <>
      <SavedNumberField
        field={MoneyField}
        className={styles.price}
        label="Preço"
        stored={preco_venda || null}
        onSave={(price) => onEdit({ id, preco_venda: price })}
      />
      <SavedNumberField
        field={StockField}
        className={styles.stock}
        label="Estoque"
        stored={estoque_vitrine}
        onSave={(stock) => onEdit({ id, estoque_vitrine: stock ?? 0 })}
      />
      <ActionIcon
        title="Destaque"
        aria-label={`Destaque: ${name}`}
        aria-pressed={destaque}
        color={destaque ? 'yellow' : 'gray'}
        onClick={() => change({ destaque: !destaque })}
      >
        <Star size={20} aria-hidden />
      </ActionIcon>
      <span className={styles.level}>
        <Switch
          aria-label={`${name} à venda`}
          checked={ativo}
          onChange={(event) => change({ ativo: event.currentTarget.checked })}
        />
      </span>
    </>
  );
}

/**
 * Kept outside OfferFields so that it is the same component on every render; one made inside would
 * be mounted anew each time and lose what is being typed. The given props come last and may
 * replace `min` and `placeholder`, while the type keeps callers from setting `maxDigits`. Three
 * decimals match how the card prints the stock.
 */
const StockField = (field: Omit<Parameters<typeof DecimalField>[0], 'maxDigits'>) => (
  <DecimalField min={0} maxDigits={3} placeholder="0" {...field} />
);
