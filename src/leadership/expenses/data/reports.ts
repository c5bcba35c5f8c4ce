/*
 * Gathers approved expenses for a reimbursement report, creates the report and reads past ones
 * back. An expense is open for reporting while it is approved and its report_id is null; the same
 * two conditions choose the supervisors offered as a filter. Creation goes through a single
 * database function that receives the chosen expense ids. Lists of expenses pass through
 * withNames, which flattens the category and adds the supervisor's name, so new and old reports
 * show the same shape.
 */
import { useAuth } from '@/access/data/AuthProvider';
import { useTenant } from '@/access/data/TenantProvider';
import { useAllVendedores } from '@/access/data/vendedores';
import { dataOrThrow, supabase } from '@/backend/client';
import { queryOptions, useQuery } from '@/backend/queries';
import { useWrite } from '@/backend/useWrite';
import type { DayKey } from '@/shared/dates';
import type { VendedorId } from '@/shared/ids';
import type { ReportExpense, ReportFilters } from '../rules/report';

const COLUMNS =
  'id, supervisor_id, amount, expense_date, supplier, notes, payment_method, category:expense_categories (nome, icone), attachments:expense_attachments (id, file_url, file_name)';
const READS = ['supervisor_expenses', 'expense_categories', 'expense_attachments', 'vendedores'] as const;

/**
 * The row as selected, with the category still nested and no supervisor name; withNames turns it
 * into a ReportExpense.
 */
type StoredExpense = Omit<ReportExpense, 'supervisor_name' | 'category_name' | 'category_icon'> & {
  category: { nome: string; icone: string | null } | null;
};

async function withNames(rows: unknown): Promise<ReportExpense[]> {
  const expenses = rows as StoredExpense[];
  // One lookup serves all rows: five expenses of two supervisors ask for two ids. Without expenses
  // the lookup is skipped.
  const ids = [...new Set(expenses.map(({ supervisor_id }) => supervisor_id))];
  const people =
    ids.length > 0 ? dataOrThrow(await supabase.from('vendedores').select('id, nome').in('id', ids)) : [];
  const names = new Map(people.map(({ id, nome }) => [id, nome]));
  // Taking category out of the rest keeps the nested object from the result. Each missing name or
  // icon gets a stand-by text, so no field that the report prints from here is empty for want of a
  // match.
  return expenses.map(({ category, ...expense }) => ({
    ...expense,
    supervisor_name: names.get(expense.supervisor_id) ?? 'Desconhecido',
    category_name: category?.nome ?? 'Sem categoria',
    category_icon: category?.icone ?? 'receipt',
  }));
}

async function fetchUnreported({ startDate, endDate, supervisorId }: ReportFilters) {
  // Both ends of the period count. The oldest expense comes first, and the id settles the order
  // within a day.
  let rows = supabase
    .from('supervisor_expenses')
    .select(COLUMNS)
    .eq('status', 'approved')
    .is('report_id', null)
    .gte('expense_date', startDate)
    .lte('expense_date', endDate);
  if (supervisorId) rows = rows.eq('supervisor_id', supervisorId);
  return withNames(dataOrThrow(await rows.order('expense_date').order('id')));
}

/** The approved expenses of a period that no report holds yet. */
export function useExpensesForReport(filters: ReportFilters | null) {
  const { tenantId } = useTenant();
  return useQuery({
    queryKey: ['expenses-for-report', tenantId, filters],
    reads: READS,
    // The filters may be null here by type only: enabled holds the query back until they are set.
    queryFn: () => fetchUnreported(filters!),
    enabled: tenantId !== null && filters !== null,
  });
}

async function fetchReportSupervisors() {
  const open = await supabase
    .from('supervisor_expenses')
    .select('supervisor_id')
    .eq('status', 'approved')
    .is('report_id', null)
    .order('id');
  // A supervisor with several open expenses appears once. With none open, the list ends here
  // without a second request.
  const ids = [...new Set(dataOrThrow(open).map(({ supervisor_id }) => supervisor_id))];
  if (ids.length === 0) return [];
  return dataOrThrow(
    await supabase.from('vendedores').select('id, nome, codigo').in('id', ids).order('nome').order('id'),
  );
}

export function useReportSupervisors() {
  const { tenantId } = useTenant();
  return useQuery({
    queryKey: ['supervisors-for-report', tenantId],
    reads: ['supervisor_expenses', 'vendedores'],
    queryFn: fetchReportSupervisors,
    enabled: tenantId !== null,
  });
}

/** The report and the marks on its expenses are one step: no expense is paid back twice. */
export function useCreateExpenseReport() {
  const { user } = useAuth();
  return useWrite({
    // The period and the supervisor go along with the ids, since the report is told both what was
    // chosen and under which filters. No supervisor is sent as undefined, not null.
    write: async ({ expenseIds, filters }: { expenseIds: string[]; filters: ReportFilters }, ids) => {
      if (!user) throw new Error('Usuário não autenticado');
      return dataOrThrow(
        await supabase.rpc('gerar_relatorio_despesas', {
          p_id: ids(),
          p_inicio: filters.startDate,
          p_fim: filters.endDate,
          p_despesas: expenseIds,
          p_supervisor: filters.supervisorId ?? undefined,
        }),
      );
    },
    success: 'Relatório gerado com sucesso',
    failure: 'Erro ao gerar relatório',
    changes: ['gerar_relatorio_despesas'],
  });
}

export type ExpenseReport = {
  id: string;
  generated_by: string | null;
  period_start: DayKey;
  period_end: DayKey;
  supervisor_filter: VendedorId | null;
  total_amount: number;
  expense_count: number;
  created_at: string;
};

export function useExpenseReportHistory() {
  const { tenantId } = useTenant();
  const people = useAllVendedores().data;
  const reports = useQuery({
    queryKey: ['expense-reports-history', tenantId],
    reads: ['expense_reports'],
    queryFn: async () =>
      dataOrThrow(
        await supabase
          .from('expense_reports')
          .select('*')
          .order('created_at', { ascending: false })
          .order('id'),
      ) as ExpenseReport[],
    enabled: tenantId !== null,
  });
  // The names are joined here from the list of people. Until that list has loaded, or when nobody
  // matches, the supervisor is null and the author 'Usuário'. While the reports themselves are
  // loading, data stays undefined.
  const data = reports.data?.map((report) => ({
    ...report,
    supervisor_name: people?.find(({ id }) => id === report.supervisor_filter)?.nome ?? null,
    generated_by_name:
      people?.find(({ user_id }) => user_id !== null && user_id === report.generated_by)?.nome ?? 'Usuário',
  }));
  // The spread keeps the loading and error fields of the query; data comes after it to replace the
  // plain rows with the named ones.
  return { ...reports, data };
}

/**
 * Options instead of a hook, so that the query can also be run outside a component's render. It
 * filters by report alone, whatever status the expenses have by now.
 */
export const reportExpensesQuery = (reportId: string) =>
  queryOptions({
    queryKey: ['expenses-from-report', reportId],
    reads: READS,
    queryFn: async () =>
      withNames(
        dataOrThrow(
          await supabase
            .from('supervisor_expenses')
            .select(COLUMNS)
            .eq('report_id', reportId)
            .order('expense_date')
            .order('id'),
        ),
      ),
  });
