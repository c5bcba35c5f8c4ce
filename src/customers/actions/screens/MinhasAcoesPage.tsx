/*
 * Shows the user's recommended actions under key figures, a search and two filters, grouped by the
 * event that caused them. The whole list is loaded once, and searching, filtering and grouping
 * then happen in memory. Tab, priority and search text come from the address hooks, while the
 * collapsed groups are ordinary component state. Each group passes status changes from its cards
 * to its own write.
 */
import { Badge, UnstyledButton } from '@mantine/core';
import {
  IconBolt,
  IconChevronDown,
  IconCircleCheck,
  IconCoin,
  IconPercentage,
  IconSparkles,
} from '@tabler/icons-react';
import { useMemo, useState } from 'react';
import { FilterChips } from '@/kit/fields/FilterChips';
import { SearchField } from '@/kit/fields/SearchField';
import { SegmentedFilter } from '@/kit/fields/SegmentedFilter';
import { GrowingList } from '@/kit/lists/GrowingList';
import { MessageCard } from '@/kit/lists/MessageCard';
import { QueryState, SkeletonRows } from '@/kit/lists/QueryState';
import { KpiGrid, KpiTile } from '@/kit/marks/KpiTile';
import { useAddressParam } from '@/kit/page/useAddressParam';
import { useAddressSearch } from '@/kit/page/useAddressSearch';
import { formatMoney } from '@/shared/money';
import { textFinder } from '@/shared/text';
import { toggled } from '@/shared/toggled';
import { AppPage } from '@/shell/components/AppPage';
import { RecommendActionCard } from '../components/RecommendActionCard';
import { salesEventKind } from '../components/salesEventKind';
import { useUnifiedActions, useUpdateRecommendActionStatus } from '../data/recommendedActions';
import {
  actionFigures,
  convertedActionStatuses,
  dismissedActionStatuses,
  groupByEvent,
  isAmong,
  pendingActionStatuses,
} from '../rules/recommendedActions';
import styles from './MinhasAcoesPage.module.css';

const tabs = [
  { value: 'pendentes', label: 'Pendentes' },
  { value: 'convertidas', label: 'Convertidas' },
  { value: 'dispensadas', label: 'Dispensadas' },
] as const;
/**
 * Derived from the tabs, so that the table below must have an entry for each tab to compile.
 */
type Tab = (typeof tabs)[number]['value'];
/**
 * Translates a tab into the stored statuses it shows; 'pendentes', for example, covers three.
 */
const statuses: Record<Tab, readonly string[]> = {
  pendentes: pendingActionStatuses,
  convertidas: convertedActionStatuses,
  dispensadas: dismissedActionStatuses,
};

/**
 * 'todas' is no stored priority: the filter tests for it by name and then lets each priority
 * through.
 */
const priorities = [
  { value: 'todas', label: 'Todas' },
  { value: 'critico', label: 'Critico' },
  { value: 'alto', label: 'Alto' },
  { value: 'medio', label: 'Medio' },
  { value: 'baixo', label: 'Baixo' },
];

type Action = NonNullable<ReturnType<typeof useUnifiedActions>['data']>[number];

/** Whom to call first, and why. */
export function MinhasAcoesPage() {
  // No status is passed, because the figures and all three tabs are computed from the same list.
  const actions = useUnifiedActions();
  return (
    <AppPage title="Minhas Ações" subtitle="Sugestões inteligentes para hoje">
      <QueryState query={actions} loading={<SkeletonRows count={3} height={160} />}>
        {(all) => <Actions all={all} />}
      </QueryState>
    </AppPage>
  );
}

