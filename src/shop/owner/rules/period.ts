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

export const storedPeriod = ({ data_inicio, data_fim }: Days): Days => ({
  data_inicio: data_inicio && dayOf(data_inicio),
  data_fim: data_fim && dayOf(data_fim),
});
