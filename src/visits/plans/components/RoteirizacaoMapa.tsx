/*
 * Draws the plan on a map and lets days be changed from there. Customers, week and day filter give
 * the stops; stops give the routes of each day; routes give both the visit numbers on the markers
 * and the lines, which follow the roads where these are known. Changes leave in two ways: the
 * popup of one customer, whose ticks are held back until it closes, and the toolbar for a selected
 * group. The plan itself belongs to the parent, so each change comes back as new `daysOf`.
 */
import { ActionIcon, Button, Checkbox, Tooltip } from '@mantine/core';
import { IconArrowRight, IconHome, IconMarquee2, IconX } from '@tabler/icons-react';
import { useMemo, useRef, useState } from 'react';
import { FilterChips } from '@/kit/fields/FilterChips';
import { MapView } from '@/kit/map/MapView';
import type { MapMarker, MapShape } from '@/kit/map/mapThings';
import { type Position, positionOf } from '@/shared/geo';
import { type DiaRoteiro, diasRoteiro, type SemanaDoPlano } from '@/visits/rules/schedule';
import { routeKey, useDayRoads } from '../data/useDayRoads';
import type { ClienteRoteiro } from '../rules/plan';
import {
  type DayFilter,
  dayColors,
  dayRoutes,
  SEVERAL_DAYS,
  shownStops,
  visitNumbers,
  WITHOUT_DAY,
} from '../rules/planMap';
import { ClientePopup } from './ClientePopup';
import styles from './plans.module.css';

type Props = {
  clientes: readonly ClienteRoteiro[];
  daysOf: ReadonlyMap<string, readonly DiaRoteiro[]>;
  week: SemanaDoPlano;
  base: Position | null;
  baseLabel: string;
  /**
   * Gets the days to be turned, not the days the customer ends up with.
   */
  onBatchToggleDays: (clienteId: string, days: readonly DiaRoteiro[]) => void;
  onBulkSetDay: (clienteIds: readonly string[], day: DiaRoteiro) => void;
  onBulkRemoveDays: (clienteIds: readonly string[]) => void;
};

/**
 * Marker id of the starting point. It shares one id space with the customers, so selection and
 * popups have to check for it.
 */
const BASE = 'base';
/**
 * One lasting empty list, so that having no lines gives the roads hook the same argument each
 * time.
 */
const NO_ROUTES: readonly Position[][] = [];
const filters: readonly { value: DayFilter; label: string }[] = [
  { value: 'todos', label: 'Todos' },
  ...diasRoteiro.map(({ value, short }) => ({ value, label: short })),
];

