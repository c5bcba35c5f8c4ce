/*
 * Shows prospects by status so that someone can open one in the form, approve or reject it, or
 * send an approved one to the ERP again. A single query feeds the chip counts, the table and the
 * form dialog, and the chosen tab filters its rows in memory. The page remembers which row is open
 * in the form and which is being rejected. Approval and resending run straight from the row's
 * buttons, while a rejection first goes through a dialog that asks for a reason.
 */
import { Button, Text, Textarea } from '@mantine/core';
import { IconChecks } from '@tabler/icons-react';
import { useState } from 'react';
import { closeWhenDone } from '@/kit/dialogs/closeWhenDone';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { FilterChips } from '@/kit/fields/FilterChips';
import { DataTable } from '@/kit/lists/DataTable';
import { MessageCard } from '@/kit/lists/MessageCard';
import { QueryState } from '@/kit/lists/QueryState';
import { UnreadNote } from '@/kit/lists/UnreadNote';
import { useAddressParam } from '@/kit/page/useAddressParam';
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
import {
  useApproveProspeccao,
  useClientesProspeccao,
  useExportProspeccaoErp,
  useRejectProspeccao,
} from '../data/prospeccoes';
import { useVendedorLabels, vendedorLabelOf } from '../data/vendedorLabels';
import { exportStateOf, type Prospeccao } from '../rules/prospect';

const tabs = [
  { value: 'pendente', label: 'Pendentes' },
  { value: 'aprovado', label: 'Aprovados' },
  { value: 'rejeitado', label: 'Rejeitados' },
] as const;
type Tab = (typeof tabs)[number]['value'];

/** The administrators' desk for companies that the field wants as customers. */
export function AprovacaoProspeccaoPage() {
  // The page opens on the pending prospects, the ones that still wait for a decision.
  const [tab, setTab] = useAddressParam<Tab>('situacao', 'pendente');
  // Closing the form changes isFormOpen alone; the row stays in shown until another one is
  // clicked.
  const [shown, setShown] = useState<Prospeccao | null>(null);
  const [isFormOpen, setIsFormOpen] = useState(false);
  // The row itself serves as the open flag: the reject dialog is open while this is not null.
  const [rejecting, setRejecting] = useState<Prospeccao | null>(null);
  const prospeccoes = useClientesProspeccao();
  const vendedores = useVendedorLabels();
  // Gives 0 while nothing is loaded. The chips therefore test prospeccoes.data before calling it,
  // so they show no count instead of a false zero.
  const countOf = (status: Tab) => prospeccoes.data?.filter((row) => row.status === status).length ?? 0;

  return (
    <AppPage title="Aprovação de Prospecções" subtitle="Analise e aprove ou rejeite novos cadastros">
      <FilterChips<Tab>
        label="Situação"
        options={tabs.map((option) => ({ ...option, count: prospeccoes.data && countOf(option.value) }))}
        value={tab}
        onChange={setTab}
      />
      <UnreadNote what="Os nomes dos vendedores" queries={[vendedores.query]} />
      <QueryState query={prospeccoes}>
        {(all) => {
          const rows = all.filter(({ status }) => status === tab);
          if (rows.length === 0)
            return <MessageCard icon={IconChecks} title="Nenhum cadastro nesta lista." />;
          return (
            <DataTable
              label="Cadastros"
              rows={rows}
              rowKey={({ id }) => id}
              onRowClick={(row) => {
                // Asks for fresh rows before the form opens, since the clicked row may be out of
                // date by now. The dialog is handed both the query's current data and this row
                // through newestOf.
                readAnew(prospeccoes);
                setShown(row);
                setIsFormOpen(true);
              }}
              columns={[
                { key: 'nome', title: 'Nome', cell: (row) => <ProspeccaoName prospeccao={row} /> },
                { key: 'cnpj', title: 'CNPJ', cell: ({ cnpj }) => <Digits text={cnpj} /> },
                { key: 'cidade', title: 'Cidade/UF', cell: placeOf },
                {
                  key: 'vendedor',
                  title: 'Vendedor',
                  // Shows '-' when the prospect has no salesperson or the labels do not include
                  // that id, as can happen offline, where the device knows its own salesperson
                  // only.
                  cell: (row) => vendedorLabelOf(vendedores.labels, row.vendedor_id),
                },
                {
                  key: 'status',
                  title: 'Status',
                  cell: (row) => <ProspeccaoStatusPill prospeccao={row} />,
                },
                {
                  key: 'acoes',
                  title: 'Ações',
                  align: 'right',
                  onPhone: 'wide',
                  cell: (row) => <Decision prospeccao={row} onReject={() => setRejecting(row)} />,
                },
              ]}
            />
          );
        }}
      </QueryState>
      <RejectDialog prospeccao={rejecting} onClose={() => setRejecting(null)} />
      <ProspeccaoFormDialog
        open={isFormOpen}
        onOpenChange={setIsFormOpen}
        prospeccao={newestOf(prospeccoes.data, shown)}
      />
    </AppPage>
  );
}

