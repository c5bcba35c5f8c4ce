import { useEffect, useRef, useState } from 'react';
import { useUpdateVendedor, type Vendedor, type VendedorFormData } from '@/access/data/vendedores';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { fetchDadosSensiveis } from '../data/dadosSensiveis';
import {
  type DocumentField,
  documentFields,
  emptyVendedorForm,
  type VendedorForm,
  vendedorFormFaults,
  vendedorFormOf,
  vendedorRecordOf,
} from '../rules/vendedorForm';
import { VendedorFormFields } from './VendedorFormFields';

type Props = { open: boolean; onOpenChange: (open: boolean) => void; vendedor: Vendedor | null };

export function EditarVendedorDialog({ open, onOpenChange, vendedor }: Props) {
  const [isChecked, setIsChecked] = useState(false);
  const { form, change, knownDocuments } = useStoredVendedor(open ? vendedor : null);
  const update = useUpdateVendedor();
  const faults = vendedorFormFaults(form);

  function submit() {
    setIsChecked(true);
    if (!vendedor || Object.keys(faults).length > 0) return;
    const formData = vendedorRecordOf(form, knownDocuments()) as VendedorFormData;
    update.mutate({ id: vendedor.id, formData }, { onSuccess: () => onOpenChange(false) });
  }

  return (
    <FormDialog
      opened={open && vendedor !== null}
      onClose={() => onOpenChange(false)}
      title="Editar Vendedor"
      size="lg"
      submitLabel={update.isPending ? 'Salvando...' : 'Salvar Alterações'}
      busy={update.isPending}
      onSubmit={submit}
    >
      <VendedorFormFields
        form={form}
        faults={isChecked ? faults : {}}
        onChange={change}
        ownId={vendedor?.id}
      />
    </FormDialog>
  );
}

/** The form of one salesperson. The documents arrive later, and never over something typed meanwhile. */
function useStoredVendedor(vendedor: Vendedor | null) {
  const [form, setForm] = useState(emptyVendedorForm);
  const known = useRef(new Set<DocumentField>());

  // Only at opening: a refreshed list must not write over what is being typed.
  // biome-ignore lint/correctness/useExhaustiveDependencies: see above
  useEffect(() => {
    if (!vendedor) return;
    setForm(vendedorFormOf(vendedor));
    known.current = new Set();
    let isWanted = true;
    fetchDadosSensiveis(vendedor.id).then(
      (documents) => {
        if (!documents || !isWanted) return;
        const arrived = documentFields.filter((field) => !known.current.has(field));
        for (const field of arrived) known.current.add(field);
        setForm((before) => ({
          ...before,
          ...Object.fromEntries(
            arrived.map((field) => [field, documents[field] ?? emptyVendedorForm[field]]),
          ),
        }));
      },
      // Without them the form still saves everything else.
      () => {},
    );
    return () => {
      isWanted = false;
    };
  }, [vendedor?.id]);

  function change(changes: Partial<VendedorForm>) {
    for (const field of documentFields) if (field in changes) known.current.add(field);
    setForm((before) => ({ ...before, ...changes }));
  }
  return { form, change, knownDocuments: () => known.current };
}
