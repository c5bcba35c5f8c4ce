import { withoutAccents } from '@/shared/text';
/** Upper case without accents, every run of blanks as one. */
export const normalizeTextoUpper = (text: string | null | undefined) =>
  withoutAccents(text ?? '')
    .toUpperCase()
    .replace(/\s+/g, ' ')
    .trim();

/** The only conditions that a customer with overdue titles gets. */
export const isCondicaoAntecipada = (descricao: string | null | undefined) =>
  /ANTECIPAD|A VISTA/.test(normalizeTextoUpper(descricao));
