/*
 * Reads a company's talks, notices when they change, sets their status and starts new ones.
 * useConversations loads the full list, while useFreshConversations polls a single row and has the
 * tables read again when it differs. startTalk goes from contact to talk: it finds or creates the
 * contact, returns a talk that already exists and inserts one otherwise. The list and the polling
 * both wait until there is a company id.
 */
import { useQueryClient } from '@tanstack/react-query';
import { useEffect } from 'react';
import { dataOrThrow, supabase } from '@/backend/client';
import { refreshTables, useQuery } from '@/backend/queries';
import { insertRow, updateRow } from '@/backend/rowWrites';
import { useWrite } from '@/backend/useWrite';
import { newId } from '@/shared/ids';
import { useCrmCompanyId } from '../../../core/data/catalogs';
import { normalizeCrmPhone } from '../../../core/rules/fields';

/**
 * Kept as one literal string because the Supabase client derives the row type from it. A column
 * added or removed here changes Conversation as well.
 */
const COLUMNS =
  'id, status, last_message_at, last_message_content, unread_count, tags, contact:crm_contacts(id, name, phone)';
const LOOK_EVERY_MS = 2_000;

/**
 * PostgreSQL puts nulls first in a descending order, so without nullsFirst: false the talks that
 * have no message yet would stand above the latest ones. The id keeps equal times in a steady
 * order.
 */
async function fetchConversations(companyId: string) {
  return dataOrThrow(
    await supabase
      .from('crm_conversations')
      .select(COLUMNS)
      .eq('company_id', companyId)
      .order('last_message_at', { ascending: false, nullsFirst: false })
      .order('id'),
  );
}
export type Conversation = Awaited<ReturnType<typeof fetchConversations>>[number];

export function useConversations() {
  const companyId = useCrmCompanyId();
  return useQuery({
    queryKey: ['crm-conversations', companyId],
    reads: ['crm_conversations', 'crm_contacts'],
    enabled: companyId !== '',
    refetchOnWindowFocus: 'always',
    queryFn: () => fetchConversations(companyId),
  });
}

/** Looks every two seconds whether a talk has changed; only then thousands of them are read again. */
export function useFreshConversations() {
  const companyId = useCrmCompanyId();
  const client = useQueryClient();
  useEffect(() => {
    // Undefined until the first look has answered. That look just records the mark, since there is
    // nothing to compare it with.
    let seen: string | undefined;
    // Keeps looks from overlapping: when an answer takes five seconds, the timer's calls in
    // between return at once.
    let isAsking = false;
    const look = async () => {
      // A hidden tab asks nothing, but seen is kept, so the first look after it is shown again
      // notices what changed meanwhile.
      if (isAsking || document.hidden || !companyId) return;
      isAsking = true;
      try {
        const [newest] = dataOrThrow(
          await supabase
            .from('crm_conversations')
            .select('id, updated_at')
            .eq('company_id', companyId)
            .order('updated_at', { ascending: false })
            .order('id')
            .limit(1),
        );
        // The id is part of the mark because two talks may share a time. A company without talks
        // gives 'undefined undefined', which differs from the mark of its first talk, so that one
        // is noticed too.
        const mark = `${newest?.id} ${newest?.updated_at}`;
        // The open talk, too: where its own channel is blocked, this is all that brings new words.
        if (seen !== undefined && mark !== seen)
          void refreshTables(client, 'crm_conversations', 'crm_messages');
        // Reached after a successful answer alone. A failed look leaves the old mark, and the
        // change is found by a later one.
        seen = mark;
      } catch {
        // The next look is two seconds away, and the list itself tells when it cannot be read.
      } finally {
        isAsking = false;
      }
    };
    // The timer first fires after a full interval, so one look is made right away.
    void look();
    const timer = setInterval(look, LOOK_EVERY_MS);
    return () => clearInterval(timer);
  }, [companyId, client]);
}

export const useSetConversationStatus = () =>
  useWrite({
    // Changing the status also sets the unread count to zero, in the same update.
    write: ({ id, status }: { id: string; status: string }) =>
      updateRow('crm_conversations', id, { status, unread_count: 0 }),
    success: 'Status atualizado!',
    failure: '',
    changes: ['crm_conversations'],
  });

export type NewTalk = { contactId: string } | { name: string; phone: string };

/** Two records of one number are one person to WhatsApp: they share a talk. */
async function findTalk(companyId: string, phone: string, contactId?: string) {
  const talks = supabase.from('crm_conversations').select('id').eq('company_id', companyId);
  if (contactId) {
    // The contact's own talk goes before one shared through the number.
    const [own] = dataOrThrow(await talks.eq('contact_id', contactId).order('id').limit(1));
    // Without a number there is nothing to share by, so the search ends here even when no talk was
    // found.
    if (own || !phone) return own?.id;
  }
  // The !inner join makes the filter on the contact's number drop the talk itself; with a plain
  // embed, talks of other numbers would remain with an empty contact. Of several matches the
  // oldest is taken, so repeated calls agree.
  const [shared] = dataOrThrow(
    await supabase
      .from('crm_conversations')
      .select('id, contact:crm_contacts!inner(phone_normalized)')
      .eq('company_id', companyId)
      .eq('contact.phone_normalized', phone)
      .order('created_at')
      .order('id')
      .limit(1),
  );
  return shared?.id;
}

export async function startTalk(companyId: string, wanted: NewTalk): Promise<string> {
  const isNew = 'phone' in wanted;
  const typed = isNew ? normalizeCrmPhone(wanted.phone) : '';
  // Input such as 'abc' is refused before anything is read or written; one digit is enough to
  // pass.
  if (isNew && !/\d/.test(typed)) throw new Error('Telefone é obrigatório');
  const known = supabase.from('crm_contacts').select('id, phone_normalized').eq('company_id', companyId);
  // The stored phone_normalized is compared without a plus sign, so '+5511999999999' is looked up
  // as '5511999999999'. A typed number that is already known leads to the existing contact, and
  // the typed name is then not used.
  const [found] = dataOrThrow(
    await (isNew ? known.eq('phone_normalized', typed.replace('+', '')) : known.eq('id', wanted.contactId))
      .order('created_at')
      .order('id')
      .limit(1),
  );
  const contact =
    found ??
    (isNew &&
      (await insertRow('crm_contacts', {
        id: newId(),
        company_id: companyId,
        name: wanted.name.trim() || null,
        phone: typed,
      })));
  // Reached with nothing when a picked contact is not found in this company; a typed one has been
  // inserted by now.
  if (!contact) throw new Error('Selecione um contato');
  // A function because the same search runs twice: before the insert, and again should the insert
  // fail.
  const find = () => findTalk(companyId, contact.phone_normalized ?? '', contact.id);
  const earlier = await find();
  if (earlier) return earlier;
  const row = { id: newId(), company_id: companyId, contact_id: contact.id, status: 'open' };
  try {
    return (await insertRow('crm_conversations', row)).id;
  } catch (error) {
    // A colleague, or an earlier try whose answer was lost, was quicker.
    const quicker = await find();
    // Finding a talk after the failure means the goal is reached, so its id is returned as a
    // success. If there is still none, the original error goes on to the caller.
    if (quicker) return quicker;
    throw error;
  }
}

export function useStartTalk() {
  const companyId = useCrmCompanyId();
  return useWrite({
    // The contacts are listed among the changes too, because a typed number may have added one.
    write: (wanted: NewTalk) => startTalk(companyId, wanted),
    success: 'Conversa criada!',
    failure: '',
    changes: ['crm_conversations', 'crm_contacts'],
  });
}
