/** Every table stands in the order in which it is offered. */

export const chamadoSetores = {
  financeiro: 'Financeiro',
  estoque: 'Estoque',
  fiscal: 'Fiscal',
  faturamento: 'Faturamento',
  logistica: 'Logística',
  comercial: 'Comercial',
  cadastro: 'Cadastro',
  gerencia: 'Gerência',
  suporte: 'Suporte',
} as const;

/**
 * The keys are the stored values and ChamadoStatus derives from them, so a status added here must
 * also get a tone in statusTones.
 */
export const chamadoStatusLabels = {
  aberto: 'Aberto',
  em_analise: 'Em análise',
  aguardando_info: 'Aguardando info',
  encaminhado: 'Encaminhado',
  aguardando_aprovacao: 'Aguardando aprovação',
  resolvido: 'Resolvido',
  cancelado: 'Cancelado',
  reaberto: 'Reaberto',
} as const;
export type ChamadoStatus = keyof typeof chamadoStatusLabels;

/**
 * The stored key 'critica' is also written out in the query filters for critical tickets; renaming
 * it here alone would break those.
 */
export const chamadoPrioridadeLabels = {
  baixa: 'Baixa',
  normal: 'Normal',
  alta: 'Alta',
  critica: 'Crítica',
} as const;

export const tiposAprovacao = {
  liberacao: 'Liberação',
  desconto: 'Desconto especial',
  prazo: 'Prazo de pagamento',
  credito: 'Crédito',
  outros: 'Outros',
} as const;

export const prioridadeTones = {
  baixa: 'neutral',
  normal: 'info',
  alta: 'orange',
  critica: 'danger',
} as const;
/**
 * The satisfies clause makes the compiler reject a status without a tone, while the literal tone
 * names are kept.
 */
export const statusTones = {
  aberto: 'info',
  em_analise: 'purple',
  aguardando_info: 'warning',
  encaminhado: 'purple',
  aguardando_aprovacao: 'warning',
  resolvido: 'success',
  cancelado: 'neutral',
  reaberto: 'orange',
} as const satisfies Record<ChamadoStatus, string>;
export const aprovacaoTones = {
  pendente: 'warning',
  aprovada: 'success',
  rejeitada: 'danger',
  cancelada: 'neutral',
} as const;

/** The word for a stored value; a value that the table lacks gives `missing`. */
export const wordOf = (
  words: Readonly<Record<string, string>>,
  value: string | null | undefined,
  missing = value ?? '',
) => (value && Object.hasOwn(words, value) ? words[value]! : missing);

/**
 * Keeps the order of the table, because object entries with non-numeric keys come in the order
 * they were written.
 */
export const optionsOf = (words: Readonly<Record<string, string>>) =>
  Object.entries(words).map(([value, label]) => ({ value, label }));

/**
 * The one definition of "closed" for both the database filters and isChamadoAtrasado. 'reaberto'
 * is absent, so a reopened ticket counts as open and can be late again.
 */
export const CLOSED_STATUSES = ['resolvido', 'cancelado'] as const satisfies readonly ChamadoStatus[];
