/*
 * Lays out the editing of one plan: its fields, the starting point, the actions, the metrics, the
 * customers as table or map, and the bar that saves. The plan's state belongs to `editor`, which
 * the caller supplies; the view, metrics and suggestion hooks are created here around it and
 * handed down. Ticks in the table, bulk changes on the map and applied suggestions therefore all
 * end in the same selections. Choosing a salesperson comes first, because the customers, the
 * suggestions and the measuring wait for the portfolio.
 */
import { Button, Progress, TextInput } from '@mantine/core';
import { IconDeviceFloppy, IconMapPinSearch, IconRoute, IconSparkles, IconUser } from '@tabler/icons-react';
import { useState } from 'react';
import { DateField } from '@/kit/fields/DateField';
import { FilterChips } from '@/kit/fields/FilterChips';
import { MessageCard } from '@/kit/lists/MessageCard';
import { QueryState } from '@/kit/lists/QueryState';
import { ActionBar } from '@/kit/page/ActionBar';
import { Section } from '@/kit/page/Section';
import { SelectField } from '@/kit/pickers/SelectField';
import type { VendedorId } from '@/shared/ids';
import { ClienteAgendaDialog } from '@/visits/components/ClienteAgendaDialog';
import { clienteVisitaNaSemana } from '@/visits/rules/schedule';
import { isToBeLocated, useLocateClientes } from '../data/geolocation';
import { usePortfolioSizes } from '../data/portfolios';
import { countVisits } from '../rules/selections';
import { ClientesDoRoteiro } from './ClientesDoRoteiro';
import { LocalizarClienteDialog } from './LocalizarClienteDialog';
import { MetricsPanel } from './MetricsPanel';
import styles from './plans.module.css';
import { RoteirizacaoMapa } from './RoteirizacaoMapa';
import { RoteirizacaoSuggestionDialog } from './RoteirizacaoSuggestionDialog';
import { RoteiroClienteFiltros } from './RoteiroClienteFiltros';
import { StartingPoint } from './StartingPoint';
import { useClientesView } from './useClientesView';
import type { PlanEditor } from './usePlanEditor';
import { usePlanMetrics } from './usePlanMetrics';
import { useSuggestions } from './useSuggestions';

/**
 * The position in the list is the week's value: 'Todas' becomes '0' and 'Sem 3' becomes '3'.
 * Reordering the labels would therefore change which week each one selects.
 */
const weekOptions = ['Todas', 'Sem 1', 'Sem 2', 'Sem 3', 'Sem 4'].map((label, week) => ({
  value: String(week),
  label,
}));

