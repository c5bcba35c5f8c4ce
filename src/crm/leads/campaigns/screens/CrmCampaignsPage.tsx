import { Button } from '@mantine/core';
import { IconHistory, IconMessage2, IconPencil, IconPlus, IconSend, IconTrash } from '@tabler/icons-react';
import { useState } from 'react';
import { CrmPage } from '@/crm/core/components/CrmPage';
import { useMessageTemplates } from '@/crm/messaging/inbox/data/contactContext';
import { confirmAction } from '@/kit/dialogs/confirmAction';
import { DataTable } from '@/kit/lists/DataTable';
import { QueryState } from '@/kit/lists/QueryState';
import { RowMenu } from '@/kit/lists/RowMenu';
import parts from '@/kit/look/parts.module.css';
import { StatusPill } from '@/kit/marks/StatusPill';
import { AddressTabs } from '@/kit/page/AddressTabs';
import { useAddressParam } from '@/kit/page/useAddressParam';
import { formatDate, formatDateTime } from '@/shared/dates';
import { countOf } from '@/shared/text';
import { CampaignTemplateDialog } from '../components/CampaignTemplateDialog';
import styles from '../components/campaigns.module.css';
import { SendCampaignDialog } from '../components/SendCampaignDialog';
import { type CampaignTemplate, useCampaignSends, useDeleteCampaignTemplate } from '../data/campaigns';
import { campaignState, categoryLabel } from '../rules/campaign';

/** Messages to many at once, and what became of them. */
export function CrmCampaignsPage() {
  const templates = useMessageTemplates(true);
  const [, setTab] = useAddressParam<string>('aba', 'templates');
  const [open, setOpen] = useState<'template' | 'send' | null>(null);
  const [editing, setEditing] = useState<CampaignTemplate | null>(null);

  function edit(template: CampaignTemplate | null) {
    setEditing(template);
    setOpen('template');
  }

  return (
    <CrmPage
      title="Campanhas WhatsApp"
      subtitle="Crie templates e envie mensagens em massa"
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
            content: <Templates query={templates} onEdit={edit} />,
          },
          { id: 'historico', label: 'Histórico', icon: IconHistory, content: <Sends /> },
        ]}
      />
      <CampaignTemplateDialog
        open={open === 'template'}
        onOpenChange={(isOpen) => !isOpen && setOpen(null)}
        template={editing}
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

type TemplatesProps = {
  query: ReturnType<typeof useMessageTemplates>;
  onEdit: (template: CampaignTemplate | null) => void;
};

function Templates({ query, onEdit }: TemplatesProps) {
  const remove = useDeleteCampaignTemplate();
  const newButton = (label: string) => (
    <Button variant="default" leftSection={<IconPlus size={18} aria-hidden />} onClick={() => onEdit(null)}>
      {label}
    </Button>
  );

  async function askToDelete({ id }: CampaignTemplate) {
    const isSure = await confirmAction({
      title: 'Excluir Template',
      message: 'Tem certeza que deseja excluir este template? Esta ação não pode ser desfeita.',
      confirmLabel: 'Excluir',
      danger: true,
    });
    if (isSure) remove.mutate(id);
  }

  return (
    <QueryState
      query={query}
      empty={{
        icon: IconMessage2,
        title: 'Nenhum template criado',
        text: 'Crie seu primeiro template para começar a enviar campanhas',
        actions: newButton('Criar Template'),
      }}
    >
      {(list) => (
        <div className={styles.stack}>
          <div>{newButton('Novo Template')}</div>
          <div className={styles.cards}>
            {list.map((template) => (
              <article key={template.id} className={styles.card}>
                <div className={parts.line} data-spread>
                  <strong>{template.name}</strong>
                  <RowMenu
                    label={`Ações de ${template.name}`}
                    items={[
                      { label: 'Editar', icon: IconPencil, onClick: () => onEdit(template) },
                      {
                        label: 'Excluir',
                        icon: IconTrash,
                        danger: true,
                        onClick: () => askToDelete(template),
                      },
                    ]}
                  />
                </div>
                <div>
                  <StatusPill size="sm" tone="neutral" label={categoryLabel(template.category)} />
                </div>
                <p className={styles.text}>{template.content}</p>
                <div className={`${parts.line} ${parts.quiet}`} data-spread>
                  <span>{countOf(template.available_variables?.length ?? 0, 'variável', 'variáveis')}</span>
                  <span>{formatDate(template.created_at)}</span>
                </div>
              </article>
            ))}
          </div>
        </div>
      )}
    </QueryState>
  );
}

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
            cell: ({ target_type }) => (target_type === 'contacts' ? 'Contatos' : 'Leads'),
          },
          {
            key: 'total',
            title: 'Destinatários',
            align: 'right',
            cell: ({ total_recipients }) => total_recipients,
          },
          { key: 'sent', title: 'Sucesso', align: 'right', cell: ({ sent_count }) => sent_count },
          { key: 'failed', title: 'Erro', align: 'right', cell: ({ error_count }) => error_count },
          {
            key: 'status',
            title: 'Status',
            cell: ({ status }) => <StatusPill size="sm" {...campaignState(status)} />,
          },
          { key: 'date', title: 'Data', cell: ({ created_at }) => formatDateTime(created_at) },
        ]}
      />
    )}
  </QueryState>
);
