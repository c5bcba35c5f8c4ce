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
import { mapOrder } from '../rules/routeOrder';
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

const colorOf = ({ status }: VisitaRoteiro) => (status === 'realizada' ? DONE : PLANNED);
const stateWords: Record<string, string> = { programada: 'Pendente', realizada: 'Realizada' };

/** The day's route on a map, and all of it handed over to the navigation app. */
export function MapaRotaDialog({ open, onOpenChange, visitas, userLocation }: Props) {
  return (
    <ViewDialog opened={open} onClose={() => onOpenChange(false)} title="Mapa da Rota" size="lg">
      <RouteOnMap visitas={visitas} userLocation={userLocation} />
    </ViewDialog>
  );
}

function RouteOnMap({ visitas, userLocation }: Pick<Props, 'visitas' | 'userLocation'>) {
  const stops = useMemo(() => mapOrder(visitas), [visitas]);
  const places = useMemo(() => stops.flatMap((visit) => placeOf(visit) ?? []), [stops]);
  const points = useMemo(() => (userLocation ? [userLocation, ...places] : places), [userLocation, places]);
  const road = useRoadRoute(points);

  const markers = useMemo(() => {
    const found: MapMarker[] = stops.map((visit, index) => ({
      id: visit.id,
      position: places[index]!,
      color: colorOf(visit),
      text: index + 1,
    }));
    if (userLocation)
      found.push({ id: ME, position: userLocation, color: '#ef4444', size: 22, borderWidth: 3 });
    return found;
  }, [stops, places, userLocation]);
  const shapes = useMemo((): MapShape[] => {
    if (points.length < 2) return [];
    if (road.data) return [{ ...ROUTE, points: road.data.points, width: 5 }];
    return [{ ...ROUTE, points, width: 4, dash: '10, 10' }];
  }, [points, road.data]);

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
  const straight = points.reduce(
    (sum, point, index) => sum + (index ? distanceMetres(points[index - 1]!, point) : 0),
    0,
  );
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
          const number = stops.findIndex((visit) => visit.id === id);
          const visit = stops[number];
          return visit && <StopPopup visit={visit} number={number + 1} />;
        }}
      />
      <h3 className={styles.sequence}>Sequência da rota ({stops.length} pontos)</h3>
      {/* biome-ignore lint/a11y/noNoninteractiveTabindex: it scrolls, also from the keyboard */}
      <ol className={styles.stops} tabIndex={0} aria-label="Sequência da rota">
        {stops.map((visit, index) => (
          <li key={visit.id}>
            <span className={styles.stop} style={{ background: colorOf(visit) }}>
              {index + 1}
            </span>
            <span>{visit.cliente_nome}</span>
            <small>{stateWords[visit.status]}</small>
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

const StopPopup = ({ visit, number }: { visit: VisitaRoteiro; number: number }) => (
  <>
    <strong>
      {number}. {visit.cliente_nome}
    </strong>
    {visit.cliente_endereco && <div>{visit.cliente_endereco}</div>}
    <div>Status: {visit.status === 'realizada' ? '✅ Realizada' : '⏳ Pendente'}</div>
  </>
);
