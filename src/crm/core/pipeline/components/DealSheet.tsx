/*
 * Shows one deal in a panel at the right and offers what can be done with it: change its lead
 * status, comment, plan an activity or visit, start an order or guided sale, edit, win, lose or
 * delete it. DealSheet opens the panel while there is a deal and mounts DealDetails for it.
 * DealDetails keeps a single state that says which of its dialogs is open, so two of them are
 * never open together. Winning, losing and deleting close the whole sheet, but not before the
 * write has succeeded; the lead status and comments are written by small components with their own
 * write state.
 */
import { ActionIcon, Button, TextInput } from '@mantine/core';
import {
  IconBrandWhatsapp,
  IconCalendarPlus,
  IconCompass,
  IconMessages,
  IconMoodSad,
  IconPencil,
  IconRoute,
  IconSend,
  IconShoppingCart,
  IconTrash,
  IconTrophy,
} from '@tabler/icons-react';
import { type FormEvent, useState } from 'react';
import { Link } from 'react-router';
import { useAllVendedores } from '@/access/data/vendedores';
import { openOrderForm } from '@/calls/orderForm';
import { CustomerIntelligencePanel } from '@/guided/components/CustomerIntelligencePanel';
import { GuidedSaleDialog } from '@/guided/components/GuidedSaleDialog';
import { usePlaybooks } from '@/guided/data/playbooks';
import { pickPlaybookForMotivo } from '@/guided/rules/pickPlaybook';
import { confirmDeletion } from '@/kit/dialogs/confirmAction';
import { PlainDialog } from '@/kit/dialogs/PlainDialog';
import { FactList } from '@/kit/lists/FactList';
import { SelectField } from '@/kit/pickers/SelectField';
import { formatDate } from '@/shared/dates';
import { formatMoney } from '@/shared/money';
import { ColorChip } from '../../components/ColorChip';
import { useCrmLeadStatuses, useCrmStages } from '../../data/catalogs';
import { AgendarVisitaRotaDialog } from '../../scheduling/components/AgendarVisitaRotaDialog';
import { useAddOpportunityComment, useOpportunityComments } from '../data/comments';
import { useDeleteDeal, useSetDealLeadStatus, useSetDealStatus } from '../data/dealWrites';
import { type Deal, personOf } from '../rules/deals';
import { ActivityDialog } from './ActivityDialog';
import { CommentsDialog } from './CommentsDialog';
import { DealFormDialog } from './DealFormDialog';
import styles from './DealSheet.module.css';
import { LostDialog } from './LostDialog';

/**
 * A null deal means the sheet is closed. Without a customerId the sheet still works, but the
 * customer panel and the visit, order and guided sale actions are left out.
 */
type Props = { deal: Deal | null; customerId: string | undefined; onClose: () => void };

/** Everything about one deal, beside the board. */
export function DealSheet({ deal, customerId, onClose }: Props) {
  // The key remounts the details when another deal is shown, so an open dialog or a half-typed
  // comment does not carry over from one deal to the next. Fresh data for the same deal keeps
  // both.
  return (
    <PlainDialog
      opened={deal !== null}
      onClose={onClose}
      side="right"
      size={520}
      title={deal?.title}
      classNames={{ title: styles.title }}
    >
      {deal && <DealDetails key={deal.id} deal={deal} customerId={customerId} onClose={onClose} />}
    </PlainDialog>
  );
}

/**
 * One name per dialog opened from the sheet, null for none. The order form and the deletion prompt
 * are opened by function calls and so have no name here.
 */
type Open = 'activity' | 'guided' | 'edit' | 'visit' | 'comments' | 'lost' | null;

/**
 * The intersection narrows deal to non-null: DealSheet renders this only when there is one, so the
 * code below needs no null checks on it.
 */
