/*
 * Plans a new visit from a dialog. The form's values and the visit's id live here as state,
 * `VisitFields` draws the values and hands back partial changes, and `submit` turns them into a
 * row for `create`. Opening the dialog starts both states over, so nothing typed earlier comes
 * back.
 */
import { useState } from 'react';
import { useCreateRoteiroVisita } from '@/customers/scheduling/data/scheduleVisit';
import { closeWhenDone } from '@/kit/dialogs/closeWhenDone';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { useOnOpen } from '@/kit/dialogs/useOnOpen';
import { type DayKey, todayKey } from '@/shared/dates';
import { newId } from '@/shared/ids';
import { useCodeOf, VisitFields, type VisitValues } from './VisitFields';

type Props = {
  /** The one that the route shows; nothing is planned for a day gone by. */
  shownDay: DayKey;
  open: boolean;
  onOpenChange: (open: boolean) => void;
};

const visitOn = (day: DayKey): VisitValues => {
  const today = todayKey();
  // A shown day of yesterday gives today, one of tomorrow stays tomorrow.
  return { clienteId: null, day: day > today ? day : today, hour: '' };
};

export function ProgramarVisitaDialog({ shownDay, open, onOpenChange }: Props) {
  const [values, setValues] = useState(() => visitOn(shownDay));
  const [id, setId] = useState('');
  const create = useCreateRoteiroVisita();
  const codeOf = useCodeOf(open);
  useOnOpen(open, () => {
    setValues(visitOn(shownDay));
    // Made at opening, not in `submit`: a second try from the same open dialog carries the same
    // id.
    setId(newId());
  });
  const close = () => onOpenChange(false);

  function submit() {
    const { clienteId, day, hour } = values;
    // The customer's code is looked up by this id, so it has to be there first.
    if (!clienteId) return;
    const visit = {
      id,
      cliente_id: clienteId,
      cliente_codigo: codeOf(clienteId),
      data_programada: day,
      hora_programada: hour || null,
    };
    return closeWhenDone(create.mutateAsync(visit), close);
  }

  return (
    <FormDialog
      opened={open}
      onClose={close}
      title="Programar Visita"
      submitLabel={create.isPending ? 'Salvando...' : 'Programar'}
      submitDisabled={values.clienteId === null}
      onSubmit={submit}
    >
      <VisitFields
        values={values}
        onChange={(changes) => setValues((before) => ({ ...before, ...changes }))}
      />
    </FormDialog>
  );
}
