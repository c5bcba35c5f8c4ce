/*
 * Shows one dialog for registering a customer and for editing one, and keeps the whole draft in a
 * single form state. Fields, chips and lookup buttons all report through change, which updates the
 * draft and its errors together. On submit the draft is checked first; only without errors does
 * save run, as one insert for a new customer or as an update followed by the custom fields for a
 * known one. Beside this, the typed document is compared with those of other customers, which
 * raises a doubt at the field but does not block saving.
 */
import { Stack, Text, Title } from '@mantine/core';
import { useDebouncedValue } from '@mantine/hooks';
import { type ReactNode, useState } from 'react';
import { type ClienteForm, emptyClienteForm } from '@/customers/rules/clienteInput';
import { serviceDays } from '@/customers/scheduling/rules/schedule';
import { closeWhenDone } from '@/kit/dialogs/closeWhenDone';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { useMarkChanged } from '@/kit/dialogs/formChanges';
import { useOnOpen } from '@/kit/dialogs/useOnOpen';
import { FilterChips } from '@/kit/fields/FilterChips';
import { RecordFields } from '@/kit/records/RecordFields';
import { newId } from '@/shared/ids';
import { notice } from '@/shared/notices';
import { errorsAfterChange, type RecordField, takenFieldErrors } from '@/shared/recordForm';
import { ClienteCustomFieldsSection } from '../../customFields/components/ClienteCustomFieldsSection';
import { useCustomFields, useSaveCustomFieldValues } from '../../customFields/data/customFields';
import { type CustomFieldValues, customFieldValuesToCampos } from '../../customFields/rules/customField';
import type { Cliente } from '../../portfolio/rules/customer';
import { useDocumentOwner } from '../data/documentOwner';
import { proposeClienteCodigo, useCreateCliente, useUpdateCliente } from '../data/saveCliente';
import {
  addressFields,
  changeClienteForm,
  clienteFormErrors,
  clienteToForm,
  contactFields,
  creditFields,
  documentDoubt,
  type FormErrors,
  identityFields,
  positionFields,
  scheduleFields,
} from '../rules/clienteForm';
import styles from './ClienteFormDialog.module.css';
import { CepLookup, CnpjLookup, type LookupProps, MapLink, PositionLookup } from './ClienteLookups';
import { CommercialTerms, CustomerType } from './CommercialTerms';

/**
 * Each keystroke starts the wait again, so the owner is looked up once per pause and not once per
 * digit.
 */
const DOCUMENT_SETTLES_MS = 700;

type Props = {
  open: boolean;
  onOpenChange: (open: boolean) => void;
  /** Absent for a new customer. */
  cliente?: Cliente;
};

