import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import { upsertRow } from '@/backend/rowWrites';
import { useWrite } from '@/backend/useWrite';
import { replaceRows } from '@/catalog/data/replaceRows';
import { fetchInChunks } from '@/shared/chunks';
import type { EngineSettings, LineEntry, ProductEntry } from '../rules/idealMix';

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

export const useSaveMixIdealTipoCliente = () =>
  useWrite({
    write: ({ tipoClienteId, configs }: { tipoClienteId: string; configs: readonly LineEntry[] }) =>
      replaceRows(
        'mix_ideal_tipo_cliente',
        tipoClienteId,
        configs.flatMap((entry, prioridade) =>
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
        ),
      ),
    success: 'Mix ideal salvo com sucesso',
    failure: 'Erro ao salvar mix ideal',
    changes: ['mix_ideal_tipo_cliente'],
  });

type Copy = { fromTipoClienteId: string; toTipoClienteId: string };

export const useCopyMixIdealTipoCliente = () =>
  useWrite({
    write: async ({ fromTipoClienteId, toTipoClienteId }: Copy) => {
      const rows = dataOrThrow(
        await supabase
          .from('mix_ideal_tipo_cliente')
          .select(
            'linha_produto_id, produto_id, percentual_ideal, quantidade_sugerida, prioridade, tipo_item',
          )
          .eq('tipo_cliente_id', fromTipoClienteId)
          .eq('ativo', true)
          .order('prioridade')
          .order('id'),
      );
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

async function saveProducts(tipoClienteId: string, products: readonly ProductEntry[]) {
  const listed = new Set(products.map(({ produto_id }) => produto_id));
  const stored = dataOrThrow(
    await supabase
      .from('mix_ideal_produtos')
      .select('id, produto_id')
      .eq('tipo_cliente_id', tipoClienteId)
      .eq('ativo', true)
      .order('id'),
  );
  // The new list goes first: a failure on the way never leaves the type without any.
  if (products.length > 0) {
    dataOrThrow(
      await supabase
        .from('mix_ideal_produtos')
        .upsert(
          products.map(({ produto_id, motivo, tipo_item }, prioridade) => ({
            tipo_cliente_id: tipoClienteId,
            produto_id,
            motivo: motivo.trim() || null,
            prioridade,
            tipo_item,
            ativo: true,
          })),
          { onConflict: 'tipo_cliente_id,produto_id' },
        )
        .select('id'),
    );
  }
  await fetchInChunks(
    stored.filter(({ produto_id }) => !listed.has(produto_id)).map(({ id }) => id),
    async (ids) =>
      dataOrThrow(
        await supabase.from('mix_ideal_produtos').update({ ativo: false }).in('id', ids).select('id'),
      ),
  );
}

export const useSaveMixIdealProdutos = () =>
  useWrite({
    write: ({ tipoClienteId, produtos }: { tipoClienteId: string; produtos: readonly ProductEntry[] }) =>
      saveProducts(tipoClienteId, produtos),
    success: 'Produtos do mix ideal atualizados',
    failure: 'Erro ao atualizar produtos',
    changes: ['mix_ideal_produtos'],
  });

export const useSaveMixIdealConfig = () =>
  useWrite({
    write: async (row: EngineSettings & { tipo_cliente_id: string }) =>
      upsertRow('mix_ideal_config', row, 'tipo_cliente_id'),
    success: 'Configuração salva com sucesso',
    failure: 'Erro ao salvar configuração',
    changes: ['mix_ideal_config'],
  });
