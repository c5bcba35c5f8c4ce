/*
 * Shows one lead with its score, credit, comments and editable fields, and starts the actions that
 * lead on from it. Edits are kept as a small set of changes laid over the lead, and save writes
 * the pending comment first and the changed columns after it. Actions that move to another page go
 * through leaveBy, which asks before dropping typed work, and then through goTo once their
 * mutation succeeds. The visit, purchase history and guided sale dialogs open over this one and
 * leave its state untouched.
 */
import { Alert, Button, Progress, Textarea } from '@mantine/core';
import {
  IconAlertTriangle,
  IconBrandWhatsapp,
  IconBriefcase,
  IconCalendarPlus,
  IconHistory,
  IconPhone,
  IconPlayerPlay,
} from '@tabler/icons-react';
import { useState } from 'react';
import { useNavigate } from 'react-router';
import { useAllVendedores } from '@/access/data/vendedores';
import { AgendarVisitaRotaDialog } from '@/crm/core/scheduling/components/AgendarVisitaRotaDialog';
import { HistoricoComprasDialog } from '@/customers/health/components/HistoricoComprasDialog';
import { GuidedSaleDialog } from '@/guided/components/GuidedSaleDialog';
import { usePlaybooks } from '@/guided/data/playbooks';
import { pickPlaybookForMotivo } from '@/guided/rules/pickPlaybook';
import { closeWhenDone } from '@/kit/dialogs/closeWhenDone';
import { confirmDiscard } from '@/kit/dialogs/confirmAction';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { FactList } from '@/kit/lists/FactList';
import { QueryState } from '@/kit/lists/QueryState';
import parts from '@/kit/look/parts.module.css';
import { InfoMark } from '@/kit/marks/InfoMark';
import { StatusPill } from '@/kit/marks/StatusPill';
import { SelectField } from '@/kit/pickers/SelectField';
import { changedColumns } from '@/shared/changedColumns';
import { asVendedorId } from '@/shared/ids';
import { formatMoney } from '@/shared/money';
import { joinFilled } from '@/shared/text';
import { useAddLeadComment } from '../data/leadComments';
import { useConvertLead, useCreateLeadActivity, useLeadContact } from '../data/leadDeeds';
import { type CrmLead, useCustomerCredit, useUpdateCrmLead } from '../data/leads';
import {
  creditTone,
  leadStatus,
  leadStatuses,
  REGULARIZE,
  type ScoreParts,
  scoreParts,
} from '../rules/leads';
import { LeadComments } from './LeadComments';
import { ScoreMark } from './LeadMarks';
import styles from './leads.module.css';

/**
 * Joined with line breaks into the single string that InfoMark takes.
 */
const SCORE_EXPLAINED = [
  'Como o Score é calculado?',
  'O score é baseado na metodologia RFM (Recência, Frequência, Monetary) adaptada para vendas B2B, com adição do componente de Crédito.',
  'Recência: Quanto mais recente a última compra, maior a pontuação (até 30 pts).',
  'Frequência: Quantidade de pedidos realizados no último ano (até 20 pts).',
  'Ticket: Valor médio das compras comparado aos demais clientes (até 20 pts).',
  'Crédito: Situação de crédito - bloqueado zera a pontuação (até 30 pts).',
  'Os pesos podem ser ajustados nas configurações de leads.',
].join('\n');

/**
 * The editable part of a lead in the shape the fields need: empty strings instead of null for the
 * text areas, and NOVO when no status is set. The save turns empty texts back into null.
 */
const editableOf = ({ status, vendedor_id, observacoes, motivo_perda }: CrmLead) => ({
  status: status || 'NOVO',
  vendedor_id,
  observacoes: observacoes ?? '',
  motivo_perda: motivo_perda ?? '',
});
type Editable = ReturnType<typeof editableOf>;

type Props = { lead: CrmLead; onClose: () => void };

