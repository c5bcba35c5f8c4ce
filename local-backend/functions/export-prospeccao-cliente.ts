/*
 * Turns approved prospects into customers and answers with one result for each prospect that it
 * found. The prospects are read through asCaller, so what the caller can't read is not exported,
 * while the writes go through asService. For each one the CNPJ is checked first, then the customer
 * is inserted, and last the outcome is noted on the prospect's own row.
 */
import type { EdgeFunction, RowsOf } from '../server/functionRoutes';
import { bodyOf } from './shared/bodyOf';

export const isStandIn = true;

type Prospect = {
  id: string;
  tenant_id: string;
  vendedor_id: string | null;
  cnpj: string | null;
  exportado: boolean;
};

/** What the ERP would refuse, in its words. */
function refusalOf({ cnpj }: Prospect): string | null {
  // Punctuation doesn't count: '12.345.678/0001-95' leaves 14 digits and passes, while null
  // becomes an empty text and is refused.
  const digits = (cnpj ?? '').replace(/\D/g, '');
  return digits.length === 14 ? null : 'CNPJ ausente ou incompleto: o ERP exige 14 dígitos.';
}

/** The ERP gives the customer its code, and the customer comes back into the company's list. */
async function createCustomer(asService: RowsOf, { id, tenant_id, vendedor_id }: Prospect) {
  const [customer] = await asService<{ id: string }>(
    `insert into clientes (tenant_id, codigo, razao_social, nome_fantasia, cnpj_cpf, inscricao_estadual, endereco,
       numero, complemento, bairro, cep, cidade, uf, telefone, email, latitude, longitude)
     select tenant_id, 'ERP' || upper(left(id::text, 8)), nome, nome_fantasia, cnpj, inscricao_estadual, logradouro,
       numero, complemento, bairro, cep, cidade, estado, telefone, email, latitude, longitude
     from clientes_prospeccao where id = $1
     on conflict (tenant_id, codigo) do nothing
     returning id`,
    [id],
  );
  // When the code is taken already, the insert does nothing and returns no row, so no second link
  // to the seller is written either.
  if (!customer || !vendedor_id) return;
  await asService(
    'insert into clientes_vendedores (tenant_id, cliente_id, vendedor_id) values ($1, $2, $3)',
    [tenant_id, customer.id, vendedor_id],
  );
}

/** Stands in for the ERP. A prospect that is there already stays as it is, so sending again is harmless. */
const exportProspects: EdgeFunction = async (request, { asCaller, asService }) => {
  const { prospeccao_ids: ids } = await bodyOf<{ prospeccao_ids?: unknown }>(request);
  if (!Array.isArray(ids)) return Response.json({ ok: false, error: 'Informe os cadastros a exportar' });
  const prospects = await asCaller<Prospect>(
    `select id, tenant_id, vendedor_id, cnpj, exportado from clientes_prospeccao
     where id = any ($1::uuid[]) and status = 'aprovado' and (select my_customer_ids()) is null`,
    [ids],
  );
  const results = [];
  for (const prospect of prospects) {
    const refusal = refusalOf(prospect);
    if (!refusal && !prospect.exportado) await createCustomer(asService, prospect);
    // A refused prospect is updated too: it keeps its reason and counts one more attempt. One
    // exported earlier is left untouched.
    if (!prospect.exportado) {
      await asService(
        `update clientes_prospeccao
         set exportado = $2, export_erro = $3, export_tentativas = export_tentativas + 1 where id = $1`,
        [prospect.id, !refusal, refusal],
      );
    }
    results.push({ id: prospect.id, ok: prospect.exportado || !refusal, error: refusal });
  }
  return Response.json({ ok: true, results });
};

export default exportProspects;
