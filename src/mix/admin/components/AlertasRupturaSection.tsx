/*
 * Shows the open stock-out alerts with totals by level, filters and a button that marks an alert
 * as resolved. Level and seller are part of the request, while the search text is applied here to
 * the rows that come back. All three are kept in the page address. The tiles read the reply's
 * summary, which the search therefore leaves unchanged, and Alerts draws the rows that remain.
 */
import { ActionIcon, Button, Tooltip } from '@mantine/core';
import { IconAlertTriangle, IconCheck, IconCircleCheck, IconRefresh } from '@tabler/icons-react';
import { use, useState } from 'react';
import { useAdminVendedores } from '@/access/data/vendedores';
import { HelpCenterMark } from '@/calls/helpCenter';
import { SearchField } from '@/kit/fields/SearchField';
import { DataTable } from '@/kit/lists/DataTable';
import { QueryState } from '@/kit/lists/QueryState';
import { KpiGrid, KpiTile } from '@/kit/marks/KpiTile';
import { StatusPill } from '@/kit/marks/StatusPill';
import { toneClass } from '@/kit/marks/tones';
import { Section } from '@/kit/page/Section';
import { useAddressParam } from '@/kit/page/useAddressParam';
import { useAddressSearch } from '@/kit/page/useAddressSearch';
import { SelectField } from '@/kit/pickers/SelectField';
import { type RuptureFilters, useResolveRuptureAlert, useRuptureAlerts } from '@/mix/data/ruptureAlerts';
import { daysBetween, formatDayMonth, todayKey } from '@/shared/dates';
import type { VendedorId } from '@/shared/ids';
import { notice } from '@/shared/notices';
import { formatNumber } from '@/shared/numbers';
import { countOf, matchesSearch } from '@/shared/text';
import styles from './mixAdmin.module.css';

/**
 * The keys are the values of nivel_risco, and their order is also the order in the level filter.
 * The const assertion keeps each tone a literal, so it can be passed where a fixed set of tones is
 * expected.
 */
const ruptureLevelStyles = {
  critico: { label: 'Crítico', tone: 'danger' },
  medio: { label: 'Médio', tone: 'orange' },
  baixo: { label: 'Baixo', tone: 'warning' },
} as const;

const levelOptions = [
  { value: 'todos', label: 'Todos os Níveis' },
  ...Object.entries(ruptureLevelStyles).map(([value, { label }]) => ({ value, label })),
];
const EVERYBODY = 'todos';

/**
 * Takes the row type from the hook's own result: NonNullable removes the undefined of a query
 * without data, and the number index picks one element of the list. A change in the hook's reply
 * thus shows up here at compile time.
 */
type Alert = NonNullable<ReturnType<typeof useRuptureAlerts>['data']>['alerts'][number];

/**
 * Uses || so that an empty trade name, and not just a missing one, falls back to the legal name
 * and then to a dash.
 */
const customerOf = ({ cliente }: Alert) => cliente?.nome_fantasia || cliente?.razao_social || '-';
/**
 * Up to 2 days is danger, above 2 and up to 5 is orange, and anything longer is warning. The test
 * order matters, because the second test relies on the first having caught the smaller values.
 */
const toneOfDays = (days: number) => (days <= 2 ? 'danger' : days <= 5 ? 'orange' : 'warning');

/**
 * Built once for the module because formatters are costly to create. With numeric set to auto, 0
 * and 1 day read hoje and amanhã instead of a number.
 */
const relative = new Intl.RelativeTimeFormat('pt-BR', { numeric: 'auto' });

