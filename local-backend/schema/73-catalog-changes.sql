/*
 * What the device holds of a large table is compared in 1,024 slices, by the first digits of a uuid: a slice whose mark
 * is another one is read again. The mark covers which rows the caller gets and their last write, so it also tells what
 * was deleted or left a portfolio, and no clock or late commit can hide a change. An empty slice is marked 0.
 */
create function resumo_do_catalogo(p_tabela text, p_vendedor_id uuid default null, p_tabelas_preco uuid[] default null)
returns integer[] language plpgsql stable set search_path = public as $$
declare
  sliced record;
  marks integer[];
begin
  select * into sliced from (values
    ('clientes_vendedores', 'cliente_id', 't.ativo and ($1 is null or t.vendedor_id = $1)'),
    ('clientes', 'id', $rows$t.status = 'ativo' and ($1 is null or t.id in (
      select cliente_id from clientes_vendedores where vendedor_id = $1 and ativo))$rows$),
    ('boletos', 'id', $rows$t.status in ('aberto', 'vencido') and ($1 is null or t.cliente_id in (
      select cliente_id from clientes_vendedores where vendedor_id = $1 and ativo))$rows$),
    ('precos_produto', 'produto_id', '($2 is null or t.tabela_preco_id = any ($2))'),
    ('produtos', 'id', $rows$t.ativo and ($2 is null or t.id in (
      select produto_id from precos_produto where tabela_preco_id = any ($2)))$rows$),
    ('produtos_unidades', 'produto_id', 'true'),
    ('impostos_produto', 'id', 'true')
  ) known (name, slice_by, rows) where name = p_tabela;
  if not found then
    raise exception 'Não há resumo da tabela %.', p_tabela using errcode = '22023';
  end if;
  execute format($query$
    select array_agg(coalesce(mark, 0) order by slice)
    from generate_series(0, 1023) slice left join (
      select ('x' || left(t.%I::text, 3))::bit(12)::integer >> 2 as slice,
        bit_xor(hashtext(t.id::text || t.xmin::text)) as mark
      from %I t where %s group by 1
    ) marked using (slice)$query$, sliced.slice_by, sliced.name, sliced.rows)
  into marks using p_vendedor_id, p_tabelas_preco;
  return marks;
end $$;