function DealDetails({ deal, customerId, onClose }: Props & { deal: Deal }) {
  const [open, setOpen] = useState<Open>(null);
  const stages = useCrmStages();
  const setStatus = useSetDealStatus();
  const remove = useDeleteDeal();
  const playbooks = usePlaybooks();
  // Read to translate ids: deal.assigned_to holds a user id, while the guided sale wants the
  // seller's own id. While the list is loading, or when no seller has that user id, vendedorId is
  // undefined.
  const sellers = useAllVendedores();
  // Title and notes are searched as one text, so a motive mentioned in either can select the
  // playbook. Null notes become an empty string, otherwise the word "null" would be part of the
  // text.
  const playbook = pickPlaybookForMotivo(`${deal.title} ${deal.notes ?? ''}`, playbooks.data);
  // Undefined while the stages load and also when the deal's stage is not among them; the fact
  // list shows "-" in both cases.
  const stage = stages.data?.find(({ id }) => id === deal.stage_id);
  // Props for the dialogs that take open and onOpenChange. The value a dialog passes to
  // onOpenChange is ignored: each call closes it. Opening happens solely through setOpen in the
  // buttons.
  const stateOf = (dialog: Open) => ({ open: open === dialog, onOpenChange: () => setOpen(null) });
  // Both outcomes end here. A win has no reason; a loss passes the text from LostDialog, which is
  // an empty string when none was given. If the write fails, the sheet stays open and the deal can
  // be concluded again. Both outcome buttons are disabled while a status write is under way, so
  // they cannot start a second one.
  const conclude = (status: 'won' | 'lost', reason?: string) =>
    setStatus.mutate({ id: deal.id, status, reason }, { onSuccess: onClose });

  // Waits for the answer before anything is written; saying no leaves the deal and the sheet as
  // they are.
  async function askToDelete() {
    const isSure = await confirmDeletion({
      title: 'Excluir lead?',
      message: `Esta ação não pode ser desfeita. O lead "${deal.title}" será excluído permanentemente.`,
    });
    // The sheet closes after the deletion has succeeded, not on the click, so a refused deletion
    // leaves the deal in view.
    if (isSure) remove.mutate(deal.id, { onSuccess: onClose });
  }

  // The actions depend on different things. The conversation needs the deal's contact_id, visit
  // and order need a customer, and the guided sale needs a customer and a matching playbook. The
  // visit and guided sale dialogs are mounted under the customer condition alone, so a dialog is
  // there before its button is pressed.
  return (
    <div className={styles.sheet}>
      <FactList
        facts={[
          ['Contato', personOf(deal)],
          ['Valor', formatMoney(deal.value ?? 0)],
          ['Probabilidade', `${deal.probability}%`],
          ['Estágio', stage?.name ?? '-'],
          ['Previsão', formatDate(deal.expected_close_date)],
          ['Observações', deal.notes],
        ]}
      />
      {deal.tags.length > 0 && (
        <div className={styles.buttons}>
          {deal.tags.map(({ id, name, color }) => (
            <ColorChip key={id} color={color} label={name} />
          ))}
        </div>
      )}
      <LeadStatusField deal={deal} />
      {customerId && <CustomerIntelligencePanel clienteId={customerId} fallbackContact={deal.contact} />}
      <div className={styles.buttons}>
        <Button
          variant="default"
          leftSection={<IconCalendarPlus size={18} aria-hidden />}
          onClick={() => setOpen('activity')}
        >
          Atividade
        </Button>
        <Button
          variant="default"
          leftSection={<IconPencil size={18} aria-hidden />}
          onClick={() => setOpen('edit')}
        >
          Editar
        </Button>
        {deal.contact_id && (
          <Button
            variant="default"
            leftSection={<IconBrandWhatsapp size={18} aria-hidden />}
            component={Link}
            to={`/crm/inbox?contact=${deal.contact_id}`}
          >
            Conversa
          </Button>
        )}
        {customerId && (
          <>
            <Button
              variant="default"
              leftSection={<IconRoute size={18} aria-hidden />}
              onClick={() => setOpen('visit')}
            >
              Visita
            </Button>
            <Button
              variant="default"
              leftSection={<IconShoppingCart size={18} aria-hidden />}
              onClick={() => openOrderForm({ clienteId: customerId })}
            >
              Pedido
            </Button>
            {playbook && (
              <Button
                variant="default"
                leftSection={<IconCompass size={18} aria-hidden />}
                onClick={() => setOpen('guided')}
              >
                Venda Guiada
              </Button>
            )}
          </>
        )}
      </div>
      <CommentLine dealId={deal.id} onOpenAll={() => setOpen('comments')} />
      <div className={styles.outcome}>
        <Button
          color="green"
          leftSection={<IconTrophy size={18} aria-hidden />}
          disabled={setStatus.isPending}
          onClick={() => conclude('won')}
        >
          Ganho
        </Button>
        <Button
          variant="default"
          leftSection={<IconMoodSad size={18} aria-hidden />}
          disabled={setStatus.isPending}
          onClick={() => setOpen('lost')}
        >
          Perdido
        </Button>
      </div>
      <Button
        variant="subtle"
        color="red"
        leftSection={<IconTrash size={18} aria-hidden />}
        loading={remove.isPending}
        onClick={askToDelete}
      >
        Excluir Lead
      </Button>

      <ActivityDialog {...stateOf('activity')} deal={deal} />
      <DealFormDialog {...stateOf('edit')} deal={deal} />
      <CommentsDialog {...stateOf('comments')} dealId={deal.id} />
      <LostDialog
        open={open === 'lost'}
        onClose={() => setOpen(null)}
        onAnswer={(reason) => {
          // The small dialog goes at once, while the sheet behind it waits for the write. Closing
          // through the dialog's onClose records no loss.
          setOpen(null);
          conclude('lost', reason);
        }}
      />
      {customerId && (
        <GuidedSaleDialog
          {...stateOf('guided')}
          playbook={playbook}
          sale={{
            clienteId: customerId,
            vendedorId: sellers.data?.find(({ user_id }) => user_id === deal.assigned_to)?.id,
          }}
          customerOf={deal.contact}
        />
      )}
      {customerId && (
        <AgendarVisitaRotaDialog
          {...stateOf('visit')}
          lead={{
            id: deal.id,
            cliente_id: customerId,
            vendedor_id: null,
            motivo: deal.title,
            cliente: { razao_social: deal.account?.razao_social ?? deal.contact?.company_name ?? '' },
          }}
        />
      )}
    </div>
  );
}

