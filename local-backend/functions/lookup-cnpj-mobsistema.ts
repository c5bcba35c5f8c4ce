import type { EdgeFunction } from '../server/functionRoutes';
import { companyOf } from './shared/sampleAddresses';

export const isStandIn = true;

const lookUpCompany: EdgeFunction = async (request) => {
  const { cnpj } = (await request.json().catch(() => ({}))) as { cnpj?: unknown };
  const data = companyOf(String(cnpj));
  return Response.json(data ? { found: true, data } : { found: false });
};

export default lookUpCompany;
