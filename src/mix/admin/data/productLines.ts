/*
 * Writes product lines and what hangs on them: the line records, the percentage band of a line,
 * and the link from products to a line. The hooks hand useWrite a write function, its messages and
 * the names of the tables it changes. Linking works on the product rows, so a line record is never
 * touched by it.
 */
import { tableWrites } from '@/access/data/tableWrites';
import { supabase } from '@/backend/client';
import { countAlong } from '@/backend/countAlong';
import { changeRows, upsertRow } from '@/backend/rowWrites';
import { useWrite } from '@/backend/useWrite';
import { chunksOf, IDS_PER_REQUEST } from '@/shared/chunks';
import { countOf } from '@/shared/text';

export const productLineWrites = tableWrites('linhas_produto', {
  create: { success: 'Linha de produto criada com sucesso', failure: 'Erro ao criar linha' },
  update: { success: 'Linha de produto atualizada', failure: 'Erro ao atualizar' },
  remove: { success: 'Linha de produto removida', failure: 'Erro ao remover' },
});

/**
 * With head: true the rows themselves are not fetched, just their exact count. Rows whose ativo is
 * not true are left out, so a line used by inactive rows alone counts as zero.
 */
export const countMixesOfLine = (id: string) =>
  countAlong([
    [
      supabase
        .from('mix_ideal_tipo_cliente')
        .select('id', { count: 'exact', head: true })
        .eq('linha_produto_id', id)
        .eq('ativo', true),
      'participação em mix ideal',
      'participações em mixes ideais',
    ],
  ]);

export type LineBand = {
  linha_produto_id: string;
  percentual_minimo: number;
  percentual_maximo: number;
};

export const useSaveMixComercialLinhaConfig = () =>
  useWrite({
    // The id is required although the bounds may be left out, because the upsert is keyed on
    // linha_produto_id.
    write: async (band: Partial<LineBand> & { linha_produto_id: string }) =>
      upsertRow('mix_comercial_config', band, 'linha_produto_id'),
    failure: 'Erro ao salvar a faixa',
    changes: ['mix_comercial_config'],
  });

/**
 * A null line means the products lose the line they have.
 */
type Assignment = { productIds: string[]; line: { id: string; nome: string } | null };

export const useVincularProdutosLinha = () =>
  useWrite({
    write: async ({ productIds, line }: Assignment) => {
      let count = 0;
      // The groups are written one after another with no transaction around them, so groups
      // already written stay written if a later one fails.
      for (const ids of chunksOf(productIds, IDS_PER_REQUEST)) {
        const changed = await changeRows(
          supabase
            .from('produtos')
            .update({ linha_produto_id: line?.id ?? null })
            .in('id', ids)
            .select('id'),
          ids.length,
        );
        // The select('id') above makes the update return the rows it changed; their number feeds
        // the message, summed over the groups.
        count += changed.length;
      }
      return count;
    },
    success: (count, { line }) =>
      line
        ? `${countOf(count, 'produto vinculado', 'produtos vinculados')} à linha "${line.nome}"`
        : `Linha removida de ${countOf(count, 'produto', 'produtos')}`,
    failure: 'Erro ao atualizar produtos',
    changes: ['produtos'],
  });
