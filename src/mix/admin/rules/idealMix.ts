/*
 * Holds the rules for editing an ideal mix: its entries per line and product, the check on the
 * shares, and the settings of the suggestion engine with their form fields. Stored rows may hold
 * nulls, so lineEntries turns them into complete entries first, and sumOfShares then adds those
 * up. The field lists and weights refer to EngineSettings by property name, so renaming a setting
 * means changing them too.
 */
import type { RecordField } from '@/shared/recordForm';

export const itemKinds = [
  { value: 'BASE', label: 'Base (Obrigatório)' },
  { value: 'COMPLEMENTAR', label: 'Complementar' },
  { value: 'ESTRATEGICO', label: 'Estratégico' },
  { value: 'OPORTUNIDADE', label: 'Oportunidade' },
];

/**
 * Unlike StoredLine, nothing here is null, so sums and inputs can use the values directly.
 */
export type LineEntry = {
  linha_produto_id: string;
  percentual_ideal: number;
  quantidade_sugerida: number;
  tipo_item: string;
};

export type ProductEntry = {
  produto_id: string;
  codigo: string;
  nome: string;
  motivo: string;
  tipo_item: string;
};

/**
 * A row as it is stored, where each column may be null; a row with a null linha_produto_id matches
 * no line.
 */
type StoredLine = {
  linha_produto_id: string | null;
  percentual_ideal: number | null;
  quantidade_sugerida: number | null;
  tipo_item: string | null;
};

/** One entry for each line in use, with what is stored of it. */
export const lineEntries = (lines: readonly { id: string }[], stored: readonly StoredLine[]): LineEntry[] =>
  lines.map(({ id }) => {
    // The lines lead, not the rows: a row for a line outside the list is dropped, and of two rows
    // for one line the first wins.
    const row = stored.find(({ linha_produto_id }) => linha_produto_id === id);
    // With ?? a stored 0 is kept and just null or a missing row takes the default. The kind uses
    // ||, so an empty string becomes COMPLEMENTAR as well.
    return {
      linha_produto_id: id,
      percentual_ideal: row?.percentual_ideal ?? 0,
      quantidade_sugerida: row?.quantidade_sugerida ?? 1,
      tipo_item: row?.tipo_item || 'COMPLEMENTAR',
    };
  });

/** All of it is spread over the lines, or nothing is said about them. */
export const sumOfShares = (entries: readonly LineEntry[]) => {
  // Starting from 0 lets an empty list give a total of 0, which counts as valid.
  const total = entries.reduce((sum, { percentual_ideal }) => sum + percentual_ideal, 0);
  // The match is exact: 40 + 35 + 25 passes, while 40 + 35 gives 75 and does not.
  return { total, isValid: total === 100 || total === 0 };
};

export type EngineSettings = {
  limite_sugestoes: number;
  periodo_analise_dias: number;
  modo: string;
  peso_historico: number;
  peso_similares: number;
  peso_cross_sell: number;
  dias_sem_compra_alerta: number;
  ativo: boolean;
  percentual_acrescimo_volume: number;
  usar_ticket_medio: boolean;
  quantidade_minima_sugestao: number;
};

/**
 * The three weights add up to 100 here (40 + 30 + 30).
 */
export const usualEngineSettings: EngineSettings = {
  limite_sugestoes: 10,
  periodo_analise_dias: 90,
  modo: 'hibrido',
  peso_historico: 40,
  peso_similares: 30,
  peso_cross_sell: 30,
  dias_sem_compra_alerta: 30,
  ativo: true,
  percentual_acrescimo_volume: 10,
  usar_ticket_medio: false,
  quantidade_minima_sugestao: 1,
};

/**
 * The whenEmpty values 10, 90 and 30 repeat those of usualEngineSettings; change them together, or
 * a cleared field and a fresh form will disagree.
 */
export const engineFields: readonly RecordField<EngineSettings>[] = [
  {
    name: 'ativo',
    label: 'Sugestões Ativas',
    description: 'Habilitar sugestões de mix para este tipo de cliente',
    kind: 'switch',
  },
  {
    name: 'modo',
    label: 'Modo de Sugestão',
    description: 'O modo híbrido combina produtos configurados manualmente com análise de histórico',
    kind: 'choice',
    options: [
      { value: 'regras', label: 'Apenas Regras (produtos configurados)' },
      { value: 'dados', label: 'Apenas Dados (histórico e padrões)' },
      { value: 'hibrido', label: 'Híbrido (regras + dados)' },
    ],
  },
  {
    name: 'limite_sugestoes',
    label: 'Limite de Sugestões',
    description: 'Máximo de produtos sugeridos por pedido',
    kind: 'whole',
    min: 1,
    max: 50,
    whenEmpty: 10,
    half: true,
  },
  {
    name: 'periodo_analise_dias',
    label: 'Período de Análise (dias)',
    description: 'Histórico considerado para análise',
    kind: 'whole',
    min: 7,
    max: 365,
    whenEmpty: 90,
    half: true,
  },
  {
    name: 'dias_sem_compra_alerta',
    label: 'Alerta de Reativação (dias sem compra)',
    description: 'Sugerir produtos não comprados há X dias',
    kind: 'whole',
    min: 1,
    max: 365,
    whenEmpty: 30,
  },
];

export const upSellFields: readonly RecordField<EngineSettings>[] = [
  {
    name: 'quantidade_minima_sugestao',
    label: 'Quantidade Mínima',
    description: 'Quantidade quando não há histórico',
    kind: 'whole',
    min: 1,
    max: 100,
    whenEmpty: 1,
  },
  {
    name: 'usar_ticket_medio',
    label: 'Considerar Ticket Médio',
    description: 'Ajustar quantidades proporcionalmente ao valor médio dos pedidos',
    kind: 'switch',
  },
];

/**
 * as const keeps the names as literal types, so they can index EngineSettings and give a number.
 */
export const engineWeights = [
  { name: 'peso_historico', label: 'Histórico Individual' },
  { name: 'peso_similares', label: 'Clientes Similares' },
  { name: 'peso_cross_sell', label: 'Cross-Sell' },
] as const;
