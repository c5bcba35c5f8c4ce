/*
 * Describes the two amounts of a goal as form fields, both required and above zero; `satisfies`
 * ties each name to a column of `Amounts`.
 */
import type { RecordField } from '@/shared/recordForm';

type Amounts = { valor_meta: number | null; quantidade_meta: number | null };

const ABOVE_ZERO = 'Informe um valor maior que zero';

export const revenueField = {
  name: 'valor_meta',
  label: 'Valor da Meta (R$)',
  kind: 'money',
  required: true,
  min: 0.01,
  rangeText: ABOVE_ZERO,
} satisfies RecordField<Pick<Amounts, 'valor_meta'>>;

/**
 * Pieces are whole, so the least is 1, where money starts at 0.01.
 */
export const quantityField = {
  name: 'quantidade_meta',
  label: 'Quantidade Meta',
  kind: 'whole',
  required: true,
  min: 1,
  placeholder: 'Ex: 500',
  rangeText: ABOVE_ZERO,
} satisfies RecordField<Pick<Amounts, 'quantidade_meta'>>;
