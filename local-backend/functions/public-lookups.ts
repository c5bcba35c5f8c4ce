import type { EdgeFunction } from '../server/functionRoutes';
import { companyOf, positionOf, streetOf } from './shared/sampleAddresses';

export const isStandIn = true;

/** Browsers call the public services without any of the project's keys. */
export const isOpen = true;

/** Speaks as the company registry, the postal-code service and the geocoder do, each under its own path. */
const answerPublicLookup: EdgeFunction = (request) => {
  const { pathname, searchParams } = new URL(request.url);
  const cnpj = /\/api\/cnpj\/v1\/(\d+)$/.exec(pathname)?.[1];
  if (cnpj) {
    const company = companyOf(cnpj);
    if (!company) return Response.json({ message: 'CNPJ não encontrado' }, { status: 404 });
    const { telefone, inscricao_estadual: _unknownThere, ...known } = company;
    return Response.json({ ...known, ddd_telefone_1: telefone });
  }
  const cep = /\/ws\/(\d{8})\/json\/?$/.exec(pathname)?.[1];
  if (cep) return Response.json(streetOf(cep) ?? { erro: 'true' });
  if (pathname.endsWith('/search')) {
    const place = positionOf(searchParams.get('q') ?? '');
    return Response.json(place ? [{ lat: String(place.lat), lon: String(place.lon) }] : []);
  }
  return Response.json({ message: 'Not found' }, { status: 404 });
};

export default answerPublicLookup;
