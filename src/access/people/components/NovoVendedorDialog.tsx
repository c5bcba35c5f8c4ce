/*
 * Creates a salesperson from an empty form. Faults stay hidden until the first submit, which stops
 * while there are any. The form state lives in this component rather than in the dialog frame, so
 * it outlasts a closing and is emptied only after a successful creation.
 */
import { useState } from 'react';
import { useCreateVendedor, type VendedorFormData } from '@/access/data/vendedores';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import {
  documentFields,
  emptyVendedorForm,
  vendedorFormFaults,
  vendedorRecordOf,
} from '../rules/vendedorForm';
import { VendedorFormFields } from './VendedorFormFields';

/**
 * A new record has no stored documents that could be overwritten by mistake, so all document
 * fields are written, unlike when editing.
 */
const everyDocument = new Set(documentFields);

type Props = { open: boolean; onOpenChange: (open: boolean) => void };

export function NovoVendedorDialog({ open, onOpenChange }: Props) {
  const [form, setForm] = useState(emptyVendedorForm);
  const [isChecked, setIsChecked] = useState(false);
  const create = useCreateVendedor();
  const faults = vendedorFormFaults(form);

  function submit() {
    setIsChecked(true);
    if (Object.keys(faults).length > 0) return;
    create.mutate(vendedorRecordOf(form, everyDocument) as VendedorFormData, {
      onSuccess: () => {
        // Reset only on success: after a failed creation the dialog stays open with everything
        // typed, ready for another try.
        setForm(emptyVendedorForm);
        setIsChecked(false);
        onOpenChange(false);
      },
    });
  }

  return (
    <FormDialog
      opened={open}
      onClose={() => onOpenChange(false)}
      title="Novo Vendedor"
      size="lg"
      submitLabel={create.isPending ? 'Salvando...' : 'Criar Vendedor'}
      busy={create.isPending}
      // Closing keeps what was typed for the next opening.
      changed={false}
      onSubmit={submit}
    >
      <VendedorFormFields
        form={form}
        faults={isChecked ? faults : {}}
        onChange={(changes) => setForm((before) => ({ ...before, ...changes }))}
      />
    </FormDialog>
  );
}
