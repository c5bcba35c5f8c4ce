/*
 * Holds the writes of the deal board as hooks, each handing `useWrite` a write function, its
 * notices and the tables it changes. Creating and editing a deal take the same path: `partiesOf`
 * settles the contact and account, then the deal's row is written, then `saveTags` brings its tag
 * links in line. The steps are separate requests in that order, because the deal's row needs the
 * ids of its parties and the links need the deal. Moving and closing carry a condition on the
 * stored status, so that a stale board can't overwrite what a colleague has closed.
 */
import { useQueryClient } from '@tanstack/react-query';
import { useAuth } from '@/access/data/AuthProvider';
import { dataOrThrow, supabase } from '@/backend/client';
import { changeRows, deleteRow, insertRow, updateMatching, updateRow } from '@/backend/rowWrites';
import { useWrite } from '@/backend/useWrite';
import { changedColumns } from '@/shared/changedColumns';
import { errorMessageOf } from '@/shared/errors';
import { mergeList } from '@/shared/mergeChanges';
import type { RepeatableIds } from '@/shared/repeatableIds';
import { useCrmCompanyId } from '../../data/catalogs';
import { activityColumns } from '../../rules/activityColumns';
import { type ActivityForm, activityComment } from '../rules/activityComment';
import { type DealForm, dealColumns } from '../rules/dealForm';
import type { Deal } from '../rules/deals';
import { fetchCustomer, resolveCrmAccountForCliente } from './customerContact';
import { dealsKey } from './deals';

/**
 * Contacts and accounts are listed because `partiesOf` may create them on the way to saving a
 * deal.
 */
const SAVED = ['crm_opportunities', 'crm_opportunity_tags', 'crm_contacts', 'crm_accounts'] as const;

/**
 * New links first: a failure on the way leaves a tag too many, never none. With the tags that the user had `seen`, those
 * that a colleague has set or taken away since then stay so.
 */
export async function saveTags(opportunity_id: string, mine: readonly string[], seen?: readonly string[]) {
  // A user who didn't touch the tags causes no request at all, so whatever is stored by now stays.
  if (seen && Object.keys(changedColumns({ tags: seen }, { tags: mine })).length === 0) return;
  const links = () => supabase.from('crm_opportunity_tags');
  const stored = dataOrThrow(await links().select('id, tag_id').eq('opportunity_id', opportunity_id));
  const now = stored.map(({ tag_id }) => tag_id);
  // Without `seen` the given list replaces what is stored: with A and B stored and B and C given,
  // C is added first and A is removed after that.
  const tagIds = (seen && mergeList(seen, mine, now)) ?? mine;
  const added = tagIds.filter((tag) => !stored.some(({ tag_id }) => tag_id === tag));
  const removed = stored.filter(({ tag_id }) => !tagIds.includes(tag_id));
  if (added.length > 0) {
    dataOrThrow(
      await links()
        .insert(added.map((tag_id) => ({ opportunity_id, tag_id })))
        .select('id'),
    );
  }
  if (removed.length > 0) {
    const ids = removed.map(({ id }) => id);
    await changeRows(links().delete().in('id', ids).select('id'), ids.length);
  }
}

export function useCreateDeal() {
  const company_id = useCrmCompanyId();
  return useWrite({
    write: async ({ id, ...form }: DealForm & { id: string }, ids) => {
      // A new deal has no former state, so a chosen contact always has his account looked up.
      const parties = await partiesOf(company_id, form, undefined, ids);
      const deal = await insertRow('crm_opportunities', { ...dealColumns(form), ...parties, id, company_id });
      await saveTags(deal.id, form.tag_ids);
    },
    success: 'Oportunidade criada!',
    failure: 'Erro ao criar oportunidade',
    changes: SAVED,
  });
}

