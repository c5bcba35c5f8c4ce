/*
 * Lists prospects with a search and status tabs, and lets the user add, correct, delete or resend
 * them. Search and tab narrow the rows of one loaded query in memory, through filterProspeccoes.
 * New and existing prospects share a single form dialog, which openForm opens with a row or with
 * null. The buttons of a row depend on its status and export state: approval locks editing and
 * deleting, while a failed export or a rejection offers a way to send it again.
 */
import { ActionIcon, Button } from '@mantine/core';
import { IconEdit, IconPlus, IconRefresh, IconSend, IconTrash, IconUserSearch } from '@tabler/icons-react';
import { useState } from 'react';
import { confirmDeletion } from '@/kit/dialogs/confirmAction';
import { FilterChips } from '@/kit/fields/FilterChips';
import { SearchField } from '@/kit/fields/SearchField';
import { DataTable } from '@/kit/lists/DataTable';
import { MessageCard } from '@/kit/lists/MessageCard';
import { QueryState } from '@/kit/lists/QueryState';
import type { TableColumn } from '@/kit/lists/tableView';
import { UnreadNote } from '@/kit/lists/UnreadNote';
import { useAddressParam } from '@/kit/page/useAddressParam';
import { useAddressSearch } from '@/kit/page/useAddressSearch';
import { useIsBelowDesktop } from '@/kit/page/useIsBelowDesktop';
import { newestOf } from '@/kit/records/useDialogForm';
import { readAnew } from '@/shared/queryLike';
import { AppPage } from '@/shell/components/AppPage';
import { ProspeccaoFormDialog } from '../components/ProspeccaoFormDialog';
import {
  Digits,
  ExportStatePill,
  ProspeccaoName,
  ProspeccaoStatusPill,
  placeOf,
} from '../components/ProspeccaoStatus';
import styles from '../components/prospects.module.css';
import { useClientesProspeccao, useDeleteProspeccao, useExportProspeccaoErp } from '../data/prospeccoes';
import { useVendedorLabels, vendedorLabelOf } from '../data/vendedorLabels';
import {
  exportStateOf,
  filterProspeccoes,
  type Prospeccao,
  type ProspeccaoTab,
  prospeccaoTabs,
} from '../rules/prospect';

/**
 * Kept apart from the other columns because it joins the table on wide screens only. On narrower
 * ones the page leaves it out, and the cell of the CNPJ carries the telephone.
 */
const telefone: TableColumn<Prospeccao> = {
  key: 'telefone',
  title: 'Telefone',
  cell: (row) => <Digits text={row.telefone} />,
};

/** A tablet has no room for a column of telephones: there they stand below. */
const Numbers = ({ prospeccao }: { prospeccao: Prospeccao }) => (
  <>
    <Digits text={prospeccao.cnpj} />
    {prospeccao.telefone && (
      <span className={styles.onTablet}>
        <Digits text={prospeccao.telefone} />
      </span>
    )}
  </>
);

