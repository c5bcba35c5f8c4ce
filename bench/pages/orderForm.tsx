/*
 * Opens the full-screen order form with 100 lines over a catalog of 10,000 products. `openForm`
 * fills a real draft store by sending it events, and `OrderFormPage` draws from that store, so
 * typing and clicking go through the same `send`. Saving and adding are replaced by functions that
 * succeed at once.
 */
import { Modal } from '@mantine/core';
import { QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { useSyncExternalStore } from 'react';
import { createRoot } from 'react-dom/client';
import { KitProvider } from '@/kit/look/KitProvider';
import styles from '@/orders/entry/components/frame/frame.module.css';
import { OrderFormBody } from '@/orders/entry/components/OrderFormBody';
import { createDraftStore } from '@/orders/entry/data/draftStore';
import type { OrderForm } from '@/orders/entry/data/useOrderForm';
import { market, pricesOf, product, unit } from '@/orders/entry/rules/fixture';

const PRODUCTS = 10_000;
const LINES = 100;
const WORDS = [
  'Arroz',
  'Feijão',
  'Café',
  'Açúcar',
  'Biscoito',
  'Molho',
  'Sabão',
  'Cerveja',
  'Suco',
  'Farinha',
];
const BRANDS = [
  'Boa Mesa',
  'Três Barris',
  'Casa Velha',
  'Serra Azul',
  'Grão Mineiro',
  'Pico Alto',
  'Vó Serrana',
];

const nothing = () => {};
const done = async () => true;
const saved = async () => 'saved' as const;

/** The form as a salesperson sees it, over a large catalog and without a backend. */
function openForm() {
  // 10 words, 7 brands and 13 weights share no factor, so a name first repeats after 910 products:
  // `p910` is called like `p0` and differs by its code, 1910 instead of 1000.
  const products = Array.from({ length: PRODUCTS }, (_, n) =>
    product(`p${n}`, {
      codigo: String(1000 + n),
      nome: `${WORDS[n % 10]} ${BRANDS[n % 7]} ${n % 13}00g`,
      preco_base: 2 + (n % 90) / 3,
    }),
  );
  const store = createDraftStore();
  const prices = pricesOf('t1', Object.fromEntries(products.map(({ id, preco_base }) => [id, preco_base])));
  store.send({ type: 'marketRead', market: market({ products, prices }) });
  store.send({ type: 'customerChosen', clientId: 'c1' });
  // The first 100 products become the lines, each with a single unit and a box of 12.
  for (const added of products.slice(0, LINES)) {
    store.send({ type: 'productAdded', product: added, units: [unit('un', 1), unit('cx', 12)] });
  }
  store.send({ type: 'tabShown', tab: 'itens' });
  return { store, products };
}

type PageProps = ReturnType<typeof openForm>;

function OrderFormPage({ store, products }: PageProps) {
  // Draws again when the store reports a change. `read` must return the same object until then, or
  // React would draw without end.
  const draft = useSyncExternalStore(store.subscribe, store.read);
  // Holds only some of the fields, which the cast below hides from the type check: another field
  // that the form body comes to read would be undefined here.
  const form: Partial<OrderForm> = {
    draft,
    send: store.send,
    productList: products,
    clientList: [],
    sellers: [],
    failedReads: [],
    unfinished: null,
    addProduct: done,
    saveOrder: saved,
    saveDraft: saved,
  };
  return (
    <Modal opened onClose={nothing} fullScreen classNames={{ content: styles.dialog, body: styles.body }}>
      <OrderFormBody form={form as OrderForm} hasSmartOrder={false} onCancel={nothing} />
    </Modal>
  );
}

export function showOrderForm() {
  // Whatever the form would like to read from a backend stays unread.
  const client = new QueryClient({ defaultOptions: { queries: { enabled: false } } });
  const root = document.body.appendChild(document.createElement('div'));
  // `openForm` runs once, while this element is made, so the store outlives every later drawing of
  // the page.
  createRoot(root).render(
    <QueryClientProvider client={client}>
      <KitProvider>
        <OrderFormPage {...openForm()} />
      </KitProvider>
    </QueryClientProvider>,
  );
}