/** Shows the choice at once; refused, it is the stored one again. */
function LeadStatusField({ deal }: { deal: Deal }) {
  const statuses = useCrmLeadStatuses();
  // A write of its own, apart from the one for won and lost, so changing the lead status does not
  // disable the outcome buttons.
  const write = useSetDealLeadStatus();
  // While the write runs, the field shows the id that was sent; afterwards it follows the deal
  // again. Going from A to B shows B during the write, and A again if it is refused. The isPending
  // test matters because variables can still hold the refused choice after a failure.
  return (
    <SelectField
      label="Status do Lead"
      query={statuses}
      toOption={({ id, nome }) => ({ value: id, label: nome })}
      value={write.isPending ? write.variables.leadStatusId : deal.lead_status_id}
      valueLabel={deal.leadStatus?.nome}
      onChange={(leadStatusId) => write.mutate({ id: deal.id, leadStatusId })}
      placeholder="Nenhum"
      clearable
    />
  );
}

/**
 * The line adds comments and shows how many there are; reading them happens in the dialog that
 * onOpenAll opens. It is a form, so Enter sends as well as the button.
 */
function CommentLine({ dealId, onOpenAll }: { dealId: string; onOpenAll: () => void }) {
  const [text, setText] = useState('');
  const comments = useOpportunityComments(dealId);
  const add = useAddOpportunityComment();
  // Zero also while the comments load or cannot be read. The visible number is hidden at zero,
  // though the button's label still says it.
  const count = comments.data?.length ?? 0;

  function submit(event: FormEvent) {
    // Without this the browser would submit the form itself and reload the page.
    event.preventDefault();
    // Text made of spaces only becomes empty and is not sent; " ok " is stored as "ok".
    const content = text.trim();
    // What was typed stays until it is stored.
    if (content) add.mutate({ opportunityId: dealId, content }, { onSuccess: () => setText('') });
  }

  return (
    <form className={styles.comment} onSubmit={submit}>
      <TextInput
        aria-label="Comentário"
        placeholder="Adicionar comentário..."
        value={text}
        onChange={({ currentTarget }) => setText(currentTarget.value)}
      />
      <ActionIcon
        type="submit"
        size={44}
        aria-label="Enviar comentário"
        disabled={!text.trim()}
        loading={add.isPending}
      >
        <IconSend size={20} aria-hidden />
      </ActionIcon>
      <ActionIcon size={44} aria-label={`Comentários: ${count}`} className={styles.all} onClick={onOpenAll}>
        <IconMessages size={20} aria-hidden />
        {count > 0 && <span aria-hidden>{count}</span>}
      </ActionIcon>
    </form>
  );
}
