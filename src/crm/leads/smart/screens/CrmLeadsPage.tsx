/*
 * Runs the screen where sales leads are generated, filtered, selected, exported, converted into
 * deals and deleted. The loaded leads are narrowed in steps, first by status and seller, then by
 * the search text, and the result feeds both the table and the export. Filters and the open lead
 * live in the address, while dialogs and ticks are local state. Generated proposals pass from
 * either generation dialog to a results dialog, and once saved there they are ticked as soon as
 * the reloaded list contains them. A bar below the filters then acts on the whole selection.
 */
import { ActionIcon, Button } from '@mantine/core';
import {
  IconBriefcase,
  IconDownload,
  IconSettings,
  IconSparkles,
  IconTrash,
  IconWand,
} from '@tabler/icons-react';
import { useMemo, useState } from 'react';
import { useAllVendedores } from '@/access/data/vendedores';
import { CrmPage } from '@/crm/core/components/CrmPage';
import { AgendarVisitaRotaDialog } from '@/crm/core/scheduling/components/AgendarVisitaRotaDialog';
import { HistoricoComprasDialog } from '@/customers/health/components/HistoricoComprasDialog';
import { confirmDeletion } from '@/kit/dialogs/confirmAction';
import { ViewDialog } from '@/kit/dialogs/ViewDialog';
import { SearchField } from '@/kit/fields/SearchField';
import { QueryState } from '@/kit/lists/QueryState';
import { RowMenu } from '@/kit/lists/RowMenu';
import parts from '@/kit/look/parts.module.css';
import { FigureRow } from '@/kit/marks/FigureRow';
import { KpiGrid, KpiTile } from '@/kit/marks/KpiTile';
import { useAddressParam } from '@/kit/page/useAddressParam';
import { useAddressSearch } from '@/kit/page/useAddressSearch';
import { useIsPhone } from '@/kit/page/useIsPhone';
import { SelectField } from '@/kit/pickers/SelectField';
import { notice } from '@/shared/notices';
import { countOf, textFinder } from '@/shared/text';
import { ConfiguracoesLeadsSheet } from '../components/ConfiguracoesLeadsSheet';
import { GerarLeadsDialog } from '../components/GerarLeadsDialog';
import { GerarLeadsIADialog } from '../components/GerarLeadsIADialog';
import { LeadDetailDialog } from '../components/LeadDetailDialog';
import { LeadsGeradosDialog } from '../components/LeadsGeradosDialog';
import { type About, LeadTable } from '../components/LeadTable';
import styles from '../components/leads.module.css';
import { useConvertLead, useConvertLeads, useCreateLeadActivity, useExportLeads } from '../data/leadDeeds';
import { type CrmLead, useCrmLeads, useDeleteCrmLead, useDeleteCrmLeads } from '../data/leads';
import type { GeneratedLead } from '../rules/generation';
import { leadStatuses, withHidden } from '../rules/leads';

/**
 * "all" is a value of this screen and not a status of a lead; the filter below treats it as no
 * restriction.
 */
const statusOptions = [{ value: 'all', label: 'Todos os Status' }, ...leadStatuses];
/**
 * Each key except "all" is compared with the status of a lead, so it must match a key of
 * leadStatusLabels exactly.
 */
const tiles = [
  { key: 'all', title: 'Total' },
  { key: 'NOVO', title: 'Novos', tone: 'info' },
  { key: 'EM_CONTATO', title: 'Em Contato', tone: 'warning' },
  { key: 'CONVERTIDO', title: 'Convertidos', tone: 'success' },
  { key: 'PERDIDO', title: 'Perdidos', tone: 'danger' },
] as const;

/**
 * One value for three dialogs, so at most one of them is open at a time.
 */
type Open = 'rules' | 'text' | 'settings' | null;

