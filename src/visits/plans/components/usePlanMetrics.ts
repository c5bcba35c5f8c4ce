/*
 * Measures the travel of the planned days, sums it up by week and hands one week's totals to the
 * editor, which saves them with the plan. The full breakdown stays here for display, tied to the
 * selections it was measured for.
 */
import { useState } from 'react';
import { useEmpresaConfig } from '@/access/data/companySettings';
import { useTenantId } from '@/access/data/TenantProvider';
import { notice } from '@/shared/notices';
import { countOf } from '@/shared/text';
import type { SemanaDoPlano } from '@/visits/rules/schedule';
import { measureDays } from '../data/travel';
import type { SelecaoDiasCliente } from '../rules/selections';
import {
  daysToMeasure,
  type PlanWeek,
  placedStops,
  type RoteiroSemanaMetricas,
  weekMetrics,
} from '../rules/weekMetrics';
import type { PlanEditor } from './usePlanEditor';

/**
 * `of` is compared by identity, so any new selections object marks the breakdown as outdated.
 */
type Breakdown = { weeks: RoteiroSemanaMetricas[]; of: readonly SelecaoDiasCliente[] };

/** Distance and time of each week. The plan keeps those of the week that is shown, once all its days are known. */
export function usePlanMetrics(editor: PlanEditor, viewedWeek: SemanaDoPlano) {
  const tenantId = useTenantId();
  const visitMinutes = useEmpresaConfig().data?.tempo_medio_visita_minutos || 30;
  const [isRunning, setIsRunning] = useState(false);
  const [breakdown, setBreakdown] = useState<Breakdown | null>(null);
  const [week, setWeek] = useState<PlanWeek>(1);

  function show({ weeks, of }: Breakdown, shown: PlanWeek) {
    setWeek(shown);
    // For outdated figures only the displayed week changes; the plan's own metrics are left alone.
    if (of !== editor.selections) return;
    // Weeks count from 1 and the array from 0: week 3 is at index 2.
    const { totalKm, totalMin, isWhole } = weeks[shown - 1]!;
    // A week with an unmeasured day would give totals that are too low, so null is stored in its
    // place.
    editor.setMetrics(isWhole ? { distanciaKm: totalKm, tempoMinutos: totalMin } : null);
  }

  async function calcularKmRoteiro() {
    const stops = placedStops(editor.selections, editor.clientesById);
    if (stops.length < 2) return notice.error('Adicione ao menos 2 clientes com coordenadas');
    setIsRunning(true);
    try {
      const measured = await measureDays(daysToMeasure(stops, editor.base), tenantId);
      const weeks = weekMetrics(measured, visitMinutes);
      const fresh = { weeks, of: editor.selections };
      setBreakdown(fresh);
      // With all weeks in view (0), week 1 is taken.
      show(fresh, viewedWeek || 1);
      // Days that could not be measured do not discard the rest: the breakdown is already shown
      // when the notice counts them.
      const unknown = measured.filter(({ travel }) => travel === null).length;
      if (unknown === 0) notice.success('KM calculado para todas as semanas');
      else
        notice.error(
          `Não foi possível medir ${countOf(unknown, 'dia', 'dias')}. O roteiro só guarda semanas completas.`,
        );
    } finally {
      setIsRunning(false);
    }
  }

  return {
    isRunning,
    calcularKmRoteiro,
    weeks: breakdown?.weeks ?? null,
    isOutdated: breakdown !== null && breakdown.of !== editor.selections,
    week,
    // Does nothing before the first calculation.
    showWeek: (shown: PlanWeek) => breakdown && show(breakdown, shown),
  };
}

export type ShownPlanMetrics = ReturnType<typeof usePlanMetrics>;
