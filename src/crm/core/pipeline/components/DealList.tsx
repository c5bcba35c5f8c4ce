/*
 * Lists deals grouped by stage, one collapsible table per stage that has deals, with the deals
 * that have no listed stage in a last group. DealList has the deals sorted into groups by byStage
 * and hands each non-empty group to Group, which adds up its value and draws the rows with the
 * shared columns. Row clicks, and the activities shown next to a deal's actions, come from the
 * deal desk context, so the list must be rendered inside its provider or useDealDesk throws.
 */
import { Collapse } from '@mantine/core';
import { IconChevronDown, IconLayoutList, IconUser } from '@tabler/icons-react';
import { useMemo, useState } from 'react';
import { DataTable } from '@/kit/lists/DataTable';
import { MessageCard } from '@/kit/lists/MessageCard';
import type { TableColumn } from '@/kit/lists/tableView';
import parts from '@/kit/look/parts.module.css';
import { formatShortDate } from '@/shared/dates';
import { formatMoney } from '@/shared/money';
import { countOf } from '@/shared/text';
import { ColorChip } from '../../components/ColorChip';
import type { CrmStage } from '../../data/catalogs';
import { byStage, closeDateStatus, type Deal, personOf } from '../rules/deals';
import { ActivityPill } from './DealCard';
import { DealDeeds } from './DealDeeds';
import styles from './DealList.module.css';
import { useDealDesk } from './dealContext';

/**
 * With five tags a row shows two chips and "+3"; with exactly two there is no counter.
 */
const TAGS_SHOWN = 2;

/**
 * Kept outside the components, so the array is the same on each render and shared by the tables of
 * all groups. The cells are plain functions; what needs a hook goes into a component of its own,
 * as Deeds does.
 */
const columns: TableColumn<Deal>[] = [
  {
    key: 'contato',
    title: 'Contato',
    width: 150,
    cell: (deal) =>
      personOf(deal) ? (
        <span className={styles.person}>
          <IconUser size={16} aria-hidden />
          {personOf(deal)}
        </span>
      ) : (
        '-'
      ),
  },
  {
    key: 'titulo',
    title: 'Título',
    isMain: true,
    onPhone: 'title',
    cell: (deal) => (
      <span className={styles.title} data-close={closeDateStatus(deal)}>
        {deal.title}
      </span>
    ),
  },
  {
    key: 'status',
    title: 'Status Lead',
    width: 100,
    cell: ({ leadStatus }) =>
      leadStatus ? <ColorChip color={leadStatus.cor} label={leadStatus.nome} /> : '-',
  },
  {
    key: 'valor',
    title: 'Valor',
    align: 'right',
    width: 115,
    // A deal without a value reads as zero here, in line with the group total, and not as "-" like
    // the other empty cells.
    cell: ({ value }) => formatMoney(value ?? 0),
  },
  { key: 'prob', title: 'Prob.', align: 'right', width: 75, cell: ({ probability }) => `${probability}%` },
  {
    key: 'previsao',
    title: 'Previsão',
    width: 95,
    // The `||` also turns an empty string into the dash, which `??` would let through.
    cell: ({ expected_close_date }) => formatShortDate(expected_close_date) || '-',
  },
  {
    key: 'tags',
    title: 'Tags',
    width: 165,
    cell: ({ tags }) =>
      tags.length === 0 ? (
        '-'
      ) : (
        <span className={parts.toolbar}>
          {tags.slice(0, TAGS_SHOWN).map(({ id, name, color }) => (
            <ColorChip key={id} color={color} label={name} />
          ))}
          {tags.length > TAGS_SHOWN && `+${tags.length - TAGS_SHOWN}`}
        </span>
      ),
  },
  { key: 'acoes', title: 'Ações', width: 205, onPhone: 'wide', cell: (deal) => <Deeds deal={deal} /> },
];

/**
 * A component and not inline cell code because it reads the desk through a hook. A deal with no
 * entry in activities gets its buttons without a pill.
 */
function Deeds({ deal }: { deal: Deal }) {
  const status = useDealDesk().activities.get(deal.id);
  return (
    <span className={parts.line}>
      <DealDeeds deal={deal} />
      {status && <ActivityPill status={status} />}
    </span>
  );
}

/** The same deals as on the board, under each other; also those whose stage is gone. */
export function DealList({ stages, deals }: { stages: readonly CrmStage[]; deals: readonly Deal[] }) {
  // Must stay above the early return: hooks have to run in the same order on each render, also
  // when there are no deals.
  const groups = useMemo(() => byStage(deals, stages), [deals, stages]);
  if (deals.length === 0)
    return <MessageCard icon={IconLayoutList} title="Nenhuma oportunidade encontrada" />;
  // The null id is the key under which byStage files deals without a listed stage; it stands last,
  // after the stages in their given order.
  const unstaged = { id: null, name: 'Sem Estágio', color: '#8a9092' };
  return [...stages, unstaged].map(({ id, name, color }) => {
    // Relies on byStage giving an array, even an empty one, for each stage passed in and for null.
    // Empty groups are dropped below.
    const own = groups.get(id)!;
    return own.length > 0 && <Group key={id} name={name} color={color} deals={own} />;
  });
}

/**
 * Each group remembers for itself whether it is open. One that loses its last deal is unmounted,
 * so it comes back open when a deal returns.
 */
function Group({ name, color, deals }: { name: string; color: string; deals: readonly Deal[] }) {
  const [isOpen, setIsOpen] = useState(true);
  const { onOpen } = useDealDesk();
  // Missing values count as 0: deals of 1500, null and 500 add up to 2000.
  const total = deals.reduce((sum, { value }) => sum + (value ?? 0), 0);
  return (
    <section className={styles.group} style={{ borderLeftColor: color }}>
      <button
        type="button"
        className={styles.head}
        aria-expanded={isOpen}
        onClick={() => setIsOpen((before) => !before)}
      >
        <strong>{name}</strong>
        <span className={styles.count}>{countOf(deals.length, 'oportunidade', 'oportunidades')}</span>
        <strong data-figures className={styles.total}>
          {formatMoney(total)}
        </strong>
        <IconChevronDown size={20} aria-hidden />
      </button>
      <Collapse expanded={isOpen}>
        <DataTable
          label={name}
          columns={columns}
          rows={deals}
          rowKey={({ id }) => id}
          onRowClick={onOpen}
          minWidth={1120}
        />
      </Collapse>
    </section>
  );
}
