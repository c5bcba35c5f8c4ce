/*
 * Narrows a list of customers by visiting day, city or surroundings, frequency, position and the
 * ids of an AI filter. `filterClientes` applies the radius first and then tests the other
 * conditions together, so a customer has to meet each one that is set. The value `all` turns a
 * choice off.
 */
import { distanceKm, positionOf } from '@/shared/geo';
import { type DiaRoteiro, diaRoteiroParaCodigo } from '@/visits/rules/schedule';
import { centreOf } from './kmeans';
import type { ClienteRoteiro } from './plan';

export const defaultClienteFilters = {
  /** In capitals, as the list of cities has them. */
  cidade: 'all',
  usaRaio: false,
  raioKm: 30,
  frequencia: 'all',
  geo: 'all',
};
export type ClienteFilters = typeof defaultClienteFilters;

export const frequencyFilters = [
  { value: 'all', label: 'Todas' },
  { value: 'semanal', label: 'Semanal' },
  { value: 'quinzenal', label: 'Quinzenal' },
  { value: 'mensal', label: 'Mensal' },
  { value: '21_dias', label: '21 dias' },
  { value: 'sem_freq', label: 'Sem frequência' },
];
export const geoFilters = [
  { value: 'all', label: 'Todos' },
  { value: 'com_geo', label: 'Com geolocalização' },
  { value: 'sem_geo', label: 'Sem geolocalização' },
];

const cityOf = ({ cidade }: ClienteRoteiro) => (cidade ?? '').toUpperCase();

/**
 * "Limeira" and "LIMEIRA" become one entry, and customers without a city add none.
 */
export const citiesOf = (clientes: readonly ClienteRoteiro[]) =>
  [...new Set(clientes.map(cityOf))].filter(Boolean).sort();

/** Whoever is near the city, also from other ones. Where nobody in it has a position, nobody is left out. */
function filtrarPorRaioCidade(
  list: readonly ClienteRoteiro[],
  city: string,
  radiusKm: number,
  all: readonly ClienteRoteiro[],
): readonly ClienteRoteiro[] {
  // The positions come from `all` and not from `list`, so that a typed search does not move the
  // centre.
  const known = all.flatMap((cliente) => (cityOf(cliente) === city ? (positionOf(cliente) ?? []) : []));
  if (known.length === 0) return list;
  const centre = centreOf(known);
  return list.filter((cliente) => {
    const position = positionOf(cliente);
    // Once there is a centre, customers without a position drop out; one exactly at the radius
    // stays.
    return position !== null && distanceKm(centre, position) <= radiusKm;
  });
}

type Wanted = { day: DiaRoteiro | null; filters: ClienteFilters; aiIds: readonly string[] | null };

/** `found` is what the typed search has left of `all`. */
export function filterClientes(
  found: readonly ClienteRoteiro[],
  all: readonly ClienteRoteiro[],
  { day, filters, aiIds }: Wanted,
): readonly ClienteRoteiro[] {
  const { cidade, usaRaio, raioKm, frequencia, geo } = filters;
  // Null means that no AI filter is set, while an empty list gives an empty set and leaves nobody.
  const chosen = aiIds && new Set(aiIds);
  const code = day && diaRoteiroParaCodigo[day];
  const near = cidade !== 'all' && usaRaio ? filtrarPorRaioCidade(found, cidade, raioKm, all) : found;
  return near.filter((cliente) => {
    const { frequencia_atendimento: stored } = cliente;
    // With the radius on, the city test is skipped, or neighbours from other cities would be lost
    // again. The stored frequency is compared in small letters, and `sem_freq` takes those without
    // one. The position test compares two booleans: for `sem_geo` the right side is false, which
    // keeps customers without a position.
    return (
      (!code || cliente.dias_atendimento?.includes(code)) &&
      (cidade === 'all' || usaRaio || cityOf(cliente) === cidade) &&
      (frequencia === 'all' ||
        (frequencia === 'sem_freq' ? !stored : stored?.toLowerCase() === frequencia)) &&
      (geo === 'all' || (positionOf(cliente) !== null) === (geo === 'com_geo')) &&
      (!chosen || chosen.has(cliente.id))
    );
  });
}

/**
 * The radius adds nothing of its own, as it only changes how the city is applied: a city, a
 * frequency and an AI filter make 3, with or without it.
 */
export const countFilters = ({ cidade, frequencia, geo }: ClienteFilters, hasAi: boolean) =>
  [cidade, frequencia, geo].filter((value) => value !== 'all').length + Number(hasAi);