/**
 * The buttons follow from the status. A pending prospect can be rejected or approved, a rejected
 * one can still be approved, and an approved one can only be sent again, unless it has been sent
 * already. The mutations are created here, per row, so a loading button belongs to the row that
 * was clicked.
 */
function Decision({ prospeccao, onReject }: { prospeccao: Prospeccao; onReject: () => void }) {
  const approve = useApproveProspeccao();
  const resend = useExportProspeccaoErp();
  // Null for a prospect that is not approved, which is why the resend button tests for it before
  // comparing with 'sent'.
  const exportState = exportStateOf(prospeccao);
  return (
    <span className={`${styles.deeds} ${styles.stacked}`}>
      <ExportStatePill
        prospeccao={prospeccao}
        labels={{ sent: 'ERP: enviado', failed: 'ERP: erro', waiting: 'ERP: pendente' }}
      />
      {exportState && exportState !== 'sent' && (
        <Button
          size="sm"
          variant="default"
          loading={resend.isPending}
          onClick={() => resend.mutate([prospeccao.id])}
        >
          Reenviar ERP
        </Button>
      )}
      {prospeccao.status === 'pendente' && (
        <Button size="sm" variant="subtle" color="red" onClick={onReject}>
          Rejeitar
        </Button>
      )}
      {prospeccao.status !== 'aprovado' && (
        <Button size="sm" loading={approve.isPending} onClick={() => approve.mutate(prospeccao)}>
          Aprovar
        </Button>
      )}
    </span>
  );
}

/**
 * Stays mounted while closed, with prospeccao null, so the typed reason outlives a closing unless
 * it is cleared. A reason of blanks keeps the submit button disabled, and the text is sent
 * trimmed.
 */
function RejectDialog({ prospeccao, onClose }: { prospeccao: Prospeccao | null; onClose: () => void }) {
  const [reason, setReason] = useState('');
  const reject = useRejectProspeccao();
  // The one way out, for cancelling as well as for a finished rejection. Without the reset, the
  // reason typed for one prospect would stand in the dialog for the next.
  const close = () => {
    setReason('');
    onClose();
  };
  return (
    <FormDialog
      opened={prospeccao !== null}
      onClose={close}
      title="Rejeitar prospecção"
      submitLabel="Rejeitar"
      submitDisabled={!reason.trim()}
      danger
      size="sm"
      onSubmit={() =>
        prospeccao && closeWhenDone(reject.mutateAsync({ prospeccao, motivo: reason.trim() }), close)
      }
    >
      <Text>
        Informe o motivo da rejeição de <strong>{prospeccao?.nome}</strong>. O vendedor será notificado e
        poderá corrigir e reenviar.
      </Text>
      <Textarea
        aria-label="Motivo da rejeição"
        rows={4}
        placeholder="Ex.: CNPJ inválido, dados de endereço incompletos..."
        value={reason}
        onChange={(event) => setReason(event.currentTarget.value)}
      />
    </FormDialog>
  );
}
