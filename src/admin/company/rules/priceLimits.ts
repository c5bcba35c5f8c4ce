/*
 * Holds the usual price limits and the form fields that edit them. The fields are exported singly,
 * so a page can place each in its own section, and together, so one form can handle them all.
 */
import type { RecordField } from '@/shared/recordForm';

/**
 * The casts let a number be null, as for an emptied field; without them the type would be plain
 * number.
 */
export const usualLimits = {
  limite_flexibilidade_preco: 10 as number | null,
  valor_minimo_pedido: 0 as number | null,
  prazo_minimo_entrega: 1 as number | null,
  validar_valor_minimo_parcela: false,
};
export type PriceLimits = typeof usualLimits;
type Field = RecordField<PriceLimits>;

/**
 * An emptied limit becomes 0, no leeway at all, and doesn't return to the usual 10. The step
 * allows halves such as 7.5.
 */
export const flexibilityField: Field = {
  name: 'limite_flexibilidade_preco',
  label: 'Limite de Flexibilidade de Preço',
  description:
    'Percentual máximo de desconto sobre o preço de tabela que o vendedor pode aplicar sem necessitar aprovação do coordenador.',
  kind: 'percent',
  min: 0,
  max: 100,
  step: 0.5,
  whenEmpty: 0,
};
export const minimumOrderField: Field = {
  name: 'valor_minimo_pedido',
  label: 'Valor Mínimo',
  description:
    'Valor mínimo obrigatório para finalizar um pedido. Se definido como 0, não há restrição de valor mínimo.',
  kind: 'money',
  min: 0,
  whenEmpty: 0,
};
/**
 * The usual value, the minimum and whenEmpty are all 1 here and need to agree: a whenEmpty of 0
 * would fall below the minimum.
 */
export const deliveryField: Field = {
  name: 'prazo_minimo_entrega',
  label: 'Prazo Mínimo de Entrega',
  description:
    'Número de dias úteis mínimos para a data de entrega do pedido (D+X). A data de entrega será preenchida automaticamente, pulando finais de semana.',
  kind: 'whole',
  min: 1,
  max: 30,
  whenEmpty: 1,
};
export const instalmentField: Field = {
  name: 'validar_valor_minimo_parcela',
  label: 'Validar Valor Mínimo por Parcela',
  description:
    'Ao salvar um pedido, o sistema validará se o valor de cada parcela atinge o valor mínimo definido na condição de pagamento selecionada.',
  kind: 'switch',
};
export const priceLimitFields = [flexibilityField, minimumOrderField, deliveryField, instalmentField];
