/*
 * Draws a yes/no flag as a small pill; null counts as inactive.
 */
import { StatusPill } from './StatusPill';

export const ActivePill = ({ ativo }: { ativo: boolean | null }) => (
  <StatusPill size="sm" tone={ativo ? 'success' : 'neutral'} label={ativo ? 'Ativo' : 'Inativo'} />
);
