import { isEmail } from '@/access/people/rules/vendedorForm';
import type { Json } from '@/backend/types';

export const emailFault = (text: string) => (isEmail(text) ? null : 'E-mail inválido');

/** A column takes no value where a form holds an empty text. */
export const emptiedToNull = <Values extends { [name: string]: Json | undefined }>(values: Values) =>
  Object.fromEntries(
    Object.entries(values).map(([name, value]) => [
      name,
      typeof value === 'string' ? value.trim() || null : value,
    ]),
  ) as { [Name in keyof Values]: Values[Name] | null };

/** Only addresses of the web are opened; whatever else people typed is shown as text. */
export const webAddress = (text: string | null | undefined): string | null =>
  text && /^https?:\/\/\S+$/i.test(text.trim()) ? text.trim() : null;

/** Stands for the number of a customer who has none. */
export const NO_PHONE = 'sem-telefone';

/** The number to read and to write to; null where the placeholder stands. */
export const realPhone = (phone: string | null | undefined) => (phone && phone !== NO_PHONE ? phone : null);

/**
 * One way to write a number, however it was typed: digits with the country's code, and the ninth digit of mobiles.
 * 55 is also an area code, so up to eleven digits have no country's code yet. Empty when there is no digit. The
 * backend finds people by the same rule.
 */
export function normalizeCrmPhone(text: string): string {
  if (text.trim() === NO_PHONE) return NO_PHONE;
  const digits = text.replace(/\D/g, '');
  if (/^\s*\+(?!55)/.test(text)) return digits && `+${digits}`;
  const short = digits.replace(/^0+/, '');
  const national = short.length <= 11 ? short : digits.startsWith('55') ? digits.slice(2) : null;
  if (national === null) return digits;
  return national && `55${national.replace(/^([1-9]\d)([6-9]\d{7})$/, '$19$2')}`;
}

/** As people here read it; numbers of other countries stand as they are. */
export function formatCrmPhone(phone: string | null | undefined): string | null {
  const real = realPhone(phone);
  const parts = real && /^55(\d{2})(\d{4,5})(\d{4})$/.exec(normalizeCrmPhone(real));
  return parts ? `(${parts[1]}) ${parts[2]}-${parts[3]}` : (real ?? null);
}