function Actions({ all }: { all: readonly Action[] }) {
  // The address can hold any text. A value that names no tab finds no entry in statuses, and the
  // filter below then falls back to the pending ones.
  const [tab, setTab] = useAddressParam<Tab>('situacao', 'pendentes');
  const [priority, setPriority] = useAddressParam<string>('prioridade', 'todas');
  const [search, setSearch] = useAddressSearch();
  // Counted over the full list, so the tiles stay the same while the user searches or changes a
  // filter.
  const figures = useMemo(() => actionFigures(all), [all]);
  // The finder depends on the list alone; typing calls it again but does not rebuild it.
  const find = useMemo(
    () => textFinder(all, ({ titulo, cliente }) => [titulo, cliente?.nome, cliente?.codigo]),
    [all],
  );
  // Grouping comes last, after search, tab and priority. A group therefore exists only if at least
  // one action passed, and its badge counts just those that did. No group at all brings up the
  // message card.
  const groups = useMemo(
    () =>
      groupByEvent(
        find(search).filter(
          ({ status, prioridade }) =>
            isAmong(statuses[tab] ?? pendingActionStatuses, status) &&
            (priority === 'todas' || prioridade === priority),
        ),
      ),
    [find, search, tab, priority],
  );
  // Holds the closed types and not the open ones, so groups start open, including one that first
  // appears after a filter change.
  const [closed, setClosed] = useState<string[]>([]);

  return (
    <>
      <KpiGrid>
        <KpiTile title="Pendentes" value={figures.pending} icon={IconBolt} tone="accent" />
        <KpiTile title="Convertidas" value={figures.converted} icon={IconCircleCheck} tone="success" />
        <KpiTile title="Conversão" value={`${figures.conversion}%`} icon={IconPercentage} tone="warning" />
        <KpiTile title="R$ gerado" value={formatMoney(figures.earned)} icon={IconCoin} tone="success" />
      </KpiGrid>
      <SearchField value={search} onChange={setSearch} placeholder="Buscar por cliente ou ação..." />
      <FilterChips label="Prioridade" options={priorities} value={priority} onChange={setPriority} />
      <SegmentedFilter label="Situação" options={tabs} value={tab} onChange={setTab} fullWidth />
      {groups.length === 0 && (
        <MessageCard
          icon={IconSparkles}
          title="Nenhuma ação por aqui."
          text="Quando o motor de inteligência detectar oportunidades, elas aparecerão neste local."
        />
      )}
      {groups.map(([type, actions]) => (
        <Group
          key={type}
          type={type}
          actions={actions}
          isOpen={!closed.includes(type)}
          onToggle={() => setClosed((before) => toggled(before, type))}
        />
      ))}
    </>
  );
}

/**
 * The page owns the open state; the group only reports a click, so a group that a filter hides for
 * a while comes back as it was.
 */
type GroupProps = { type: string; actions: readonly Action[]; isOpen: boolean; onToggle: () => void };

/**
 * A closed group renders its heading and count but no cards. The cards leave out their event
 * header because the heading names the cause already; the percentage of change is left out along
 * with it.
 */
function Group({ type, actions, isOpen, onToggle }: GroupProps) {
  // Each group has a write of its own, so a running change disables dismissal on the cards of this
  // group and not in the others.
  const update = useUpdateRecommendActionStatus();
  // 'outras', the key for actions without an event, is not among the known kinds. It takes the
  // label given here and the bolt, as does any type that the table lacks.
  const { icon: Icon, label } = salesEventKind(type, 'Outras');
  return (
    <section>
      <h2 className={styles.heading}>
        <UnstyledButton className={styles.toggle} aria-expanded={isOpen} onClick={onToggle}>
          <Icon size={20} aria-hidden />
          {label}
          <Badge variant="light">{actions.length}</Badge>
          <IconChevronDown size={20} className={styles.chevron} aria-hidden />
        </UnstyledButton>
      </h2>
      {isOpen && (
        <GrowingList
          items={actions}
          itemKey={({ id }) => id}
          renderItem={(action) => (
            <RecommendActionCard
              action={action}
              hideEventHeader
              isUpdating={update.isPending}
              onUpdateStatus={(actionId, status) => update.mutate({ actionId, status })}
            />
          )}
        />
      )}
    </section>
  );
}
