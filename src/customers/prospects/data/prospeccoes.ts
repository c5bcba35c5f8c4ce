/*
 * Reads and writes prospects, from the first entry through approval or rejection to the export to
 * the ERP. Updates and deletions match both the id and the status that the user saw, so a decision
 * made meanwhile by somebody else is not overwritten; `explainUnwritten` then turns an empty
 * result into a message. A decision is stored first, and the notice and the export follow. Their
 * failure does not undo it but is passed on as a value, from which the hooks choose their success
 * message.
 */
import { callFunction } from '@/backend/callFunction';
import { dataOrThrow, supabase } from '@/backend/client';
import { fetchAllPages } from '@/backend/network';
import { useQuery } from '@/backend/queries';
import { changeRows, updateMatching } from '@/backend/rowWrites';
import type { Insert, Update } from '@/backend/types';
import { useWrite } from '@/backend/useWrite';
import { errorMessageOf } from '@/shared/errors';
import type { Company } from '../../lookups/data/publicLookups';
import { countExported, type ExportReply, type Prospeccao, type ProspeccaoColumns } from '../rules/prospect';

const HEAD = 'clientes-prospeccao';

export const useClientesProspeccao = () =>
  useQuery({
    queryKey: [HEAD],
    reads: ['clientes_prospeccao'],
    // The id settles the order among equal `created_at` values. Without it, a row could appear on
    // two pages or on none, as each page is a separate request.
    queryFn: (): Promise<Prospeccao[]> =>
      fetchAllPages((from, to) =>
        supabase
          .from('clientes_prospeccao')
          .select('*')
          .order('created_at', { ascending: false })
          .order('id')
          .range(from, to),
      ),
  });

export const useProspeccoesPendentesCount = (enabled = true) =>
  useQuery({
    queryKey: [HEAD, 'pendentes-count'],
    reads: ['clientes_prospeccao'],
    enabled,
    // `head: true` asks for the count without the rows. The client returns errors as values, so
    // they are thrown here to make the query fail and not show 0.
    queryFn: async () => {
      const { count, error } = await supabase
        .from('clientes_prospeccao')
        .select('id', { count: 'exact', head: true })
        .eq('status', 'pendente');
      if (error) throw new Error(error.message, { cause: error });
      return count ?? 0;
    },
  });

/**
 * The status is the one on the user's screen, not the one to be written.
 */
type Shown = Pick<Prospeccao, 'id' | 'status'>;

/** Nothing was written: somebody else has decided meanwhile, or the prospect is not this person's to change. */
async function explainUnwritten({ id, status }: Shown): Promise<never> {
  // Reads the row again to tell the two causes apart. An unchanged status means the write was not
  // permitted; a different status, or a row that is gone or no longer visible, means the prospect
  // has moved on. It throws in either case, so callers need no return after it.
  const now = dataOrThrow(
    await supabase.from('clientes_prospeccao').select('status').eq('id', id).maybeSingle(),
  );
  throw new Error(
    now?.status === status
      ? 'Você não tem permissão para alterar este cadastro. Peça ao vendedor responsável ou a um administrador.'
      : 'Este cadastro mudou desde que foi aberto. Atualize a lista e confira a situação.',
  );
}

/** Writes only while the prospect is still as it was shown: two people may be deciding about it. */
async function changeProspeccao(shown: Shown, columns: Update<'clientes_prospeccao'>) {
  // With nothing to write, this ends as a success without a request, and so without checking the
  // status.
  if (Object.keys(columns).length === 0) return;
  const { id, status } = shown;
  // If the prospect was shown as 'pendente' and has been approved since, the filter matches no row
  // and the result is empty, which is not an error by itself.
  const changed = await updateMatching('clientes_prospeccao', { id, status }, columns);
  if (changed.length === 0) await explainUnwritten(shown);
}

/** One that was approved in the meantime stays: the ERP may hold its customer by now. */
export async function deleteProspeccao(shown: Shown) {
  const { id, status } = shown;
  // `select('id')` returns the deleted rows, which is how a deletion that matched nothing is
  // noticed.
  const deleted = await changeRows(
    supabase.from('clientes_prospeccao').delete().eq('id', id).eq('status', status).select('id'),
    'any',
  );
  if (deleted.length === 0) await explainUnwritten(shown);
}

