/*
 * Translates between a stored deal and the form that edits it: `opportunityEditForm` fills the
 * form, and `dealColumns` gives back the columns to write. The contact, account and tags are not
 * among those columns, so whoever saves the form has to write them separately.
 */
import type { Deal } from './deals';

export const dealFormDefaults = {
  title: 'Nova Oportunidade',
  value: null as number | null,
  probability: 50 as number | null,
  contact_type: 'crm' as 'crm' | 'cliente',
  contact_id: null as string | null,
  account_id: null as string | null,
  cliente_id: null as string | null,
  expected_close_date: null as string | null,
  notes: '',
  stage_id: null as string | null,
  tag_ids: [] as string[],
};
export type DealForm = typeof dealFormDefaults;

/**
 * The kind of contact isn't read from the deal: an account linked to a customer makes it
 * `cliente`, anything else `crm`.
 */
export const opportunityEditForm = (deal: Deal): DealForm => ({
  title: deal.title,
  value: deal.value,
  probability: deal.probability ?? 50,
  contact_type: deal.account?.cliente_id ? 'cliente' : 'crm',
  contact_id: deal.contact_id,
  account_id: deal.account_id,
  cliente_id: deal.account?.cliente_id ?? null,
  expected_close_date: deal.expected_close_date,
  notes: deal.notes ?? '',
  stage_id: deal.stage_id,
  tag_ids: deal.tags.map(({ id }) => id),
});

/** What the deal's own row keeps. An entered chance of 0 counts as not entered. */
export const dealColumns = (form: DealForm) => ({
  title: form.title,
  value: form.value ?? 0,
  probability: form.probability || 50,
  expected_close_date: form.expected_close_date,
  notes: form.notes || null,
  stage_id: form.stage_id,
});