/** Companies that are to become customers, and what became of them. */
export function ProspeccaoPage() {
  const [search, setSearch] = useAddressSearch();
  const [tab, setTab] = useAddressParam<ProspeccaoTab>('situacao', 'todos');
  const [isFormOpen, setIsFormOpen] = useState(false);
  // Null stands for a new prospect. Closing the dialog does not reset this; openForm sets it anew
  // at each opening.
  const [editing, setEditing] = useState<Prospeccao | null>(null);
  const prospeccoes = useClientesProspeccao();
  const vendedores = useVendedorLabels();
  const isNarrow = useIsBelowDesktop();
  // Counted over all loaded rows, whatever the tab and search, so the error chip points to failed
  // exports even while another tab is open. At zero the chip gets no count.
  const failures = prospeccoes.data?.filter((row) => exportStateOf(row) === 'failed').length ?? 0;

  // The way into the form for the new, edit and resend buttons alike. State is set for both values
  // in the same call, so the dialog does not open on the row of an earlier visit.
  function openForm(prospeccao: Prospeccao | null) {
    // Only an existing row can be out of date; a new prospect has nothing to read again.
    if (prospeccao) readAnew(prospeccoes);
    setEditing(prospeccao);
    setIsFormOpen(true);
  }

  return (
    <AppPage
      title="Prospecção"
      subtitle="Cadastro de novos clientes em prospecção"
      search={
        <SearchField
          label="Buscar prospecções"
          placeholder="Buscar por nome ou CNPJ..."
          value={search}
          onChange={setSearch}
        />
      }
    >
      <div className={styles.tools}>
        <FilterChips<ProspeccaoTab>
          label="Situação"
          options={prospeccaoTabs.map((option) => ({
            ...option,
            count: option.value === 'erro' && failures > 0 ? failures : undefined,
          }))}
          value={tab}
          onChange={setTab}
        />
        <Button leftSection={<IconPlus size={19} aria-hidden />} onClick={() => openForm(null)}>
          Nova Prospecção
        </Button>
      </div>
      <UnreadNote what="Os nomes dos vendedores" queries={[vendedores.query]} />
      <QueryState query={prospeccoes}>
        {(all) => {
          // Both conditions must hold: with the tab 'erro' and a search for 'Bar', a failed export
          // of another name is left out. The empty message therefore also appears when the search
          // matches nothing in the chosen tab.
          const rows = filterProspeccoes(all, tab, search);
          if (rows.length === 0) {
            return <MessageCard icon={IconUserSearch} title="Nenhuma prospecção encontrada." />;
          }
          return (
            <DataTable
              label="Prospecções"
              rows={rows}
              rowKey={({ id }) => id}
              columns={[
                { key: 'nome', title: 'Nome', cell: (row) => <ProspeccaoName prospeccao={row} /> },
                { key: 'cnpj', title: 'CNPJ', cell: (row) => <Numbers prospeccao={row} /> },
                { key: 'cidade', title: 'Cidade/UF', cell: placeOf },
                ...(isNarrow ? [] : [telefone]),
                {
                  key: 'vendedor',
                  title: 'Vendedor',
                  onPhone: 'hidden',
                  // Labels may arrive later than the prospects or not at all; the cell then shows
                  // '-' and the list stays usable.
                  cell: (row) => vendedorLabelOf(vendedores.labels, row.vendedor_id),
                },
                {
                  key: 'status',
                  title: 'Status',
                  onPhone: 'wide',
                  // Two marks side by side, the decision and the export. The failed label counts
                  // the attempts: 3 gives 'Erro export (3x)', and a missing number reads as 0x.
                  // Unlike the approval screen, no label for the waiting state is passed.
                  cell: (row) => (
                    <span className={styles.states}>
                      <ProspeccaoStatusPill prospeccao={row} />
                      <ExportStatePill
                        prospeccao={row}
                        labels={{
                          sent: 'Enviado ao ERP',
                          failed: `Erro export (${row.export_tentativas ?? 0}x)`,
                        }}
                      />
                    </span>
                  ),
                },
                {
                  key: 'acoes',
                  title: 'Ações',
                  align: 'right',
                  onPhone: 'wide',
                  cell: (row) => <Deeds prospeccao={row} onEdit={() => openForm(row)} />,
                },
              ]}
            />
          );
        }}
      </QueryState>
      <ProspeccaoFormDialog
        open={isFormOpen}
        onOpenChange={setIsFormOpen}
        prospeccao={newestOf(prospeccoes.data, editing)}
      />
    </AppPage>
  );
}

/**
 * Two buttons may read 'Reenviar', but they do different things. After a failed export it sends
 * the id to the ERP again; after a rejection it opens the form, so that the data can be corrected
 * first. They cannot appear together, because a failed export requires the status 'aprovado'.
 */
function Deeds({ prospeccao, onEdit }: { prospeccao: Prospeccao; onEdit: () => void }) {
  const resend = useExportProspeccaoErp();
  const remove = useDeleteProspeccao();
  // Disables both editing and deleting, and changes their titles to say why.
  const isApproved = prospeccao.status === 'aprovado';

  // The mutation starts only after the user has confirmed. Declining leaves the row untouched, and
  // the delete button shows its loading state from the mutation on, not during the question.
  async function askAndRemove() {
    const isSure = await confirmDeletion({
      title: 'Excluir prospecção?',
      message: prospeccao.nome,
    });
    if (isSure) remove.mutate(prospeccao);
  }

  return (
    <span className={styles.deeds}>
      {exportStateOf(prospeccao) === 'failed' && (
        <Button
          size="sm"
          variant="default"
          title="Reenviar ao ERP"
          leftSection={<IconSend size={17} aria-hidden />}
          loading={resend.isPending}
          onClick={() => resend.mutate([prospeccao.id])}
        >
          Reenviar
        </Button>
      )}
      {prospeccao.status === 'rejeitado' ? (
        <Button
          size="sm"
          variant="default"
          leftSection={<IconRefresh size={17} aria-hidden />}
          onClick={onEdit}
        >
          Reenviar
        </Button>
      ) : (
        <ActionIcon
          aria-label={`Editar ${prospeccao.nome}`}
          title={isApproved ? 'Aprovado — bloqueado' : 'Editar'}
          disabled={isApproved}
          onClick={onEdit}
        >
          <IconEdit size={20} aria-hidden />
        </ActionIcon>
      )}
      <ActionIcon
        aria-label={`Excluir ${prospeccao.nome}`}
        title={isApproved ? 'Aprovado — bloqueado' : 'Excluir'}
        disabled={isApproved}
        loading={remove.isPending}
        onClick={askAndRemove}
      >
        <IconTrash size={20} aria-hidden />
      </ActionIcon>
    </span>
  );
}
