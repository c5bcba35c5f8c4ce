/*
 * Defines the smart order settings, their usual values, the presets that set several at once, and
 * the form fields for editing them. A preset carries part of the settings, so its values have to
 * be laid over a complete set. The field lists are split by topic, and two of them are functions
 * because the fields they offer depend on a current setting: the history mode and the NBO switch.
 * Limits and empty values live in the fields, not in the type.
 */
import type { RecordField } from '@/shared/recordForm';

/**
 * The modes and the preset are plain strings, so the compiler does not catch a misspelt value;
 * they have to agree with the ids and option values below.
 */
export type SmartOrderSettings = {
  preset: string;
  modo_historico: string;
  num_pedidos_historico: number;
  dias_historico: number;
  peso_recencia: boolean;
  percentual_estoque_seguranca: number;
  arredondar_embalagem: boolean;
  tratamento_sem_historico: string;
  lead_time_padrao: number;
  nbo_habilitado: boolean;
  nbo_cross_sell: boolean;
  nbo_upsell: boolean;
  nbo_combos: boolean;
  exigir_motivo_override: boolean;
};

/**
 * The preset named here is balanced, and the five values that preset carries are the same as
 * these. Changing one side alone would make the defaults differ from the preset they claim.
 */
export const usualSmartOrderSettings: SmartOrderSettings = {
  preset: 'balanced',
  modo_historico: 'pedidos',
  num_pedidos_historico: 5,
  dias_historico: 90,
  peso_recencia: false,
  percentual_estoque_seguranca: 10,
  arredondar_embalagem: true,
  tratamento_sem_historico: 'mix_ideal',
  lead_time_padrao: 2,
  nbo_habilitado: true,
  nbo_cross_sell: true,
  nbo_upsell: true,
  nbo_combos: true,
  exigir_motivo_override: false,
};

/**
 * id is what the preset setting refers to. values is partial: a setting it leaves out is one the
 * preset has no say in.
 */
type Preset = {
  id: string;
  label: string;
  description: string;
  tone: 'info' | 'success' | 'orange';
  values: Partial<SmartOrderSettings>;
};

/**
 * From first to last the history grows (3, 5, 10 orders; 60, 90, 180 days) while the safety stock
 * shrinks (20, 10, 5 percent). The first two set nbo_habilitado alone; the last also sets the
 * three switches under it. modo_historico is in none of them, which is why both the order count
 * and the days are given.
 */
export const smartOrderPresets: readonly Preset[] = [
  {
    id: 'conservative',
    label: 'Conservador',
    description: 'Sugestões mais seguras, baseadas em histórico curto',
    tone: 'info',
    values: {
      num_pedidos_historico: 3,
      dias_historico: 60,
      percentual_estoque_seguranca: 20,
      tratamento_sem_historico: 'ocultar',
      nbo_habilitado: false,
    },
  },
  {
    id: 'balanced',
    label: 'Balanceado',
    description: 'Equilíbrio entre segurança e oportunidades',
    tone: 'success',
    values: {
      num_pedidos_historico: 5,
      dias_historico: 90,
      percentual_estoque_seguranca: 10,
      tratamento_sem_historico: 'mix_ideal',
      nbo_habilitado: true,
    },
  },
  {
    id: 'aggressive',
    label: 'Agressivo',
    description: 'Maximiza sugestões e oportunidades de venda',
    tone: 'orange',
    values: {
      num_pedidos_historico: 10,
      dias_historico: 180,
      percentual_estoque_seguranca: 5,
      tratamento_sem_historico: 'mostrar_zero',
      nbo_habilitado: true,
      nbo_cross_sell: true,
      nbo_upsell: true,
      nbo_combos: true,
    },
  },
];

type Fields = readonly RecordField<SmartOrderSettings>[];

/**
 * Just 'dias' brings up the days field; another mode, such as the usual 'pedidos', gets the number
 * of orders. The recency switch follows in both cases.
 */
export const historyFields = (mode: string): Fields => [
  mode === 'dias'
    ? {
        name: 'dias_historico',
        label: 'Período de análise (dias)',
        description: 'Pedidos dos últimos N dias serão analisados',
        kind: 'whole',
        min: 7,
        max: 365,
        whenEmpty: 90,
      }
    : {
        name: 'num_pedidos_historico',
        label: 'Número de pedidos para análise',
        description: 'Os últimos N pedidos serão usados para calcular o consumo médio',
        kind: 'whole',
        min: 1,
        max: 20,
        whenEmpty: 5,
      },
  {
    name: 'peso_recencia',
    label: 'Peso por Recência',
    description: 'Pedidos mais recentes têm peso maior no cálculo',
    kind: 'switch',
  },
];

/**
 * Zero is allowed for the safety stock and the lead time, and differs from an empty field, which
 * gives 10 and 2. The choices for products without history are the same three values that the
 * presets use.
 */
export const stockFields: Fields = [
  {
    name: 'percentual_estoque_seguranca',
    label: 'Estoque de Segurança (%)',
    description: 'Percentual adicionado à necessidade calculada para evitar ruptura',
    kind: 'decimal',
    min: 0,
    max: 50,
    whenEmpty: 10,
    half: true,
  },
  {
    name: 'lead_time_padrao',
    label: 'Lead Time Padrão (dias)',
    description: 'Dias entre o pedido e a entrega (usado quando não definido no cliente)',
    kind: 'whole',
    min: 0,
    max: 30,
    whenEmpty: 2,
    half: true,
  },
  {
    name: 'arredondar_embalagem',
    label: 'Arredondar para Embalagem',
    description: 'Ajusta quantidades para múltiplos da embalagem',
    kind: 'switch',
  },
  {
    name: 'tratamento_sem_historico',
    label: 'Produtos sem Histórico',
    description: 'Como tratar produtos que o cliente nunca comprou',
    kind: 'choice',
    options: [
      { value: 'ocultar', label: 'Ocultar da lista' },
      { value: 'mostrar_zero', label: 'Mostrar com quantidade 0' },
      { value: 'mix_ideal', label: 'Sugerir via Mix Ideal' },
    ],
  },
];

/**
 * While NBO is off, the list holds its main switch alone. The three others are merely left out of
 * the form; nothing here resets their values. satisfies checks them as Fields inside the spread,
 * where kind could otherwise widen to string.
 */
export const nboFields = (isOn: boolean): Fields => [
  {
    name: 'nbo_habilitado',
    label: 'Ativar NBO',
    description: 'Exibir sugestões de cross-sell e upsell',
    kind: 'switch',
  },
  ...(isOn
    ? ([
        {
          name: 'nbo_cross_sell',
          label: 'Cross-Sell',
          description: '"Clientes que compram X também compram Y"',
          kind: 'switch',
        },
        {
          name: 'nbo_upsell',
          label: 'Upsell',
          description: 'Sugerir embalagens maiores ou versões premium',
          kind: 'switch',
        },
        {
          name: 'nbo_combos',
          label: 'Combos/Bundles',
          description: 'Sugerir combos promocionais ativos',
          kind: 'switch',
        },
      ] satisfies Fields)
    : []),
];

/**
 * A list of one, so it can be used like the other groups of fields.
 */
export const advancedFields: Fields = [
  {
    name: 'exigir_motivo_override',
    label: 'Exigir Motivo de Override',
    description: 'Vendedor deve informar motivo ao alterar quantidade sugerida',
    kind: 'switch',
  },
];
