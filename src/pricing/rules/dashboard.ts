type Cost = { id: string; produto_id: string; ctu: number };
type Product = { id: string; codigo: string; nome: string; preco_base: number | null };

const LOWEST_SHOWN = 5;

const meanOf = (values: readonly number[]) =>
  values.length > 0 ? values.reduce((sum, value) => sum + value, 0) / values.length : 0;

/** Gross margins over the unit cost alone: selling costs and taxes are left to the simulator. */
export function grossMargins(costs: readonly Cost[], products: readonly Product[]) {
  const byId = new Map(products.map((product) => [product.id, product]));
  const pairs = costs.flatMap(({ id, produto_id, ctu }) => {
    const product = byId.get(produto_id);
    const price = product?.preco_base;
    if (!product || !price) return [];
    const { codigo, nome } = product;
    return [{ id, codigo, nome, price, ctu, margin: ((price - ctu) / price) * 100 }];
  });
  const withCost = pairs.filter(({ ctu }) => ctu > 0);
  return {
    meanPct: meanOf(withCost.map(({ margin }) => margin)),
    meanPerSku: meanOf(withCost.map(({ price, ctu }) => price - ctu)),
    negative: withCost.filter(({ margin }) => margin < 0).length,
    lowest: pairs.sort((a, b) => a.margin - b.margin).slice(0, LOWEST_SHOWN),
  };
}
