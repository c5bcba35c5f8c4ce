import type { EdgeFunction } from '../../server/functionRoutes';

const fields =
  'cnpj razao_social nome_fantasia logradouro numero complemento bairro municipio uf cep email'.split(' ');

/** The public registry knows no state registration: the form leaves that field to the salesperson. */
const lookUpCompany: EdgeFunction = async (request, { claims }) => {
  if (!claims.sub) return Response.json({ error: 'Entre no sistema primeiro' }, { status: 401 });
  const { cnpj } = (await request.json().catch(() => ({}))) as { cnpj?: unknown };
  const digits = String(cnpj).replace(/\D/g, '');
  if (digits.length !== 14) return Response.json({ found: false });
  const registry = process.env.VITE_CNPJ_LOOKUP_URL || 'https://brasilapi.com.br';
  const answer = await fetch(`${registry}/api/cnpj/v1/${digits}`, { signal: AbortSignal.timeout(15_000) });
  if (answer.status === 404) return Response.json({ found: false });
  if (!answer.ok) return Response.json({ error: 'A consulta de CNPJ não respondeu' }, { status: 502 });
  const company = (await answer.json()) as Record<string, string | null>;
  const data = Object.fromEntries(fields.map((field) => [field, String(company[field] ?? '')]));
  return Response.json({ found: true, data: { ...data, telefone: company.ddd_telefone_1 ?? '' } });
};
export default lookUpCompany;