export function ClienteFormDialog({ open, onOpenChange, cliente }: Props) {
  const [form, setForm] = useState(emptyClienteForm);
  const [errors, setErrors] = useState<FormErrors>({});
  // Holds just the custom fields touched since the dialog opened, by id. What the customer already
  // had goes to the section separately, as its stored values.
  const [customValues, setCustomValues] = useState<CustomFieldValues>({});
  /** What the form began with, or what it has saved since. */
  const [stored, setStored] = useState(cliente);
  // Made at opening and not in save, so that a second attempt after a failure sends the same id
  // and cannot register the customer twice.
  const [newClienteId, setNewClienteId] = useState('');
  const { data: customFields = [] } = useCustomFields('cliente');
  const create = useCreateCliente();
  const update = useUpdateCliente();
  const saveCustom = useSaveCustomFieldValues('cliente');

  // The initial values of useState count only at the first mount. Without this reset, the dialog
  // would open for one customer with the draft, errors and custom values of the one before.
  useOnOpen(open, () => {
    setErrors({});
    setCustomValues({});
    setStored(cliente);
    setNewClienteId(newId());
    setForm(cliente ? clienteToForm(cliente) : emptyClienteForm);
    if (cliente) return;
    // Needs no catch: proposeClienteCodigo handles its own failures and then answers with the code
    // that follows an empty list. The form is usable meanwhile, with its code still blank.
    void proposeClienteCodigo().then((codigo) =>
      // Somebody may have typed faster than the answer came.
      setForm((before) => (before.codigo ? before : { ...before, codigo })),
    );
  });

  // Both setters start from the previous state, so a lookup that answers while somebody types does
  // not bring back an older draft.
  const change = (changes: Partial<ClienteForm>) => {
    setForm((before) => changeClienteForm(before, changes));
    setErrors((before) => errorsAfterChange(before, changes));
  };
  const close = () => onOpenChange(false);

  async function save() {
    // A new customer takes its custom fields along in the same insert. A known one needs two
    // writes, the row first and the custom values after it.
    if (!stored) {
      const camposCustom = customFieldValuesToCampos(customFields, customValues);
      return create.mutateAsync({ id: newClienteId, input: form, camposCustom });
    }
    // Remembered before the second write starts. If the custom values then fail, the next attempt
    // compares the draft with the row as saved, finds no column changed and goes straight on to
    // the custom values.
    setStored(await update.mutateAsync({ cliente: stored, input: form }));
    await saveCustom.mutateAsync({ id: stored.id, fields: customFields, values: customValues });
  }

  // The errors found replace the old ones even when there are none, which clears the marks of an
  // earlier attempt. A refusal that comes only with the save is turned into field errors too, with
  // the code as the one field named for it.
  function submit() {
    const found = clienteFormErrors(form);
    setErrors(found);
    if (Object.keys(found).length === 0) {
      return closeWhenDone(save(), close, (error) => setErrors(takenFieldErrors(error, ['codigo'])));
    }
    notice.error('Revise os campos do cadastro antes de salvar');
  }

  // While it is being typed, every document lacks digits.
  const [settledDocument] = useDebouncedValue(form.cnpj_cpf, DOCUMENT_SETTLES_MS);
  // The own id keeps a customer from being reported as the double of itself: the stored one when
  // editing, the prepared one when the new row already shows up in the list while the dialog is
  // still open.
  const owner = useDocumentOwner(open ? settledDocument : '', stored?.id ?? newClienteId);
  // The settled text lags behind the typed one. As long as they differ, a doubt would speak of a
  // document that is no longer in the field.
  const doubt = settledDocument === form.cnpj_cpf ? documentDoubt(settledDocument, owner) : null;

  const state = { form, change };
  const inside = { cnpj_cpf: <CnpjLookup {...state} />, cep: <CepLookup {...state} /> };
  // Errors are spread after the doubt, so a cnpj_cpf error found on submit takes its place at the
  // field.
  const fields = (rows: readonly RecordField<ClienteForm>[]) => (
    <RecordFields
      fields={rows}
      values={form}
      errors={{ cnpj_cpf: doubt ?? undefined, ...errors }}
      onChange={change}
      inside={inside}
    />
  );

  return (
    <FormDialog
      opened={open}
      onClose={close}
      title={cliente ? 'Editar Cliente' : 'Novo Cliente'}
      submitLabel={cliente ? 'Salvar' : 'Cadastrar'}
      onSubmit={submit}
      size="xl"
    >
      {fields(identityFields)}
      <CustomerType {...state} />
      <Part title="Configurações Comerciais Padrão">
        <CommercialTerms {...state} />
      </Part>
      <Part title="Atendimento">
        <ServiceDays {...state} />
        {fields(scheduleFields(form.frequencia_atendimento))}
      </Part>
      <Part title="Contato">{fields(contactFields)}</Part>
      <Part title="Endereço">
        {fields(addressFields)}
        <PositionLookup {...state} />
        {fields(positionFields)}
        <MapLink form={form} />
      </Part>
      <Part title="Crédito">{fields(creditFields)}</Part>
      <ClienteCustomFieldsSection
        stored={cliente?.campos_custom}
        values={customValues}
        onChange={(id, value) => setCustomValues((before) => ({ ...before, [id]: value }))}
      />
    </FormDialog>
  );
}

const Part = ({ title, children }: { title: string; children: ReactNode }) => (
  <Stack gap="md" component="section">
    <Title order={3} size="h4" mt="xs">
      {title}
    </Title>
    {children}
  </Stack>
);

const DAYS_LABEL = 'Dias Preferenciais de Atendimento';

function ServiceDays({ form, change }: LookupProps) {
  const markChanged = useMarkChanged();
  return (
    <Stack gap={6} className={styles.days}>
      <Text size="sm" fw={600}>
        {DAYS_LABEL}
      </Text>
      <FilterChips
        label={DAYS_LABEL}
        multiple
        options={serviceDays.map(({ code, label }) => ({ value: code as string, label }))}
        value={form.dias_atendimento}
        onChange={(dias_atendimento) => {
          // The form's change touches only the draft and its errors, so the chips have to report
          // the edit to the dialog themselves.
          markChanged();
          change({ dias_atendimento });
        }}
      />
    </Stack>
  );
}
