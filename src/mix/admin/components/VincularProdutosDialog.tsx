/*
 * Assigns many products to one product line, or takes them out of their line, by fitting the
 * general assignment dialog to product lines. The wording and the two lookups of a product's
 * present line are supplied here, and the write goes through useVincularProdutosLinha.
 */
import { AssignProductsDialog } from '@/catalog/products/components/AssignProductsDialog';
import type { ProductLine } from '@/catalog/products/data/productLines';
import type { DialogState } from '@/kit/dialogs/dialogState';
import { useVincularProdutosLinha } from '../data/productLines';

/**
 * The rest of the props is the open state; it is passed on whole and also used here to close the
 * dialog.
 */
export function VincularProdutosDialog({
  linhas,
  ...state
}: DialogState & { linhas: readonly ProductLine[] }) {
  const assign = useVincularProdutosLinha();
  // The dialog closes only after the write has succeeded. A failed write skips the then step, so
  // the dialog stays open, and the rejection travels back to AssignProductsDialog through the
  // returned promise.
  return (
    <AssignProductsDialog
      {...state}
      title="Vincular Produtos em Massa"
      description="Selecione os produtos e escolha a linha de produto para vinculá-los"
      targets={linhas}
      targetOf={({ linha_produto_id }) => linha_produto_id}
      targetNameOf={({ linha_nome }) => linha_nome}
      texts={{
        filter: 'Filtrar por linha',
        all: 'Todas as linhas',
        none: 'Sem linha',
        target: 'Vincular à linha de produto:',
        targetPlaceholder: 'Selecione a linha destino...',
        remove: 'Remover linha (deixar sem linha)',
        search: 'Buscar por nome, código ou categoria...',
        apply: (count) => `Vincular ${count} produto(s)`,
      }}
      assign={(productIds, line) =>
        assign.mutateAsync({ productIds, line }).then(() => state.onOpenChange(false))
      }
      isAssigning={assign.isPending}
    />
  );
}
