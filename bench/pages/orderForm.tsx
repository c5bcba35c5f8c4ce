import { Modal } from '@mantine/core';
import { QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { useSyncExternalStore } from 'react';
import { createRoot } from 'react-dom/client';
import { KitProvider } from '@/kit/KitProvider';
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

/** The form as a salesperson sees it, over a large catalog and without a backend. */
function openForm() {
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
  for (const added of products.slice(0, LINES)) {
    store.send({ type: 'productAdded', product: added, units: [unit('un', 1), unit('cx', 12)] });
  }
  store.send({ type: 'tabShown', tab: 'itens' });
  return { store, products };
}

type PageProps = ReturnType<typeof openForm>;

function OrderFormPage({ store, products }: PageProps) {
  const draft = useSyncExternalStore(store.subscribe, store.read);
  const form = {
    draft,
    send: store.send,
    productList: products,
    clientList: [],
    sellers: [],
    unfinished: null,
    addProduct: nothing,
    saveOrder: nothing,
    saveDraft: nothing,
  } as unknown as OrderForm;
  return (
    <Modal opened onClose={nothing} fullScreen classNames={{ content: styles.dialog, body: styles.body }}>
      <OrderFormBody form={form} onCancel={nothing} />
    </Modal>
  );
}

export function showOrderForm() {
  // Whatever the form would like to read from a backend stays unread.
  const client = new QueryClient({ defaultOptions: { queries: { enabled: false } } });
  const root = document.body.appendChild(document.createElement('div'));
  createRoot(root).render(
    <QueryClientProvider client={client}>
      <KitProvider>
        <OrderFormPage {...openForm()} />
      </KitProvider>
    </QueryClientProvider>,
  );
}

const QUIET_MS = 80;

/** From the deed to the last frame that it changed. Lists may follow a frame or two after the letter. */
export function msToPainted(deed: () => void): Promise<number> {
  return new Promise((resolve) => {
    let painted = 0;
    let isDrawing = false;
    const start = performance.now();
    const observer = new MutationObserver(() => {
      if (isDrawing) return;
      isDrawing = true;
      requestAnimationFrame(() => {
        // Runs once the frame has been handed over for painting.
        const { port1, port2 } = new MessageChannel();
        port1.onmessage = () => {
          painted = performance.now();
          isDrawing = false;
        };
        port2.postMessage(null);
      });
    });
    observer.observe(document.body, {
      subtree: true,
      childList: true,
      characterData: true,
      attributes: true,
    });
    deed();
    const check = () => {
      if (isDrawing || !painted || performance.now() - painted < QUIET_MS) return setTimeout(check, 10);
      observer.disconnect();
      resolve(painted - start);
    };
    check();
  });
}

/** As the keyboard does it: React hears only of values that it hasn't set itself. */
export function typeInto(input: HTMLInputElement, value: string) {
  Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value')!.set!.call(input, value);
  input.dispatchEvent(new Event('input', { bubbles: true }));
}
