/*
 * Reads and writes the two kinds of discount ceiling: per seller and product, and per state and
 * order value. The queries also supply the active sellers and products to choose from. Each query
 * names the tables it reads and each write the tables it changes, so the two lists must be kept in
 * step with the tables in the select. Both kinds of ceiling get their write hooks from one factory
 * and differ only in table and messages.
 */
import { dataOrThrow, supabase } from '@/backend/client';
import { fetchAllPages } from '@/backend/network';
import { useQuery } from '@/backend/queries';
import { deleteRow, insertRow, updateRow } from '@/backend/rowWrites';
import { useWrite } from '@/backend/useWrite';
import { explainFailure, takenConstraintOf } from '@/shared/errors';
import type { ProductLabel } from '../../products/rules/product';
import type { SellerCeiling, StateValueBand } from '../rules/ceilings';

type Label = { id: string; codigo: string | null; nome: string };

/**
 * The joined seller or product is null when the ceiling names none, which means it covers all of
 * them.
 */
export type SellerCeilingRow = SellerCeiling & {
  id: string;
  created_at: string;
  vendedor: Label | null;
  produto: ProductLabel | null;
};

export const useDescontoMaximoVendedorAdmin = () =>
  useQuery({
    queryKey: ['desconto-maximo-vendedor-admin'],
    reads: ['desconto_maximo_vendedor', 'produtos', 'vendedores'],
    // Sorting by id after the date gives rows with equal dates a fixed order. Without it, a row
    // could show up on two pages or on none.
    queryFn: () =>
      fetchAllPages<SellerCeilingRow>((first, last) =>
        supabase
          .from('desconto_maximo_vendedor')
          .select('*, vendedor:vendedores(id, codigo, nome), produto:produtos(id, codigo, nome)')
          .order('created_at', { ascending: false })
          .order('id')
          .range(first, last),
      ),
  });

export const useVendedoresAtivosDesconto = () =>
  useQuery({
    queryKey: ['vendedores-ativos-desconto'],
    reads: ['vendedores'],
    queryFn: async (): Promise<Label[]> =>
      dataOrThrow(
        await supabase
          .from('vendedores')
          .select('id, codigo, nome')
          .eq('ativo', true)
          .order('nome')
          .order('id'),
      ),
  });

/**
 * Read page by page, with the pages requested in parallel; name and then id keep the order the
 * same for each request.
 */
export const useProdutosAtivosDesconto = () =>
  useQuery({
    queryKey: ['produtos-ativos-desconto'],
    meta: { keptOnDevice: false },
    reads: ['produtos'],
    queryFn: () =>
      fetchAllPages<Label>(
        (first, last) =>
          supabase
            .from('produtos')
            .select('id, codigo, nome')
            .eq('ativo', true)
            .order('nome')
            .order('id')
            .range(first, last),
        { parallel: true },
      ),
  });

export type StateBandRow = StateValueBand & { id: string; ativo: boolean };

export const useDescontoMaximoUfValorAdmin = () =>
  useQuery({
    queryKey: ['desconto-maximo-uf-valor-admin'],
    reads: ['desconto_maximo_uf_valor'],
    // The order is part of the result: the list marks the first band of each state, which works
    // only while bands of one state stand together with the lowest limit first.
    queryFn: async () =>
      dataOrThrow(
        await supabase
          .from('desconto_maximo_uf_valor')
          .select('*')
          .order('sg_uf')
          .order('vl_pedido')
          .order('id'),
      ),
  });

type CeilingTable = 'desconto_maximo_vendedor' | 'desconto_maximo_uf_valor';
type Texts = { inserted: string; updated: string; taken: string };

/** Insert, change and delete are alike for both kinds of ceiling; a second row for the same case is refused. */
function ceilingWrites<Fields extends object>(table: CeilingTable, { inserted, updated, taken }: Texts) {
  // These are hooks and not plain functions, so a component must call them at its top level.
  return {
    useCreate: () =>
      useWrite({
        // The caller supplies the id; it is not taken from the insert's result.
        write: async (fields: Fields & { id: string }) => {
          try {
            // The cast is needed because the compiler can't match a generic field type to the row
            // type of whichever table was passed.
            await insertRow(table, fields as never);
          } catch (error) {
            // A clash with an existing row gets the message for that table; other failures get a
            // general text with an explanation. The first error is kept as the cause in both
            // cases. Since the messages are built here, this write sets no failure text.
            if (takenConstraintOf(error)) throw new Error(taken, { cause: error });
            throw new Error(`Erro ao salvar: ${explainFailure(error)}`, { cause: error });
          }
        },
        success: inserted,
        changes: [table],
      }),
    useUpdate: () =>
      useWrite({
        // The id picks the row and is left out of the columns; only the fields passed in are
        // written.
        write: ({ id, ...fields }: { id: string } & Partial<Fields>) => updateRow(table, id, fields as never),
        success: updated,
        failure: 'Erro ao atualizar',
        changes: [table],
      }),
    useDelete: () =>
      useWrite({
        write: (id: string) => deleteRow(table, id),
        success: 'Registro removido!',
        failure: 'Erro ao remover',
        changes: [table],
      }),
  };
}

export const sellerCeilingWrites = ceilingWrites<SellerCeiling>('desconto_maximo_vendedor', {
  inserted: 'Desconto máximo cadastrado!',
  updated: 'Desconto máximo atualizado!',
  taken: 'Já existe um registro para esta combinação de vendedor e produto.',
});

/**
 * The id is left out of the fields because the create and update hooks add it themselves.
 */
export const stateBandWrites = ceilingWrites<Omit<StateBandRow, 'id'>>('desconto_maximo_uf_valor', {
  inserted: 'Regra cadastrada!',
  updated: 'Regra atualizada!',
  taken: 'Já existe um registro para esta UF e faixa de valor.',
});
