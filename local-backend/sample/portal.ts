/*
 * Prepares what one buyer sees in the portal: opens a combo to online discounts, makes its goods
 * and one soft drink available, draws pictures and adds a past order of exactly those goods. The
 * ids gathered at the start steer the later steps, so the combo and its items must already be
 * stored. Pictures also go to products on promotion.
 */
import type { Calendar } from './calendar';
import type { Catalog } from './catalog';
import type { Customers } from './customers';
import { insertRows, type Writer } from './insertRows';
import { packPicture } from './packPicture';
import { cents } from './random';

const COMBO = 'C3';
/**
 * Fixed, so that the order can be found by its id and its lines can refer to it before anything is
 * inserted.
 */
const ORDER_ID = 'b2b00000-0000-4000-8000-000000000001';

/** What a customer finds in the portal: last week's order, whose goods make a combo and earn a volume discount today. */
export async function addPortal(
  db: Writer,
  calendar: Calendar,
  { products }: Catalog,
  buyer: Customers['customers'][number],
) {
  // One statement opens the combo and reads its goods through the returned id. If no combo has
  // this code, the list is empty and the order holds only the soft drink.
  const { rows: kit } = await db.query<{ produto_id: string }>(
    `with opened as (
       update combos set permitir_desconto_b2b = true where tenant_id = $1 and codigo = $2 returning id)
     select produto_id from combos_itens where combo_id = (select id from opened) order by produto_id`,
    [buyer.tenant_id, COMBO],
  );
  const soda = products.find(({ nome }) => nome.startsWith('Refrigerante'))!;
  const ids = [...kit.map(({ produto_id }) => produto_id), soda.id];
  // Only lifts stock that is below 120; larger stocks stay as they are.
  await db.query(
    'update produtos set estoque_disponivel = greatest(estoque_disponivel, 120) where id = any ($1)',
    [ids],
  );
  const { rows: pictured } = await db.query<{ id: string; nome: string }>(
    'select id, nome from produtos where tenant_id = $1 and (em_promocao or id = any ($2))',
    [buyer.tenant_id, ids],
  );
  // Passes all pictures as one JSON array, so a single update serves every product found.
  await db.query(
    'update produtos p set imagem_url = new.url from jsonb_to_recordset($1) new (id uuid, url text) where p.id = new.id',
    [JSON.stringify(pictured.map(({ id, nome }) => ({ id, url: packPicture(nome) })))],
  );

  const lines = ids.map((id) => {
    const product = products.find((each) => each.id === id)!;
    const quantidade = id === soda.id ? 30 : 6;
    // A product priced 10.00 today was bought at 9.70, and six of them make 58.20. The unit price
    // is rounded before multiplying, so that the line agrees with the price it shows.
    return {
      tenant_id: buyer.tenant_id,
      pedido_id: ORDER_ID,
      produto_id: id,
      produto_codigo: product.codigo,
      quantidade,
      // Prices have risen since.
      preco_unitario: cents(product.price * 0.97),
      valor_total: cents(cents(product.price * 0.97) * quantidade),
    };
  });
  // Goes in before its lines, which refer to it. The total is the sum of the rounded lines, and
  // delivery is two days after the order.
  await insertRows(db, 'pedidos', [
    {
      id: ORDER_ID,
      tenant_id: buyer.tenant_id,
      cliente_id: buyer.id,
      cliente_codigo: buyer.codigo,
      vendedor_id: buyer.vendedor_id,
      tabela_preco_id: buyer.tabela_preco_id,
      condicao_pagamento_id: buyer.condicao_pagamento_id,
      forma_pagamento_id: buyer.forma_pagamento_id,
      status: 'approved',
      origem: 'b2b',
      valor_total: cents(lines.reduce((sum, { valor_total }) => sum + valor_total, 0)),
      data_pedido: calendar.at(-6, 21.4),
      created_at: calendar.at(-6, 21.4),
      data_entrega: calendar.day(-4),
    },
  ]);
  await insertRows(db, 'itens_pedido', lines);
}
