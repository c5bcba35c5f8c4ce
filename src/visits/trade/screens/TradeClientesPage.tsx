/*
 * Lets the user pick the shop to visit. The role decides the source: an administrator first
 * chooses a salesperson and sees that portfolio, while others see the shops assigned to them as
 * promoter. Both variants hand their query to Shops, which filters it by the search text held in
 * the page and links each shop to its customer page.
 */
import { useMemo, useState } from 'react';
import { customerNameOf } from '@/customers/rules/customerNameOf';
import { SearchField } from '@/kit/fields/SearchField';
import { DataList } from '@/kit/lists/DataList';
import { ListCard } from '@/kit/lists/ListCard';
import parts from '@/kit/look/parts.module.css';
import { Section } from '@/kit/page/Section';
import { useAddressSearch } from '@/kit/page/useAddressSearch';
import { SelectField } from '@/kit/pickers/SelectField';
import type { VendedorId } from '@/shared/ids';
import type { QueryLike } from '@/shared/queryLike';
import { joinFilled, textFinder } from '@/shared/text';
import { NextStep } from '@/shell/components/NextStep';
import { TradeLayout } from '../components/TradeLayout';
import {
  type PontoDeVenda,
  useClientesPromotor,
  useTradeClientesPorVendedor,
  useTradeVendedoresAtivos,
} from '../data/pontosDeVenda';
import { type Promotor, useTradeRole } from '../data/promotores';

export function TradeClientesPage() {
  const { promotor, isAdmin } = useTradeRole();
  const [search, setSearch] = useAddressSearch();
  return (
    <TradeLayout
      title="Selecionar PDV"
      back="/trade"
      search={
        <SearchField value={search} onChange={setSearch} placeholder="Buscar por nome, fantasia ou cidade…" />
      }
    >
      {isAdmin ? <OfSalesperson search={search} /> : <OfPromoter promotor={promotor} search={search} />}
    </TradeLayout>
  );
}

/**
 * One array for all renders: Shops memoizes its finder on query.data, and a new empty array each
 * time would rebuild it.
 */
const nobody: QueryLike<PontoDeVenda[]>['data'] = [];

/**
 * The promoter's data has three states. Undefined means no answer yet, so that query's own state
 * is shown; null means an answer without a promoter, which gives the empty list whatever the shop
 * query holds; otherwise the assigned shops are passed on.
 */
function OfPromoter({ promotor, search }: { promotor: QueryLike<Promotor | null>; search: string }) {
  const assigned = useClientesPromotor(promotor.data?.id);
  // Until the promoter is known, his shops wait for the same answer, or for another try.
  const query =
    promotor.data === undefined
      ? { ...promotor, data: undefined }
      : promotor.data === null
        ? { ...assigned, data: nobody }
        : assigned;
  return (
    <Shops
      query={query}
      search={search}
      empty="Nenhum PDV vinculado ao seu usuário. Procure o administrador."
    />
  );
}

function OfSalesperson({ search }: { search: string }) {
  const [vendedorId, setVendedorId] = useState<VendedorId | null>(null);
  // Called with null too, because hooks may not be skipped; the result is used only once a
  // salesperson is chosen.
  const portfolio = useTradeClientesPorVendedor(vendedorId);
  return (
    <>
      <SelectField
        label="Vendedor"
        placeholder="Selecione um vendedor para ver os clientes…"
        query={useTradeVendedoresAtivos()}
        toOption={({ id, nome, codigo }) => ({ value: id, label: joinFilled([nome, codigo], ' · ') })}
        value={vendedorId}
        onChange={(id) => setVendedorId(id as VendedorId | null)}
      />
      {vendedorId ? (
        <Shops query={portfolio} search={search} empty="Nenhum cliente vinculado a este vendedor." />
      ) : (
        <Section>
          <p className={parts.quiet}>Selecione um vendedor acima para listar os clientes da carteira.</p>
          <NextStep />
        </Section>
      )}
    </>
  );
}

type ShopsProps = { query: QueryLike<PontoDeVenda[]>; search: string; empty: string };

function Shops({ query, search, empty }: ShopsProps) {
  // Split in two steps: the finder is rebuilt only when the shops change, and typing only runs it
  // again with the new text.
  const find = useMemo(
    () =>
      textFinder(query.data ?? [], ({ razao_social, nome_fantasia, cidade, codigo }) => [
        razao_social,
        nome_fantasia,
        cidade,
        codigo,
      ]),
    [query.data],
  );
  const found = useMemo(() => find(search), [find, search]);
  // The empty title depends on why nothing is listed. A search without a hit among 40 shops says
  // that none was found, while a list that had no shops to begin with shows the caller's text,
  // even if something was typed.
  return (
    <DataList
      query={query}
      items={() => found}
      itemKey={({ id }) => id}
      estimatedHeight={72}
      label="Pontos de venda"
      empty={{ title: search && query.data?.length ? 'Nenhum PDV encontrado' : empty }}
      renderItem={(shop) => (
        <ListCard
          title={customerNameOf(shop)}
          subtitle={joinFilled([shop.codigo, joinFilled([shop.cidade, shop.uf], '/')], ' · ')}
          aside="Abrir"
          to={`/trade/clientes/${shop.id}`}
        />
      )}
    />
  );
}
