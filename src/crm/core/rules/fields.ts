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

/** Digits with the country's code in front; empty when there is no digit. */
export function normalizeCrmPhone(text: string): string {
  if (text.trim() === NO_PHONE) return NO_PHONE;
  const digits = text.replace(/\D/g, '');
  return digits === '' || digits.startsWith('55') ? digits : `55${digits}`;
}
