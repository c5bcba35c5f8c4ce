/*
 * Holds the rules for e-mail texts: which placeholders are offered, how values replace them, and
 * how categories and states are labelled. For a body, emailValues gathers the data, and
 * renderEmailTemplate escapes it, fills it in and turns line ends into breaks.
 */
import { fillTemplateVariables, type TemplateValues } from '@/crm/messaging/words/rules/templateVariables';
import { formatDate } from '@/shared/dates';
import { brazilianToday } from '@/shared/validity';

/** What an e-mail may leave to be filled in. */
export const emailTemplateVariables = [
  { key: 'contato.nome', label: 'Nome do contato' },
  { key: 'contato.email', label: 'E-mail do contato' },
  { key: 'contato.telefone', label: 'Telefone' },
  { key: 'contato.cargo', label: 'Cargo' },
  { key: 'empresa.nome', label: 'Nome da empresa' },
  { key: 'empresa.cnpj', label: 'CNPJ' },
  { key: 'oportunidade.nome', label: 'Nome da oportunidade' },
  { key: 'oportunidade.valor', label: 'Valor' },
  { key: 'lead.nome', label: 'Nome do lead' },
  { key: 'data_atual', label: 'Data atual' },
];
export const emailPlaceholders = [{ label: 'Variáveis', placeholders: emailTemplateVariables }];

export const emailTemplateCategories = [
  { value: 'geral', label: 'Geral' },
  { value: 'comercial', label: 'Comercial' },
  { value: 'followup', label: 'Follow-up' },
  { value: 'boas_vindas', label: 'Boas-vindas' },
  { value: 'proposta', label: 'Proposta' },
  { value: 'cobranca', label: 'Cobrança' },
];
/**
 * A null or unknown category reads as 'Geral'.
 */
export const emailCategoryLabel = (category: string | null) =>
  emailTemplateCategories.find(({ value }) => value === category)?.label ?? 'Geral';

const states: Record<string, { label: string; tone: string }> = {
  pending: { label: 'Pendente', tone: 'neutral' },
  sent: { label: 'Enviado', tone: 'success' },
  failed: { label: 'Falhou', tone: 'danger' },
  opened: { label: 'Aberto', tone: 'info' },
  clicked: { label: 'Clicado', tone: 'purple' },
};
/**
 * A status that is not in the table is shown as pending, so callers always get a label and a tone.
 */
export const emailState = (status: string) => states[status] ?? states.pending!;

const entities: Record<string, string> = {
  '&': '&amp;',
  '<': '&lt;',
  '>': '&gt;',
  '"': '&quot;',
  "'": '&#039;',
};

/**
 * One pass over the text, so the & of an entity just written is not escaped again: <b> & becomes
 * &lt;b&gt; &amp;.
 */
export const escapeHtml = (text: string) => text.replace(/[&<>"']/g, (sign) => entities[sign]!);

/** Lines as they were typed: HTML knows none by itself. */
export const withBreaks = (html: string) => html.replace(/\r?\n/g, '<br>');

type Person = { name: string | null; email: string | null; phone: string; cargo: string | null };
type Company = { razao_social: string; cnpj: string | null };

/**
 * The keys must match the dotted names above: contato.nome is nome inside contato. A missing
 * contact or company gives an empty group, which leaves its placeholders standing in the text. The
 * date can be passed in, so that a test can fix it.
 */
export const emailValues = (
  contact: Person | undefined,
  account: Company | undefined,
  now = new Date(),
): TemplateValues => ({
  contato: contact
    ? { nome: contact.name, email: contact.email, telefone: contact.phone, cargo: contact.cargo }
    : {},
  empresa: account ? { nome: account.razao_social, cnpj: account.cnpj } : {},
  data_atual: formatDate(brazilianToday(now)),
});

/** People type names, not HTML: theirs is shown as it stands. */
const escaped = (values: TemplateValues): TemplateValues =>
  Object.fromEntries(
    Object.entries(values).map(([name, value]) => [
      name,
      typeof value === 'string'
        ? escapeHtml(value)
        : typeof value === 'object' && value !== null
          ? (escaped(value) as { [name: string]: string })
          : value,
    ]),
  );

/**
 * The values are escaped before they go in, because escaping afterwards would also hit the tags
 * typed in the body. Breaks come last, so a line end inside a value becomes <br> too.
 */
export const renderEmailTemplate = (body: string, values: TemplateValues) =>
  withBreaks(fillTemplateVariables(body, escaped(values)));

/** The beginning of a template without its tags. */
export const emailDigest = (html: string) => `${html.replace(/<[^>]*>/g, '').slice(0, 100)}...`;

/**
 * Finds only the exact spelling, without spaces inside the braces. Each key comes once, in the
 * order of the list above: '{{data_atual}}' and '{{contato.nome}} {{contato.nome}}' give
 * contato.nome, then data_atual.
 */
export const usedVariables = (...texts: string[]) =>
  emailTemplateVariables
    .map(({ key }) => key)
    .filter((key) => texts.some((text) => text.includes(`{{${key}}}`)));
