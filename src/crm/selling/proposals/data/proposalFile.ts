import { drawPdf } from '@/orders/backoffice/documents/data/drawPdf';
import { itemsOf, notesOf } from '../rules/proposal';
import { proposalPages } from '../rules/proposalPdf';
import type { Proposal } from './proposals';

/** Loaded when a document is first wanted: the PDF library is heavy. */
export const drawProposal = (proposal: Proposal, company: string | undefined): Blob =>
  drawPdf(
    (measure) =>
      proposalPages(
        {
          company,
          title: proposal.title,
          contact: proposal.contact,
          account: proposal.account,
          validUntil: proposal.valid_until,
          items: itemsOf(proposal),
          total: proposal.total_value,
          notes: notesOf(proposal),
        },
        measure,
      ),
    proposal.title,
    null,
  );