/** A deal belongs to the company of its person; while the person stays, so does what it belonged to. */
async function partiesOf(
  company_id: string,
  { contact_type, cliente_id, contact_id, account_id }: DealForm,
  before: DealForm | undefined,
  ids: RepeatableIds,
) {
  // For `crm` a cliente_id still in the form is ignored. Otherwise the customer decides: his
  // account and contact are found or made, and the form's contact stays only if he belongs to that
  // account.
  if (contact_type !== 'crm' && cliente_id) {
    return resolveCrmAccountForCliente(company_id, await fetchCustomer(cliente_id), contact_id, ids);
  }
  // A customer who is taken out takes his account and its person along: either would bring him back.
  if (contact_type !== 'crm' && before?.cliente_id) return { contact_id: null, account_id: null };
  // Only another person than before calls for a lookup. Without one, or with the same one, the
  // account of the form is kept as it is.
  if (!contact_id || contact_id === before?.contact_id) return { contact_id, account_id };
  const person = dataOrThrow(
    await supabase.from('crm_contacts').select('account_id').eq('id', contact_id).single(),
  );
  return { contact_id, account_id: person.account_id };
}

/**
 * A list in a fixed order, so that two forms can be compared as JSON text on these four values
 * alone.
 */
const partyOf = ({ contact_type, cliente_id, contact_id, account_id }: DealForm) => [
  contact_type,
  cliente_id,
  contact_id,
  account_id,
];

type EditedDeal = DealForm & { id: string; loaded?: DealForm; seenRow?: object };

export function useUpdateDeal() {
  const company_id = useCrmCompanyId();
  return useWrite({
    write: async ({ id, loaded, seenRow, ...form }: EditedDeal, ids) => {
      // With the same parties the contact and account stay out of the changes altogether, and
      // saving a new title neither looks up nor creates anybody.
      const isWithSame = loaded && JSON.stringify(partyOf(loaded)) === JSON.stringify(partyOf(form));
      const parties = isWithSame ? {} : await partiesOf(company_id, form, loaded, ids);
      // Its card may have been moved on by somebody else meanwhile.
      const changes = changedColumns(
        loaded ? { ...loaded, ...dealColumns(loaded) } : {},
        { ...dealColumns(form), ...parties },
        { seenRow },
      );
      // The loaded form went through `dealColumns` as well, so its defaults don't look like edits:
      // an empty value is 0 on both sides. Its own contact_id and account_id stay in the
      // comparison for the parties.
      await updateRow('crm_opportunities', id, changes);
      // The tags as loaded are what the user had seen, which lets colleagues' changes since then
      // survive.
      await saveTags(id, form.tag_ids, loaded?.tag_ids);
    },
    success: 'Oportunidade atualizada!',
    failure: 'Erro ao atualizar oportunidade',
    changes: SAVED,
  });
}

/** A board may be minutes old: what a colleague has closed stays as he closed it. */
const CLOSED_MEANWHILE = 'Este negócio já foi encerrado ou excluído por outra pessoa.';

export function useMoveDeal() {
  const queryClient = useQueryClient();
  const companyId = useCrmCompanyId();
  return useWrite({
    write: async ({ id, stage_id }: { id: string; stage_id: string }) => {
      // The status is part of the condition, so a deal that was closed or deleted matches no row
      // and the result is empty.
      const [moved] = await updateMatching('crm_opportunities', { id, status: 'open' }, { stage_id });
      if (!moved) throw new Error(CLOSED_MEANWHILE);
      // The stored row's new time goes into the cached card together with the stage, so that the
      // two belong to the same state of the row.
      const { updated_at } = moved;
      // The list may take its time to come anew; until then the card stays where it was put.
      queryClient.setQueryData<Deal[]>(dealsKey(companyId), (deals) =>
        deals?.map((deal) => (deal.id === id ? { ...deal, stage_id, updated_at } : deal)),
      );
    },
    failure: 'Erro ao mover oportunidade',
    changes: ['crm_opportunities'],
  });
}

