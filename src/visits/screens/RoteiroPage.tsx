/*
 * Shows one day of planned visits in route order and lets the user schedule, edit, justify,
 * reorder, remove or map them. The day comes from the address and selects the query; its visits
 * are then ordered with the help of the device's position. Counters, list, map and the next open
 * visit all read that one ordered array, so they agree with each other. A single `opened` state
 * says which dialog is on screen, while reordering, removing and automatic filling go straight to
 * their mutations.
 */
import { ActionIcon, Button } from '@mantine/core';
import { IconCalendarOff, IconMap2, IconPlus, IconWand } from '@tabler/icons-react';
import { useEffect, useMemo, useRef, useState } from 'react';
import { openOrderForm, useOrderFormAtHand } from '@/calls/orderForm';
import { confirmDeletion } from '@/kit/dialogs/confirmAction';
import { DateField } from '@/kit/fields/DateField';
import { QueryState } from '@/kit/lists/QueryState';
import { SortableList } from '@/kit/lists/SortableList';
import { useAddressParam } from '@/kit/page/useAddressParam';
import { useIsPhone } from '@/kit/page/useIsPhone';
import { type DayKey, formatLongDay, parseDay, todayKey } from '@/shared/dates';
import { AppPage } from '@/shell/components/AppPage';
import { NextStep } from '@/shell/components/NextStep';
import { EditarVisitaDialog } from '../components/EditarVisitaDialog';
import { JustificarVisitaDialog } from '../components/JustificarVisitaDialog';
import { MapaRotaDialog } from '../components/MapaRotaDialog';
import { ProgramarVisitaDialog } from '../components/ProgramarVisitaDialog';
import { VisitaRoteiroCard } from '../components/VisitaRoteiroCard';
import styles from '../components/visits.module.css';
import { useAutoAgendarRoteiroHoje } from '../data/autoSchedule';
import { useRoteirosDia } from '../data/roteirosDia';
import { useDeleteRoteiroVisita, useReorderRoteiroVisitas } from '../data/roteiroWrites';
import { useWatchedPosition } from '../data/useWatchedPosition';
import { renumbered, routeOrder } from '../rules/routeOrder';
import { countersOf, isFinishedVisit, type VisitaRoteiro } from '../rules/visita';

/**
 * The union ties a visit to the dialogs that work on one: 'editar' and 'justificar' can't be
 * opened without it, and the other two carry none.
 */
type Opened = { dialog: 'programar' | 'mapa' } | { dialog: 'editar' | 'justificar'; visita: VisitaRoteiro };

