import { normalizeFrequenciaAtendimento, normalizeQuinzenaInicio } from '@/visits/rules/schedule';
import type { Cliente, ClienteInput } from '../../portfolio/rules/customer';

/** The form's own values: texts are never missing, numbers and choices may be. */
export type ClienteForm = Required<ClienteInput>;

export const emptyClienteForm: ClienteForm = {
  codigo: '',
  razao_social: '',
  nome_fantasia: '',
  cnpj_cpf: '',
  inscricao_estadual: '',
  endereco: '',
  numero: '',
  complemento: '',
  bairro: '',
  cidade: '',
  uf: '',
  cep: '',
  telefone: '',
  email: '',
  limite_credito: 0,
  tipo_cliente_id: null,
  dias_atendimento: [],
  frequencia_atendimento: null,
  quinzena_inicio: null,
  latitude: null,
  longitude: null,
  tabela_preco_id: null,
  condicao_pagamento_id: null,
  forma_pagamento_id: null,
  restringir_tabela_preco: null,
};

export function clienteToForm(cliente: Cliente): ClienteForm {
  const stored = Object.entries(emptyClienteForm).map(([name, empty]) => [
    name,
    cliente[name as keyof ClienteForm] ?? empty,
  ]);
  return settled(Object.fromEntries(stored) as ClienteForm);
}

/** A start that belonged to the former frequency goes with it. */
const settled = (form: ClienteForm): ClienteForm => ({
  ...form,
  quinzena_inicio: normalizeQuinzenaInicio(form.frequencia_atendimento, form.quinzena_inicio),
  frequencia_atendimento: normalizeFrequenciaAtendimento(form.frequencia_atendimento),
});

export const changeClienteForm = (form: ClienteForm, changes: Partial<ClienteForm>) =>
  settled({ ...form, ...changes });

const longest: Partial<Record<keyof ClienteForm, number>> = {
  codigo: 20,
  cnpj_cpf: 18,
  razao_social: 200,
  nome_fantasia: 200,
  inscricao_estadual: 20,
  endereco: 200,
  numero: 10,
  complemento: 100,
  bairro: 100,
  cidade: 100,
  uf: 2,
  cep: 10,
  telefone: 20,
  email: 100,
};

export type FormErrors = Partial<Record<keyof ClienteForm, string>>;

export function clienteFormErrors(form: ClienteForm): FormErrors {
  const errors: FormErrors = {};
  for (const [name, most] of Object.entries(longest) as [keyof ClienteForm, number][]) {
    if (String(form[name]).length > most) errors[name] = `No máximo ${most} caracteres`;
  }
  if (!form.codigo) errors.codigo = 'Código é obrigatório';
  if (!form.razao_social) errors.razao_social = 'Razão social é obrigatória';
  if (form.email && !/^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(form.email)) errors.email = 'Email inválido';
  if ((form.limite_credito ?? 0) < 0) errors.limite_credito = 'O limite não pode ser negativo';
  return errors;
}

/** Null when there is too little to look for: the service would point anywhere. */
export function addressToGeocode(
  form: Pick<ClienteForm, 'endereco' | 'numero' | 'bairro' | 'cidade' | 'uf'>,
): string | null {
  const parts = [form.endereco, form.numero, form.bairro, form.cidade, form.uf].filter(Boolean);
  return parts.length < 2 ? null : [...parts, 'Brasil'].join(', ');
}
