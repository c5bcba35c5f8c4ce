/*
 * Shows a proposal as a read-only document and offers to print it, save it as a PDF or send it.
 * Once loaded, the proposal is drawn twice by the same component: in the dialog for the screen,
 * and directly under the body as a separate copy. Printing is left to the browser, the PDF to a
 * write hook and sending to the caller.
 */
import { Button } from '@mantine/core';
import { IconDownload, IconPrinter, IconSend } from '@tabler/icons-react';
import { createPortal } from 'react-dom';
import { useCrmCompany } from '@/access/data/CrmCompanyProvider';
import { realPhone } from '@/crm/core/rules/fields';
import { ViewDialog } from '@/kit/dialogs/ViewDialog';
import { QueryState } from '@/kit/lists/QueryState';
import parts from '@/kit/look/parts.module.css';
import { StatusPill } from '@/kit/marks/StatusPill';
import { formatDate } from '@/shared/dates';
import { formatStoredPhone } from '@/shared/documents';
import { formatMoney } from '@/shared/money';
import { formatNumber, formatPercent } from '@/shared/numbers';
import type { Proposal, useCrmProposal } from '../data/proposals';
import { useSaveProposalPdf } from '../data/sendProposal';
import { itemsOf, notesOf, proposalStatus } from '../rules/proposal';
import styles from './ProposalViewerDialog.module.css';

/**
 * Takes the whole query and not just its data, so the dialog can open at once and leave loading
 * and failure to QueryState.
 */
type Props = { query: ReturnType<typeof useCrmProposal>; onSend: () => void; onClose: () => void };

/** The proposal as the customer reads it. */
export function ProposalViewerDialog({ query, onSend, onClose }: Props) {
  // The title stands outside QueryState, so it has to cope with data that is not there yet: status
  // stays undefined and no pill is drawn. The result of proposalStatus is spread into the pill, so
  // its fields must be props of StatusPill.
  const status = query.data && proposalStatus(query.data.status);
  // The second copy hangs under the body, outside the dialog's own markup, so styles can lay it
  // out without the dialog's frame and scrolling. It is hidden from screen readers, which would
  // otherwise meet the same document twice.
  return (
    <ViewDialog
      opened
      onClose={onClose}
      title={
        <span className={parts.toolbar}>
          Visualizar Proposta
          {status && <StatusPill size="sm" {...status} />}
        </span>
      }
      size="xl"
    >
      <QueryState query={query}>
        {(proposal) => (
          <>
            <Document proposal={proposal} />
            {createPortal(
              <div className={styles.paper} aria-hidden>
                <Document proposal={proposal} />
              </div>,
              document.body,
            )}
            <Deeds proposal={proposal} onSend={onSend} />
          </>
        )}
      </QueryState>
    </ViewDialog>
  );
}

function Deeds({ proposal, onSend }: { proposal: Proposal; onSend: () => void }) {
  // Its pending state sets the button to loading, which in Mantine also disables it, so a second
  // click cannot start another PDF while one is being made.
  const save = useSaveProposalPdf();
  // Sending is offered for a draft only; with another status the button is gone, while printing
  // and the PDF remain.
  return (
    <div className={styles.deeds}>
      <Button
        variant="default"
        leftSection={<IconPrinter size={18} aria-hidden />}
        onClick={() => window.print()}
      >
        Imprimir
      </Button>
      <Button
        variant="default"
        leftSection={<IconDownload size={18} aria-hidden />}
        loading={save.isPending}
        onClick={() => save.mutate(proposal)}
      >
        Baixar PDF
      </Button>
      {proposal.status === 'draft' && (
        <Button leftSection={<IconSend size={18} aria-hidden />} onClick={onSend}>
          Enviar Proposta
        </Button>
      )}
    </div>
  );
}

/**
 * Draws from the proposal and the current company alone and keeps no state, so the two copies on
 * the page cannot drift apart. It also sets no element ids, which would clash when rendered twice.
 */
function Document({ proposal }: { proposal: Proposal }) {
  const { company } = useCrmCompany();
  const { contact, account, valid_until } = proposal;
  // A phone that realPhone does not accept leaves its line out. The recipient's lines use their
  // own text as key, and empty ones are skipped without leaving a gap.
  const phone = realPhone(contact?.phone);
  const items = itemsOf(proposal);
  const notes = notesOf(proposal);
  // The footer shows the stored total_value and does not add up the rows. The table has five
  // columns: the empty row spans 5, and the footer label spans 4 beside the one cell for the sum.
  // A new column means changing both numbers.
  return (
    <article className={styles.document}>
      <header>
        <strong>{company?.name || 'Proposta Comercial'}</strong>
        <h2>{proposal.title}</h2>
      </header>
      <div className={styles.columns}>
        <section>
          <h3>Destinatário</h3>
          <div>{contact?.name || '-'}</div>
          {[account?.razao_social, contact?.email, phone && formatStoredPhone(phone)].map(
            (line) => line && <div key={line}>{line}</div>,
          )}
        </section>
        <section className={styles.right}>
          <h3>Informações</h3>
          <div>Criada em: {formatDate(proposal.created_at)}</div>
          {valid_until && <div>Válida até: {formatDate(valid_until)}</div>}
          <div>Visualizações: {proposal.view_count}</div>
        </section>
      </div>
      <section>
        <h3>Itens</h3>
        <table>
          <thead>
            <tr>
              <th>Descrição</th>
              <th className={styles.middle}>Qtd</th>
              <th className={styles.right}>Preço Unit.</th>
              <th className={styles.right}>Desc.</th>
              <th className={styles.right}>Total</th>
            </tr>
          </thead>
          <tbody>
            {items.map((item) => (
              <tr key={item.id}>
                <td className={styles.what}>{item.description}</td>
                <td className={styles.middle}>{formatNumber(item.quantity, 3)}</td>
                <td className={styles.right}>{formatMoney(item.unit_price)}</td>
                <td className={styles.right}>{formatPercent(item.discount_percent)}</td>
                <td className={styles.right}>{formatMoney(item.total_price)}</td>
              </tr>
            ))}
            {items.length === 0 && (
              <tr>
                <td colSpan={5} className={styles.middle}>
                  Nenhum item
                </td>
              </tr>
            )}
          </tbody>
          <tfoot>
            <tr>
              <th colSpan={4} className={styles.right}>
                Total:
              </th>
              <th className={styles.right}>{formatMoney(proposal.total_value)}</th>
            </tr>
          </tfoot>
        </table>
      </section>
      {notes && (
        <section>
          <h3>Observações</h3>
          <p className={styles.notes}>{notes}</p>
        </section>
      )}
    </article>
  );
}
