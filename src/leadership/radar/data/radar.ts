/*
 * Reads the sums behind the two radars through one database function each and lets the pure rules
 * turn them into exceptions. The limits and spans that the database needs are sent from the rules'
 * own constants, so that both sides work with the same figures. useTeamFigures supplies the
 * sellers' ids and takes the rule as select.
 */
import { dataOrThrow, supabase } from '@/backend/client';
import { addDays, todayKey } from '@/shared/dates';
import { deviceZone, useTeamFigures } from '../../frame/data/teamFigures';
import { dayAfter, monthAround } from '../../frame/rules/month';
import { RADAR_STATUSES } from '../rules/exceptions';
import {
  EARLIEST_LATE_VISIT,
  type GeneralSums,
  generalRadar,
  USUAL_FREQUENCY,
  USUAL_ORDER_DAYS,
} from '../rules/generalRadar';
import { MIX_DAYS, type MixSums, mixRadar } from '../rules/mixRadar';

/** The days of the month that are over against as many of the last one. */
export function useExceptionRadar() {
  // Taken once and used for the key, the request and the answer, so that a new day gets its own
  // entry in the cache.
  const hoje = todayKey();
  const { primeiro, ultimo } = monthAround(hoje);
  return useTeamFigures({
    queryKey: ['radar-excecoes', primeiro, hoje],
    reads: ['clientes', 'clientes_vendedores', 'itens_pedido', 'pedidos', 'roteiros_visita', 'vendedores'],
    read: async (vendedorIds) => {
      const answer = await supabase.rpc('get_radar_excecoes', {
        p_vendedores: vendedorIds,
        p_anterior: monthAround(hoje, -1).primeiro,
        p_inicio: primeiro,
        p_antes: dayAfter(ultimo),
        p_desde: addDays(hoje, -USUAL_ORDER_DAYS),
        p_hoje: hoje,
        p_frequencia: USUAL_FREQUENCY,
        p_folga: EARLIEST_LATE_VISIT,
        p_status: RADAR_STATUSES,
        p_fuso: deviceZone(),
      });
      // The rules count days up to hoje, which the answer lacks; adding the day of the request
      // keeps the two in step. The cast checks nothing: the database function must keep to the
      // shape of GeneralSums.
      return { ...(dataOrThrow(answer) as unknown as Omit<GeneralSums, 'hoje'>), hoje };
    },
    select: generalRadar,
    none: { vendedores: [], clientes: [], hoje },
    keptOnDevice: false,
  });
}

/**
 * Has the shape of a real answer, from which mixRadar would make an empty list and zero counts.
 */
const noMix: MixSums = { vendedores: [], clientes: [], linhas: {}, estrategicos: [] };

/**
 * Looks at a sliding span instead of a calendar month: on 31 March p_inicio is 1 March, MIX_DAYS
 * earlier, and p_antes is the day after today.
 */
export function useMixExceptions() {
  const hoje = todayKey();
  return useTeamFigures({
    queryKey: ['mix-excecoes', hoje],
    reads: [
      'clientes',
      'clientes_vendedores',
      'itens_pedido',
      'linhas_produto',
      'mix_ideal_tipo_cliente',
      'pedido_mix_score',
      'pedidos',
      'produtos',
      'vendedores',
    ],
    read: async (vendedorIds) =>
      dataOrThrow(
        await supabase.rpc('get_radar_mix', {
          p_vendedores: vendedorIds,
          p_inicio: addDays(hoje, -MIX_DAYS),
          p_antes: dayAfter(hoje),
          p_status: RADAR_STATUSES,
          p_fuso: deviceZone(),
        }),
      ) as unknown as MixSums,
    select: mixRadar,
    none: noMix,
    keptOnDevice: false,
  });
}
