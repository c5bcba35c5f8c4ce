/*
 * Defines a deal as the board reads it and the rules for showing it: how close its closing date
 * is, whether its activities are late, which filters it passes and which stage it stands under.
 * The functions work on the rows they are given and request nothing.
 */
import type { Row } from '@/backend/types';
import { type DayKey, dayKeyOf, daysBetween, todayKey } from '@/shared/dates';

export type Deal = Row<'crm_opportunities'> & {
  contact: Pick<Row<'crm_contacts'>, 'name' | 'phone' | 'email' | 'cargo' | 'company_name'> | null;
  account: Pick<Row<'crm_accounts'>, 'id' | 'razao_social' | 'nome_fantasia' | 'cliente_id'> | null;
  leadStatus: Pick<Row<'crm_lead_statuses'>, 'id' | 'nome' | 'cor'> | null;
  tags: Pick<Row<'crm_tags'>, 'id' | 'name' | 'color'>[];
};

/** Who the deal is with, in one name. */
export const personOf = ({ contact }: Pick<Deal, 'contact'>) => contact && (contact.name || contact.phone);

const WARNING_DAYS = 7;

/**
 * The day itself and the seventh day ahead still warn: 0 to 7 days left is `warning`, 8 is
 * `normal`, and -1 is `overdue`. No date is `normal`.
 */
export function closeDateStatus(
  { expected_close_date: day }: Pick<Deal, 'expected_close_date'>,
  today: DayKey = todayKey(),
): 'overdue' | 'warning' | 'normal' {
  if (!day) return 'normal';
  const left = daysBetween(today, day);
  if (left < 0) return 'overdue';
  return left <= WARNING_DAYS ? 'warning' : 'normal';
}

export type ActivityStatus = 'overdue' | 'pending';

/** Deals that something is still to be done for, and whether it is late. */
export function pendingActivityStatuses(
  activities: readonly { opportunity_id: string | null; due_date: string | null }[],
  now = new Date(),
): Map<string, ActivityStatus> {
  const found = new Map<string, ActivityStatus>();
  for (const { opportunity_id: id, due_date } of activities) {
    if (!id) continue;
    // One late activity makes the whole deal overdue, in whatever order they come: `overdue`
    // replaces `pending`, but `pending` is set only where nothing stands yet. An activity without
    // a due date is never late.
    if (due_date && new Date(due_date) < now) found.set(id, 'overdue');
    else if (!found.has(id)) found.set(id, 'pending');
  }
  return found;
}

export type DealFilters = {
  tag: string | null;
  status: string | null;
  min: number | null;
  max: number | null;
  from: string | null;
  to: string | null;
};
export const noFilters: DealFilters = {
  tag: null,
  status: null,
  min: null,
  max: null,
  from: null,
  to: null,
};

/**
 * A filter left at null is off, and all others must pass. Both ends of a range count, and a deal
 * without a value counts as 0, so a minimum of 0 lets it through.
 */
export const passesFilters =
  ({ tag, status, min, max, from, to }: DealFilters) =>
  (deal: Deal): boolean => {
    const value = deal.value ?? 0;
    const created = dayKeyOf(new Date(deal.created_at));
    return (
      (!tag || deal.tags.some(({ id }) => id === tag)) &&
      (!status || deal.lead_status_id === status) &&
      (min === null || value >= min) &&
      (max === null || value <= max) &&
      (!from || created >= from) &&
      (!to || created <= to)
    );
  };

/** The deals of each stage in the order given; those whose stage is gone stand under `null`. */
export function byStage(deals: readonly Deal[], stages: readonly { id: string }[]) {
  // Every stage gets its list beforehand, so an empty one is there too and the order of the stages
  // is kept.
  const groups = new Map<string | null, Deal[]>(stages.map(({ id }) => [id, []]));
  const rest: Deal[] = [];
  for (const deal of deals) (groups.get(deal.stage_id) ?? rest).push(deal);
  // Set last, so the group without a stage comes after the others; it is there even when it is
  // empty.
  return groups.set(null, rest);
}
