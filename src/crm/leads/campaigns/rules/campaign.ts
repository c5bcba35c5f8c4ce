/*
 * Turns contacts and leads into recipients with the values a template can use, and finds out which
 * of those values are missing. The sending dialog works on the common Recipient shape and needs no
 * knowledge of the two sources. The labels for categories and campaign states are kept here too,
 * with fallbacks for values they do not know.
 */
import { NO_PHONE } from '@/crm/core/rules/fields';
import {
  fillTemplateVariables,
  type TemplateValues,
  unfilledPlaceholders,
} from '@/crm/messaging/words/rules/templateVariables';
import { formatDate } from '@/shared/dates';
import { formatMoney } from '@/shared/money';
import { brazilianToday } from '@/shared/validity';

export const campaignTemplateCategories = [
  { value: 'promocao', label: 'Promoção' },
  { value: 'lembrete', label: 'Lembrete' },
  { value: 'followup', label: 'Follow-up' },
  { value: 'boas_vindas', label: 'Boas-vindas' },
  { value: 'recuperacao', label: 'Recuperação' },
  { value: 'geral', label: 'Geral' },
];
/**
 * A null or unknown category reads as 'Geral'.
 */
export const categoryLabel = (category: string | null) =>
  campaignTemplateCategories.find(({ value }) => value === category)?.label ?? 'Geral';

const states: Record<string, { label: string; tone: string }> = {
  pending: { label: 'Pendente', tone: 'neutral' },
  sending: { label: 'Enviando', tone: 'info' },
  completed: { label: 'Concluído', tone: 'success' },
  failed: { label: 'Falhou', tone: 'danger' },
  cancelled: { label: 'Cancelado', tone: 'neutral' },
};
/**
 * An unknown status is shown as pending, so that entry must stay in the table.
 */
export const campaignState = (status: string) => states[status] ?? states.pending!;

export type Recipient = {
  id: string;
  name: string;
  /**
   * Null means the person cannot be messaged, and the sending dialog refuses to start with such a
   * recipient chosen.
   */
  phone: string | null;
  values: TemplateValues;
};

type Contact = {
  id: string;
  name: string | null;
  phone: string;
  email: string | null;
  company_name: string | null;
  cargo: string | null;
};
type Lead = {
  id: string;
  motivo: string | null;
  valor_sugerido: number | null;
  cliente: {
    razao_social: string;
    nome_fantasia: string | null;
    telefone: string | null;
    cidade: string | null;
  } | null;
};

const general = (company: string | undefined, now: Date) => ({
  // Campaigns are also filled in on servers, whose clocks stand where they like.
  data_atual: formatDate(brazilianToday(now)),
  empresa: { nome: company },
});

/**
 * A contact without a name is listed by phone but addressed as 'Cliente' in the message. Both the
 * NO_PHONE marker and an empty string become null in phone, which is what the dialog tests.
 */
export const contactRecipient = (
  contact: Contact,
  company: string | undefined,
  now = new Date(),
): Recipient => ({
  id: contact.id,
  name: contact.name || contact.phone,
  phone: contact.phone === NO_PHONE ? null : contact.phone || null,
  values: {
    ...general(company, now),
    contato: {
      nome: contact.name || 'Cliente',
      telefone: contact.phone,
      email: contact.email,
      empresa: contact.company_name,
      cargo: contact.cargo,
    },
  },
});

/**
 * The list prefers nome_fantasia over razao_social, while the message values keep the two apart. A
 * suggested value of 0 is treated like a missing one and becomes null instead of a formatted zero.
 */
export const leadRecipient = (
  { id, cliente, motivo, valor_sugerido }: Lead,
  company: string | undefined,
  now = new Date(),
): Recipient => ({
  id,
  name: cliente?.nome_fantasia || cliente?.razao_social || 'Cliente',
  phone: cliente?.telefone || null,
  values: {
    ...general(company, now),
    lead: {
      cliente_nome: cliente?.razao_social,
      cliente_fantasia: cliente?.nome_fantasia,
      cliente_telefone: cliente?.telefone,
      cliente_cidade: cliente?.cidade,
      motivo,
      valor_sugerido: valor_sugerido ? formatMoney(valor_sugerido) : null,
    },
  },
});

/** Who would read braces in place of a name or figure, by what is missing. */
export function missingValues(content: string, recipients: readonly Recipient[]) {
  const missing = new Map<string, Recipient[]>();
  for (const recipient of recipients) {
    // Fills the text for real and looks at what remains, so the check agrees with the actual
    // filling. If two of three contacts lack an e-mail and the text uses it, the map gets one
    // entry holding those two.
    for (const placeholder of unfilledPlaceholders(fillTemplateVariables(content, recipient.values))) {
      missing.set(placeholder, [...(missing.get(placeholder) ?? []), recipient]);
    }
  }
  return missing;
}

/**
 * Holds both contato and lead because a template is not tied to one recipient type. An empty
 * company name falls back to 'Minha Empresa' as an undefined one does.
 */
export const sampleValues = (company: string | undefined, now = new Date()): TemplateValues => ({
  contato: {
    nome: 'Helena Prado',
    telefone: '(11) 99999-9999',
    email: 'helena@exemplo.com.br',
    empresa: 'Empresa ABC',
    cargo: 'Gerente Comercial',
  },
  lead: {
    cliente_nome: 'Empresa XYZ Ltda',
    cliente_fantasia: 'XYZ Comércio',
    cliente_telefone: '(11) 3333-4444',
    cliente_cidade: 'São Paulo',
    motivo: 'Prospecção',
    valor_sugerido: 'R$ 5.000,00',
  },
  ...general(company || 'Minha Empresa', now),
});