/** One salesperson's weeks: his customers, and the days on which each is visited. */
export function RoteiroEditor({ editor, onSalvar }: { editor: PlanEditor; onSalvar: () => void }) {
  const { clientes, selections, vendedor } = editor;
  // Created here and not in `Customers`, because the metrics and the summary in the save bar must
  // follow the same week as the table.
  const view = useClientesView(clientes);
  const metrics = usePlanMetrics(editor, view.week);
  const suggestions = useSuggestions(editor);
  // Holds back suggestions and measuring until the portfolio has arrived, and also while a
  // measurement is running.
  const isBusy = metrics.isRunning || !editor.portfolio.data;
  // Customers can be in the map with an empty list of days, so the lists are checked and not just
  // counted: with two days, none and one day, the result is 2. "Calcular KM" needs at least 2, and
  // the hook checks again, since it counts only stops that can be placed.
  const planned = [...editor.daysOf.values()].filter((dias) => dias.length > 0).length;

  async function save() {
    // `saveRoteiro` answers false, without throwing, when something is missing or the write fails.
    // The caller is told only about a stored plan, so in the other cases the editor stays open
    // with its contents.
    if (await editor.saveRoteiro()) onSalvar();
  }

  return (
    <>
      <Section>
        <PlanFields editor={editor} />
        {vendedor && <StartingPoint key={vendedor.id} vendedor={vendedor} isPlaced={editor.base !== null} />}
        <div className={styles.actions}>
          <Button
            variant="default"
            leftSection={<IconSparkles size={18} aria-hidden />}
            disabled={!editor.vendedorId || isBusy}
            onClick={suggestions.openDialog}
          >
            Gerar Sugestão
          </Button>
          <Button
            variant="default"
            leftSection={<IconRoute size={18} aria-hidden />}
            disabled={planned < 2 || isBusy}
            loading={metrics.isRunning}
            onClick={metrics.calcularKmRoteiro}
          >
            Calcular KM
          </Button>
          <LocateButton editor={editor} />
        </div>
        <MetricsPanel {...metrics} />
      </Section>

      <Section>
        {editor.vendedorId ? (
          <QueryState query={editor.portfolio}>{() => <Customers editor={editor} view={view} />}</QueryState>
        ) : (
          <MessageCard icon={IconUser} title="Selecione um vendedor" />
        )}
      </Section>

      <ActionBar
        summary={
          <span role="status">
            {view.week
              ? `${countVisits(selections, editor.clientesById, view.week).total} clientes na semana`
              : `${planned} clientes com roteiro`}
          </span>
        }
      >
        <Button
          leftSection={<IconDeviceFloppy size={18} aria-hidden />}
          disabled={!editor.canSave}
          loading={editor.isSaving}
          onClick={save}
        >
          Salvar Roteiro
        </Button>
      </ActionBar>
      <RoteirizacaoSuggestionDialog {...suggestions.dialog} />
    </>
  );
}

/**
 * The salesperson can be changed only while the plan is new. The list is held back until the
 * portfolio sizes are there, because without them everyone but the chosen one would count as
 * having no customers and drop out.
 */
function PlanFields({ editor }: { editor: PlanEditor }) {
  const sizes = usePortfolioSizes();
  // An unknown size counts as 0. With sizes of 12 and 0, the first salesperson is offered and the
  // second only if already chosen; that exception, repeated for inactive ones in `toOption`, lets
  // a stored plan still show its salesperson's name.
  const isOffered = (id: VendedorId) => id === editor.vendedorId || (sizes.data?.[id] ?? 0) > 0;
  return (
    <div className={styles.fields}>
      <SelectField
        label="Vendedor"
        placeholder="Selecione..."
        disabled={!editor.isNew}
        description={editor.isNew ? undefined : 'O roteiro pertence aos clientes deste vendedor'}
        query={sizes.data ? editor.vendedores : { ...sizes, data: undefined }}
        toOption={({ id, nome, ativo }) =>
          (ativo || id === editor.vendedorId) && isOffered(id) ? { value: id, label: nome } : null
        }
        value={editor.vendedorId}
        onChange={(id) => editor.chooseVendedor(id as VendedorId | null)}
      />
      <TextInput
        label="Nome do Roteiro"
        placeholder="Roteiro Vendedor X"
        value={editor.nome}
        onChange={({ currentTarget }) => editor.setNome(currentTarget.value)}
      />
      <DateField label="Data Início" value={editor.dataInicio} onChange={editor.setDataInicio} />
    </div>
  );
}

/**
 * Offers to locate the customers that still need it and shows how far the run has come, for
 * example 25 percent at 3 of 12.
 */
function LocateButton({ editor }: { editor: PlanEditor }) {
  const { progress, locate } = useLocateClientes();
  // Worked out from the current customers on each render, so the number on the button follows the
  // portfolio data. The button also stays while `progress` is set, even if nobody is left in this
  // list.
  const lost = editor.clientes.filter(isToBeLocated);
  return (
    <>
      {(lost.length > 0 || progress) && (
        <Button
          variant="default"
          leftSection={<IconMapPinSearch size={18} aria-hidden />}
          loading={progress !== null}
          onClick={() => locate(lost)}
        >
          Geolocalizar ({lost.length})
        </Button>
      )}
      {progress && (
        <div className={styles.locating} role="status">
          <span>
            Geolocalizando... {progress.done}/{progress.total}
          </span>
          <span>{progress.success} encontrados</span>
          <Progress value={(100 * progress.done) / progress.total} aria-label="Geolocalização" />
        </div>
      )}
    </>
  );
}

