import { useEffectiveUser } from '@/access/data/AdminSimulationProvider';
import { useMeuCargo } from '@/access/data/roles';
import { unlessFailed } from '@/access/data/sellerScope';
import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import { dayKeyOf } from '@/shared/dates';
import type { VendedorId } from '@/shared/ids';
import type { ReportPeriod } from '../rules/reportPeriod';
import type { SalesReport, SellerLine } from '../rules/salesReport';

/** Whose figures: one salesperson's, the whole company's (`null`), or what is the reader's own (left out). */
export type SellerFilter = VendedorId | null | undefined;

const boundsOf = ({ start, end }: ReportPeriod) => ({
  p_inicio: start.toISOString(),
  p_fim: end.toISOString(),
});

/** Only these salespeople, or one with his team; otherwise everybody whom the backend shows. */
type Counted = { p_vendedores?: VendedorId[]; p_equipe_de?: VendedorId };

/** Net sales by day and by state. */
export const fetchSalesReport = async (period: ReportPeriod, counted: Counted) =>
  dataOrThrow(
    await supabase.rpc('get_relatorio_vendas', {
      ...boundsOf(period),
      p_fuso: Intl.DateTimeFormat().resolvedOptions().timeZone,
      ...counted,
    }),
  ) as unknown as SalesReport;

/** Orders come in while nobody looks: each time the page opens it asks again. */
const staleTime = 0;

/**
 * The sums behind the key figures and the charts by day and by state. A period that ends now ends anew with each
 * question, or later orders would never be in it.
 */
export function useSalesReport(periodOf: () => ReportPeriod, filter: SellerFilter) {
  const period = periodOf();
  const { effectiveUserId } = useEffectiveUser();
  const me = useMeuCargo();
  const isOwn = filter === undefined;
  const query = useQuery({
    queryKey: [
      'sales-report',
      effectiveUserId,
      dayKeyOf(period.start),
      dayKeyOf(period.end),
      isOwn ? me.data?.id : filter,
    ],
    reads: ['get_relatorio_vendas'],
    staleTime,
    enabled: effectiveUserId !== null && (!isOwn || me.data !== undefined),
    queryFn: () =>
      fetchSalesReport(
        periodOf(),
        isOwn ? { p_equipe_de: me.data?.id } : { p_vendedores: filter ? [filter] : undefined },
      ),
  });
  return isOwn ? unlessFailed([me], query) : query;
}

/** The reader's salespeople beside each other, best first, whomever the page is narrowed to. */
export function useSalesByVendedor(periodOf: () => ReportPeriod, enabled: boolean) {
  const period = periodOf();
  const me = useMeuCargo();
  const query = useQuery({
    queryKey: ['sales-by-vendedor', dayKeyOf(period.start), dayKeyOf(period.end), me.data?.id],
    reads: ['get_vendas_por_vendedor'],
    staleTime,
    enabled: enabled && me.data !== undefined,
    queryFn: async () =>
      dataOrThrow(
        await supabase.rpc('get_vendas_por_vendedor', {
          ...boundsOf(periodOf()),
          p_equipe_de: me.data?.id,
        }),
      ) as unknown as SellerLine[],
  });
  return unlessFailed([me], query);
}
