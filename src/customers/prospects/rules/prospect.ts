import type { Row } from '@/backend/types';
import { readDegrees } from '@/shared/geo';

export type Prospeccao = Row<'clientes_prospeccao'>;

export const prospeccaoStatusLabels: Record<string, { label: string; tone: string }> = {
  pendente: { label: 'Pendente', tone: 'warning' },
  aprovado: { label: 'Aprovado', tone: 'success' },
  rejeitado: { label: 'Rejeitado', tone: 'danger' },
};

export type ExportState = 'sent' | 'failed' | 'waiting';

/** Where an approved prospect stands with the ERP; null before the approval. */
export function exportStateOf({ status, exportado, export_erro }: Prospeccao): ExportState | null {
  if (status !== 'aprovado') return null;
  if (exportado) return 'sent';
  return export_erro ? 'failed' : 'waiting';
}

export const prospeccaoTabs = [
  { value: 'todos', label: 'Todos' },
  { value: 'pendente', label: 'Pendentes' },
  { value: 'aprovado', label: 'Aprovados' },
  { value: 'rejeitado', label: 'Rejeitados' },
  { value: 'erro', label: 'Com erro' },
] as const;
export type ProspeccaoTab = (typeof prospeccaoTabs)[number]['value'];

const isInTab = (row: Prospeccao, tab: ProspeccaoTab) =>
  tab === 'todos' || (tab === 'erro' ? exportStateOf(row) === 'failed' : row.status === tab);

export function filterProspeccoes(rows: readonly Prospeccao[], tab: ProspeccaoTab, search: string) {
  const text = search.trim().toLowerCase();
  return rows.filter(
    (row) =>
      isInTab(row, tab) &&
      [row.nome, row.nome_fantasia, row.cnpj].some((value) => (value ?? '').toLowerCase().includes(text)),
  );
}

export const EXEMPT = 'ISENTO';

/** Everything is text while the form is open. */
export const emptyProspeccaoForm = {
  cnpj: '',
  inscricao_estadual: '',
  nome: '',
  nome_fantasia: '',
  logradouro: '',
  numero: '',
  cep: '',
  complemento: '',
  bairro: '',
  cidade: '',
  estado: '',
  telefone: '',
  email: '',
  vendedor_id: '',
  contato: '',
  responsavel: '',
  latitude: '',
  longitude: '',
  observacao: '',
};
export type ProspeccaoForm = typeof emptyProspeccaoForm;

const longest: Partial<Record<keyof ProspeccaoForm, number>> = {
  cnpj: 18,
  inscricao_estadual: 30,
  nome: 200,
  nome_fantasia: 200,
  logradouro: 200,
  numero: 20,
  cep: 10,
  complemento: 100,
  bairro: 100,
  cidade: 100,
  estado: 2,
  telefone: 20,
  email: 200,
  contato: 120,
  responsavel: 120,
  observacao: 2000,
};

export const prospeccaoToForm = (row: Prospeccao): ProspeccaoForm =>
  Object.fromEntries(
    Object.keys(emptyProspeccaoForm).map((name) => [name, String(row[name as keyof ProspeccaoForm] ?? '')]),
  ) as ProspeccaoForm;

export function prospeccaoFormErrors(form: ProspeccaoForm): Partial<Record<keyof ProspeccaoForm, string>> {
  const errors: Partial<Record<keyof ProspeccaoForm, string>> = {};
  for (const [name, most] of Object.entries(longest) as [keyof ProspeccaoForm, number][]) {
    if (form[name].trim().length > most) errors[name] = `No máximo ${most} caracteres`;
  }
  if (!form.nome.trim()) errors.nome = 'Informe o nome';
  if (form.latitude.trim() && readDegrees(form.latitude, 90) === null) errors.latitude = 'Latitude inválida';
  if (form.longitude.trim() && readDegrees(form.longitude, 180) === null)
    errors.longitude = 'Longitude inválida';
  return errors;
}

export type ProspeccaoColumns = {
  [Name in keyof ProspeccaoForm]: Name extends 'nome'
    ? string
    : Name extends 'latitude' | 'longitude'
      ? number | null
      : string | null;
};

export function prospeccaoColumns(form: ProspeccaoForm): ProspeccaoColumns {
  const texts = Object.fromEntries(Object.entries(form).map(([name, text]) => [name, text || null]));
  return {
    ...(texts as ProspeccaoColumns),
    nome: form.nome.trim(),
    estado: form.estado.toUpperCase() || null,
    latitude: readDegrees(form.latitude, 90),
    longitude: readDegrees(form.longitude, 180),
  };
}

export type ExportReply = { ok: boolean; error?: string; results?: { ok: boolean }[] };

export function countExported({ results = [] }: ExportReply) {
  const ok = results.filter((result) => result.ok).length;
  return { ok, failed: results.length - ok };
}