type CustomersProps = { editor: PlanEditor; view: ReturnType<typeof useClientesView> };

/**
 * Shows the filters, the week chips and either the map or the table. The map receives the full
 * list of customers, the table only `view.shown`; both change days through the editor.
 */
function Customers({ editor, view }: CustomersProps) {
  const { clientes, daysOf, vendedor } = editor;
  // One state serves both dialogs, so at most one of them can be open.
  const [opened, setOpened] = useState<{ dialog: 'agenda' | 'mapa' | null; id: string | null }>({
    dialog: null,
    id: null,
  });
  // Looked up by id on each render, so an open dialog gets the refreshed customer when the
  // portfolio data changes. It is null when nothing was opened or the customer is no longer in the
  // portfolio.
  const cliente = (opened.id && editor.clientesById.get(opened.id)) || null;
  // Clears only the dialog and keeps the id, so the customer does not vanish from a dialog that is
  // just closing.
  const close = () => setOpened(({ id }) => ({ dialog: null, id }));
  // The day chips appear when there are days to offer or when a day is already set. Without the
  // second condition a day with no visits left could go on filtering the table with no chip to
  // remove it. Clicking the active chip clears the day.
  const { days } = countVisits(editor.selections, editor.clientesById, view.week);
  // Counts within the shown customers, so search and filters lower it, while the summary in the
  // save bar is taken from all selections. A customer needs both a visit in that week and at least
  // one day: of three who match the week, one without days leaves 2.
  const ofWeek = view.shown.filter(
    (each) => clienteVisitaNaSemana(each, view.week) && (daysOf.get(each.id)?.length ?? 0) > 0,
  ).length;

  return (
    <div className={styles.stack}>
      <RoteiroClienteFiltros view={view} all={clientes} />
      <div className={styles.filterRow}>
        <span className={styles.quiet}>Visualizar semana:</span>
        <FilterChips
          label="Visualizar semana"
          options={weekOptions}
          value={String(view.week)}
          onChange={view.setWeek}
        />
        {view.week > 0 && <span className={styles.quiet}>({ofWeek} clientes nesta semana)</span>}
      </div>
      {view.mode === 'mapa' ? (
        <RoteirizacaoMapa
          clientes={clientes}
          daysOf={daysOf}
          week={view.week}
          base={editor.base}
          baseLabel={vendedor?.base_endereco || vendedor?.nome || 'Base'}
          onBatchToggleDays={editor.toggleDays}
          onBulkSetDay={editor.setOneDay}
          onBulkRemoveDays={editor.removeDays}
        />
      ) : (
        <>
          {(days.length > 0 || view.day) && (
            <FilterChips
              label="Filtrar por dia de atendimento"
              options={[{ value: '', label: 'Todos os dias' }, ...days]}
              value={view.day ?? ''}
              onChange={(day) => view.setDay(day === view.day ? '' : day)}
            />
          )}
          {view.shown.length === 0 ? (
            <MessageCard icon={IconUser} title="Nenhum cliente encontrado" />
          ) : (
            <ClientesDoRoteiro
              clientes={view.shown}
              daysOf={daysOf}
              week={view.week}
              onToggleDay={(id, day) => editor.toggleDays(id, [day])}
              onLocate={({ id }) => setOpened({ dialog: 'mapa', id })}
              onSchedule={({ id }) => setOpened({ dialog: 'agenda', id })}
            />
          )}
        </>
      )}
      <LocalizarClienteDialog open={opened.dialog === 'mapa'} onOpenChange={close} cliente={cliente} />
      <ClienteAgendaDialog open={opened.dialog === 'agenda'} onOpenChange={close} cliente={cliente} />
    </div>
  );
}
