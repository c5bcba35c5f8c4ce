/*
 * Shows what a salesperson should know about a customer: who to reach, how the credit stands, what
 * was bought and when. The customer row gates the whole body, and each section below it loads
 * under a query state of its own. The order list is fetched once at the top and handed to both the
 * purchase figures and the list of recent orders. Tapping an order there keeps it in state and
 * opens a dialog, which fetches that order's items by its id.
 */
import { Accordion, Anchor, Progress, UnstyledButton } from '@mantine/core';
import {
  IconAlertTriangle,
  IconArrowDownRight,
  IconArrowUpRight,
  IconBrandWhatsapp,
  IconMail,
  IconMapPin,
  IconMinus,
  IconPhone,
  IconUser,
} from '@tabler/icons-react';
import { useState } from 'react';
import { OrderStatusPill, PurchasedItems } from '@/customers/health/components/PurchasedItems';
import { whatsAppNumber } from '@/customers/portfolio/rules/customer';
import { useBoletos } from '@/customers/receivables/data/boletos';
import { summarizeOverdueBoletos } from '@/customers/receivables/rules/boleto';
import { customerNameOf } from '@/customers/rules/customerNameOf';
import { ViewDialog } from '@/kit/dialogs/ViewDialog';
import { FactList } from '@/kit/lists/FactList';
import { QueryState, SkeletonRows } from '@/kit/lists/QueryState';
import parts from '@/kit/look/parts.module.css';
import { FigureRow } from '@/kit/marks/FigureRow';
import { StatusPill } from '@/kit/marks/StatusPill';
import { formatDate, formatShortDate } from '@/shared/dates';
import { formatStoredPhone } from '@/shared/documents';
import { formatMoney } from '@/shared/money';
import { formatNumber } from '@/shared/numbers';
import { joinFilled } from '@/shared/text';
import {
  useCustomer,
  useCustomerContacts,
  useCustomerOrderItems,
  useCustomerOrders,
  useCustomerProducts,
} from '../data/customerIntelligence';
import { creditOf, type PurchaseOrder, summarizePurchases } from '../rules/purchases';
import styles from './CustomerIntelligencePanel.module.css';
import { MonthBars } from './MonthBars';

/** Somebody whom the screen around knows; serves where the customer's own data have no value. */
export type Person = {
  name?: string | null;
  phone?: string | null;
  email?: string | null;
  cargo?: string | null;
};

/**
 * The fallback fills gaps field by field, so it may give the e-mail while the phone still comes
 * from the customer.
 */
type Props = { clienteId: string; fallbackContact?: Person | null };
/**
 * Follows the columns that useCustomer selects, without null, because the sections are rendered
 * only once a row was found.
 */
type Customer = NonNullable<ReturnType<typeof useCustomer>['data']>;

/** What matters about a customer before talking to him. */
export function CustomerIntelligencePanel({ clienteId, fallbackContact }: Props) {
  // Both queries start together, so the orders are on their way while the customer row still
  // loads. Contacts, bills and products are asked for by the sections themselves and therefore
  // wait until the row is there. Where no row is found, the query answers null and the panel stays
  // empty.
  const customer = useCustomer(clienteId);
  const orders = useCustomerOrders(clienteId);
  return (
    <div className={styles.panel}>
      <QueryState query={customer} loading={<SkeletonRows count={3} />}>
        {(found) =>
          found && (
            <>
              <header>
                <strong className={styles.name}>{customerNameOf(found)}</strong>
                <div className={parts.quiet}>
                  #{found.codigo} · {found.razao_social}
                </div>
              </header>
              <Contacts customer={found} fallback={fallbackContact} />
              <Credit customer={found} />
              <QueryState query={orders} loading={<SkeletonRows count={2} />}>
                {(list) => (
                  <>
                    <Purchases orders={list} />
                    {list.length > 0 && <LatestOrders clienteId={clienteId} orders={list} />}
                  </>
                )}
              </QueryState>
              <Products clienteId={clienteId} />
            </>
          )
        }
      </QueryState>
    </div>
  );
}

