/** One line a product; the portal adds fields of its own for showing it. */
export type B2BCartItem = {
  produtoId: string;
  precoUnitario: number;
  quantidade: number;
  [field: string]: unknown;
};

export type NewB2BCartItem = Omit<B2BCartItem, 'quantidade'> & { quantidade?: number };

export function withItemAdded(items: readonly B2BCartItem[], item: NewB2BCartItem): B2BCartItem[] {
  const quantidade = item.quantidade || 1;
  const known = items.some(({ produtoId }) => produtoId === item.produtoId);
  if (!known) return [...items, { ...item, quantidade } as B2BCartItem];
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

/** Not rounded: cents are settled once, when the order is saved. */
export const cartTotal = (items: readonly B2BCartItem[]) =>
  items.reduce((sum, { precoUnitario, quantidade }) => sum + precoUnitario * quantidade, 0);

/** Units, not lines. */
export const cartItemCount = (items: readonly B2BCartItem[]) =>
  items.reduce((sum, { quantidade }) => sum + quantidade, 0);
