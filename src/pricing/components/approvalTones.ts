/**
 * Gives a request's status its tone, with danger as the fallback.
 */
const tones: Record<string, string> = { APROVADO: 'info', PENDENTE: 'neutral' };

export const requestTone = (status: string) => tones[status] ?? 'danger';
