/*
 * Shows the sales figures and the analysis cards for a seller and, for the figures, a period, both
 * kept as filters in the address. The stored seller is first narrowed to a choice the current user
 * may make and then turned into a `SellerFilter`, which the live sales and the four cards share.
 * The period reaches only the live sales, as a function they call themselves. Nothing but a
 * spinner appears until the administrator question is answered or has failed, since the whole
 * choice of seller hangs on it.
 */
import { useEffect } from 'react';
import { useIsAdmin } from '@/access/data/roles';
import { useAdminVendedores } from '@/access/data/vendedores';
import { useLiveTable } from '@/backend/useLiveTable';
import { loadDrawing } from '@/kit/charts/loadDrawing';
import { DateField } from '@/kit/fields/DateField';
import { QueryState } from '@/kit/lists/QueryState';
import { PageSpinner } from '@/kit/page/PageSpinner';
import { useAddressFilters } from '@/kit/page/useAddressFilters';
import { SelectField } from '@/kit/pickers/SelectField';
import { addDays, type DayKey, parseDay, todayKey } from '@/shared/dates';
import { asVendedorId } from '@/shared/ids';
import { AppPage } from '@/shell/components/AppPage';
import { AbcCurveCard } from '../components/AbcCurveCard';
import { AnalyticsFreshnessBar } from '../components/AnalyticsFreshnessBar';
import { BattleshipCard } from '../components/BattleshipCard';
import { CollapsibleReportCard } from '../components/CollapsibleReportCard';
import { CustomerMetricsCard } from '../components/CustomerMetricsCard';
import { RfmAnalysisCard } from '../components/RfmAnalysisCard';
import styles from '../components/reports.module.css';
import { SalesFigures } from '../components/SalesFigures';
import { SellerComparison } from '../components/SellerComparison';
import { type SellerFilter, useSalesByVendedor, useSalesReport } from '../data/salesReport';
import {
  type ReportPeriod,
  type ReportPreset,
  reportPeriodPresets,
  reportPeriodRange,
} from '../rules/reportPeriod';

/**
 * These two stand among seller ids as values of the same select, so neither may ever equal a real
 * id. `filterOf` has to sort them out before anything is treated as an id.
 */
const MINE = '__me__';
const ALL = '__all__';

/**
 * What holds when the address says nothing. The empty `vendedor` means that nobody was chosen,
 * which the page reads as all sellers for an administrator. The casts widen the types so that
 * `change` accepts other presets and real days.
 */
const USUAL = {
  periodo: 'thisMonth' as ReportPreset,
  inicio: null as DayKey | null,
  fim: null as DayKey | null,
  vendedor: '',
};

/**
 * Null and undefined are different answers here: all sellers give null, one's own sales give
 * undefined, and any other choice becomes a seller id. Code that passes the filter on must not
 * fold the two together with `??` or a truth test.
 */
const filterOf = (choice: string): SellerFilter =>
  choice === ALL ? null : choice === MINE ? undefined : asVendedorId(choice);

