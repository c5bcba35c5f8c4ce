/*
 * Reads and writes what makes up the ideal mix of a customer type: its engine settings, its shares
 * per product line and its chosen products. Saving lines or products hands saveOverNewest the
 * entries the user saw, the user's own version, and three steps to read, merge and write. The
 * version passed to the write step goes on to the database call. Copying skips the merge and
 * replaces the target's lines outright. Settings are a single row per type and are upserted.
 */
import { dataOrThrow, supabase } from '@/backend/client';
import { overNewest, overNewestLines } from '@/backend/overNewest';
import { useQuery } from '@/backend/queries';
import { upsertRow } from '@/backend/rowWrites';
import { replaceOwned, saveOverNewest } from '@/backend/saveOverNewest';
import { useWrite } from '@/backend/useWrite';
import { nameOfPart } from '@/catalog/data/replaceRows';
import { changedColumns } from '@/shared/changedColumns';
import { type EngineSettings, type LineEntry, lineEntries, type ProductEntry } from '../rules/idealMix';

/** How products are suggested to this type of customer; `null` where nobody has set it yet. */
export const useMixIdealConfig = (tipoClienteId: string) =>
  useQuery({
    queryKey: ['mix-ideal-config', tipoClienteId],
    reads: ['mix_ideal_config'],
    queryFn: async () =>
      dataOrThrow(
        await supabase
          .from('mix_ideal_config')
          .select('*')
          .eq('tipo_cliente_id', tipoClienteId)
          .maybeSingle(),
      ),
  });

/**
 * The id settles the order of rows with equal priority, so repeated reads give the same sequence.
 */
const fetchLines = async (typeId: string) =>
  dataOrThrow(
    await supabase
      .from('mix_ideal_tipo_cliente')
      .select('linha_produto_id, produto_id, percentual_ideal, quantidade_sugerida, prioridade, tipo_item')
      .eq('tipo_cliente_id', typeId)
      .eq('ativo', true)
      .order('prioridade')
      .order('id'),
  );

/**
 * seen is what the form was loaded with and configs is what the user wants now; comparing them
 * shows what the user really changed.
 */
type Lines = { tipoClienteId: string; configs: readonly LineEntry[]; seen: readonly LineEntry[] };

/**
 * Entries at 0% are not stored at all, and a quantity of 0 becomes 1. The priority is the place in
 * the full list, so dropped entries leave gaps: shares of 40, 0 and 60 give two rows with
 * priorities 0 and 2. Only the order counts, not the numbers being consecutive.
 */
const lineRows = (entries: readonly LineEntry[]) =>
  entries.flatMap((entry, prioridade) =>
    entry.percentual_ideal > 0
      ? [
          {
            ...entry,
            quantidade_sugerida: entry.quantidade_sugerida || 1,
            produto_id: null,
            prioridade,
            ativo: true,
          },
        ]
      : [],
  );

/**
 * Puts the shares into one comparable text, such as "40% · 60%". Position matters, so the lists
 * compared must have their lines in the same order.
 */
const sharesOf = (entries: readonly LineEntry[]) =>
  entries.map(({ percentual_ideal }) => `${percentual_ideal}%`).join(' · ');

/** The shares add up to 100 %, so they are one decision; what else stands in a line is merged. */
async function mergeLines(seen: readonly LineEntry[], mine: readonly LineEntry[], now: readonly LineEntry[]) {
  // When no shares value comes back, the default takes the newest ones. Example: seen and now are
  // "40% · 60%" and mine is "50% · 50%"; if mine is the value returned, it differs from now and
  // the user's whole set is chosen below. Merging line by line could instead mix two sets into a
  // total other than 100.
  const { shares = sharesOf(now) } = await overNewest(
    changedColumns({ shares: sharesOf(seen) }, { shares: sharesOf(mine) }),
    { values: { shares: sharesOf(seen) }, fields: [{ name: 'shares', label: 'Percentuais das linhas' }] },
    { shares: sharesOf(now) },
  );
  const chosen = shares === sharesOf(now) ? now : mine;
  // With each share set to 0 in all three lists, percentages can no longer count as a difference
  // in the merge that follows.
  const withoutShares = (entries: readonly LineEntry[]) =>
    entries.map((entry) => ({ ...entry, percentual_ideal: 0 }));
  const merged = await overNewestLines(
    withoutShares(seen),
    withoutShares(mine),
    withoutShares(now),
    ({ linha_produto_id }) => linha_produto_id,
    nameOfPart,
  );
  // Puts the shares back by position, so the merged list must have the lines of chosen in the same
  // order. The read step below builds its entries from the lines of configs for that reason.
  return merged.map((entry, place) => ({ ...entry, percentual_ideal: chosen[place]!.percentual_ideal }));
}

