/*
 * Two dialogs ask for one salesperson and differ only in wording and in the write that follows:
 * one links the customer, the other moves it. Both hand their open state and the customer's name
 * through to a shared inner dialog, which holds the choice itself. On submit the chosen id travels
 * back through onChoose, where the wrapper adds its clienteId and starts the mutation.
 */
import { Text } from '@mantine/core';
import { useState } from 'react';
import { useAllVendedores } from '@/access/data/vendedores';
import { closeWhenDone } from '@/kit/dialogs/closeWhenDone';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { useOnOpen } from '@/kit/dialogs/useOnOpen';
import { SelectField } from '@/kit/pickers/SelectField';
import { asVendedorId, type VendedorId } from '@/shared/ids';
import { useRealocarCliente, useVincularClienteVendedor } from '../data/linkWrites';

type Props = {
  open: boolean;
  onOpenChange: (open: boolean) => void;
  clienteId: string;
  clienteNome: string;
};

export function VincularClienteVendedorDialog({ clienteId, ...props }: Props) {
  const link = useVincularClienteVendedor();
  return (
    <ChooseVendedorDialog
      {...props}
      title="Vincular a Vendedor"
      text="O cliente passa a fazer parte da carteira do vendedor escolhido."
      submitLabel="Vincular"
      onChoose={(vendedorId) => link.mutateAsync({ clienteId, vendedorId })}
    />
  );
}

export function RealocarClienteDialog({ clienteId, ...props }: Props) {
  const move = useRealocarCliente();
  return (
    <ChooseVendedorDialog
      {...props}
      title="Realocar Cliente"
      text="O cliente sai de todas as carteiras atuais e fica somente com o vendedor escolhido."
      submitLabel="Realocar"
      onChoose={(novoVendedorId) => move.mutateAsync({ clienteId, novoVendedorId })}
    />
  );
}

/**
 * The customer's id stays in the wrappers' closures, so the shared dialog cannot write on its own;
 * it only awaits the promise that onChoose returns.
 */
type ChooseProps = Omit<Props, 'clienteId'> & {
  title: string;
  text: string;
  submitLabel: string;
  onChoose: (vendedorId: VendedorId) => Promise<unknown>;
};

function ChooseVendedorDialog({
  open,
  onOpenChange,
  clienteNome,
  title,
  text,
  submitLabel,
  onChoose,
}: ChooseProps) {
  const [vendedorId, setVendedorId] = useState<string | null>(null);
  // Only an ativo of exactly false turns a row into null in toOption below; a salesperson whose
  // ativo is null or undefined still becomes an option.
  const vendedores = useAllVendedores();
  const [isMissing, setIsMissing] = useState(false);
  // The choice outlives a closing while the component stays mounted, so a new opening clears it;
  // otherwise the salesperson picked last time would still be selected.
  useOnOpen(open, () => {
    setVendedorId(null);
    setIsMissing(false);
  });
  const close = () => onOpenChange(false);

  function submit() {
    // Submitting with nothing chosen sets the flag and calls no write. The field shows its error
    // only while the choice is also empty, so picking someone hides it without touching the flag.
    setIsMissing(!vendedorId);
    if (vendedorId) return closeWhenDone(onChoose(asVendedorId(vendedorId)), close);
  }

  return (
    <FormDialog
      opened={open}
      onClose={close}
      title={title}
      submitLabel={submitLabel}
      onSubmit={submit}
      changed={false}
      size="sm"
    >
      <div>
        <strong>{clienteNome}</strong>
        <Text size="sm" c="dimmed">
          {text}
        </Text>
      </div>
      <SelectField
        label="Vendedor"
        placeholder="Selecione o vendedor"
        query={vendedores}
        toOption={({ id, nome, codigo, ativo }) =>
          ativo === false ? null : { value: id, label: nome, description: codigo }
        }
        error={isMissing && !vendedorId && 'Escolha um vendedor'}
        value={vendedorId}
        onChange={setVendedorId}
      />
    </FormDialog>
  );
}
