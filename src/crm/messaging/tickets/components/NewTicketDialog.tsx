/*
 * Collects a new ticket's fields and creates it. The form lives in this component's state, so it
 * lasts as long as the component stays mounted, whether the dialog is open or not. Submitting
 * hands the form and an id to useCreateCrmTicket, and the follow-up given to closeWhenDone puts
 * the defaults back and closes.
 */
import { Textarea, TextInput } from '@mantine/core';
import { useState } from 'react';
import { closeWhenDone } from '@/kit/dialogs/closeWhenDone';
import type { DialogState } from '@/kit/dialogs/dialogState';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { useOnOpen } from '@/kit/dialogs/useOnOpen';
import { SelectField } from '@/kit/pickers/SelectField';
import { accountOption, useCrmAccounts } from '../../../core/data/catalogs';
import { useCreateCrmTicket } from '../data/tickets';
import { ticketDefaults, ticketKinds, ticketPriorities } from '../rules/tickets';

/** What was typed waits here while the dialog is closed. */
export function NewTicketDialog({ open, onOpenChange }: DialogState) {
  // The shared defaults are not changed in place: each change makes a new object, so they can be
  // put back after a ticket is created.
  const [form, setForm] = useState(ticketDefaults);
  const accounts = useCrmAccounts();
  const create = useCreateCrmTicket();
  // Gives the id that goes into the insert. The callback is empty because opening must not reset
  // the form.
  const id = useOnOpen(open, () => {});
  // Merges into the latest form, not the one of this render, so two changes in one go both count.
  const change = (changes: Partial<typeof ticketDefaults>) =>
    setForm((before) => ({ ...before, ...changes }));
  const close = () => onOpenChange(false);
  return (
    <FormDialog
      opened={open}
      onClose={close}
      title="Novo Ticket"
      submitLabel={create.isPending ? 'Criando...' : 'Criar Ticket'}
      submitDisabled={!form.titulo}
      changed={false}
      onSubmit={() =>
        closeWhenDone(create.mutateAsync({ ...form, id }), () => {
          // Closing alone does not empty the form; this is the one place that does.
          setForm(ticketDefaults);
          close();
        })
      }
    >
      <TextInput
        label="Título"
        withAsterisk
        value={form.titulo}
        onChange={({ currentTarget }) => change({ titulo: currentTarget.value })}
      />
      <SelectField
        label="Tipo"
        options={ticketKinds}
        value={form.tipo}
        onChange={(tipo) => change({ tipo: tipo ?? form.tipo })}
      />
      <SelectField
        label="Prioridade"
        options={ticketPriorities}
        value={form.prioridade}
        onChange={(prioridade) => change({ prioridade: prioridade ?? form.prioridade })}
      />
      <SelectField
        label="Conta"
        query={accounts}
        toOption={accountOption}
        value={form.account_id}
        onChange={(account_id) => change({ account_id })}
        placeholder="Selecione uma conta"
        clearable
      />
      <Textarea
        label="Descrição"
        autosize
        minRows={4}
        value={form.descricao}
        onChange={({ currentTarget }) => change({ descricao: currentTarget.value })}
      />
    </FormDialog>
  );
}
