import type { EdgeFunction } from '../server/functionRoutes';
import { bodyOf } from './shared/bodyOf';
import { countTry } from './shared/countTry';

/** Whoever signs up looks for one; all of them, one code after the other, are nobody's business. */
const MOST_FOUND = 15;

type Cliente = { id: string; nome_fantasia: string | null; razao_social: string | null };

/**
 * Asked by people without a login, so it answers whole codes and numbers only and tells no more than the names.
 * Where several companies know the customer, the one whose code was typed answers; without a known code the
 * first, which the sign-in page introduces.
 */
const lookUpCliente: EdgeFunction = async (request, { asService, callerAddress }) => {
  const { query, companyCode } = await bodyOf(request);
  const typed = typeof query === 'string' ? query.trim() : '';
  if (!typed) return Response.json({ found: false });

  // The page writes a mask into every run of digits, also into a customer code made of digits alone.
  const digits = /^[\d./\s-]+$/.test(typed) ? typed.replace(/\D/g, '') : '';
  const [cliente] = await asService<Cliente>(
    `select c.id, c.nome_fantasia, c.razao_social
     from clientes c join tenants t on t.id = c.tenant_id
     where t.ativo
     and t.id = coalesce((select id from tenants where ativo and lower(slug) = lower($3)), t.id)
     and (
       lower(c.codigo) = lower($1)
       or ($2 <> '' and c.codigo = $2)
       or (length($2) in (11, 14) and regexp_replace(c.cnpj_cpf, '\\D', '', 'g') = $2)
     )
     order by t.created_at, t.id, c.id
     limit 1`,
    [typed, digits, typeof companyCode === 'string' ? companyCode : ''],
  );
  if (!cliente) return Response.json({ found: false });
  await asService(`delete from private.busca_tentativas where desde < now() - interval '15 minutes'`);
  if ((await countTry(asService, 'busca_tentativas', callerAddress)) > MOST_FOUND) {
    return Response.json({ error: 'Muitas buscas. Aguarde 15 minutos e tente novamente.' }, { status: 429 });
  }
  return Response.json({ found: true, cliente });
};

export default lookUpCliente;
