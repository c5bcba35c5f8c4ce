import type { EdgeFunction } from '../server/functionRoutes';
import { bodyOf } from './shared/bodyOf';
import { refuseOutsider } from './shared/ownCompany';
import { positionOf } from './shared/sampleAddresses';

export const isStandIn = true;

/** Hosted projects ask the company's provider here, with the key that never leaves the server. */
const geocode: EdgeFunction = async (request, context) => {
  const refusal = await refuseOutsider(context, null);
  if (refusal) return refusal;
  const { address } = await bodyOf<{ address?: unknown }>(request);
  const data = typeof address === 'string' ? positionOf(address) : null;
  return Response.json(data ? { success: true, data } : { success: false, error: 'Endereço não encontrado' });
};

export default geocode;