/** Products that customers are about to run out of. */
export function AlertasRupturaSection() {
  const [level, setLevel] = useAddressParam<NonNullable<RuptureFilters['nivel_risco']>>('nivel', 'todos');
  const [sellerId, setSellerId] = useAddressParam<string>('vendedor', EVERYBODY);
  const [search, setSearch] = useAddressSearch();
  const sellers = useAdminVendedores();
  // The help mark comes from a context and may be absent, hence the check before it is drawn. The
  // capital letter is needed for JSX to treat the variable as a component.
  const Help = use(HelpCenterMark);
  // Spreading false adds nothing, so with all sellers chosen the request has no vendedor_id key at
  // all. The cast is needed because the address yields a plain string.
  const alerts = useRuptureAlerts({
    nivel_risco: level,
    ...(sellerId !== EVERYBODY && { vendedor_id: sellerId as VendedorId }),
    resolvidos: false,
  });
  // Undefined until a reply is there, when the tiles show a dash; a total of 0 is shown as 0.
  const summary = alerts.data?.summary;
  // Used twice, for the emptiness test and for the rows. Were the test made on the unfiltered
  // alerts, a search without matches would show an empty table in place of the message. Customer,
  // product and seller may be missing, so their fields are read optionally.
  const found = (rows: readonly Alert[]) =>
    rows.filter(({ cliente, produto, vendedor }) =>
      matchesSearch(
        [cliente?.razao_social, cliente?.nome_fantasia, produto?.nome, produto?.codigo, vendedor?.nome],
        search,
      ),
    );
  // The empty message has three cases, tested in this order. Any active filter blames the filters;
  // otherwise, if isCounted is falsy, it says that no stock has been counted yet; and just when
  // neither holds does it report that stock is adequate. Swapping the last two tests would
  // announce good stock where none was measured.
  return (
    <>
      <Section
        plain
        title={
          <span className={styles.line}>
            <IconAlertTriangle size={20} aria-hidden />
            Alertas de Ruptura
            {Help && <Help section="alertas-ruptura" />}
          </span>
        }
        description="Produtos com risco de faltar no ponto de venda"
      >
        <KpiGrid>
          <KpiTile title="Críticos" value={summary?.total_criticos ?? '–'} tone="danger" />
          <KpiTile title="Médios" value={summary?.total_medios ?? '–'} tone="orange" />
          <KpiTile title="Baixos" value={summary?.total_baixos ?? '–'} tone="warning" />
          <KpiTile title="Total Ativos" value={summary?.total_geral ?? '–'} />
        </KpiGrid>
      </Section>
      <Section
        plain
        title="Ranking de SKUs Críticos"
        actions={
          <Button
            variant="default"
            leftSection={<IconRefresh size={18} aria-hidden />}
            loading={alerts.isFetching}
            onClick={() => alerts.refetch()}
          >
            Atualizar
          </Button>
        }
      >
        <div className={styles.filters}>
          <SearchField
            label="Buscar"
            value={search}
            onChange={setSearch}
            placeholder="Buscar por cliente, produto ou vendedor..."
          />
          <SelectField
            label="Nível de Risco"
            options={levelOptions}
            value={level}
            onChange={(value) => setLevel((value ?? 'todos') as typeof level)}
          />
          <SelectField
            label="Vendedor"
            query={sellers}
            options={[
              { value: EVERYBODY, label: 'Todos os Vendedores' },
              ...(sellers.data ?? []).map(({ id, nome }) => ({ value: id as string, label: nome })),
            ]}
            value={sellerId}
            onChange={(value) => setSellerId(value ?? EVERYBODY)}
          />
        </div>
        <QueryState
          query={alerts}
          isEmpty={(data) => found(data.alerts).length === 0}
          empty={
            search || level !== 'todos' || sellerId !== EVERYBODY
              ? { title: 'Nenhum alerta encontrado com os filtros selecionados' }
              : !alerts.data?.isCounted
                ? {
                    title: 'Nenhum estoque contado ainda',
                    text: 'Os alertas nascem das contagens de estoque feitas nos clientes',
                  }
                : {
                    icon: IconCircleCheck,
                    tone: 'success',
                    title: 'Nenhum alerta de ruptura ativo',
                    text: 'Todos os produtos estão com estoque adequado',
                  }
          }
        >
          {(data) => <Alerts alerts={found(data.alerts)} />}
        </QueryState>
      </Section>
    </>
  );
}

/**
 * Receives rows already filtered and keeps the state of the resolve buttons.
 */