/** The salesperson's day, in the order in which it is driven. */
export function RoteiroPage() {
  const [chosenDay, setDay] = useAddressParam<DayKey>('dia', '');
  // A `dia` that doesn't parse falls back to today. The fallback is worked out on each render and
  // not stored in the address.
  const day = parseDay(chosenDay) ?? todayKey();
  const [opened, setOpened] = useState<Opened | null>(null);
  const position = useWatchedPosition();
  const route = useRoteirosDia(day);
  // Until the query has data this is an empty array, which keeps the map button disabled and the
  // counters at a dash. A new position also gives a new order.
  const visits = useMemo(() => routeOrder(route.data ?? [], position), [route.data, position]);
  const reorder = useReorderRoteiroVisitas();
  const remove = useDeleteRoteiroVisita();
  const fill = useAutoAgendarRoteiroHoje();
  useOrderFormAtHand();
  // The first unfinished visit in route order: with 'realizada', 'nao_realizada', 'programada' it
  // is the third. When all are finished the id is undefined and nothing scrolls.
  const nextVisit = useOpenAtNext(day, visits.find((visit) => !isFinishedVisit(visit))?.id);

  const close = () => setOpened(null);
  const schedule = () => setOpened({ dialog: 'programar' });
  // The visit is the object as it was when its dialog opened; a later refetch doesn't replace it.
  // It is null while no dialog, or one without a visit, is open.
  const visita = opened && 'visita' in opened ? opened.visita : null;

  async function askToRemove({ id, cliente_nome }: VisitaRoteiro) {
    // The id is taken before the question is asked, so a list that changes meanwhile can't alter
    // which visit is removed.
    const isSure = await confirmDeletion({
      title: 'Excluir visita',
      message: `Deseja realmente excluir esta visita? (${cliente_nome})`,
    });
    if (isSure) remove.mutate(id);
  }

  // The indexes of `onMove` count within `visits`, so `renumbered` must get the same array that
  // the list shows as `items`; any other order would move the wrong visit. The wrapper with the
  // ref goes around the next open visit alone. A cleared date field is ignored, which keeps the
  // day shown. The map dialog is mounted just while it is open, unlike the other three.
  return (
    <AppPage title="Roteiro" subtitle={formatLongDay(day)}>
      <div className={styles.toolbar}>
        <div className={styles.day}>
          <DateField label="Dia" hideLabel value={day} onChange={(next) => next && setDay(next)} />
        </div>
        <ActionIcon
          variant="default"
          size={44}
          title="Ver rota no mapa"
          aria-label="Ver rota no mapa"
          disabled={visits.length === 0}
          onClick={() => setOpened({ dialog: 'mapa' })}
        >
          <IconMap2 size={20} aria-hidden />
        </ActionIcon>
        <ToolButton label="Auto" icon={IconWand} loading={fill.isPending} onClick={() => fill.mutate()} />
        <ToolButton label="Programar" icon={IconPlus} isMain onClick={schedule} />
      </div>
      <dl className={styles.counters}>
        {countersOf(visits).map(({ label, count }) => (
          <div key={label}>
            <dt>{label}</dt>
            <dd>{route.data ? count : '–'}</dd>
          </div>
        ))}
      </dl>
      <QueryState
        query={route}
        empty={{
          icon: IconCalendarOff,
          title: 'Nenhuma visita programada para esta data',
          text: <NextStep />,
          actions: <Button onClick={schedule}>Programar Visita</Button>,
        }}
      >
        {() => (
          <SortableList
            label="Visitas"
            items={visits}
            itemKey={({ id }) => id}
            nameOf={({ cliente_nome }) => cliente_nome}
            onMove={(from, to) => reorder.mutate(renumbered(visits, from, to))}
            renderItem={(visit, grip) => (
              <div ref={nextVisit.id === visit.id ? nextVisit.ref : undefined}>
                <VisitaRoteiroCard
                  visita={visit}
                  userLocation={position}
                  grip={grip}
                  onEditar={() => setOpened({ dialog: 'editar', visita: visit })}
                  onJustificar={() => setOpened({ dialog: 'justificar', visita: visit })}
                  onNovoPedido={({ cliente_id, id }) =>
                    openOrderForm({ clienteId: cliente_id, roteiroId: id })
                  }
                  onExcluir={askToRemove}
                />
              </div>
            )}
          />
        )}
      </QueryState>

      <ProgramarVisitaDialog shownDay={day} open={opened?.dialog === 'programar'} onOpenChange={close} />
      <EditarVisitaDialog visita={visita} open={opened?.dialog === 'editar'} onOpenChange={close} />
      <JustificarVisitaDialog roteiro={visita} open={opened?.dialog === 'justificar'} onOpenChange={close} />
      {opened?.dialog === 'mapa' && (
        <MapaRotaDialog open onOpenChange={close} visitas={visits} userLocation={position} />
      )}
    </AppPage>
  );
}

/** The day opens where it goes on. Only once: later the page stays where its reader has brought it. */
function useOpenAtNext(day: DayKey, id: string | undefined) {
  const ref = useRef<HTMLDivElement>(null);
  // A ref, as remembering the day must not cause another render. It holds one day only: going to
  // another day that scrolls and back again lets the first one scroll anew.
  const openedDay = useRef<DayKey | null>(null);
  useEffect(() => {
    const card = ref.current;
    // Without an id or a card the day isn't marked yet, so visits that arrive later can still
    // bring the page to the right place. Once it is marked, finishing a visit changes `id` and
    // runs the effect again, but it stops here.
    if (!id || !card || openedDay.current === day) return;
    // Marked before measuring, so a day whose card is already in sight counts as opened too and
    // won't jump later.
    openedDay.current = day;
    // Where the whole card can be seen beside the day's figures, these stay in sight.
    if (card.getBoundingClientRect().bottom > window.innerHeight - BOTTOM_BAR)
      card.scrollIntoView({ block: 'center' });
  }, [day, id]);
  return { id, ref };
}

/**
 * Pixels at the lower edge that don't count as visible. In a window 800 high the limit is 720: a
 * card ending at 730 is scrolled to the centre, one ending at 700 stays. The effect may use this
 * constant although it stands below, because it runs after the module has loaded.
 */
const BOTTOM_BAR = 80;

type ToolButtonProps = {
  label: string;
  icon: typeof IconPlus;
  isMain?: boolean;
  loading?: boolean;
  onClick: () => void;
};

/** On a phone only the icon has room beside the day. */
function ToolButton({ label, icon: Icon, isMain, loading, onClick }: ToolButtonProps) {
  const isPhone = useIsPhone();
  // Shared by both forms of the button, so that variant, loading state and click can't drift apart
  // between phone and desktop.
  const look = { variant: isMain ? 'filled' : 'default', loading, onClick };
  if (isPhone) {
    // The icon is hidden from screen readers, so the label has to come back as `aria-label`, and
    // as `title` for a pointer.
    return (
      <ActionIcon {...look} color={isMain ? 'accent' : undefined} size={44} title={label} aria-label={label}>
        <Icon size={20} aria-hidden />
      </ActionIcon>
    );
  }
  return (
    <Button {...look} leftSection={<Icon size={18} aria-hidden />}>
      {label}
    </Button>
  );
}
