/*
 * Converts a promotion's period between the days typed in a form and the moments that are stored,
 * with periodColumns for saving and withDays for filling the form.
 */
import { dayOf, endOfDay, startOfDay } from '../../rules/promotions';

type Days = { data_inicio: string | null; data_fim: string | null };

export const dateFields = [
  { name: 'data_inicio', label: 'Data início', kind: 'date', half: true },
  { name: 'data_fim', label: 'Data fim', kind: 'date', notBefore: 'data_inicio', half: true },
] as const;

/** Without a first day it begins now, without a last one it never ends. */
export const periodColumns = ({ data_inicio, data_fim }: Days, now = new Date()) => ({
  data_inicio: data_inicio ? startOfDay(data_inicio) : now.toISOString(),
  data_fim: data_fim && endOfDay(data_fim),
});

/**
 * Only the two dates are replaced; a null date stays null, so an open end remains open in the
 * form.
 */
export const withDays = <Stored extends Days>(stored: Stored): Stored => ({
  ...stored,
  data_inicio: stored.data_inicio && dayOf(stored.data_inicio),
  data_fim: stored.data_fim && dayOf(stored.data_fim),
});
