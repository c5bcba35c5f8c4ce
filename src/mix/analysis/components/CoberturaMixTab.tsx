/*
 * Reports how far customers buy the mix meant for their type, with a period, band filter, search
 * and a dialog for one customer. CoberturaMixTab reads the period from the address and loads the
 * report; Coverage then filters the loaded customers in the browser, so changing the band or the
 * search does not change the report's period. The tiles show the figures of the whole report,
 * while the list and its count follow the filters. Period and band are kept as address parameters,
 * whose values have to be checked before use.
 */
import { NativeSelect, Pill, Text } from '@mantine/core';
import { useMemo, useState } from 'react';
import { ViewDialog } from '@/kit/dialogs/ViewDialog';
import { SearchField } from '@/kit/fields/SearchField';
import { QueryState } from '@/kit/lists/QueryState';
import { VirtualList } from '@/kit/lists/VirtualList';
import { KpiGrid, KpiTile } from '@/kit/marks/KpiTile';
import { Section } from '@/kit/page/Section';
import { useAddressParam } from '@/kit/page/useAddressParam';
import { useAddressSearch } from '@/kit/page/useAddressSearch';
import { ClientMixAnalysisCard } from '@/mix/components/ClientMixAnalysisCard';
import { formatNumber } from '@/shared/numbers';
import { countOf, textFinder } from '@/shared/text';
import { useMixCoverageReport } from '../data/mixCoverage';
import { type Band, bandLooks, bandOf, type CoveredCustomer, type mixCoverage } from '../rules/coverage';
import styles from './analysis.module.css';
import { CoberturaMixClienteRow } from './CoberturaMixClienteRow';

/**
 * Kept as strings because both the address and the select work with strings; they become numbers
 * when the report is asked for.
 */
const WINDOWS = ['30', '60', '90', '180'] as const;

/** Which customers buy the mix that suits their type, and which don't. */
export function CoberturaMixTab() {
  const [wanted, setDias] = useAddressParam<string>('dias', '90');
  // The address can hold anything, so the value is looked up among the windows: '60' stays '60',
  // while '45' is not found and becomes '90'.
  const dias = WINDOWS.find((days) => days === wanted) ?? '90';
  const report = useMixCoverageReport(Number(dias));
  // The period select is built here, where its state lives, and handed down as a node so that
  // Coverage can place it beside the search field.
  return (
    <div className={styles.tab}>
      <QueryState query={report}>
        {(data) => (
          <Coverage
            {...data}
            dias={Number(dias)}
            window={
              <NativeSelect
                label="Período"
                size="md"
                data={WINDOWS.map((value) => ({ value, label: `Últimos ${value} dias` }))}
                value={dias}
                onChange={(event) => setDias(event.currentTarget.value)}
              />
            }
          />
        )}
      </QueryState>
    </div>
  );
}

/**
 * Derived from mixCoverage, so a change to the report's shape shows up here as a type error.
 */
type Props = ReturnType<typeof mixCoverage> & { dias: number; window: React.ReactNode };

/**
 * Inside this component, window is the select passed in and hides the browser's global of that
 * name.
 */
function Coverage({ clientes, resumo, dias, window }: Props) {
  // The type is a promise, not a check: the address may carry a band that does not exist, which
  // the filter below allows for.
  const [band, setBand] = useAddressParam<Band | 'todos'>('faixa', 'todos');
  const [search, setSearch] = useAddressSearch();
  // Holds the whole row, not its id, so the dialog stays filled even if a filter takes that
  // customer out of the list.
  const [opened, setOpened] = useState<CoveredCustomer | null>(null);
  // The finder is rebuilt when the customers change, not on each keystroke.
  const find = useMemo(
    () =>
      textFinder(clientes, (row) => [
        row.cliente_nome,
        row.cliente_codigo,
        row.tipo_cliente_nome,
        row.vendedor_nome,
      ]),
    [clientes],
  );
  const shown = useMemo(() => {
    const found = find(search);
    return Object.hasOwn(bandLooks, band)
      ? found.filter(({ cobertura_percentual }) => bandOf(cobertura_percentual) === band)
      : found;
  }, [find, search, band]);
  // Choosing the active band again clears the filter; choosing another one replaces it.
  const toggle = (chosen: Band) => setBand(band === chosen ? 'todos' : chosen);
  const look = band !== 'todos' ? bandLooks[band] : undefined;
  return (
    <>
      <KpiGrid>
        <KpiTile title="Total Clientes" value={formatNumber(resumo.total_clientes)} />
        <KpiTile title="Média Cobertura" value={`${resumo.media_cobertura}%`} />
        <KpiTile
          title="Alta (≥80%)"
          value={resumo.clientes_cobertura_alta}
          tone={band === 'alta' ? 'success' : undefined}
          onClick={() => toggle('alta')}
        />
        <KpiTile
          title="Média (50-79%)"
          value={resumo.clientes_cobertura_media}
          tone={band === 'media' ? 'warning' : undefined}
          onClick={() => toggle('media')}
        />
        <KpiTile
          title="Baixa/Zero"
          value={resumo.clientes_cobertura_baixa + resumo.clientes_sem_compra}
          tone={band === 'baixa' ? 'orange' : band === 'zero' ? 'danger' : undefined}
          onClick={() => setBand(band === 'baixa' ? 'zero' : band === 'zero' ? 'todos' : 'baixa')}
        />
      </KpiGrid>
      <div className={styles.filters}>
        <SearchField
          label="Buscar"
          value={search}
          onChange={setSearch}
          placeholder="Buscar cliente, código, tipo ou vendedor..."
        />
        {window}
      </div>
      {look && (
        <Pill
          size="lg"
          withRemoveButton
          onRemove={() => setBand('todos')}
          removeButtonProps={{ 'aria-label': 'Tirar filtro', 'aria-hidden': false, tabIndex: 0 }}
          className={styles.filter}
        >
          Filtro: {look.label}
        </Pill>
      )}
      <Section
        title="Clientes por Cobertura de Mix"
        description={countOf(shown.length, 'cliente encontrado', 'clientes encontrados')}
      >
        {shown.length === 0 ? (
          <Text c="dimmed">Nenhum cliente encontrado com os filtros selecionados.</Text>
        ) : (
          <VirtualList
            label="Clientes por Cobertura de Mix"
            items={shown}
            itemKey={({ cliente_id }) => cliente_id}
            estimatedHeight={96}
            renderItem={(row) => <CoberturaMixClienteRow cliente={row} onOpen={() => setOpened(row)} />}
          />
        )}
      </Section>
      <ViewDialog opened={opened !== null} onClose={() => setOpened(null)} title={opened?.cliente_nome}>
        {opened && (
          <ClientMixAnalysisCard
            clienteId={opened.cliente_id}
            tipoClienteId={opened.tipo_cliente_id}
            days={dias}
            products={
              opened.por_linha
                ? undefined
                : {
                    percent: opened.cobertura_percentual,
                    bought: opened.produtos_comprados,
                    total: opened.produtos_total,
                  }
            }
          />
        )}
      </ViewDialog>
    </>
  );
}
