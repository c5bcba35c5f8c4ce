/*
 * Turns form input into the columns of a customer row, and customer rows into the texts shown on
 * screen. It also supplies the order by name used for lists, and the number form for WhatsApp.
 */
import type { Row, Update } from '@/backend/types';
import { addressOf } from '@/customers/rules/addressOf';
import type { ClienteInput } from '@/customers/rules/clienteInput';
import {
  normalizeFrequenciaAtendimento,
  normalizeQuinzenaInicio,
} from '@/customers/scheduling/rules/schedule';
import { compareTexts, joinFilled } from '@/shared/text';

export type Cliente = Row<'clientes'>;

/** The columns that a form writes, one for each field. Status, balance and own fields are decided elsewhere. */
export function clienteColumns(input: ClienteInput) {
  // `||` stores an emptied text field as null, while `??` is used where a falsy value has a
  // meaning of its own. An empty credit limit becomes 0, which `clienteCreditState` reads as no
  // limit. The `satisfies` clause makes a new field of `ClienteInput` fail to compile until it is
  // given a column here.
  return {
    codigo: input.codigo,
    razao_social: input.razao_social,
    nome_fantasia: input.nome_fantasia || null,
    cnpj_cpf: input.cnpj_cpf || null,
    inscricao_estadual: input.inscricao_estadual || null,
    endereco: input.endereco || null,
    numero: input.numero || null,
    complemento: input.complemento || null,
    bairro: input.bairro || null,
    cidade: input.cidade || null,
    uf: input.uf || null,
    cep: input.cep || null,
    telefone: input.telefone || null,
    email: input.email || null,
    limite_credito: input.limite_credito || 0,
    tipo_cliente_id: input.tipo_cliente_id || null,
    tabela_preco_id: input.tabela_preco_id || null,
    condicao_pagamento_id: input.condicao_pagamento_id || null,
    forma_pagamento_id: input.forma_pagamento_id || null,
    dias_atendimento: input.dias_atendimento ?? [],
    frequencia_atendimento: normalizeFrequenciaAtendimento(input.frequencia_atendimento),
    quinzena_inicio: normalizeQuinzenaInicio(input.frequencia_atendimento, input.quinzena_inicio),
    // 0 is a place on the map, not a missing one.
    latitude: input.latitude ?? null,
    longitude: input.longitude ?? null,
    restringir_tabela_preco: input.restringir_tabela_preco ?? null,
  } satisfies Record<keyof ClienteInput, unknown> & Update<'clientes'>;
}

type Named = Pick<Cliente, 'razao_social' | 'nome_fantasia'>;

/**
 * With both names the trade name leads, as in "Bar Sol (Sol Ltda)"; without one the legal name
 * stands alone.
 */
export const clienteDisplayName = ({ razao_social, nome_fantasia }: Named) =>
  nome_fantasia ? `${nome_fantasia} (${razao_social})` : razao_social;

export const formatClienteEndereco = (cliente: Cliente) => addressOf(cliente) || 'Endereço não cadastrado';

export const formatCidadeUf = ({ cidade, uf }: Pick<Cliente, 'cidade' | 'uf'>, separator: string) =>
  joinFilled([cidade, uf], separator);

/**
 * A missing name is compared as empty text, so the comparison never meets null.
 */
export const byRazaoSocial = (a: Cliente, b: Cliente) =>
  compareTexts(a.razao_social ?? '', b.razao_social ?? '');

/** Area code and number have ten or eleven digits; longer ones already carry the country. */
export function whatsAppNumber(phone: string): string {
  // Brackets, spaces, dashes and a leading plus are removed before counting, since only the number
  // of digits decides. Eleven digits get 55 in front and become thirteen; a number that already
  // has thirteen stays as it is.
  const digits = phone.replace(/\D/g, '');
  return digits.length <= 11 ? `55${digits}` : digits;
}