function Alerts({ alerts }: { alerts: readonly Alert[] }) {
  // One mutation serves all rows, so while it is pending every resolve button is disabled and two
  // calls cannot overlap.
  const resolve = useResolveRuptureAlert();
  // The id of the alert being resolved. The shared mutation's isPending alone would show the
  // spinner on each row.
  const [resolving, setResolving] = useState<string | null>(null);
  // Read once per render, so that all rows count their days from the same date.
  const today = todayKey();
  return (
    <DataTable
      label="Ranking de SKUs Críticos"
      rows={alerts}
      rowKey={({ id }) => id}
      isMarked={({ nivel_risco }) => nivel_risco === 'critico'}
      columns={[
        {
          key: 'risco',
          title: 'Risco',
          cell: ({ nivel_risco }) => {
            // The cast just satisfies the index type; at run time the level may be another text or
            // missing, and then the row is shown as baixo.
            const { tone, label } = ruptureLevelStyles[nivel_risco as 'baixo'] ?? ruptureLevelStyles.baixo;
            return <StatusPill tone={tone} label={label} size="sm" />;
          },
          onPhone: 'line',
        },
        { key: 'cliente', title: 'Cliente', cell: customerOf, onPhone: 'line' },
        {
          key: 'produto',
          title: 'Produto',
          isMain: true,
          onPhone: 'title',
          cell: ({ produto }) => (
            <span>
              {produto?.nome}
              <small className={styles.under}>{produto?.codigo}</small>
            </span>
          ),
        },
        {
          key: 'dias',
          title: 'Dias Restantes',
          cell: ({ dias_cobertura_atual, estoque_pdv, consumo_medio_diario }) => {
            // Missing cover counts as 0 days and so gets the danger tone. The tone uses the exact
            // figure and the text a rounded one: 2.4 days reads 2 dias but is orange, since 2.4 is
            // above 2.
            const days = dias_cobertura_atual ?? 0;
            return (
              <Tooltip
                multiline
                events={{ hover: true, focus: true, touch: true }}
                label={
                  <>
                    Estoque PDV: {formatNumber(estoque_pdv ?? 0, 3)}
                    <br />
                    Consumo diário: {formatNumber(consumo_medio_diario ?? 0, 1, 1)}
                  </>
                }
              >
                <strong className={`${styles.toned} ${toneClass(toneOfDays(days))}`}>
                  {countOf(Math.round(days), 'dia', 'dias')}
                </strong>
              </Tooltip>
            );
          },
        },
        {
          key: 'data',
          title: 'Data Ruptura',
          // A positive distance is worded as the future and a negative one as the past, so a date
          // already gone by still reads correctly. Without a date there is a dash.
          cell: ({ data_estimada_ruptura: day }) =>
            day ? `${formatDayMonth(day)} (${relative.format(daysBetween(today, day), 'day')})` : '-',
        },
        { key: 'vendedor', title: 'Vendedor', cell: ({ vendedor }) => vendedor?.nome ?? '-' },
        {
          key: 'acoes',
          title: 'Ações',
          align: 'right',
          onPhone: 'corner',
          cell: (alert) => (
            <ActionIcon
              aria-label={`Marcar como resolvido: ${alert.produto?.nome}, ${customerOf(alert)}`}
              title="Marcar como resolvido"
              loading={resolving === alert.id}
              disabled={resolve.isPending}
              onClick={() => {
                // Set before the call starts, so the spinner appears on this row together with the
                // disabling of the others.
                setResolving(alert.id);
                // Giving then both handlers turns a failure into a notice, so no rejection is left
                // unhandled. The finally step runs after either outcome and takes the spinner
                // away.
                resolve
                  .mutateAsync(alert.id)
                  .then(
                    () => notice.success('Alerta marcado como resolvido'),
                    () => notice.error('Erro ao resolver alerta'),
                  )
                  .finally(() => setResolving(null));
              }}
            >
              <IconCheck size={20} aria-hidden />
            </ActionIcon>
          ),
        },
      ]}
    />
  );
}
