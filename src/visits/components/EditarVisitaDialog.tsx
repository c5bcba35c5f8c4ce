/*
 * Moves a planned visit to another customer, day or hour. `useDialogForm` supplies the current
 * `values` and `seen`, the values they are compared with, and `columnsOf` brings both into column
 * form for `changedColumns`. Only the differing columns are saved, joined by the customer's code
 * when the customer is another one.
 */
import { closeWhenDone } from '@/kit/dialogs/closeWhenDone';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { useDialogForm } from '@/kit/records/useDialogForm';
import { changedColumns } from '@/shared/changedColumns';
import { todayKey } from '@/shared/dates';
import { useReplanRoteiroVisita } from '../data/roteiroWrites';
import type { VisitaRoteiro } from '../rules/visita';
import { useCodeOf, VisitFields, type VisitValues } from './VisitFields';

type Props = { visita: VisitaRoteiro | null; open: boolean; onOpenChange: (open: boolean) => void };

/**
 * Also answers without a visit, as the dialog calls it on each render: no customer, today and no
 * hour. A stored '14:30:00' is cut to '14:30'.
 */
const valuesOf = (visita: VisitaRoteiro | null): VisitValues => ({
  clienteId: visita?.cliente_id ?? null,
  day: visita?.data_programada ?? todayKey(),
  hour: visita?.hora_programada?.slice(0, 5) ?? '',
});

/**
 * Both sides of the comparison pass through here, so the seconds cut off above do not count as a
 * change. An emptied hour becomes null.
 */
const columnsOf = ({ clienteId, day, hour }: VisitValues) => ({
  cliente_id: clienteId ?? undefined,
  data_programada: day,
  hora_programada: hour || null,
});

const about = {
  fields: [
    { name: 'cliente_id', label: 'Cliente' },
    { name: 'data_programada', label: 'Data' },
    { name: 'hora_programada', label: 'Hora' },
  ],
};

/** Another customer, day or hour for a planned visit. */
export function EditarVisitaDialog({ visita, open, onOpenChange }: Props) {
  const { form: values, seen, change } = useDialogForm(open, valuesOf(visita));
  const save = useReplanRoteiroVisita();
  const codeOf = useCodeOf(open);
  const close = () => onOpenChange(false);

  function submit() {
    const { clienteId } = values;
    if (!visita || !clienteId) return;
    // Compares with `seen`, not with the `visita` prop, which may have been refreshed since.
    const changes = changedColumns(columnsOf(seen), columnsOf(values), about);
    if (Object.keys(changes).length === 0) return close();
    const isOther = clienteId !== seen.clienteId;
    // The code goes along only with another customer, so that id and code stay a pair. Otherwise
    // `isOther` is false, and spreading false adds nothing.
    const plan = { ...changes, ...(isOther && { cliente_codigo: codeOf(clienteId) }) };
    return closeWhenDone(save.mutateAsync({ ...plan, id: visita.id }), close);
  }

  // The visit's stored `cliente_nome` is handed on only while its own customer is chosen; beside
  // another one it would be the wrong name.
  return (
    <FormDialog
      opened={open}
      onClose={close}
      title="Editar Visita"
      submitLabel={save.isPending ? 'Salvando...' : 'Salvar'}
      submitDisabled={values.clienteId === null}
      onSubmit={submit}
    >
      <VisitFields
        values={values}
        onChange={change}
        clienteNome={values.clienteId === visita?.cliente_id ? visita?.cliente_nome : undefined}
      />
    </FormDialog>
  );
}
