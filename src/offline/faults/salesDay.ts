/*
 * Plays a generated history on two windows of the app that share one device and one backend, and
 * then checks that the backend holds what the salespeople did. `perform` notes each deed in plain
 * lists and passes it to the app through `insist` or `attempt`, which both go through `use`. When
 * the moments are over, `live` ends the trouble, lets the app send what is left, and compares the
 * lists with the database. The signed-in seller, the kept sessions and the windows are shared by
 * all these functions, so one history has to end before the next begins.
 */
import { expect, vi } from 'vitest';
import type { OrderDraft } from '@/orders/entry/rules/draft';
import type { TradeVisitRupture } from '../rules/storedRecords';
import { photoPathFrom, photoPathOf } from '../rules/tradePhoto';
import {
  afterSteps,
  ClosedError,
  passTime,
  runIn,
  setHasLocks,
  setTrouble,
  skipTime,
  startDevice,
  type Tab,
} from './device';
import type { Deed, History } from './history';
import { BACKEND_URL, SESSION_KEY, type Seller, type Shop } from './shop';

/** The app as one window loads it: each has its own memory, all share the device's storage. */
const loadApp = async () => {
  // The imports below are evaluated anew after this, which gives each window its own module state.
  // Without it the second window would get the modules of the first.
  vi.resetModules();
  const [
    client,
    orders,
    orderStore,
    writes,
    visits,
    photos,
    shelves,
    scheduler,
    database,
    context,
    cleaning,
    drafts,
  ] = await Promise.all([
    import('@/backend/client'),
    import('../outbox/orderOutbox'),
    import('../outbox/orderStore'),
    import('../outbox/mutationQueue'),
    import('../outbox/tradeVisits'),
    import('../outbox/tradePhotos'),
    import('../outbox/stockChecks'),
    import('../sync/scheduler'),
    import('../store/database'),
    import('../store/offlineContext'),
    import('../store/cleaning'),
    import('@/orders/entry/data/keptOrder'),
  ]);
  // Opened before time can pass: a clock that runs ahead would end the wait for it.
  await database.openOfflineDb();
  // Spread into one object, so that a deed can call any function of the app without knowing its
  // module; of two exports with the same name the later one would win.
  return {
    ...client,
    ...orders,
    ...orderStore,
    ...writes,
    ...visits,
    ...photos,
    ...shelves,
    ...scheduler,
    ...database,
    ...context,
    ...cleaning,
    ...drafts,
  };
};
type App = Awaited<ReturnType<typeof loadApp>>;
/**
 * `underWay` holds the work that has not settled yet. Opening a closed window again replaces `tab`
 * and keeps `app`.
 */
type Window = { tab: Tab; app: App; underWay: Set<Promise<unknown>> };

/**
 * What was ordered, as the checks expect it. `id` finds the order in the outbox, `idempotencyKey`
 * finds it in the backend.
 */
type Order = {
  seller: Seller;
  id: string;
  idempotencyKey: string;
  pedido: Record<string, unknown>;
  itens: Record<string, unknown>[];
};
/**
 * `mark` is written into the row as its remark and finds it again in the backend, even for a visit
 * whose `id` is not known here.
 */
type PlannedVisit = {
  seller: Seller;
  id: string | null;
  mark: string;
  status: string;
  isDropped: boolean;
  /** By the office; a change made after that finds nothing to change. */
  isGone?: boolean;
  /**
   * Set anew at each change of status, so it tells whether the last one came after the office had
   * deleted the visit.
   */
  isChangedWhenGone?: boolean;
};
type TypedOrder = { seller: Seller; clientId: string; quantity: number };
type ShelfCount = { id: string; quantity: number };
/** `rows` are the ids of the blocks and counts last saved, which a form that is opened next has read. */
type TradeVisit = {
  /**
   * `note` is new at each save, which tells the rows and photos of the last save from those of
   * earlier ones.
   */
  seller: Seller;
  id: string;
  note: string;
  photos: number;
  ruptures: number;
  rows: string[];
};

/** The latest ones first: troubles come from touching the same thing again. */
const pick = <T>(things: T[], which: number): T | undefined => things.at(-1 - (which % (things.length || 1)));

/** Longer than the longest wait between two attempts. */
const NEXT_ATTEMPT_MS = 31 * 60_000;

/**
 * Starts the device and both windows once; `live` can then be called for one history after
 * another, as it begins by clearing the device.
 */
