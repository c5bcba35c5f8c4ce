/*
 * Describes the company's text columns twice: as a record of empty values and as the list of form
 * fields. Both use the same column names, and a new column has to be added to both.
 */
import { isEmail } from '@/access/people/rules/vendedorForm';
import type { RecordField } from '@/shared/recordForm';

const columns = [
  ...['razao_social', 'nome_fantasia', 'cnpj', 'inscricao_estadual', 'endereco', 'numero', 'complemento'],
  ...['bairro', 'cep', 'cidade', 'uf', 'telefone', 'celular', 'email', 'website'],
];
/**
 * Typed as a record of any string keys, so the compiler won't notice a name that is in one list
 * and not in the other.
 */
export const emptyCompany = Object.fromEntries(columns.map((name) => [name, ''])) as Record<string, string>;

/**
 * The shared settings are added by the map at the end, so each entry holds just what is its own.
 * As the map comes last, a kind or half written in an entry would be overwritten.
 */
export const companyFields: readonly RecordField<typeof emptyCompany>[] = [
  { name: 'razao_social', label: 'Razão Social', placeholder: 'Razão Social da empresa' },
  { name: 'nome_fantasia', label: 'Nome Fantasia', placeholder: 'Nome fantasia' },
  { name: 'cnpj', label: 'CNPJ', placeholder: '00.000.000/0000-00' },
  { name: 'inscricao_estadual', label: 'Inscrição Estadual', placeholder: 'Inscrição estadual' },
  { name: 'endereco', label: 'Endereço', placeholder: 'Rua, Avenida...' },
  { name: 'numero', label: 'Número', placeholder: 'Número' },
  { name: 'complemento', label: 'Complemento', placeholder: 'Sala, Andar...' },
  { name: 'bairro', label: 'Bairro', placeholder: 'Bairro' },
  { name: 'cep', label: 'CEP', placeholder: '00000-000' },
  { name: 'cidade', label: 'Cidade', placeholder: 'Cidade' },
  { name: 'uf', label: 'UF', placeholder: 'UF', maxLength: 2 },
  { name: 'telefone', label: 'Telefone', placeholder: '(00) 0000-0000' },
  { name: 'celular', label: 'Celular', placeholder: '(00) 00000-0000' },
  {
    name: 'email',
    label: 'E-mail',
    placeholder: 'contato@suaempresa.com.br',
    type: 'email' as const,
    // Returns null for a good address and the message otherwise. The parameter needs its type
    // written out because the array gets no type from the declaration before map has run.
    faultOf: (text: string) => (isEmail(text) ? null : 'E-mail inválido'),
  },
  { name: 'website', label: 'Website', placeholder: 'www.suaempresa.com.br' },
].map((field) => ({ ...field, kind: 'text', half: true }));
