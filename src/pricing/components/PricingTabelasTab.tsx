/*
 * Lists the price tables and leads each one from draft through approval to publication. The tab
 * owns which dialog is open and for which table; the row menu, the row click and the buttons only
 * set that state. `steps` defines the path: `deedsOf` offers the step that fits a table's status,
 * and `move` carries it out and then writes the audit entry. Data comes from a single query of
 * tables, filtered by the search text on each render.
 */
import { Badge, Button, Group } from '@mantine/core';
import {
  IconCheck,
  IconHistory,
  IconListDetails,
  IconPencil,
  IconPlus,
  IconSend,
  IconTableSpark,
  IconWorldUpload,
} from '@tabler/icons-react';
import { useState } from 'react';
import { useAuth } from '@/access/data/AuthProvider';
import { SearchField } from '@/kit/fields/SearchField';
import { DataTable } from '@/kit/lists/DataTable';
import { QueryState } from '@/kit/lists/QueryState';
import { RowMenu } from '@/kit/lists/RowMenu';
import type { TableColumn } from '@/kit/lists/tableView';
import { Section } from '@/kit/page/Section';
import { useAddressSearch } from '@/kit/page/useAddressSearch';
import { formatDate } from '@/shared/dates';
import { joinFilled, matchesSearch } from '@/shared/text';
import {
  type PricingTabela,
  useAddPricingAuditLog,
  usePricingTabelas,
  useUpdatePricingTabelaStatus,
} from '../data/priceTables';
import { GeneratePricingTabelaDialog } from './GeneratePricingTabelaDialog';
import { PricingTabelaDialog } from './PricingTabelaDialog';
import { PricingTabelaHistoricoDialog } from './PricingTabelaHistoricoDialog';
import { PricingTabelaItensEditor } from './PricingTabelaItensEditor';
import { PricingTabelaStatusBadge } from './tableStatus';

/** The one step that each state offers. */
const steps = {
  RASCUNHO: {
    label: 'Enviar para Aprovação',
    to: 'EM_APROVACAO',
    action: 'Enviado para aprovação',
    icon: IconSend,
  },
  EM_APROVACAO: { label: 'Aprovar', to: 'APROVADO', action: 'Aprovado', icon: IconCheck },
  APROVADO: { label: 'Publicar', to: 'PUBLICADO', action: 'Publicado', icon: IconWorldUpload },
} as const;

/**
 * The columns that need nothing from the component, kept outside it so that they are built once.
 * The actions column is added during rendering because its menu needs the handlers.
 */
const columns: readonly TableColumn<PricingTabela>[] = [
  { key: 'nome', title: 'Nome', isMain: true, onPhone: 'title', cell: ({ nome }) => nome },
  {
    key: 'escopo',
    title: 'Escopo',
    cell: ({ escopo }) => (
      <Badge variant="outline" color="gray">
        {escopo}
      </Badge>
    ),
  },
  { key: 'canal', title: 'Canal', cell: ({ canal }) => canal ?? '-' },
  {
    key: 'vigencia',
    title: 'Vigência',
    cell: ({ vigencia_inicio, vigencia_fim }) =>
      joinFilled([formatDate(vigencia_inicio), formatDate(vigencia_fim)], ' - '),
  },
  {
    key: 'status',
    title: 'Status',
    cell: ({ status }) => <PricingTabelaStatusBadge status={status} />,
  },
  { key: 'versao', title: 'Versão', cell: ({ versao }) => `v${versao}` },
];

