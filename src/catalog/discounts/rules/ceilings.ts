import type { VendedorId } from '@/shared/ids';
import { matchesSearch } from '@/shared/text';
import { toNumber } from '@/shared/toNumber';

/** No salesperson or no product in a row means every one of them. */
export type SellerCeiling = {
  vendedor_id: VendedorId | null;
  produto_id: string | null;
  percentual_desconto: number;
};

/** Product id → highest discount in percent. A product that is not in it has no ceiling. */
export type CeilingsByProduct = Record<string, number>;

const NO_CEILING = 100;

/** The narrowest rule that fits decides, also when a wider one would allow less. */
export function resolveDescontoMaximoOffline(
  rows: readonly SellerCeiling[],
  vendedorId: VendedorId,
  productIds: readonly string[],
): CeilingsByProduct {
  const own = new Map<string | null, number>();
  const general = new Map<string | null, number>();
  for (const row of rows) {
    if (row.vendedor_id && row.vendedor_id !== vendedorId) continue;
    (row.vendedor_id ? own : general).set(row.produto_id || null, toNumber(row.percentual_desconto));
  }
  const ceilings: CeilingsByProduct = {};
  for (const id of productIds) {
    const percent = own.get(id) ?? own.get(null) ?? general.get(id) ?? general.get(null) ?? NO_CEILING;
    if (percent < NO_CEILING) ceilings[id] = percent;
  }
  return ceilings;
}

export type StateValueBand = {
  /** Empty text holds for every state. */
  sg_uf: string | null;
  vl_pedido: number;
  vl_desconto: number;
};

/** Highest discount for an order of that value in that state; `null` when no band reaches so far. */
export function findDescontoMaximoUfValor(
  bands: readonly StateValueBand[],
  uf: string | null | undefined,
  orderValue: number,
): number | null {
  const state = uf?.trim().toUpperCase();
  if (!state) return null;
  const [band] = bands
    .filter(({ sg_uf, vl_pedido }) => {
      const bandState = sg_uf?.trim().toUpperCase();
      return (bandState === state || bandState === '') && toNumber(vl_pedido) >= orderValue;
    })
    .sort(
      (a, b) =>
        toNumber(a.vl_pedido) - toNumber(b.vl_pedido) || toNumber(b.vl_desconto) - toNumber(a.vl_desconto),
    );
  return band ? toNumber(band.vl_desconto) : null;
}

/** How wide a ceiling reaches, as its badge says it. */
export function ceilingKind({ vendedor_id, produto_id }: Pick<SellerCeiling, 'vendedor_id' | 'produto_id'>) {
  if (vendedor_id && produto_id) return { label: 'Específico', color: null };
  if (vendedor_id) return { label: 'Todos Produtos', color: 'yellow' };
  return produto_id ? { label: 'Todos Vendedores', color: 'blue' } : { label: 'Geral', color: 'violet' };
}

type Whom = { nome: string; codigo: string | null } | null;

export function matchesCeiling(
  row: SellerCeiling & { vendedor: Whom; produto: Whom },
  search: string,
): boolean {
  const texts = [row.vendedor?.nome, row.vendedor?.codigo, row.produto?.nome, row.produto?.codigo];
  if (!row.vendedor_id || !row.produto_id) texts.push('todos geral');
  return matchesSearch(texts, search);
}
