/*
 * Edits one salesperson and sends only the columns that changed. The form starts from the record
 * in the list, while documents and pay are fetched separately once the dialog opens and are merged
 * in on arrival. On submit the values seen are compared with the values in the form, and the
 * dialog closes after a successful save or when nothing changed.
 */
import { useEffect, useState } from 'react';
import { useUpdateVendedor, type Vendedor, type VendedorFormData } from '@/access/data/vendedores';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { useDialogForm } from '@/kit/records/useDialogForm';
import { changedColumns } from '@/shared/changedColumns';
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
  // Passing null while closed clears the fetched documents from this state, and the next opening
  // fetches them again.
  const { form, change, changedRecord } = useStoredVendedor(open ? vendedor : null);
  const update = useUpdateVendedor();
  const faults = vendedorFormFaults(form);

  function submit() {
    // Faults are computed on every render but shown only from the first attempt to save, so an
    // untouched form isn't full of errors.
    setIsChecked(true);
    if (!vendedor || Object.keys(faults).length > 0) return;
    const formData = changedRecord() as VendedorFormData;
    if (Object.keys(formData).length === 0) return onOpenChange(false);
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
  const [documents, setDocuments] = useState<Partial<VendedorForm>>({});
  // Documents are spread last, so what was fetched wins over the values derived from the list
  // record.
  const stored = vendedor ? { ...vendedorFormOf(vendedor), ...documents } : emptyVendedorForm;
  const { form, seen, change } = useDialogForm(vendedor !== null, stored);
  const [typed, setTyped] = useState<ReadonlySet<DocumentField>>(new Set());

  const id = vendedor?.id;
  useEffect(() => {
    setDocuments({});
    setTyped(new Set());
    if (!id) return;
    // Each run of the effect has its own flag. When the dialog closes or moves to another person,
    // the cleanup lowers it, and a late answer can't put one person's documents into another's
    // form.
    let isWanted = true;
    fetchDadosSensiveis(id).then(
      (found) => {
        if (!found || !isWanted) return;
        // Each document field gets a key even when its stored value is null, so "field in
        // documents" means that it arrived, not that it has a value.
        setDocuments(
          Object.fromEntries(
            documentFields.map((field) => [field, found[field] ?? emptyVendedorForm[field]]),
          ),
        );
      },
      // Without them the form still saves everything else.
      () => {},
    );
    return () => {
      isWanted = false;
    };
  }, [id]);

  return {
    form,
    change(changes: Partial<VendedorForm>) {
      change(changes);
      // Only document fields are remembered here; a change to nome leaves the set's content as it
      // was.
      setTyped((before) => new Set([...before, ...documentFields.filter((field) => field in changes)]));
    },
    /** A document that did not arrive counts as changed once it was typed. */
    changedRecord: () =>
      changedColumns(
        vendedorRecordOf(seen, new Set(documentFields.filter((field) => field in documents))),
        vendedorRecordOf(
          form,
          new Set(documentFields.filter((field) => field in documents || typed.has(field))),
        ),
      ),
  };
}
