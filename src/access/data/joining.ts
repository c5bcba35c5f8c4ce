import { supabase } from '@/backend/client';
import { withNetworkTimeout } from '@/backend/network';
import { isOfflineNow } from '@/offline/connection/monitor';
import { newId } from '@/shared/ids';
import { notice, showTitledNotice } from '@/shared/notices';
import { singleFlight } from '@/shared/singleFlight';
import { tabText } from '@/shared/textStorage';
import { hasRole } from './roles';

/**
 * Joining a company needs a signed-in person, and a new login may first have to be confirmed by e-mail. What the
 * sign-up asked for therefore waits in the tab until somebody is signed in.
 */
export const pendingJoin = {
  invite: 'pendingInviteToken',
  companyCode: 'pendingCompanyCode',
  b2bCliente: 'pendingB2BClienteId',
} as const;

export const hasPendingJoin = () => Object.values(pendingJoin).some((key) => tabText.read(key));

type JoinAnswer = { success?: boolean; error?: string; pending_approval?: boolean; tenant_name?: string };
type RpcAnswer = { data: unknown; error: { message: string } | null; status: number };

/** Null when there was nothing to do, or no answer: then the key stays for the next try. */
async function takeUp(
  key: string,
  call: (value: string) => PromiseLike<RpcAnswer>,
): Promise<JoinAnswer | null> {
  const value = tabText.read(key);
  if (!value) return null;
  try {
    const { data, error, status } = await withNetworkTimeout(call(value));
    if (status === 0) return null;
    tabText.remove(key);
    return error ? {} : ((data ?? {}) as JoinAnswer);
  } catch {
    return null;
  }
}

/** The same request keeps its id: one that was saved without an answer is not filed a second time. */
const b2bRequestIds = new Map<string, string>();

/** Answers whether nothing is left to file. */
async function fileB2BRequest(userId: string): Promise<boolean> {
  const clienteId = tabText.read(pendingJoin.b2bCliente);
  if (!clienteId) return true;
  const content = `${userId}/${clienteId}`;
  const id = b2bRequestIds.get(content) ?? newId();
  b2bRequestIds.set(content, id);
  const request = { id, user_id: userId, cliente_id: clienteId, status: 'pendente' };
  try {
    const { error } = await withNetworkTimeout(
      supabase.from('solicitacoes_b2b').upsert(request as never, { ignoreDuplicates: true }),
    );
    if (!error) tabText.remove(pendingJoin.b2bCliente);
    return !error;
  } catch {
    // The key stays for the next try; meanwhile a dead line must not keep the person on this page.
    return false;
  }
}

async function runJoinSteps(userId: string): Promise<{ joined: boolean }> {
  const invitation = await takeUp(pendingJoin.invite, (token) =>
    supabase.rpc('accept_tenant_invitation', { invitation_token: token }),
  );
  if (invitation?.success) {
    showTitledNotice({ title: 'Convite aceito!', description: 'Você foi vinculado à empresa com sucesso.' });
  } else if (invitation?.error) {
    // The page behind it tells of an approval that nobody will give.
    notice.error('Erro no convite', { description: invitation.error, duration: Number.POSITIVE_INFINITY });
  }

  // Without his request a buyer would wait among the new colleagues, and be let in as one of them.
  if (!(await fileB2BRequest(userId))) return { joined: Boolean(invitation?.success) };

  const request = await takeUp(pendingJoin.companyCode, (code) =>
    supabase.rpc('join_tenant_by_code', { tenant_code: code }),
  );
  if (request?.success && request.pending_approval) {
    showTitledNotice({
      title: 'Solicitação enviada!',
      description: `Aguarde aprovação do administrador de ${request.tenant_name}.`,
    });
  } else if (request?.error) {
    showTitledNotice({ title: 'Erro', description: request.error, variant: 'destructive' });
  }

  return { joined: Boolean(invitation?.success || request?.success) };
}

/** One run at a time: a second one would ask to join twice. */
export const joinPendingCompany = singleFlight(runJoinSteps);

/** B2B customers have a portal of their own; a failed read counts as "no customer". */
export async function isB2BCustomer(userId: string): Promise<boolean> {
  if (isOfflineNow()) return false;
  try {
    return await withNetworkTimeout(hasRole(userId, 'cliente'));
  } catch {
    return false;
  }
}