/** One lead: why it scores so, and everything that can be done with it. */
export function LeadDetailDialog({ lead, onClose }: Props) {
  const navigate = useNavigate();
  // Holds only the fields touched here, so an untouched field keeps following the lead if fresh
  // data arrives. A touched field stays in it even when its old value is typed back, and so still
  // counts as a change.
  const [changes, setChanges] = useState<Partial<Editable>>({});
  // Kept here and not in LeadComments, because an unsent comment counts as unsaved work and goes
  // along with the save.
  const [comment, setComment] = useState('');
  // One value for the three dialogs, so at most one of them is open; null means none.
  const [over, setOver] = useState<'visit' | 'history' | 'sale' | null>(null);
  // Changes win over the lead. With a lead in NOVO and changes of { observacoes: 'x' }, the form
  // shows NOVO and "x".
  const form = { ...editableOf(lead), ...changes };
  // Merges into the latest state, so two changes made in the same tick do not overwrite each
  // other.
  const change = (more: Partial<Editable>) => setChanges((before) => ({ ...before, ...more }));
  const sellers = useAllVendedores();
  // The playbooks may not have loaded yet; the guided sale button appears only once one has been
  // picked for the lead's reason.
  const playbook = pickPlaybookForMotivo(lead.motivo, usePlaybooks().data);
  const update = useUpdateCrmLead();
  const addComment = useAddLeadComment();
  const convert = useConvertLead();
  const openTalk = useLeadContact();
  const call = useCreateLeadActivity();
  const { cliente } = lead;
  // The three actions share this flag: while one runs, the others are disabled too, so two of them
  // cannot both try to leave for a different page.
  const isBusy = convert.isPending || openTalk.isPending || call.isPending;

  /** Closed first: its typed work must not ask on the way. */
  const goTo = (address: string) => {
    onClose();
    navigate(address);
  };
  // Split because the observations are the one edit that the convert call carries along. If only
  // they were touched, others is empty: creating an opportunity goes ahead without asking, while
  // WhatsApp and the activity still ask.
  const { observacoes, ...others } = changes;
  /** Of what was typed, a deal takes only the observations along. */
  const isLostByDeal = Object.keys(others).length > 0 || comment.trim() !== '';
  // Tested against undefined and not for emptiness, since clearing the observations is a change as
  // well.
  const isChanged = isLostByDeal || observacoes !== undefined;

  /** For what leads to another page and drops what was typed here. */
  async function leaveBy(act: () => void, isLost = isChanged) {
    // Short-circuits: with nothing to lose it acts at once, otherwise only after the user agrees
    // to discard. The default for isLost covers all typed work; the opportunity button passes the
    // narrower isLostByDeal.
    if (!isLost || (await confirmDiscard())) act();
  }

  async function save() {
    // Compares the form with the lead as it was passed in. Empty observations go as null, and a
    // loss reason is kept only while the status is PERDIDO, so moving a lost lead to another
    // status clears it.
    const data = changedColumns(lead, {
      status: form.status,
      vendedor_id: form.vendedor_id,
      observacoes: form.observacoes || null,
      motivo_perda: form.status === 'PERDIDO' ? form.motivo_perda : null,
    });
    // A comment typed but never sent is stored by the main save too.
    const content = comment.trim();
    async function write() {
      // The comment goes first, and a failure here throws before the lead is updated, with the
      // text still in the field.
      if (content) await addComment.mutateAsync({ leadId: lead.id, content });
      // Emptied as soon as the comment is stored: if the update below then fails, saving again
      // does not add the same comment twice.
      setComment('');
      // Skipped when no column differs, as when only a comment was written.
      if (Object.keys(data).length > 0) await update.mutateAsync({ id: lead.id, data });
    }
    // The promise covers both writes, so closing is tied to the pair and not to the comment alone.
    await closeWhenDone(write(), onClose);
  }

  return (
    <>
      <FormDialog
        opened
        onClose={onClose}
        size="xl"
        title={
          <span className={parts.toolbar}>
            {cliente?.razao_social ?? 'Lead'}
            <StatusPill {...leadStatus(lead.status)} />
          </span>
        }
        submitLabel="Salvar Alterações"
        changed={isChanged}
        onSubmit={save}
      >
        {cliente && (
          <p className={parts.quiet}>
            {joinFilled([cliente.codigo, joinFilled([cliente.cidade, cliente.uf], '/')], ' • ')}
          </p>
        )}
        <div className={styles.deeds}>
          <Button
            variant="default"
            leftSection={<IconBrandWhatsapp size={18} aria-hidden />}
            loading={openTalk.isPending}
            disabled={isBusy}
            onClick={() =>
              leaveBy(() =>
                openTalk.mutate(lead, { onSuccess: (contact) => goTo(`/crm/inbox?contact=${contact}`) }),
              )
            }
          >
            WhatsApp
          </Button>
          <Button
            variant="default"
            leftSection={<IconBriefcase size={18} aria-hidden />}
            loading={convert.isPending}
            disabled={isBusy}
            onClick={() =>
              leaveBy(
                () =>
                  convert.mutate(
                    { lead, observations: form.observacoes },
                    { onSuccess: () => goTo('/crm/pipeline') },
                  ),
                isLostByDeal,
              )
            }
          >
            Criar Oportunidade
          </Button>
          <Button
            variant="default"
            leftSection={<IconPhone size={18} aria-hidden />}
            loading={call.isPending}
            disabled={isBusy}
            onClick={() => leaveBy(() => call.mutate(lead, { onSuccess: () => goTo('/crm/activities') }))}
          >
            Criar Atividade
          </Button>
          <Button
            variant="default"
            leftSection={<IconCalendarPlus size={18} aria-hidden />}
            onClick={() => setOver('visit')}
          >
            Agendar Visita
          </Button>
        </div>
        <div className={styles.pair}>
          <ScoreCard lead={lead} />
          <CreditCard clienteId={lead.cliente_id} />
        </div>
        <section className={styles.group}>
          <h3>Motivo do Lead</h3>
          {lead.motivo}
          {lead.tipo === REGULARIZE && (
            <Alert color="yellow" mt="xs" icon={<IconAlertTriangle size={18} aria-hidden />}>
              Este lead é para regularização de crédito
            </Alert>
          )}
        </section>
        {playbook && (
          <Button
            fullWidth
            variant="light"
            className={styles.sentence}
            mih={44}
            leftSection={<IconPlayerPlay size={18} aria-hidden />}
            onClick={() => setOver('sale')}
          >
            Venda Guiada — {playbook.nome}
          </Button>
        )}
        <SuggestedProducts products={lead.sugestoes_produtos} />
        <Button
          variant="default"
          leftSection={<IconHistory size={18} aria-hidden />}
          onClick={() => setOver('history')}
        >
          Ver Histórico de Compras
        </Button>
        <LeadComments leadId={lead.id} text={comment} onTextChange={setComment} />
        <div className={styles.pair}>
          <SelectField
            label="Status"
            options={leadStatuses}
            value={form.status}
            onChange={(status) => change({ status: status ?? form.status })}
          />
          <SelectField
            label="Atribuir Vendedor"
            placeholder="Não atribuído"
            query={sellers}
            toOption={({ id, nome }) => ({ value: id, label: nome })}
            value={form.vendedor_id}
            valueLabel={lead.vendedor?.nome}
            onChange={(id) => change({ vendedor_id: id === null ? null : asVendedorId(id) })}
            clearable
          />
        </div>
        {form.status === 'PERDIDO' && (
          <Textarea
            label="Motivo da Perda"
            placeholder="Descreva o motivo..."
            autosize
            minRows={2}
            value={form.motivo_perda}
            onChange={({ currentTarget }) => change({ motivo_perda: currentTarget.value })}
          />
        )}
        <Textarea
          label="Observações"
          placeholder="Adicione observações..."
          autosize
          minRows={2}
          value={form.observacoes}
          onChange={({ currentTarget }) => change({ observacoes: currentTarget.value })}
        />
      </FormDialog>
      <AgendarVisitaRotaDialog
        open={over === 'visit'}
        onOpenChange={(open) => !open && setOver(null)}
        lead={lead}
      />
      <HistoricoComprasDialog
        open={over === 'history'}
        onOpenChange={(open) => !open && setOver(null)}
        clienteId={lead.cliente_id}
        clienteName={cliente?.razao_social}
      />
      <GuidedSaleDialog
        open={over === 'sale'}
        onOpenChange={(open) => !open && setOver(null)}
        playbook={playbook}
        sale={{ leadId: lead.id, clienteId: lead.cliente_id, vendedorId: lead.vendedor_id }}
      />
    </>
  );
}

