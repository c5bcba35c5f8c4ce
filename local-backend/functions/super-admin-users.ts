/*
 * Lists the members of one company, invites or registers people and ends memberships, for the
 * platform's operator. GET and DELETE name the company in the query, POST in the body, where
 * action decides between invite and create. create works in two places, the logins and the tables,
 * so a login made here is removed again when the tables refuse.
 */
import { Refusal, requiredText } from './shared/companyAdmins';
import {
  type ConsoleCall,
  forOperator,
  refuseMissing,
  requiredId,
  requiredRole,
} from './shared/platformConsole';

export const isOpen = true;

const textOf = (value: unknown) => (typeof value === 'string' ? value.trim() : '');

async function invite({ asService, body, request }: ConsoleCall) {
  // Selecting from tenants makes a missing company yield no row, which is answered with 404. A
  // blank email is stored as null.
  const [invitation] = await asService<{ token: string }>(
    `insert into tenant_invitations (tenant_id, email, role)
     select id, $2, $3 from tenants where id = $1 returning token`,
    [requiredId(body.tenant_id), textOf(body.email).toLowerCase() || null, requiredRole(body.role)],
  );
  if (!invitation) throw new Refusal(404, 'A empresa não existe mais.');
  return { invite_url: `${request.headers.get('Origin') ?? ''}/auth?invite=${invitation.token}` };
}

/** Whom the operator registers needs nobody's approval. */
async function create({ asService, body, logins }: ConsoleCall) {
  const tenantId = requiredId(body.tenant_id);
  const role = requiredRole(body.role);
  const nome = requiredText(body, 'nome', 'Informe o nome').trim();
  const email = requiredText(body, 'email', 'Informe o email');
  const password = requiredText(body, 'password', 'Informe a senha');
  // former is the id of a login to be used again: it keeps its id and gets the new password and
  // name.
  const [{ former }] = (await asService('select private.former_login($1) as former', [email.trim()])) as [
    { former: string | null },
  ];
  const login = { email, password, metadata: { nome } };
  if (former) await logins.change(former, login);
  const userId = former ?? (await logins.create(login)).id;
  try {
    // One statement, so approval, rights, the old salesperson link and the membership change
    // together or not at all. $4 either grants admin or takes it away, so a former administrator
    // does not simply stay one.
    await asService(
      `with approved as (update profiles set nome = $5, aprovado = true, ativo = true where id = $2),
         administers as (insert into user_roles (user_id, role) select $2, 'admin' where $4 on conflict do nothing),
         administers_no_more as (delete from user_roles where user_id = $2 and role = 'admin' and not $4),
         -- A login works for one salesperson only.
         sells_no_more as (update vendedores set user_id = null where user_id = $2 and tenant_id <> $1)
       insert into tenant_members (tenant_id, user_id, role) values ($1, $2, $3)`,
      [tenantId, userId, role, body.is_platform_admin === true, nome],
    );
  } catch (error) {
    // A login of no company would keep the address from being registered again.
    if (!former) await logins.remove(userId);
    throw error;
  }
  return { success: true };
}

/** The people of one company. */
export default forOperator(async (call) => {
  const { asService, body, query, request } = call;
  const tenantId = request.method === 'POST' ? null : requiredId(query.get('tenant_id'));
  switch (request.method) {
    case 'GET':
      return asService(
        `select m.id, m.role, m.ativo, jsonb_build_object('nome', p.nome, 'email', p.email) as profile
         from tenant_members m left join profiles p on p.id = m.user_id
         where m.tenant_id = $1 order by lower(p.nome), m.id`,
        [tenantId],
      );
    case 'POST':
      return body.action === 'generate_invite' ? invite(call) : create(call);
    case 'DELETE':
      // Both ids must fit the same row: a member named under another company is treated as
      // missing.
      refuseMissing(
        await asService('delete from tenant_members where id = $1 and tenant_id = $2 returning id', [
          requiredId(query.get('member_id')),
          tenantId,
        ]),
      );
      return { success: true };
    default:
      throw new Refusal(400, 'Pedido inválido.');
  }
});
