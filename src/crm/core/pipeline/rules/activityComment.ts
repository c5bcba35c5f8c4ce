/*
 * Holds the empty activity form and turns a filled one into the comment text, where an unknown
 * type appears as it is, a missing date as `Sem prazo`, and an empty description leaves no line.
 */
import { formatDate } from '@/shared/dates';
import { crmActivityTypeLabels } from '../../rules/vocabulary';

export const activityFormDefaults = { title: '', type: 'task', description: '', due_date: '' };
export type ActivityForm = typeof activityFormDefaults;

/** What stands among the deal's comments once the activity exists. */
export const activityComment = ({ title, type, description, due_date }: ActivityForm) =>
  [
    `📋 Atividade criada: ${title}`,
    '',
    `Tipo: ${type === 'email' ? 'E-mail' : (crmActivityTypeLabels[type] ?? type)}`,
    `Prazo: ${formatDate(due_date.slice(0, 10)) || 'Sem prazo'}`,
    ...(description ? [`Descrição: ${description}`] : []),
  ].join('\n');