/** The CRM stores a word in place of a number that it doesn't know. */
const hasDigits = (phone: string | null | undefined): phone is string => /\d/.test(phone ?? '');

/**
 * The call link carries the phone as given, the visible text is formatted, and the WhatsApp
 * address takes what whatsAppNumber makes of it. With a name, the WhatsApp link gets a label of
 * its own, so that a screen reader can tell the links in the list of contacts apart; without one
 * its visible text is read.
 */
function PhoneLinks({ phone, name }: { phone: string; name?: string }) {
  return (
    <>
      <Anchor className={styles.link} href={`tel:${phone}`}>
        <IconPhone size={16} aria-hidden />
        {formatStoredPhone(phone)}
      </Anchor>
      <Anchor
        className={styles.link}
        href={`https://wa.me/${whatsAppNumber(phone)}`}
        target="_blank"
        rel="noopener noreferrer"
        aria-label={name ? `WhatsApp de ${name}` : undefined}
      >
        <IconBrandWhatsapp size={17} aria-hidden />
        WhatsApp
      </Anchor>
    </>
  );
}

/**
 * Puts one best contact together on top and lists the CRM contacts below it. The customer's own
 * row goes first, then the CRM's principal contact, then the fallback person. Each field chooses
 * for itself, so one line of facts may mix all three sources.
 */
function Contacts({ customer, fallback }: { customer: Customer; fallback?: Person | null }) {
  const contacts = useCustomerContacts(customer.id);
  // Empty until the contacts have arrived, so the facts already show what the customer row and the
  // fallback offer, and may gain or change a value afterwards.
  const people = contacts.data ?? [];
  // Where nobody is marked as principal, the first contact stands in. An empty list gives
  // undefined, which the optional chaining below lets through to the fallback.
  const principal = people.find(({ is_principal }) => is_principal) ?? people[0];
  // Looks for digits and not just for a filled value: with telefone "none" and a principal phone
  // "555 0100" the second one is taken, where a plain || would have stopped at the word and built
  // a dead link from it.
  const phone = [customer.telefone, principal?.phone, fallback?.phone].find(hasDigits);
  // With || an empty string counts as missing too and lets the next source have its turn; ?? would
  // stop at it.
  const email = customer.email || principal?.email || fallback?.email;
  const name = principal?.name || fallback?.name;
  const place = joinFilled([customer.cidade, customer.uf], '-');
  return (
    <>
      <div className={styles.facts}>
        {name && (
          <span className={styles.fact}>
            <IconUser size={16} aria-hidden />
            {joinFilled([name, principal?.cargo || fallback?.cargo], ' · ')}
          </span>
        )}
        {phone && <PhoneLinks phone={phone} />}
        {email && (
          <Anchor className={styles.link} href={`mailto:${email}`}>
            <IconMail size={16} aria-hidden />
            {email}
          </Anchor>
        )}
        {place && (
          <span className={styles.fact}>
            <IconMapPin size={16} aria-hidden />
            {place}
          </span>
        )}
      </div>
      <QueryState query={contacts} loading={<SkeletonRows count={1} height={44} />}>
        {(list) =>
          list.length > 0 && (
            <ul className={styles.people} aria-label="Contatos">
              {list.map(({ id, cargo, ...person }) => (
                <li key={id}>
                  <span>{joinFilled([person.name || person.phone, cargo], ' · ')}</span>
                  {hasDigits(person.phone) && (
                    <span className={styles.facts}>
                      <PhoneLinks phone={person.phone} name={person.name ?? undefined} />
                    </span>
                  )}
                </li>
              ))}
            </ul>
          )
        }
      </QueryState>
    </>
  );
}

/**
 * Limit, debt, usage and the pill all come from creditOf on the row already loaded, so they show
 * while the bills are still on their way. A limit of 0 or less gives a sentence in place of the
 * figures and the bar. The bar is capped at 100 but its label is not: a usage of 130 draws a full
 * bar and is read out as 130%.
 */
