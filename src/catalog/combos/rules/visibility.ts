/**
 * Decides from permit and block rows whether a sale may see a combo, and gathers one combo's rows
 * into the shape in which they are edited. Rows arrive with plain text for kind and mode, so both
 * readers also cope with text outside these types.
 */
export type ComboScope = 'combo' | 'combo_grupo' | 'combo_mix_bonus';
export type VisibilityKind = 'uf' | 'vendedor' | 'cliente';
export type VisibilityMode = 'permitir' | 'bloquear';

/** A row without scope belongs to the fixed combos. */
export type VisibilityRule = {
  combo_id: string;
  tipo: string;
  valor: string;
  modo: string;
  escopo?: string | null;
};

export type ComboVisibilityContext = {
  uf?: string | null;
  vendedorId?: string | null;
  clienteId?: string | null;
};

/**
 * Empty text counts as missing, just like null.
 */
export const hasContext = ({ uf, vendedorId, clienteId }: ComboVisibilityContext) =>
  !!(uf || vendedorId || clienteId);

/** Every kind of rule that a combo has must let the sale through; a combo without rules is for everybody. */
export function isComboVisivel(
  comboId: string,
  rules: readonly VisibilityRule[],
  context: ComboVisibilityContext,
  escopo: ComboScope = 'combo',
): boolean {
  const own = rules.filter((rule) => rule.combo_id === comboId && (rule.escopo || 'combo') === escopo);
  const values: Record<string, string | null | undefined> = {
    uf: context.uf,
    vendedor: context.vendedorId,
    cliente: context.clienteId,
  };
  return [...new Set(own.map((rule) => rule.tipo))].every((kind) => {
    // A missing value becomes empty text: a permit for SP then hides the combo, while a block on
    // v1 does not.
    const value = (values[kind] ?? '').toUpperCase();
    const ofKind = own.filter((rule) => rule.tipo === kind);
    const matches = (mode: VisibilityMode) =>
      ofKind.some((rule) => rule.modo === mode && rule.valor.toUpperCase() === value);
    // Blocks come first, so a value both blocked and permitted stays hidden.
    if (matches('bloquear')) return false;
    // Without a permit row, whatever was not blocked passes; a single permit row turns the kind
    // into a closed list.
    return !ofKind.some((rule) => rule.modo === 'permitir') || matches('permitir');
  });
}

export type VisibilityChoice = { modo: VisibilityMode; valores: string[] };
export type ComboVisibilidadeRules = Record<VisibilityKind, VisibilityChoice>;

export const VISIBILITY_KINDS = ['uf', 'vendedor', 'cliente'] as const;

/**
 * Built anew on each call, because foldVisibilityRules pushes into these lists.
 */
export const noVisibilityRules = (): ComboVisibilidadeRules => ({
  uf: { modo: 'permitir', valores: [] },
  vendedor: { modo: 'permitir', valores: [] },
  cliente: { modo: 'permitir', valores: [] },
});

/** The stored rows of one combo as the administrator edits them. */
export function foldVisibilityRules(rows: readonly VisibilityRule[]): ComboVisibilidadeRules {
  const folded = noVisibilityRules();
  for (const { tipo, modo, valor } of rows) {
    const choice = folded[tipo as VisibilityKind];
    if (!choice) continue;
    // A kind has one mode for its whole list: the last row sets it, and text other than 'bloquear'
    // counts as 'permitir'.
    choice.modo = modo === 'bloquear' ? 'bloquear' : 'permitir';
    choice.valores.push(valor);
  }
  return folded;
}
