/*
 * Places the ideal mix score and the mix suggestions beside an order, both fed with the same
 * reduced list of its lines. Nothing appears unless the company setting is on and a customer is
 * chosen. The score also needs a customer type, the suggestions a connection. A suggestion that is
 * taken goes back to the order through addProductById.
 */
import { useMemo } from 'react';
import { useEmpresaConfig } from '@/access/data/companySettings';
import { MixIdealScoreCard } from '@/mix/components/MixIdealScoreCard';
import { useOnlineStatus } from '@/offline/connection/useOnlineStatus';
import type { OrderForm } from '../../data/useOrderForm';
import { customerOf } from '../../rules/header/customer';
import { resolveTablePrice } from '../../rules/pricing/tablePrice';
import { MixSuggestionsPanel } from './MixSuggestionsPanel';

/** What the customer's ideal mix says about the order, where the company works with one. */
export function MixAdvice({ form }: { form: OrderForm }) {
  const { draft, addProductById } = form;
  const { items, market, clientId } = draft;
  const { isOnline } = useOnlineStatus();
  // Compared with true, so the advice stays hidden while the setting is still loading or absent.
  const isOn = useEmpresaConfig().data?.modulo_mix_comercial_ativo === true;
  const { products } = market;
  const lines = useMemo(
    () =>
      items.map((line) => {
        // A product that is not in the market's list still gets an entry, named by the line
        // itself.
        const product = products.get(line.productId);
        return {
          produto_id: line.productId,
          produto_nome: product?.nome || line.productName || '',
          linha_produto_id: product?.linha_produto_id,
          quantidade: line.quantity,
        };
      }),
    [items, products],
  );
  // Stands below the hooks because React needs the same hooks to run on each render.
  if (!isOn || !clientId) return null;
  const tipoClienteId = customerOf(draft)?.tipo_cliente_id ?? null;
  return (
    <>
      {tipoClienteId && <MixIdealScoreCard tipoClienteId={tipoClienteId} itensAtuais={lines} />}
      {/* The engine can't be asked without a network, and the order goes on without it. */}
      {isOnline && (
        <MixSuggestionsPanel
          clienteId={clientId}
          itensAtuais={lines}
          priceOf={(productId, price) => resolveTablePrice(draft, productId, price)}
          onAddProduto={addProductById}
        />
      )}
    </>
  );
}
