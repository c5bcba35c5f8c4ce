/*
 * Edits a customer's coordinates, visit frequency and preferred days, and saves only what differs
 * from the loaded row. The form copies the row into `values` and keeps the row itself in `loaded`;
 * both are set together, at mount and on opening. `submit` compares the two through
 * `changedColumns` and sends the result with the customer's id.
 */
import { Checkbox, Group, SimpleGrid } from '@mantine/core';
import { useState } from 'react';
import { customerNameOf } from '@/customers/rules/customerNameOf';
import { closeWhenDone } from '@/kit/dialogs/closeWhenDone';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { useOnOpen } from '@/kit/dialogs/useOnOpen';
import { CoordinateField } from '@/kit/fields/CoordinateField';
import { SelectField } from '@/kit/pickers/SelectField';
import { changedColumns } from '@/shared/changedColumns';
import { type ClienteComAgenda, useSaveClienteAgenda } from '../data/clienteAgenda';
import { diasAtendimentoOpcoes, frequenciaOpcoes, inicioDaFrequencia } from '../rules/schedule';

type Props = {
  open: boolean;
  onOpenChange: (open: boolean) => void;
  cliente: ClienteComAgenda | null;
};

/** Where a customer is, and on which days and how often it is visited. */
export function ClienteAgendaDialog({ open, onOpenChange, cliente }: Props) {
  // The key gives each customer a form state of its own. Without it, a customer swapped while the
  // dialog is open would appear with the values typed for the one before.
  return cliente && <AgendaForm key={cliente.id} open={open} onOpenChange={onOpenChange} cliente={cliente} />;
}

/**
 * Turns a row into form values: missing days become an empty array for the checkbox group, and an
 * empty text becomes null, the form's own sign for nothing chosen.
 */
const valuesOf = (cliente: ClienteComAgenda) => ({
  latitude: cliente.latitude,
  longitude: cliente.longitude,
  dias_atendimento: cliente.dias_atendimento ?? [],
  frequencia_atendimento: cliente.frequencia_atendimento || null,
  quinzena_inicio: cliente.quinzena_inicio || null,
});

function AgendaForm({ open, onOpenChange, cliente }: Props & { cliente: ClienteComAgenda }) {
  const [values, setValues] = useState(() => valuesOf(cliente));
  // The row as it was when the form was filled. Comparing with the `cliente` prop instead would go
  // wrong if the row were refreshed while the dialog is open: a change made elsewhere would look
  // like one typed here and be written back.
  const [loaded, setLoaded] = useState(cliente);
  const save = useSaveClienteAgenda();
  // State outlives closing, so each opening starts again from the current row and drops what was
  // typed and not saved.
  useOnOpen(open, () => {
    setValues(valuesOf(cliente));
    setLoaded(cliente);
  });
  const set = (changes: Partial<typeof values>) => setValues((before) => ({ ...before, ...changes }));
  const { latitude, longitude, dias_atendimento: days, frequencia_atendimento, quinzena_inicio } = values;
  // Falsy when the frequency has no start to choose. It decides both whether the second select
  // appears and whether `quinzena_inicio` is kept on saving.
  const inicio = inicioDaFrequencia(frequencia_atendimento);
  const close = () => onOpenChange(false);

  function submit() {
    // Brings the values back to column form before comparing: an empty list of days becomes null,
    // and so does a start that the frequency has no use for.
    const columns = changedColumns(loaded, {
      latitude,
      longitude,
      dias_atendimento: days.length > 0 ? days : null,
      frequencia_atendimento,
      quinzena_inicio: inicio ? quinzena_inicio : null,
    });
    // With nothing changed the dialog closes without a request.
    if (Object.keys(columns).length === 0) return close();
    return closeWhenDone(save.mutateAsync({ id: cliente.id, ...columns }), close);
  }

  // Submitting is blocked while a coordinate is NaN; null passes, so a customer without
  // coordinates can still be saved. Choosing another frequency clears `quinzena_inicio`, because
  // the choices for it depend on the frequency.
  return (
    <FormDialog
      opened={open}
      onClose={close}
      title={`Editar – ${customerNameOf(cliente)}`}
      onSubmit={submit}
      submitDisabled={Number.isNaN(latitude) || Number.isNaN(longitude)}
    >
      <SimpleGrid cols={2}>
        <CoordinateField
          label="Latitude"
          placeholder="-27.5954"
          most={90}
          value={latitude}
          onChange={(value) => set({ latitude: value })}
        />
        <CoordinateField
          label="Longitude"
          placeholder="-48.5480"
          most={180}
          value={longitude}
          onChange={(value) => set({ longitude: value })}
        />
      </SimpleGrid>
      <SelectField
        label="Frequência de Atendimento"
        placeholder="Selecione..."
        options={frequenciaOpcoes}
        value={frequencia_atendimento}
        onChange={(value) => set({ frequencia_atendimento: value, quinzena_inicio: null })}
      />
      {inicio && (
        <SelectField
          label={inicio.label}
          placeholder="Selecione..."
          options={[...inicio.options]}
          value={quinzena_inicio}
          onChange={(value) => set({ quinzena_inicio: value })}
        />
      )}
      <Checkbox.Group
        label="Dias Preferenciais de Atendimento"
        value={days}
        onChange={(value) => set({ dias_atendimento: value })}
      >
        <Group mt="xs">
          {diasAtendimentoOpcoes.map(({ value, label }) => (
            <Checkbox key={value} value={value} label={label} />
          ))}
        </Group>
      </Checkbox.Group>
    </FormDialog>
  );
}
