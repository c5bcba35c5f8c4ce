/*
 * Lists the approvals of a ticket, lets a user ask for another, and lets the named approver answer
 * one that is pending. The panel loads approvals, sector members and profiles, then hands the list
 * of possible approvers to the request form and a name lookup to each item. The form and the items
 * keep their own drafts and send their own writes. An approver is checked again at the moment of
 * sending, because the sector can change while the form is open.
 */
import { ActionIcon, Button, Group, SimpleGrid, Textarea, TextInput } from '@mantine/core';
import { IconCheck, IconX } from '@tabler/icons-react';
import { useState } from 'react';
import { useAuth } from '@/access/data/AuthProvider';
import type { Row } from '@/backend/types';
import { MoneyField } from '@/kit/fields/MoneyField';
import { goToRefusedField } from '@/kit/fields/refusedField';
import { QueryState } from '@/kit/lists/QueryState';
import parts from '@/kit/look/parts.module.css';
import { StatusPill } from '@/kit/marks/StatusPill';
import { SelectField } from '@/kit/pickers/SelectField';
import type { QueryLike } from '@/shared/queryLike';
import { capitalize } from '@/shared/text';
import { useChamadoAprovacoes, useChamadoPerfis, useChamadoSetorMembros } from '../data/chamados';
import { useResponderAprovacaoChamado, useSolicitarAprovacaoChamado } from '../data/chamadoWrites';
import { nomeDoPerfil } from '../rules/tickets';
import { aprovacaoTones, optionsOf, tiposAprovacao, wordOf } from '../rules/vocabulary';
import styles from './tickets.module.css';

type Aprovacao = Row<'chamados_aprovacoes'>;

/** Approvals asked for inside a ticket; the approvers are those of its present sector. */
export function ChamadoAprovacoesPanel({ chamadoId, setor }: { chamadoId: string; setor: string }) {
  // The form is mounted only while this is true, so cancelling throws away its draft.
  const [isAsking, setIsAsking] = useState(false);
  const aprovacoes = useChamadoAprovacoes(chamadoId);
  // Follows the `setor` given now, so moving the ticket changes who can be chosen.
  const membros = useChamadoSetorMembros(setor);
  const userId = useAuth().user?.id;
  // Empty until the members have loaded, which is why the form also receives the query: it must
  // tell "not yet known" from "nobody".
  const approvers = (membros.data ?? [])
    // Nobody answers himself.
    .filter(({ pode_aprovar, user_id }) => pode_aprovar && user_id !== userId)
    .map(({ user_id }) => user_id);
  // People named in existing approvals may no longer be in the sector, so their ids are gathered
  // separately. An approval without an approver adds one id, the others add two.
  const involved = (aprovacoes.data ?? []).flatMap(({ solicitante_id, aprovador_id }) =>
    aprovador_id ? [solicitante_id, aprovador_id] : [solicitante_id],
  );
  // One lookup serves both the choices in the form and the names in the list. The same person may
  // occur in both parts.
  const profiles = useChamadoPerfis([...approvers, ...involved]).data ?? [];
  // The parameter hides the signed-in user's `userId` from above; inside, it is whichever person
  // is to be named.
  const nameOf = (userId: string) => nomeDoPerfil(userId, profiles);

  return (
    <section className={styles.panel} aria-label="Aprovações">
      <div className={styles.bar}>
        <h3 className={styles.subtitle}>Aprovações</h3>
        <Button variant="default" size="sm" onClick={() => setIsAsking(!isAsking)}>
          {isAsking ? 'Cancelar' : 'Solicitar aprovação'}
        </Button>
      </div>
      {isAsking && (
        <RequestForm
          chamadoId={chamadoId}
          membros={membros}
          approvers={approvers.map((userId) => ({ value: userId, label: nameOf(userId) }))}
          onDone={() => setIsAsking(false)}
        />
      )}
      <QueryState query={aprovacoes}>
        {(list) =>
          list.length === 0 ? (
            <p className={parts.quiet}>Nenhuma aprovação registrada.</p>
          ) : (
            list.map((aprovacao) => (
              <ChamadoAprovacaoItem key={aprovacao.id} aprovacao={aprovacao} nameOf={nameOf} />
            ))
          )
        }
      </QueryState>
    </section>
  );
}

type RequestProps = {
  chamadoId: string;
  /** Where the approvers come from. */
  membros: QueryLike<readonly unknown[]>;
  /**
   * `value` is the user's id, which is what gets sent; `label` is only for reading.
   */
  approvers: { value: string; label: string }[];
  /**
   * Runs only after a successful request, so a failed one leaves the form open with its entries.
   */
  onDone: () => void;
};

/**
 * Nothing is sent if goToRefusedField reports a refused field. The approver is optional here: with
 * none chosen the request goes out with null.
 */