/**
 * Draws the total and one bar for each entry in scoreParts, reading its points from the stored
 * explanation by key.
 */
function ScoreCard({ lead }: { lead: CrmLead }) {
  // The explanation may be null, as on a lead without a breakdown; each part then counts as 0. The
  // cast checks nothing at run time.
  const points = (lead.score_explicacao ?? {}) as ScoreParts;
  return (
    <section className={styles.card}>
      <h3>
        Score do Lead <InfoMark text={SCORE_EXPLAINED} />
      </h3>
      <ScoreMark score={lead.score} />
      <div className={styles.parts}>
        {scoreParts.map(({ key, label, most }) => {
          // The bar is a share of the part's own maximum: 15 points out of 30 give 50, and 36 out
          // of 30 would give 120 and is held at 100. The number beside it shows the points as they
          // are.
          const part = points[key] ?? 0;
          return (
            <div key={key} className={styles.part}>
              <span>{label}</span>
              <Progress value={Math.min(100, (part / most) * 100)} aria-label={`${label}: ${part} pontos`} />
              <span>{part}</span>
            </div>
          );
        })}
      </div>
    </section>
  );
}

/**
 * Loads the credit by customer and not by lead, in a card of its own, so the rest of the dialog
 * does not wait for it.
 */
function CreditCard({ clienteId }: { clienteId: string }) {
  return (
    <section className={styles.card}>
      <h3>Situação de Crédito</h3>
      <QueryState query={useCustomerCredit(clienteId)}>
        {(credit) => {
          // A customer without a credit record is shown as OK with zero limit and zero available.
          // Days overdue of 0 or null give false instead of a text, so "0 dias" is not written.
          const status = credit?.status_credito ?? 'OK';
          return (
            <FactList
              facts={[
                ['Status', <StatusPill key="status" tone={creditTone(status)} label={status} />],
                ['Limite', formatMoney(credit?.limite ?? 0)],
                ['Disponível', formatMoney(credit?.disponivel ?? 0)],
                ['Dias em Atraso', Boolean(credit?.atraso_dias) && `${credit?.atraso_dias} dias`],
              ]}
            />
          );
        }}
      </QueryState>
    </section>
  );
}

/**
 * Renders nothing when there are no suggestions, heading included.
 */
function SuggestedProducts({ products }: { products: CrmLead['sugestoes_produtos'] }) {
  // The column may hold something other than a list, so anything that is not an array counts as
  // empty. The shape of the entries is only asserted, and nome serves as the key, so it should not
  // repeat within a lead.
  const list = Array.isArray(products) ? (products as { nome: string; motivo: string }[]) : [];
  return (
    list.length > 0 && (
      <section className={styles.group}>
        <h3>Produtos Sugeridos</h3>
        <ul className={styles.list}>
          {list.map(({ nome, motivo }) => (
            <li key={nome}>
              {nome}
              <div className={parts.quiet}>{motivo}</div>
            </li>
          ))}
        </ul>
      </section>
    )
  );
}
