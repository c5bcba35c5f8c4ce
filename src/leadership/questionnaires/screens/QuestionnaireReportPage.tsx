/*
 * Shows the answered questionnaires of a period as expandable rows with summary tiles, and exports
 * them to Excel or PDF. The filters live in the page and feed the report query; the filter section
 * only sends back complete new filters. The rows, the tiles and the export all start from the same
 * query result, so an exported file holds the items that the current filters gave.
 */
import { Button } from '@mantine/core';
import { IconClipboardOff, IconFileSpreadsheet, IconFileText } from '@tabler/icons-react';
import { useState } from 'react';
import { useIsAdmin } from '@/access/data/roles';
import { DateField } from '@/kit/fields/DateField';
import { QueryState } from '@/kit/lists/QueryState';
import { VirtualList } from '@/kit/lists/VirtualList';
import { KpiGrid, KpiTile } from '@/kit/marks/KpiTile';
import { Section } from '@/kit/page/Section';
import { useAddressFilters } from '@/kit/page/useAddressFilters';
import { SelectField } from '@/kit/pickers/SelectField';
import { useTiposCompromisso } from '@/leadership/agenda/data/appointments';
import { LeadershipLayout } from '@/leadership/frame/components/LeadershipLayout';
import { useCurrentLeader } from '@/leadership/frame/data/leader';
import { dayKeyOf } from '@/shared/dates';
import { explainFailure } from '@/shared/errors';
import type { VendedorId } from '@/shared/ids';
import { notice } from '@/shared/notices';
import { toggled } from '@/shared/toggled';
import { BandMark } from '../components/BandMark';
import { QuestionnaireReportRow } from '../components/QuestionnaireReportRow';
import styles from '../components/report.module.css';
import { type ReportFilters, useRelatorioQuestionarios, useSubordinadosAtivos } from '../data/report';
import { type QuestionnaireReportItem, summaryOf } from '../rules/report';

const thisMonth = (now = new Date()): ReportFilters => ({
  from: dayKeyOf(new Date(now.getFullYear(), now.getMonth(), 1)),
  to: dayKeyOf(new Date(now.getFullYear(), now.getMonth() + 1, 0)),
  sellerId: null,
  typeId: null,
});

/**
 * The titles double as React keys in the head, so each must differ from the others; the blank one
 * can stand there only once.
 */
const COLUMNS = ['', 'Data', 'Horário', 'Tipo', 'Vendedor', 'Cliente', 'Score', 'Faixa'];

export function QuestionnaireReportPage() {
  const { vendedorId } = useCurrentLeader();
  // Comparing with `true` makes a role that is still loading or could not be loaded count as no
  // admin.
  const isAdmin = useIsAdmin().data === true;
  // The function itself is passed, so React calls it once, on mounting, without arguments, and
  // `now` takes its default. The same object then serves as the starting filters and as the target
  // of 'Limpar', even if the month changes while the page is open.
  const [usual] = useState(thisMonth);
  const [filters, setFilters] = useAddressFilters<ReportFilters>(usual);
  const report = useRelatorioQuestionarios(vendedorId, isAdmin, filters);

  async function save(type: 'Excel' | 'PDF') {
    const items = report.data;
    // Missing data has two causes, which the message keeps apart: the query failed, or it has not
    // finished yet.
    if (!items) {
      return notice.error(report.error ? explainFailure(report.error) : 'O relatório ainda está carregando');
    }
    // An empty result is stopped here, before the export code is loaded, so no file without rows
    // is made.
    if (items.length === 0) return notice.error('Nenhum dado para exportar');
    try {
      // The export module is loaded only when a file is asked for, which keeps it out of the
      // page's first load. The import stands inside the `try` so that a failure to load it is
      // reported like a failure to write the file.
      const { saveReportPdf, saveReportWorkbook } = await import('../data/reportFiles');
      // The `await` holds back the success message until the file function has finished and lets
      // its rejection reach the `catch`. Only the PDF is given the filters besides the items.
      await (type === 'PDF' ? saveReportPdf(items, filters) : saveReportWorkbook(items));
      notice.success(`Relatório ${type} exportado!`);
    } catch (error) {
      notice.error(explainFailure(error));
    }
  }

  return (
    <LeadershipLayout
      title="Relatório de Questionários"
      spansLeaders
      subtitle="Visualize respostas e scores dos acompanhamentos"
      help={{
        title: 'Relatório de Questionários',
        description: 'Análise consolidada de todas as avaliações realizadas em campo.',
        items: [
          'Visualize scores e faixas de desempenho',
          'Expanda linhas para ver respostas detalhadas',
          'Exporte para Excel ou PDF',
        ],
        tip: 'Use os filtros para analisar períodos ou vendedores específicos.',
      }}
      actions={
        <>
          <Button
            variant="default"
            leftSection={<IconFileSpreadsheet size={18} aria-hidden />}
            onClick={() => save('Excel')}
          >
            Excel
          </Button>
          <Button
            variant="default"
            leftSection={<IconFileText size={18} aria-hidden />}
            onClick={() => save('PDF')}
          >
            PDF
          </Button>
        </>
      }
    >
      <Filters
        leaderId={vendedorId}
        isAdmin={isAdmin}
        filters={filters}
        onChange={setFilters}
        onClear={() => setFilters(usual)}
      />
      <QueryState
        query={report}
        empty={{
          icon: IconClipboardOff,
          title: 'Nenhum questionário encontrado para os filtros selecionados',
        }}
      >
        {(items) => <Report items={items} />}
      </QueryState>
    </LeadershipLayout>
  );
}