function RequestForm({ chamadoId, membros, approvers, onDone }: RequestProps) {
  const [tipo, setTipo] = useState('liberacao');
  // Keeps the chosen id even if that person drops out of `approvers`. If 'u2' was chosen and the
  // new sector offers only 'u3', the check on sending turns the choice into null.
  const [approver, setApprover] = useState<string | null>(null);
  const [value, setValue] = useState<number | null>(null);
  const [note, setNote] = useState('');
  const request = useSolicitarAprovacaoChamado();
  // A disabled entry that explains the empty list and cannot be chosen. It appears only once the
  // members have loaded and none of them can approve; before that the plain empty list is passed
  // on with its query.
  const nobody = { value: '', label: 'Nenhum aprovador no setor', disabled: true };
  return (
    <div className={styles.stack}>
      <SimpleGrid cols={{ base: 1, sm: 2 }} spacing="sm">
        <SelectField
          label="Tipo"
          value={tipo}
          onChange={(next) => next && setTipo(next)}
          options={optionsOf(tiposAprovacao)}
        />
        <SelectField
          label="Aprovador"
          placeholder="Selecionar"
          value={approver}
          onChange={setApprover}
          query={membros}
          options={approvers.length > 0 || !membros.data ? approvers : [nobody]}
        />
      </SimpleGrid>
      <MoneyField label="Valor de referência (R$)" value={value} onChange={setValue} />
      <Textarea
        aria-label="Observação"
        placeholder="Observação"
        rows={2}
        value={note}
        onChange={(event) => setNote(event.currentTarget.value)}
      />
      <Button
        loading={request.isPending}
        onClick={({ currentTarget }) =>
          !goToRefusedField(currentTarget) &&
          request.mutate(
            {
              chamado_id: chamadoId,
              tipo_aprovacao: tipo,
              // The ticket may have gone to another sector since the choice.
              aprovador_id: approvers.some(({ value: id }) => id === approver) ? approver : null,
              valor_referencia: value,
              observacao: note || null,
            },
            { onSuccess: onDone },
          )
        }
      >
        Solicitar
      </Button>
    </div>
  );
}

/**
 * The lookup comes from the panel, so the items do not each load profiles.
 */
type ItemProps = { aprovacao: Aprovacao; nameOf: (userId: string) => string };

/**
 * Shows one approval and, for the right person, the means to answer it. The reference value is
 * compared with null, not tested for truth, so 0 still appears as 'R$ 0.00', and 1234.5 appears as
 * 'R$ 1234.50'.
 */
function ChamadoAprovacaoItem({ aprovacao, nameOf }: ItemProps) {
  const { id, chamado_id, tipo_aprovacao, status, valor_referencia, solicitante_id, aprovador_id } =
    aprovacao;
  const userId = useAuth().user?.id;
  // The draft belongs to this item, so text typed for one approval does not show up in another.
  const [resposta, setResposta] = useState('');
  const answer = useResponderAprovacaoChamado();
  // Approving and rejecting differ only in this flag and take the same written answer, which may
  // be left blank.
  const respond = (aprovada: boolean) => answer.mutate({ id, chamado_id, aprovada, resposta });
  // The answer controls need both a match with the signed-in user and the status 'pendente'. A
  // request without an approver shows them to nobody: its null is not strictly equal to an id, nor
  // to the undefined of a missing user. Both buttons are disabled while an answer is on its way,
  // so a second click cannot send the opposite one.
  return (
    <div className={styles.approval}>
      <div className={styles.pills}>
        <strong>{capitalize(tipo_aprovacao)}</strong>
        {valor_referencia !== null && <span>R$ {valor_referencia.toFixed(2)}</span>}
        <StatusPill tone={wordOf(aprovacaoTones, status, 'neutral')} label={status} size="sm" />
      </div>
      <span className={parts.quiet}>
        Solicitante: {nameOf(solicitante_id)}
        {aprovador_id && ` · Aprovador: ${nameOf(aprovador_id)}`}
      </span>
      {aprovacao.observacao && <p className={styles.text}>{aprovacao.observacao}</p>}
      {aprovacao.resposta && <p className={styles.text}>Resposta: {aprovacao.resposta}</p>}
      {aprovador_id === userId && status === 'pendente' && (
        <Group gap="xs" wrap="nowrap">
          <TextInput
            flex={1}
            aria-label="Resposta (opcional)"
            placeholder="Resposta (opcional)"
            value={resposta}
            onChange={(event) => setResposta(event.currentTarget.value)}
          />
          <ActionIcon
            variant="filled"
            color="green"
            size={44}
            aria-label="Aprovar"
            title="Aprovar"
            disabled={answer.isPending}
            onClick={() => respond(true)}
          >
            <IconCheck size={20} aria-hidden />
          </ActionIcon>
          <ActionIcon
            variant="default"
            size={44}
            aria-label="Rejeitar"
            title="Rejeitar"
            disabled={answer.isPending}
            onClick={() => respond(false)}
          >
            <IconX size={20} aria-hidden />
          </ActionIcon>
        </Group>
      )}
    </div>
  );
}
