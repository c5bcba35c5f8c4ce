/*
 * Turns an address into latitude and longitude through the geocoding service set for the caller's
 * company. The caller must be signed in, belong to a company and be staff before its settings and
 * key are read. Each service has one function that builds the request's address and another that
 * finds the place in its reply, so the rest of the code is the same for all.
 */
import { bodyOf } from '../../functions/shared/bodyOf';
import type { EdgeFunction } from '../../server/functionRoutes';

/**
 * unknown because some services send the coordinates as text and others as numbers; they are
 * converted at the end.
 */
type Place = { lat: unknown; lon: unknown } | undefined;
type Service = { address: (query: string, key: string) => string; place: (answer: Answer) => Place };
/**
 * The reply shapes of all the services in one type: a bare list, results or items. Each place
 * function reads only its own.
 */
type Answer = {
  [index: number]: { lat: string; lon: string };
  results?: { geometry: { lat?: number; lng?: number; location?: { lat: number; lng: number } } }[];
  items?: { position: { lat: number; lng: number } }[];
};

const first = (answer: Answer): Place => answer[0];
/**
 * A new service needs an entry here whose place returns lat and lon, or undefined when nothing was
 * found. Both query and key arrive already encoded.
 */
const services: { [provider: string]: Service } = {
  nominatim: {
    address: (query) => `https://nominatim.openstreetmap.org/search?format=json&limit=1&q=${query}`,
    place: first,
  },
  locationiq: {
    address: (query, key) => `https://us1.locationiq.com/v1/search?format=json&limit=1&key=${key}&q=${query}`,
    place: first,
  },
  google: {
    address: (query, key) => `https://maps.googleapis.com/maps/api/geocode/json?key=${key}&address=${query}`,
    place: ({ results }) => {
      // Google nests the point in location and calls the longitude lng; an empty results list
      // gives undefined.
      const found = results?.[0]?.geometry.location;
      return found && { lat: found.lat, lon: found.lng };
    },
  },
  here: {
    address: (query, key) => `https://geocode.search.hereapi.com/v1/geocode?limit=1&apiKey=${key}&q=${query}`,
    place: ({ items }) => items?.[0] && { lat: items[0].position.lat, lon: items[0].position.lng },
  },
  opencage: {
    address: (query, key) => `https://api.opencagedata.com/geocode/v1/json?limit=1&key=${key}&q=${query}`,
    place: ({ results }) => results?.[0] && { lat: results[0].geometry.lat, lon: results[0].geometry.lng },
  },
};

/** Asks the service that the company chose; its key never leaves the server. */
const geocode: EdgeFunction = async (request, { claims, asCaller, asService }) => {
  // The status is 200 unless given: a failed search is a normal answer, and only missing rights
  // get 401 or 403.
  const refuse = (error: string, status = 200) => Response.json({ success: false, error }, { status });
  if (!claims.sub) return refuse('Entre no sistema primeiro', 401);
  const { address } = await bodyOf<{ address?: unknown }>(request);
  // Asked with the caller's own rights, so the company comes from his session and not from the
  // request. The query with the service's rights below depends on it.
  const [caller] = await asCaller<{ tenant: string | null; staff: boolean }>(
    'select current_tenant_id() as tenant, is_staff() as staff',
  );
  if (!caller?.tenant || !caller.staff) return refuse('Acesso negado', 403);
  if (typeof address !== 'string' || !address.trim()) return refuse('Endereço não encontrado');
  // The left join keeps the chosen provider even when no credentials are stored.
  const [company] = await asService<{ provider: string | null; key: string | null }>(
    `select e.geocoding_provider as provider, c.geocoding_api_key as key
     from empresa_configuracoes e left join get_empresa_credenciais(e.tenant_id) c on true where e.tenant_id = $1`,
    [caller.tenant],
  );
  // Nominatim takes no key, so it also serves companies with no provider or an unknown one.
  const service = services[company?.provider ?? ''] ?? services.nominatim!;
  const url = service.address(encodeURIComponent(address), encodeURIComponent(company?.key ?? ''));
  try {
    // After 15 seconds the request is aborted, which throws and ends in the catch, as does a reply
    // that is not JSON.
    const answer = await fetch(url, {
      headers: { 'User-Agent': 'KorvAlo/1.0' },
      signal: AbortSignal.timeout(15_000),
    });
    const place = answer.ok ? service.place(await answer.json()) : undefined;
    // A 404 is let through as 'nothing found', since a service may answer so for an unknown
    // address; other error statuses are refusals.
    if (!answer.ok && answer.status !== 404) return refuse('O serviço de endereços recusou a consulta');
    const [lat, lon] = [Number(place?.lat), Number(place?.lon)];
    // One sum checks both values: a missing or unreadable coordinate is NaN and makes the sum NaN.
    if (!place || !Number.isFinite(lat + lon)) return refuse('Endereço não encontrado');
    return Response.json({ success: true, data: { lat, lon } });
  } catch {
    // The error would name the address that was asked, with the company's key in it.
    return refuse('O serviço de endereços não respondeu');
  }
};
export default geocode;
