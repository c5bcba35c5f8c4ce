/*
 * Registers, signs in, changes and signs out the customers of a shop, all through one endpoint
 * that picks the handler by the body's action. Signing in and registering need the shop's id,
 * while changing and signing out go by the session's proof. Success with an account ends in
 * answerSignedIn, which returns the customer's visible data and a proof. Refusals are ordinary
 * answers with success: false and a text for the customer. A registration that collides may pass
 * through logIn, so both share one count of tries.
 */
import { isValidCpf } from '../../src/shared/documents';
import type { EdgeFunction, RowsOf } from '../server/functionRoutes';
import { hashPassword, isPasswordRight } from '../server/passwords';
import { bodyOf } from './shared/bodyOf';
import { accountOfProof, endShopSession, isUuid, startShopSession, textOf } from './shared/shopAccounts';

const SHORTEST_PASSWORD = 4;
const TRIES = 10;
/**
 * The only columns that an answer may carry: the hash and the CPF are left out.
 * telefone_verificado is a constant, not a stored state.
 */
const shown = 'id, nome, telefone, email, endereco, true as telefone_verificado';

type Body = Record<string, unknown>;
type Account = { id: string; senha_hash: string };

const refuse = (error: string) => Response.json({ success: false, error });
const taken = 'Já existe uma conta com este CPF, e-mail ou telefone.';
const tooShort = 'Senha deve ter no mínimo 4 caracteres';

/** The same telephone is typed with the country's code and without it. */
function phoneOf(value: unknown): string {
  const typed = textOf(value);
  const digits = typed.replace(/\D/g, '');
  // Only more than 11 digits can hold the country's code. '+55 (19) 99811-2040' has 13 and becomes
  // '(19) 99811-2040', while '(55) 3333-4444' has 10 and keeps its 55, which is an area code
  // there.
  return digits.length > 11 && digits.startsWith('55') ? typed.replace(/^\D*55\s*/, '') : typed;
}

/** Whoever is signed in keeps the proof that he has. */
async function answerSignedIn(asService: RowsOf, id: string, proof?: unknown) {
  // Read afresh from the table, so after an update the answer shows what was really saved.
  const [cliente] = await asService(`select ${shown} from private.loja_contas where id = $1`, [id]);
  return Response.json({
    success: true,
    cliente,
    sessao: proof ?? (await startShopSession(asService, id)),
  });
}

async function logIn(asService: RowsOf, body: Body) {
  // One statement finds the account and counts the try. The third parameter is empty for an e-mail
  // and then matches no CPF or telephone. Eleven digits may be one customer's CPF and another's
  // mobile number, so the CPF match is sorted first. A count older than 15 minutes starts again at
  // 1, and further tries within the window don't prolong it.
  const typed = textOf(body.identificador);
  // The try counts before the password is looked at: many at once are no way around the limit.
  const [account] = await asService<Account & { tentativas: number }>(
    `update private.loja_contas set
       tentativas = case when tentativas_desde < now() - interval '15 minutes' then 1 else tentativas + 1 end,
       tentativas_desde = case when tentativas_desde < now() - interval '15 minutes' then now() else tentativas_desde end
     where id = (
       select c.id from private.loja_contas c join vitrines v on v.id = c.vitrine_id and v.ativo
       where c.vitrine_id = $1 and (lower(c.email) = lower($2) or $3 <> '' and ($3 = c.cpf or regexp_replace(c.telefone, '\\D', '', 'g') in ($3, '55' || $3)))
       order by c.cpf = $3 desc limit 1)
     returning id, senha_hash, tentativas`,
    [body.vitrine_id, typed, typed.includes('@') ? '' : phoneOf(typed).replace(/\D/g, '')],
  );
  // Ten tries get their password checked; the eleventh is refused before that, even if it is
  // right.
  if (account && account.tentativas > TRIES) {
    return refuse('Muitas tentativas. Aguarde 15 minutos e tente novamente.');
  }
  // Also runs without an account, with null for the hash, and both failures end in the same text,
  // which doesn't tell whether the account exists.
  const isRight = await isPasswordRight(String(body.senha ?? ''), account?.senha_hash ?? null);
  if (!account || !isRight) return refuse('Dados de acesso incorretos.');
  // Without this, ten correct sign-ins within 15 minutes would lock the customer out.
  await asService('update private.loja_contas set tentativas = 0 where id = $1', [account.id]);
  return answerSignedIn(asService, account.id);
}

