import { createHash } from 'node:crypto';
import type { EdgeFunction } from '../server/functionRoutes';

type Candidate = {
  produto_id: string;
  codigo: string;
  nome: string;
  categoria: string | null;
  preco_venda: number;
  estoque_disponivel: number;
  estoque_atual_pdv: number | null;
  ultima_compra_data: string | null;
  dias_sem_compra: number | null;
  compras: number;
  por_dia: number;
  quantidade_mix: number | null;
};

const COVERED_DAYS = 15;
const DAYS_UNTIL_FORGOTTEN = 60;
const MOST_SUGGESTED = 40;

/** The same question gets the same run, so that a repeated call changes nothing in the order. */
function runIdOf(question: string): string {
  const hex = createHash('sha256').update(question).digest('hex');
  return `${hex.slice(0, 8)}-${hex.slice(8, 12)}-4${hex.slice(13, 16)}-8${hex.slice(17, 20)}-${hex.slice(20, 32)}`;
}

function riskOf(daysLeft: number | null) {
  if (daysLeft === null || daysLeft > COVERED_DAYS) return null;
  return daysLeft <= 3 ? 'critico' : daysLeft <= 7 ? 'medio' : 'baixo';
}

function kindOf({ compras, dias_sem_compra, quantidade_mix }: Candidate, risk: string | null): string {
  if (risk) return 'ruptura';
  if (compras > 0) return (dias_sem_compra ?? 0) > DAYS_UNTIL_FORGOTTEN ? 'reativacao' : 'recorrente';
  return quantidade_mix === null ? 'nbo_cross' : 'mix_ideal';
}

const REASONS: Readonly<Record<string, string>> = {
  ruptura: 'Pode faltar na loja antes da próxima visita',
  recorrente: 'Comprado com frequência por este cliente',
  reativacao: 'Comprado antes, mas não ultimamente',
  mix_ideal: 'Faz parte do mix ideal deste tipo de cliente',
  nbo_cross: 'Clientes parecidos compram',
};

function toSuggestion(candidate: Candidate, now: number) {
  const {
    por_dia,
    estoque_atual_pdv: onShelf,
    quantidade_mix,
    dias_sem_compra: _days,
    compras: _times,
  } = candidate;
  const daysLeft = por_dia > 0 && onShelf !== null ? onShelf / por_dia : null;
  const risk = riskOf(daysLeft);
  const kind = kindOf(candidate, risk);
  const wanted = por_dia > 0 ? por_dia * COVERED_DAYS - (onShelf ?? 0) : (quantidade_mix ?? 1);
  const { codigo, nome, categoria, preco_venda, estoque_disponivel, ultima_compra_data } = candidate;
  return {
    produto_id: candidate.produto_id,
    codigo,
    nome,
    categoria,
    preco_venda,
    quantidade_sugerida: Math.max(1, Math.round(wanted)),
    quantidade_minima: 1,
    tipo_sugestao: kind,
    ...(risk && { nivel_risco: risk }),
    motivo: REASONS[kind],
    badges: [],
    consumo_medio_diario: por_dia,
    estoque_atual_pdv: onShelf,
    estoque_disponivel,
    dias_cobertura: COVERED_DAYS,
    dias_cobertura_atual: daysLeft ?? 0,
    data_estimada_ruptura:
      risk && daysLeft !== null ? new Date(now + daysLeft * 86_400_000).toISOString().slice(0, 10) : null,
    ultima_compra_data,
    base_calculo: por_dia > 0 ? 'consumo' : quantidade_mix === null ? 'minima' : 'mix_ideal',
  };
}

/** Stands in for the hosted engine: purchases, shelf readings and the ideal mix of the customer's type. */
const suggestOrder: EdgeFunction = async (request, { asCaller }) => {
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
  const candidates = await asCaller<Candidate>(
    `with customer as (
       select id, codigo, tipo_cliente_id from clientes where id::text = $1
     ), own as (
       select h.produto, count(*)::int as compras, max(h.data) as last, sum(h.quantidade) as total,
         greatest(30, current_date - min(h.data)) as days
       from pedido_historico h join customer on h.cliente::text = customer.codigo group by h.produto
     ), shelf as (
       select distinct on (s.produto_id) s.produto_id, s.quantidade_estoque
       from stock_checks s join customer on s.cliente_id = customer.id
       order by s.produto_id, s.data_registro desc
     ), mix as (
       select m.produto_id, coalesce(m.quantidade_sugerida, 1) as wanted
       from mix_ideal_produtos m join customer using (tipo_cliente_id) where m.ativo
     )
     select p.id as produto_id, p.codigo, p.nome, p.categoria, coalesce(p.preco_base, 0)::float8 as preco_venda,
       coalesce(p.estoque_disponivel, 0)::float8 as estoque_disponivel,
       shelf.quantidade_estoque::float8 as estoque_atual_pdv, own.last::text as ultima_compra_data,
       (current_date - own.last)::int as dias_sem_compra, coalesce(own.compras, 0) as compras,
       coalesce(round(own.total / own.days, 2), 0)::float8 as por_dia, mix.wanted::float8 as quantidade_mix
     from produtos p
     left join own on own.produto = p.codigo
     left join shelf on shelf.produto_id = p.id
     left join mix on mix.produto_id = p.id
     where p.ativo and (own.produto is not null or mix.produto_id is not null) and not p.id::text = any($2::text[])
     order by own.compras desc nulls last, p.codigo
     limit ${MOST_SUGGESTED}`,
    [body.cliente_id, inOrder],
  );
  const now = Date.now();
  const sugestoes = candidates.map((candidate) => toSuggestion(candidate, now));
  const countOf = (...kinds: string[]) =>
    sugestoes.filter((each) => kinds.includes(each.tipo_sugestao)).length;
  return Response.json({
    sugestoes,
    resumo: {
      total_recorrentes: countOf('recorrente', 'reativacao'),
      total_ruptura: countOf('ruptura'),
      total_mix: countOf('mix_ideal'),
      total_nbo: countOf('nbo_cross'),
      valor_total_sugerido: sugestoes.reduce(
        (sum, each) => sum + each.preco_venda * each.quantidade_sugerida,
        0,
      ),
    },
    config: { preset: 'equilibrado', dias_cobertura: COVERED_DAYS, estoque_seguranca: 10 },
    suggestion_run_id: runIdOf(JSON.stringify(body)),
  });
};

export default suggestOrder;
