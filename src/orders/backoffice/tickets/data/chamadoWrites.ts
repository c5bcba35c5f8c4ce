/*
 * Holds the writes for tickets, their messages, approvals, types and sector members. Each hook
 * wraps a write with its notices and names the tables it changes, so that reads of them can be
 * renewed. Creating writes carry an id made on this side, which lets a repeated attempt be
 * recognised as the same row. The requester or author comes from the signed-in user, not from the
 * caller's input.
 */
import { useAuth } from '@/access/data/AuthProvider';
import { dataOrThrow, supabase } from '@/backend/client';
import { changeRows, deleteRow, insertRow, updateRow, upsertRow } from '@/backend/rowWrites';
import type { Insert, Row, Update } from '@/backend/types';
import { useWrite } from '@/backend/useWrite';
import { explainFailure } from '@/shared/errors';
import { showTitledNotice } from '@/shared/notices';

export type NewChamado = {
  /** Made once for each new ticket: sent again after a lost answer, it is still the same one. */
  id: string;
  titulo: string;
  descricao?: string;
  tipo_id?: string | null;
  setor_destino: string;
  prioridade?: string;
  cliente_id?: string | null;
  pedido_id?: string | null;
  sla_horas?: number;
};

/**
 * An upsert on the id: sending the same ticket twice ends in one row. Kept apart from the hook, so
 * it needs the user's id handed in. A priority left out becomes 'normal'.
 */
export const openChamado = async (
  { prioridade = 'normal', ...ticket }: NewChamado,
  usuario_solicitante_id: string | undefined,
) =>
  upsertRow(
    'chamados_operacionais',
    { ...ticket, prioridade, usuario_solicitante_id } as Insert<'chamados_operacionais'>,
    'id',
  );

export function useCreateChamado() {
  const userId = useAuth().user?.id;
  return useWrite({
    write: (ticket: NewChamado) => openChamado(ticket, userId),
    success: 'Chamado aberto com sucesso',
    failureTitle: 'Erro ao abrir chamado',
    changes: ['chamados_operacionais'],
  });
}

/**
 * The patch holds only the columns to change. There is no success notice, since the new value
 * shows in the dialog.
 */
export function useUpdateChamado() {
  return useWrite({
    write: async ({ id, patch }: { id: string; patch: Update<'chamados_operacionais'> }) => {
      const changed = await updateRow('chamados_operacionais', id, patch);
      return changed;
    },
    failureTitle: 'Erro ao atualizar chamado',
    changes: ['chamados_operacionais'],
  });
}

/**
 * The type demands an id, because without one a repeated message would be stored twice.
 */
export const storeMensagem = async (message: Insert<'chamados_mensagens'> & { id: string }) =>
  upsertRow('chamados_mensagens', message, 'id');

/**
 * Accepts null so that it can be called before a ticket is known; the check comes only when a
 * message is sent.
 */
export function useEnviarMensagemChamado(chamadoId: string | null) {
  const userId = useAuth().user?.id;
  return useWrite({
    // A message is public unless the caller says otherwise, so an internal note must pass
    // 'interna' explicitly.
    write: async (
      { mensagem, visibilidade = 'publica' }: { mensagem: string; visibilidade?: string },
      ids,
    ) => {
      if (!chamadoId) throw new Error('Chamado não informado');
      const message = { chamado_id: chamadoId, usuario_id: userId, mensagem, visibilidade };
      const sent = await storeMensagem({ id: ids(), ...message });
      return sent;
    },
    changes: ['chamados_mensagens'],
    failureTitle: 'Erro ao enviar mensagem',
  });
}

type NewAprovacao = {
  chamado_id: string;
  tipo_aprovacao: string;
  aprovador_id: string | null;
  valor_referencia: number | null;
  observacao: string | null;
};

/** Gives the reason why the ticket did not follow, or null when it did. */
export async function requestApproval(request: NewAprovacao & { id: string }): Promise<string | null> {
  // Asks the auth server who is signed in, so the requester stored is not taken from the
  // component.
  const { data, error } = await supabase.auth.getUser();
  if (error || !data.user) throw new Error(error?.message ?? 'Usuário não autenticado');
  // A plain insert, not an upsert: a repeat must not overwrite an approval that may have been
  // answered in the meantime. The repeat fails on its id instead, and the next check lets that one
  // error pass and goes on to the status.
  const stored = await supabase
    .from('chamados_aprovacoes')
    .insert({ ...request, solicitante_id: data.user.id })
    .select('id')
    .single();
  // Its id taken: the first attempt had arrived.
  if (stored.error?.code !== '23505') dataOrThrow(stored);
  // By now the approval is stored. A failure here is returned as text, not thrown, because
  // throwing would report the whole request as failed and invite the user to ask again.
  try {
    await updateRow('chamados_operacionais', request.chamado_id, { status: 'aguardando_aprovacao' });
    return null;
  } catch (failure) {
    return explainFailure(failure);
  }
}

