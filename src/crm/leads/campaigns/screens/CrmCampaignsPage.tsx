/*
 * Shows the campaign templates and the history of sends in two tabs, and hosts the dialogs for
 * editing a template and for sending. The page owns which dialog is open and which template is
 * being edited; the dialogs report back through callbacks. After a campaign has started, the page
 * switches to the history tab, where the figures refresh while it is being sent.
 */
import { Button } from '@mantine/core';
import { IconHistory, IconMessage2, IconSend } from '@tabler/icons-react';
import { useState } from 'react';
import { CrmPage } from '@/crm/core/components/CrmPage';
import { TemplateList } from '@/crm/core/components/TemplateList';
import { useMessageTemplates } from '@/crm/messaging/inbox/data/contactContext';
import { DataTable } from '@/kit/lists/DataTable';
import { QueryState } from '@/kit/lists/QueryState';
import { StatusPill } from '@/kit/marks/StatusPill';
import { AddressTabs } from '@/kit/page/AddressTabs';
import { useAddressParam } from '@/kit/page/useAddressParam';
import { useIsPhone } from '@/kit/page/useIsPhone';
import { newestOf } from '@/kit/records/useDialogForm';
import { formatDateTime } from '@/shared/dates';
import { CampaignTemplateDialog } from '../components/CampaignTemplateDialog';
import { SendCampaignDialog } from '../components/SendCampaignDialog';
import { type CampaignTemplate, useCampaignSends, useDeleteCampaignTemplate } from '../data/campaigns';
import { campaignState, categoryLabel } from '../rules/campaign';

/** Messages to many at once, and what became of them. */
export function CrmCampaignsPage() {
  const isPhone = useIsPhone();
  const templates = useMessageTemplates(true);
  // Just the setter is needed here. The default and the value passed after sending are the ids of
  // the two tabs below, so they must change together.
  const [, setTab] = useAddressParam<string>('aba', 'templates');
  const remove = useDeleteCampaignTemplate();
  // One state for both dialogs means that they cannot be open at the same time.
  const [open, setOpen] = useState<'template' | 'send' | null>(null);
  // Null stands for a new template. The value stays after closing and is replaced the next time
  // edit runs.
  const [editing, setEditing] = useState<CampaignTemplate | null>(null);

  // React applies both updates in one render, so the dialog does not open with the previously
  // edited template.
  function edit(template: CampaignTemplate | null) {
    setEditing(template);
    setOpen('template');
  }

  // Sending is disabled until at least one template is loaded. The close handlers react to false
  // alone, because opening is done by this page. The template goes through newestOf with the
  // loaded list, so the dialog is not tied to the copy taken when editing began.
  return (
    <CrmPage
      title="Campanhas WhatsApp"
      subtitle={isPhone ? undefined : 'Crie templates e envie mensagens em massa'}
      actions={
        <Button
          leftSection={<IconSend size={18} aria-hidden />}
          disabled={!templates.data?.length}
          onClick={() => setOpen('send')}
        >
          Enviar Campanha
        </Button>
      }
    >
      <AddressTabs
        label="Campanhas"
        tabs={[
          {
            id: 'templates',
            label: 'Templates',
            icon: IconMessage2,
            content: (
              <TemplateList
                query={templates}
                empty={{
                  icon: IconMessage2,
                  text: 'Crie seu primeiro template para começar a enviar campanhas',
                }}
                categoryOf={({ category }) => categoryLabel(category)}
                textOf={({ content }) => content}
                onEdit={edit}
                onDelete={remove.mutate}
              />
            ),
          },
          { id: 'historico', label: 'Histórico', icon: IconHistory, content: <Sends /> },
        ]}
      />
      <CampaignTemplateDialog
        open={open === 'template'}
        onOpenChange={(isOpen) => !isOpen && setOpen(null)}
        template={newestOf(templates.data, editing)}
      />
      <SendCampaignDialog
        open={open === 'send'}
        onOpenChange={(isOpen) => !isOpen && setOpen(null)}
        templates={templates.data ?? []}
        onSent={() => setTab('historico')}
      />
    </CrmPage>
  );
}

/**
 * The hook sits in a prop but runs unconditionally on every render, as hooks must. Having its own
 * component ties the polling to this table, so a refresh need not render the whole page.
 */
const Sends = () => (
  <QueryState
    query={useCampaignSends()}
    empty={{ icon: IconHistory, title: 'Nenhuma campanha enviada ainda' }}
  >
    {(sends) => (
      <DataTable
        label="Histórico de Envios"
        rows={sends}
        rowKey={({ id }) => id}
        columns={[
          { key: 'name', title: 'Campanha', isMain: true, cell: ({ name }) => name },
          { key: 'template', title: 'Template', cell: ({ template }) => template?.name ?? '-' },
          {
            key: 'type',
            title: 'Tipo',
            // Whatever is not 'contacts' reads as Leads, which fits the two target types a
            // campaign can have.
            cell: ({ target_type }) => (target_type === 'contacts' ? 'Contatos' : 'Leads'),
          },
          {
            key: 'total',
            title: 'Destinatários',
            align: 'right',
            // Fixed when the campaign is stored, as the number of ids selected; the two counts
            // beside it are separate columns of the same row.
            cell: ({ total_recipients }) => total_recipients,
          },
          { key: 'sent', title: 'Sucesso', align: 'right', cell: ({ sent_count }) => sent_count },
          { key: 'failed', title: 'Erro', align: 'right', cell: ({ error_count }) => error_count },
          {
            key: 'status',
            title: 'Status',
            // The spread hands over the label and tone that campaignState finds, including its
            // fallback for an unknown status.
            cell: ({ status }) => <StatusPill size="sm" {...campaignState(status)} />,
          },
          { key: 'date', title: 'Data', cell: ({ created_at }) => formatDateTime(created_at) },
        ]}
      />
    )}
  </QueryState>
);
