/** The parts of what one unit costs, in the order in which they are filled in. */
export const costParts = ['cmu', 'clu', 'csu', 'custo_perda', 'custo_estoque', 'custo_prazo'] as const;

export type UnitCostParts = Record<(typeof costParts)[number], number>;

type Maybe<T> = { [Key in keyof T]?: T[Key] | null };
export type UnitCost = Maybe<UnitCostParts> & { produto_id: string; ctu: number; data_calculo: string };

type PricedProduct = { id: string; custo?: number | null; preco_base?: number | null };

/** The sum as people see it: 0.1 and 0.2 are 0.3. */
export const ctuOf = (parts: Maybe<UnitCostParts>) =>
  Number(costParts.reduce((sum, part) => sum + (parts[part] ?? 0), 0).toPrecision(12));

/** New products are stored with a cost of 0: it stands for none. */
export const costBasisOf = ({ custo, preco_base }: PricedProduct) => custo || preco_base || 0;

/** The newest cost of each product. */
export function latestCosts<Cost extends { produto_id: string; data_calculo: string }>(
  costs: readonly Cost[],
): Map<string, Cost> {
  const latest = new Map<string, Cost>();
  for (const cost of costs) {
    const known = latest.get(cost.produto_id);
    if (!known || Date.parse(cost.data_calculo) > Date.parse(known.data_calculo))
      latest.set(cost.produto_id, cost);
  }
  return latest;
}

/** What the form begins with: the newest cost, or what the catalog says of a product that has none yet. */
export function openingParts(product: PricedProduct, latest: Maybe<UnitCostParts> | undefined) {
  const opening = Object.fromEntries(costParts.map((part) => [part, latest?.[part] ?? 0])) as UnitCostParts;
  return { ...opening, cmu: latest?.cmu ?? costBasisOf(product) };
}

/** The first cost of every product that has none; refuses where there is nothing to do. */
export function firstCosts(products: readonly PricedProduct[], covered: ReadonlySet<string>) {
  const usable = products.filter((product) => costBasisOf(product) > 0);
  if (usable.length === 0) throw new Error('Nenhum produto com custo válido encontrado');
  const missing = usable.filter(({ id }) => !covered.has(id));
  if (missing.length === 0) {
    throw new Error(
      products.every(({ id }) => covered.has(id))
        ? 'Todos os produtos já possuem CTU calculado'
        : 'Os produtos sem CTU não têm custo nem preço',
    );
  }
  return missing.map((product) => {
    const basis = costBasisOf(product);
    return {
      produto_id: product.id,
      cmu: basis,
      clu: 0,
      csu: 0,
      custo_perda: 0,
      custo_estoque: 0,
      custo_prazo: 0,
      ctu: basis,
    };
  });
}