async function register(asService: RowsOf, body: Body) {
  const cpf = textOf(body.cpf);
  const [nome, telefone, email] = [textOf(body.nome), phoneOf(body.telefone), textOf(body.email)];
  if (!nome || !/\d/.test(telefone) || !email) return refuse('Preencha todos os campos');
  // The CPF must come as 11 bare digits; '529.982.247-25' is refused here, though logIn accepts
  // it. Saved this way, it can be compared directly with the digits that logIn extracts.
  if (!/^\d{11}$/.test(cpf) || !isValidCpf(cpf)) return refuse('CPF inválido');
  if (!/\S+@\S+\.\S+/.test(email)) return refuse('E-mail inválido');
  const senha = typeof body.senha === 'string' ? body.senha : '';
  if (senha.length < SHORTEST_PASSWORD) return refuse(tooShort);
  // Selects no columns: an active shop gives one empty row, which is truthy, and any other gives
  // none.
  const [shop] = await asService('select from vitrines where id = $1 and ativo', [body.vitrine_id]);
  if (!shop) return refuse('Esta loja não está ativa no momento.');
  // A collision inserts nothing and returns no row instead of throwing, which leads on to the
  // check for a repeated registration below.
  const [account] = await asService<Account>(
    `insert into private.loja_contas (vitrine_id, cpf, nome, telefone, email, endereco, senha_hash)
     values ($1, $2, $3, $4, $5, $6, $7) on conflict do nothing returning id`,
    [body.vitrine_id, cpf, nome, telefone, email, textOf(body.endereco, 500), await hashPassword(senha)],
  );
  if (account) return answerSignedIn(asService, account.id);
  // The same registration comes again when its answer was lost. Its password counts as a try like any other.
  const [same] = await asService(
    `select from private.loja_contas
     where vitrine_id = $1 and cpf = $2 and nome = $3 and telefone = $4 and email = $5`,
    [body.vitrine_id, cpf, nome, telefone, email],
  );
  // Signs in by CPF with the body's password, so a repeat gets a session only if the password fits
  // as well.
  const answer = same && (await logIn(asService, { ...body, identificador: cpf }));
  // A body can be read just once, so the clone is read and the original stays fit to return. Any
  // failed sign-in, even one over the limit, is told as a collision.
  return answer && (await answer.clone().json()).success ? answer : refuse(taken);
}

async function update(asService: RowsOf, body: Body) {
  const id = await accountOfProof(asService, body.sessao);
  // The proof decides whose account is changed; cliente_id must agree with it, so a page that
  // still shows another account changes nothing.
  if (!id || id !== body.cliente_id) return refuse('Entre novamente para alterar seus dados.');
  const senha = typeof body.senha === 'string' ? body.senha : '';
  // An empty or absent password means that it stays as it is.
  if (senha && senha.length < SHORTEST_PASSWORD) return refuse(tooShort);
  const [telefone, email] = [phoneOf(body.telefone), textOf(body.email)];
  if (telefone && !/\d/.test(telefone)) return refuse('Telefone inválido');
  if (email && !/\S+@\S+\.\S+/.test(email)) return refuse('E-mail inválido');
  try {
    // Empty name, telephone and e-mail keep the stored values. For endereco only null does, so any
    // string that was sent replaces the old address.
    await asService(
      `update private.loja_contas set nome = coalesce(nullif($2, ''), nome),
         telefone = coalesce(nullif($3, ''), telefone), email = coalesce(nullif($4, ''), email),
         endereco = coalesce($5, endereco), senha_hash = coalesce($6, senha_hash)
       where id = $1`,
      [
        id,
        textOf(body.nome),
        telefone,
        email,
        typeof body.endereco === 'string' ? textOf(body.endereco, 500) : null,
        senha ? await hashPassword(senha) : null,
      ],
    );
  } catch (error) {
    // PostgreSQL's code for a broken unique constraint: the new telephone or e-mail belongs to
    // another account. Other errors go on to the caller.
    if ((error as { code?: string }).code === '23505') return refuse(taken);
    throw error;
  }
  // Whoever else knew the old password is signed out.
  if (senha) await asService('delete from private.loja_sessoes where conta_id = $1', [id]);
  // After a password change the old proof is already deleted, so undefined makes answerSignedIn
  // start a new session. This must stay after the delete, which would end the new session too.
  return answerSignedIn(asService, id, senha ? undefined : body.sessao);
}

async function logOut(asService: RowsOf, body: Body) {
  await endShopSession(asService, body.sessao);
  return Response.json({ success: true });
}

const actions: Record<string, (asService: RowsOf, body: Body) => Promise<Response>> = {
  login: logIn,
  register,
  update,
  logout: logOut,
};

/** The accounts that a shop's customers have in that one shop. */
const answerShopAccounts: EdgeFunction = async (request, { asService }) => {
  const body = await bodyOf<Body>(request);
  // hasOwn keeps inherited names such as 'constructor' from being taken for an action.
  const action =
    typeof body.action === 'string' && Object.hasOwn(actions, body.action) && actions[body.action];
  const isOfShop = body.action === 'login' || body.action === 'register';
  // The id is checked before it reaches SQL, where text that is no UUID would raise an error
  // instead of a refusal.
  if (!action || (isOfShop && !isUuid(body.vitrine_id))) return refuse('Pedido inválido.');
  return action(asService, body);
};

export default answerShopAccounts;
