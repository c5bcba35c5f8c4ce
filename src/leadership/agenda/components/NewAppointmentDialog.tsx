/*
 * Asks for the details of a new appointment and inserts it for the current leader on the day the
 * caller passes in. The chosen type steers the form: its two flags decide whether a seller and a
 * customer are asked for, and the same flags are checked again on submit. What was typed lives in
 * one state object that outlasts closing the dialog and is reset after a successful creation.
 */
import { Group, Textarea } from '@mantine/core';
import { TimeInput } from '@mantine/dates';
import { useState } from 'react';
import { findCustomers } from '@/catalog/data/customerOptions';
import { closeWhenDone } from '@/kit/dialogs/closeWhenDone';
import type { DialogState } from '@/kit/dialogs/dialogState';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import type { PickerOption } from '@/kit/pickers/pickerOptions';
import { SelectField } from '@/kit/pickers/SelectField';
import { useCurrentLeader, useLeadershipTeam } from '@/leadership/frame/data/leader';
import type { DayKey } from '@/shared/dates';
import { newId, type VendedorId } from '@/shared/ids';
import { notice } from '@/shared/notices';
import { joinFilled } from '@/shared/text';
import { useCreateCompromisso, useTiposCompromisso } from '../data/appointments';
import { appointmentFault } from '../rules/appointment';

/**
 * Starting values and, through typeof, the shape of the form state. The reset after creating goes
 * back to this same object, so it must not be mutated.
 */
const empty = {
  typeId: null as string | null,
  sellerId: null as VendedorId | null,
  /** With its name, which the search only knows while the dialog is open. */
  customer: null as PickerOption | null,
  start: '09:00',
  end: '10:00',
  notes: '',
};

/**
 * Turns found customers into picker options. One named Padaria Sol with code 120 is labelled
 * "Padaria Sol (120)"; without a code the brackets are left out too.
 */
const searchCustomers = async (text: string) =>
  (await findCustomers(text)).map(({ id, nome, codigo }) => ({
    value: id,
    label: joinFilled([nome, codigo && `(${codigo})`], ' '),
  }));

export function NewAppointmentDialog({ open, onOpenChange, day }: DialogState & { day: DayKey }) {
  const { vendedorId } = useCurrentLeader();
  const team = useLeadershipTeam();
  const types = useTiposCompromisso();
  const create = useCreateCompromisso();
  const [form, setForm] = useState(empty);
  // The id is drawn here and not at submit, so a second try after a failed write carries the same
  // id and can't pass for another appointment.
  const [appointmentId, setAppointmentId] = useState(newId);
  // Merges into the latest state, so a field that isn't named keeps its value.
  const change = (changes: Partial<typeof empty>) => setForm((before) => ({ ...before, ...changes }));
  const customerId = form.customer?.value ?? null;
  // Null until the types have loaded, and also when the chosen type is no longer in the list. The
  // seller and customer fields are then hidden and submit asks for a type.
  const type = types.data?.find(({ id }) => id === form.typeId) ?? null;

  function submit() {
    // Without a leader there is nobody to own the row, so this comes before the form is checked.
    if (!vendedorId) {
      notice.error(
        'Você precisa estar vinculado à estrutura comercial ou selecionar um líder para visualizar',
      );
      return;
    }
    // A missing type is reported as a fault, which is what allows type! further down.
    const fault = appointmentFault({
      type,
      sellerId: form.sellerId,
      customerId,
    });
    if (fault) {
      notice.error(fault);
      return;
    }
    // A cleared time or note is an empty string in the form and goes out as null. The status must
    // be 'programada', since starting and deleting an appointment both look for that value.
    const row = {
      id: appointmentId,
      supervisor_id: vendedorId,
      tipo_compromisso_id: type!.id,
      vendedor_id: form.sellerId,
      cliente_id: customerId,
      data_programada: day,
      hora_inicio: form.start || null,
      hora_fim: form.end || null,
      status: 'programada',
      observacoes: form.notes || null,
    };
    // The new id belongs with the reset: without it the next appointment would be sent under the
    // id of the one just created.
    return closeWhenDone(create.mutateAsync(row), () => {
      onOpenChange(false);
      setForm(empty);
      setAppointmentId(newId());
    });
  }

  return (
    <FormDialog
      opened={open}
      onClose={() => onOpenChange(false)}
      title="Novo Compromisso"
      submitLabel="Criar"
      // What was typed stays for the next opening.
      changed={false}
      onSubmit={submit}
    >
      <SelectField
        label="Tipo de Compromisso"
        required
        placeholder="Selecione..."
        query={types}
        toOption={({ id, descricao }) => ({ value: id, label: descricao })}
        value={form.typeId}
        onChange={(typeId) => change({ typeId })}
      />
      {type?.requer_vendedor && (
        <SelectField
          label="Vendedor"
          required
          placeholder="Selecione..."
          query={{ ...team.query, data: team.query.data?.equipe }}
          toOption={({ id, vendedor }) => ({ value: id, label: `${vendedor.nome} (${vendedor.codigo})` })}
          value={form.sellerId}
          onChange={(id) => change({ sellerId: id as VendedorId | null })}
        />
      )}
      {type?.requer_cliente && (
        <SelectField
          label="Cliente"
          required
          placeholder="Selecione o cliente..."
          emptyText="Nenhum cliente encontrado"
          search={searchCustomers}
          value={customerId}
          valueLabel={form.customer?.label}
          onChange={(_, customer) => change({ customer })}
        />
      )}
      <Group grow>
        <TimeInput
          label="Hora Início"
          value={form.start}
          onChange={(event) => change({ start: event.currentTarget.value })}
        />
        <TimeInput
          label="Hora Fim"
          value={form.end}
          onChange={(event) => change({ end: event.currentTarget.value })}
        />
      </Group>
      <Textarea
        label="Observações"
        placeholder="Observações opcionais..."
        rows={3}
        value={form.notes}
        onChange={(event) => change({ notes: event.currentTarget.value })}
      />
    </FormDialog>
  );
}
