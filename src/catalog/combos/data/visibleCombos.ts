import { useQuery } from '@/backend/queries';
import type { TableName } from '@/backend/tableEffects';
import { fetchOrReadSaved } from '@/offline/queries/fetchOrReadSaved';
import { readCatalogTable } from '@/offline/store/catalogRows';
import { brazilianToday, isAtivoNaData, type Validity } from '@/shared/validity';
import {
  type ComboScope,
  type ComboVisibilityContext,
  hasContext,
  isComboVisivel,
  type VisibilityRule,
} from '../rules/visibility';

type VisibleCombos<Combo> = {
  /** Head word of the key. */
  head: string;
  reads: readonly TableName[];
  fetchOnline: (context: ComboVisibilityContext) => Promise<Combo[]>;
  readSaved: (context: ComboVisibilityContext) => Promise<Combo[]>;
};

/** The combos of one kind that may be sold to this customer, in that state, by this salesperson. */
export const useVisibleCombos = <Combo>(
  { head, reads, fetchOnline, readSaved }: VisibleCombos<Combo>,
  context: ComboVisibilityContext,
  enabled: boolean,
) =>
  useQuery({
    queryKey: [head, context.uf ?? null, context.vendedorId ?? null, context.clienteId ?? null],
    reads: [...reads, 'combo_visibilidade'],
    queryFn: () =>
      fetchOrReadSaved(
        () => fetchOnline(context),
        () => readSaved(context),
      ),
    enabled,
  });

/** The listing procedures read a missing part of the context as null. */
export const contextArguments = ({ uf, vendedorId, clienteId }: ComboVisibilityContext) =>
  ({
    p_uf: uf || null,
    p_vendedor_id: vendedorId || null,
    p_cliente_id: clienteId || null,
  }) as { p_uf: string; p_vendedor_id: string; p_cliente_id: string };

/** Conditions on the dates of a combo; a missing date is an open end. */
export const hasBegun = (day: string) => `data_inicio.is.null,data_inicio.lte.${day}`;
export const isNotOver = (day: string) => `data_fim.is.null,data_fim.gte.${day}`;

/** The combos of the device's catalog that are in force today and shown in that context. */
export async function readSavedVisible<Row extends Validity & { id: string }>(
  table: string,
  scope: ComboScope,
  context: ComboVisibilityContext,
): Promise<Row[]> {
  const [combos, rules] = await Promise.all([
    readCatalogTable<Row>(table),
    readCatalogTable<VisibilityRule>('combo_visibilidade'),
  ]);
  const today = brazilianToday();
  return combos.filter(
    (combo) =>
      isAtivoNaData(combo, today) &&
      (!hasContext(context) || isComboVisivel(combo.id, rules, context, scope)),
  );
}