type FiltersProps = {
  leaderId: VendedorId | null;
  isAdmin: boolean;
  filters: ReportFilters;
  onChange: (filters: ReportFilters) => void;
  onClear: () => void;
};

/**
 * Keeps no state of its own: each field shows its part of `filters` and reports changes upwards.
 * An emptied date is stored as '' because `from` and `to` are strings, and `|| null` turns it back
 * into the empty value for the field.
 */
function Filters({ leaderId, isAdmin, filters, onChange, onClear }: FiltersProps) {
  const sellers = useSubordinadosAtivos(leaderId, isAdmin);
  const types = useTiposCompromisso();
  // Merges a partial change into the present filters, so picking a type leaves the period and the
  // seller as they were.
  const change = (changes: Partial<ReportFilters>) => onChange({ ...filters, ...changes });
  return (
    <Section
      title="Filtros"
      actions={
        <Button variant="subtle" onClick={onClear}>
          Limpar
        </Button>
      }
    >
      <div className={styles.filters}>
        <div className={styles.day}>
          <DateField
            label="Data Início"
            placeholder="Selecione"
            clearable
            value={filters.from || null}
            onChange={(day) => change({ from: day ?? '' })}
          />
        </div>
        <div className={styles.day}>
          <DateField
            label="Data Fim"
            placeholder="Selecione"
            clearable
            value={filters.to || null}
            onChange={(day) => change({ to: day ?? '' })}
          />
        </div>
        <SelectField
          label="Vendedor"
          placeholder="Todos"
          clearable
          query={sellers}
          toOption={({ id, nome }) => ({ value: id, label: nome })}
          value={filters.sellerId}
          onChange={(id) => change({ sellerId: id as VendedorId | null })}
        />
        <SelectField
          label="Tipo"
          placeholder="Todos"
          clearable
          query={types}
          toOption={({ id, descricao }) => ({ value: id, label: descricao })}
          value={filters.typeId}
          onChange={(typeId) => change({ typeId })}
        />
      </div>
    </Section>
  );
}

function Report({ items }: { items: readonly QuestionnaireReportItem[] }) {
  // Holds the ids of the open rows rather than their positions, so the same appointments stay open
  // when the order of the list changes. Keeping it here instead of in the row also lets an open
  // row survive being unmounted and mounted again.
  const [expanded, setExpanded] = useState<readonly string[]>([]);
  // Counted over all items, not just the rows in view. `summaryOf` groups bands by name, which
  // makes the name a unique key for the tiles; a band that nobody reached gets no tile.
  const { count, average, bands } = summaryOf(items);
  return (
    <>
      <div>
        <div className={`${styles.head} ${styles.titles}`} aria-hidden>
          {COLUMNS.map((name) => (
            <span key={name}>{name}</span>
          ))}
        </div>
        <VirtualList
          label="Questionários respondidos"
          items={items}
          itemKey={({ id }) => id}
          gap={8}
          renderItem={(item) => (
            <QuestionnaireReportRow
              item={item}
              isExpanded={expanded.includes(item.id)}
              onToggle={() => setExpanded(toggled(expanded, item.id))}
            />
          )}
        />
      </div>
      <KpiGrid>
        <KpiTile title="Total de registros" value={count} />
        <KpiTile title="Média de score" value={average} />
        {bands.map((band) => (
          <KpiTile
            key={band.nome}
            title={band.nome}
            value={<BandMark nome={String(band.count)} cor={band.cor} />}
          />
        ))}
      </KpiGrid>
    </>
  );
}
