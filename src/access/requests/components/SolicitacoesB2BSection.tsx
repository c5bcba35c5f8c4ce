/*
 * Shows the pending portal requests in a table where each can be approved at once or rejected
 * through a dialog. The section holds the id of the request being rejected: setting it opens the
 * dialog, and clearing it closes the dialog. The typed reason and the reject mutation belong to
 * the dialog, while approval runs straight from the row.
 */
import { Badge, Button, Group, Text, Textarea } from '@mantine/core';
import { IconCheck, IconInbox, IconX } from '@tabler/icons-react';
import { useState } from 'react';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { DataTable } from '@/kit/lists/DataTable';
import { QueryState } from '@/kit/lists/QueryState';
import { TwoLines } from '@/kit/lists/TwoLines';
import type { TableColumn } from '@/kit/lists/tableView';
import { Section } from '@/kit/page/Section';
import { formatDateTime } from '@/shared/dates';
import {
  type SolicitacaoB2B,
  useAprovarSolicitacaoB2B,
  useRejeitarSolicitacaoB2B,
  useSolicitacoesB2BPendentes,
} from '../data/solicitacoesB2B';

/** People who ask to order for a customer through the portal. */
export function SolicitacoesB2BSection() {
  const requests = useSolicitacoesB2BPendentes();
  const approve = useAprovarSolicitacaoB2B();
  // The id is both the open flag of the dialog and the target of the rejection; null means shut.
  const [rejectedId, setRejectedId] = useState<string | null>(null);
  // 0 until the list arrives, so the badge stays away while loading. One request reads '1
  // pendente', three read '3 pendentes'.
  const count = requests.data?.length ?? 0;

  const columns: TableColumn<SolicitacaoB2B>[] = [
    {
      key: 'usuario',
      title: 'Usuário',
      cell: ({ usuario }) => <TwoLines main={usuario.nome} detail={usuario.email} />,
    },
    {
      key: 'cliente',
      title: 'Cliente Solicitado',
      cell: ({ cliente }) => <TwoLines main={cliente?.razao_social} detail={cliente?.codigo} />,
    },
    { key: 'data', title: 'Data', cell: ({ created_at }) => formatDateTime(created_at) },
    {
      key: 'acoes',
      title: 'Ações',
      align: 'right',
      onPhone: 'wide',
      // `approve` is shared by all rows, so during one approval every 'Aprovar' button shows as
      // loading, not just the one pressed.
      cell: ({ id, usuario }) => (
        <Group gap="xs" justify="flex-end" wrap="nowrap">
          <Button
            variant="default"
            size="sm"
            leftSection={<IconX size={17} aria-hidden />}
            aria-label={`Rejeitar ${usuario.nome}`}
            onClick={() => setRejectedId(id)}
          >
            Rejeitar
          </Button>
          <Button
            size="sm"
            leftSection={<IconCheck size={17} aria-hidden />}
            aria-label={`Aprovar ${usuario.nome}`}
            loading={approve.isPending}
            onClick={() => approve.mutate(id)}
          >
            Aprovar
          </Button>
        </Group>
      ),
    },
  ];

  return (
    <Section
      plain
      title={
        <Group gap="xs" component="span">
          Solicitações de Acesso B2B
          {count > 0 && (
            <Badge>
              {count} pendente{count > 1 && 's'}
            </Badge>
          )}
        </Group>
      }
      description="Gerencie as solicitações de acesso ao portal B2B"
    >
      <QueryState
        query={requests}
        empty={{ icon: IconInbox, title: 'Nenhuma solicitação pendente no momento' }}
      >
        {(rows) => <DataTable label="Solicitações" columns={columns} rows={rows} rowKey={({ id }) => id} />}
      </QueryState>
      <RejectDialog requestId={rejectedId} onClose={() => setRejectedId(null)} />
    </Section>
  );
}

/**
 * Stays mounted while shut, so `reason` outlives a closing unless it is cleared.
 */
function RejectDialog({ requestId, onClose }: { requestId: string | null; onClose: () => void }) {
  const [reason, setReason] = useState('');
  const reject = useRejeitarSolicitacaoB2B();

  // Serves cancelling and success alike, so a reason written for one request does not carry over
  // to the next.
  function close() {
    setReason('');
    onClose();
  }

  // A failed rejection does not call `close`, so the dialog and the typed reason remain for
  // another try. An email that could not be sent is no failure here: the mutation still succeeds
  // and the dialog closes.
  return (
    <FormDialog
      opened={requestId !== null}
      onClose={close}
      title="Rejeitar Solicitação"
      submitLabel="Confirmar Rejeição"
      danger
      busy={reject.isPending}
      onSubmit={() =>
        requestId && reject.mutate({ solicitacaoId: requestId, motivo: reason }, { onSuccess: close })
      }
    >
      <Text c="dimmed">Informe o motivo da rejeição para notificar o solicitante.</Text>
      <Textarea
        label="Motivo (opcional)"
        placeholder="Ex: Cliente não encontrado em nossa base, dados incorretos..."
        rows={3}
        value={reason}
        onChange={(event) => setReason(event.currentTarget.value)}
      />
    </FormDialog>
  );
}
