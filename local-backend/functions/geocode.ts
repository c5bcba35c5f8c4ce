import type { EdgeFunction } from '../server/functionRoutes';
import { positionOf } from './shared/sampleAddresses';

export const isStandIn = true;

/** Hosted projects ask the company's provider here, with the key that never leaves the server. */
const geocode: EdgeFunction = async (request, { claims }) => {
  if (!claims.sub)
    return Response.json({ success: false, error: 'Entre no sistema primeiro' }, { status: 401 });
  const { address } = (await request.json().catch(() => ({}))) as { address?: unknown };
  const data = typeof address === 'string' ? positionOf(address) : null;
  return Response.json(data ? { success: true, data } : { success: false, error: 'Endereço não encontrado' });
};

export default geocode;
