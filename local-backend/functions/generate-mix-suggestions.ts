import type { EdgeFunction } from '../server/functionRoutes';

type Suggestion = {
  produto_id: string;
  codigo: string;
  nome: string;
  preco_venda: number;
  quantidade_sugerida: number;
  score: number;
  motivo: string;
  tipo_motivo: 'historico' | 'similares';
  base_calculo: 'historico' | 'minima';
};

const MOST_SUGGESTED = 10;

/**
 * Stands in for the hosted engine: what the customer bought before and hasn't in the order, then what customers of
 * his kind buy. The same question gets the same answer.
 */
const suggestMix: EdgeFunction = async (request, { asCaller }) => {
  const body = (await request.json().catch(() => ({}))) as {
    cliente_id?: unknown;
    itens_atuais?: { produto_id?: unknown }[];
  };
  if (typeof body.cliente_id !== 'string') {
    return Response.json({ error: 'Informe o cliente' }, { status: 400 });
  }
  const inOrder = (Array.isArray(body.itens_atuais) ? body.itens_atuais : []).map((item) =>
    String(item.produto_id),
  );
  const sugestoes = await asCaller<Suggestion>(
    `with customer as (
       select codigo, tipo_cliente_id from clientes where id::text = $1
     ), sales as (
       select h.produto, h.quantidade, c.codigo = customer.codigo as own
       from pedido_historico h
       join clientes c on c.codigo = h.cliente::text
       join customer on c.codigo = customer.codigo or c.tipo_cliente_id = customer.tipo_cliente_id
     ), wanted as (
       select produto, bool_or(own) as own, count(*) filter (where own) as times, count(*) as all_times,
         avg(quantidade) filter (where own) as usual
       from sales group by produto
     )
     select p.id as produto_id, p.codigo, p.nome, p.preco_base::float8 as preco_venda,
       greatest(1, round(coalesce(w.usual * 1.1, 1)))::int as quantidade_sugerida,
       least(100, w.times * 20 + w.all_times)::int as score,
       case when w.own then 'Comprado ' || w.times || 'x por este cliente' else 'Clientes parecidos compram' end as motivo,
       case when w.own then 'historico' else 'similares' end as tipo_motivo,
       case when w.own then 'historico' else 'minima' end as base_calculo
     from wanted w join produtos p on p.codigo = w.produto
     where p.ativo and p.estoque_disponivel > 0 and not p.id::text = any($2::text[])
     order by w.own desc, w.times desc, w.all_times desc, p.codigo
     limit ${MOST_SUGGESTED}`,
    [body.cliente_id, inOrder],
  );
  return Response.json({
    sugestoes,
    ...(sugestoes.length === 0 && { mensagem: 'O pedido já tem o mix deste cliente' }),
  });
};

export default suggestMix;