/** The plan on a map: who is visited on which day, in which order, and many of them moved at once. */
export function RoteirizacaoMapa({ clientes, daysOf, week, base, baseLabel, ...changes }: Props) {
  const [filter, setFilter] = useState<DayFilter>('todos');
  const [hasRoutes, setHasRoutes] = useState(true);
  const [isSelecting, setIsSelecting] = useState(false);
  const [selected, setSelected] = useState<readonly string[]>([]);
  /** Ticked in the open popup; taken over when it closes, so that the map does not change under the finger. */
  const pending = useRef<readonly DiaRoteiro[]>([]);

  const stops = useMemo(() => shownStops(clientes, daysOf, week, filter), [clientes, daysOf, week, filter]);
  const routes = useMemo(() => dayRoutes(stops, filter, base), [stops, filter, base]);
  // The points of each day, led by the base if there is one. A line needs two points: a day with
  // one customer is drawn from the base to him, but without a base it has a single point and is
  // dropped. Switching the routes off empties this list, and with it the road requests and the
  // shapes; the visit numbers stay, as they come from `routes`.
  const lines = useMemo(
    () =>
      routes
        .map(({ day, stops: ofDay }) => {
          const points = ofDay.map(({ position }) => position);
          return { day, points: base ? [base, ...points] : points, count: ofDay.length };
        })
        .filter(({ points, count }) => hasRoutes && count > 0 && points.length > 1),
    [routes, base, hasRoutes],
  );
  const roads = useDayRoads(
    useMemo(() => (lines.length ? lines.map(({ points }) => points) : NO_ROUTES), [lines]),
  );
  // Null alone counts as having no road. A key not yet in the map gives undefined, so the legend's
  // note on straight lines does not appear for it.
  const isStraight = lines.some(({ points }) => roads.get(routeKey(points)) === null);

  const markers = useMemo(() => {
    const numbers = visitNumbers(routes);
    const marked = new Set(selected);
    const found = stops.map(({ cliente, position, dias }): MapMarker => {
      // The first day decides the colour if it is the only one. Two days give the shared colour
      // for several days, and no day gives the colour for none, with a smaller marker of 22
      // instead of 28 and a grey border.
      const [only] = dias;
      return {
        id: cliente.id,
        position,
        color: dias.length > 1 ? SEVERAL_DAYS : only ? dayColors[only] : WITHOUT_DAY,
        size: only ? 28 : 22,
        border: only ? '#ffffff' : '#cbd5d1',
        text: numbers.get(cliente.id) ?? '',
        isMarked: marked.has(cliente.id),
      };
    });
    // The base is added after the customers and set above them, so that a customer close by does
    // not cover it.
    if (base)
      found.push({
        id: BASE,
        position: base,
        color: '#1e293b',
        border: '#f59e0b',
        borderWidth: 3,
        size: 32,
        shape: 'square',
        text: '⌂',
        isAbove: true,
      });
    return found;
  }, [stops, routes, base, selected]);

  const shapes = useMemo(
    () =>
      lines.map(({ day, points }): MapShape => {
        // With a road, the line follows its points, dashed while all days are shown and solid once
        // one day is filtered. Without one, whether absent or null, the stops are joined directly
        // by a thinner, fainter line with short dashes.
        const road = roads.get(routeKey(points));
        const look = { id: day, color: dayColors[day] };
        return road
          ? {
              ...look,
              points: road.points,
              width: 4,
              opacity: 0.8,
              dash: filter === 'todos' ? '8, 6' : undefined,
            }
          : { ...look, points, width: 3, opacity: 0.5, dash: '4, 8' };
      }),
    [lines, roads, filter],
  );

  // Leaving the mode also drops the selection; otherwise the toolbar, which depends on the
  // selection alone, would stay open.
  const stopSelecting = () => {
    setSelected([]);
    setIsSelecting(false);
  };
  // For changes to the whole group. The change runs first, with the ids selected at that moment,
  // and then selection ends, so the next change starts from a new choice.
  const finish = (change: () => void) => {
    change();
    stopSelecting();
  };
  const byId = useMemo(() => new Map(clientes.map((cliente) => [cliente.id, cliente])), [clientes]);
  // Counts all customers with a position, whatever the day filter shows. It is also part of
  // `fitKey`, together with filter and week: placing a customer alters that key, while moving one
  // to another day does not.
  const located = clientes.filter((cliente) => positionOf(cliente) !== null).length;

  return (
    <div className={styles.stack}>
      <div className={styles.filterRow}>
        <FilterChips label="Filtrar dia" options={filters} value={filter} onChange={setFilter} />
        <Button
          variant={isSelecting ? 'filled' : 'default'}
          aria-pressed={isSelecting}
          leftSection={<IconMarquee2 size={18} aria-hidden />}
          onClick={() => (isSelecting ? stopSelecting() : setIsSelecting(true))}
        >
          {isSelecting ? 'Selecionando...' : 'Selecionar'}
        </Button>
        <Checkbox
          label="Rota"
          checked={hasRoutes}
          onChange={({ currentTarget }) => setHasRoutes(currentTarget.checked)}
        />
        <span className={styles.badge}>{located} com GPS</span>
      </div>
      <MapView
        label="Mapa do roteiro"
        height="min(600px, 60vh)"
        markers={markers}
        shapes={shapes}
        fitKey={`${filter} ${week} ${located}`}
        fitMaxZoom={14}
        start={{ position: base ?? { latitude: -15.78, longitude: -47.93 }, zoom: 10 }}
        isSelecting={isSelecting}
        onSelect={(ids) => setSelected(ids.filter((id) => id !== BASE))}
        popupOf={(id) => {
          if (id === BASE)
            return (
              <>
                <strong>Ponto de Partida</strong>
                <div>{baseLabel}</div>
              </>
            );
          // A marker whose customer is no longer in the list gets no popup.
          const cliente = byId.get(id);
          return (
            cliente && (
              <ClientePopup
                key={id}
                cliente={cliente}
                dias={daysOf.get(id) ?? []}
                onPending={(days) => {
                  // Written to a ref and not to state, so a tick does not render the map again
                  // under the open popup.
                  pending.current = days;
                }}
              />
            )
          );
        }}
        onPopupClose={(id) => {
          // The ref is read and emptied before the parent is told, so these days cannot be applied
          // to the next customer whose popup closes. A popup closed without any days to turn makes
          // no call.
          const days = pending.current;
          pending.current = [];
          if (days.length > 0) changes.onBatchToggleDays(id, days);
        }}
      >
        {selected.length > 0 && (
          <div className={styles.bulk} role="toolbar" aria-label="Clientes selecionados">
            <strong>{selected.length} selecionados</strong>
            <IconArrowRight size={16} aria-hidden />
            {diasRoteiro.map(({ value, label, short }) => (
              <Tooltip key={value} label={`Mover para ${label}`}>
                <button
                  type="button"
                  aria-label={`Mover para ${label}`}
                  className={styles.dayButton}
                  style={{ background: dayColors[value] }}
                  onClick={() => finish(() => changes.onBulkSetDay(selected, value))}
                >
                  {short}
                </button>
              </Tooltip>
            ))}
            <Button
              size="xs"
              color="red"
              variant="light"
              onClick={() => finish(() => changes.onBulkRemoveDays(selected))}
            >
              Remover dias
            </Button>
            <ActionIcon aria-label="Fechar seleção" onClick={stopSelecting}>
              <IconX size={18} aria-hidden />
            </ActionIcon>
          </div>
        )}
      </MapView>
      <div className={styles.legend}>
        {diasRoteiro.map(({ value, short }) => (
          <span key={value}>
            <i style={{ background: dayColors[value] }} /> {short}
          </span>
        ))}
        <span>
          <i style={{ background: SEVERAL_DAYS }} /> Vários dias
        </span>
        <span>
          <i style={{ background: WITHOUT_DAY }} /> Sem dia
        </span>
        {base && (
          <span>
            <IconHome size={14} aria-hidden /> Base
          </span>
        )}
        {isStraight && <span>Linhas pontilhadas claras: em linha reta, sem o caminho pelas ruas</span>}
      </div>
    </div>
  );
}