/**
 * Names both tables as changed, since the request adds an approval and also moves the ticket's
 * status.
 */
export function useSolicitarAprovacaoChamado() {
  return useWrite({
    write: async (request: NewAprovacao, ids) => {
      const statusFailure = await requestApproval({ id: ids(), ...request });
      return statusFailure;
    },
    // Gets what the write returned: null gives the plain notice, a text gives a warning that the
    // approval exists but the ticket's status stayed as it was.
    success: (statusFailure) => {
      if (statusFailure === null) return 'Aprovação solicitada';
      return {
        title: 'Aprovação solicitada, mas o status do chamado não mudou',
        description: statusFailure,
        variant: 'destructive',
      };
    },
    failureTitle: 'Erro ao solicitar aprovação',
    changes: ['chamados_aprovacoes', 'chamados_operacionais'],
  });
}

type Resposta = { id: string; chamado_id: string; aprovada: boolean; resposta?: string };

/**
 * Answers an approval. Only the approval's row is written; the ticket's own status is not touched
 * here.
 */
export function useResponderAprovacaoChamado() {
  const userId = useAuth().user?.id;
  return useWrite({
    write: async ({ id, aprovada, resposta = undefined }: Resposta) => {
      // The filters let the update reach the row only while it is pending and assigned to this
      // user. If somebody answers first, the status no longer matches, zero rows change instead of
      // the expected 1, and the message explains why. Dropping the status filter would let a late
      // answer overwrite an earlier one.
      await changeRows(
        supabase
          .from('chamados_aprovacoes')
          .update({
            status: aprovada ? 'aprovada' : 'rejeitada',
            resposta: resposta ?? null,
            data_resposta: new Date().toISOString(),
          })
          .eq('id', id)
          .eq('status', 'pendente')
          .eq('aprovador_id', userId!)
          .select('id'),
        1,
        'Esta aprovação já foi respondida ou não é sua.',
      );
    },
    // The second argument is the input of the write, which tells a grant from a refusal.
    success: (_done, { aprovada }) => (aprovada ? 'Aprovação concedida' : 'Aprovação rejeitada'),
    failureTitle: 'Erro',
    changes: ['chamados_aprovacoes'],
  });
}

export type ChamadoTipo = Row<'chamados_tipos'>;

type NewTipo = Pick<
  ChamadoTipo,
  'nome' | 'setor_padrao' | 'prioridade_padrao' | 'sla_horas' | 'exige_aprovacao'
>;

export const useCreateChamadoTipo = () =>
  useWrite({
    // A new type starts active and with `ordem` 0; the form can set neither.
    write: (type: NewTipo, ids) =>
      insertRow('chamados_tipos', {
        ...type,
        id: ids(),
        ativo: true,
        ordem: 0,
      }),
    success: 'Tipo salvo',
    failureTitle: 'Erro ao salvar tipo',
    changes: ['chamados_tipos'],
  });

export const useTurnChamadoTipo = () =>
  useWrite({
    write: ({ id, ativo }: { id: string; ativo: boolean }) => updateRow('chamados_tipos', id, { ativo }),
    // Names only what was asked for, so the switch and the remove button give the same notice when
    // a type goes inactive.
    success: (_, { ativo }) => (ativo ? 'Tipo salvo' : 'Tipo desativado'),
    failureTitle: 'Erro ao salvar tipo',
    changes: ['chamados_tipos'],
  });

type Membership = { user_id: string; setor: string; pode_aprovar?: boolean };

export const useVincularMembroSetor = () =>
  useWrite({
    // The conflict key is tenant, user and sector, so linking an existing member again updates the
    // right to approve. Leaving out `pode_aprovar` counts as false and takes that right away from
    // a member who had it.
    write: async ({ pode_aprovar = false, ...member }: Membership) => {
      await upsertRow(
        'chamados_setor_membros',
        { ...member, pode_aprovar } as Insert<'chamados_setor_membros'>,
        'tenant_id,user_id,setor',
      );
    },
    success: 'Membro vinculado ao setor',
    failureTitle: 'Erro',
    changes: ['chamados_setor_membros'],
  });

export const useRemoverMembroSetor = () =>
  useWrite({
    // Expects the id of the membership row, not the user's.
    write: (id: string) => deleteRow('chamados_setor_membros', id),
    failureTitle: 'Erro ao remover membro',
    changes: ['chamados_setor_membros'],
  });

/**
 * One look for failure notices, used by the AI calls too.
 */
export const tellFailure = ({ title, description }: { title: string; description?: string }) =>
  showTitledNotice({ title, description, variant: 'destructive' });
