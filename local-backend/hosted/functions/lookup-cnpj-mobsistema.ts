/*
 * Looks up a company in the public CNPJ registry and returns the fields that the form fills in.
 * Outsiders are refused before anything is asked. A number of the wrong length and one that the
 * registry doesn't know both give found: false, while other error statuses become a 502.
 */
import { bodyOf } from '../../functions/shared/bodyOf';
import { refuseOutsider } from '../../functions/shared/ownCompany';
import type { EdgeFunction } from '../../server/functionRoutes';

const fields =
  'cnpj razao_social nome_fantasia logradouro numero complemento bairro municipio uf cep email'.split(' ');

/** The public registry knows no state registration: the form leaves that field to the salesperson. */
const lookUpCompany: EdgeFunction = async (request, context) => {
  const refusal = await refuseOutsider(context, null);
  if (refusal) return refusal;
  const { cnpj } = await bodyOf<{ cnpj?: unknown }>(request);
  // '11.222.333/0001-81' becomes 14 digits. A missing cnpj turns into the text 'undefined', which
  // has none, and ends as not found.
  const digits = String(cnpj).replace(/\D/g, '');
  if (digits.length !== 14) return Response.json({ found: false });
  const registry = process.env.VITE_CNPJ_LOOKUP_URL || 'https://brasilapi.com.br';
  const answer = await fetch(`${registry}/api/cnpj/v1/${digits}`, { signal: AbortSignal.timeout(15_000) });
  if (answer.status === 404) return Response.json({ found: false });
  if (!answer.ok) return Response.json({ error: 'A consulta de CNPJ não respondeu' }, { status: 502 });
  const company = (await answer.json()) as Record<string, string | null>;
  // Only the listed fields are passed on, and each is text: null or absent becomes '', and a
  // number is written out.
  const data = Object.fromEntries(fields.map((field) => [field, String(company[field] ?? '')]));
  // The registry's name for the telephone differs from the form's, so it is mapped on its own.
  return Response.json({ found: true, data: { ...data, telefone: company.ddd_telefone_1 ?? '' } });
};
export default lookUpCompany;
