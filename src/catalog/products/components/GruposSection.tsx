/*
 * Lists the product groups with their create, edit and delete actions, and opens a second dialog
 * that assigns products to a group. One query feeds both the list and the assignment dialog. The
 * list shows inactive groups too, while the dialog is offered the active ones as targets.
 */
import { Button } from '@mantine/core';
import { IconCategory, IconLink } from '@tabler/icons-react';
import { useState } from 'react';
import { RecordList } from '@/kit/records/RecordList';
import { activeColumn, codeColumn, nameColumn } from '@/kit/records/recordCells';
import { useDeleteGrupoProdutos, useGruposProdutos } from '../data/productGroups';
import { GrupoProdutoDialog } from './GrupoProdutoDialog';
import { VincularProdutosGruposDialog } from './VincularProdutosGruposDialog';

export function GruposSection() {
  // Undefined until the rows arrive, hence the empty array used for the assignment dialog. With
  // three groups of which one is inactive, the list gets three and that dialog two.
  const groups = useGruposProdutos();
  const remove = useDeleteGrupoProdutos();
  const [isAssigning, setIsAssigning] = useState(false);
  return (
    <>
      <RecordList
        title="Grupos de Produtos"
        newLabel="Novo Grupo"
        headActions={
          <Button
            variant="default"
            leftSection={<IconLink size={18} aria-hidden />}
            onClick={() => setIsAssigning(true)}
          >
            Vincular Produtos
          </Button>
        }
        query={groups}
        nameOf={(row) => row.nome}
        columns={[
          codeColumn(),
          nameColumn(),
          { key: 'descricao', title: 'Descrição', cell: (row) => row.descricao || '-' },
          activeColumn(),
        ]}
        empty={{ icon: IconCategory, title: 'Nenhum grupo de produtos cadastrado' }}
        deletion={{
          title: 'Excluir Grupo',
          message:
            'Tem certeza que deseja excluir este grupo? Produtos vinculados a este grupo ficarão sem grupo. Esta ação não pode ser desfeita.',
          // Nothing is awaited here: mutate returns no promise, so a failed delete does not throw
          // into the list.
          remove: (row) => remove.mutate(row.id),
        }}
        dialog={({ editing, ...state }) => <GrupoProdutoDialog {...state} editingGrupo={editing} />}
      />
      <VincularProdutosGruposDialog
        open={isAssigning}
        onOpenChange={setIsAssigning}
        grupos={(groups.data ?? []).filter((group) => group.ativo)}
      />
    </>
  );
}
