/*
 * Defines the columns of the customer export and builds its text in two forms, both through
 * `csvText`. The full export uses column keys as its header and marks some columns as quoted; the
 * custom one uses labels and only the chosen keys.
 */
import { csvText } from '@/shared/csv';
import type { Cliente } from './customer';

/**
 * The order of this list is the order of the columns in the full export. Keeping the entries
 * literal lets `ExportKey` be derived from them, while `satisfies` rejects a key that is no column
 * of a customer.
 */
export const clienteExportFields = [
  { key: 'codigo', label: 'Código', preselected: true },
  { key: 'razao_social', label: 'Razão Social', preselected: true, quoted: true },
  { key: 'nome_fantasia', label: 'Nome Fantasia', preselected: true, quoted: true },
  { key: 'cnpj_cpf', label: 'CNPJ/CPF', preselected: true },
  { key: 'inscricao_estadual', label: 'Inscrição Estadual' },
  { key: 'endereco', label: 'Endereço', preselected: true, quoted: true },
  { key: 'numero', label: 'Número', preselected: true },
  { key: 'complemento', label: 'Complemento', quoted: true },
  { key: 'bairro', label: 'Bairro', preselected: true, quoted: true },
  { key: 'cidade', label: 'Cidade', preselected: true, quoted: true },
  { key: 'uf', label: 'UF', preselected: true },
  { key: 'cep', label: 'CEP' },
  { key: 'telefone', label: 'Telefone', preselected: true },
  { key: 'email', label: 'E-mail' },
  { key: 'status', label: 'Status' },
  { key: 'limite_credito', label: 'Limite de Crédito' },
  { key: 'saldo_devedor', label: 'Saldo Devedor' },
  { key: 'latitude', label: 'Latitude' },
  { key: 'longitude', label: 'Longitude' },
  { key: 'created_at', label: 'Data de Criação' },
  { key: 'updated_at', label: 'Última Atualização' },
] as const satisfies readonly {
  key: keyof Cliente;
  label: string;
  preselected?: boolean;
  /** Always between quotes in the full export, as its readers expect. */
  quoted?: boolean;
}[];

export type ExportKey = (typeof clienteExportFields)[number]['key'];

/**
 * The test is for the presence of the property, not its value: an entry with `preselected: false`
 * would count as chosen. The same goes for `quoted` in the full export.
 */
export const preselectedExportKeys: ExportKey[] = clienteExportFields.flatMap((field) =>
  'preselected' in field ? [field.key] : [],
);

/**
 * Header, cells and quote flags are all mapped from the same list, so position n means the same
 * column in each of them.
 */
export const fullClientesCsv = (rows: readonly Cliente[]) =>
  csvText(
    clienteExportFields.map(({ key }) => key),
    rows.map((row) => clienteExportFields.map(({ key }) => row[key])),
    clienteExportFields.map((field) => 'quoted' in field),
  );

/** The columns stand in the order in which they were chosen. */
export const customClientesCsv = (rows: readonly Cliente[], keys: readonly ExportKey[]) =>
  csvText(
    keys.map((key) => clienteExportFields.find((field) => field.key === key)?.label ?? key),
    rows.map((row) => keys.map((key) => row[key])),
  );
