/*
 * Runs the reads that an order depends on and joins them into one memoized `Market`, which the
 * form sends into its draft. The draft in turn decides what is read: its customer, price table,
 * seller and product codes are arguments of the hooks, so a change there leads to new reads and
 * then a new market. Values tied to a table or customer carry its id or code along. Null or the
 * `unreadMarket` values stand for what has not arrived, and failures are collected by name for the
 * form to show and retry.
 */
import { useMemo, useState } from 'react';
import { useEmpresaConfig } from '@/access/data/companySettings';
import { useIsAdmin, useMeuCargo } from '@/access/data/roles';
import { useCombosAtivos } from '@/catalog/combos/data/fixedCombos';
import { useCombosGrupoAtivos } from '@/catalog/combos/data/groupCombos';
import { useCombosMixBonusAtivos } from '@/catalog/combos/data/mixBonusCombos';
import { usePoliticasDescontoAtivas } from '@/catalog/discounts/data/policies';
import { useBoletosSummary } from '@/customers/receivables/data/boletos';
import type { OrderDraft } from '../rules/draft';
import { tableOf } from '../rules/header/choices';
import { customerOf, customerUf, responsibleSellerOf } from '../rules/header/customer';
import { type Market, type TableRow, unreadMarket } from '../rules/market';
import { useCampanhasAtivas } from './activeCampaigns';
import {
  useCondicoesPagamentoOrder,
  useFiliais,
  useFormasPagamentoOrder,
  useOperacoes,
  useProdutosOrder,
  useTabelasPrecoOrder,
} from './catalogLists';
import { useDescontoMaximoUfValor, useDescontoMaximoVendedor } from './discountCeilings';
import { useFlexBudget } from './flexBudget';
import { useLastBranches } from './lastBranches';
import { useClients } from './orderCustomers';
import { useConfiguracoes } from './orderRules';
import { useCondicaoForma, useCondicaoPagTabela } from './paymentTerms';
import { useImpostosProduto } from './productTaxes';
import { useRetiredTable } from './retiredTable';
import { useOwnSeller, useVendedoresAtivosPedido } from './sellers';
import { usePrecosProduto } from './tablePrices';

/**
 * Missing rows give an empty map. Where two rows share a key, the later one wins.
 */
const byKey = <Row, Key extends keyof Row>(rows: readonly Row[] | undefined, key: Key) =>
  new Map((rows ?? []).map((row) => [row[key], row] as const));

/**
 * Rebuilt only when the rows array itself is another one, so the maps don't give the market a new
 * identity on each render.
 */
const useByKey = <Row, Key extends keyof Row>(rows: readonly Row[] | undefined, key: Key) =>
  useMemo(() => byKey(rows, key), [rows, key]);

type Read = { data: unknown; isError: boolean; refetch: () => unknown };

/**
 * A refetch that failed while older data is still there doesn't count: the order can go on with
 * that data.
 */
const hasFailed = ([, read]: readonly [string, Read]) => read.isError && read.data === undefined;
/**
 * Several reads may share a name; if two of the three called `combos` fail, the name appears once.
 */
const namesOfFailed = (reads: readonly (readonly [string, Read])[]) => [
  ...new Set(reads.filter(hasFailed).map(([name]) => name)),
];

/** What every order needs. Kept at hand while a page offers the form, so that it opens at once, also offline. */
export function useOrderCatalog() {
  // These are hooks and run on each render in this order, so none may be put behind a condition.
  return {
    clients: useClients(),
    products: useProdutosOrder(),
    conditions: useCondicoesPagamentoOrder(),
    methods: useFormasPagamentoOrder(),
    tables: useTabelasPrecoOrder(),
    branches: useFiliais(),
    lastBranches: useLastBranches(),
    operations: useOperacoes(),
    conditionMethods: useCondicaoForma(),
    company: useEmpresaConfig(),
    own: useConfiguracoes(),
  };
}