const now = () => new Date().toISOString();

/** The id is made before the first attempt: saved again after a lost answer, the prospect stays one. */
export async function createProspeccao({ id, columns }: { id: string; columns: ProspeccaoColumns }) {
  const status = 'pendente';
  // The columns are spread first, so that they cannot replace the id, the status or the time of
  // submission.
  const row = { ...columns, id, status, submetido_em: now() } as Insert<'clientes_prospeccao'>;
  const { error } = await supabase.from('clientes_prospeccao').insert(row);
  // 23505 is the PostgreSQL code for a violated unique constraint: an earlier attempt may have
  // arrived although its answer was lost. The row is then updated with the current columns, but
  // just while it is pending; once decided, the person gets an explanation.
  if (error?.code === '23505') await changeProspeccao({ id, status }, columns);
  else if (error) throw new Error(error.message, { cause: error });
}

export const useCreateProspeccao = () =>
  useWrite({
    write: createProspeccao,
    success: { title: 'Prospecção enviada para aprovação' },
    failureTitle: 'Erro ao cadastrar',
    changes: ['clientes_prospeccao'],
  });

/** A rejected prospect that is saved again goes back to whoever decides. */
export const useUpdateProspeccao = () =>
  useWrite({
    // For a rejected prospect, `prospeccao` still carries 'rejeitado' for the match, while the
    // columns set 'pendente' and wipe the old rejection. These additions also mean that saving
    // without any edit writes and resubmits. Otherwise the spread of false adds nothing.
    write: ({ prospeccao, columns }: { prospeccao: Prospeccao; columns: Partial<ProspeccaoColumns> }) =>
      changeProspeccao(prospeccao, {
        ...columns,
        ...(prospeccao.status === 'rejeitado' && {
          status: 'pendente',
          motivo_rejeicao: null,
          rejeitado_por: null,
          rejeitado_em: null,
          submetido_em: now(),
        }),
      }),
    success: (_done, { prospeccao }) => ({
      title: prospeccao.status === 'rejeitado' ? 'Reenviado para aprovação' : 'Prospecção atualizada',
    }),
    failureTitle: 'Erro ao atualizar',
    changes: ['clientes_prospeccao'],
  });

export const useDeleteProspeccao = () =>
  useWrite({
    write: deleteProspeccao,
    success: { title: 'Prospecção excluída' },
    failureTitle: 'Erro ao excluir',
    changes: ['clientes_prospeccao'],
  });

const currentUserId = async () => (await supabase.auth.getUser()).data.user?.id ?? null;

/**
 * The keys are column names of `notificacoes`, as the object is spread into the inserted row.
 */
type Decision = { titulo: string; mensagem: string; tipo: 'success' | 'error' };

/** Never stands in the way of the decision that it tells of. Answers whether nobody is left to be told. */
export async function notifyVendedorProspeccao(
  { vendedor_id, tenant_id }: Prospeccao,
  decision: Decision,
): Promise<boolean> {
  // Without a salesperson there is nobody to tell, which counts as done; a salesperson without a
  // user account gives false below, so that somebody can tell them in person.
  if (!vendedor_id) return true;
  try {
    const seller = dataOrThrow(
      await supabase.from('vendedores').select('user_id').eq('id', vendedor_id).maybeSingle(),
    ) as { user_id: string | null } | null;
    if (!seller?.user_id) return false;
    const { error } = await supabase
      .from('notificacoes')
      .insert({ ...decision, usuario_id: seller.user_id, tenant_id, lida: false });
    // Lands in the catch below, so a failed insert ends as a warning and false, not as a failed
    // decision.
    if (error) throw error;
    return true;
  } catch (error) {
    console.warn('Falha ao notificar vendedor', error);
    return false;
  }
}

async function exportToErp(ids: readonly string[]): Promise<ExportReply> {
  const reply = await callFunction<ExportReply>('export-prospeccao-cliente', { prospeccao_ids: ids });
  // A reply without `ok` counts as a failure of the whole call; refusals of single prospects are
  // counted from the reply by the callers.
  if (!reply?.ok) throw new Error('Falha ao exportar');
  return reply;
}

