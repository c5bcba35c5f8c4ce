/*
 * Draws the day's visits on a map, lists them in order and offers a link for navigation.
 * `mapStops` splits them into those ahead and those behind; only the ones ahead form the route,
 * led by the user's position if it is known. These points go to `useRoadRoute`, and straight lines
 * stand in while it has no data. Markers, list and popups share `stops`, so signs and colours
 * agree.
 */
import { Button } from '@mantine/core';
import { IconMapPinOff, IconNavigation } from '@tabler/icons-react';
import { useMemo } from 'react';
import { ViewDialog } from '@/kit/dialogs/ViewDialog';
import { MessageCard } from '@/kit/lists/MessageCard';
import { MapView } from '@/kit/map/MapView';
import type { MapMarker, MapShape } from '@/kit/map/mapThings';
import { openPage } from '@/shared/device';
import { distanceMetres, formatDistance, formatTravelTime, type Position } from '@/shared/geo';
import { useRoadRoute } from '../data/roadRoute';
import { mapStops } from '../rules/routeOrder';
import { linkRotaGoogleMaps, placeOf, type VisitaRoteiro } from '../rules/visita';
import styles from './visits.module.css';

type Props = {
  open: boolean;
  onOpenChange: (open: boolean) => void;
  visitas: readonly VisitaRoteiro[];
  userLocation: Position | null;
};

const DONE = '#15803d';
const PLANNED = '#3b82f6';
const ME = 'eu';
const ROUTE = { id: 'rota', color: PLANNED, opacity: 0.8 };

const GIVEN_UP = '#6b7280';

/**
 * A visit without a sale shares colour and sign with a completed one, since the customer was
 * visited; only the word differs.
 */
const looks: Record<string, { word: string; color: string; sign: string }> = {
  programada: { word: 'Pendente', color: PLANNED, sign: '⏳' },
  realizada: { word: 'Realizada', color: DONE, sign: '✅' },
  venda_sem_sucesso: { word: 'Sem venda', color: DONE, sign: '✅' },
};
const notMade = { word: 'Não realizada', color: GIVEN_UP, sign: '✖️' };
/**
 * A status without an entry falls back to `notMade`. The object itself must be returned, not a
 * copy, because `RouteOnMap` recognises it by identity to choose between '–' and '✓'.
 */
const lookOf = ({ status }: VisitaRoteiro) => looks[status] ?? notMade;

/** The day's route on a map, and all of it handed over to the navigation app. */
export function MapaRotaDialog({ open, onOpenChange, visitas, userLocation }: Props) {
  return (
    <ViewDialog opened={open} onClose={() => onOpenChange(false)} title="Mapa da Rota" size="lg">
      <RouteOnMap visitas={visitas} userLocation={userLocation} />
    </ViewDialog>
  );
}

