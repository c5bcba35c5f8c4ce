/*
 * Reads the pending portal requests and their count, and carries out approval and rejection.
 * Either decision is written first and awaited; the email to the applicant follows, and its
 * outcome changes only the success text. Approval also starts a check of the customer's ordering
 * terms without waiting for it. The query hooks name the tables they read, and the write hooks
 * name what they changed.
 */
import { fetchProfiles } from '@/access/data/profiles';
import { callFunction } from '@/backend/callFunction';
import { dataOrNone, dataOrThrow, readOrNone, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import { changeRows } from '@/backend/rowWrites';
import { useWrite } from '@/backend/useWrite';
import { missingPortalTerms } from '@/customers/rules/portalTerms';
import { notice } from '@/shared/notices';

const LIST = 'solicitacoes-b2b-pendentes';
const COUNT = 'pending-b2b-count';
const REFRESH_MS = 30_000;

async function fetchPending() {
  // Newest first; `id` settles ties in `created_at`, so the order holds between reads.
  const requests = dataOrThrow(
    await supabase
      .from('solicitacoes_b2b')
      .select(
        'id, user_id, cliente_id, status, motivo_rejeicao, processado_por, processado_em, created_at, cliente:clientes(id, razao_social, codigo)',
      )
      .eq('status', 'pendente')
      .order('created_at', { ascending: false })
      .order('id'),
  );
  // One person may have several requests; the set asks for each profile once.
  const userIds = [...new Set(requests.map(({ user_id }) => user_id))];
  // A request can be decided without the name of who asks.
  const profiles = await readOrNone(fetchProfiles(userIds), null);
  // A missing profile gets a placeholder, so no request drops out: 'Desconhecido' when the
  // profiles were read and lack this person, '—' when they could not be read at all.
  return requests.map((request) => ({
    ...request,
    usuario: profiles?.find(({ id }) => id === request.user_id) ?? {
      id: request.user_id,
      nome: profiles ? 'Desconhecido' : '—',
      email: null,
    },
  }));
}

/**
 * Taken from the fetcher's result, so the type follows its select and the added `usuario`.
 */
export type SolicitacaoB2B = Awaited<ReturnType<typeof fetchPending>>[number];

export const useSolicitacoesB2BPendentes = () =>
  useQuery({
    queryKey: [LIST],
    reads: ['clientes', 'profiles', 'solicitacoes_b2b'],
    // Who has asked since is counted in the menu already.
    staleTime: 0,
    queryFn: fetchPending,
  });

export const usePendingB2BCount = () =>
  useQuery({
    queryKey: [COUNT],
    reads: ['solicitacoes_b2b'],
    refetchInterval: REFRESH_MS,
    // `head` asks for the count without the rows, which keeps the repeat every 30 seconds light.
    queryFn: async () => {
      const { count, error } = await supabase
        .from('solicitacoes_b2b')
        .select('id', { count: 'exact', head: true })
        .eq('status', 'pendente');
      if (error) throw new Error(error.message, { cause: error });
      return count ?? 0;
    },
  });

/** The decision stands whether or not the message goes out; the answer tells whether it did. */
async function notifyB2BRequest(solicitacaoId: string, action: 'aprovado' | 'rejeitado', motivo?: string) {
  // A failure becomes false and is not thrown, since the decision is already stored by then and
  // must not be reported as failed.
  try {
    await callFunction('send-b2b-notification', { solicitacaoId, action, motivo });
    return true;
  } catch (error) {
    console.error('Failed to send B2B notification email:', error);
    return false;
  }
}

/**
 * Throws without a user, so no rejection is stored without who made it.
 */
async function signedInUserId(): Promise<string> {
  const { data } = await supabase.auth.getUser();
  if (!data.user) throw new Error('Usuário não autenticado');
  return data.user.id;
}

async function rejectRequest(id: string, motivo_rejeicao: string) {
  const processado_por = await signedInUserId();
  const processado_em = new Date().toISOString();
  // The filter on 'pendente' makes the check and the change one statement: if a colleague decided
  // first, no row matches and the expected count of 1 is missed, which is the case the message
  // describes.
  await changeRows(
    supabase
      .from('solicitacoes_b2b')
      .update({ status: 'rejeitado', motivo_rejeicao, processado_por, processado_em })
      .eq('id', id)
      .eq('status', 'pendente')
      .select('id'),
    1,
    'Esta solicitação já foi decidida por outra pessoa',
  );
}

/**
 * The change is left to a database function; no row is updated from here, unlike in
 * `rejectRequest`.
 */
export async function approveRequest(id: string) {
  dataOrThrow(await supabase.rpc('aprovar_solicitacao_b2b', { p_id: id }));
}

/** The buyer would only read that his record is incomplete, and nobody else would know. */
export async function warnOfMissingTerms(requestId: string) {
  const request = dataOrNone(
    await supabase
      .from('solicitacoes_b2b')
      .select(
        'cliente:clientes(codigo, razao_social, tabela_preco_id, condicao_pagamento_id, forma_pagamento_id)',
      )
      .eq('id', requestId)
      .maybeSingle(),
  );
  const cliente = request?.cliente;
  const missing = cliente ? missingPortalTerms(cliente) : [];
  if (!cliente || missing.length === 0) return;
  notice.warning(`${cliente.codigo} - ${cliente.razao_social} ainda não pode fazer pedidos no portal`, {
    description: `Edite o cliente em "Clientes" e informe: ${missing.join(', ')}.`,
    duration: 20_000,
  });
}

export const useAprovarSolicitacaoB2B = () =>
  useWrite({
    write: async (id: string) => {
      // If this throws, neither the check of the terms nor the email starts.
      await approveRequest(id);
      // On a slow line, neither the good news nor the next approval waits for it.
      void warnOfMissingTerms(id);
      return notifyB2BRequest(id, 'aprovado');
    },
    success: (isToldByEmail) => ({
      title: 'Solicitação aprovada',
      description: isToldByEmail
        ? 'O usuário agora tem acesso ao portal B2B e receberá um email de confirmação.'
        : 'O usuário agora tem acesso ao portal B2B, mas o email de aviso não foi enviado.',
    }),
    failureTitle: 'Erro ao aprovar',
    changes: ['aprovar_solicitacao_b2b'],
  });

export const useRejeitarSolicitacaoB2B = () =>
  useWrite({
    write: async ({ solicitacaoId, motivo }: { solicitacaoId: string; motivo: string }) => {
      // The email goes out only once this has resolved; an error here ends the write before it.
      await rejectRequest(solicitacaoId, motivo);
      return notifyB2BRequest(solicitacaoId, 'rejeitado', motivo);
    },
    success: (isToldByEmail) => ({
      title: 'Solicitação rejeitada',
      description: isToldByEmail
        ? 'O usuário receberá um email com a notificação.'
        : 'O email de aviso não foi enviado: o usuário ainda não sabe da decisão.',
    }),
    failureTitle: 'Erro ao rejeitar',
    changes: ['solicitacoes_b2b'],
  });
