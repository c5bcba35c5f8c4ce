/*
 * Lists leads in a selectable table and offers actions on each row. The table holds no state: the
 * selection and the actions come from the parent, and clicks go back up as a lead id or the whole
 * lead, depending on what the action needs. The row actions are a memoized component, so their
 * props must keep their identity for redraws to be skipped.
 */
import {
  IconCalendarPlus,
  IconEye,
  IconHistory,
  IconPhone,
  IconPlayerPlay,
  IconTargetArrow,
  IconTrash,
} from '@tabler/icons-react';
import { memo } from 'react';
import { DataTable } from '@/kit/lists/DataTable';
import { RowButton } from '@/kit/lists/RowButton';
import { RowMenu } from '@/kit/lists/RowMenu';
import { TwoLines } from '@/kit/lists/TwoLines';
import parts from '@/kit/look/parts.module.css';
import { StatusPill } from '@/kit/marks/StatusPill';
import { formatMoney } from '@/shared/money';
import { joinFilled } from '@/shared/text';
import type { CrmLead } from '../data/leads';
import { leadModeLabel, leadStatus } from '../rules/leads';
import { ReasonText, ScoreMark } from './LeadMarks';

/** What else a row opens beside the lead itself. */
export type About = { deed: 'history' | 'visit'; lead: CrmLead } | null;

/** What the menu of a row does; the functions stay the same, or scrolling would draw every menu anew. */
type Deeds = {
  /**
   * Takes the id alone, as remove does, while the other actions receive the lead itself.
   */
  onOpen: (id: string) => void;
  onAbout: (about: About) => void;
  remove: (id: string) => void;
  /**
   * Wrapped in an object, unlike call, and typed with the lead only: no observations are passed
   * from the table.
   */
  convert: (converted: { lead: CrmLead }) => void;
  call: (lead: CrmLead) => void;
};

type Props = {
  /**
   * Readonly, since the rows belong to the caller and are only displayed here.
   */
  listed: readonly CrmLead[];
  selected: string[];
  onSelect: (selected: string[]) => void;
  /**
   * Pass the same object on each render. One built inline would be new every time and defeat the
   * memo on LeadDeeds, even if its functions were unchanged.
   */
  deeds: Deeds;
};

export function LeadTable({ listed, selected, onSelect, deeds }: Props) {
  // Returns before the table is built, so an empty list shows the hint without any column
  // headings.
  if (listed.length === 0) return <p>Nenhum lead encontrado. Clique em "Gerar Leads" para começar.</p>;
  return (
    <DataTable
      label="Leads"
      rows={listed}
      rowKey={({ id }) => id}
      onRowClick={({ id }) => deeds.onOpen(id)}
      selection={{ selected, onChange: onSelect }}
      columns={[
        {
          key: 'customer',
          title: 'Cliente',
          isMain: true,
          width: '24%',
          // A lead may come without its customer. The nested joins set the place apart from the
          // code, as in "123 • Santos/SP".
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
          // The whole lead is spread, but ReasonText reads just motivo and tipo from it.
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
          // A missing value is shown as zero money, not as a dash.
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
          // Receives the row's lead object as it is, so the menu is drawn again when that object
          // is replaced, for instance after a refetch.
          cell: (lead) => <LeadDeeds lead={lead} deeds={deeds} />,
        },
      ]}
    />
  );
}

/** Scrolling draws all rows in sight again; their menus need not follow. */
const LeadDeeds = memo(function LeadDeeds({ lead, deeds }: { lead: CrmLead; deeds: Deeds }) {
  // The menu's details and guided sale entries both call onOpen with the lead's id. History and
  // visit go through onAbout, which carries the lead along, so the parent can open the right
  // dialog without looking it up.
  return (
    <span className={parts.line}>
      <RowButton
        aria-label="Ver histórico de compras"
        title="Ver histórico de compras"
        onClick={() => deeds.onAbout({ deed: 'history', lead })}
      >
        <IconHistory size={18} aria-hidden />
      </RowButton>
      <RowMenu
        label={`Ações de ${lead.cliente?.razao_social ?? 'lead'}`}
        items={[
          { label: 'Ver Detalhes', icon: IconEye, onClick: () => deeds.onOpen(lead.id) },
          { label: 'Venda Guiada', icon: IconPlayerPlay, onClick: () => deeds.onOpen(lead.id) },
          {
            label: 'Criar Oportunidade',
            icon: IconTargetArrow,
            // Runs straight from the menu, with no question asked here; the same holds for call
            // and remove, so any confirmation has to come from the functions in deeds.
            onClick: () => deeds.convert({ lead }),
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
