/*
 * Holds the shape of the account form, its fields grouped in sections, and the step from a filled
 * form to columns for the database. The defaults give the form its type, and the field lists are
 * checked against that type. accountColumns turns the form into an account row and, when the
 * switch is on, a nested contact, which the create hook later inserts on its own.
 */
import type { Insert } from '@/backend/types';
import type { RecordField } from '@/shared/recordForm';
import { emailFault, emptiedToNull } from '../../rules/fields';
import {
  brazilianUfs,
  crmAccountOrigins,
  crmAccountSectors,
  crmAccountSizes,
  crmAccountStatuses,
} from '../../rules/vocabulary';

/**
 * The keys serve twice: as part of the form and as the list of columns that accountColumns copies.
 * A key added here is therefore written to crm_accounts, so a field that is no column there
 * belongs in accountFormDefaults instead. Choices and dates start as null, texts as empty strings.
 */
const accountDefaults = {
  razao_social: '',
  nome_fantasia: '',
  cnpj: '',
  inscricao_estadual: '',
  setor: null as string | null,
  porte: null as string | null,
  telefone: '',
  email: '',
  status: 'prospecto',
  cep: '',
  endereco: '',
  numero: '',
  complemento: '',
  bairro: '',
  cidade: '',
  uf: null as string | null,
  website: '',
  linkedin: '',
  instagram: '',
  origem: null as string | null,
  data_primeiro_contato: null as string | null,
  observacoes: '',
};

/** A new account may bring its first person along. */
export const accountFormDefaults = {
  ...accountDefaults,
  comContato: false,
  contatoNome: '',
  contatoTelefone: '',
  contatoEmail: '',
  contatoCargo: '',
  contatoDepartamento: '',
};
export type AccountForm = typeof accountFormDefaults;
/**
 * Ties a field to the form, so that a name unknown to AccountForm fails to compile.
 */
type Field = RecordField<AccountForm>;

/**
 * The id and company_id are left out because the form does not know them; the write hooks take the
 * id beside the columns, and creation adds the company.
 */
export type AccountColumns = Omit<Insert<'crm_accounts'>, 'id' | 'company_id'> & {
  contact?: Omit<Insert<'crm_contacts'>, 'id' | 'company_id'>;
};

/**
 * Each key is a section of the form, and the order inside a section is the order of its list. The
 * satisfies check keeps the literal names and kinds while still testing every entry against Field.
 * Contact fields carry names starting with contato, so they cannot collide with the account's own
 * telefone and email.
 */
