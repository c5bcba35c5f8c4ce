import { storedUserId } from '@/backend/client';
import type { AnswerDraft } from '@/leadership/questionnaires/rules/questionnaire';
import { companyText } from '@/shared/enteredCompany';
import { parseJsonLeniently } from '@/shared/json';

type KeptAnswers = { drafts: AnswerDraft[]; notes: string; signature?: string | null };

const keyOf = (appointmentId: string) => `atendimento:${storedUserId()}:${appointmentId}`;

/** What was typed in an attendance and has not been saved: without a signal it can't be, and the app may be closed. */
export const readKeptAnswers = (appointmentId: string) =>
  parseJsonLeniently<KeptAnswers>(companyText.read(keyOf(appointmentId)));

export const keepAnswers = (appointmentId: string, answers: KeptAnswers) =>
  void companyText.write(keyOf(appointmentId), JSON.stringify(answers));

export const forgetAnswers = (appointmentId: string) => companyText.remove(keyOf(appointmentId));
