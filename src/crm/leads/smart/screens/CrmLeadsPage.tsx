import { ActionIcon, Button } from '@mantine/core';
import {
  IconBriefcase,
  IconCalendarPlus,
  IconDownload,
  IconEye,
  IconHistory,
  IconPhone,
  IconPlayerPlay,
  IconSettings,
  IconSparkles,
  IconTargetArrow,
  IconTrash,
  IconWand,
} from '@tabler/icons-react';
import { memo, useMemo, useState } from 'react';
import { useAllVendedores } from '@/access/data/vendedores';
import { CrmPage } from '@/crm/core/components/CrmPage';
import { AgendarVisitaRotaDialog } from '@/crm/core/scheduling/components/AgendarVisitaRotaDialog';
import { HistoricoComprasDialog } from '@/customers/health/components/HistoricoComprasDialog';
import { confirmDeletion } from '@/kit/dialogs/confirmAction';
import { ViewDialog } from '@/kit/dialogs/ViewDialog';
import { SearchField } from '@/kit/fields/SearchField';
import { DataTable } from '@/kit/lists/DataTable';
import { QueryState } from '@/kit/lists/QueryState';
import { RowMenu } from '@/kit/lists/RowMenu';
import { TwoLines } from '@/kit/lists/TwoLines';
import parts from '@/kit/look/parts.module.css';
import { KpiGrid, KpiTile } from '@/kit/marks/KpiTile';
import { StatusPill } from '@/kit/marks/StatusPill';
import { useAddressParam } from '@/kit/page/useAddressParam';
import { useAddressSearch } from '@/kit/page/useAddressSearch';
import { useIsPhone } from '@/kit/page/useIsPhone';
import { SelectField } from '@/kit/pickers/SelectField';
import { formatMoney } from '@/shared/money';
import { notice } from '@/shared/notices';
import { countOf, joinFilled, textFinder } from '@/shared/text';
import { ConfiguracoesLeadsSheet } from '../components/ConfiguracoesLeadsSheet';
import { GerarLeadsDialog } from '../components/GerarLeadsDialog';
import { GerarLeadsIADialog } from '../components/GerarLeadsIADialog';
import { LeadDetailDialog } from '../components/LeadDetailDialog';
import { ReasonText, ScoreMark } from '../components/LeadMarks';
import { LeadsGeradosDialog } from '../components/LeadsGeradosDialog';
import styles from '../components/leads.module.css';
import { useConvertLead, useConvertLeads, useCreateLeadActivity, useExportLeads } from '../data/leadDeeds';
import { type CrmLead, useCrmLeads, useDeleteCrmLead, useDeleteCrmLeads } from '../data/leads';
import type { GeneratedLead } from '../rules/generation';
import { leadModeLabel, leadStatus, leadStatuses, withHidden } from '../rules/leads';

const statusOptions = [{ value: 'all', label: 'Todos os Status' }, ...leadStatuses];
const tiles = [
  { status: 'all', title: 'Total' },
  { status: 'NOVO', title: 'Novos', tone: 'info' },
  { status: 'EM_CONTATO', title: 'Em Contato', tone: 'warning' },
  { status: 'CONVERTIDO', title: 'Convertidos', tone: 'success' },
  { status: 'PERDIDO', title: 'Perdidos', tone: 'danger' },
] as const;

type Open = 'rules' | 'text' | 'settings' | null;
type About = { deed: 'history' | 'visit'; lead: CrmLead } | null;

