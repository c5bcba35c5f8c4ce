/*
 * Holds the rules that both prospect screens and their form share, free of React and of network
 * calls. A row is turned into form values, the form is checked against the field lists, and a
 * checked form becomes the columns to store. The empty form is the source of the form's type and
 * of the field names. Separately, the export state derived from a row decides the error tab, and
 * through it the filtered list.
 */
import type { Row } from '@/backend/types';
import type { VendedorId } from '@/shared/ids';
import type { QueryLike } from '@/shared/queryLike';
import { fieldErrors, loadedValues, type RecordField } from '@/shared/recordForm';
import { matchesSearch } from '@/shared/text';

export type Prospeccao = Row<'clientes_prospeccao'>;

export const prospeccaoStatusLabels: Record<string, { label: string; tone: string }> = {
  pendente: { label: 'Pendente', tone: 'warning' },
  aprovado: { label: 'Aprovado', tone: 'success' },
  rejeitado: { label: 'Rejeitado', tone: 'danger' },
};

export type ExportState = 'sent' | 'failed' | 'waiting';

/** Where an approved prospect stands with the ERP; null before the approval. */
export function exportStateOf({ status, exportado, export_erro }: Prospeccao): ExportState | null {
  // The order of these tests matters. Export columns count only after approval, and exportado wins
  // over export_erro, so an error left from an earlier attempt does not mark a sent prospect as
  // failed.
  if (status !== 'aprovado') return null;
  if (exportado) return 'sent';
  return export_erro ? 'failed' : 'waiting';
}

/**
 * Written as const so that ProspeccaoTab is derived from these values; a tab added here joins the
 * type as well.
 */
export const prospeccaoTabs = [
  { value: 'todos', label: 'Todos' },
  { value: 'pendente', label: 'Pendentes' },
  { value: 'aprovado', label: 'Aprovados' },
  { value: 'rejeitado', label: 'Rejeitados' },
  { value: 'erro', label: 'Com erro' },
] as const;
export type ProspeccaoTab = (typeof prospeccaoTabs)[number]['value'];

/**
 * 'erro' is no status but a derived state, so it cannot be compared with row.status. An approved
 * row whose export failed appears under both 'aprovado' and 'erro'.
 */
const isInTab = (row: Prospeccao, tab: ProspeccaoTab) =>
  tab === 'todos' || (tab === 'erro' ? exportStateOf(row) === 'failed' : row.status === tab);

export const filterProspeccoes = (rows: readonly Prospeccao[], tab: ProspeccaoTab, search: string) =>
  rows.filter((row) => isInTab(row, tab) && matchesSearch([row.nome, row.nome_fantasia, row.cnpj], search));

export const EXEMPT = 'ISENTO';

/**
 * The null fields need their casts, or their type would be null alone and no id or coordinate
 * could be assigned to them.
 */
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
  vendedor_id: null as VendedorId | null,
  contato: '',
  responsavel: '',
  latitude: null as number | null,
  longitude: null as number | null,
  observacao: '',
};
export type ProspeccaoForm = typeof emptyProspeccaoForm;
type Field = RecordField<ProspeccaoForm>;

/** The form, part by part. */
export const registryFields = (isExempt: boolean): readonly Field[] => [
  { kind: 'masked', name: 'cnpj', label: 'CNPJ', mask: 'cnpj', maxLength: 18, half: true },
  {
    kind: 'text',
    name: 'inscricao_estadual',
    label: 'Inscrição Estadual',
    maxLength: 30,
    half: true,
    disabled: isExempt,
  },
];

export const companyFields = (
  vendedores: readonly { value: string; label: string }[],
  query?: QueryLike<readonly unknown[]>,
): readonly Field[] => [
  {
    kind: 'text',
    name: 'nome',
    label: 'Nome / Razão Social',
    maxLength: 200,
    required: true,
    requiredText: 'Informe o nome',
  },
  { kind: 'text', name: 'nome_fantasia', label: 'Nome Fantasia', maxLength: 200 },
  { kind: 'text', name: 'logradouro', label: 'Logradouro', maxLength: 200, half: true },
  { kind: 'text', name: 'numero', label: 'Número', maxLength: 20, half: true },
  { kind: 'text', name: 'cep', label: 'CEP', maxLength: 10, half: true },
  { kind: 'text', name: 'complemento', label: 'Complemento', maxLength: 100, half: true },
  { kind: 'text', name: 'bairro', label: 'Bairro', maxLength: 100, half: true },
  { kind: 'text', name: 'cidade', label: 'Cidade', maxLength: 100, half: true },
  { kind: 'text', name: 'estado', label: 'UF', maxLength: 2, half: true },
  { kind: 'masked', name: 'telefone', label: 'Telefone', mask: 'phone', maxLength: 20, half: true },
  { kind: 'text', name: 'email', label: 'E-mail', type: 'email', maxLength: 200, half: true },
  {
    kind: 'choice',
    name: 'vendedor_id',
    label: 'Vendedor',
    placeholder: 'Selecione...',
    options: vendedores,
    query,
    clearable: true,
    half: true,
  },
  { kind: 'text', name: 'contato', label: 'Contato', maxLength: 120, half: true },
  { kind: 'text', name: 'responsavel', label: 'Responsável', maxLength: 120, half: true },
];

export const placeFields: readonly Field[] = [
  { kind: 'degrees', name: 'latitude', label: 'Latitude', most: 90, half: true },
  { kind: 'degrees', name: 'longitude', label: 'Longitude', most: 180, half: true },
  { kind: 'text', name: 'observacao', label: 'Observação', maxLength: 2000, lines: 3 },
];

/**
 * The full field list for the checks, built once with the exemption off and no salespeople, so
 * checking a form depends on neither the choices loaded nor the exemption.
 */
const checkedFields = [...registryFields(false), ...companyFields([]), ...placeFields];

export const prospeccaoToForm = (row: Prospeccao) => loadedValues(emptyProspeccaoForm, row);
export const prospeccaoFormErrors = (form: ProspeccaoForm) => fieldErrors(checkedFields, form);
export type ProspeccaoErrors = ReturnType<typeof prospeccaoFormErrors>;

/** Emptied texts are no value. */
export type ProspeccaoColumns = { [Name in keyof ProspeccaoForm]: ProspeccaoForm[Name] | null } & {
  /**
   * Intersecting with string takes the null away again: the name is the one column that must have
   * a text.
   */
  nome: string;
};

export function prospeccaoColumns(form: ProspeccaoForm): ProspeccaoColumns {
  // Only the exact empty string becomes null. A latitude of 0 stays 0, which a plain truthiness
  // test would lose.
  const filled = Object.fromEntries(
    Object.entries(form).map(([name, value]) => [name, value === '' ? null : value]),
  );
  // The spread comes first so that the two cleaned values replace the raw ones. A name of blanks
  // ends up as '' and not null, which is why prospeccaoFormErrors has to run before this.
  return {
    ...(filled as ProspeccaoColumns),
    nome: form.nome.trim(),
    estado: form.estado.toUpperCase() || null,
  };
}

export type ExportReply = { ok: boolean; error?: string; results?: { ok: boolean }[] };

/**
 * A reply without results counts as 0 and 0; three results of which one is not ok give ok 2 and
 * failed 1. The reply's own ok and error are left to the caller.
 */
export function countExported({ results = [] }: ExportReply) {
  const ok = results.filter((result) => result.ok).length;
  return { ok, failed: results.length - ok };
}
