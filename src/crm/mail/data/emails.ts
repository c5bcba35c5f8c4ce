/*
 * Reads and writes the sent e-mails, templates and sender settings of the current company. The
 * queries stay disabled until the company id is known, and they name the tables they read; the
 * writes name the tables they change. Sending goes through a backend function, while templates and
 * settings are written straight to their tables.
 */
import { callFunction } from '@/backend/callFunction';
import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import { deleteRow, insertRow, updateRow, upsertRow } from '@/backend/rowWrites';
import type { Insert, Row } from '@/backend/types';
import { useWrite } from '@/backend/useWrite';
import { useCrmCompanyId } from '@/crm/core/data/catalogs';
import { changedColumns } from '@/shared/changedColumns';

/**
 * Older e-mails than these are not loaded, so the list is no full history.
 */
const MOST_EMAILS = 100;

export function useCrmEmails() {
  const companyId = useCrmCompanyId();
  // The contact's and company's names are joined into the rows, which is why their tables stand
  // under reads too. This is the one query here marked as not kept on the device.
  return useQuery({
    queryKey: ['crm-emails', companyId],
    meta: { keptOnDevice: false },
    reads: ['crm_emails', 'crm_contacts', 'crm_accounts'],
    enabled: companyId !== '',
    // Rows created at the same moment are ordered by id, so the cut at the limit falls in the same
    // place each time.
    queryFn: async () =>
      dataOrThrow(
        await supabase
          .from('crm_emails')
          .select('*, contact:crm_contacts(name, email), account:crm_accounts(razao_social)')
          .eq('company_id', companyId)
          .order('created_at', { ascending: false })
          .order('id')
          .limit(MOST_EMAILS),
      ),
  });
}

export type EmailTemplate = Row<'crm_email_templates'>;

export function useEmailTemplates() {
  const companyId = useCrmCompanyId();
  return useQuery({
    queryKey: ['crm-email-templates', companyId],
    reads: ['crm_email_templates'],
    enabled: companyId !== '',
    // Inactive templates are left out, both in the list and in the compose dialog.
    queryFn: async () =>
      dataOrThrow(
        await supabase
          .from('crm_email_templates')
          .select('*')
          .eq('company_id', companyId)
          .eq('is_active', true)
          .order('name')
          .order('id'),
      ),
  });
}

export function useEmailSettings() {
  const companyId = useCrmCompanyId();
  return useQuery({
    queryKey: ['crm-email-settings', companyId],
    reads: ['crm_email_settings'],
    enabled: companyId !== '',
    // A company without settings is a normal case: maybeSingle gives null for no row, where single
    // would give an error.
    queryFn: async () =>
      dataOrThrow(
        await supabase.from('crm_email_settings').select('*').eq('company_id', companyId).maybeSingle(),
      ),
  });
}

/**
 * Subject and body are expected with their placeholders already filled in; the ids only link the
 * e-mail to its contact and company.
 */
export type Email = {
  to_email: string;
  subject: string;
  body_html: string;
  contact_id?: string;
  account_id?: string;
};

export function useSendEmail() {
  const company_id = useCrmCompanyId();
  return useWrite({
    write: async (email: Email, ids) => {
      // A write is not held back by the enabled flag of the queries, so the empty id is caught
      // here.
      if (!company_id) throw new Error('Empresa não encontrada');
      // Tried again after a lost answer, it is the same e-mail.
      const answer = await callFunction<{ success?: boolean }>('send-crm-email', {
        ...email,
        company_id,
        message_id: ids(),
      });
      // Only an explicit true counts as sent: an empty answer, or one without success, raises the
      // error.
      if (answer?.success !== true) throw new Error('O e-mail não foi enviado.');
    },
    success: 'E-mail enviado com sucesso!',
    failureTitle: 'Erro ao enviar e-mail',
    changes: ['crm_emails'],
  });
}

type TemplateColumns = Pick<
  EmailTemplate,
  'name' | 'subject' | 'body_html' | 'category' | 'available_variables'
>;

type SavedTemplate = { id: string; stored: EmailTemplate | null; columns: TemplateColumns };

export function useSaveEmailTemplate() {
  const company_id = useCrmCompanyId();
  return useWrite({
    // With a stored baseline only the differing columns are sent, always with a new updated_at: a
    // changed name alone gives name and updated_at. Without one, the full row is inserted under
    // the id the caller chose, and it starts out active so that useEmailTemplates finds it.
    write: ({ id, stored, columns }: SavedTemplate) =>
      stored
        ? updateRow('crm_email_templates', id, {
            ...changedColumns(stored, columns),
            updated_at: new Date().toISOString(),
          })
        : insertRow('crm_email_templates', { ...columns, id, company_id, is_active: true }),
    success: (_, { stored }) => (stored ? 'Template atualizado!' : 'Template criado com sucesso!'),
    failureTitle: 'Erro ao salvar template',
    changes: ['crm_email_templates'],
  });
}

export const useDeleteEmailTemplate = () =>
  useWrite({
    write: (id: string) => deleteRow('crm_email_templates', id),
    success: 'Template excluído!',
    failureTitle: 'Erro ao excluir template',
    changes: ['crm_email_templates'],
  });

/**
 * The three columns left out are not for the form to set; company_id and updated_at are added on
 * saving.
 */
export type EmailSettings = Omit<Row<'crm_email_settings'>, 'id' | 'company_id' | 'updated_at'>;

export function useSaveEmailSettings() {
  const company_id = useCrmCompanyId();
  return useWrite({
    write: (settings: Partial<EmailSettings>) => {
      if (!company_id) throw new Error('Empresa não encontrada');
      // The settings may hold only the changed columns, so the cast is needed to pass them as a
      // full row. company_id comes after the spread and cannot be overridden by it.
      const row = {
        ...settings,
        company_id,
        updated_at: new Date().toISOString(),
      } as Insert<'crm_email_settings'>;
      // Matching on company_id instead of an id lets the same call serve the first save and later
      // ones.
      return upsertRow('crm_email_settings', row, 'company_id');
    },
    success: 'Configurações salvas!',
    failureTitle: 'Erro ao salvar configurações',
    changes: ['crm_email_settings'],
  });
}
