/** One line a product. */
export type B2BCartItem = {
  produtoId: string;
  produtoCodigo: string;
  produtoNome: string;
  /** What the customer saw when he put it in; the cart itself asks today's price. */
  precoUnitario: number;
  unidade: string;
  quantidade: number;
  imagemUrl?: string | null;
};

export type NewB2BCartItem = Omit<B2BCartItem, 'quantidade'> & { quantidade?: number };

export function withItemAdded(items: readonly B2BCartItem[], item: NewB2BCartItem): B2BCartItem[] {
  const quantidade = item.quantidade || 1;
  const known = items.some(({ produtoId }) => produtoId === item.produtoId);
  if (!known) return [...items, { ...item, quantidade }];
  return items.map((line) =>
    line.produtoId === item.produtoId ? { ...line, quantidade: line.quantidade + quantidade } : line,
  );
}

export const withoutProduct = (items: readonly B2BCartItem[], produtoId: string) =>
  items.filter((line) => line.produtoId !== produtoId);

export const withQuantity = (items: readonly B2BCartItem[], produtoId: string, quantidade: number) =>
  quantidade > 0
    ? items.map((line) => (line.produtoId === produtoId ? { ...line, quantidade } : line))
    : withoutProduct(items, produtoId);

/** What is left once an order has arrived: what was put in after it was sent. */
export function withoutOrdered(
  items: readonly B2BCartItem[],
  ordered: readonly { produtoId: string | null; quantidade: number }[],
) {
  const units = new Map(ordered.map(({ produtoId, quantidade }) => [produtoId, quantidade]));
  return items.flatMap((line) => {
    const quantidade = line.quantidade - (units.get(line.produtoId) ?? 0);
    return quantidade > 0 ? [{ ...line, quantidade }] : [];
  });
}

/** Not rounded, and at the prices of the day on which each product was added. */
export const cartTotal = (items: readonly B2BCartItem[]) =>
  items.reduce((sum, { precoUnitario, quantidade }) => sum + precoUnitario * quantidade, 0);

/** Units, not lines. */
export const cartItemCount = (items: readonly B2BCartItem[]) =>
  items.reduce((sum, { quantidade }) => sum + quantidade, 0);

const isLine = (line: Partial<B2BCartItem> | null) =>
  typeof line?.produtoId === 'string' && Number(line.quantidade) > 0;

/** What lies on the device may be damaged, or of another make. */
export const cartOf = (stored: unknown): B2BCartItem[] =>
  Array.isArray(stored) ? stored.filter(isLine) : [];
