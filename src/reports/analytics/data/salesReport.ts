import { useEffectiveUser } from '@/access/data/AdminSimulationProvider';
import { fetchTeamIds } from '@/access/data/hierarchy';
import { fetchCargoOf } from '@/access/data/roles';
import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import { dayKeyOf } from '@/shared/dates';
import type { LoginId, VendedorId } from '@/shared/ids';
import type { ReportPeriod } from '../rules/reportPeriod';
import type { SalesReport, SellerLine } from '../rules/salesReport';

/** Whose figures: one salesperson's, the whole company's (`null`), or what is the reader's own (left out). */
export type SellerFilter = VendedorId | null | undefined;

/** The salespeople to count; `undefined` counts everybody whom the backend shows. */
async function resolveSellerScope(filter: SellerFilter, login: LoginId): Promise<VendedorId[] | undefined> {
  if (filter === null) return undefined;
  if (filter) return [filter];
  const me = await fetchCargoOf(login);
  return me ? fetchTeamIds(me) : undefined;
}

const boundsOf = ({ start, end }: ReportPeriod) => ({
  p_inicio: start.toISOString(),
  p_fim: end.toISOString(),
});

/** Net sales by day and by state; without salespeople those of everybody whom the backend shows. */
export const fetchSalesReport = async (period: ReportPeriod, sellers?: VendedorId[]) =>
  dataOrThrow(
    await supabase.rpc('get_relatorio_vendas', {
      ...boundsOf(period),
      p_fuso: Intl.DateTimeFormat().resolvedOptions().timeZone,
      p_vendedores: sellers,
    }),
  ) as unknown as SalesReport;

/** Orders come in while nobody looks: each time the page opens it asks again. */
const staleTime = 0;

const READS = ['hierarquia_comercial', 'pedidos', 'vendedores'] as const;

/**
 * The sums behind the key figures and the charts by day and by state. A period that ends now ends anew with each
 * question, or later orders would never be in it.
 */
export function useSalesReport(periodOf: () => ReportPeriod, filter: SellerFilter) {
  const period = periodOf();
  const { effectiveUserId } = useEffectiveUser();
  return useQuery({
    queryKey: [
      'sales-report',
      effectiveUserId,
      dayKeyOf(period.start),
      dayKeyOf(period.end),
      filter ?? String(filter),
    ],
    reads: READS,
    staleTime,
    enabled: effectiveUserId !== null,
    queryFn: async () => fetchSalesReport(periodOf(), await resolveSellerScope(filter, effectiveUserId!)),
  });
}

/** The reader's salespeople beside each other, best first, whomever the page is narrowed to. */
export function useSalesByVendedor(periodOf: () => ReportPeriod, enabled: boolean) {
  const period = periodOf();
  const { effectiveUserId } = useEffectiveUser();
  return useQuery({
    queryKey: ['sales-by-vendedor', dayKeyOf(period.start), dayKeyOf(period.end), effectiveUserId],
    reads: READS,
    staleTime,
    enabled: enabled && effectiveUserId !== null,
    queryFn: async () =>
      dataOrThrow(
        await supabase.rpc('get_vendas_por_vendedor', {
          ...boundsOf(periodOf()),
          p_vendedores: await resolveSellerScope(undefined, effectiveUserId!),
        }),
      ) as unknown as SellerLine[],
  });
}
