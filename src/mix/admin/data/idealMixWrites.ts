import { dataOrThrow, supabase } from '@/backend/client';
import { overNewest, overNewestLines } from '@/backend/overNewest';
import { useQuery } from '@/backend/queries';
import { changeRows, upsertRow } from '@/backend/rowWrites';
import { useWrite } from '@/backend/useWrite';
import { nameOfPart, replaceRows } from '@/catalog/data/replaceRows';
import { changedColumns } from '@/shared/changedColumns';
import { fetchInChunks } from '@/shared/chunks';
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

type Lines = { tipoClienteId: string; configs: readonly LineEntry[]; seen: readonly LineEntry[] };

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

const sharesOf = (entries: readonly LineEntry[]) =>
  entries.map(({ percentual_ideal }) => `${percentual_ideal}%`).join(' · ');

/** The shares add up to 100 %, so they are one decision; what else stands in a line is merged. */
async function linesOverNewest(typeId: string, seen: readonly LineEntry[], mine: readonly LineEntry[]) {
  const lines = mine.map(({ linha_produto_id: id }) => ({ id }));
  const now = lineEntries(lines, await fetchLines(typeId));
  const { shares = sharesOf(now) } = await overNewest(
    changedColumns({ shares: sharesOf(seen) }, { shares: sharesOf(mine) }),
    { values: { shares: sharesOf(seen) }, fields: [{ name: 'shares', label: 'Percentuais das linhas' }] },
    { shares: sharesOf(now) },
  );
  const chosen = shares === sharesOf(now) ? now : mine;
  const withoutShares = (entries: readonly LineEntry[]) =>
    entries.map((entry) => ({ ...entry, percentual_ideal: 0 }));
  const merged = await overNewestLines(
    withoutShares(seen),
    withoutShares(mine),
    withoutShares(now),
    ({ linha_produto_id }) => linha_produto_id,
  );
  return merged.map((entry, place) => ({ ...entry, percentual_ideal: chosen[place]!.percentual_ideal }));
}

export const useSaveMixIdealTipoCliente = () =>
  useWrite({
    write: async ({ tipoClienteId, configs, seen }: Lines) =>
      replaceRows(
        'mix_ideal_tipo_cliente',
        tipoClienteId,
        lineRows(await linesOverNewest(tipoClienteId, seen, configs)),
      ),
    success: 'Mix ideal salvo com sucesso',
    failure: 'Erro ao salvar mix ideal',
    changes: ['mix_ideal_tipo_cliente'],
  });

type Copy = { fromTipoClienteId: string; toTipoClienteId: string };

export const useCopyMixIdealTipoCliente = () =>
  useWrite({
    write: async ({ fromTipoClienteId, toTipoClienteId }: Copy) => {
      const rows = await fetchLines(fromTipoClienteId);
      if (rows.length === 0) throw new Error('Tipo de cliente de origem não possui configuração de mix');
      await replaceRows(
        'mix_ideal_tipo_cliente',
        toTipoClienteId,
        rows.map((row) => ({ ...row, ativo: true })),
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

const productRow = ({ produto_id, motivo, tipo_item }: ProductEntry) => ({
  produto_id,
  motivo: motivo.trim() || null,
  tipo_item,
});

async function saveProducts({ tipoClienteId, produtos, seen }: Products) {
  const stored = dataOrThrow(
    await supabase
      .from('mix_ideal_produtos')
      .select('id, produto_id, motivo, tipo_item')
      .eq('tipo_cliente_id', tipoClienteId)
      .eq('ativo', true)
      .order('prioridade')
      .order('id'),
  );
  const products = await overNewestLines(
    seen.map(productRow),
    produtos.map(productRow),
    stored.map(({ produto_id, motivo, tipo_item }) => ({ produto_id, motivo, tipo_item })),
    ({ produto_id }) => produto_id,
    nameOfPart,
  );
  const listed = new Set(products.map(({ produto_id }) => produto_id));
  // The new list goes first: a failure on the way never leaves the type without any.
  if (products.length > 0) {
    dataOrThrow(
      await supabase
        .from('mix_ideal_produtos')
        .upsert(
          products.map((product, prioridade) => ({
            ...product,
            tipo_cliente_id: tipoClienteId,
            prioridade,
            ativo: true,
          })),
          { onConflict: 'tipo_cliente_id,produto_id' },
        )
        .select('id'),
    );
  }
  await fetchInChunks(
    stored.filter(({ produto_id }) => !listed.has(produto_id)).map(({ id }) => id),
    (ids) =>
      changeRows(
        supabase.from('mix_ideal_produtos').update({ ativo: false }).in('id', ids).select('id'),
        ids.length,
      ),
  );
}

export const useSaveMixIdealProdutos = () =>
  useWrite({
    write: saveProducts,
    success: 'Produtos do mix ideal atualizados',
    failure: 'Erro ao atualizar produtos',
    changes: ['mix_ideal_produtos'],
  });

export const useSaveMixIdealConfig = () =>
  useWrite({
    write: async (row: Partial<EngineSettings> & { tipo_cliente_id: string }) =>
      upsertRow('mix_ideal_config', row, 'tipo_cliente_id'),
    success: 'Configuração salva com sucesso',
    failure: 'Erro ao salvar configuração',
    changes: ['mix_ideal_config'],
  });
