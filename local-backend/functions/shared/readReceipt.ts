/*
 * Makes up a receipt's contents from the file's name, its size and the expense's own data, without
 * opening the picture, so equal input gives equal output.
 */
import { normalizeText } from '../../../src/shared/text';

export type PicturedReceipt = {
  file_name: string | null;
  size_bytes: number | null;
  amount: number;
  expense_date: string;
  /** The code of the expense's category. */
  category: string | null;
  /** What must not be on it. */
  terms: string[];
};

const itemsOf: { [category: string]: string[] } = {
  COMB: ['Gasolina comum', 'Aditivo'],
  ALIM: ['Refeição por quilo', 'Suco de laranja', 'Café'],
  HOSP: ['Diária de hospedagem', 'Taxa de serviço'],
  EST: ['Estacionamento'],
  PED: ['Tarifa de pedágio'],
};

/** Words in a file's name tell what is on it; otherwise most pictures are plain till receipts. */
export function readReceipt({
  file_name,
  size_bytes,
  amount,
  expense_date,
  category,
  terms,
}: PicturedReceipt) {
  // The blanks at both ends make `includes` match whole words: " 51 " isn't in " img 5132 jpg ".
  const wordsOf = (text: string) => ` ${normalizeText(text).replace(/[^a-z0-9]+/g, ' ')} `;
  const name = wordsOf(file_name ?? '');
  const named = terms.filter((term) => name.includes(wordsOf(term)));
  // The last digit of the size decides where the name doesn't: 7 makes the picture unclear, 9 puts
  // the first term on it.
  const kind = (size_bytes ?? 0) % 10;
  const isPlain = /nota|cupom|recibo|danfe|nfc?e/.test(name);
  const isUnclear = !isPlain && (/selfie|paisagem|borrad|escur/.test(name) || kind === 7);
  // A term in the name outweighs a blurred picture: "cerveja borrada.jpg" still yields a receipt
  // with "cerveja".
  if (isUnclear && named.length === 0) {
    return { document_type: 'nao_fiscal', items: [], found: [] };
  }
  const found = named.length > 0 || isPlain || kind !== 9 ? named : terms.slice(0, 1);
  return {
    document_type: /recibo/.test(name) ? 'recibo' : /danfe|nfe/.test(name) ? 'nfe' : 'nfce',
    items: [...(itemsOf[category ?? ''] ?? ['Item diverso']), ...found],
    found,
    total: amount,
    date: expense_date,
    cnpj: '12345678000195',
  };
}
