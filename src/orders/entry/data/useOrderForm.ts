import { useQueryClient } from '@tanstack/react-query';
import { useEffect, useMemo, useRef, useState, useSyncExternalStore } from 'react';
import { useQuery } from '@/backend/queries';
import { readPosition } from '@/shared/device';
import { errorMessageOf, explainFailure } from '@/shared/errors';
import { beginLongOperation, endLongOperation } from '@/shared/longOperation';
import { notice } from '@/shared/notices';
import { toNumber } from '@/shared/toNumber';
import { isSaveBlocked } from '../rules/checks/orderChecks';
import { isDirty } from '../rules/draft';
import type { ProductSuggestion } from '../rules/events';
import type { OrderProduct } from '../rules/market';
import { createDraftStore } from './draftStore';
import { fetchOtherProducts, loadStoredOrder } from './loadStoredOrder';
import { fetchMissingProduct } from './missingProduct';
import { useOrderSaving } from './saving/useOrderSaving';
import { findCustomerSeller } from './sellers';
import { fetchUnitsToAdd } from './storedParts';
import { useMarket } from './useMarket';
import { useRecovery } from './useRecovery';

export type OrderFormInputs = {
  /** The stored order to change. */
  orderId?: string | null;
  /** The stored order to copy into a new one. */
  replicateFromOrderId?: string | null;
  preselectedClientId?: string | null;
  /** The visit that the saved order closes. */
  roteiroId?: string | null;
  recommendActionId?: string | null;
  /** After a save; the form is emptied by being taken off the screen. */
  onSaved: () => void;
};

/** What an order can be suggested from: an id, and what is known where the product isn't on the list. */
export type Suggested = { produto_id: string; nome: string; preco_venda?: number | null };

/**
 * One opening of the order form. Render what uses it only while the form is open: closing it ends the draft.
 * Screens show `draft` through the selectors in `rules/` and change it with `send`.
 */
