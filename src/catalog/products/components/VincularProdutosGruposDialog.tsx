/*
 * Assigns products to a group, or takes them out of one, by fitting the general assignment dialog
 * to groups: how to read a product's group, the wording and the write. A missing target becomes a
 * null grupoId, which clears the group.
 */
import type { DialogState } from '@/kit/dialogs/dialogState';
import { useVincularProdutosGrupo } from '../data/groupAssignment';
import { AssignProductsDialog } from './AssignProductsDialog';

/**
 * An id and a name are enough for a target, so full group rows fit as well.
 */
type Props = DialogState & { grupos: readonly { id: string; nome: string }[] };

export function VincularProdutosGruposDialog({ grupos, ...state }: Props) {
  const assign = useVincularProdutosGrupo();
  return (
    <AssignProductsDialog
      {...state}
      title="Vincular Produtos a Grupos"
      targets={grupos}
      targetOf={({ grupo_id }) => grupo_id}
      targetNameOf={({ grupo_nome }) => grupo_nome}
      texts={{
        filter: 'Filtrar por grupo',
        all: 'Todos',
        none: 'Sem grupo',
        target: 'Grupo de destino',
        targetPlaceholder: 'Selecione o grupo de destino',
        remove: 'Remover do grupo',
        search: 'Buscar produto...',
        apply: () => 'Aplicar',
      }}
      assign={(produtoIds, group) => assign.mutateAsync({ produtoIds, grupoId: group?.id ?? null })}
      isAssigning={assign.isPending}
    />
  );
}