function Credit({ customer }: { customer: Customer }) {
  const { limit, owed, usage, isHigh, state } = creditOf(customer);
  const bills = useBoletos(customer.id);
  return (
    <section className={styles.card} aria-label="Crédito">
      <div className={parts.line} data-spread>
        <strong>Crédito</strong>
        <StatusPill size="sm" {...state} />
      </div>
      {limit > 0 ? (
        <>
          <FactList
            facts={[
              ['Limite', formatMoney(limit)],
              ['Saldo Devedor', isHigh ? <strong key="owed">{formatMoney(owed)}</strong> : formatMoney(owed)],
            ]}
          />
          <Progress
            value={Math.min(usage, 100)}
            color={`var(--${state.tone})`}
            aria-label={`${formatNumber(usage, 0)}% do limite usado`}
          />
        </>
      ) : (
        <span className={parts.quiet}>Sem limite configurado</span>
      )}
      <QueryState query={bills} loading={<SkeletonRows count={1} height={20} />}>
        {(list) => {
          // The summary is keyed by customer, although only this customer's bills were asked for.
          // Without an entry the lookup gives undefined, which renders nothing, so the warning
          // shows only where something is overdue.
          const overdue = summarizeOverdueBoletos(list).get(customer.id);
          return (
            overdue && (
              <span className={styles.overdue}>
                <IconAlertTriangle size={16} aria-hidden />
                {overdue.quantidadeBoletos} boleto(s) vencido(s) — {formatMoney(overdue.valorTotal)}
              </span>
            )
          );
        }}
      </QueryState>
    </section>
  );
}

/**
 * Up to 5 points either way counts as steady: 5 and -5 both give the dash without a tone, while
 * 5.4 gives the rising arrow, though it's shown rounded as +5%.
 */
const trendLook = (trend: number) => {
  if (trend > 5) return { icon: IconArrowUpRight, tone: 'success' } as const;
  return trend < -5
    ? ({ icon: IconArrowDownRight, tone: 'danger' } as const)
    : ({ icon: IconMinus, tone: undefined } as const);
};

function Purchases({ orders }: { orders: readonly PurchaseOrder[] }) {
  const summary = summarizePurchases(orders);
  // Has to come before the figures are taken apart, since without a summary there is no last order
  // to read.
  if (!summary) return <p className={parts.quiet}>Sem pedidos nos últimos 12 meses</p>;
  // The trend is read with different thresholds: arrow and tone change beyond 5 either way, the
  // plus sign appears above 0, and the bars count as growing from 0 on. A trend of 3 thus shows a
  // dash, "+3%" and bars marked as up.
  const { lastPedido, ticketMedio, pedidosCount, trend, monthlyData } = summary;
  // Renamed with a capital because JSX takes a lower-case name for an HTML element.
  const { icon: Icon, tone } = trendLook(trend);
  return (
    <section className={styles.card} aria-label="Compras">
      <FigureRow
        plain
        figures={[
          {
            key: 'last',
            title: 'Última Compra',
            value: (
              <>
                {formatDate(lastPedido.data_pedido) || '—'}
                <small>{formatMoney(lastPedido.valor_total ?? 0)}</small>
              </>
            ),
          },
          {
            key: 'ticket',
            title: 'Ticket Médio (12m)',
            value: (
              <>
                {formatMoney(ticketMedio)}
                <small>{pedidosCount} pedidos</small>
              </>
            ),
          },
          {
            key: 'trend',
            title: 'Tendência 12 meses',
            tone,
            value: (
              <span className={styles.trend}>
                <Icon size={18} aria-hidden />
                {trend > 0 && '+'}
                {Math.round(trend)}%
              </span>
            ),
          },
        ]}
      />
      <MonthBars months={monthlyData} isGrowing={trend >= 0} />
    </section>
  );
}

