import { useVendedorAtual } from '@/access/data/roles';
import { useAllVendedores } from '@/access/data/vendedores';

/** "<code> - <name>" of a salesperson, for lists and choices. */
export function useVendedorLabels() {
  const query = useAllVendedores();
  const everybody = query.data;
  const { data: own } = useVendedorAtual();
  // Without a network the device knows its own salesperson only.
  const known = everybody ?? (own ? [own] : []);
  const labels = known.map(({ id, codigo, nome }) => ({ value: id as string, label: `${codigo} - ${nome}` }));
  return { labels, query };
}

export const vendedorLabelOf = (labels: readonly { value: string; label: string }[], id: string | null) =>
  labels.find(({ value }) => value === id)?.label ?? '-';
