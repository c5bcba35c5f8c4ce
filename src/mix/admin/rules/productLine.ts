/** Colours that new lines take in turn. */
export const lineColorPalette = [
  ...['#22c55e', '#3b82f6', '#a855f7', '#f59e0b', '#ef4444'],
  ...['#06b6d4', '#ec4899', '#84cc16', '#6366f1', '#14b8a6'],
];

/** The next of `count` lines. */
export const newLine = (count: number) => ({
  codigo: '',
  nome: '',
  cor: lineColorPalette[count] ?? '#6366f1',
  ordem: count + 1,
  ativo: true,
});
