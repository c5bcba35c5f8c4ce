/*
 * Shows a form dialog that asks for one customer to be passed to another salesperson. Local state
 * holds the chosen customer id, the target and the reason, while the customer record itself is
 * looked up in the loaded list at each render. The salesperson in that record goes into the
 * request as its origin. Submitting hands the request to the create write, and its promise goes to
 * closeWhenDone together with the callback that closes the dialog.
 */
import { Textarea } from '@mantine/core';
import { IconArrowRight } from '@tabler/icons-react';
import { useState } from 'react';
import { useAllVendedores } from '@/access/data/vendedores';
import { useClientes } from '@/customers/portfolio/data/clientes';
import { customerNameOf } from '@/customers/rules/customerNameOf';
import { closeWhenDone } from '@/kit/dialogs/closeWhenDone';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { useOnOpen } from '@/kit/dialogs/useOnOpen';
import parts from '@/kit/look/parts.module.css';
import { SelectField } from '@/kit/pickers/SelectField';
import type { VendedorId } from '@/shared/ids';
import { useCriarRezoneamento } from '../data/rezoneamentos';

type Props = { open: boolean; onOpenChange: (open: boolean) => void; preselectedClienteId?: string };

export function SolicitarRezoneamentoDialog({ open, onOpenChange, preselectedClienteId = '' }: Props) {
  const [clienteId, setClienteId] = useState<string | null>(null);
  const [destino, setDestino] = useState<VendedorId | null>(null);
  // Kept as typed and trimmed on submit. A reason of blanks alone trims to '', and spreading ''
  // adds no key, so the request then has no motivo at all.
  const [motivo, setMotivo] = useState('');
  const clientes = useClientes();
  const vendedores = useAllVendedores();
  const create = useCriarRezoneamento();
  // The callback clears what an earlier use left behind. The default '' for the preselected
  // customer becomes null, the select's value for no choice. The returned id becomes the id of the
  // request, by which useCriarRezoneamento tells it from other waiting requests.
  const id = useOnOpen(open, () => {
    setClienteId(preselectedClienteId || null);
    setDestino(null);
    setMotivo('');
  });
  // Undefined while the list loads or when the id is not in it. Submit is disabled then, and that
  // is what lets onSubmit rely on `cliente!`.
  const cliente = clientes.data?.find((one) => one.id === clienteId);
  // Gives undefined for null, an unknown id or a list still loading, so the places that use it
  // choose their own fallback: the option label drops the brackets, the current salesperson shows
  // as a dash.
  const nameOf = (seller: string | null | undefined) =>
    vendedores.data?.find((one) => one.id === seller)?.nome;

  return (
    <FormDialog
      opened={open}
      onClose={() => onOpenChange(false)}
      title="Solicitar Rezoneamento"
      submitLabel="Solicitar Transferência"
      submitDisabled={!cliente || !destino}
      onSubmit={() =>
        closeWhenDone(
          create.mutateAsync({
            id,
            cliente_id: cliente!.id,
            vendedor_origem_id: cliente!.vendedor_id as VendedorId | null,
            vendedor_destino_id: destino,
            ...(motivo.trim() && { motivo: motivo.trim() }),
          }),
          () => onOpenChange(false),
        )
      }
    >
      <p className={parts.quiet}>Transferir um cliente para outro vendedor</p>
      <SelectField
        label="Cliente"
        placeholder="Selecione o cliente"
        query={clientes}
        toOption={(one) => {
          const seller = nameOf(one.vendedor_id);
          return {
            value: one.id,
            label: seller ? `${customerNameOf(one)} (${seller})` : customerNameOf(one),
          };
        }}
        value={clienteId}
        onChange={(value) => {
          // The target goes with the customer: its options leave out whoever serves the chosen
          // customer, so a target picked for the previous one could be the present salesperson of
          // the next.
          setClienteId(value);
          setDestino(null);
        }}
      />
      {cliente && (
        <>
          <div className={parts.line}>
            <div>
              <span className={parts.quiet}>Vendedor Atual</span>
              <div>{cliente.vendedor_id ? (nameOf(cliente.vendedor_id) ?? '—') : 'Sem vendedor'}</div>
            </div>
            <IconArrowRight size={18} aria-hidden />
          </div>
          <SelectField
            label="Novo Vendedor"
            placeholder="Selecione"
            query={vendedores}
            toOption={({ id: seller, nome, ativo }) =>
              ativo && seller !== cliente.vendedor_id ? { value: seller, label: nome } : null
            }
            value={destino}
            onChange={(value) => setDestino(value as VendedorId | null)}
          />
        </>
      )}
      <Textarea
        label="Motivo (opcional)"
        placeholder="Descreva o motivo do rezoneamento..."
        rows={3}
        value={motivo}
        onChange={({ currentTarget }) => setMotivo(currentTarget.value)}
      />
    </FormDialog>
  );
}
