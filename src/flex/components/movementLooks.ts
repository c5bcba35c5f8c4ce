/*
 * Holds the words, tones and icons by which FLEX movements are shown. There are two sets: one for
 * the movement list, keyed by the types a user account knows, and one for the statement, which
 * also knows the order types. The Record types make the compiler ask for an entry in each table
 * when a type is added.
 */
import {
  IconAdjustments,
  IconArrowDownLeft,
  IconArrowRight,
  IconArrowUpRight,
  IconRotate,
  IconTrendingUp,
  type TablerIcon,
} from '@tabler/icons-react';
import type { Tone } from '@/kit/marks/tones';
import type { FlexUserType } from '../rules/movementView';

export const flexUserTypeLabels: Record<FlexUserType, string> = {
  CREDIT_SHARE: 'Crédito Recebido',
  TRANSFER_IN: 'Transferência Recebida',
  TRANSFER_OUT: 'Transferência Enviada',
  MONTH_RESET: 'Zeramento Mensal',
  MONTH_CARRYOVER: 'Transporte de Saldo',
  ADJUSTMENT: 'Ajuste Manual',
};

/**
 * Not interchangeable with the statement's tones: an adjustment is 'warning' here and 'neutral'
 * there, a carryover 'purple' here and 'accent' there.
 */
export const flexUserTypeTones: Record<FlexUserType, Tone> = {
  CREDIT_SHARE: 'success',
  TRANSFER_IN: 'info',
  TRANSFER_OUT: 'orange',
  MONTH_RESET: 'neutral',
  MONTH_CARRYOVER: 'purple',
  ADJUSTMENT: 'warning',
};

/**
 * Components, not elements, so that the place of use sets the size.
 */
export const flexUserTypeIcons: Record<FlexUserType, TablerIcon> = {
  CREDIT_SHARE: IconTrendingUp,
  TRANSFER_IN: IconArrowDownLeft,
  TRANSFER_OUT: IconArrowUpRight,
  MONTH_RESET: IconRotate,
  MONTH_CARRYOVER: IconArrowRight,
  ADJUSTMENT: IconAdjustments,
};

/**
 * Adds the three types that come from orders to those of a user account.
 */
type StatementType = FlexUserType | 'CREDIT' | 'DEBIT' | 'REVERSAL';

/** The words of the statement: what stands in the mark, and what describes a movement that says nothing itself. */
export const statementLooks: Record<StatementType, { label: string; tone: Tone; description: string }> = {
  CREDIT: { label: 'Crédito', tone: 'success', description: 'Venda acima da tabela' },
  DEBIT: { label: 'Débito', tone: 'danger', description: 'Desconto concedido' },
  REVERSAL: { label: 'Estorno', tone: 'warning', description: 'Estorno de pedido' },
  ADJUSTMENT: { label: 'Ajuste', tone: 'neutral', description: 'Ajuste manual' },
  CREDIT_SHARE: { label: 'Crédito', tone: 'success', description: 'Crédito recebido' },
  TRANSFER_IN: { label: 'Transferência Recebida', tone: 'info', description: 'Transferência recebida' },
  TRANSFER_OUT: { label: 'Transferência Enviada', tone: 'orange', description: 'Transferência enviada' },
  MONTH_RESET: { label: 'Zeramento', tone: 'neutral', description: 'Zeramento mensal' },
  MONTH_CARRYOVER: { label: 'Transporte', tone: 'accent', description: 'Transporte de saldo' },
};

/**
 * A plain list, so the compiler won't notice a type left out: a new one must be added by hand.
 * CREDIT_SHARE is named "Crédito FLEX" because its statement label, "Crédito", is also that of
 * CREDIT and the two choices would look alike.
 */
export const statementFilters: readonly { value: StatementType; label: string }[] = [
  { value: 'CREDIT', label: 'Crédito' },
  { value: 'DEBIT', label: 'Débito' },
  { value: 'REVERSAL', label: 'Estorno' },
  { value: 'ADJUSTMENT', label: 'Ajuste' },
  { value: 'CREDIT_SHARE', label: 'Crédito FLEX' },
  { value: 'TRANSFER_IN', label: 'Transferência Recebida' },
  { value: 'TRANSFER_OUT', label: 'Transferência Enviada' },
  { value: 'MONTH_CARRYOVER', label: 'Transporte' },
  { value: 'MONTH_RESET', label: 'Zeramento' },
];

/**
 * The || lets an empty description fall back to the standard words as well, which ?? would not do.
 */
export const shownDescription = ({
  transaction_type,
  description,
}: {
  transaction_type: FlexUserType;
  description: string | null;
}) => description || statementLooks[transaction_type].description;
