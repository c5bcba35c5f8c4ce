/*
 * Reads the team's visits for a span of days in two ways: ready-made sums from a database
 * function, and the single visits page by page. Both are keyed by logins and days, and neither
 * asks for anything while the list of logins is empty.
 */
import { dataOrThrow, supabase } from '@/backend/client';
import { useInfiniteQuery, useQuery } from '@/backend/queries';
import type { DayKey } from '@/shared/dates';
import type { LoginId } from '@/shared/ids';
import { teamVisitStats, type VisitSums } from '../rules/visitStats';

type Period = { inicio: DayKey; fim: DayKey };

export const useTeamVisitStats = (logins: LoginId[], { inicio, fim }: Period) =>
  useQuery({
    queryKey: ['visitas-equipe-stats', logins, inicio, fim],
    reads: ['roteiros_visita', 'vendedores'],
    enabled: logins.length > 0,
    // The raw sums are what the query function returns; select turns them into rates and totals
    // afterwards.
    queryFn: async () =>
      dataOrThrow(
        await supabase.rpc('get_visitas_equipe', { p_logins: logins, p_inicio: inicio, p_fim: fim }),
      ) as unknown as VisitSums,
    select: teamVisitStats,
  });

export type TeamVisit = {
  id: string;
  vendedor_id: LoginId;
  data_programada: DayKey;
  hora_programada: string | null;
  status: string;
  pedido_id: string | null;
  motivo_sem_venda: string | null;
  motivo_nao_visita: string | null;
  latitude: number | null;
  clientes: { id: string; razao_social: string; nome_fantasia: string | null } | null;
};

const PAGE = 100;

/** The visits themselves, the newest first, a hundred at a time. */
export const useTeamVisits = (logins: LoginId[], { inicio, fim }: Period) =>
  useInfiniteQuery({
    queryKey: ['visitas-equipe', logins, inicio, fim],
    reads: ['clientes', 'roteiros_visita'],
    meta: { keptOnDevice: false },
    enabled: logins.length > 0,
    initialPageParam: 0,
    queryFn: async ({ pageParam }) => {
      // Many visits share a day, so the id settles their order; without it, rows could repeat or
      // go missing between pages. The range includes both ends, hence the minus one: 0 to 99, then
      // 100 to 199.
      const answer = await supabase
        .from('roteiros_visita')
        .select(
          'id, vendedor_id, data_programada, hora_programada, status, pedido_id, motivo_sem_venda, motivo_nao_visita, latitude, clientes (id, razao_social, nome_fantasia)',
        )
        .in('vendedor_id', logins)
        .gte('data_programada', inicio)
        .lte('data_programada', fim)
        .order('data_programada', { ascending: false })
        .order('id')
        .range(pageParam, pageParam + PAGE - 1);
      return dataOrThrow(answer) as unknown as TeamVisit[];
    },
    // A short page is the last one. After two full pages the next offset is 200; when the total is
    // an exact multiple of 100, one more request returns an empty page.
    getNextPageParam: (last, pages) => (last.length < PAGE ? undefined : pages.length * PAGE),
    select: ({ pages }) => pages.flat(),
  });