/** Gives the reason why the ERP did not take the customer, or null when it did. */
export async function approveProspeccao(prospeccao: Prospeccao): Promise<string | null> {
  // Must come first: it throws if the prospect is no longer as shown, and then nobody is notified
  // and nothing is exported.
  await changeProspeccao(prospeccao, {
    status: 'aprovado',
    aprovado_por: await currentUserId(),
    aprovado_em: now(),
    motivo_rejeicao: null,
  });
  await notifyVendedorProspeccao(prospeccao, {
    titulo: 'Prospecção aprovada',
    mensagem: `Seu cadastro de "${prospeccao.nome}" foi aprovado.`,
    tipo: 'success',
  });
  // By now the approval is stored, so a failed export must not reject the write and look like a
  // failed approval. Its reason is returned as text; one refused prospect gives the general
  // message, a failed call its own error text.
  try {
    const reply = await exportToErp([prospeccao.id]);
    return countExported(reply).failed > 0 ? 'O ERP recusou o cadastro. Veja o motivo na lista.' : null;
  } catch (error) {
    console.warn('Auto-export ao ERP falhou', error);
    return errorMessageOf(error);
  }
}

export const useApproveProspeccao = () =>
  useWrite({
    write: approveProspeccao,
    // Both outcomes count as success of the write, since the approval stands; a text in place of
    // null merely changes the message.
    success: (exportFailure) =>
      exportFailure === null
        ? { title: 'Prospecção aprovada — exportação enviada ao ERP' }
        : {
            title: 'Prospecção aprovada, mas não exportada ao ERP',
            description: exportFailure,
            variant: 'destructive',
          },
    failureTitle: 'Erro ao aprovar',
    changes: ['clientes_prospeccao', 'notificacoes'],
  });

export const useRejectProspeccao = () =>
  useWrite({
    // The same order as in approving: the guarded write first, then the notice. Here the answer of
    // the notice is returned, because the message asks the user to tell the salesperson if it is
    // false.
    write: async ({ prospeccao, motivo }: { prospeccao: Prospeccao; motivo: string }) => {
      await changeProspeccao(prospeccao, {
        status: 'rejeitado',
        rejeitado_por: await currentUserId(),
        rejeitado_em: now(),
        motivo_rejeicao: motivo,
      });
      return notifyVendedorProspeccao(prospeccao, {
        titulo: 'Prospecção rejeitada',
        mensagem: `Cadastro "${prospeccao.nome}" foi rejeitado. Motivo: ${motivo}`,
        tipo: 'error',
      });
    },
    success: (isTold) => ({
      title: 'Prospecção rejeitada',
      description: isTold ? undefined : 'O vendedor não foi notificado. Avise-o você mesmo.',
    }),
    failureTitle: 'Erro ao rejeitar',
    changes: ['clientes_prospeccao', 'notificacoes'],
  });

export const useExportProspeccaoErp = () =>
  useWrite({
    write: exportToErp,
    // Some prospects may be refused while others are taken: 5 sent with 2 refused reads "3 ok, 2
    // com erro" if the reply counts them so.
    success: (reply) => {
      const { ok, failed } = countExported(reply);
      return failed === 0
        ? { title: `Exportado ao ERP (${ok})` }
        : { title: `Exportação parcial: ${ok} ok, ${failed} com erro`, variant: 'destructive' };
    },
    failureTitle: 'Erro ao exportar',
    changes: ['clientes_prospeccao', 'clientes'],
  });

/**
 * A value may be missing or null, so whoever fills a form from it needs a fallback for both.
 */
export type ProspectCompany = Partial<Record<keyof Company | 'inscricao_estadual', string | null>>;

/**
 * Does not reject when the call fails: the error is logged and null returned, the same answer as
 * for a company that was not found.
 */
export async function lookupCnpjProspeccao(cnpj: string): Promise<ProspectCompany | null> {
  try {
    const reply = await callFunction<{ found: boolean; data?: ProspectCompany }>('lookup-cnpj-mobsistema', {
      cnpj,
    });
    return (reply?.found && reply.data) || null;
  } catch (error) {
    console.error('Erro ao consultar CNPJ:', error);
    return null;
  }
}
