/** The calendar day in Brazil, wherever the device is: the backend judges by it what holds today. */
export const brazilianToday = (now = new Date()) =>
  now.toLocaleDateString('sv-SE', { timeZone: 'America/Sao_Paulo' });

export type Validity = {
  ativo?: boolean | null;
  data_inicio?: string | null;
  data_fim?: string | null;
};

/** Switched on and inside its dates, both ends included; a missing date is an open end. */
export function isAtivoNaData(row: Validity, today = brazilianToday()): boolean {
  if (row.ativo === false) return false;
  if (row.data_inicio && row.data_inicio > today) return false;
  return !(row.data_fim && row.data_fim < today);
}

export type ValidityPhase = 'expirado' | 'agendado' | 'vigente' | 'permanente';

/** Where today lies in the dates alone, whether switched on or not. */
export function validityPhase({ data_inicio, data_fim }: Validity, today: string): ValidityPhase {
  if (!data_inicio && !data_fim) return 'permanente';
  if (data_fim && data_fim < today) return 'expirado';
  return data_inicio && data_inicio > today ? 'agendado' : 'vigente';
}
