/*
 * Compares a customer's recent purchases with the ideal mix for their type. The ideal lines are
 * read first, since without them there is nothing to compare; the recommended products and the
 * bought items then load side by side, and analyseMix receives all three.
 */
import { dataOrThrow, supabase } from '@/backend/client';
import { fetchAllPages } from '@/backend/network';
import { useQuery } from '@/backend/queries';
import { CANCELLED } from '@/shared/orderFigures';
import { analyseMix, emptyMixAnalysis } from '../rules/clientMix';

const DAY_MS = 24 * 60 * 60_000;
const MOST_RECOMMENDED = 10;

async function fetchIdealLines(typeId: string) {
  return dataOrThrow(
    await supabase
      .from('mix_ideal_tipo_cliente')
      .select('linha_produto_id, quantidade_sugerida, linha:linhas_produto(nome, cor)')
      .eq('tipo_cliente_id', typeId)
      .eq('ativo', true)
      .order('id'),
  );
}

async function fetchRecommended(typeId: string) {
  return dataOrThrow(
    await supabase
      .from('mix_ideal_produtos')
      .select('produto_id, produto:produtos(codigo, nome, preco_base, linha:linhas_produto(nome))')
      .eq('tipo_cliente_id', typeId)
      .eq('ativo', true)
      .order('prioridade')
      .order('id')
      .limit(MOST_RECOMMENDED),
  );
}

/**
 * Reads page by page, so the order by id matters: without a fixed order, an order could appear on
 * two pages or on none.
 */
async function fetchBoughtItems(clienteId: string, days: number, now = new Date()) {
  // Cuts the time off in UTC, so the whole day that lies the given number of days back is
  // included, whatever the hour is now.
  const since = new Date(now.getTime() - days * DAY_MS).toISOString().slice(0, 10);
  // Through the orders: a hosted backend would go through every company's lines to find a customer's.
  const orders = await fetchAllPages((from, to) =>
    supabase
      .from('pedidos')
      .select('data_pedido, itens_pedido(produto_id, valor_total, produtos(linha_produto_id))')
      .eq('cliente_id', clienteId)
      .gte('data_pedido', since)
      .not('status', 'in', CANCELLED)
      .order('id')
      .range(from, to),
  );
  // Flattens the orders into one entry per item, each with its order's date. Missing ids, values
  // and dates become '' or 0, while a missing product line stays null.
  return orders.flatMap(({ data_pedido, itens_pedido }) =>
    itens_pedido.map(({ produto_id, valor_total, produtos }) => ({
      produto_id: produto_id ?? '',
      valor_total: valor_total ?? 0,
      data_pedido: data_pedido ?? '',
      linha_produto_id: produtos?.linha_produto_id ?? null,
    })),
  );
}

export const useClientMixAnalysis = (
  clienteId: string | null | undefined,
  tipoClienteId: string | null | undefined,
  days = 90,
) =>
  useQuery({
    queryKey: ['client-mix-analysis', clienteId, tipoClienteId, days],
    reads: [
      'itens_pedido',
      'linhas_produto',
      'mix_ideal_produtos',
      'mix_ideal_tipo_cliente',
      'pedidos',
      'produtos',
    ],
    enabled: Boolean(clienteId && tipoClienteId),
    queryFn: async () => {
      const lines = await fetchIdealLines(tipoClienteId as string);
      // A type without active ideal lines ends here and skips the other two reads, even if it has
      // recommended products.
      if (lines.length === 0) return emptyMixAnalysis;
      const [products, items] = await Promise.all([
        fetchRecommended(tipoClienteId as string),
        fetchBoughtItems(clienteId as string, days),
      ]);
      return analyseMix(lines, products, items);
    },
  });