/** Customers worth a call: found, weighed, called, and turned into deals. */
export function CrmLeadsPage() {
  const leads = useCrmLeads();
  const isPhone = useIsPhone();
  const sellers = useAllVendedores();
  const [status, setStatus] = useAddressParam<string>('status', 'all');
  const [seller, setSeller] = useAddressParam<string>('vendedor', 'all');
  const [shownId, setShownId] = useAddressParam<string>('lead', '');
  const [search, setSearch] = useAddressSearch();
  const [open, setOpen] = useState<Open>(null);
  const [generated, setGenerated] = useState<GeneratedLead[] | null>(null);
  const [about, setAbout] = useState<About>(null);
  const [selected, setSelected] = useState<string[]>([]);
  /** Saved just now, and to be selected as soon as the list holds them. */
  const [awaited, setAwaited] = useState<string[]>([]);
  const exportLeads = useExportLeads();

  const all = leads.data;
  const filtered = useMemo(
    () =>
      all?.filter(
        (lead) =>
          (status === 'all' || lead.status === status) && (seller === 'all' || lead.vendedor_id === seller),
      ) ?? [],
    [all, status, seller],
  );
  const find = useMemo(
    () => textFinder(filtered, ({ cliente, motivo }) => [cliente?.razao_social, cliente?.codigo, motivo]),
    [filtered],
  );
  const listed = useMemo(() => find(search), [find, search]);
  const shown = all?.find(({ id }) => id === shownId);

  if (awaited.length > 0 && all?.some(({ id }) => id === awaited[0])) {
    setAwaited([]);
    setSelected(filtered.map(({ id }) => id));
  }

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
        {(list) => (
          <KpiGrid>
            {tiles.map(({ status: counted, ...tile }) => (
              <KpiTile
                key={counted}
                {...tile}
                value={
                  counted === 'all' ? list.length : list.filter((lead) => lead.status === counted).length
                }
              />
            ))}
          </KpiGrid>
        )}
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
          value={status}
          onChange={(value) => setStatus(value ?? 'all')}
        />
        <SelectField
          label="Vendedor"
          hideLabel
          placeholder="Todos os Vendedores"
          query={sellers}
          toOption={({ id, nome }) => ({ value: id, label: nome })}
          value={seller === 'all' ? null : seller}
          onChange={(value) => setSeller(value ?? 'all')}
          clearable
        />
        <Button
          variant="default"
          leftSection={<IconDownload size={18} aria-hidden />}
          loading={exportLeads.isPending}
          disabled={!all}
          onClick={() => exportLeads.mutate(listed)}
        >
          Exportar
        </Button>
      </div>
      {selected.length > 0 && (
        <SelectionBar selected={selected} loaded={filtered} onClear={() => setSelected([])} />
      )}
      {all && (
        <LeadTable
          listed={listed}
          selected={selected}
          onSelect={(chosen) =>
            setSelected(
              withHidden(
                selected,
                listed.map(({ id }) => id),
                chosen,
              ),
            )
          }
          onOpen={setShownId}
          onAbout={setAbout}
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

type BarProps = { selected: readonly string[]; loaded: readonly CrmLead[]; onClear: () => void };

function SelectionBar({ selected, loaded, onClear }: BarProps) {
  const convert = useConvertLeads();
  const remove = useDeleteCrmLeads();
  const isBusy = convert.isPending || remove.isPending;
  const count = selected.length;

  function createDeals() {
    const chosen = new Set(selected);
    convert.mutate(
      loaded.filter(({ id }) => chosen.has(id)),
      {
        onSuccess: ({ created, failed }) => {
          onClear();
          if (created > 0)
            notice.success(
              `${countOf(created, 'oportunidade criada', 'oportunidades criadas')} com sucesso!`,
            );
          if (failed > 0) notice.error(`${failed} oportunidade(s) não puderam ser criadas.`);
        },
      },
    );
  }

  async function deleteLeads() {
    const isSure = await confirmDeletion({
      title: `Tem certeza que deseja excluir ${countOf(count, 'lead', 'leads')}?`,
      message: 'Esta ação não pode ser desfeita.',
    });
    if (!isSure) return;
    remove.mutate(selected, {
      onSuccess: ({ deleted, failed }) => {
        onClear();
        if (deleted > 0)
          notice.success(`${countOf(deleted, 'lead excluído', 'leads excluídos')} com sucesso!`);
        if (failed > 0) notice.error(`${failed} lead(s) não puderam ser excluídos.`);
      },
    });
  }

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

type TableProps = {
  listed: readonly CrmLead[];
  selected: string[];
  onSelect: (selected: string[]) => void;
  onOpen: (id: string) => void;
  onAbout: (about: About) => void;
};

function LeadTable({ listed, selected, onSelect, onOpen, onAbout }: TableProps) {
  const remove = useDeleteCrmLead();
  const convert = useConvertLead();
  const call = useCreateLeadActivity();
  const deeds = { onOpen, onAbout, remove: remove.mutate, convert: convert.mutate, call: call.mutate };
  if (listed.length === 0) return <p>Nenhum lead encontrado. Clique em "Gerar Leads" para começar.</p>;
  return (
    <DataTable
      label="Leads"
      rows={listed}
      rowKey={({ id }) => id}
      onRowClick={({ id }) => onOpen(id)}
      selection={{ selected, onChange: onSelect }}
      columns={[
        {
          key: 'customer',
          title: 'Cliente',
          isMain: true,
          cell: ({ cliente }) =>
            cliente ? (
              <TwoLines
                main={cliente.razao_social}
                detail={joinFilled([cliente.codigo, joinFilled([cliente.cidade, cliente.uf], '/')], ' • ')}
              />
            ) : (
              '—'
            ),
        },
        { key: 'score', title: 'Score', cell: ({ score }) => <ScoreMark score={score} /> },
        {
          key: 'reason',
          title: 'Motivo',
          width: '24%',
          onPhone: 'wide',
          cell: (lead) => <ReasonText {...lead} />,
        },
        { key: 'mode', title: 'Modo', onPhone: 'hidden', cell: ({ modo }) => leadModeLabel(modo) },
        {
          key: 'status',
          title: 'Status',
          cell: (lead) => <StatusPill size="sm" {...leadStatus(lead.status)} />,
        },
        {
          key: 'value',
          title: 'Valor Sugerido',
          align: 'right',
          cell: ({ valor_sugerido }) => formatMoney(valor_sugerido ?? 0),
        },
        {
          key: 'seller',
          title: 'Vendedor',
          cell: ({ vendedor }) => vendedor?.nome ?? <span className={parts.quiet}>Não atribuído</span>,
        },
        {
          key: 'acoes',
          title: 'Ações',
          align: 'right',
          onPhone: 'corner',
          cell: (lead) => <LeadDeeds lead={lead} deeds={deeds} />,
        },
      ]}
    />
  );
}

type Deeds = Pick<TableProps, 'onOpen' | 'onAbout'> & {
  remove: (id: string) => void;
  convert: (converted: { lead: CrmLead; observations: string }) => void;
  call: (lead: CrmLead) => void;
};

/** Scrolling draws all rows in sight again; their menus need not follow. */
const LeadDeeds = memo(function LeadDeeds({ lead, deeds }: { lead: CrmLead; deeds: Deeds }) {
  return (
    <span className={parts.line}>
      <ActionIcon
        aria-label="Ver histórico de compras"
        title="Ver histórico de compras"
        onClick={() => deeds.onAbout({ deed: 'history', lead })}
      >
        <IconHistory size={18} aria-hidden />
      </ActionIcon>
      <RowMenu
        label={`Ações de ${lead.cliente?.razao_social ?? 'lead'}`}
        items={[
          { label: 'Ver Detalhes', icon: IconEye, onClick: () => deeds.onOpen(lead.id) },
          { label: 'Venda Guiada', icon: IconPlayerPlay, onClick: () => deeds.onOpen(lead.id) },
          {
            label: 'Criar Oportunidade',
            icon: IconTargetArrow,
            onClick: () => deeds.convert({ lead, observations: lead.observacoes ?? '' }),
          },
          { label: 'Criar Atividade', icon: IconPhone, onClick: () => deeds.call(lead) },
          {
            label: 'Agendar Visita na Rota',
            icon: IconCalendarPlus,
            onClick: () => deeds.onAbout({ deed: 'visit', lead }),
          },
          { label: 'Excluir', icon: IconTrash, danger: true, onClick: () => deeds.remove(lead.id) },
        ]}
      />
    </span>
  );
});
