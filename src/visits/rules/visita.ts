import type { Position } from '@/shared/geo';
import { joinFilled } from '@/shared/text';

/** One planned visit of a salesperson's day, with what the day needs to know of the customer. */
export type VisitaRoteiro = {
  id: string;
  vendedor_id: string;
  cliente_id: string;
  /** "YYYY-MM-DD" */
  data_programada: string;
  hora_programada: string | null;
  /** From 1; null for a visit that has no place in the route yet. */
  ordem_sequencia: number | null;
  data_visita: string | null;
  status: string;
  pedido_id: string | null;
  motivo_nao_visita: string | null;
  motivo_sem_venda: string | null;
  observacoes: string | null;
  latitude: number | null;
  longitude: number | null;
  cliente_nome: string;
  cliente_endereco: string | null;
  cliente_numero: string | null;
  cliente_bairro: string | null;
  cliente_cidade: string | null;
  cliente_uf: string | null;
  cliente_telefone: string | null;
  cliente_latitude: number | null;
  cliente_longitude: number | null;
  /** The device holds a change of it that the backend doesn't have yet. */
  aguarda_envio?: boolean;
};

const programada = { label: 'Programada', tone: 'warning' } as const;

const looks = {
  programada,
  realizada: { label: 'Realizada', tone: 'success' },
  nao_realizada: { label: 'Não Realizada', tone: 'danger' },
  venda_sem_sucesso: { label: 'Sem Venda', tone: 'neutral' },
} as const;

export const statusVisitaConfig = (status: string) =>
  Object.hasOwn(looks, status) ? looks[status as keyof typeof looks] : programada;

/** Somebody stood in the shop, whether or not he sold. */
export const wasVisited = (status: string) => status === 'realizada' || status === 'venda_sem_sucesso';

/** Nothing is left to do there; a state that the app doesn't know counts as open. */
export const isFinishedVisit = ({ status }: Pick<VisitaRoteiro, 'status'>) =>
  statusVisitaConfig(status) !== programada;

export const motivosVisitaNaoRealizada = [
  'Cliente fechado',
  'Endereço não encontrado',
  'Problemas de trânsito',
  'Falta de tempo',
  'Cliente não disponível',
  'Outro',
] as const;

export const motivosVisitaSemVenda = [
  'Cliente sem necessidade no momento',
  'Preço não competitivo',
  'Prazo de entrega longo',
  'Cliente sem limite de crédito',
  'Concorrência fechou pedido',
  'Estoque do cliente cheio',
  'Outro',
] as const;

/** Where the customer is; null for one without a position. */
export const placeOf = ({ cliente_latitude, cliente_longitude }: VisitaRoteiro): Position | null =>
  cliente_latitude && cliente_longitude ? { latitude: cliente_latitude, longitude: cliente_longitude } : null;

export const countersOf = (visits: readonly VisitaRoteiro[]) =>
  [
    ['Pendentes', 'programada'],
    ['Realizadas', 'realizada'],
    ['Não Visit.', 'nao_realizada'],
    ['S/ Venda', 'venda_sem_sucesso'],
  ].map(([label, wanted]) => ({
    label: label as string,
    count: visits.filter(({ status }) => status === wanted).length,
  }));

/** The address of each service; its paths and questions are those that all their apps understand. */
const services = {
  google: 'https://www.google.com',
  waze: 'https://waze.com',
  apple: 'https://maps.apple.com',
};

export const navigationApps = [
  { app: 'google', label: 'Google Maps', sign: '📍' },
  { app: 'waze', label: 'Waze', sign: '🚗' },
  { app: 'apple', label: 'Apple Maps', sign: '🍎' },
] as const;

export type NavigationApp = (typeof navigationApps)[number]['app'];

const pairOf = ({ latitude, longitude }: Position) => `${latitude},${longitude}`;

/** Null when neither a position nor any part of an address is known. */
export function navigationLink(app: NavigationApp, visit: VisitaRoteiro): string | null {
  const place = placeOf(visit);
  const address = joinFilled(
    [
      visit.cliente_endereco,
      visit.cliente_numero,
      visit.cliente_bairro,
      visit.cliente_cidade,
      visit.cliente_uf,
    ],
    ', ',
  );
  if (!place && !address) return null;
  const target = place ? pairOf(place) : encodeURIComponent(`${address}, Brasil`);
  if (app === 'google') return `${services.google}/maps/dir/?api=1&destination=${target}&travelmode=driving`;
  if (app === 'waze') return `${services.waze}/ul?${place ? 'll' : 'q'}=${target}&navigate=yes`;
  return `${services.apple}/?daddr=${target}&dirflg=d`;
}

/** The whole route for turn-by-turn directions. */
export function linkRotaGoogleMaps(stops: readonly Position[], from: Position | null): string | null {
  const last = stops.at(-1);
  const origin = from ?? stops[0];
  if (!last || !origin) return null;
  const between = stops.slice(0, -1).map(pairOf).join('|');
  const link = `${services.google}/maps/dir/?api=1&origin=${pairOf(origin)}&destination=${pairOf(last)}&travelmode=driving`;
  return between ? `${link}&waypoints=${encodeURIComponent(between)}` : link;
}
