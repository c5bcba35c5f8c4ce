import { supabase } from '@/backend/client';
import { chunksOf } from '@/shared/chunks';
import type { Product } from '../../products/rules/product';
import {
  pricesToWrite,
  readPriceSheet,
  type SheetPrice,
  type SheetProblem,
  type SheetRecord,
  sheetProblem,
} from '../rules/priceSheet';
import { fetchProductPrices } from './productPrices';

/** Large enough for thousands of prices in seconds, small enough for a weak connection. */
const PRICES_PER_REQUEST = 1_000;

export type PriceImport = { imported: number; problems: SheetProblem[] };

type Import = {
  tableId: string;
  records: SheetRecord[];
  products: readonly Product[];
  onProgress: (done: number, total: number) => void;
};

/**
 * Brings the prices of a sheet into a table. Each product keeps its one row, with its margin and tolerances, so
 * the same sheet can be imported again after a failure: what is already there is left alone.
 */
export async function importPrices({ tableId, records, products, onProgress }: Import): Promise<PriceImport> {
  const { prices, problems } = readPriceSheet(records, products);
  if (prices.length === 0) return { imported: 0, problems };
  // Read anew: a list from before would write prices twice, or leave out what another person has changed.
  const stored = await fetchProductPrices(tableId);
  const toWrite = pricesToWrite(prices, stored);
  const unchanged = prices.length - toWrite.length;
  onProgress(unchanged, prices.length);

  const refused: SheetProblem[] = [];
  let done = unchanged;
  for (const part of chunksOf(toWrite, PRICES_PER_REQUEST)) {
    refused.push(...(await writePrices(tableId, part)));
    done += part.length;
    onProgress(done, prices.length);
  }
  return { imported: prices.length - refused.length, problems: [...problems, ...refused] };
}

/** One refused row refuses its whole request: halving finds it and saves all the others. */
async function writePrices(tableId: string, prices: SheetPrice[]): Promise<SheetProblem[]> {
  const { error } = await supabase.from('precos_produto').upsert(
    prices.map(({ produto_id, preco }) => ({ tabela_preco_id: tableId, produto_id, preco })),
    { onConflict: 'tabela_preco_id,produto_id' },
  );
  if (!error) return [];
  // Only the database gives a code; without one nothing got through, and smaller requests would fare no better.
  if (prices.length === 1 || !error.code) {
    return prices.map(({ codigo }) => sheetProblem(codigo, 'erro ao salvar'));
  }
  const middle = Math.ceil(prices.length / 2);
  return [
    ...(await writePrices(tableId, prices.slice(0, middle))),
    ...(await writePrices(tableId, prices.slice(middle))),
  ];
}
