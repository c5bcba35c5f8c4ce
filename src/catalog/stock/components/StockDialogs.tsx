/*
 * Keeps track of which dialog of the stock page is open and for which product, and renders them
 * all. The page calls the returned open function and places the returned dialogs element once;
 * closing comes back from the dialogs themselves. One name in the state stands for the open
 * dialog, so two can't be open together.
 */
import { memo, useCallback, useState } from 'react';
import { newestOf } from '@/kit/records/useDialogForm';
import type { QueryLike } from '@/shared/queryLike';
import { readAnew } from '@/shared/queryLike';
import { ProdutoFormDialog } from '../../products/components/ProdutoFormDialog';
import { ProdutoUnidadesDialog } from '../../products/components/ProdutoUnidadesDialog';
import type { Product } from '../../products/rules/product';
import { MovimentacaoManualDialog } from './MovimentacaoManualDialog';
import { MovimentacoesEstoqueDialog } from './MovimentacoesEstoqueDialog';

type Asked = {
  name: 'units' | 'form' | 'movements' | 'manual' | null;
  /** Stays while its dialog fades out. */
  product: Product | null;
};

export type OpenStockDialog = (name: NonNullable<Asked['name']>, product?: Product) => void;

/** One dialog of the stock page at a time, for one product or for none. */
export function useStockDialogs(products: QueryLike<Product[]>) {
  const [asked, setAsked] = useState<Asked>({ name: null, product: null });
  const { data, refetch } = products;
  // The dialogs get what newestOf makes of the current list and the clicked product, not the
  // clicked copy directly.
  const newest = newestOf(data, asked.product);
  const open: OpenStockDialog = useCallback(
    (name, product) => {
      // Orders take stock, and somebody else may have changed the product since the list was read.
      if (product) readAnew({ refetch });
      // Without a product null is stored, so opening 'form' from the toolbar doesn't edit the
      // product of an earlier dialog.
      setAsked({ name, product: product ?? null });
    },
    [refetch],
  );
  // Clears the name alone and keeps the product. Working from the previous state needs no
  // dependencies, so the function stays the same and memo on StockDialogs can hold.
  const close = useCallback(() => setAsked((before) => ({ ...before, name: null })), []);
  return { open, dialogs: <StockDialogs name={asked.name} product={newest} onClose={close} /> };
}

const StockDialogs = memo(function StockDialogs({ name, product, onClose }: Asked & { onClose: () => void }) {
  // Each dialog compares its own name with the asked one; a null name closes all of them.
  const stateOf = (dialog: Asked['name']) => ({
    open: name === dialog,
    // Only closing is passed on, since opening goes through the hook's own function.
    onOpenChange: (open: boolean) => !open && onClose(),
  });
  return (
    <>
      <ProdutoUnidadesDialog {...stateOf('units')} produto={product} />
      <ProdutoFormDialog {...stateOf('form')} editingProduto={product} />
      <MovimentacoesEstoqueDialog
        {...stateOf('movements')}
        produtoId={product?.id}
        produtoNome={product?.nome}
      />
      <MovimentacaoManualDialog {...stateOf('manual')} />
    </>
  );
});