/** Everything the order in this draft is written against, read for its customer, table and lines. */
export function useMarket(draft: OrderDraft) {
  const { clientId, priceTableId } = draft;
  const vendedorId = responsibleSellerOf(draft);
  const customerRow = customerOf(draft);
  const tableCode = tableOf(draft)?.codigo ?? '';

  const catalog = useOrderCatalog();
  const { clients, products, conditions, methods, tables, branches, operations } = catalog;
  const { conditionMethods, company, own, lastBranches } = catalog;

  const priceRows = usePrecosProduto(priceTableId);
  const terms = useCondicaoPagTabela(tableCode);
  // The table for gifts comes from the company settings, so this read stays disabled until they
  // are there and name one.
  const bonusRows = usePrecosProduto(company.data?.tabela_preco_bonificacao_id);
  const policies = usePoliticasDescontoAtivas();
  const campaigns = useCampanhasAtivas();

  // An empty `clientId` becomes null, and the object stays the same until one of its three values
  // changes.
  const context = useMemo(
    () => ({ uf: customerRow?.uf, vendedorId, clienteId: clientId || null }),
    [customerRow?.uf, vendedorId, clientId],
  );
  const groupCombos = useCombosGrupoAtivos(context);
  const mixBonusCombos = useCombosMixBonusAtivos(context);
  // Tells the fixed combos' read whether a line already came from a combo.
  const hasKit = draft.items.some(({ comboId }) => comboId);
  const fixedCombos = useCombosAtivos(context, hasKit);
  const ceilings = useDescontoMaximoVendedor(clientId);
  const bands = useDescontoMaximoUfValor();
  const receivables = useBoletosSummary(clientId || null);

  // Repeats and line order must not make a different request: lines B, A, B and lines A, B both
  // ask for A, B.
  const codes = [...new Set(draft.items.map((line) => line.productCode))].sort();
  const taxes = useImpostosProduto(codes, customerUf(draft));

  const { flex, reads: flexReads } = useFlexBudget(draft);

  // False as well while the role is still being read or could not be read.
  const isAdmin = useIsAdmin().data === true;
  const cargo = useMeuCargo().data;
  const ownSeller = useOwnSeller(cargo?.id);
  const retiredTable = useRetiredTable(draft, tables.data);
  const sellers = useVendedoresAtivosPedido(isAdmin);

  const customers = useByKey(clients.data, 'id');
  const productsById = useByKey(products.data, 'id');
  const productsByCode = useByKey(products.data, 'codigo');
  const byProduct = useByKey<TableRow, 'produto_id'>(priceRows.data, 'produto_id');
  const bonusPrices = useByKey<TableRow, 'produto_id'>(bonusRows.data, 'produto_id');

  // A line is priced once: not by what an earlier form has read, while that is being asked again. Prices that this form
  // knows stay: the line may come back in the middle of an order, and everything is asked anew.
  const [pricedTableId, setPricedTableId] = useState('');
  // Two ways to true, both needing rows. A table already accepted by this form stays accepted
  // during later refetches. A new one is accepted when prices, products and tables have each been
  // fetched since mounting or are not being fetched now. So cached prices of table T that are
  // being asked again give false until the answer is there.
  const hasPrices =
    !!priceRows.data &&
    (pricedTableId === priceTableId ||
      [priceRows, products, tables].every((read) => read.isFetchedAfterMount || !read.isFetching));
  // Setting state during render makes React render again at once. The comparison stops the loop,
  // since the ids are equal the second time.
  if (hasPrices && pricedTableId !== priceTableId) setPricedTableId(priceTableId);
  // Null means not known yet, unlike an empty map, which is a table without prices.
  const prices = useMemo(
    () => (priceTableId && hasPrices ? { tableId: priceTableId, byProduct } : null),
    [priceTableId, hasPrices, byProduct],
  );
  const tableTerms = useMemo(
    () => (tableCode && terms.data ? { tableCode, rows: terms.data } : null),
    [tableCode, terms.data],
  );
  // A read that failed leaves no ceiling here; the backend has the last word when the order arrives.
  const ceilingRows = ceilings.data ?? (ceilings.isError ? NO_CEILINGS : null);
  // While the read is running this stays null; after a failure without data it holds an empty
  // object, so that nothing waits for ceilings that won't come.
  const sellerCeilings = useMemo(
    () => (clientId && ceilingRows ? { customerId: clientId, byProduct: ceilingRows } : null),
    [clientId, ceilingRows],
  );
  // The user's own code is added last and so replaces an entry with the same id. It also covers
  // users whose list of sellers is empty. The push changes the array made by `map`, not the
  // query's data.
  const sellerCodes = useMemo(() => {
    const known = (sellers.data ?? []).map(({ id, codigo }) => [id, codigo] as [string, string]);
    if (cargo?.codigo) known.push([cargo.id, cargo.codigo]);
    return new Map(known);
  }, [sellers.data, cargo]);

  // Without a discount or a gift that the customer has earned, the order would cost more than it should.
  const priceRules: readonly [string, Read][] = [
    ['descontos por volume', policies],
    ['campanhas', campaigns],
    ['combos', groupCombos],
    ['combos', mixBonusCombos],
    ['combos', fixedCombos],
  ];
  // Joined into a string because strings compare by value: the memo below then keeps its array
  // while the same names fail. The names are split at commas again, so none may contain one.
  const unread = namesOfFailed(priceRules).join();
  const unreadPriceRules = useMemo(() => (unread ? unread.split(',') : []), [unread]);

  const needed: readonly Read[] = [clients, products, conditions, methods, tables, company];
  // Asks for data, not for success: a refetch that fails later doesn't make the form unready
  // again.
  const isReady = needed.every((read) => read.data !== undefined);
  // Each new object here is sent to the draft and runs its rules, so its identity must change only
  // with its contents. A field added to the object needs its source in the dependency list too, or
  // the draft keeps the old value. `combosFor` names the customer only when group and mix bonus
  // combos have both been read; until then their empty defaults can't be taken for an answer.
  const market = useMemo(
    (): Market => ({
      isReady,
      customers,
      products: productsById,
      productsByCode,
      tables: tables.data ?? unreadMarket.tables,
      retiredTable,
      conditions: conditions.data ?? unreadMarket.conditions,
      methods: methods.data ?? unreadMarket.methods,
      branches: branches.data ?? unreadMarket.branches,
      lastBranches: lastBranches.data ?? null,
      operations: operations.data ?? unreadMarket.operations,
      conditionMethods: conditionMethods.data ?? null,
      prices,
      tableTerms,
      bonusPrices,
      policies: policies.data ?? null,
      campaigns: campaigns.data ?? null,
      fixedCombos: fixedCombos.data ?? null,
      groupCombos: groupCombos.data ?? unreadMarket.groupCombos,
      mixBonusCombos: mixBonusCombos.data ?? unreadMarket.mixBonusCombos,
      combosFor: groupCombos.data && mixBonusCombos.data ? clientId : null,
      sellerCeilings,
      stateBands: bands.data ?? (bands.isError ? NO_BANDS : null),
      taxes: taxes.data ?? unreadMarket.taxes,
      unreadPriceRules,
      receivables: receivables.data ? { customerId: clientId, ...receivables.data } : null,
      company: company.data ?? null,
      own: own.data ?? null,
      flex,
      isAdmin,
      ownSeller,
      sellerCodes,
    }),
    [
      isReady,
      clientId,
      customers,
      productsById,
      productsByCode,
      tables.data,
      retiredTable,
      conditions.data,
      methods.data,
      branches.data,
      lastBranches.data,
      operations.data,
      conditionMethods.data,
      prices,
      tableTerms,
      bonusPrices,
      policies.data,
      campaigns.data,
      fixedCombos.data,
      groupCombos.data,
      mixBonusCombos.data,
      sellerCeilings,
      bands.data,
      bands.isError,
      taxes.data,
      unreadPriceRules,
      receivables.data,
      company.data,
      own.data,
      flex,
      isAdmin,
      ownSeller,
      sellerCodes,
    ],
  );

  // Prices and terms belong here, too: without them the lines wait, and the order can't be sent.
  const named: readonly [string, Read][] = [
    ...needed.map((read): [string, Read] => ['catálogo', read]),
    ['filiais', branches],
    ['operações', operations],
    ['preços da tabela', priceRows],
    ['condições da tabela', terms],
    ['suas regras de venda', own],
    ['boletos do cliente', receivables],
    ['impostos', taxes],
    ...flexReads.map((read): [string, Read] => ['verba FLEX', read]),
    ...priceRules,
  ];
  // Filters the reads themselves, not their names, because `retryReads` needs each `refetch`.
  const failed = named.filter(hasFailed);
  return {
    market,
    sellers: sellers.data ?? [],
    /** Where the choices of the header come from. */
    optionReads: {
      paymentConditionId: conditions,
      paymentMethodId: methods,
      vendedorIdOverride: sellers,
      filialId: branches,
      operacaoId: operations,
    },
    productList: products.data ?? NO_PRODUCTS,
    clientList: clients.data ?? NO_CLIENTS,
    /** Reads that gave nothing; the form says so and offers another try. */
    failedReads: namesOfFailed(named),
    areTermsUnread: hasFailed(['', terms]),
    isBlockedByFailure: !isReady && failed.length > 0,
    // Asks again only for what failed in this render and leaves the other reads alone. The results
    // are not awaited; they arrive through the hooks.
    retryReads: () => {
      for (const [, read] of failed) void read.refetch();
    },
  };
}

/**
 * These empty values live outside the hook so that each render gets the same object. A literal
 * `{}` in `ceilingRows` would renew `sellerCeilings`, and with it the market, on every render.
 * Standing below the hook is fine, since they are read only when it runs.
 */
const NO_CEILINGS = {};
const NO_BANDS: Market['stateBands'] = [];
const NO_PRODUCTS: NonNullable<ReturnType<typeof useProdutosOrder>['data']> = [];
const NO_CLIENTS: NonNullable<ReturnType<typeof useClients>['data']> = [];