function RouteOnMap({ visitas, userLocation }: Pick<Props, 'visitas' | 'userLocation'>) {
  // Each list below is memoised on the ones it is made from, so markers and shapes keep their
  // identity until the visits, the position or the road change.
  const { ahead, behind } = useMemo(() => mapStops(visitas), [visitas]);
  /** What is ahead has its number on the road; the others only stand on the map. */
  const stops = useMemo(
    () => [
      ...ahead.map((visit, index) => ({ visit, sign: String(index + 1) })),
      ...behind.map((visit) => ({ visit, sign: lookOf(visit) === notMade ? '–' : '✓' })),
    ],
    [ahead, behind],
  );
  // `?? []` makes `flatMap` drop a visit without a place, so the route holds real positions only.
  const places = useMemo(() => ahead.flatMap((visit) => placeOf(visit) ?? []), [ahead]);
  // With the user at U and stops A and B the points are U, A, B; without a known position they are
  // A, B.
  const points = useMemo(() => (userLocation ? [userLocation, ...places] : places), [userLocation, places]);
  const road = useRoadRoute(points);

  const markers = useMemo(() => {
    // The `!` relies on `mapStops` handing out only visits that have a place, behind as well as
    // ahead.
    const found: MapMarker[] = stops.map(({ visit, sign }) => ({
      id: visit.id,
      position: placeOf(visit)!,
      color: lookOf(visit).color,
      text: sign,
    }));
    // Stands under the fixed id `ME`, which `popupOf` checks before it looks for a visit.
    if (userLocation)
      found.push({ id: ME, position: userLocation, color: '#ef4444', size: 22, borderWidth: 3 });
    return found;
  }, [stops, userLocation]);
  // Fewer than two points make no line. A road answer is drawn solid along its own points; without
  // one, also while it is loading, a thinner dashed line joins the stops directly.
  const shapes = useMemo((): MapShape[] => {
    if (points.length < 2) return [];
    if (road.data) return [{ ...ROUTE, points: road.data.points, width: 5 }];
    return [{ ...ROUTE, points, width: 4, dash: '10, 10' }];
  }, [points, road.data]);

  // Must stay below the hooks, as React needs the same hooks to run on each render.
  if (stops.length === 0) {
    return (
      <MessageCard
        icon={IconMapPinOff}
        title="Nenhuma visita com coordenadas disponíveis"
        text="As visitas precisam ter latitude e longitude cadastradas"
      />
    );
  }
  const link = linkRotaGoogleMaps(places, userLocation);
  // Sums the legs between neighbouring points, the first adding 0 because nothing precedes it:
  // legs of 300 and 500 metres give 800. It is shown only when the road has no data.
  const straight = points.reduce(
    (sum, point, index) => sum + (index ? distanceMetres(points[index - 1]!, point) : 0),
    0,
  );
  // The summary waits for the road lookup to end, so the straight distance does not flash up
  // before the real one. `fitKey` goes from '3 false' to '3 true' when a position appears, but
  // stays the same while the user moves.
  return (
    <div className={styles.route}>
      {points.length > 1 && !road.isLoading && (
        <p className={styles.summary}>
          {road.data ? (
            <>
              <strong>{formatDistance(road.data.distance)}</strong>
              <span>~{formatTravelTime(road.data.duration)} de viagem</span>
            </>
          ) : (
            <>
              <strong>{formatDistance(straight)}</strong>
              <span>em linha reta: o caminho pelas ruas não está disponível</span>
            </>
          )}
        </p>
      )}
      <MapView
        label="Mapa da Rota"
        markers={markers}
        shapes={shapes}
        fitKey={`${stops.length} ${userLocation !== null}`}
        fitPadding={30}
        popupOf={(id) => {
          if (id === ME) return 'Sua localização';
          const stop = stops.find(({ visit }) => visit.id === id);
          return stop && <StopPopup {...stop} />;
        }}
      />
      <h3 className={styles.sequence}>Sequência da rota ({ahead.length} pontos)</h3>
      {/* biome-ignore lint/a11y/noNoninteractiveTabindex: it scrolls, also from the keyboard */}
      <ol className={styles.stops} tabIndex={0} aria-label="Sequência da rota">
        {stops.map(({ visit, sign }) => (
          <li key={visit.id}>
            <span className={styles.stop} style={{ background: lookOf(visit).color }}>
              {sign}
            </span>
            <span>{visit.cliente_nome}</span>
            <small>{lookOf(visit).word}</small>
          </li>
        ))}
      </ol>
      {link && (
        <Button leftSection={<IconNavigation size={18} aria-hidden />} onClick={() => void openPage(link)}>
          Navegar no Google Maps
        </Button>
      )}
    </div>
  );
}

/**
 * Only stops ahead carry a number, so the digit test puts '3. ' before the name and leaves '✓' and
 * '–' out of it.
 */
const StopPopup = ({ visit, sign }: { visit: VisitaRoteiro; sign: string }) => (
  <>
    <strong>
      {/\d/.test(sign) && `${sign}. `}
      {visit.cliente_nome}
    </strong>
    {visit.cliente_endereco && <div>{visit.cliente_endereco}</div>}
    <div>
      Status: {lookOf(visit).sign} {lookOf(visit).word}
    </div>
  </>
);
