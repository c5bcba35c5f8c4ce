/*
 * Collects a new contact, with an optional link to an existing or new company, and creates it. The
 * fields live in one form object that is reset on opening and changed through small partial
 * updates. On submit the required fields are checked first, then the contact is written, and after
 * success the caller gets its id and the dialog closes.
 */
import { Radio, Stack, TextInput } from '@mantine/core';
import { useState } from 'react';
import type { DialogState } from '@/kit/dialogs/dialogState';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { useOnOpen } from '@/kit/dialogs/useOnOpen';
import { SelectField } from '@/kit/pickers/SelectField';
import { notice } from '@/shared/notices';
import { SharedNumber } from '../../components/SharedNumber';
import { accountOption, useCrmAccounts } from '../../data/catalogs';
import { type NewContact, useCreatePipelineContact } from '../data/dealWrites';

/**
 * The id is left out because nobody types it; submit adds it to the form.
 */
type Form = Omit<NewContact, 'id'>;
const defaults: Form = {
  name: '',
  phone: '',
  email: '',
  cargo: '',
  link: 'none',
  account_id: null,
  company_name: '',
};

/** A person met while a deal is being written down. */
export function NewContactDialog({
  open,
  onOpenChange,
  onCreated,
}: DialogState & { onCreated: (id: string) => void }) {
  const [form, setForm] = useState(defaults);
  const accounts = useCrmAccounts();
  const create = useCreatePipelineContact();
  // The id is known before the write, so the create call and onCreated use the same one and
  // nothing has to be read from the answer.
  const id = useOnOpen(open, () => setForm(defaults));
  // Merges into the latest state, not the rendered one, so two changes in quick succession do not
  // undo each other.
  const change = (changes: Partial<Form>) => setForm((before) => ({ ...before, ...changes }));
  const close = () => onOpenChange(false);

  // A missing field ends in a notice and leaves the form open. The phone is required in any case,
  // the company name when a new account is to be created; spaces alone count as missing.
  function submit() {
    if (!form.phone.trim()) return notice.error('Telefone é obrigatório');
    if (form.link === 'new' && !form.company_name.trim())
      return notice.error('Nome da empresa é obrigatório ao criar nova conta');
    // The failure handler is the second argument of then, not a catch after it: it absorbs a
    // failed write, but not an error thrown by onCreated. After a failure the dialog stays open
    // with what was typed.
    return create.mutateAsync({ ...form, id }).then(
      () => {
        onCreated(id);
        close();
      },
      // Its notice has told it.
      () => {},
    );
  }

  // Binds a text input to the form field of that name. Listing the names keeps link and account_id
  // out, which are set by the radio group and the picker.
  const text = (name: 'name' | 'phone' | 'email' | 'cargo' | 'company_name') => ({
    value: form[name],
    onChange: ({ currentTarget }: { currentTarget: { value: string } }) =>
      change({ [name]: currentTarget.value }),
  });

  // Choosing another kind of link clears both account_id and company_name. Someone who picks an
  // account and then switches to "new" therefore does not send the earlier account along with the
  // new company name.
  return (
    <FormDialog
      opened={open}
      onClose={close}
      title="Novo Contato CRM"
      submitLabel={create.isPending ? 'Criando...' : 'Criar Contato'}
      onSubmit={submit}
    >
      <TextInput label="Nome" placeholder="Nome do contato" {...text('name')} />
      <TextInput label="Telefone" placeholder="(11) 99999-9999" required type="tel" {...text('phone')} />
      <SharedNumber phone={form.phone} />
      <TextInput label="E-mail" placeholder="nome@empresa.com.br" type="email" {...text('email')} />
      <TextInput label="Cargo" placeholder="Cargo" {...text('cargo')} />
      <Radio.Group
        label="Conta/Empresa"
        value={form.link}
        onChange={(link) => change({ link: link as Form['link'], account_id: null, company_name: '' })}
      >
        <Stack gap="sm" mt="xs">
          <Radio value="existing" label="Vincular a conta existente" />
          <Radio value="new" label="Criar nova conta" />
          <Radio value="none" label="Sem vínculo com conta" />
        </Stack>
      </Radio.Group>
      {form.link === 'existing' && (
        <SelectField
          label="Conta"
          query={accounts}
          toOption={accountOption}
          value={form.account_id}
          onChange={(account_id) => change({ account_id })}
          placeholder="Buscar conta..."
          emptyText="Nenhuma conta encontrada."
        />
      )}
      {form.link === 'new' && (
        <TextInput
          label="Nome da empresa"
          placeholder="Nome da empresa (razão social)"
          required
          {...text('company_name')}
        />
      )}
    </FormDialog>
  );
}
