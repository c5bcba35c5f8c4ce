import type { AnswerValue, Question } from '../rules/questionnaire';

export type AnswerFieldProps = {
  question: Question;
  agendaId: string;
  value: AnswerValue;
  onChange: (value: AnswerValue) => void;
  disabled?: boolean;
};

/** For photos and signatures, which answer the address of what they stored. */
export type StoredFieldProps = {
  label: string;
  agendaId: string;
  value: string | null;
  onChange: (address: string | null) => void;
  disabled?: boolean;
};
