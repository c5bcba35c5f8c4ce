/*
 * Two write hooks that have backend functions generate leads, one from an object of criteria and
 * one from a written sentence, and unwrap the list from the answer. Their changes are empty
 * because no table is written here.
 */
import { callFunction } from '@/backend/callFunction';
import { useWrite } from '@/backend/useWrite';
import { countOf } from '@/shared/text';
import type { GeneratedLead } from '../rules/generation';

type Answer = { leads: GeneratedLead[] };

/** Asks the backend for leads; none is stored yet. */
export const useGenerateLeads = () =>
  useWrite({
    write: async (request: object) => (await callFunction<Answer>('generate-leads', request)).leads,
    // An empty list is no failure: it is reported as a success with a text of its own.
    success: (leads) =>
      leads.length > 0
        ? `${countOf(leads.length, 'lead gerado', 'leads gerados')}!`
        : 'Nenhum lead encontrado com os critérios selecionados.',
    failure: 'Erro ao gerar leads',
    changes: [],
  });

export const useGenerateLeadsByText = () =>
  useWrite({
    write: async (request: { prompt: string; limite_resultados: number }) =>
      (await callFunction<Answer>('generate-leads-ai', request)).leads,
    success: (leads) =>
      leads.length > 0
        ? `${countOf(leads.length, 'lead gerado', 'leads gerados')} com IA!`
        : 'Nenhum lead encontrado com os critérios informados.',
    failure: 'Erro ao gerar leads',
    changes: [],
  });
