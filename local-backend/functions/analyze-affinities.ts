/*
 * Counts in how many orders two active products occur together and returns the pairs worth
 * suggesting, along with the totals they were drawn from. The caller's thresholds are first held
 * within fixed ranges, then handed to one SQL statement that does all the counting. Pairs have a
 * direction: A offered with B and B offered with A are measured apart, and both may be returned.
 * Pairs that product_affinity already holds are left out.
 */
import type { AffinitySuggestion } from '../../src/mix/admin/rules/affinities';
import { forCompanyAdmins, Refusal } from './shared/companyAdmins';

/** Typed limits of the caller, held within what makes sense. */
const limited = (value: unknown, usual: number, least: number, most: number) =>
  Math.min(most, Math.max(least, typeof value === 'number' && Number.isFinite(value) ? value : usual));

/** Looks through a year of orders for products that are bought together more often than by chance. */
export default forCompanyAdmins(async ({ asCaller, tenantId, body }) => {
  // A missing tenant_id is refused too: the body has to name the caller's tenant exactly.
  if (body.tenant_id !== tenantId) throw new Refusal(403, 'Esta não é a sua empresa');
  // With 1000 baskets, 50 holding the origin, 100 the offered product and 20 both, confidence is
  // 20 / 50 = 0.4 and lift is 20 * 1000 / (50 * 100) = 4, which gives the highest score, 2. The
  // distinct in baskets keeps a product listed twice in one order from counting twice. The sort is
  // repeated inside jsonb_agg because the joins after best need not keep its order.
  const [found] = await asCaller<{
    total_orders: number;
    total_products: number;
    suggestions: AffinitySuggestion[];
  }>(
    `with baskets as materialized (
       select array_agg(distinct i.produto_id) as products
       from pedidos o join itens_pedido i on i.pedido_id = o.id join produtos p on p.id = i.produto_id and p.ativo
       where private.is_sale(o.status) and o.data_pedido > now() - interval '1 year'
       group by o.id
     ), single as materialized (
       select produto_id, count(*)::float8 as orders from baskets, unnest(products) produto_id group by 1
     ), total as materialized (
       select count(*)::float8 as orders, (select count(*) from single)::int as products from baskets
     ), pairs as materialized (
       select origin, offered, count(*)::float8 as orders
       from baskets, unnest(products) origin, unnest(products) offered
       where origin <> offered
       group by 1, 2
       having count(*) >= $3 and count(*) >= $1 * (select orders from total)
     ), measured as (
       select p.*, p.orders / o.orders as confidence, p.orders * total.orders / (o.orders * d.orders) as lift
       from pairs p join single o on o.produto_id = p.origin join single d on d.produto_id = p.offered cross join total
     ), best as (
       select * from measured m
       where confidence >= $2 and lift > 1 and not exists (
         select from product_affinity a where a.produto_origem_id = m.origin and a.produto_destino_id = m.offered)
       order by lift * ln(1 + orders) desc, origin, offered limit $4
     )
     select total.orders::int as total_orders, total.products as total_products,
       (select coalesce(jsonb_agg(jsonb_build_object(
         'produto_origem_id', o.id, 'produto_origem_codigo', o.codigo, 'produto_origem_nome', o.nome,
         'produto_destino_id', d.id, 'produto_destino_codigo', d.codigo, 'produto_destino_nome', d.nome,
         'confidence', round(confidence::numeric, 4), 'lift', round(lift::numeric, 2),
         'suggested_type', case
           when o.grupo_id is distinct from d.grupo_id then 'cross_sell'
           when d.preco_base > o.preco_base * 1.2 then 'upsell' else 'complementar' end,
         'suggested_score', round(least(2, greatest(0.1, lift::numeric / 2)), 1))
         order by lift * ln(1 + best.orders) desc, o.id, d.id), '[]')
        from best join produtos o on o.id = best.origin join produtos d on d.id = best.offered) as suggestions
     from total`,
    [
      limited(body.min_support, 0.001, 0, 1),
      limited(body.min_confidence, 0.05, 0, 1),
      Math.round(limited(body.min_co_occurrences, 2, 1, 1_000_000)),
      Math.round(limited(body.limit, 50, 1, 500)),
    ],
  );
  // An aggregate without group by yields one row even when there are no orders, so found is set
  // and suggestions is then an empty list.
  return found!;
});