/**
 * Limits the list alone; the purchase figures still see all orders. The heading counts the rows
 * shown, so it never goes beyond 10.
 */
const MOST_ORDERS = 10;

/**
 * Takes the head of the list as the latest and doesn't sort, so it relies on fetchOrders answering
 * the newest first.
 */
function LatestOrders({ clienteId, orders }: { clienteId: string; orders: readonly PurchaseOrder[] }) {
  // Keeps the whole order and not just its id, because the dialog shows number, date and total
  // from it without asking again. Null means closed.
  const [chosen, setChosen] = useState<PurchaseOrder | null>(null);
  const latest = orders.slice(0, MOST_ORDERS);
  return (
    <Accordion variant="contained">
      <Accordion.Item value="orders">
        <Accordion.Control>Pedidos Recentes ({latest.length})</Accordion.Control>
        <Accordion.Panel>
          <ul className={styles.rows}>
            {latest.map((order) => (
              <li key={order.id}>
                <UnstyledButton className={styles.row} onClick={() => setChosen(order)}>
                  <b>{order.numero ?? '—'}</b>
                  <span className={parts.quiet}>{formatShortDate(order.data_pedido) || '—'}</span>
                  <OrderStatusPill status={order.status} />
                  <span className={styles.value}>{formatMoney(order.valor_total ?? 0)}</span>
                </UnstyledButton>
              </li>
            ))}
          </ul>
        </Accordion.Panel>
      </Accordion.Item>
      <OrderDialog clienteId={clienteId} order={chosen} onClose={() => setChosen(null)} />
    </Accordion>
  );
}

type OrderProps = { clienteId: string; order: PurchaseOrder | null; onClose: () => void };

/**
 * Stays mounted while closed: a null order makes the id undefined, which keeps the items query
 * off, and the optional chaining carries the title and the total through that state. The total is
 * the order's own figure from the list, not a sum over the items shown.
 */
function OrderDialog({ clienteId, order, onClose }: OrderProps) {
  const items = useCustomerOrderItems(clienteId, order?.id);
  return (
    <ViewDialog
      opened={order !== null}
      onClose={onClose}
      title={joinFilled([`Pedido ${order?.numero ?? ''}`, formatDate(order?.data_pedido)], ' — ')}
    >
      <QueryState query={items} loading={<SkeletonRows count={3} />} empty={{ title: 'Sem itens' }}>
        {(list) => <PurchasedItems items={list} priceTitle="Preço" missing="—" />}
      </QueryState>
      <strong className={styles.total}>Total: {formatMoney(order?.valor_total ?? 0)}</strong>
    </ViewDialog>
  );
}

/**
 * Shows nothing at all for a customer without products, not even an empty accordion. A product
 * whose name could not be found has its code in the name's place. A missing price is shown as
 * zero.
 */
function Products({ clienteId }: { clienteId: string }) {
  const products = useCustomerProducts(clienteId);
  return (
    <QueryState query={products} loading={<SkeletonRows count={1} height={44} />}>
      {(list) =>
        list.length > 0 && (
          <Accordion variant="contained">
            <Accordion.Item value="products">
              <Accordion.Control>Itens Comprados ({list.length} SKUs)</Accordion.Control>
              <Accordion.Panel>
                <ul className={styles.rows}>
                  {list.map(({ id, codigo, nome, quantity, price }) => (
                    <li key={id} className={styles.row}>
                      <span className={styles.product}>
                        {nome ? (
                          <>
                            <span className={parts.quiet}>{codigo}</span> {nome}
                          </>
                        ) : (
                          codigo
                        )}
                      </span>
                      <span className={parts.quiet}>{formatNumber(quantity, 3)}un</span>
                      <span className={styles.value}>{formatMoney(price ?? 0)}</span>
                    </li>
                  ))}
                </ul>
              </Accordion.Panel>
            </Accordion.Item>
          </Accordion>
        )
      }
    </QueryState>
  );
}
