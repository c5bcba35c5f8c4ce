import { useMemo } from 'react';
import { useEmpresaConfig } from '@/access/data/companySettings';
import { useOnlineStatus } from '@/offline/connection/useOnlineStatus';
import type { OrderForm } from '../../data/useOrderForm';
import { MixSuggestionsPanel } from './MixSuggestionsPanel';

/** What the customer's ideal mix says about the order, where the company works with one. */
export function MixAdvice({ form }: { form: OrderForm }) {
  const { draft, addProductById } = form;
  const { isOnline } = useOnlineStatus();
  // The engine can't be asked without a network, and the order goes on without it.
  const isOn = useEmpresaConfig().data?.modulo_mix_comercial_ativo === true && isOnline;
  const lines = useMemo(
    () => draft.items.map((line) => ({ produto_id: line.productId, quantidade: line.quantity })),
    [draft.items],
  );
  if (!isOn || !draft.clientId) return null;
  return <MixSuggestionsPanel clienteId={draft.clientId} itensAtuais={lines} onAddProduto={addProductById} />;
}
