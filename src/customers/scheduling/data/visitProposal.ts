/*
 * Reads what the proposal of a visit day needs: the customer's schedule, from the backend or the
 * copy saved on the device, and the visits planned near that customer. The second query depends on
 * the result of the first and leaves the choice among the visits to nearestVisit.
 */
import { useTenantId } from '@/access/data/TenantProvider';
import { dataOrThrow, supabase } from '@/backend/client';
import { fetchAllPages } from '@/backend/network';
import { useQuery } from '@/backend/queries';
import { fetchOrReadSaved } from '@/offline/queries/fetchOrReadSaved';
import { readCatalogRow } from '@/offline/store/catalogRows';
import { addDays, todayKey } from '@/shared/dates';
import type { Cliente } from '../../portfolio/rules/customer';
import { nearestVisit } from '../rules/visitProposal';

/**
 * Both ends of the range count: from 2026-03-12 it reaches to 2026-03-26.
 */
const LOOK_AHEAD_DAYS = 14;
/**
 * The literal type lets the Supabase client derive the row's shape; the names must stay in step
 * with ClienteSchedule.
 */
const COLUMNS = 'id, codigo, razao_social, nome_fantasia, dias_atendimento, latitude, longitude' as const;

type ClienteSchedule = Pick<
  Cliente,
  'id' | 'codigo' | 'razao_social' | 'nome_fantasia' | 'dias_atendimento' | 'latitude' | 'longitude'
>;

export const useClienteSchedule = (clienteId: string, enabled: boolean) =>
  useQuery({
    queryKey: ['cliente-schedule', clienteId],
    reads: ['clientes'],
    enabled: enabled && clienteId !== '',
    queryFn: () =>
      fetchOrReadSaved<ClienteSchedule>(
        async () => dataOrThrow(await supabase.from('clientes').select(COLUMNS).eq('id', clienteId).single()),
        async () => {
          const saved = await readCatalogRow<ClienteSchedule>('clientes', clienteId);
          // Throwing makes the query fail visibly instead of passing off a missing customer as
          // data.
          if (!saved) throw new Error('Cliente não encontrado neste aparelho');
          return saved;
        },
      ),
  });

/** Only for customers without service days: the day on which somebody is next door anyway. */
export function useNearestVisit(cliente: ClienteSchedule | undefined, enabled: boolean) {
  const tenantId = useTenantId();
  const { id, latitude = null, longitude = null, dias_atendimento } = cliente ?? {};
  return useQuery({
    queryKey: ['cliente-proximo-visita', id, latitude, longitude],
    reads: ['clientes', 'roteiros_visita'],
    enabled: Boolean(enabled && tenantId && cliente && !dias_atendimento?.length && latitude !== null),
    queryFn: async () => {
      // `enabled` asks only for a latitude, so a customer without a longitude gets this far and
      // ends with null.
      if (latitude === null || longitude === null) return null;
      const today = todayKey();
      // The fixed order by id keeps pages from repeating or skipping rows. The customer's own
      // visits are left out, as they would be the nearest of all.
      const visits = await fetchAllPages((from, to) =>
        supabase
          .from('roteiros_visita')
          .select('id, data_programada, cliente:clientes(id, razao_social, latitude, longitude)')
          .eq('tenant_id', tenantId as string)
          .gte('data_programada', today)
          .lte('data_programada', addDays(today, LOOK_AHEAD_DAYS))
          .eq('status', 'programada')
          .neq('cliente_id', id as string)
          .order('id')
          .range(from, to),
      );
      return nearestVisit({ latitude, longitude }, visits);
    },
  });
}
