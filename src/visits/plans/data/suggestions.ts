/*
 * Gets a suggestion for visiting days in two ways, worked out on the device or asked of a backend
 * function, and brings both into the same `SuggestionResult`. Neither way stores anything.
 * `writeSchedules` does the storing, in groups and chunks, and answers which customers were really
 * written.
 */
import { callFunction } from '@/backend/callFunction';
import { supabase } from '@/backend/client';
import { changeRows } from '@/backend/rowWrites';
import { customerNameOf } from '@/customers/rules/customerNameOf';
import { fetchInChunks } from '@/shared/chunks';
import { groupBy } from '@/shared/groupBy';
import { agendaBaseDoCliente } from '@/visits/rules/schedule';
import {
  type RoteiroSugestao,
  type SuggestionOptions,
  type SuggestionResult,
  sugerirRoteirizacaoLocal,
} from '../rules/localSuggestion';
import type { ClienteRoteiro } from '../rules/plan';
import type { ScheduleUpdate } from '../rules/scheduleUpdates';
import { isPlanDay } from '../rules/selections';

/** The device's own suggestion, made beside the page. */
export async function suggestOnDevice(
  clientes: readonly ClienteRoteiro[],
  options: SuggestionOptions,
): Promise<SuggestionResult> {
  let worker: Worker | undefined;
  try {
    // Bundlers such as Vite find the worker's script by this literal form of `new URL`, so the
    // path must stay written out here.
    const started = new Worker(new URL('./suggestionWorker.ts', import.meta.url), { type: 'module' });
    worker = started;
    // The `await` is needed: without it `finally` would stop the worker before it answers, and a
    // rejection would pass by the `catch`.
    return await new Promise<SuggestionResult>((resolve, reject) => {
      started.onmessage = ({ data }) => resolve(data);
      // A script that cannot be loaded is reported by this event and not by the constructor;
      // rejecting leads both cases to the `catch`.
      started.onerror = reject;
      // Sent as one array, because the worker spreads it into the arguments of the same function
      // that the fallback calls.
      started.postMessage([clientes, options]);
    });
  } catch (error) {
    // Its script may be out of reach without a network; the page can do the same, with a pause.
    console.warn('A sugestão é calculada na própria página:', error);
    return sugerirRoteirizacaoLocal(clientes, options);
  } finally {
    worker?.terminate();
  }
}

/**
 * Id, days and reason may come under an English or a Portuguese name, so no field can be relied
 * on.
 */
type ToldSuggestion = {
  clientId?: string;
  clienteId?: string;
  days?: string[];
  dias?: string[];
  visit_week?: number | null;
  visit_fortnight?: number | null;
  suggested_frequency?: string | null;
  reason?: string;
  motivo?: string;
};

type Asked = {
  clientes: readonly ClienteRoteiro[];
  salespersonName: string;
  includeSaturday: boolean;
  tenantId: string | null;
};

export async function suggestByAi({ clientes, ...asked }: Asked): Promise<SuggestionResult> {
  const { suggestions = [], summary = '' } = await callFunction<{
    suggestions?: ToldSuggestion[];
    summary?: string;
  }>('suggest-route-schedule', {
    ...asked,
    clients: clientes.map((cliente) => {
      // Spread first below, so that the fields named after it win where the names are the same.
      const agenda = agendaBaseDoCliente(cliente);
      return {
        ...agenda,
        id: cliente.id,
        name: customerNameOf(cliente),
        latitude: cliente.latitude,
        longitude: cliente.longitude,
        city: cliente.cidade,
        visit_frequency: agenda.frequencia,
      };
    }),
  });
  // Of two names for a value the English one goes first. Days that a plan does not know are
  // dropped, and an empty frequency becomes null like a missing one.
  return {
    summary,
    suggestions: suggestions.map(
      (told): RoteiroSugestao => ({
        clienteId: told.clientId ?? told.clienteId ?? '',
        dias: (told.days ?? told.dias ?? []).filter(isPlanDay),
        visit_week: told.visit_week ?? null,
        visit_fortnight: told.visit_fortnight ?? null,
        frequenciaSugerida: told.suggested_frequency || null,
        motivo: told.reason ?? told.motivo ?? '',
      }),
    ),
  };
}

/** Customers who get the same schedule are written together. Answers the ids of those who have it now. */
export async function writeSchedules(
  updates: readonly ScheduleUpdate[],
  onProgress: (done: number) => void,
): Promise<ReadonlySet<string>> {
  const written = new Set<string>();
  let done = 0;
  // The text of the columns is the key. The same values in another property order would form a
  // group of their own, which costs a request but changes no result.
  const alike = groupBy(updates, ({ columns }) => JSON.stringify(columns));
  for (const group of alike.values()) {
    const [{ columns }] = group as [ScheduleUpdate];
    await fetchInChunks(
      group.map(({ id }) => id),
      async (ids) => {
        try {
          const rows = await changeRows(
            supabase.from('clientes').update(columns).in('id', ids).select('id'),
            'any',
          );
          // Only ids that the database gives back count as written, not those that were sent.
          for (const { id } of rows) written.add(id);
        } catch (error) {
          // The others may still go through; whoever is missing in the answer is told.
          console.error('Error updating client schedule:', error);
        }
        // Counts failed chunks too, as this is progress and not success: chunks of 100 and 40
        // report 100 and then 140, even if the first one failed.
        done += ids.length;
        onProgress(done);
        return [];
      },
    );
  }
  return written;
}
