/** What a message to a customer may leave to be filled in. */
export const messageTemplateVariables = [
  {
    label: 'Contato',
    placeholders: [
      { key: 'contato.nome', label: 'Nome do contato' },
      { key: 'contato.telefone', label: 'Telefone' },
      { key: 'contato.email', label: 'E-mail' },
      { key: 'contato.empresa', label: 'Nome da empresa' },
      { key: 'contato.cargo', label: 'Cargo' },
    ],
  },
  {
    label: 'Lead',
    placeholders: [
      { key: 'lead.cliente_nome', label: 'Razão social' },
      { key: 'lead.cliente_fantasia', label: 'Nome fantasia' },
      { key: 'lead.cliente_telefone', label: 'Telefone' },
      { key: 'lead.cliente_cidade', label: 'Cidade' },
      { key: 'lead.motivo', label: 'Motivo do lead' },
      { key: 'lead.valor_sugerido', label: 'Valor sugerido' },
    ],
  },
  {
    label: 'Geral',
    placeholders: [
      { key: 'data_atual', label: 'Data atual' },
      { key: 'empresa.nome', label: 'Nome da empresa CRM' },
    ],
  },
];

type Value = string | number | null | undefined;
export type TemplateValues = { [name: string]: Value | { [name: string]: Value } };

const PLACEHOLDER = /\{\{(\w+)(?:\.(\w*))?\}\}/g;
const own = (group: unknown, name: string): unknown =>
  typeof group === 'object' && group !== null && Object.hasOwn(group, name)
    ? (group as Record<string, unknown>)[name]
    : undefined;

/** Fills in what is known; the rest keeps its braces, so that nobody overlooks it. */
export const fillTemplateVariables = (text: string, values: TemplateValues) =>
  text.replace(PLACEHOLDER, (placeholder, group: string, name?: string) => {
    const found = own(values, group);
    const value = name === undefined ? found : own(found, name);
    return typeof value === 'string' || typeof value === 'number'
      ? String(value) || placeholder
      : placeholder;
  });

/** All placeholders of a text as they were typed, repeats included. */
export const placeholdersIn = (text: string): string[] => text.match(PLACEHOLDER) ?? [];

/** The placeholders that a text still holds, each once. */
export const unfilledPlaceholders = (text: string) => [...new Set(placeholdersIn(text))];
