/*
 * Lists the webhook integrations as cards with their counters and lets administrators create,
 * edit, remove and copy them or renew their token. The page holds which integration is being
 * edited and whose log is open, and the cards report clicks back to it. Each card owns its removal
 * and renewal and asks before either. A log is loaded only when its card is unfolded.
 */
import { ActionIcon, Button, TextInput } from '@mantine/core';
import { IconPencil, IconPlugConnected, IconPlus, IconRefresh, IconTrash } from '@tabler/icons-react';
import { useState } from 'react';
import { Link } from 'react-router';
import { useCrmCompany } from '@/access/data/CrmCompanyProvider';
import { CrmPage } from '@/crm/core/components/CrmPage';
import { isCrmAdminRole } from '@/crm/core/rules/memberRoles';
import { confirmAction } from '@/kit/dialogs/confirmAction';
import { DataTable } from '@/kit/lists/DataTable';
import { QueryState } from '@/kit/lists/QueryState';
import parts from '@/kit/look/parts.module.css';
import { CopyTextButton } from '@/kit/marks/CopyTextButton';
import { StatusPill } from '@/kit/marks/StatusPill';
import { Section } from '@/kit/page/Section';
import { useIsPhone } from '@/kit/page/useIsPhone';
import { newestOf } from '@/kit/records/useDialogForm';
import { formatDateTime, formatLogTime } from '@/shared/dates';
import { RdStationWebhookDialog } from '../components/RdStationWebhookDialog';
import {
  useDeleteRdStationWebhook,
  useRdStationWebhookLogs,
  useRdStationWebhooks,
  useRegenerateRdStationWebhookToken,
  type Webhook,
  webhookAddress,
} from '../data/webhooks';

/** Where an outside marketing service posts its leads, and what arrived. */
export function RdStationWebhooksPage() {
  const isPhone = useIsPhone();
  const webhooks = useRdStationWebhooks();
  // Governs more than the buttons: the list hook checks the same role, and rows read by others
  // lack the columns reserved for administrators. The address must therefore stay behind this
  // check.
  const isAdmin = isCrmAdminRole(useCrmCompany().companyRole);
  const [open, setOpen] = useState(false);
  // Null means that the dialog creates a new integration. Closing the dialog leaves this value in
  // place, and edit sets it anew before each opening.
  const [editing, setEditing] = useState<Webhook | null>(null);
  // Holds a single id, so opening the log of one card closes that of another, and a second click
  // on the same card closes its own.
  const [shownLogs, setShownLogs] = useState<string | null>(null);
  // Both states change in one update, so the dialog opens with the right integration and never
  // first with the previous one. The row chosen here passes through newestOf together with the
  // loaded list before it reaches the dialog.
  const edit = (webhook: Webhook | null) => {
    setEditing(webhook);
    setOpen(true);
  };
  return (
    <CrmPage
      title="Webhook RD Station"
      subtitle={
        isPhone
          ? undefined
          : 'Receba leads do RD Station Marketing direto como contato e oportunidade no CRM.'
      }
      actions={
        isAdmin && (
          <Button leftSection={<IconPlus size={18} aria-hidden />} onClick={() => edit(null)}>
            Nova integração
          </Button>
        )
      }
    >
      <QueryState
        query={webhooks}
        empty={{ icon: IconPlugConnected, title: 'Nenhuma integração configurada.' }}
      >
        {(list) =>
          list.map((webhook) => (
            <WebhookCard
              key={webhook.id}
              webhook={webhook}
              isAdmin={isAdmin}
              onEdit={() => edit(webhook)}
              hasLogs={shownLogs === webhook.id}
              onLogs={() => setShownLogs(shownLogs === webhook.id ? null : webhook.id)}
            />
          ))
        }
      </QueryState>
      <RdStationWebhookDialog open={open} onOpenChange={setOpen} webhook={newestOf(webhooks.data, editing)} />
    </CrmPage>
  );
}

type CardProps = {
  webhook: Webhook;
  isAdmin: boolean;
  onEdit: () => void;
  /**
   * The page decides whether the log is open, because only one card at a time may show it.
   */
  hasLogs: boolean;
  onLogs: () => void;
};

/**
 * The hooks are called per card, so the spinner of a token renewal appears only on the card that
 * started it.
 */