/** Customers worth a call: found, weighed, called, and turned into deals. */
export function CrmLeadsPage() {
  const leads = useCrmLeads();
  const isPhone = useIsPhone();
  const sellers = useAllVendedores();
  const [status, setStatus] = useAddressParam<string>('status', 'all');
  const [seller, setSeller] = useAddressParam<string>('vendedor', 'all');
  // Only the id is kept, so the dialog shows the lead as it currently is in the list, and an
  // address with this parameter opens it directly.
  const [shownId, setShownId] = useAddressParam<string>('lead', '');
  const [search, setSearch] = useAddressSearch();
  const [open, setOpen] = useState<Open>(null);
  // Null means there is nothing to present. An empty array is truthy, so a generation that
  // proposes nobody still opens the results dialog.
  const [generated, setGenerated] = useState<GeneratedLead[] | null>(null);
  // Shared by the purchase history and the visit dialog: the deed in it tells which one opens, and
  // the lead whom it is about.
  const [about, setAbout] = useState<About>(null);
  // Ids as they were ticked, possibly of leads that are gone by now. What is shown and acted on is
  // the pruned list, selected, further down.
  const [ticked, setTicked] = useState<string[]>([]);
  /** Saved just now, and to be selected as soon as the list holds them. */
  const [awaited, setAwaited] = useState<string[]>([]);
  const exportLeads = useExportLeads();
  const remove = useDeleteCrmLead();
  const convert = useConvertLead();
  const call = useCreateLeadActivity();

  const all = leads.data;
  // The fallback to an empty array sits inside the memo, so the array stays the same one while the
  // leads load and the memos below don't run again on each render. A lead without a seller appears
  // only when no seller is chosen.
  const filtered = useMemo(
    () =>
      all?.filter(
        (lead) =>
          (status === 'all' || lead.status === status) && (seller === 'all' || lead.vendedor_id === seller),
      ) ?? [],
    [all, status, seller],
  );
  // Apart from the search text on purpose: typing calls the finder again, but a new finder is made
  // only when the filtered rows change.
  const find = useMemo(
    () =>
      textFinder(filtered, ({ cliente, motivo }) => [
        cliente?.razao_social,
        cliente?.nome_fantasia,
        cliente?.codigo,
        motivo,
      ]),
    [filtered],
  );
  const listed = useMemo(() => find(search), [find, search]);
  // Looked up among all leads and not the filtered ones, so a lead opened from the address is
  // found even if the current filters hide it.
  const shown = all?.find(({ id }) => id === shownId);
  /** Without those that have been deleted or become a deal since. */
  const selected = useMemo(() => {
    // While the leads haven't loaded, this set is empty and nothing counts as selected.
    const there = new Set(all?.map(({ id }) => id));
    return ticked.filter((id) => there.has(id));
  }, [all, ticked]);

  // Runs during rendering, which React allows for a component's own state as long as the condition
  // soon turns false. Seeing the first saved id is taken as the sign that the reloaded list has
  // arrived.
  if (awaited.length > 0 && all?.some(({ id }) => id === awaited[0])) {
    // Ends the wait. Without this the condition would hold again on the next pass, and rendering
    // would never settle.
    setAwaited([]);
    // The address may take its new filter later than the list its rows.
    const isNew = (lead: CrmLead) =>
      lead.status === 'NOVO' && (seller === 'all' || lead.vendedor_id === seller);
    // Replaces earlier ticks with all NOVO leads of the chosen seller, those from before this save
    // included. The search text plays no part.
    setTicked(all.filter(isNew).map(({ id }) => id));
  }

  // Both generation dialogs end here. The one that is open closes in the same update that opens
  // the results, so the two don't overlap.
  function take(proposed: GeneratedLead[]) {
    setOpen(null);
    setGenerated(proposed);
  }

  return (
    <CrmPage
      title="Leads Inteligentes"
      subtitle={isPhone ? undefined : 'Gere oportunidades de venda baseadas no histórico dos clientes'}
      actions={
        <>
          {isPhone ? (
            <RowMenu
              label="Mais ações"
              items={[
                { label: 'Gerar com IA', icon: IconWand, onClick: () => setOpen('text') },
                { label: 'Configurações de Leads', icon: IconSettings, onClick: () => setOpen('settings') },
                ...(all
                  ? [{ label: 'Exportar', icon: IconDownload, onClick: () => exportLeads.mutate(listed) }]
                  : []),
              ]}
            />
          ) : (
            <>
              <ActionIcon
                size={44}
                variant="default"
                aria-label="Configurações de Leads"
                onClick={() => setOpen('settings')}
              >
                <IconSettings size={20} aria-hidden />
              </ActionIcon>
              <Button
                variant="default"
                leftSection={<IconWand size={18} aria-hidden />}
                onClick={() => setOpen('text')}
              >
                Gerar com IA
              </Button>
            </>
          )}
          <Button leftSection={<IconSparkles size={18} aria-hidden />} onClick={() => setOpen('rules')}>
            Gerar Leads
          </Button>
        </>
      }
    >
      <QueryState query={leads}>
        {(list) => {
          // Counted over the whole list, so the figures stay the same whatever the filters and the
          // search hide. The status inside the callback is the lead's own and shadows the filter
          // of the page.
          const figures = tiles.map(({ key, ...tile }) => ({
            ...tile,
            key,
            value: key === 'all' ? list.length : list.filter(({ status }) => status === key).length,
          }));
          return isPhone ? (
            <FigureRow figures={figures} />
          ) : (
            <KpiGrid>
              {figures.map(({ key, ...tile }) => (
                <KpiTile key={key} {...tile} />
              ))}
            </KpiGrid>
          );
        }}
      </QueryState>
      <div className={styles.filters}>
        <SearchField
          value={search}
          onChange={setSearch}
          placeholder="Buscar por cliente, código ou motivo..."
        />
        <SelectField
          label="Status"
          hideLabel
          options={statusOptions}
          // Two fields share a phone's line: the long words would be cut to the same "Todos os …".
          placeholder="Status"
          value={isPhone && status === 'all' ? null : status}
          onChange={(value) => setStatus(value ?? 'all')}
        />
        <SelectField
          label="Vendedor"
          hideLabel
          placeholder={isPhone ? 'Vendedor' : 'Todos os Vendedores'}
          query={sellers}
          toOption={({ id, nome }) => ({ value: id, label: nome })}
          value={seller === 'all' ? null : seller}
          onChange={(value) => setSeller(value ?? 'all')}
          clearable
        />
        {!isPhone && (
          <Button
            variant="default"
            leftSection={<IconDownload size={18} aria-hidden />}
            loading={exportLeads.isPending}
            disabled={!all}
            onClick={() => exportLeads.mutate(listed)}
          >
            Exportar
          </Button>
        )}
      </div>
      {ticked.length > 0 && (
        <SelectionBar selected={selected} loaded={filtered} onClear={() => setTicked([])} />
      )}
      {all && (
        <LeadTable
          listed={listed}
          selected={selected}
          onSelect={(chosen) =>
            setTicked(
              withHidden(
                selected,
                listed.map(({ id }) => id),
                chosen,
              ),
            )
          }
          deeds={{
            onOpen: setShownId,
            onAbout: setAbout,
            remove: remove.mutate,
            convert: convert.mutate,
            call: call.mutate,
          }}
        />
      )}

      <GerarLeadsDialog
        open={open === 'rules'}
        onOpenChange={(isOpen) => !isOpen && setOpen(null)}
        onGenerate={take}
      />
      <GerarLeadsIADialog
        open={open === 'text'}
        onOpenChange={(isOpen) => !isOpen && setOpen(null)}
        onGenerate={take}
      />
      <ConfiguracoesLeadsSheet
        open={open === 'settings'}
        onOpenChange={(isOpen) => !isOpen && setOpen(null)}
      />
      {generated && (
        <LeadsGeradosDialog
          leads={generated}
          onClose={() => setGenerated(null)}
          onSaveSuccess={(saved) => {
            // The filter moves to NOVO so that the saved leads come into view. Their ids then wait
            // in awaited until the list holds the first of them; if none were saved, the ticks
            // stay as they are.
            setStatus('NOVO');
            setAwaited(saved);
          }}
        />
      )}
      {shown && <LeadDetailDialog key={shown.id} lead={shown} onClose={() => setShownId('')} />}
      {shownId && all && !shown && !leads.isFetching && (
        <ViewDialog opened onClose={() => setShownId('')} title="Lead não encontrado">
          Ele foi excluído ou já virou oportunidade.
        </ViewDialog>
      )}
      <HistoricoComprasDialog
        open={about?.deed === 'history'}
        onOpenChange={(isOpen) => !isOpen && setAbout(null)}
        clienteId={about?.lead.cliente_id ?? ''}
        clienteName={about?.lead.cliente?.razao_social}
      />
      <AgendarVisitaRotaDialog
        open={about?.deed === 'visit'}
        onOpenChange={(isOpen) => !isOpen && setAbout(null)}
        lead={about?.lead ?? null}
      />
    </CrmPage>
  );
}