/** The sales of a period, and what was analysed about products and customers. */
export function RelatoriosPage() {
  const admin = useIsAdmin();
  // Anything but a clear true counts as not an administrator, so a failed lookup without an answer
  // leaves the page on the user's own sales.
  const isAdmin = admin.data === true;
  const people = useAdminVendedores();
  const [filters, setFilters] = useAddressFilters(USUAL);
  const { periodo, inicio, fim } = filters;
  // Only administrators choose, whatever stands in the address.
  const choice = isAdmin ? filters.vendedor || ALL : MINE;
  const filter = filterOf(choice);
  // Only decides whether the two date fields are shown. `from` and `to` are worked out for every
  // preset, so the range function can be given them without a check.
  const isOwn = periodo === 'custom';
  // Anybody may have changed the address.
  const from = parseDay(String(inicio)) ?? addDays(todayKey(), -30);
  // `String` makes a missing day the text "null", which ends at the fallback like any other text
  // that is no day. With both days missing, a custom period therefore runs from 30 days ago to
  // today.
  const to = parseDay(String(fim)) ?? todayKey();
  // Kept as a function so that each caller works out the range at the moment it needs it, not once
  // for the life of the page.
  const periodOf = () => reportPeriodRange(periodo, from, to);
  // Spreads the present filters first, so changing one field keeps the others. Switching from a
  // custom period to a preset leaves the chosen days in place for a later return.
  const change = (changes: Partial<typeof USUAL>) => setFilters({ ...filters, ...changes });
  useLiveTable({ table: 'pedidos' });
  // Runs once, after the first render, and so begins loading while the spinner still stands. It
  // sits above the early return because React needs the same hooks in each render.
  useEffect(() => {
    // The first chart asks again, and says so when it can't be had.
    loadDrawing().catch(() => {});
  }, []);

  // Without this wait an administrator would first see the page with their own sales and no seller
  // field, and the reports would be asked for with the wrong filter. A failed lookup passes
  // through, or the spinner would never end.
  if (admin.data === undefined && !admin.isError) return <PageSpinner />;
  // Looks through the whole list, although the select offers active sellers only, so an inactive
  // one named in the address still gets a name. The general word stands in while the list loads or
  // when the id isn't in it.
  const nameOf = (id: string) => people.data?.find((person) => person.id === id)?.nome ?? 'Vendedor';
  return (
    <AppPage title="Relatórios" subtitle="Análise de vendas">
      <div className={styles.filters}>
        <SelectField
          label="Período"
          options={reportPeriodPresets}
          value={periodo}
          onChange={(value) => value && change({ periodo: value as ReportPreset })}
        />
        {isAdmin && (
          <SelectField
            label="Vendedor"
            options={[
              { value: MINE, label: 'Minhas Vendas' },
              { value: ALL, label: 'Todos os Vendedores' },
            ]}
            query={people}
            toOption={({ id, nome, codigo, ativo }) =>
              ativo ? { value: id, label: `${nome} (${codigo})` } : null
            }
            value={choice}
            onChange={(value) => change({ vendedor: value ?? '' })}
          />
        )}
        {isOwn && (
          <>
            <DateField
              label="Data Início"
              value={from}
              max={to}
              onChange={(day) => change({ inicio: day })}
            />
            <DateField label="Data Fim" value={to} min={from} onChange={(day) => change({ fim: day })} />
          </>
        )}
      </div>
      {isAdmin && choice !== MINE && (
        <p className={styles.banner}>
          Exibindo: <strong>{choice === ALL ? 'Todos os Vendedores' : nameOf(choice)}</strong>
        </p>
      )}
      <LiveSales periodOf={periodOf} filter={filter} isAdmin={isAdmin} />
      <AnalyticsFreshnessBar />
      <CollapsibleReportCard title="Batalha Naval - Positivação">
        <BattleshipCard vendedorId={filter} />
      </CollapsibleReportCard>
      <CollapsibleReportCard title="Análise RFM">
        <RfmAnalysisCard vendedorId={filter} />
      </CollapsibleReportCard>
      <CollapsibleReportCard title="Curva ABC">
        <AbcCurveCard vendedorId={filter} />
      </CollapsibleReportCard>
      <CollapsibleReportCard title="Métricas de Clientes (LTV, Churn, NRR)">
        <CustomerMetricsCard vendedorId={filter} />
      </CollapsibleReportCard>
    </AppPage>
  );
}

type LiveProps = { periodOf: () => ReportPeriod; filter: SellerFilter; isAdmin: boolean };

/**
 * Each query has its own loading and error state, so a failing seller comparison leaves the
 * figures standing. The comparison waits for `report.data` and is dropped altogether when it has
 * no lines.
 */
function LiveSales({ periodOf, filter, isAdmin }: LiveProps) {
  const report = useSalesReport(periodOf, filter);
  // Hooks can't be called conditionally, so the query is always set up and `isAdmin` is handed to
  // it, while the markup below checks the same flag again.
  const sellers = useSalesByVendedor(periodOf, isAdmin);
  return (
    <div className={styles.live}>
      <QueryState query={report} loading={<PageSpinner />}>
        {(sums) => <SalesFigures report={sums} period={periodOf()} />}
      </QueryState>
      {isAdmin && report.data && (
        <QueryState query={sellers}>
          {(lines) => lines.length > 0 && <SellerComparison lines={lines} />}
        </QueryState>
      )}
    </div>
  );
}
