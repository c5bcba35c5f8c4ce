/*
 * Turns three parts of the draft into dialogs: a pending yes-or-no question, an offered combo
 * group discount, and the report of items left out of a replication. It holds no state of its own.
 * Each dialog is open because of what the draft contains, and each answer goes out as an event, so
 * a dialog closes when the draft that comes back no longer holds its reason.
 */
import { formatNumber } from '@/shared/numbers';
import { countOf } from '@/shared/text';
import type { OrderDraft } from '../../rules/draft';
import type { DraftEvent } from '../../rules/events';
import { discardReasonText, groupDiscardedByReason } from '../../rules/opening/replicate';
import { ChoiceDialog } from './ChoiceDialog';
import styles from './frame.module.css';

type Props = { draft: OrderDraft; send: (event: DraftEvent) => void };

/** What the order itself asks or reports while it is being written. */
export function DraftQuestions({ draft, send }: Props) {
  const { question, comboGroupPrompt: offer, replicationDiscards } = draft;
  // Returns a handler instead of sending at once, so it can be given to a button directly. Closing
  // the question without choosing counts as a no.
  const answer = (yes: boolean) => () => send({ type: 'questionAnswered', yes });
  // Shared by the refusing button and by closing the dialog, so the offer does not stay pending
  // either way.
  const decline = () => send({ type: 'comboGroupOfferDeclined' });
  const closeReport = () => send({ type: 'replicationReportClosed' });
  // The draft holds null when there is nothing to report; the empty list then gives no groups and
  // keeps the report closed.
  const discards = groupDiscardedByReason(replicationDiscards ?? []);
  // The offer waits while a question is open, so those two do not lie over each other; the report
  // does not wait for either. The offer's dialog is built only when there is an offer, because its
  // title and text read the offer's fields even while it is closed.
  return (
    <>
      <ChoiceDialog
        opened={question !== null}
        onClose={answer(false)}
        title="Confirmação"
        choices={[
          { label: 'Sim', onChoose: answer(true) },
          { label: 'Não', onChoose: answer(false) },
        ]}
      >
        {question?.text}
      </ChoiceDialog>

      {offer && (
        <ChoiceDialog
          opened={!question}
          onClose={decline}
          title={`🎉 ${offer.comboGrupoNome} disponível!`}
          choices={[
            {
              label: 'Aplicar desconto',
              // The offer goes back whole, so the discount applied is the one whose figures the
              // user has just read.
              onChoose: () => send({ type: 'comboGroupApplied', suggestion: offer }),
            },
            { label: 'Não, obrigado', onChoose: decline },
          ]}
        >
          Você atingiu {formatNumber(offer.quantidadeAtual, 3)} itens elegíveis para esta promoção.{'\n'}
          <b>Economia de R$ {offer.economia.toFixed(2)}</b> com {formatNumber(offer.descontoPercentual)}% de
          desconto.
          {'\n\n'}Deseja aplicar o desconto nos itens elegíveis?
        </ChoiceDialog>
      )}

      <ChoiceDialog
        opened={discards.length > 0}
        onClose={closeReport}
        title="Itens que não foram replicados"
        choices={[{ label: 'Entendi', onChoose: closeReport }]}
      >
        O restante do pedido já está montado. Estes itens precisam de atenção:
        {discards.map(({ motivo, itens }) => (
          <div key={motivo} className={styles.discards}>
            <b>
              {countOf(itens.length, 'item', 'itens')} — {discardReasonText(motivo)}
            </b>
            <ul>
              {itens.map((line, index) => (
                <li key={index}>
                  {line.descricao}
                  {line.quantidade > 0 && ` (qtd ${formatNumber(line.quantidade, 3)})`}
                </li>
              ))}
            </ul>
          </div>
        ))}
      </ChoiceDialog>
    </>
  );
}
