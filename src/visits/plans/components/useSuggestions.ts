/*
 * Drives the suggestion dialog in two steps. A request fills `result`, either from the algorithm
 * on the device or from the AI; applying then puts the chosen days into the editor and writes the
 * customers' schedules. The plan itself remains unsaved after that, while the schedules are
 * written at once.
 */
import { useState } from 'react';
import { useEmpresaConfig } from '@/access/data/companySettings';
import { useTenantId } from '@/access/data/TenantProvider';
import { useWrite } from '@/backend/useWrite';
import { explainFailure } from '@/shared/errors';
import { notice } from '@/shared/notices';
import { suggestByAi, suggestOnDevice, writeSchedules } from '../data/suggestions';
import type { RoteiroSugestao, SuggestionResult } from '../rules/localSuggestion';
import { scheduleUpdates } from '../rules/scheduleUpdates';
import type { PlanEditor } from './usePlanEditor';

export type SuggestionMode = 'algorithm' | 'ai';
export type SuggestionRequest = { incluirSabado: boolean; mode: SuggestionMode };
/**
 * While schedules are written, `percent` runs from 10 to 90; afterwards the whole object goes back
 * to null.
 */
export type ApplyProgress = { percent: number; text: string };

/** Asks for a better week, and makes the chosen part of it the plan. */
export function useSuggestions(editor: PlanEditor) {
  const { clientes, clientesById, vendedor, base } = editor;
  const config = useEmpresaConfig().data;
  const tenantId = useTenantId();
  const [open, setOpen] = useState(false);
  const [isLoading, setIsLoading] = useState(false);
  const [result, setResult] = useState<SuggestionResult | null>(null);
  const [progress, setProgress] = useState<ApplyProgress | null>(null);
  const write = useWrite({
    write: ({ suggestions }: { suggestions: readonly RoteiroSugestao[] }) => {
      const updates = scheduleUpdates(suggestions, clientesById);
      // With 20 updates, 5 done give 10 + 20 = 30 percent, and all 20 give 90.
      const tell = (done: number) =>
        setProgress({
          percent: 10 + Math.round((80 * done) / updates.length),
          text: `Atualizando agenda base (${done}/${updates.length})...`,
        });
      // With no updates the division would be 0 by 0 and the percentage NaN.
      if (updates.length > 0) tell(0);
      // Customers missing from the written set are returned as failed ids, so a partial failure
      // resolves normally and is reported by the caller.
      return writeSchedules(updates, tell).then((written) => ({
        written: written.size,
        failed: updates.filter(({ id }) => !written.has(id)).map(({ id }) => id),
      }));
    },
    changes: ['clientes'],
  });

  function openDialog() {
    if (clientes.length === 0) return notice.error('Selecione um vendedor com clientes');
    // Drops the previous answer, so the dialog does not reopen with suggestions for an earlier
    // state.
    setResult(null);
    setOpen(true);
  }

  // Company settings that are missing or 0 fall back to a day of 540 minutes, visits of 30 minutes
  // and 40 km/h. Only the algorithm uses them; the AI gets the customers, the salesperson's name
  // and the Saturday choice.
  async function solicitarSugestaoRoteiro({ incluirSabado, mode }: SuggestionRequest) {
    setIsLoading(true);
    setResult(null);
    try {
      const suggested =
        mode === 'algorithm'
          ? suggestOnDevice(clientes, {
              incluirSabado,
              base,
              dayMinutes: config?.jornada_diaria_minutos || 540,
              visitMinutes: config?.tempo_medio_visita_minutos || 30,
              speedKmh: config?.velocidade_media_kmh || 40,
            })
          : suggestByAi({
              clientes,
              salespersonName: vendedor?.nome ?? 'Vendedor',
              includeSaturday: incluirSabado,
              tenantId,
            });
      // Awaited inside the try so that a rejected request reaches the catch; `result` then stays
      // null.
      setResult(await suggested);
    } catch (error) {
      console.error('AI suggestion error:', error);
      notice.error(explainFailure(error) || 'Erro ao gerar sugestões');
    } finally {
      setIsLoading(false);
    }
  }

  async function aplicarSugestaoRoteiro(chosen: readonly RoteiroSugestao[]) {
    setProgress({ percent: 10, text: 'Aplicando seleções...' });
    // Replaces the whole selection, so customers who were not chosen lose their days in the plan,
    // and the editor drops its metrics. This precedes the write and stays in place even if the
    // write fails.
    editor.setSelections(chosen.map(({ clienteId, dias }) => ({ clienteId, dias })));
    try {
      const { written, failed } = await write.mutateAsync({ suggestions: chosen });
      if (failed.length > 0) {
        // Names at most three customers: with five failures the text ends in "e mais 2".
        const names = failed
          .slice(0, 3)
          .map((id) => clientesById.get(id)?.nome_fantasia || clientesById.get(id)?.razao_social);
        const others = failed.length > 3 ? ` e mais ${failed.length - 3}` : '';
        notice.error(`A agenda de ${failed.length} clientes não foi atualizada`, {
          description: `${names.join(', ')}${others}`,
        });
      }
      // Also reached after a partial failure: 10 chosen with 8 updates, one of them failed,
      // reports 10 applied and 7 schedules updated.
      notice.success(
        written > 0
          ? `${chosen.length} clientes aplicados (${written} agendas atualizadas)`
          : `${chosen.length} clientes aplicados ao roteiro`,
      );
      setOpen(false);
    } catch {
      // The notice has told it; the dialog stays for another try.
    } finally {
      setProgress(null);
    }
  }

  return {
    openDialog,
    dialog: {
      open,
      onOpenChange: setOpen,
      clientes: clientesById,
      isLoading,
      result,
      onRequestSuggestion: solicitarSugestaoRoteiro,
      onApply: aplicarSugestaoRoteiro,
      progress,
    },
  };
}
