/*
 * Collects a customer and an email and creates the link between them. Submitting first looks the
 * address up among the active salespeople and asks for confirmation on a hit; only then does the
 * mutation run, with the dialog's closing handed over as the step for when it is done.
 */
import { TextInput } from '@mantine/core';
import { useState } from 'react';
import { findCustomers } from '@/catalog/data/customerOptions';
import { closeWhenDone } from '@/kit/dialogs/closeWhenDone';
import { confirmAction } from '@/kit/dialogs/confirmAction';
import type { DialogState } from '@/kit/dialogs/dialogState';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { useOnOpen } from '@/kit/dialogs/useOnOpen';
import { SelectField } from '@/kit/pickers/SelectField';
import { findColleague, useLinkClienteUsuario } from '../data/clientesUsuarios';

/**
 * The id is what gets stored as the choice; code and name only form the label, so code 120 and
 * name Padaria read "120 - Padaria".
 */
const searchCustomers = async (text: string) =>
  (await findCustomers(text)).map(({ id, nome, codigo, place }) => ({
    value: id,
    label: `${codigo} - ${nome}`,
    description: place,
  }));

/** Lets a registered login order for one of the customers. */
export function VincularClienteDialog({ open, onOpenChange }: DialogState) {
  const [clienteId, setClienteId] = useState<string | null>(null);
  const [email, setEmail] = useState('');
  const link = useLinkClienteUsuario();
  // The parent keeps this component mounted while it is closed, so the last customer and email
  // would still be there without this reset.
  useOnOpen(open, () => {
    setClienteId(null);
    setEmail('');
  });

  async function submit() {
    // If it can't be told, the link fails by itself or does no harm.
    const colleague = await findColleague(email).catch(() => null);
    // No colleague found, or a failed lookup, counts as consent without a question.
    const isMeant =
      !colleague ||
      (await confirmAction({
        title: `${colleague} é da sua equipe`,
        message: 'Com o vínculo, esta pessoa passa a entrar no portal do cliente. Vincular mesmo assim?',
        confirmLabel: 'Vincular',
      }));
    // The assertion on clienteId rests on submitDisabled, which blocks the form while no customer
    // is chosen.
    if (isMeant)
      await closeWhenDone(link.mutateAsync({ clienteId: clienteId!, email }), () => onOpenChange(false));
  }

  return (
    <FormDialog
      opened={open}
      onClose={() => onOpenChange(false)}
      title="Vincular Usuário a Cliente"
      submitLabel="Vincular"
      submitDisabled={!clienteId || !email}
      onSubmit={submit}
    >
      <SelectField
        label="Cliente"
        placeholder="Pesquisar por nome, fantasia ou código..."
        emptyText="Nenhum cliente encontrado"
        value={clienteId}
        onChange={setClienteId}
        search={searchCustomers}
      />
      <TextInput
        label="Email do Usuário"
        description="O usuário deve estar cadastrado no sistema."
        placeholder="compras@cliente.com.br"
        type="email"
        value={email}
        onChange={(event) => setEmail(event.currentTarget.value)}
      />
    </FormDialog>
  );
}
