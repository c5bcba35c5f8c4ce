import { TimeInput } from '@mantine/dates';
import { useClientes } from '@/customers/portfolio/data/clientes';
import type { Cliente } from '@/customers/portfolio/rules/customer';
import { customerNameOf } from '@/customers/rules/customerNameOf';
import { useMarkChanged } from '@/kit/dialogs/formChanges';
import { DateField } from '@/kit/fields/DateField';
import { SelectField } from '@/kit/pickers/SelectField';
import type { DayKey } from '@/shared/dates';
import { joinFilled } from '@/shared/text';

export type VisitValues = {
  clienteId: string | null;
  day: DayKey;
  /** "HH:MM", or empty. */
  hour: string;
};

type Props = {
  values: VisitValues;
  onChange: (changes: Partial<VisitValues>) => void;
  /** Names the customer of a stored visit until the list has come. */
  clienteNome?: string;
};

const toOption = (cliente: Cliente) => ({
  value: cliente.id,
  label: customerNameOf(cliente),
  description: joinFilled([cliente.endereco, cliente.cidade], ', '),
  keywords: joinFilled([cliente.codigo, cliente.razao_social], ' '),
});

/** Whom to visit, on which day and at what time. */
export function VisitFields({ values, onChange, clienteNome }: Props) {
  const markChanged = useMarkChanged();
  return (
    <>
      <SelectField
        label="Cliente"
        required
        placeholder="Buscar cliente por nome..."
        query={useClientes()}
        toOption={toOption}
        value={values.clienteId}
        valueLabel={clienteNome}
        onChange={(clienteId) => onChange({ clienteId })}
        emptyText="Nenhum cliente encontrado"
      />
      <DateField label="Data" required value={values.day} onChange={(day) => day && onChange({ day })} />
      <TimeInput
        label="Horário"
        value={values.hour}
        onChange={(event) => {
          markChanged();
          onChange({ hour: event.currentTarget.value });
        }}
      />
    </>
  );
}

/** The code that a visit keeps of its customer. A closed dialog reads no customers. */
export function useCodeOf(isOpen: boolean) {
  const { data } = useClientes('', isOpen);
  return (clienteId: string) => data?.find(({ id }) => id === clienteId)?.codigo ?? null;
}