/**
 * Keeps the error notice short when many conversions fail at once.
 */
const MOST_NAMES = 5;

/** Which leads are still there to be tried again. */
function namesOf(leads: readonly CrmLead[]) {
  // With seven leads this takes five names and the text ends in " e mais 2"; with five or fewer
  // there is no ending. A lead without a client is listed as "Novo cliente".
  const names = leads.slice(0, MOST_NAMES).map(({ cliente }) => cliente?.razao_social ?? 'Novo cliente');
  const others = leads.length - names.length;
  return `${names.join(', ')}${others > 0 ? ` e mais ${others}` : ''}`;
}

type BarProps = { selected: readonly string[]; loaded: readonly CrmLead[]; onClear: () => void };

/**
 * The page renders this while raw ticks exist, even if none of them is left in the list. The
 * component thus stays mounted, with its hooks, until onClear empties the ticks, and can still
 * report the result of a write that removed its own leads.
 */
function SelectionBar({ selected, loaded, onClear }: BarProps) {
  const convert = useConvertLeads();
  const remove = useDeleteCrmLeads();
  // Either write blocks both buttons, so the same leads can't be converted and deleted at once
  // from here. Each button shows only its own progress.
  const isBusy = convert.isPending || remove.isPending;
  const count = selected.length;

  function createDeals() {
    const chosen = new Set(selected);
    convert.mutate(
      loaded.filter(({ id }) => chosen.has(id)),
      {
        // A run can succeed in part, so both notices may appear. The ticks are cleared either way,
        // which is why the leads that failed are named.
        onSuccess: ({ created, failed }) => {
          onClear();
          if (created > 0)
            notice.success(
              `${countOf(created, 'oportunidade criada', 'oportunidades criadas')} com sucesso!`,
            );
          if (failed.length > 0)
            notice.error(`${failed.length} oportunidade(s) não puderam ser criadas.`, {
              description: namesOf(failed),
            });
        },
      },
    );
  }

  // The number in the question and the ids deleted come from the same render, the one in which the
  // button was clicked. A list that changes while the question is open therefore doesn't alter
  // what was agreed to.
  async function deleteLeads() {
    const isSure = await confirmDeletion({
      title: `Tem certeza que deseja excluir ${countOf(count, 'lead', 'leads')}?`,
      message: 'Esta ação não pode ser desfeita.',
    });
    // Leaves the selection as it was, so a refusal costs no ticks.
    if (!isSure) return;
    remove.mutate(selected, {
      // Here failed is a number, whereas the conversion above hands back the leads themselves, so
      // this notice can only say how many.
      onSuccess: ({ deleted, failed }) => {
        onClear();
        if (deleted > 0)
          notice.success(`${countOf(deleted, 'lead excluído', 'leads excluídos')} com sucesso!`);
        if (failed > 0) notice.error(`${failed} lead(s) não puderam ser excluídos.`);
      },
    });
  }

  // The last ones may leave the list before their write has told how it ended.
  if (count === 0) return null;
  return (
    <div className={parts.toolbar}>
      <strong role="status">{countOf(count, 'lead selecionado', 'leads selecionados')}</strong>
      <Button
        leftSection={<IconBriefcase size={18} aria-hidden />}
        loading={convert.isPending}
        disabled={isBusy}
        onClick={createDeals}
      >
        Criar {countOf(count, 'Oportunidade', 'Oportunidades')}
      </Button>
      <Button
        variant="light"
        color="red"
        leftSection={<IconTrash size={18} aria-hidden />}
        loading={remove.isPending}
        disabled={isBusy}
        onClick={deleteLeads}
      >
        Excluir {countOf(count, 'Lead', 'Leads')}
      </Button>
      <Button variant="subtle" onClick={onClear}>
        Limpar Seleção
      </Button>
    </div>
  );
}
