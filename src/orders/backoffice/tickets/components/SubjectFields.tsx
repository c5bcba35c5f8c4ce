/*
 * Lets the user choose the customer and the order a ticket is about. The parent owns both choices
 * and gets null when the empty entry is picked. Preselected rows are fetched one by one and merged
 * into the lists, so they can be chosen even when a list doesn't contain them. The customer list
 * is searched as the user types, while the order list follows the chosen customer.
 */
import { SimpleGrid } from '@mantine/core';
import { useCallback } from 'react';
import { SelectField } from '@/kit/pickers/SelectField';
import { namedOption } from '@/kit/pickers/useOptions';
import {
  findClientes,
  type OrderSubject,
  useDefaultCliente,
  useDefaultPedido,
  useQuickPedidos,
} from '../data/ticketSubjects';

/** Stands for an empty choice in a list. */
export const NONE = 'none';
/**
 * 'none' becomes null; a real id, or null itself, passes unchanged.
 */
export const noneToNull = (value: string | null) => (value === NONE ? null : value);

/** The preselected row first, also when the list does not reach as far. */
function withFirst<T extends { id: string }>(first: T | null | undefined, rows: readonly T[] = []): T[] {
  // With first p9 and rows p1, p2 the result is p9, p1, p2. If p9 is already among the rows, the
  // order is left alone and no duplicate key arises. Without a first row it is a plain copy.
  return first && !rows.some(({ id }) => id === first.id) ? [first, ...rows] : [...rows];
}

type Props = {
  open: boolean;
  defaultPedidoId?: string;
  /**
   * Needed along with the id to show the order before its row is loaded.
   */
  defaultPedidoNumero?: string;
  defaultPedidoClienteNome?: string;
  defaultClienteId?: string;
  clienteId: string | null;
  onClienteChange: (id: string | null) => void;
  pedidoId: string | null;
  onPedidoChange: (id: string | null) => void;
};

/** What a ticket is about. Its lists are read only while the dialog is open: every order card carries one. */
export function SubjectFields(props: Props) {
  const { defaultClienteId, defaultPedidoId, defaultPedidoNumero, defaultPedidoClienteNome } = props;
  const { clienteId, onClienteChange, pedidoId, onPedidoChange, open } = props;
  const cliente = useDefaultCliente(defaultClienteId).data;
  // Names the chosen customer even when he is not among the latest search results.
  const chosen = useDefaultCliente(clienteId ?? undefined).data;
  const pedido = useDefaultPedido(defaultPedidoId).data;
  // Keeps the same function between renders until the default customer arrives or changes.
  const searchClientes = useCallback(
    async (typed: string) => {
      const found = await findClientes(typed);
      // Only an empty search offers the empty entry and the default customer. Once something is
      // typed, just the matches are listed.
      const listed = typed ? found : [{ id: NONE, nome: '— Nenhum —' }, ...withFirst(cliente, found)];
      return listed.map(namedOption);
    },
    [cliente],
  );
  // Built from the props, without a read, so a card's order has a label at once. `||` also skips
  // an empty name.
  const given: OrderSubject | null =
    defaultPedidoId && defaultPedidoNumero
      ? {
          id: defaultPedidoId,
          numero: defaultPedidoNumero,
          cliente: defaultPedidoClienteNome || cliente?.nome || 'Cliente',
        }
      : null;
  const pedidoList = useQuickPedidos(clienteId, open);
  // The fetched order wins over the one built from props.
  const pedidos = withFirst(pedido ?? given, pedidoList.data);
  const none = { value: NONE, label: '— Nenhum —' };
  return (
    <SimpleGrid cols={{ base: 1, sm: 2 }} spacing="sm">
      <SelectField
        label="Cliente"
        placeholder="Selecionar"
        value={clienteId}
        valueLabel={
          chosen?.nome ??
          (clienteId === defaultClienteId ? (defaultPedidoClienteNome ?? 'Cliente selecionado') : undefined)
        }
        onChange={(value) => onClienteChange(noneToNull(value))}
        search={searchClientes}
      />
      <SelectField
        label="Pedido"
        placeholder="Selecionar"
        value={pedidoId}
        onChange={(value) => onPedidoChange(noneToNull(value))}
        query={pedidoList}
        options={[
          none,
          ...pedidos.map(({ id, numero, cliente: nome }) => ({ value: id, label: `#${numero} — ${nome}` })),
        ]}
      />
    </SimpleGrid>
  );
}