export async function openSalesDay(shop: Shop) {
  const { db, backend, tenant, ids, sellers } = shop;
  startDevice(backend.fetch, BACKEND_URL, backend.context.anonKey);
  // The windows load one after the other, because `loadApp` resets a module registry that both
  // loads use.
  const windows: [Window, Window] = [
    { tab: { isClosed: false }, app: await loadApp(), underWay: new Set() },
    { tab: { isClosed: false }, app: await loadApp(), underWay: new Set() },
  ];
  // Sessions of sellers who have signed out, put back when they return without asking the backend
  // for a new one.
  const sessions = new Map<Seller, string>();
  // Who is signed in on the device, for both windows; null when nobody is.
  let seller: Seller | null = null;
  // Rises with each photo and is added to the clock, so that two photos taken in the same
  // millisecond get different times.
  let photosTaken = 0;

  /** A closed app is opened again before its next use, when nothing of it runs any more. */
  async function use<T>(window: Window, work: (app: App) => Promise<T>): Promise<T> {
    // Asked again after each wait, since another caller may have opened the window meanwhile,
    // started work in it and seen it close again.
    while (window.tab.isClosed && window.underWay.size > 0) {
      await passTime(Promise.allSettled([...window.underWay]));
    }
    // A new object, not a flag set back: work that began in the closed tab still holds the old one
    // and goes on seeing it as closed.
    if (window.tab.isClosed) window.tab = { isClosed: false };
    const { tab } = window;
    const running = runIn(tab, () => work(window.app));
    window.underWay.add(running);
    try {
      const result = await running;
      // The app may have finished just as its window closed. Nobody saw that result, so it counts
      // as cut off and `insist` does the work again.
      if (tab.isClosed) throw new ClosedError();
      return result;
    } catch (error) {
      // Once the tab is closed, whatever error comes out is taken as a result of the closing, so
      // callers need to know one kind of error only.
      throw tab.isClosed ? new ClosedError() : error;
    } finally {
      // Removed on success and on failure alike; an entry left behind would keep the loop above
      // waiting for ever once the window closes.
      window.underWay.delete(running);
    }
  }

  /** People repeat what they did until the app has said that it is saved. */
  async function insist(window: Window, work: (app: App) => Promise<unknown>) {
    // Has no limit of attempts, so `work` may run many times: ids and photos have to be made
    // before the call, or each repetition would save a new thing.
    for (;;) {
      try {
        await use(window, work);
        return;
      } catch (error) {
        // The app's full-storage error is known by the start of its text; if that text changes, a
        // full device ends the test with an error here instead of a repetition.
        const isFull = (error as Error).message.startsWith('O armazenamento deste aparelho está cheio');
        if (!(error instanceof ClosedError) && !isFull) throw error;
      }
    }
  }

  async function signOut() {
    // Makes a sign-out without a seller do nothing, so `signIn` and `clearDevice` can call this in
    // any state.
    if (!seller) return;
    const stored = localStorage.getItem(SESSION_KEY);
    // Kept before it is removed below. If nothing is stored any more, the older copy is dropped
    // too, and the next sign-in asks the backend.
    if (stored) sessions.set(seller, stored);
    else sessions.delete(seller);
    localStorage.removeItem(SESSION_KEY);
    const { id } = seller;
    // Set before the wait below: deeds of the same moment then find nobody signed in, and a second
    // sign-out returns at once.
    seller = null;
    await insist(windows[0], (app) => app.clearOfflineDataOnLogout(id));
  }

  async function signIn(next: Seller) {
    // Also happens when `next` is signed in already, so signing in again clears the device like
    // any other change of seller.
    await signOut();
    // A kept session goes back unchanged, even if 'end-session' has deleted it in the backend; the
    // app then starts with one that the server no longer knows.
    localStorage.setItem(SESSION_KEY, sessions.get(next) ?? (await shop.signIn(next)));
    seller = next;
    windows[0].app.saveOfflineContext(next.id, { tenantId: tenant.id });
  }

  async function clearDevice() {
    // Trouble ends first, so that faults left over from a history that failed midway do not
    // disturb the clearing.
    setTrouble({ network: [], kills: [] });
    await signOut();
    // Unfinished orders lie in `localStorage` under a key for each seller, which clearing the
    // stores below does not reach.
    for (const { id } of sellers) localStorage.removeItem(`pedidos-em-digitacao:${id}`);
    await use(windows[0], async (app) => {
      const device = await app.openOfflineDb();
      for (const store of [
        'pedidoOutbox',
        'mutationQueue',
        'tradeVisitas',
        'tradeFotosPendentes',
        'stockChecks',
      ] as const)
        await device.clear(store);
    });
  }

  /** One history, then calm weather, then the account of what became of everything. */
  async function live({ hasLocks, moments, network, kills, fullFor }: History) {
    const orders: Order[] = [];
    const planned: PlannedVisit[] = [];
    const trade: TradeVisit[] = [];
    const shelves: ShelfCount[] = [];
    const typed: TypedOrder[] = [];
    // The device is cleared and the first seller signed in before trouble starts, so each history
    // begins from the same state.
    await clearDevice();
    setHasLocks(hasLocks);
    await signIn(sellers[0]);
    setTrouble({ network, kills, fullFor });

    // A moment has to end before the next begins; deeds overlap within one moment only.
    for (const moment of moments) {
      // Runs its deeds one after another. `after` counts from the end of the deed before, or from
      // the start of the list for the first.
      const inTurn = async (deeds: typeof moment) => {
        for (const { after, deed } of deeds) {
          await afterSteps(after);
          await perform(deed, { orders, planned, trade, shelves, typed });
        }
      };
      // Nobody edits one visit in two places in the same second, or leaves before a repeated tap has worked.
      const patient = moment.filter(
        ({ deed }) => deed.do.endsWith('-visit') || (deed.do === 'order' && deed.triedOnline),
      );
      // Each other deed gets a list of its own and so overlaps with the rest. This has to be
      // worked out before `patient` is emptied below, or its deeds would run twice.
      const others = moment.filter((entry) => !patient.includes(entry)).map((entry) => [entry]);
      // With a sign-in or sign-out in the moment, the patient deeds run to their end first, and
      // `splice` empties the list so that they do not run again. For a changed visit, a sync and a
      // sign-out, the change is saved first, then the other two overlap.
      if (moment.some(({ deed }) => deed.do.startsWith('sign-'))) await inTurn(patient.splice(0));
      await Promise.all([patient, ...others].map(inTurn));
    }
    setTrouble({ network: [], kills: [] });
    // Has to come before the calm weather, which sends what waits: this looks at the state that
    // the trouble itself left behind.
    await nothingIsLostSoFar(orders);
    await arriveInCalmWeather();
    await everyOrderArrivedOnce(orders);
    await everyVisitIsAsLastPlanned(planned);
    await everyTradeVisitIsAsLastSaved(trade);
    await everyShelfWasCountedOnce(shelves);
    everyTypedOrderIsStillThere(typed);
  }

  // The record of one history. `perform` adds to these lists, and later deeds pick their targets
  // from them.
  type Work = {
    orders: Order[];
    planned: PlannedVisit[];
    trade: TradeVisit[];
    shelves: ShelfCount[];
    typed: TypedOrder[];
  };

  async function perform(deed: Deed, work: Work) {
    // Moves the fake clock and runs the timers that fall due: 20 minutes are 1,200,000 ms.
    if (deed.do === 'wait') return void vi.advanceTimersByTime(deed.minutes * 60_000);
    if (deed.do === 'sign-in') return signIn(sellers[deed.seller]);
    if (deed.do === 'sign-out') return signOut();
    // Touches the database only. The session in `localStorage` stays, so the app learns of the
    // loss when it next uses it.
    if (deed.do === 'end-session')
      return void (seller && (await db.query('delete from auth.sessions where user_id = $1', [seller.id])));
    if (deed.do === 'office-deletes') return deleteAtOffice(pick(work.planned, deed.which));
    if (deed.do === 'type-order') return void (seller && typeOrder(seller, deed.quantity, work.typed));
    const window = windows[deed.tab];
    // Comes before the check for a seller, so a sync is also tried while nobody is signed in.
    if (deed.do === 'sync') return attempt(window, (app) => app.runSyncCycle('teste'));
    if (!seller) return;
    // Held fast here, because `seller` may change while the deed waits; what was begun stays with
    // the one who began it.
    const me = seller;

    switch (deed.do) {
      case 'order': {
        // One object serves the direct attempt and both taps, so all of them carry the same id and
        // idempotency key, and the backend should end up with one order.
        const order = newOrder(me, deed.lines);
        work.orders.push(order);
        // The result is not looked at: the order goes to the outbox as well, whether or not it has
        // arrived this way.
        if (deed.triedOnline) await attempt(window, (app) => sendDirectly(app, order));
        const save = (app: App) =>
          app.enqueueOrder({ ...order, roteiroUpdate: null, tenantId: tenant.id, userId: me.id });
        // The second tap falls in the other window (tab 0 gives 1, tab 1 gives 0) and overlaps
        // with the first.
        await Promise.all([
          insist(window, save),
          deed.tappedTwice && insist(windows[(1 - deed.tab) as 0 | 1], save),
        ]);
        return;
      }
      case 'resend': {
        // Picks from the orders of both sellers, and from those that have arrived too, so a resend
        // may ask for an order that is not the user's or no longer waits.
        const order = pick(work.orders, deed.which);
        if (order) await attempt(window, (app) => app.retryOutboxOrder(order.id));
        return;
      }
      case 'count-shelf': {
        // The id is made outside `insist`, so a repeated save carries the same one and does not
        // become a second count.
        const count = { id: crypto.randomUUID(), quantity: deed.quantity };
        work.shelves.push(count);
        await insist(window, (app) =>
          app.saveStockCheck({
            id: count.id,
            tenant_id: tenant.id,
            cliente_id: ids.cliente,
            produto_id: ids.produto,
            quantidade_estoque: count.quantity,
            data_registro: new Date().toISOString(),
            synced: false,
          }),
        );
        // The count is saved by now, so this sending may be cut off without a loss; a later sync
        // can send it.
        return attempt(window, (app) => app.flushStockChecks());
      }
      default:
        return performVisit(deed, me, work);
    }
  }

  async function deleteAtOffice(visit?: PlannedVisit) {
    if (!visit?.id) return;
    // `returning id` tells whether there was a row. A visit that is still on the phone alone
    // deletes nothing and is not marked as gone.
    const { rows } = await db.query('delete from roteiros_visita where id = $1 returning id', [visit.id]);
    if (rows.length > 0) visit.isGone = true;
  }

  /** Each for a customer of its own, as unfinished orders are kept by customer. */
  function typeOrder(me: Seller, quantity: number, typed: TypedOrder[]) {
    const clientId = crypto.randomUUID();
    // Written through the first window and read back through the second in the final check, so the
    // draft has to be found outside the memory of the window that wrote it.
    const kept = windows[0].app.openKeptOrder(me.id, {});
    kept.write({ clientId, items: [{ quantity }], followed: {} } as unknown as OrderDraft);
    kept.writeNow();
    typed.push({ seller: me, clientId, quantity });
  }

  // Takes the kinds of deed that `perform` has not dealt with itself, all of them about visits.
  async function performVisit(
    deed: Exclude<
      Deed,
      {
        do:
          | 'order'
          | 'resend'
          | 'count-shelf'
          | 'sync'
          | 'wait'
          | 'sign-in'
          | 'sign-out'
          | 'end-session'
          | 'office-deletes'
          | 'type-order';
      }
    >,
    me: Seller,
    { planned, trade }: Work,
  ) {
    const window = windows[deed.tab];
    switch (deed.do) {
      case 'plan-visit': {
        const visit = {
          seller: me,
          id: deed.withId ? crypto.randomUUID() : null,
          mark: crypto.randomUUID(),
          status: 'programada',
          isDropped: false,
        };
        planned.push(visit);
        // Without an id the row has none here, and `enqueueMutation` makes a new one at each call.
        // A repeated call would therefore queue a second visit, which the search by `mark` below
        // prevents.
        const row = {
          ...(visit.id && { id: visit.id }),
          cliente_id: ids.cliente,
          data_programada: '2026-03-10',
          observacoes: visit.mark,
        };
        return insist(window, async (app) => {
          // Without an id of its own a person would see in the list that the visit is there already.
          const queued = (await app.listDueMutations(true)).some(
            (entry) => entry.data.observacoes === visit.mark,
          );
          if (!queued) await app.enqueueMutation({ type: 'insert', table: 'roteiros_visita', data: row });
        });
      }
      case 'change-visit':
      case 'drop-visit': {
        const visit = pick(planned, deed.which);
        // Passes over visits without a known id, those of the other seller and those already
        // dropped, so the deed may do nothing.
        if (!visit?.id || visit.seller !== me || visit.isDropped) return;
        const { id } = visit;
        if (deed.do === 'drop-visit') {
          visit.isDropped = true;
          return insist(window, (app) =>
            app.enqueueMutation({ type: 'delete', table: 'roteiros_visita', data: { id } }),
          );
        }
        visit.status = deed.status;
        // A change made before the office deleted the visit may have arrived in time, so only a
        // later one has to show up as refused at the end.
        visit.isChangedWhenGone = visit.isGone;
        return insist(window, (app) =>
          app.enqueueMutation({
            type: 'update',
            table: 'roteiros_visita',
            data: { id, status: deed.status },
          }),
        );
      }
      case 'trade-visit':
      case 'edit-trade-visit': {
        // An edit drawn before there is any trade visit finds none and becomes a new visit.
        const earlier = deed.do === 'edit-trade-visit' ? pick(trade, deed.which) : undefined;
        if (earlier && earlier.seller !== me) return;
        const visit = earlier ?? {
          seller: me,
          id: crypto.randomUUID(),
          note: '',
          photos: 0,
          ruptures: 0,
          rows: [],
        };
        if (!earlier) trade.push(visit);
        const { photos, ruptures } = deed;
        // Read before the visit gets its new rows below: the app is told which rows the form had
        // seen, which are those of the save before.
        const lidos = visit.rows;
        // One list for both kinds, photo blocks first. With 2 photos and 1 rupture, `rows[0]` and
        // `rows[1]` are the blocks and `rows[2]`, at `photos + 0`, is the rupture.
        const rows = Array.from({ length: photos + ruptures }, () => crypto.randomUUID());
        Object.assign(visit, { note: crypto.randomUUID(), photos, ruptures, rows });
        // Copied out because `visit` changes with a later edit, while a repeated save has to write
        // what this deed meant.
        const { id, note } = visit;
        // Taken before `insist`, so a repeated save brings the same pictures under the same paths.
        const taken = Array.from({ length: photos }, (_, index) => photoOf(id, index, note));
        return insist(window, (app) =>
          app.saveTradeVisitLocally(
            {
              id,
              tenantId: tenant.id,
              promotorId: me.id,
              clienteId: ids.cliente,
              dataVisita: '2026-03-10',
              visita: { observacoes: note },
              lidos,
              itens: taken.map(({ place, path }, index) => ({
                id: rows[index],
                sequencia: place.sequencia,
                grupo_id: null,
                observacao: note,
                foto1_url: path,
              })),
              rupturas: Array.from({ length: ruptures }, (_, index) => rupture(index, rows[photos + index])),
            },
            taken,
          ),
        );
      }
    }
  }

  /** What may fail or be cut off, as everything that needs the network. */
  async function attempt(window: Window, work: (app: App) => Promise<unknown>) {
    try {
      await use(window, work);
    } catch (error) {
      // Only a closed window is forgiven, and the work is not repeated; other errors end the test.
      if (!(error instanceof ClosedError)) throw error;
    }
  }

  // Quantities rise from 1, so three lines hold 1, 2 and 3 and cost 10.5 + 21 + 31.5 = 63. These
  // halves are exact as floating-point numbers, so the total can later be compared for equality.
  function newOrder(owner: Seller, lines: number): Order {
    const idempotencyKey = crypto.randomUUID();
    const itens = Array.from({ length: lines }, (_, index) => ({
      produto_id: ids.produto,
      quantidade: index + 1,
      preco_unitario: 10.5,
      valor_total: 10.5 * (index + 1),
    }));
    const valor_total = itens.reduce((sum, item) => sum + item.valor_total, 0);
    const pedido = {
      tenant_id: tenant.id,
      idempotency_key: idempotencyKey,
      cliente_id: ids.cliente,
      valor_total,
      observacoes: `de ${owner.name}`,
    };
    return { seller: owner, id: crypto.randomUUID(), idempotencyKey, pedido, itens };
  }

  /** As order entry does while it has signal, before the order goes to the outbox with the same identity. */
  const sendDirectly = async (app: App, { pedido, itens }: Order) =>
    void (await app.supabase.rpc('create_pedido_com_itens', {
      p_pedido: pedido as never,
      p_itens: itens as never,
    }));

  /** Its content tells later whether the photo that arrived is the last one taken for its place. */
  const photoOf = (visitId: string, index: number, note: string) => {
    // `sequencia` counts from 1 while the picture's text holds the index from 0;
    // `everyPhotoArrived` subtracts 1 to match them.
    const place = { grupoId: '', sequencia: index + 1, field: 'foto1_url' as const };
    photosTaken += 1;
    const takenAt = Date.now() + photosTaken;
    const picture = new Blob(
      [new Uint8Array([0xff, 0xd8, 0xff, 0xe0]), `${'.'.repeat(12)}${note}/${index}`],
      {
        type: 'image/jpeg',
      },
    );
    return { place, picture, path: photoPathOf(tenant.id, visitId, place, takenAt), takenAt };
  };

  const rupture = (index: number, id?: string) =>
    ({ id, produto_id: ids.produto, qt_estoque: index, status_ruptura: 'ruptura' }) as TradeVisitRupture;

  // Returns each row with this key, so that a duplicate shows. The casts give plain numbers, and
  // the quantities come in rising order, as `newOrder` makes them.
  const readOrders = async (order: Order) =>
    (
      await db.query<Record<string, unknown>>(
        `select p.observacoes, p.valor_total::float, p.digitado_por_user_id,
           (select json_agg(i.quantidade::float order by i.quantidade) from itens_pedido i where i.pedido_id = p.id) as quantities
         from pedidos p where idempotency_key = $1`,
        [order.idempotencyKey],
      )
    ).rows;

  async function nothingIsLostSoFar(orders: Order[]) {
    const device = await use(windows[0], (app) => app.listAllOutboxOrders());
    for (const order of orders) {
      // An order that was given up still counts as waiting, since it is on the device and can be
      // sent again.
      const waits = device.some((entry) => entry.id === order.id && entry.status !== 'sent');
      const arrived = (await readOrders(order)).length;
      expect(arrived, 'an order arrives at most once').toBeLessThanOrEqual(1);
      // Both may hold at once: the order arrived, but the device has not learned of it and still
      // keeps it as unsent.
      expect(waits || arrived === 1, 'an order waits on the device or has arrived').toBe(true);
    }
  }

  /** Everybody signs in once more, has signal, and sends again what was given up. */
  async function arriveInCalmWeather() {
    // What waits belongs to the seller who made it, so each of them has to be signed in for their
    // own work to go out.
    for (const person of sellers) {
      await signOut();
      // Has to follow the sign-out, which has just kept the session again. Without it the next
      // sign-in could bring back one that the server has ended.
      sessions.delete(person);
      await signIn(person);
      // Going through all twelve attempts is no failure here; what is still missing then shows in
      // the checks that follow.
      for (let attempts = 0; attempts < 12; attempts += 1) {
        // Brings every wait between attempts to its end, so that each round finds the entries due.
        await skipTime(NEXT_ATTEMPT_MS);
        // The windows take turns, so work that one of them left behind also has to be sent by the
        // other.
        const isAllSent = await use(windows[(attempts % 2) as 0 | 1], async (app) => {
          for (const entry of await app.listUnsentOutboxOrders()) {
            if (entry.status === 'dead') await app.retryOutboxOrder(entry.id);
          }
          // Refused writes get another chance in each round. Those refused again are not in the
          // counts below, so a change to a deleted visit does not keep the loop going.
          await app.reviveRefusedMutations();
          await app.runSyncCycle('calmaria');
          const waiting =
            (await app.listUnsentOutboxOrders()).length +
            (await app.countQueuedMutations()) +
            (await app.countUnsentTradeVisits()) +
            (await app.countPendingTradePhotos()) +
            (await app.countUnsyncedStockChecks());
          return waiting === 0;
        });
        if (isAllSent) break;
      }
    }
  }

  async function everyOrderArrivedOnce(orders: Order[]) {
    const device = await use(windows[0], (app) => app.listAllOutboxOrders());
    for (const order of orders) {
      // Compared as a whole list, so a missing order, a second copy and altered contents all fail
      // here.
      expect(await readOrders(order), 'the order stands in the backend once, as it was taken').toEqual([
        {
          observacoes: order.pedido.observacoes,
          valor_total: order.pedido.valor_total,
          digitado_por_user_id: order.seller.id,
          quantities: order.itens.map((item) => item.quantidade),
        },
      ]);
      // A sign-out takes those that have arrived.
      expect(device.find((entry) => entry.id === order.id)?.status ?? 'sent').toBe('sent');
    }
  }

  async function everyVisitIsAsLastPlanned(planned: PlannedVisit[]) {
    // With `true` the list covers the whole device, including the writes of the seller who is not
    // signed in now.
    const waiting = await use(windows[0], (app) => app.listDueMutations(true));
    for (const { id, mark, status, isDropped, seller: owner, isGone, isChangedWhenGone } of planned) {
      const { rows } = await db.query(
        'select status, vendedor_id from roteiros_visita where observacoes = $1',
        [mark],
      );
      // A deleted visit may stand there again if its insert was sent once more; then the usual
      // check below applies to it.
      if (isGone && rows.length === 0) {
        const isShown = waiting.some((entry) => entry.status === 'dead' && entry.data.id === id);
        // A dropped visit is left out, because a delete that has been sent also removes the
        // refused changes to its row from the queue.
        if (isChangedWhenGone && !isDropped)
          expect(isShown, 'a change to what the office deleted is shown as refused').toBe(true);
        continue;
      }
      // Found by `mark`, so a visit inserted twice under different ids would give two rows and
      // fail.
      expect(rows, 'the visit stands in the plan once, as last changed').toEqual(
        isDropped ? [] : [{ status, vendedor_id: owner.id }],
      );
    }
  }

  async function everyTradeVisitIsAsLastSaved(trade: TradeVisit[]) {
    for (const { id, note, photos, ruptures } of trade) {
      // `photos` counts the blocks with the latest note, `blocks` counts all of them. If a visit
      // with 2 blocks is edited to 1 and an old block stays, `blocks` is larger than `photos` and
      // the check fails.
      const { rows } = await db.query(
        `select observacoes,
           (select count(*)::int from trade_visita_itens where visita_id = v.id and observacao = v.observacoes) as photos,
           (select count(*)::int from trade_visita_itens where visita_id = v.id) as blocks,
           (select count(*)::int from trade_visita_rupturas where visita_id = v.id) as ruptures
         from visitas v where id = $1`,
        [id],
      );
      expect(rows, 'the trade visit stands there once, with the rows last saved').toEqual([
        { observacoes: note, photos, blocks: photos, ruptures },
      ]);
      await everyPhotoArrived(id, note);
    }
  }

  async function everyPhotoArrived(visitId: string, note: string) {
    const { rows } = await db.query<{ sequencia: number; foto1_url: string }>(
      'select sequencia, foto1_url from trade_visita_itens where visita_id = $1',
      [visitId],
    );
    for (const { sequencia, foto1_url: address } of rows) {
      const path = photoPathFrom(address);
      const content = await passTime(
        use(windows[0], (app) => app.supabase.storage.from('trade-fotos').download(path ?? '')),
      );
      // Block 2 has to contain the note followed by `/1`. A picture from an earlier save carries
      // an older note and fails.
      expect(await content.data?.text(), 'the block shows the last photo taken for it').toContain(
        `${note}/${sequencia - 1}`,
      );
    }
  }

  async function everyShelfWasCountedOnce(shelves: ShelfCount[]) {
    const { rows } = await db.query<{ quantity: number }>(
      'select quantidade_estoque::float as quantity from stock_checks order by 1',
    );
    // Emptied before the comparison, so that even a failing one leaves no counts for the next
    // history, which compares the whole table again.
    await db.exec('delete from stock_checks');
    // Sorted as numbers to match the query; the default order compares text and would put 10
    // before 9. Equal counts stay side by side, so a lost or doubled one changes the length.
    const counted = shelves.map(({ quantity }) => quantity).sort((a, b) => a - b);
    expect(
      rows.map(({ quantity }) => quantity),
      'each count of a shelf arrives once',
    ).toEqual(counted);
  }

  // Asks for the drafts of both sellers, whoever is signed in now: neither signing out nor the
  // calm weather may have removed them.
  function everyTypedOrderIsStillThere(typed: TypedOrder[]) {
    for (const { seller: owner, clientId, quantity } of typed) {
      const kept = windows[1].app.openKeptOrder(owner.id, { preselectedClientId: clientId }).find();
      expect(kept?.draft.items, 'an unfinished order waits for whoever typed it').toEqual([{ quantity }]);
    }
  }

  return { live, close: () => passTime(db.close()) };
}
