/*
 * Finds a company by its CNPJ among the sample addresses, once refuseOutsider has raised no
 * objection to the caller.
 */
import type { EdgeFunction } from '../server/functionRoutes';
import { bodyOf } from './shared/bodyOf';
import { refuseOutsider } from './shared/ownCompany';
import { companyOf } from './shared/sampleAddresses';

export const isStandIn = true;

const lookUpCompany: EdgeFunction = async (request, context) => {
  const refusal = await refuseOutsider(context, null);
  if (refusal) return refusal;
  const { cnpj } = await bodyOf<{ cnpj?: unknown }>(request);
  // A missing number becomes the text "undefined", so companyOf gets a string either way.
  const data = companyOf(String(cnpj));
  return Response.json(data ? { found: true, data } : { found: false });
};

export default lookUpCompany;
