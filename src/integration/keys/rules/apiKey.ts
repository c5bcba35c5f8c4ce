import { toHex } from '@/shared/toHex';

/** What a key may open, in the order of the screen. */
export const apiKeyTables = [
  { id: 'clientes', label: 'Clientes' },
  { id: 'produtos', label: 'Produtos' },
  { id: 'pedidos', label: 'Pedidos' },
  { id: 'itens_pedido', label: 'Itens do Pedido' },
  { id: 'vendedores', label: 'Vendedores' },
  { id: 'tabelas_preco', label: 'Tabelas de Preço' },
  { id: 'precos_produto', label: 'Preços Produto' },
  { id: 'formas_pagamento', label: 'Formas de Pagamento' },
  { id: 'condicoes_pagamento', label: 'Condições de Pagamento' },
  { id: 'boletos', label: 'Boletos' },
  { id: 'grupos_produtos', label: 'Grupos de Produtos' },
  { id: 'tipos_cliente', label: 'Tipos de Cliente' },
  { id: 'unidades_medida', label: 'Unidades de Medida' },
  { id: 'vw_cliente_vendedor', label: 'View Cliente-Vendedor' },
] as const;

export const keyExpiries = [
  { value: 'never', label: 'Nunca', days: null },
  { value: '30', label: '30 dias', days: 30 },
  { value: '90', label: '90 dias', days: 90 },
  { value: '180', label: '6 meses', days: 180 },
  { value: '365', label: '1 ano', days: 365 },
] as const;

/** Tells a leaked key at once from any other text. */
export const KEY_START = 'korvalo_';
const RANDOM_BYTES = 36;
const RANDOM_CHARACTERS = 48;
const SHOWN_CHARACTERS = 12;

/** Only `hash` and `prefix` are stored: the whole key exists where it is used, and nowhere else. */
export async function generateApiKey() {
  const random = toHex(crypto.getRandomValues(new Uint8Array(RANDOM_BYTES))).slice(0, RANDOM_CHARACTERS);
  const fullKey = KEY_START + random;
  const digest = await crypto.subtle.digest('SHA-256', new TextEncoder().encode(fullKey));
  return { fullKey, hash: toHex(new Uint8Array(digest)), prefix: fullKey.slice(0, SHOWN_CHARACTERS) };
}

export function expiryOf(days: number | null, now = new Date()): string | null {
  if (days === null) return null;
  const end = new Date(now);
  end.setDate(end.getDate() + days);
  return end.toISOString();
}

const USUAL_LIMIT = 60;
export function requestLimitOf(text: string): number {
  const typed = Number.parseInt(text, 10);
  return typed > 0 ? typed : USUAL_LIMIT;
}

export const isExpired = ({ expires_at }: { expires_at: string | null }, now = new Date()) =>
  expires_at !== null && new Date(expires_at) < now;
