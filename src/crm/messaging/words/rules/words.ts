/*
 * Choices, starting values and form fields for tags and quick replies, and the grouping of rows
 * under category headings. The category lists serve twice: as options of the choice fields and as
 * the labels that byCategory looks up. Each field list takes its row type from the defaults beside
 * it, so the two have to change together.
 */
import type { RecordField } from '@/shared/recordForm';

export const tagColors = [
  { value: '#ef4444', label: 'Vermelho' },
  { value: '#f97316', label: 'Laranja' },
  { value: '#eab308', label: 'Amarelo' },
  { value: '#22c55e', label: 'Verde' },
  { value: '#06b6d4', label: 'Ciano' },
  { value: '#3b82f6', label: 'Azul' },
  { value: '#8b5cf6', label: 'Roxo' },
  { value: '#ec4899', label: 'Rosa' },
  { value: '#6b7280', label: 'Cinza' },
];

export const tagCategories = [
  { value: 'lead', label: 'Lead' },
  { value: 'interesse', label: 'Interesse' },
  { value: 'produto', label: 'Produto' },
  { value: 'atendimento', label: 'Atendimento' },
  { value: 'prioridade', label: 'Prioridade' },
  { value: 'outro', label: 'Outro' },
];

export const replyCategories = [
  { value: 'saudacao', label: 'Saudação' },
  { value: 'despedida', label: 'Despedida' },
  { value: 'informacao', label: 'Informação' },
  { value: 'vendas', label: 'Vendas' },
  { value: 'suporte', label: 'Suporte' },
  { value: 'outro', label: 'Outro' },
];

export const tagDefaults = { name: '', color: '#3b82f6', category: null as string | null };
/**
 * The color has no entry here although it is in the defaults; CrmTagsPage draws its choice as a
 * child of the dialog.
 */
export const tagFields: readonly RecordField<typeof tagDefaults>[] = [
  {
    name: 'name',
    label: 'Nome',
    kind: 'text',
    placeholder: 'Ex: Cliente VIP',
    required: true,
    requiredText: 'Nome é obrigatório',
  },
  {
    name: 'category',
    label: 'Categoria',
    kind: 'choice',
    options: tagCategories,
    placeholder: 'Selecione uma categoria',
  },
];

/** One word in lower case, as people will type it after the slash. */
export const shortcutOf = (typed: string) => typed.replace(/\s/g, '').toLowerCase();

/**
 * Title and content share this text, so it names both whichever is missing.
 */
const NEEDED = 'Título e conteúdo são obrigatórios';
export const replyDefaults = { title: '', shortcut: '', category: null as string | null, content: '' };
export const replyFields: readonly RecordField<typeof replyDefaults>[] = [
  {
    name: 'title',
    label: 'Título',
    kind: 'text',
    placeholder: 'Ex: Boas-vindas',
    required: true,
    requiredText: NEEDED,
  },
  {
    name: 'shortcut',
    label: 'Atalho (opcional)',
    kind: 'text',
    placeholder: 'boasvindas',
    prefix: '/',
    toForm: shortcutOf,
    half: true,
  },
  {
    name: 'category',
    label: 'Categoria',
    kind: 'choice',
    options: replyCategories,
    placeholder: 'Selecione',
    half: true,
  },
  {
    name: 'content',
    label: 'Conteúdo',
    kind: 'text',
    lines: 5,
    placeholder: 'Digite a mensagem...',
    description: 'Use {{nome}} para inserir o nome do contato',
    required: true,
    requiredText: NEEDED,
  },
];

/** Groups in the order of their codes, what has none last. */
export function byCategory<Row extends { category: string | null }>(
  rows: readonly Row[],
  categories: readonly { value: string; label: string }[],
) {
  const groups = new Map<string, Row[]>();
  for (const row of rows) {
    // null and an empty text fall into one group under the key ''.
    const code = row.category || '';
    // Rows are appended, so each group keeps the order in which they came in.
    groups.set(code, [...(groups.get(code) ?? []), row]);
  }
  // The first difference is 1 when only a is '', which moves that group to the end; it is 0
  // between two real codes, and localeCompare decides. The codes '', vendas, despedida become
  // despedida, vendas, ''. Sorting goes by code, not by label or by the order of the categories.
  return [...groups]
    .sort(([a], [b]) => Number(a === '') - Number(b === '') || a.localeCompare(b))
    .map(([code, members]) => ({
      code,
      label: categories.find(({ value }) => value === code)?.label ?? (code || 'Sem categoria'),
      members,
    }));
}
