/*
 * Reads the company's CRM lists from the database and shapes some of them for pickers. The reading
 * hooks share one pattern: they take the company id from useCrmCompanyId, stay disabled while it
 * is the empty string, and carry it in the query key, so the lists of two companies are cached
 * apart. Rows are filtered by that id and sorted with the row id as the last criterion, so rows
 * that tie come in the same order on every read. A failed read throws through dataOrThrow and
 * becomes the query's error. The two option functions at the end turn account and contact rows
 * into picker entries.
 */
import { useMemo } from 'react';
import { useCrmCompany } from '@/access/data/CrmCompanyProvider';
import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import type { Row } from '@/backend/types';
import { compareTexts } from '@/shared/text';
import { nameOfAccount } from '../accounts/rules/names';
import { realPhone } from '../rules/fields';

/**
 * The CRM's catalogues, whole rows and whole lists: every screen picks from these what it needs, and none of them
 * overwrites another's copy with fewer columns.
 */

export type CrmAccount = Row<'crm_accounts'>;
export type CrmContact = Row<'crm_contacts'>;
export type CrmStage = Row<'crm_pipeline_stages'>;

/** What scopes every read and write of the CRM; its pages are only shown to members. */
export const useCrmCompanyId = () => useCrmCompany().company?.id ?? '';

export function useCrmAccounts() {
  const companyId = useCrmCompanyId();
  return useQuery({
    queryKey: ['crm-accounts', companyId],
    reads: ['crm_accounts'],
    enabled: companyId !== '',
    // Sorted by razao_social, while accountOption may show another name as the label; the order in
    // a picker then follows a text that stands in the description.
    queryFn: async () =>
      dataOrThrow(
        await supabase
          .from('crm_accounts')
          .select('*')
          .eq('company_id', companyId)
          .order('razao_social')
          .order('id'),
      ),
  });
}

export function useCrmContacts() {
  const companyId = useCrmCompanyId();
  return useQuery({
    queryKey: ['crm-contacts', companyId],
    reads: ['crm_contacts'],
    enabled: companyId !== '',
    // Newest first; useCrmContactsByName sorts the same rows again for pickers and adds no request
    // of its own.
    queryFn: async () =>
      dataOrThrow(
        await supabase
          .from('crm_contacts')
          .select('*')
          .eq('company_id', companyId)
          .order('created_at', { ascending: false })
          .order('id'),
      ),
  });
}

/** For pickers, in which people look for a name; those without one stand last. */
export function useCrmContactsByName() {
  const query = useCrmContacts();
  const { data } = query;
  // toSorted makes a copy, because the array belongs to the query cache and other screens read it
  // in its own order. A null and an empty name count alike: comparing null with 'Ana' gives 1 - 0
  // = 1, so the nameless row goes behind without compareTexts being asked. It decides only where
  // both rows have a name or both lack one.
  const byName = useMemo(
    () =>
      data?.toSorted((a, b) => Number(!a.name) - Number(!b.name) || compareTexts(a.name ?? '', b.name ?? '')),
    [data],
  );
  // Loading and error state pass through untouched; data stays undefined until the contacts have
  // arrived.
  return { ...query, data: byName };
}

export function useCrmStages() {
  const companyId = useCrmCompanyId();
  return useQuery({
    queryKey: ['crm-pipeline-stages', companyId],
    reads: ['crm_pipeline_stages'],
    enabled: companyId !== '',
    queryFn: async () =>
      dataOrThrow(
        await supabase
          .from('crm_pipeline_stages')
          .select('*')
          .eq('company_id', companyId)
          .order('position')
          .order('id'),
      ),
  });
}

/** Those in use, in their order. */
export function useCrmLeadStatuses() {
  const companyId = useCrmCompanyId();
  return useQuery({
    queryKey: ['crm-lead-statuses', companyId],
    reads: ['crm_lead_statuses'],
    enabled: companyId !== '',
    // Statuses that useDeleteCrmLeadStatus has switched off are left out here, so a deal can still
    // carry a status that this list lacks.
    queryFn: async () =>
      dataOrThrow(
        await supabase
          .from('crm_lead_statuses')
          .select('*')
          .eq('company_id', companyId)
          .eq('ativo', true)
          .order('ordem')
          .order('id'),
      ),
  });
}

export function useCrmTags() {
  const companyId = useCrmCompanyId();
  return useQuery({
    queryKey: ['crm-tags', companyId],
    reads: ['crm_tags'],
    enabled: companyId !== '',
    queryFn: async () =>
      dataOrThrow(
        await supabase.from('crm_tags').select('*').eq('company_id', companyId).order('name').order('id'),
      ),
  });
}

export function useCrmQuickReplies() {
  const companyId = useCrmCompanyId();
  return useQuery({
    queryKey: ['crm-quick-replies', companyId],
    reads: ['crm_quick_replies'],
    enabled: companyId !== '',
    // Sorted a second time here, since the database's order may treat case and accents
    // differently. With base sensitivity 'Olá' and 'ola' are equal, and the stable sort then
    // leaves them in the order the database gave. Sorting in place does no harm, as the array was
    // just fetched and is not in the cache yet.
    queryFn: async () =>
      dataOrThrow(
        await supabase
          .from('crm_quick_replies')
          .select('*')
          .eq('company_id', companyId)
          .order('title')
          .order('id'),
      ).sort((a, b) => a.title.localeCompare(b.title, 'pt-BR', { sensitivity: 'base' })),
  });
}

/**
 * razao_social becomes the second line only when nome_fantasia is filled. The cnpj goes in as a
 * keyword and is not part of the label.
 */
export const accountOption = (account: CrmAccount) => ({
  value: account.id,
  label: nameOfAccount(account),
  description: account.nome_fantasia ? account.razao_social : undefined,
  keywords: account.cnpj ?? undefined,
});

/**
 * A null or empty name gives way to the phone as label. The description is then left out, or the
 * same number would stand there twice.
 */
export const contactOption = ({ id, name, phone }: CrmContact) => ({
  value: id,
  label: name || phone,
  description: name ? (realPhone(phone) ?? undefined) : undefined,
});
