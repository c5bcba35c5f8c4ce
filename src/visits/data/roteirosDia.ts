import { useEffectiveUser } from '@/access/data/AdminSimulationProvider';
import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import { customerNameOf } from '@/customers/rules/customerNameOf';
import { isOfflineNow } from '@/offline/connection/monitor';
import { fetchWithOfflineCache } from '@/offline/queries/fetchWithOfflineCache';
import { readCopy, readLatestCopy } from '@/offline/queries/savedCopies';
import { type DayKey, todayKey } from '@/shared/dates';
import type { LoginId } from '@/shared/ids';

async function fetchRoteirosDia(day: DayKey, userId: LoginId) {
  const rows = dataOrThrow(
    await supabase
      .from('roteiros_visita')
      .select(
        'id, vendedor_id, cliente_id, data_programada, hora_programada, ordem_sequencia, data_visita, status, pedido_id, motivo_nao_visita, motivo_sem_venda, observacoes, latitude, longitude, clientes(nome_fantasia, razao_social, endereco, numero, bairro, cidade, uf, telefone, latitude, longitude)',
      )
      .eq('vendedor_id', userId)
      .eq('data_programada', day)
      .order('ordem_sequencia', { nullsFirst: false })
      .order('hora_programada', { nullsFirst: false })
      .order('created_at')
      .order('id'),
  );
  return rows.map(({ clientes, ...visit }) => ({
    ...visit,
    cliente_nome: customerNameOf(clientes),
    cliente_endereco: clientes?.endereco ?? null,
    cliente_numero: clientes?.numero ?? null,
    cliente_bairro: clientes?.bairro ?? null,
    cliente_cidade: clientes?.cidade ?? null,
    cliente_uf: clientes?.uf ?? null,
    cliente_telefone: clientes?.telefone ?? null,
    cliente_latitude: clientes?.latitude ?? null,
    cliente_longitude: clientes?.longitude ?? null,
  }));
}

export type RoteiroVisita = Awaited<ReturnType<typeof fetchRoteirosDia>>[number];

const isRoute = (value: unknown): value is RoteiroVisita[] =>
  Array.isArray(value) && value.every((row) => typeof row?.id === 'string');

/** A day's visits of the salesperson, in the order in which they are to be made. */
export function useRoteirosDia(day: DayKey = todayKey()) {
  const { effectiveUserId, isSimulating } = useEffectiveUser();
  return useQuery({
    queryKey: ['roteiros', day, effectiveUserId],
    reads: ['clientes', 'roteiros_visita'],
    enabled: effectiveUserId !== null,
    staleTime: 5 * 60_000,
    queryFn: async (): Promise<RoteiroVisita[]> => {
      const savedKey = ['roteiros', day];
      if (!isOfflineNow()) {
        const read = () => fetchRoteirosDia(day, effectiveUserId as LoginId);
        return isSimulating ? read() : fetchWithOfflineCache(savedKey, read);
      }
      const saved = (await readCopy(savedKey)) ?? (await readLatestCopy('roteiros'));
      if (isRoute(saved)) return saved;
      throw new Error('Sem conexão e sem dados em cache');
    },
  });
}
