/*
 * Calls the AI functions for tickets and wraps each in a write hook. They share one caller that
 * shows the failure notice itself, which is why the hooks pass `failure: null`. They change no
 * table, so `changes` is empty.
 */
import { FunctionsHttpError } from '@supabase/supabase-js';
import { callFunction } from '@/backend/callFunction';
import { useWrite } from '@/backend/useWrite';
import { explainFailure } from '@/shared/errors';
import { type AiFailure, describeAiFailure, describeAnalysisFailure } from '../rules/tickets';
import { tellFailure } from './chamadoWrites';

/**
 * Undefined when the cause is not an HTTP answer, such as a lost connection.
 */
const httpStatusOf = ({ cause }: Error) =>
  cause instanceof FunctionsHttpError ? (cause.context as Response).status : undefined;

/**
 * `describe` turns the error text and the HTTP status into the notice, so each function can word
 * its own failures.
 */
async function askAi<Answer>(
  name: string,
  body: object,
  describe: (text: string, status: number | undefined) => AiFailure,
): Promise<Answer> {
  try {
    return await callFunction<Answer>(name, body);
  } catch (error) {
    const failure = error as Error;
    tellFailure(describe(explainFailure(failure), httpStatusOf(failure)));
    // Thrown on so that the caller's success handler doesn't run with a missing answer.
    throw failure;
  }
}

type Classification = { setor_sugerido: string; prioridade_sugerida: string; justificativa: string };

export const useChamadoAiClassify = () =>
  useWrite({
    write: (ticket: { titulo: string; descricao: string }) =>
      askAi<Classification>('chamado-ai-classify', ticket, describeAiFailure),
    changes: [],
    failure: null,
  });

export const useChamadoAiResume = () =>
  useWrite({
    // An answer without the field becomes '', and the dialog then shows no summary.
    write: async (ticket: { chamado_id: string }) =>
      (await askAi<{ resumo?: string }>('chamado-ai-resume', ticket, describeAiFailure)).resumo ?? '',
    changes: [],
    failure: null,
  });

export const useChamadoAiSugerirResposta = () =>
  useWrite({
    // An answer without the field becomes '', which the dialog ignores in order to keep the draft.
    write: async (ticket: { chamado_id: string }) =>
      (await askAi<{ sugestao?: string }>('chamado-ai-sugerir-resposta', ticket, describeAiFailure))
        .sugestao ?? '',
    changes: [],
    failure: null,
  });

export type CausaRaiz = { analise: string; recomendacoes: string[]; amostra: number };

export const useChamadoAiCausaRaiz = () =>
  useWrite({
    // Looks back 30 days unless told otherwise, and describes failures in its own way.
    write: ({ dias = 30 }: { dias?: number }) =>
      askAi<CausaRaiz>('chamado-ai-causa-raiz', { dias }, describeAnalysisFailure),
    changes: [],
    failure: null,
  });
