import { memo, useCallback, useState } from 'react';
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
export function useStockDialogs() {
  const [asked, setAsked] = useState<Asked>({ name: null, product: null });
  const open: OpenStockDialog = useCallback(
    (name, product) => setAsked({ name, product: product ?? null }),
    [],
  );
  const close = useCallback(() => setAsked((before) => ({ ...before, name: null })), []);
  return { open, dialogs: <StockDialogs asked={asked} onClose={close} /> };
}

const StockDialogs = memo(function StockDialogs({ asked, onClose }: { asked: Asked; onClose: () => void }) {
  const { name, product } = asked;
  const stateOf = (dialog: Asked['name']) => ({
    open: name === dialog,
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