export const useSetDealStatus = () =>
  useWrite({
    // Setting the same status again passes, so a repeated request is no error, but a won deal
    // can't be turned into a lost one or the reverse. Without a reason the lost_reason column is
    // left untouched.
    write: ({ id, status, reason }: { id: string; status: 'won' | 'lost'; reason?: string }) =>
      changeRows(
        supabase
          .from('crm_opportunities')
          .update({ status, ...(reason && { lost_reason: reason }) })
          .eq('id', id)
          .in('status', ['open', status])
          .select('id'),
        1,
        CLOSED_MEANWHILE,
      ),
    success: 'Status atualizado!',
    failure: 'Erro ao atualizar status',
    changes: ['crm_opportunities', 'crm_accounts'],
  });

/** Its activities, comments and tags go with it, all or nothing: the database sees to that. */
export const useDeleteDeal = () =>
  useWrite({
    // The accounts are among the changes because a won deal counts in its account's total, which
    // drops when the deal goes.
    write: (id: string) => deleteRow('crm_opportunities', id),
    success: 'Lead excluído com sucesso!',
    failure: 'Erro ao excluir lead',
    changes: ['crm_opportunities', 'crm_activities', 'crm_accounts'],
  });

export const useSetDealLeadStatus = () =>
  useWrite({
    write: ({ id, leadStatusId }: { id: string; leadStatusId: string | null }) =>
      updateRow('crm_opportunities', id, { lead_status_id: leadStatusId }),
    failure: 'Erro ao atualizar status do lead',
    changes: ['crm_opportunities'],
  });

export function useCreateDealActivity() {
  const company_id = useCrmCompanyId();
  const userId = useAuth().user?.id ?? null;
  return useWrite({
    write: async (
      { id, deal, ...form }: ActivityForm & { id: string; deal: Pick<Deal, 'id' | 'contact_id'> },
      ids,
    ) => {
      // The activity is written first, since the comment tells that it exists.
      await insertRow('crm_activities', {
        id,
        company_id,
        ...activityColumns(form),
        opportunity_id: deal.id,
        contact_id: deal.contact_id,
        assigned_to: userId,
      });
      // A failed comment doesn't undo the activity. The message says so, lest the user enter the
      // activity a second time.
      try {
        const comment = { id: ids('comentario'), opportunity_id: deal.id, content: activityComment(form) };
        await insertRow('crm_opportunity_comments', comment);
      } catch (error) {
        throw new Error(`Atividade criada, mas falhou ao registrar comentário: ${errorMessageOf(error)}`);
      }
    },
    success: 'Atividade criada!',
    failure: '',
    changes: ['crm_activities', 'crm_opportunity_comments'],
  });
}

/**
 * `link` decides where the contact belongs: `existing` takes account_id, `new` makes an account
 * out of company_name, and `none` leaves him without one. The fields of the ways not chosen are
 * ignored.
 */
export type NewContact = {
  id: string;
  name: string;
  phone: string;
  email: string;
  cargo: string;
  link: 'existing' | 'new' | 'none';
  account_id: string | null;
  company_name: string;
};

export function useCreatePipelineContact() {
  const company_id = useCrmCompanyId();
  return useWrite({
    write: async ({ id, name, phone, email, cargo, link, account_id, company_name }: NewContact, ids) => {
      const razao_social = company_name.trim();
      const isNew = link === 'new';
      // The account has to exist before the contact refers to it. `ids('conta')` gives the same id
      // in both places, so it needn't be read back.
      if (isNew)
        await insertRow('crm_accounts', { id: ids('conta'), company_id, razao_social, status: 'ativo' });
      // Blank name, email and cargo are stored as null. The contact becomes the principal person
      // only of an account made with him; an existing account keeps the one it has.
      return insertRow('crm_contacts', {
        id,
        company_id,
        account_id: isNew ? ids('conta') : link === 'existing' ? account_id : null,
        name: name || null,
        phone,
        email: email || null,
        cargo: cargo || null,
        company_name: isNew ? razao_social : null,
        is_principal: isNew,
      });
    },
    success: 'Contato criado com sucesso!',
    failure: 'Erro ao criar contato',
    changes: ['crm_contacts', 'crm_accounts'],
  });
}
