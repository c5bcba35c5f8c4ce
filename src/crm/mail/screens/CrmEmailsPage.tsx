/*
 * Shows the sent e-mails and the templates in two tabs and opens the dialogs for composing,
 * editing templates and settings. One state names the open dialog, and stateOf turns it into the
 * open and onOpenChange props that each dialog expects. Editing a template also stores the chosen
 * row, which the template dialog receives next to that state. After a send or a save the lists are
 * not touched here; the hooks declare which tables they read and change.
 */
import { ActionIcon, Button } from '@mantine/core';
import { IconMail, IconMailPlus, IconSettings, IconTemplate } from '@tabler/icons-react';
import { useState } from 'react';
import { CrmPage } from '@/crm/core/components/CrmPage';
import { TemplateList } from '@/crm/core/components/TemplateList';
import { DataTable } from '@/kit/lists/DataTable';
import { QueryState } from '@/kit/lists/QueryState';
import { StatusPill } from '@/kit/marks/StatusPill';
import { AddressTabs } from '@/kit/page/AddressTabs';
import { useIsPhone } from '@/kit/page/useIsPhone';
import { newestOf } from '@/kit/records/useDialogForm';
import { formatDateTime } from '@/shared/dates';
import { ComposeEmailDialog } from '../components/ComposeEmailDialog';
import { EmailSettingsDialog } from '../components/EmailSettingsDialog';
import { EmailTemplateDialog } from '../components/EmailTemplateDialog';
import { type EmailTemplate, useCrmEmails, useDeleteEmailTemplate, useEmailTemplates } from '../data/emails';
import { emailCategoryLabel, emailDigest, emailState } from '../rules/emailText';

/** What was written to whom, and the texts for the next ones. */
export function CrmEmailsPage() {
  // One value instead of three flags, so two dialogs cannot be open at once. All three stay
  // rendered while closed, and the compose dialog depends on that: its draft lives in its own
  // state and would be gone if it were rendered only while open.
  const [open, setOpen] = useState<'compose' | 'template' | 'settings' | null>(null);
  // Null makes the template dialog one for a new template. Otherwise this is the row as it was
  // when clicked, so newestOf is given the loaded list along with it.
  const [editing, setEditing] = useState<EmailTemplate | null>(null);
  const templates = useEmailTemplates();
  const remove = useDeleteEmailTemplate();
  const isPhone = useIsPhone();
  // With open at 'compose', stateOf('compose') gives open: true and the other two give false.
  const stateOf = (dialog: typeof open) => ({
    open: open === dialog,
    // Closing sets null whichever dialog asks for it, and opening puts this one in the place of
    // another.
    onOpenChange: (isOpen: boolean) => setOpen(isOpen ? dialog : null),
  });

  return (
    <CrmPage
      title="E-mails"
      subtitle={isPhone ? undefined : 'Envie e gerencie e-mails para seus contatos'}
      actions={
        <>
          <ActionIcon
            size={44}
            variant="default"
            aria-label="Configurações"
            title="Configurações"
            onClick={() => setOpen('settings')}
          >
            <IconSettings size={20} aria-hidden />
          </ActionIcon>
          <Button leftSection={<IconMailPlus size={18} aria-hidden />} onClick={() => setOpen('compose')}>
            Compor E-mail
          </Button>
        </>
      }
    >
      <AddressTabs
        label="E-mails"
        tabs={[
          {
            id: 'enviados',
            label: 'Enviados',
            icon: IconMail,
            content: <SentEmails onCompose={() => setOpen('compose')} />,
          },
          {
            id: 'templates',
            label: 'Templates',
            icon: IconTemplate,
            content: (
              <TemplateList
                query={templates}
                empty={{ icon: IconTemplate, text: 'Crie templates para agilizar o envio de e-mails' }}
                categoryOf={({ category }) => emailCategoryLabel(category)}
                subjectOf={({ subject }) => subject}
                textOf={({ body_html }) => emailDigest(body_html)}
                onEdit={(template) => {
                  // React applies both changes in one render, so the dialog opens with its
                  // template already there. Closing does not reset editing, which keeps the form
                  // and its title from switching to a new template on the way out.
                  setEditing(template);
                  setOpen('template');
                }}
                onDelete={remove.mutate}
              />
            ),
          },
        ]}
      />
      <ComposeEmailDialog {...stateOf('compose')} />
      <EmailTemplateDialog {...stateOf('template')} template={newestOf(templates.data, editing)} />
      <EmailSettingsDialog {...stateOf('settings')} />
    </CrmPage>
  );
}

/**
 * The query sits in this component and not in the page, so the e-mails are asked for where the
 * list is rendered. With no rows, the button in the empty state opens the same compose dialog as
 * the one at the top. An e-mail without a contact, or whose contact has no name, shows a dash.
 */
const SentEmails = ({ onCompose }: { onCompose: () => void }) => (
  <QueryState
    query={useCrmEmails()}
    empty={{
      icon: IconMail,
      title: 'Nenhum e-mail enviado ainda',
      actions: <Button onClick={onCompose}>Enviar Primeiro E-mail</Button>,
    }}
  >
    {(emails) => (
      <DataTable
        label="E-mails Enviados"
        rows={emails}
        rowKey={({ id }) => id}
        columns={[
          { key: 'to', title: 'Destinatário', cell: ({ to_email }) => to_email },
          { key: 'subject', title: 'Assunto', isMain: true, cell: ({ subject }) => subject },
          { key: 'contact', title: 'Contato', cell: ({ contact }) => contact?.name || '-' },
          {
            key: 'status',
            title: 'Status',
            // The spread hands over label and tone together; a status unknown to emailState
            // appears as 'Pendente'.
            cell: ({ status }) => <StatusPill size="sm" {...emailState(status)} />,
          },
          { key: 'date', title: 'Data', cell: ({ created_at }) => formatDateTime(created_at) },
        ]}
      />
    )}
  </QueryState>
);
