/** What the form of a customer hands over; an empty text is no value. */
export type ClienteInput = {
  codigo: string;
  razao_social: string;
  nome_fantasia?: string;
  cnpj_cpf?: string;
  inscricao_estadual?: string;
  endereco?: string;
  numero?: string;
  complemento?: string;
  bairro?: string;
  cidade?: string;
  uf?: string;
  cep?: string;
  telefone?: string;
  email?: string;
  limite_credito?: number | null;
  tipo_cliente_id?: string | null;
  dias_atendimento?: string[];
  frequencia_atendimento?: string | null;
  quinzena_inicio?: string | null;
  latitude?: number | null;
  longitude?: number | null;
  tabela_preco_id?: string | null;
  condicao_pagamento_id?: string | null;
  forma_pagamento_id?: string | null;
  restringir_tabela_preco?: boolean | null;
};

/** The form's own values: texts are never missing, numbers and choices may be. Its names are also what a device downloads. */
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
