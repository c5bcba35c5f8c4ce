/*
 * Holds the rules for a proposal's lines, totals and status, and translates between the stored row
 * and the form. Notes and items live together in the row's content column: formOf unpacks them,
 * toColumns packs them again. An edit compares two forms and writes what differs, and falls back
 * to a draft when the offer itself has changed.
 */
import type { Row } from '@/backend/types';
import { changedColumns } from '@/shared/changedColumns';

export type ProposalItem = {
  id: string;
  produto_id?: string;
  description: string;
  quantity: number;
  unit_price: number;
  discount_percent: number;
  total_price: number;
};

export const proposalStatuses = [
  { value: 'draft', label: 'Rascunho', tone: 'neutral' },
  { value: 'sent', label: 'Enviada', tone: 'info' },
  { value: 'viewed', label: 'Visualizada', tone: 'warning' },
  { value: 'accepted', label: 'Aceita', tone: 'success' },
  { value: 'rejected', label: 'Rejeitada', tone: 'danger' },
] as const;
/**
 * Undefined for a status that is not in the list, so callers need a fallback.
 */
export const proposalStatus = (status: string) => proposalStatuses.find(({ value }) => value === status);

/** Not rounded: only what is shown is. */
export const lineTotal = ({
  quantity,
  unit_price,
  discount_percent,
}: Pick<ProposalItem, 'quantity' | 'unit_price' | 'discount_percent'>) =>
  quantity * unit_price * (1 - discount_percent / 100);

/**
 * Adds up the stored line totals and does not recalculate them: whoever changes a quantity, price
 * or discount must also renew total_price. No items give 0.
 */
export const proposalTotal = (items: readonly ProposalItem[]) =>
  items.reduce((sum, { total_price }) => sum + total_price, 0);

type Stored = Pick<Row<'crm_proposals'>, 'content'> & { items?: Row<'crm_proposal_items'>[] };
type Content = { notes?: string; items?: ProposalItem[] };

const contentOf = ({ content }: Pick<Stored, 'content'>) => (content ?? {}) as Content;

export const notesOf = (proposal: Pick<Stored, 'content'>) => contentOf(proposal).notes ?? '';

/** Those in the content, also when there are none; else the rows that came from elsewhere. */
export const itemsOf = (proposal: Stored): ProposalItem[] =>
  (contentOf(proposal).items ?? proposal.items ?? []).map((item) => ({
    id: item.id,
    ...(item.produto_id && { produto_id: item.produto_id }),
    description: item.description,
    quantity: item.quantity,
    unit_price: item.unit_price,
    discount_percent: item.discount_percent,
    total_price: item.total_price,
  }));

export type ProposalForm = {
  title: string;
  contact_id: string | null;
  account_id: string | null;
  valid_until: string | null;
  notes: string;
  items: ProposalItem[];
};

export const emptyProposal: ProposalForm = {
  title: '',
  contact_id: null,
  account_id: null,
  valid_until: null,
  notes: '',
  items: [],
};

export const formOf = (proposal: Row<'crm_proposals'> & Stored): ProposalForm => ({
  title: proposal.title,
  contact_id: proposal.contact_id,
  account_id: proposal.account_id,
  valid_until: proposal.valid_until,
  notes: notesOf(proposal),
  items: itemsOf(proposal),
});

/**
 * Since both share one column, a change to the notes writes the items along with them.
 */
const toColumns = ({ notes, items, ...columns }: ProposalForm) => ({ ...columns, content: { notes, items } });

export const newProposalColumns = (form: ProposalForm) => ({
  ...toColumns(form),
  total_value: proposalTotal(form.items),
  status: 'draft',
});

/** Other prices are another offer: what was sent or accepted was not this one. */
export function editedProposalColumns(form: ProposalForm, stored: ProposalForm, storedTotal: number) {
  // Items are compared as JSON, so their order and the order of their keys count, as does a
  // changed description. The tolerance of half a cent absorbs rounding: lines of 5.373 against a
  // stored 5.37 are the same offer. Lines of 90 against a stored 100 are not, even if nobody
  // touched them.
  const total_value = proposalTotal(form.items);
  // A proposal from elsewhere may have a total that its lines don't add up to.
  const isSameOffer =
    JSON.stringify(form.items) === JSON.stringify(stored.items) &&
    Math.abs(total_value - storedTotal) < 0.005;
  return {
    // A colleague may have changed the rest meanwhile.
    ...changedColumns(toColumns(stored), toColumns(form)),
    ...(!isSameOffer && {
      total_value,
      status: 'draft',
      accepted_at: null,
      last_viewed_at: null,
      pdf_url: null,
    }),
  };
}
