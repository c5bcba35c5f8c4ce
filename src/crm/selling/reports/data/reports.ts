/*
 * Hooks that read the reports through backend functions and write new sales targets. The CRM reads
 * share one way of finding the company and stay disabled until that is settled. Periods become ISO
 * strings first, which serve as cache key and as arguments alike.
 */
import { useCrmCompany } from '@/access/data/CrmCompanyProvider';
import { useTenantId } from '@/access/data/TenantProvider';
import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import { insertRow } from '@/backend/rowWrites';
import type { Insert } from '@/backend/types';
import { useWrite } from '@/backend/useWrite';
import { useCrmCompanyId } from '@/crm/core/data/catalogs';
import type { CrmReport } from '../rules/figures';
import { type DateRange, previousPeriod } from '../rules/period';

const NO_COMPANY = '00000000-0000-0000-0000-000000000000';

/** Whoever belongs to no CRM gets empty figures, in place of ones that never come. */
function useReportedCompanyId() {
  // There are three outcomes: the company's id, `NO_COMPANY` once the lookup has data but no
  // company, and an empty string before that, which keeps the queries below disabled.
  const { company, query } = useCrmCompany();
  return company?.id ?? (query.data ? NO_COMPANY : '');
}

/**
 * Strings make the cache key depend on the moments themselves, so an equal range in new `Date`
 * objects finds the same entry. `toISOString` gives UTC and throws on an invalid date.
 */
const boundsOf = ({ start, end }: DateRange) => [start.toISOString(), end.toISOString()] as const;

/** All deals by the stage that they are in now, whatever the period. */
export function useCrmPipelineMetrics() {
  const companyId = useReportedCompanyId();
  return useQuery({
    queryKey: ['crm-pipeline-metrics', companyId],
    reads: ['get_crm_pipeline_metrics'],
    enabled: companyId !== '',
    queryFn: async () =>
      dataOrThrow(await supabase.rpc('get_crm_pipeline_metrics', { p_company_id: companyId })),
  });
}

/** What became of the deals created in a period, summed up by the backend. */
export function useCrmReport(range: DateRange) {
  const companyId = useReportedCompanyId();
  const [start, end] = boundsOf(range);
  return useQuery({
    queryKey: ['crm-report', companyId, start, end],
    reads: ['get_crm_report'],
    enabled: companyId !== '',
    // The cast isn't checked at run time, so `CrmReport` has to change together with the backend
    // function.
    queryFn: async () => {
      // Derived wholly from `range`, so it needs no place in the key. For 1 to 31 March 2026 it is
      // 1 to 28 February.
      const [previousStart, previousEnd] = boundsOf(previousPeriod(range));
      return dataOrThrow(
        await supabase.rpc('get_crm_report', {
          p_company_id: companyId,
          p_start: start,
          p_end: end,
          p_previous_start: previousStart,
          p_previous_end: previousEnd,
        }),
      ) as unknown as CrmReport;
    },
  });
}

export function useCrmSalesTargets() {
  const companyId = useReportedCompanyId();
  return useQuery({
    queryKey: ['crm-sales-targets', companyId],
    reads: ['get_crm_target_progress'],
    enabled: companyId !== '',
    queryFn: async () =>
      dataOrThrow(await supabase.rpc('get_crm_target_progress', { p_company_id: companyId })),
  });
}

export function useCreateCrmSalesTarget() {
  // Writing takes its id from another hook than the reads do, so the `NO_COMPANY` value is not
  // what gets inserted.
  const companyId = useCrmCompanyId();
  return useWrite({
    write: async (target: Omit<Insert<'crm_sales_targets'>, 'company_id'> & { id: string }) => {
      // Stops before the insert, as a row must carry its company.
      if (!companyId) throw new Error('Empresa não encontrada');
      return insertRow('crm_sales_targets', { ...target, company_id: companyId });
    },
    success: 'Meta de vendas criada!',
    failure: 'Erro ao criar meta',
    changes: ['crm_sales_targets'],
  });
}

export type ObjecoesAnalytics = {
  total: number;
  execucoesComObjecao: number;
  totalExecucoes: number;
  ranking: {
    objecao_id: string;
    objecao: string;
    resposta_sugerida: string;
    playbook_id: string;
    playbook_nome: string;
    count: number;
  }[];
};

/** What customers objected to in the company's guided talks. */
export function useObjecoesAnalytics(range: DateRange) {
  // The tenant id separates the cache entries and holds the query back until it is known; the call
  // itself passes only the two bounds.
  const tenantId = useTenantId();
  const [start, end] = boundsOf(range);
  return useQuery({
    queryKey: ['objecoes-analytics', tenantId, start, end],
    reads: ['get_objecoes_analytics'],
    enabled: Boolean(tenantId),
    staleTime: 60_000,
    queryFn: async () =>
      dataOrThrow(
        await supabase.rpc('get_objecoes_analytics', { p_start: start, p_end: end }),
      ) as unknown as ObjecoesAnalytics,
  });
}
