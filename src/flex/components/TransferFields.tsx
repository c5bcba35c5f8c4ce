/*
 * Holds a balance transfer while it is filled in, checks it and sends it, and draws the fields for
 * it. useTransferDraft owns the state and derives the fault, the recipient and the request from it
 * on each render; TransferFields only displays these and reports edits through change. The caller
 * keeps the hook and passes its result down, so the draft lives as long as the caller does.
 * Sending is up to the caller too, through send.
 */
import { Alert, Textarea } from '@mantine/core';
import { useState } from 'react';
import { useAllVendedores, type Vendedor } from '@/access/data/vendedores';
import { MoneyField } from '@/kit/fields/MoneyField';
import type { PickerOption } from '@/kit/pickers/pickerOptions';
import { SelectField } from '@/kit/pickers/SelectField';
import { newId, type VendedorId } from '@/shared/ids';
import { formatMoney, roundToCents } from '@/shared/money';
import { type TransferInput, useTransferFlexBalance } from '../data/ownAccount';
import { amountFault } from '../rules/transfer';

/**
 * The casts widen the nulls, so that typeof EMPTY also describes a filled-in draft.
 */
const EMPTY = { recipientId: null as VendedorId | null, amount: null as number | null, description: '' };
type Account = { vendedor_id: VendedorId; current_balance: number };
/**
 * What was sent last: its id, and the balance it was checked against before it could take effect.
 */
type Attempt = Pick<typeof EMPTY, 'recipientId' | 'amount'> & { id: string; balance: number };

/** A transfer as it is being filled in. It outlives a closed dialog, and only a sent one clears it. */
export function useTransferDraft(account: Account) {
  const [draft, setDraft] = useState(EMPTY);
  const people = useAllVendedores();
  const { mutateAsync, isPending } = useTransferFlexBalance();
  // Set while a sent transfer has no confirmed answer. Without one its recipientId is undefined,
  // which never equals the draft's null, so an empty draft is not taken for a repeat.
  const [attempt, setAttempt] = useState<Attempt | null>(null);
  // Its answer may have been lost: pressed again it is the same transfer, though it has lessened the balance.
  const repeated =
    attempt?.recipientId === draft.recipientId && attempt.amount === draft.amount ? attempt : null;
  // Say 30 of 100 was sent and the answer lost, and the account now reads 70. The repeat is still
  // judged against 100 and announces 70 left, not 40.
  const balance = repeated?.balance ?? account.current_balance;
  const fault = amountFault(draft.amount, balance);
  const recipient = people.data?.find(({ id }) => id === draft.recipientId);
  // Null until the transfer can be sent. The assertion on the amount holds only while amountFault
  // finds fault with an empty one.
  const request: Omit<TransferInput, 'id'> | null =
    recipient && !fault
      ? {
          fromVendedorId: account.vendedor_id,
          toVendedorId: recipient.id,
          amount: draft.amount!,
          description: draft.description.trim(),
        }
      : null;
  return {
    draft,
    // Merges into the current draft rather than the rendered one, so two changes in quick
    // succession don't undo each other.
    change: (changes: Partial<typeof EMPTY>) => setDraft((current) => ({ ...current, ...changes })),
    account,
    people,
    fault,
    recipient,
    request,
    balanceAfter: roundToCents(balance - (draft.amount ?? 0)),
    isPending,
    /** Rejects, with everything still filled in, when the transfer was refused. */
    send: async () => {
      if (!request) return;
      const sent = repeated ?? { ...draft, id: newId(), balance };
      // Must come before the await: if the call rejects, the attempt stays and the next press
      // reuses its id. A changed recipient or amount gets a new one.
      setAttempt(sent);
      await mutateAsync({ ...request, id: sent.id });
      // Reached only after success; a rejection leaves both the attempt and the draft as they
      // were.
      setAttempt(null);
      setDraft(EMPTY);
    },
  };
}

export type TransferDraft = ReturnType<typeof useTransferDraft>;

type Props = {
  transfer: TransferDraft;
  amountLabel: string;
  /** Begins the sentence that sums the transfer up. */
  opening: string;
  activeOnly?: boolean;
};

export function TransferFields({ transfer, amountLabel, opening, activeOnly }: Props) {
  // The fault is shown once an amount is entered, so an untouched field doesn't start out with an
  // error.
  const { draft, change, account, people, fault, recipient, request, balanceAfter } = transfer;
  // Null for the own account, since nobody transfers to themselves, and for inactive people where
  // activeOnly is set.
  const toOption = ({ id, nome, codigo, ativo }: Vendedor): PickerOption | null =>
    id === account.vendedor_id || (activeOnly && !ativo) ? null : { value: id, label: `${nome} (${codigo})` };
  return (
    <>
      <SelectField
        label="Transferir para"
        placeholder="Selecione o destinatário"
        emptyText="Nenhum vendedor encontrado."
        query={people}
        toOption={toOption}
        value={draft.recipientId}
        onChange={(id) => change({ recipientId: id as VendedorId | null })}
      />
      <MoneyField
        label={amountLabel}
        value={draft.amount}
        onChange={(amount) => change({ amount })}
        error={draft.amount !== null && fault}
      />
      <Textarea
        label="Descrição (opcional)"
        placeholder="Ex: Bonificação por atingir meta"
        rows={2}
        maxLength={300}
        value={draft.description}
        onChange={(event) => change({ description: event.currentTarget.value })}
      />
      {request && (
        <Alert color="blue">
          {opening} <strong>{formatMoney(request.amount)}</strong> para <strong>{recipient!.nome}</strong>.
          Seu novo saldo será <strong>{formatMoney(balanceAfter)}</strong>.
        </Alert>
      )}
    </>
  );
}
