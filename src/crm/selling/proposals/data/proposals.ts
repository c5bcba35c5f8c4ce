/*
 * Reads and writes proposals, and reads the products their lines can use. Reads name the tables
 * they depend on and writes the tables they change, so the names must match on both sides. The row
 * types are derived from the queries: editing a select string changes ListedProposal or Proposal
 * as well.
 */
import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import { deleteRow, insertRow, updateRow } from '@/backend/rowWrites';
import type { Insert, Update } from '@/backend/types';
import { useWrite } from '@/backend/useWrite';
import { useCrmCompanyId } from '@/crm/core/data/catalogs';
import { itemsOf, proposalTotal } from '../rules/proposal';

type Filter = { status?: string; opportunityId?: string };

/** Newest first. */
export function useCrmProposals({ status, opportunityId }: Filter = {}) {
  const companyId = useCrmCompanyId();
  return useQuery({
    queryKey: ['crm-proposals', companyId, status, opportunityId],
    reads: ['crm_proposals', 'crm_contacts', 'crm_accounts'],
    enabled: companyId !== '',
    queryFn: async () => {
      // The id settles the order of rows created at the same instant, which could otherwise swap
      // places between reads. A filter that is not given adds no condition.
      let read = supabase
        .from('crm_proposals')
        .select('*, contact:crm_contacts(id, name, phone), account:crm_accounts(id, razao_social)')
        .eq('company_id', companyId)
        .order('created_at', { ascending: false })
        .order('id');
      if (status) read = read.eq('status', status);
      if (opportunityId) read = read.eq('opportunity_id', opportunityId);
      return dataOrThrow(await read);
    },
  });
}
/**
 * Carries neither the joined items nor the contact's e-mail, so a listed row cannot stand in for a
 * Proposal.
 */
export type ListedProposal = NonNullable<ReturnType<typeof useCrmProposals>['data']>[number];

/** One proposal with all that its document shows. */
export const useCrmProposal = (id: string | null) =>
  useQuery({
    queryKey: ['crm-proposal', id],
    staleTime: 0,
    reads: ['crm_proposals', 'crm_proposal_items', 'crm_contacts', 'crm_accounts'],
    enabled: id !== null,
    // The cast holds because the query is disabled while id is null. single() turns a missing row
    // into an error instead of an empty result.
    queryFn: async () =>
      dataOrThrow(
        await supabase
          .from('crm_proposals')
          .select(
            '*, contact:crm_contacts(id, name, phone, email), account:crm_accounts(id, razao_social, cnpj), items:crm_proposal_items(*)',
          )
          .eq('id', id as string)
          .single(),
      ),
  });
export type Proposal = NonNullable<ReturnType<typeof useCrmProposal>['data']>;

export function useCreateCrmProposal() {
  const companyId = useCrmCompanyId();
  return useWrite({
    // The caller brings the id, and the type leaves out company_id, which is filled in here from
    // the current company.
    write: async (proposal: Omit<Insert<'crm_proposals'>, 'company_id'> & { id: string }) => {
      if (!companyId) throw new Error('Empresa não encontrada');
      return insertRow('crm_proposals', { ...proposal, company_id: companyId });
    },
    success: 'Proposta criada com sucesso!',
    failure: 'Erro ao criar proposta',
    changes: ['crm_proposals'],
  });
}

/**
 * Bounds the loop below: one edit makes at most 4 updates, the first and 3 corrections, however
 * often others save meanwhile.
 */
const MOST_ROUNDS = 3;

export const useUpdateCrmProposal = () =>
  useWrite({
    write: async ({ id, ...columns }: Update<'crm_proposals'> & { id: string }) => {
      let saved = await updateRow('crm_proposals', id, columns);
      // An edit that does not touch the total is done after one write.
      if (columns.total_value === undefined) return saved;
      // A colleague's lines may have come in between, also while the total is written, and count, too.
      for (let round = 0; round < MOST_ROUNDS; round++) {
        // Computed from the lines of the row just returned, not from those sent. If 100 was
        // written but the lines now add up to 150, then 150 is written, and the next round finds
        // both equal and stops.
        const total_value = proposalTotal(itemsOf(saved));
        if (saved.total_value === total_value) break;
        saved = await updateRow('crm_proposals', id, { total_value });
      }
      return saved;
    },
    success: 'Proposta atualizada!',
    failure: 'Erro ao atualizar proposta',
    changes: ['crm_proposals'],
  });

export const useDeleteCrmProposal = () =>
  useWrite({
    write: (id: string) => deleteRow('crm_proposals', id),
    success: 'Proposta removida!',
    failure: 'Erro ao remover proposta',
    changes: ['crm_proposals'],
  });

/** What a line can offer. */
export const useProposalProducts = () =>
  useQuery({
    queryKey: ['produtos-proposta'],
    reads: ['produtos'],
    meta: { keptOnDevice: false },
    // Offers active products only. A line holds its own copy of description and price, so it stays
    // readable after its product drops out of this list.
    queryFn: async () =>
      dataOrThrow(
        await supabase
          .from('produtos')
          .select('id, codigo, nome, preco_base')
          .eq('ativo', true)
          .order('nome')
          .order('id'),
      ),
  });
