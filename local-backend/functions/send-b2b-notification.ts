/*
 * Mails the outcome of a portal access request to the person who made it. The caller, a company
 * admin, gives only the request's id and perhaps a reason; address, customer name and status are
 * read from the database.
 */
import { forCompanyAdmins, Refusal, requiredText } from './shared/companyAdmins';
import { sendEmail } from './shared/sendEmail';

type AccessRequest = { nome: string | null; email: string | null; cliente: string; status: string };

/** Tells who asked for the portal what was decided, as it stands in the request itself. */
export default forCompanyAdmins(async (call) => {
  const id = requiredText(call.body, 'solicitacaoId', 'Informe a solicitação');
  // The tenant condition keeps an admin to the requests of their own company. Comparing the id as
  // text makes a malformed one match nothing instead of failing in a cast.
  const [request] = await call.asService<AccessRequest>(
    `select p.nome, p.email, coalesce(c.nome_fantasia, c.razao_social) as cliente, s.status
     from solicitacoes_b2b s join profiles p on p.id = s.user_id join clientes c on c.id = s.cliente_id
     where s.id::text = $1 and s.tenant_id = $2`,
    [id, call.tenantId],
  );
  if (!request?.email) throw new Refusal(404, 'Solicitação não encontrada');
  const isApproved = request.status === 'aprovado';
  const reason = typeof call.body.motivo === 'string' ? call.body.motivo.trim() : '';
  await sendEmail(call, {
    to: request.email,
    subject: isApproved ? 'Acesso ao portal aprovado' : 'Acesso ao portal não aprovado',
    text: [
      `Olá${request.nome ? `, ${request.nome}` : ''}!`,
      isApproved
        ? `Você já pode fazer pedidos para ${request.cliente} no portal.`
        : `Seu pedido de acesso para ${request.cliente} não foi aprovado.`,
      ...(!isApproved && reason ? [`Motivo: ${reason}`] : []),
    ].join('\n\n'),
  });
  return { success: true };
});
