import { useState } from 'react';
import { closeWhenDone } from '@/kit/dialogs/closeWhenDone';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { useOnOpen } from '@/kit/dialogs/useOnOpen';
import { todayKey } from '@/shared/dates';
import { useReplanRoteiroVisita } from '../data/roteiroWrites';
import type { VisitaRoteiro } from '../rules/visita';
import { useCodeOf, VisitFields, type VisitValues } from './VisitFields';

type Props = { visita: VisitaRoteiro | null; open: boolean; onOpenChange: (open: boolean) => void };

const valuesOf = (visita: VisitaRoteiro | null): VisitValues => ({
  clienteId: visita?.cliente_id ?? null,
  day: visita?.data_programada ?? todayKey(),
  hour: visita?.hora_programada?.slice(0, 5) ?? '',
});

/** Another customer, day or hour for a planned visit. */
export function EditarVisitaDialog({ visita, open, onOpenChange }: Props) {
  const [values, setValues] = useState(() => valuesOf(visita));
  const save = useReplanRoteiroVisita();
  const codeOf = useCodeOf(open);
  useOnOpen(open, () => setValues(valuesOf(visita)));
  const close = () => onOpenChange(false);

  function submit() {
    const { clienteId, day, hour } = values;
    if (!visita || !clienteId) return;
    const isOther = clienteId !== visita.cliente_id;
    const plan = {
      id: visita.id,
      data_programada: day,
      hora_programada: hour || null,
      ...(isOther && { cliente_id: clienteId, cliente_codigo: codeOf(clienteId) }),
    };
    return closeWhenDone(save.mutateAsync(plan), close);
  }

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
        onChange={(changes) => setValues((before) => ({ ...before, ...changes }))}
        clienteNome={values.clienteId === visita?.cliente_id ? visita?.cliente_nome : undefined}
      />
    </FormDialog>
  );
}