function WebhookCard({ webhook, isAdmin, onEdit, hasLogs, onLogs }: CardProps) {
  const remove = useDeleteRdStationWebhook();
  const regenerate = useRegenerateRdStationWebhookToken();
  const { id, nome, ativo, last_received_at } = webhook;

  // Shared by removal and token renewal, neither of which can be taken back from this screen. The
  // action runs only after a yes and receives the id of this card; a refusal does nothing.
  async function ask(title: string, confirmLabel: string, act: (id: string) => void) {
    if (await confirmAction({ title, confirmLabel, danger: true })) act(id);
  }

  return (
    <Section
      title={nome}
      actions={
        <>
          <StatusPill size="sm" tone={ativo ? 'success' : 'neutral'} label={ativo ? 'Ativo' : 'Inativo'} />
          {isAdmin && (
            <>
              <ActionIcon aria-label="Editar" onClick={onEdit}>
                <IconPencil size={18} aria-hidden />
              </ActionIcon>
              <ActionIcon
                aria-label="Remover"
                onClick={() => ask('Remover essa integração?', 'Remover', remove.mutate)}
              >
                <IconTrash size={18} aria-hidden />
              </ActionIcon>
            </>
          )}
        </>
      }
    >
      <p className={parts.quiet}>
        Recebidos: <strong>{webhook.total_recebidos}</strong> · Criados:{' '}
        <strong>{webhook.total_criados}</strong> · Duplicados: <strong>{webhook.total_duplicados}</strong>
        {last_received_at && ` · Último: ${formatDateTime(last_received_at)}`}
      </p>
      {isAdmin && (
        <div className={parts.toolbar}>
          <TextInput
            flex="1 1 20rem"
            readOnly
            label="URL para colar no RD Station"
            description="No RD Station, vá em Integrações → Webhooks → Criar Webhook e cole esta URL."
            value={webhookAddress(webhook)}
          />
          <CopyTextButton
            text={webhookAddress(webhook)}
            label="Copiar URL"
            success="Copiado!"
            failure="Não foi possível copiar"
          />
          <ActionIcon
            aria-label="Regenerar token"
            title="Regenerar token"
            loading={regenerate.isPending}
            onClick={() =>
              ask('Regenerar o token? URLs antigas deixarão de funcionar.', 'Regenerar', regenerate.mutate)
            }
          >
            <IconRefresh size={18} aria-hidden />
          </ActionIcon>
        </div>
      )}
      <Button variant="subtle" aria-expanded={hasLogs} onClick={onLogs}>
        Últimos recebimentos
      </Button>
      {hasLogs && <RdStationWebhookLogList webhookId={id} />}
    </Section>
  );
}

/**
 * A component of its own because it calls a query hook: the card renders it only while its log is
 * open, so closed cards request nothing and the rules of hooks still hold.
 */
const RdStationWebhookLogList = ({ webhookId }: { webhookId: string }) => (
  <QueryState query={useRdStationWebhookLogs(webhookId)} empty={{ title: 'Nenhum recebimento ainda.' }}>
    {(logs) => (
      <DataTable
        label="Últimos recebimentos"
        rows={logs}
        rowKey={({ id }) => id}
        columns={[
          {
            key: 'lead',
            title: 'Lead',
            isMain: true,
            // `||` also passes over empty strings, so a lead with an empty name is shown by its
            // email, then by its id, and at last simply as "Lead".
            cell: (log) => log.rd_lead_name || log.rd_lead_email || log.rd_lead_id || 'Lead',
          },
          {
            key: 'status',
            title: 'Situação',
            // Whatever isn't exactly "success" counts as an error. Among the successes, dedup
            // tells a lead that was already known from one that made a new deal.
            cell: ({ status, dedup }) =>
              status === 'success' ? (
                <StatusPill size="sm" tone="success" label={dedup ? 'Atualizado' : 'Criado'} />
              ) : (
                <StatusPill size="sm" tone="danger" label="Erro" />
              ),
          },
          { key: 'time', title: 'Recebido', cell: ({ created_at }) => formatLogTime(created_at) },
          {
            key: 'deal',
            title: 'Resultado',
            // An error text takes the place of the link, even when the entry also has a deal. With
            // neither of them the cell stays empty.
            cell: ({ error, opportunity_id }) =>
              error ??
              (opportunity_id && (
                <Link to={`/crm/pipeline?opportunity=${opportunity_id}`}>Abrir oportunidade</Link>
              )),
          },
        ]}
      />
    )}
  </QueryState>
);