export const accountFields = {
  dados: [
    {
      name: 'razao_social',
      label: 'Razão Social',
      kind: 'text',
      required: true,
      requiredText: 'Razão social é obrigatória',
    },
    { name: 'nome_fantasia', label: 'Nome Fantasia', kind: 'text', half: true },
    {
      name: 'cnpj',
      label: 'CNPJ',
      kind: 'masked',
      // Accounts made from customers may hold a person's document.
      mask: 'cpfCnpj',
      placeholder: '00.000.000/0000-00',
      half: true,
    },
    { name: 'inscricao_estadual', label: 'Inscrição Estadual', kind: 'text', half: true },
    {
      name: 'setor',
      label: 'Setor',
      kind: 'choice',
      options: crmAccountSectors,
      placeholder: 'Selecione o setor',
      clearable: true,
      half: true,
    },
    {
      name: 'porte',
      label: 'Porte',
      kind: 'choice',
      options: crmAccountSizes,
      placeholder: 'Selecione o porte',
      clearable: true,
      half: true,
    },
    { name: 'telefone', label: 'Telefone', kind: 'text', placeholder: '(00) 00000-0000', half: true },
    { name: 'email', label: 'E-mail', kind: 'text', type: 'email', faultOf: emailFault, half: true },
    {
      name: 'status',
      label: 'Status',
      kind: 'choice',
      options: crmAccountStatuses,
      placeholder: 'Selecione o status',
      half: true,
    },
  ],
  endereco: [
    { name: 'cep', label: 'CEP', kind: 'masked', mask: 'cep', half: true },
    { name: 'endereco', label: 'Endereço', kind: 'text' },
    { name: 'numero', label: 'Número', kind: 'text', half: true },
    { name: 'complemento', label: 'Complemento', kind: 'text', half: true },
    { name: 'bairro', label: 'Bairro', kind: 'text', half: true },
    { name: 'cidade', label: 'Cidade', kind: 'text', half: true },
    {
      name: 'uf',
      label: 'UF',
      kind: 'choice',
      options: brazilianUfs,
      placeholder: 'UF',
      clearable: true,
      half: true,
    },
  ],
  redes: [
    { name: 'website', label: 'Website', kind: 'text', placeholder: 'https://' },
    {
      name: 'linkedin',
      label: 'LinkedIn',
      kind: 'text',
      placeholder: 'https://www.linkedin.com/company/empresa',
    },
    { name: 'instagram', label: 'Instagram', kind: 'text', placeholder: '@empresa' },
  ],
  contato: [
    { name: 'comContato', label: 'Cadastrar contato principal para esta conta', kind: 'switch' },
    { name: 'contatoNome', label: 'Nome do Contato', kind: 'text', placeholder: 'Nome completo', half: true },
    {
      name: 'contatoTelefone',
      label: 'Telefone',
      kind: 'text',
      placeholder: '(00) 00000-0000',
      requiredIf: 'comContato',
      requiredText: 'Telefone é obrigatório',
      half: true,
    },
    {
      name: 'contatoEmail',
      label: 'E-mail',
      kind: 'text',
      type: 'email',
      placeholder: 'nome@empresa.com.br',
      half: true,
    },
    {
      name: 'contatoCargo',
      label: 'Cargo',
      kind: 'text',
      placeholder: 'Ex: Diretor Comercial',
      half: true,
    },
    {
      name: 'contatoDepartamento',
      label: 'Departamento',
      kind: 'text',
      placeholder: 'Ex: Comercial',
      half: true,
    },
  ],
  outros: [
    {
      name: 'origem',
      label: 'Origem',
      kind: 'choice',
      options: crmAccountOrigins,
      placeholder: 'Selecione a origem',
      clearable: true,
      half: true,
    },
    { name: 'data_primeiro_contato', label: 'Data Primeiro Contato', kind: 'date', half: true },
    { name: 'observacoes', label: 'Observações', kind: 'text', lines: 4 },
  ],
} as const satisfies Record<string, readonly Field[]>;

export function accountColumns(form: AccountForm): AccountColumns {
  // Taken from accountDefaults and not from the form, which keeps comContato and the contato
  // fields out of the account row.
  const names = Object.keys(accountDefaults) as (keyof typeof accountDefaults)[];
  const account = Object.fromEntries(names.map((name) => [name, form[name]])) as typeof accountDefaults;
  // The order matters: the two later entries override what emptiedToNull gave. Thus razao_social
  // stays a string, trimmed, so that ' Bebidas Sul ' becomes 'Bebidas Sul', and status keeps the
  // form's own value.
  const columns = { ...emptiedToNull(account), razao_social: form.razao_social.trim(), status: form.status };
  // With the switch off, contact details that were already typed are ignored and the result has no
  // contact key, so creation makes one insert.
  if (!form.comContato) return columns;
  // The form's contato names are mapped here to the column names of crm_contacts.
  const { name, email, cargo, departamento } = emptiedToNull({
    name: form.contatoNome,
    email: form.contatoEmail,
    cargo: form.contatoCargo,
    departamento: form.contatoDepartamento,
  });
  // The phone stays out of emptiedToNull and goes on as the form holds it; the field list requires
  // it when comContato is on. The contact brought along with a new account is marked as its
  // principal one.
  const contact = { name, email, cargo, departamento, phone: form.contatoTelefone, is_principal: true };
  return { ...columns, contact };
}