const linesOf = (owner: string) => ({ table: 'mix_ideal_tipo_cliente', column: 'tipo_cliente_id', owner });

export const useSaveMixIdealTipoCliente = () =>
  useWrite({
    write: ({ tipoClienteId, configs, seen }: Lines) =>
      saveOverNewest({
        rows: linesOf(tipoClienteId),
        seen,
        mine: configs,
        // Fits the stored rows to the lines in the form, so the newest state can be compared with
        // configs place by place.
        read: async () => {
          const lines = configs.map(({ linha_produto_id: id }) => ({ id }));
          return lineEntries(lines, await fetchLines(tipoClienteId));
        },
        merge: mergeLines,
        // Rows are shaped only here, after the merge, so the merge still sees the entries at 0%.
        write: (entries, version) => replaceOwned(linesOf(tipoClienteId), lineRows(entries), version),
      }),
    success: 'Mix ideal salvo com sucesso',
    failure: 'Erro ao salvar mix ideal',
    changes: ['mix_ideal_tipo_cliente'],
  });

type Copy = { fromTipoClienteId: string; toTipoClienteId: string };

export const useCopyMixIdealTipoCliente = () =>
  useWrite({
    write: async ({ fromTipoClienteId, toTipoClienteId }: Copy) => {
      const rows = await fetchLines(fromTipoClienteId);
      // Checked before the target is touched; replacing with an empty list would wipe the mix
      // already there.
      if (rows.length === 0) throw new Error('Tipo de cliente de origem não possui configuração de mix');
      // No version is given, and the target's present lines are not read first. The copied rows
      // keep their priorities, and ativo is set here because fetchLines filters on it without
      // selecting it.
      dataOrThrow(
        await replaceOwned(
          linesOf(toTipoClienteId),
          rows.map((row) => ({ ...row, ativo: true })),
        ),
      );
    },
    success: 'Mix copiado com sucesso',
    changes: ['mix_ideal_tipo_cliente'],
  });

type Products = {
  tipoClienteId: string;
  produtos: readonly ProductEntry[];
  seen: readonly ProductEntry[];
};

/**
 * Reduces an entry to the columns that are stored, leaving out codigo and nome. A reason of only
 * blanks, such as " ", becomes null.
 */
const productRow = ({ produto_id, motivo, tipo_item }: ProductEntry) => ({
  produto_id,
  motivo: motivo.trim() || null,
  tipo_item,
});

const fetchProducts = async (typeId: string) =>
  dataOrThrow(
    await supabase
      .from('mix_ideal_produtos')
      .select('produto_id, motivo, tipo_item')
      .eq('tipo_cliente_id', typeId)
      .eq('ativo', true)
      .order('prioridade')
      .order('id'),
  );

/**
 * seen and mine both go through productRow, which gives them the same shape as the rows read back.
 * Otherwise an untouched blank reason would differ from the stored null and look like an edit.
 */
const saveProducts = ({ tipoClienteId, produtos, seen }: Products) =>
  saveOverNewest({
    rows: { table: 'mix_ideal_produtos', column: 'tipo_cliente_id', owner: tipoClienteId },
    seen: seen.map(productRow),
    mine: produtos.map(productRow),
    read: () => fetchProducts(tipoClienteId),
    // Products are matched by produto_id and not by place, since users can add, remove and reorder
    // them.
    merge: (before, mine, now) =>
      overNewestLines(before, mine, now, ({ produto_id }) => produto_id, nameOfPart),
    // The whole list goes to one database function together with the version, not row by row from
    // here.
    write: (products, version) =>
      supabase.rpc('salvar_mix_ideal_produtos', {
        p_tipo_cliente_id: tipoClienteId,
        p_produtos: products,
        p_versao: version,
      }),
  });

export const useSaveMixIdealProdutos = () =>
  useWrite({
    write: saveProducts,
    success: 'Produtos do mix ideal atualizados',
    failure: 'Erro ao atualizar produtos',
    changes: ['mix_ideal_produtos'],
  });

export const useSaveMixIdealConfig = () =>
  useWrite({
    // A type may have no settings row yet, so an update alone would not do; tipo_cliente_id is the
    // key that tells an existing row from a new one.
    write: async (row: Partial<EngineSettings> & { tipo_cliente_id: string }) =>
      upsertRow('mix_ideal_config', row, 'tipo_cliente_id'),
    success: 'Configuração salva com sucesso',
    failure: 'Erro ao salvar configuração',
    changes: ['mix_ideal_config'],
  });
