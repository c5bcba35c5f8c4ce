/*
 * Sends a typed sentence and a cut-down copy of the customers to a backend function, and brings
 * back the ids it picked with its explanation. Errors of the call are not caught here.
 */
import { callFunction } from '@/backend/callFunction';
import type { ClienteRoteiro } from '../rules/plan';

export type AiFilter = { ids: string[]; explanation: string };

/** Finds customers by a sentence in plain words. */
export async function filterByAi(query: string, clientes: readonly ClienteRoteiro[]): Promise<AiFilter> {
  const answer = await callFunction<{ client_ids?: string[]; explanation?: string }>('filter-clients-ai', {
    query,
    clients: clientes.map((cliente) => ({
      id: cliente.id,
      nome_fantasia: cliente.nome_fantasia,
      razao_social: cliente.razao_social,
      cidade: cliente.cidade,
      uf: cliente.uf,
      frequencia_atendimento: cliente.frequencia_atendimento,
      latitude: cliente.latitude,
      longitude: cliente.longitude,
      dias_atendimento: cliente.dias_atendimento,
    })),
  });
  // Both fields may be missing in the answer: no ids become an empty list, which picks nobody.
  return { ids: answer.client_ids ?? [], explanation: answer.explanation ?? '' };
}
