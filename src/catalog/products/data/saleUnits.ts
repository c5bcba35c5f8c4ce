/*
 * Reads the units of measure and the sale units of one product, and writes the latter. The three
 * write hooks share useUnitWrite, which gives them one mutation key and refreshes the queries that
 * read produtos_unidades after a success. Through that key useIsWritingUnits sees a write started
 * by whichever component, so a dialog can hold back a second one.
 */
import { useIsMutating, useMutation, useQueryClient } from '@tanstack/react-query';
import { dataOrThrow, supabase } from '@/backend/client';
import { refreshTables, useQuery } from '@/backend/queries';
import { deleteRow, insertRow, updateRow } from '@/backend/rowWrites';
import type { Insert } from '@/backend/types';
import type { SaleUnit } from '../../prices/rules/saleUnits';

export type UnitOfMeasure = { id: string; codigo: string; descricao: string | null; ativo: boolean | null };

export type ProductSaleUnit = SaleUnit & {
  id: string;
  produto_id: string;
  unidade_padrao: boolean | null;
  ativo: boolean | null;
  unidade: UnitOfMeasure | null;
};

export type SaleUnitFields = Pick<
  Insert<'produtos_unidades'>,
  'unidade_id' | 'fator_conversao' | 'preco' | 'unidade_padrao'
>;

export const useUnidadesMedida = (enabled = true) =>
  useQuery({
    queryKey: ['unidades-medida'],
    reads: ['unidades_medida'],
    queryFn: async (): Promise<UnitOfMeasure[]> =>
      dataOrThrow(await supabase.from('unidades_medida').select('*').eq('ativo', true).order('descricao')),
    enabled,
  });

/**
 * Only active sale units, each with its unit of measure joined in as unidade. The order by id
 * keeps rows in place after a refresh.
 */
async function fetchSaleUnits(productId: string): Promise<ProductSaleUnit[]> {
  return dataOrThrow(
    await supabase
      .from('produtos_unidades')
      .select('*, unidade:unidades_medida(*)')
      .eq('produto_id', productId)
      .eq('ativo', true)
      .order('id'),
  );
}

export const useProdutoUnidades = (productId: string | null | undefined) =>
  useQuery({
    queryKey: ['produto-unidades', productId ?? null],
    reads: ['produtos_unidades', 'unidades_medida'],
    // Without a product the query is disabled; the empty list keeps the function whole for its
    // type, and the key holds null instead of undefined.
    queryFn: () => (productId ? fetchSaleUnits(productId) : []),
    enabled: !!productId,
  });

/**
 * The hooks below must keep using this key, or their writes go uncounted in useIsWritingUnits.
 */
const WRITES = ['produto-unidades'];

/** Two units made the default at once would both stay so. */
export const useIsWritingUnits = () => useIsMutating({ mutationKey: WRITES }) > 0;

/** Writes on the sale units of a product stay silent: their dialogs say what happened to the whole deed. */
function useUnitWrite<Input extends { produto_id: string }, Result>(
  write: (input: Input) => Promise<Result>,
) {
  const queryClient = useQueryClient();
  return useMutation({
    mutationKey: WRITES,
    mutationFn: write,
    // The result is returned, not dropped: where it is a promise, the mutation stays pending until
    // the refresh is through.
    onSuccess: () => refreshTables(queryClient, 'produtos_unidades'),
  });
}

export const useCreateProdutoUnidade = () =>
  useUnitWrite((fields: SaleUnitFields & { id: string; produto_id: string }) =>
    insertRow('produtos_unidades', fields),
  );

/**
 * produto_id is taken out with id, so an update never moves a sale unit to another product.
 */
export const useUpdateProdutoUnidade = () =>
  useUnitWrite(
    ({ id, produto_id: _, ...fields }: { id: string; produto_id: string } & Partial<SaleUnitFields>) =>
      updateRow('produtos_unidades', id, fields),
  );

/**
 * Only id reaches the delete; produto_id is there to satisfy the input type of useUnitWrite.
 */
export const useDeleteProdutoUnidade = () =>
  useUnitWrite(({ id }: { id: string; produto_id: string }) => deleteRow('produtos_unidades', id));
