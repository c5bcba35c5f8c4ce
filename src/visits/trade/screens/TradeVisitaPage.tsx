/*
 * Opens the form for a new or an existing visit once its data is there. Visit reads the customer,
 * the settings, the role, the product groups and, for an existing visit, the stored record. It
 * shows the state of the first query without data, then settles whose visit it is and whether this
 * user may change it, and passes all of it to VisitForm.
 */
import { useParams } from 'react-router';
import { useGruposProdutosAtivos } from '@/catalog/products/data/productGroups';
import { customerNameOf } from '@/customers/rules/customerNameOf';
import { QueryState } from '@/kit/lists/QueryState';
import { useFreshStart } from '@/kit/records/useFreshStart';
import type { QueryLike } from '@/shared/queryLike';
import { NotAPromoter } from '../components/NotAPromoter';
import { TradeLayout } from '../components/TradeLayout';
import { VisitForm } from '../components/VisitForm';
import { useTradeCliente } from '../data/pontosDeVenda';
import { useTradeRole } from '../data/promotores';
import { useTradeConfig } from '../data/tradeConfig';
import { useTradePhotoSync } from '../data/tradeQueue';
import { useTradeVisita } from '../data/tradeVisitas';

/** Records one visit. Nothing can be typed before all that the visit goes by has been read. */
export function TradeVisitaPage() {
  const { id = '', visitaId = 'nova' } = useParams();
  // The key mounts Visit anew for another visit, so state from one is not carried into the next.
  return <Visit key={visitaId} id={id} visitaId={visitaId} />;
}

function Visit({ id, visitaId }: { id: string; visitaId: string }) {
  const visitId = visitaId === 'nova' ? null : visitaId;
  const cliente = useTradeCliente(id);
  const config = useTradeConfig();
  const { promotor, mayChange } = useTradeRole();
  const groups = useGruposProdutosAtivos();
  // Others may have added to it.
  const stored = useFreshStart(useTradeVisita(visitId), visitId !== null);
  useTradePhotoSync();

  // The stored visit is listed only when there is one: for a new visit its query is disabled, and
  // waiting for it would block the form.
  const needed: QueryLike<unknown>[] = [cliente, config, promotor, groups, ...(visitId ? [stored] : [])];
  // Only undefined counts as missing. Null is an answer, as with settings that don't exist or a
  // user who is no promoter.
  const missing = needed.find(({ data }) => data === undefined);
  if (missing || !cliente.data || !groups.data) {
    return (
      <TradeLayout
        title={cliente.data ? customerNameOf(cliente.data) : 'Visita'}
        back={`/trade/clientes/${id}`}
      >
        <QueryState query={missing ?? cliente}>{() => null}</QueryState>
      </TradeLayout>
    );
  }
  // An edited visit stays with who made it.
  const promotorId = (visitId ? stored.data?.visita.promotor_id : promotor.data?.id) ?? null;
  const isOpen = mayChange(promotorId);
  // Only a new visit is turned away here; an existing one that the user may not change still
  // opens, marked as foreign.
  if (!visitId && !isOpen) {
    return (
      <TradeLayout title={customerNameOf(cliente.data)} back={`/trade/clientes/${id}`}>
        <NotAPromoter />
      </TradeLayout>
    );
  }
  return (
    <VisitForm
      cliente={cliente.data}
      config={config.data ?? null}
      promotorId={promotorId}
      isForeign={!isOpen}
      groups={groups.data}
      stored={stored.data ?? null}
    />
  );
}