export function useOrderForm(inputs: OrderFormInputs) {
  const { orderId, replicateFromOrderId, preselectedClientId, onSaved } = inputs;
  const [store] = useState(createDraftStore);
  const draft = useSyncExternalStore(store.subscribe, store.read);
  const { send } = store;
  const { market, areTermsUnread, ...reads } = useMarket(draft);
  const isReady = market.isReady;

  // The one way from what was read into the draft; every rule that follows runs there.
  useEffect(() => {
    send({ type: 'marketRead', market });
  }, [send, market]);

  useEffect(() => {
    if (preselectedClientId && !orderId) send({ type: 'customerPreselected', clientId: preselectedClientId });
  }, [send, preselectedClientId, orderId]);

  const source = useStoredSource(orderId || replicateFromOrderId);
  const { data: stored } = source;
  const isSourceTaken = useRef(false);
  useEffect(() => {
    if (!stored || !isReady || isSourceTaken.current) return;
    isSourceTaken.current = true;
    if (orderId) {
      send({ type: 'storedOrderOpened', ...stored });
      return;
    }
    const copy = (otherProducts: OrderProduct[]) =>
      send({ type: 'storedOrderCopied', ...stored, otherProducts });
    fetchOtherProducts(stored.lines, store.read().market.products).then(copy, (error) => {
      // The report of the copy names the lines whose products are missing.
      console.warn('[OrderFormDialog] Falha ao carregar produtos do pedido:', error);
      copy([]);
    });
  }, [store, send, stored, isReady, orderId]);

  const storedPosition = draft.editedOrder?.latitude;
  const needsPosition =
    !orderId || (!!draft.editedOrder && storedPosition == null && !!market.own?.exigir_geolocalizacao_pedido);
  useEffect(() => {
    if (!needsPosition) return;
    readPosition().then(
      ({ latitude, longitude }) => send({ type: 'positionCaptured', lat: latitude, lng: longitude }),
      (error) => console.warn('Geolocation error:', errorMessageOf(error)),
    );
  }, [send, needsPosition]);

  // A new version of the app waits until nothing typed can be lost.
  const holdsWork = isDirty(draft);
  useEffect(() => {
    if (!holdsWork) return;
    beginLongOperation();
    return endLongOperation;
  }, [holdsWork]);

  // Products that are still being read: an order saved meanwhile waits for them.
  const [additions] = useState(() => new Set<Promise<unknown>>());

  const actions = useMemo(() => {
    const chooseCustomer = async (clientId: string) => {
      const chosen = send({ type: 'customerChosen', clientId });
      if (chosen.vendedorIdOverride || !clientId) return;
      // Without a network nobody is found, and the save asks the device's catalog.
      const vendedorId = await findCustomerSeller(clientId).catch(() => null);
      if (vendedorId) send({ type: 'sellerFound', clientId, vendedorId });
    };

    const awaited =
      <Args extends unknown[], Result>(add: (...args: Args) => Promise<Result>) =>
      (...args: Args) => {
        const adding = add(...args);
        additions.add(adding);
        return adding.finally(() => additions.delete(adding));
      };

    /** Tells whether the product is in the order now because of this. */
    const addProduct = async (product: OrderProduct, quantity?: number, suggestion?: ProductSuggestion) => {
      const units = await fetchUnitsToAdd(product.id);
      const before = store.read().items.length;
      const after = send({ type: 'productAdded', product, units, quantity, suggestion });
      return after.items.length > before && after.items.some(({ productId }) => productId === product.id);
    };

    const addProductById = async (
      productId: string,
      _name: string,
      price: number | null | undefined,
      quantity: number,
      suggestion?: ProductSuggestion,
    ) => {
      let product = store.read().market.products.get(productId) ?? null;
      try {
        product ??= await fetchMissingProduct(productId, price);
      } catch (error) {
        notice.error(`Erro ao buscar produto: ${explainFailure(error)}`);
        return false;
      }
      if (product) return addProduct(product, quantity, suggestion);
      notice.error('Produto não encontrado');
      return false;
    };

    const addSuggestedProduct = (
      suggestion: Suggested & { quantidade_sugerida?: number | null },
      quantity: number,
      suggestionRunId?: string,
    ) =>
      addProductById(suggestion.produto_id, suggestion.nome, suggestion.preco_venda, Math.round(quantity), {
        quantidadeSugerida: toNumber(suggestion.quantidade_sugerida),
        suggestionRunId,
      });

    const showItems = () => {
      send({ type: 'lineOpened', lineId: null });
      send({ type: 'tabShown', tab: 'itens' });
    };

    const applySuggestion = async (...args: Parameters<typeof addSuggestedProduct>) => {
      const isAdded = await addSuggestedProduct(...args);
      if (isAdded) {
        showItems();
        // Of many taken at once only the last is told: one under the other they would cover the order.
        notice.success(`${args[0].nome} adicionado ao pedido`, { id: 'sugestao-adicionada' });
      }
      return isAdded;
    };

    /** One after the other; gives the ids of those that were added. */
    const applySuggestions = async (
      suggestions: readonly (Suggested & { quantidade_sugerida: number })[],
      suggestionRunId?: string,
    ) => {
      const added: string[] = [];
      for (const suggestion of suggestions) {
        if (await addSuggestedProduct(suggestion, suggestion.quantidade_sugerida, suggestionRunId)) {
          added.push(suggestion.produto_id);
        }
      }
      showItems();
      if (added.length > 0) notice.success(`${added.length} sugestões aplicadas ao pedido`);
      return added;
    };

    return {
      chooseCustomer,
      addProduct: awaited(addProduct),
      addProductById: awaited(addProductById),
      applySuggestion: awaited(applySuggestion),
      applySuggestions: awaited(applySuggestions),
    };
  }, [store, send, additions]);

  // A combo added before would go without the surcharge that the stored prices hold.
  const isSurchargeAwaited = draft.followed.surcharge === null && !areTermsUnread;
  const isSourceBuilt = orderId ? !!draft.editedOrder : !replicateFromOrderId || draft.itemsLoaded;
  const { kept, ...recovery } = useRecovery(store, inputs, isReady && isSourceBuilt);
  // An order for somebody else leaves the visit open.
  const roteiroId = draft.clientId === preselectedClientId ? inputs.roteiroId : null;
  const saving = useOrderSaving(store.read, kept, { ...inputs, roteiroId }, additions, onSaved);
  return {
    draft,
    send,
    ...actions,
    ...saving,
    ...recovery,
    ...reads,
    isSaveBlocked: saving.isSaving || isSaveBlocked(draft),
    /** Nothing to show yet; with `sourceError` or `isBlockedByFailure` nothing will come without another try. */
    isLoading: !draft.market.isReady || (!!orderId && (!draft.editedOrder || isSurchargeAwaited)),
    sourceError: stored ? null : source.error,
    retrySource: source.refetch,
  };
}

export type OrderForm = ReturnType<typeof useOrderForm>;

/** Read anew at each opening: nobody should change an order as it stood yesterday. */
function useStoredSource(orderId: string | null | undefined) {
  const queryClient = useQueryClient();
  const [opening] = useState(() => Date.now());
  return useQuery({
    queryKey: ['pedido-no-formulario', orderId, opening],
    reads: [
      'clientes',
      'flex_custos_pedido',
      'combos',
      'combos_itens',
      'itens_pedido',
      'pedidos',
      'produtos',
      'produtos_unidades',
      'unidades_medida',
    ],
    queryFn: () => loadStoredOrder(queryClient, orderId!),
    enabled: !!orderId,
    staleTime: Number.POSITIVE_INFINITY,
    gcTime: 0,
  });
}
