/*
 * Works out the B2B discounts of an order: combos over all lines together, volume policies for one
 * line at a time. Both price a line with `lineValue`, take the percentage of that rounded value
 * and round again with `exactCents`, so they share the same arithmetic. The two results stay
 * separate; nothing here adds them up. Policies and bands are not sorted here, so the order in
 * which they arrive decides.
 */
import { roundToCents } from '@/shared/money';

export type B2BCombo = {
  id: string;
  codigo: string;
  nome: string;
  desconto_percentual: number;
  produtos: string[];
  tipo: 'fixo' | 'grupo';
  /**
   * Matters for 'grupo' combos only; `null` and 0 both count as 1.
   */
  quantidade_minima: number | null;
};

export type B2BDiscountPolicy = {
  id: string;
  nome: string;
  cliente_id: string | null;
  produto_id: string | null;
  grupo_id: string | null;
  /** In the order of their `quantidade_minima`. */
  faixas: { quantidade_minima: number; quantidade_maxima: number | null; percentual_desconto: number }[];
};

export type PortalOffers = { combos: readonly B2BCombo[]; policies: readonly B2BDiscountPolicy[] };

/** The backend calculates with decimals: half a cent must not fall to the wrong side over the last binary digit. */
export const exactCents = (amount: number) => roundToCents(Number(amount.toPrecision(14)));

type PricedLine = { produtoId: string; precoUnitario: number; quantidade: number };

export const lineValue = ({ precoUnitario, quantidade }: Omit<PricedLine, 'produtoId'>) =>
  exactCents(precoUnitario * quantidade);

export type AppliedCombo = { comboId: string; comboNome: string; discount: number };

/** Combos don't exclude one another: a line counts in each that holds its product. */
export function calculateB2BComboDiscount(items: readonly PricedLine[], combos: readonly B2BCombo[]) {
  const appliedCombos: AppliedCombo[] = [];
  for (const combo of combos) {
    if (combo.desconto_percentual <= 0 || combo.produtos.length === 0) continue;
    const lines = items.filter(({ produtoId }) => combo.produtos.includes(produtoId));
    // A 'fixo' combo needs a line for each of its products, whatever the quantity. A 'grupo' combo
    // adds up quantities: with a minimum of 6, 2 of one product and 4 of another reach it.
    const isReached =
      combo.tipo === 'fixo'
        ? combo.produtos.every((id) => lines.some(({ produtoId }) => produtoId === id))
        : lines.length > 0 &&
          lines.reduce((sum, { quantidade }) => sum + quantidade, 0) >= (combo.quantidade_minima || 1);
    if (!isReached) continue;
    const value = lines.reduce((sum, line) => sum + lineValue(line), 0);
    // Lines worth 20.00 and 5.00 at 10 percent give 2.50.
    const discount = exactCents((value * combo.desconto_percentual) / 100);
    appliedCombos.push({ comboId: combo.id, comboNome: combo.nome, discount });
  }
  return { totalDiscount: appliedCombos.reduce((sum, { discount }) => sum + discount, 0), appliedCombos };
}

const NO_DISCOUNT = { discount: 0, politicaNome: null, percentual: 0 };

/** One policy counts for a line, also where its bands give nothing: the policies come in the order of priority. */
export function calculateB2BVolumeDiscount(
  produtoId: string,
  grupoId: string | null,
  clienteId: string | null,
  quantidade: number,
  precoUnitario: number,
  policies: readonly B2BDiscountPolicy[],
): { discount: number; politicaNome: string | null; percentual: number } {
  // Within each step the first match in the list wins: customer, then product, then group. Without
  // the null checks, an unknown customer or group would equal the `null` of policies aimed at
  // something else.
  const policy =
    policies.find(({ cliente_id }) => clienteId !== null && cliente_id === clienteId) ??
    policies.find(({ produto_id }) => produto_id === produtoId) ??
    policies.find(({ grupo_id }) => grupoId !== null && grupo_id === grupoId);
  // Both bounds are inclusive: with bands 1 to 10 and 11 to 20, a quantity of 10.5 finds none and
  // gets no discount.
  const band = policy?.faixas.find(
    ({ quantidade_minima, quantidade_maxima }) =>
      quantidade >= quantidade_minima && (quantidade_maxima === null || quantidade <= quantidade_maxima),
  );
  if (!policy || !band) return NO_DISCOUNT;
  const percentual = band.percentual_desconto;
  const discount = exactCents((lineValue({ precoUnitario, quantidade }) * percentual) / 100);
  return { discount, politicaNome: policy.nome, percentual };
}