/** The price tables and their way from a draft to publication. */
export function PricingTabelasTab() {
  const [text, setText] = useAddressSearch();
  const [isGenerating, setIsGenerating] = useState(false);
  const [isEditing, setIsEditing] = useState(false);
  // Null stands for a new table, not for a closed dialog; that is what `isEditing` tells. Closing
  // leaves this value in place until the next `edit`.
  const [edited, setEdited] = useState<PricingTabela | null>(null);
  // Holds just the id, because the items editor looks the table up itself and so follows changes
  // of its status.
  const [itemsOf, setItemsOf] = useState<string | null>(null);
  // Holds the whole record as it was when the menu entry was clicked; the history dialog reads the
  // log from it. Null closes that dialog.
  const [historyOf, setHistoryOf] = useState<PricingTabela | null>(null);
  const tables = usePricingTabelas();
  const updateStatus = useUpdatePricingTabelaStatus();
  const note = useAddPricingAuditLog();
  const { user } = useAuth();

  // Sets the table together with the flag, so the dialog cannot open on the table edited before.
  function edit(table: PricingTabela | null) {
    setEdited(table);
    setIsEditing(true);
  }

  // Moves a table one step and records it. The status is written first and awaited, so the log
  // gets no entry for a move that failed. For a draft, `to` is EM_APROVACAO and the entry reads
  // "Enviado para aprovação".
  async function move(table: PricingTabela, { to, action }: (typeof steps)[keyof typeof steps]) {
    try {
      await updateStatus.mutateAsync({ tabela_id: table.id, tabela_nome: table.nome, new_status: to });
    } catch {
      return; // The notice of the write has told it.
    }
    // Sent without waiting, after the status has already changed: a failure here does not take the
    // move back. Without a user at hand the entry is signed "Sistema".
    note.mutate({ tabela_id: table.id, action, user_name: user?.email ?? 'Sistema' });
  }

  // Builds the menu of one row. The first three entries are there for each status, and only the
  // label of the first tells whether the items can be changed.
  function deedsOf(table: PricingTabela) {
    // The cast is wider than the truth, since a status such as PUBLICADO has no entry in `steps`.
    // The lookup then gives undefined and the menu ends without a step, so keep the check on
    // `step` below.
    const step = steps[table.status as keyof typeof steps];
    return [
      {
        label: table.status === 'RASCUNHO' ? 'Editar Itens' : 'Ver Itens',
        icon: IconListDetails,
        onClick: () => setItemsOf(table.id),
      },
      { label: 'Editar Tabela', icon: IconPencil, onClick: () => edit(table) },
      { label: 'Histórico', icon: IconHistory, onClick: () => setHistoryOf(table) },
      ...(step ? [{ label: step.label, icon: step.icon, onClick: () => void move(table, step) }] : []),
    ];
  }

  // Used for the empty check as well as for the rows, so a search without hits shows the notice
  // and not a bare table. Only name and channel are searched.
  const matching = (all: PricingTabela[]) =>
    all.filter(({ nome, canal }) => matchesSearch([nome, canal], text));
  return (
    <Section
      plain
      title="Tabelas de Preço"
      description="Publicar uma tabela não muda os preços de venda."
      actions={
        <Group gap="xs">
          <Button
            variant="default"
            leftSection={<IconTableSpark size={18} aria-hidden />}
            onClick={() => setIsGenerating(true)}
          >
            Gerar Tabela
          </Button>
          <Button leftSection={<IconPlus size={18} aria-hidden />} onClick={() => edit(null)}>
            Nova Tabela
          </Button>
        </Group>
      }
    >
      <SearchField value={text} onChange={setText} placeholder="Buscar tabelas..." />
      <QueryState
        query={tables}
        isEmpty={(all) => matching(all).length === 0}
        empty={{ title: 'Nenhuma tabela encontrada' }}
      >
        {(all) => (
          <DataTable
            label="Tabelas de Preço"
            columns={[
              ...columns,
              {
                key: 'acoes',
                title: 'Ações',
                align: 'right',
                onPhone: 'corner',
                // The label carries the table's name, which tells the otherwise equal menus apart
                // for screen readers.
                cell: (table) => <RowMenu label={`Ações de ${table.nome}`} items={deedsOf(table)} />,
              },
            ]}
            rows={matching(all)}
            rowKey={({ id }) => id}
            onRowClick={({ id }) => setItemsOf(id)}
          />
        )}
      </QueryState>
      <GeneratePricingTabelaDialog open={isGenerating} onOpenChange={setIsGenerating} />
      <PricingTabelaDialog open={isEditing} onOpenChange={setIsEditing} table={edited} />
      <PricingTabelaItensEditor tabelaId={itemsOf} onClose={() => setItemsOf(null)} />
      <PricingTabelaHistoricoDialog
        tabela={historyOf}
        open={historyOf !== null}
        onOpenChange={(open) => !open && setHistoryOf(null)}
      />
    </Section>
  );
}
