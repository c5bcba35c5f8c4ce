import { readDecimal } from './readDecimal';

export const PRICE_SHEET_HEADERS = ['codigo', 'nome', 'preco_base', 'preco_tabela'] as const;
export const PRICE_SHEET_WIDTHS = [15, 40, 15, 15];
export const PRICE_SHEET_NAME = 'Preços';

type SheetProduct = { id: string; codigo: string | null; nome: string; preco_base: number | null };

/** One line per product, its price in the table left for the administrator to fill. */
export const templateRows = (products: readonly SheetProduct[]) =>
  products.map(({ codigo, nome, preco_base }) => [codigo, nome, preco_base, null]);

export const templateFileName = (tableName: string | null | undefined) =>
  `template_precos_${tableName ? tableName.replace(/\s+/g, '_') : 'tabela'}.xlsx`;

export type SheetRecord = Record<string, unknown>;
export type SheetPrice = { produto_id: string; codigo: string; preco: number };
export type SheetProblem = { codigo: string; message: string };

export const sheetProblem = (codigo: string, reason: string): SheetProblem => ({
  codigo,
  message: `Código ${codigo}: ${reason}`,
});

/**
 * What a filled sheet asks for: one price per product, the later line of the same code deciding, and every line
 * that cannot be taken. Lines without a price are not asked for and stay silent.
 */
export function readPriceSheet(records: readonly SheetRecord[], products: readonly SheetProduct[]) {
  const productOf = new Map(products.map((product) => [product.codigo ?? '', product]));
  const prices = new Map<string, SheetPrice>();
  const problems: SheetProblem[] = [];
  for (const record of records) {
    const cell = record.preco_tabela;
    if (cell === undefined || cell === null || cell === '' || cell === 0) continue;
    const codigo = String(record.codigo ?? '').trim();
    const preco = typeof cell === 'number' ? cell : readDecimal(String(cell));
    const product = productOf.get(codigo);
    if (preco === null || preco <= 0) problems.push(sheetProblem(codigo, 'preço inválido'));
    else if (!product) problems.push(sheetProblem(codigo, 'produto não encontrado'));
    else prices.set(product.id, { produto_id: product.id, codigo, preco });
  }
  return { prices: [...prices.values()], problems };
}

/** Prices that the table already has need no write: a sheet imported again changes nothing. */
export const pricesToWrite = (
  prices: readonly SheetPrice[],
  stored: readonly { produto_id: string; preco: number | null }[],
): SheetPrice[] => {
  const current = new Map(stored.map((row) => [row.produto_id, row.preco]));
  return prices.filter((price) => current.get(price.produto_id) !== price.preco);
};
