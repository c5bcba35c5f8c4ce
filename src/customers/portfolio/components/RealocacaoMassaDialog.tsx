/*
 * Moves a selection of customers from one salesperson to another. The user picks an origin, then a
 * destination, then ticks customers among those linked to the origin. What is ticked is kept as
 * raw ids, and the selection really sent is worked out from them at each render against the
 * current links. The dialog reports progress while the move runs, and opening it clears all
 * earlier choices.
 */
import { Alert, Badge, Button, Group, Text } from '@mantine/core';
import { IconArrowRight } from '@tabler/icons-react';
import { useState } from 'react';
import { useAdminClientesVinculados, useAdminVendedores } from '@/access/data/vendedores';
import { customerNameOf } from '@/customers/rules/customerNameOf';
import { closeWhenDone } from '@/kit/dialogs/closeWhenDone';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { useOnOpen } from '@/kit/dialogs/useOnOpen';
import { QueryState } from '@/kit/lists/QueryState';
import { SelectField } from '@/kit/pickers/SelectField';
import { CheckList } from '@/kit/records/CheckList';
import type { VendedorId } from '@/shared/ids';
import { matchesSearch } from '@/shared/text';
import { toggled } from '@/shared/toggled';
import { useRealocarClientes } from '../data/linkWrites';

type Props = { open: boolean; onOpenChange: (open: boolean) => void };

/** Many customers from one salesperson's portfolio into another's. */
export function RealocacaoMassaDialog({ open, onOpenChange }: Props) {
  const [origin, setOrigin] = useState<string | null>(null);
  const [destination, setDestination] = useState<string | null>(null);
  // Raw ticks in the order they were made. They may include ids that have since left the origin,
  // so the count and the submission use `chosen` instead.
  const [ticked, setTicked] = useState<string[]>([]);
  const [search, setSearch] = useState('');
  // Filled by the mutation through `onMoved` and shown only while it is pending.
  const [moved, setMoved] = useState(0);
  const vendedores = useAdminVendedores();
  // Is told whether the dialog is open, since the links matter only then.
  const links = useAdminClientesVinculados(open);
  const move = useRealocarClientes();
  // The component stays mounted between openings, so without this the last origin, ticks and count
  // would still be there.
  useOnOpen(open, () => {
    setOrigin(null);
    setDestination(null);
    setTicked([]);
    setSearch('');
    setMoved(0);
  });
  const close = () => onOpenChange(false);

  // Only active salespeople are offered, on either side of the move. Until they load, both pickers
  // are empty.
  const people = (vendedores.data ?? [])
    .filter(({ ativo }) => ativo)
    .map(({ id, nome, codigo }) => ({ value: id as string, label: nome, description: codigo }));
  const nameOf = (id: string) => people.find(({ value }) => value === id)?.label;
  // The links hold customers of several salespeople, so the origin's are picked out here; this
  // part of the form is drawn only once an origin is set.
  const customers = (links.data ?? []).filter(({ vendedor_id }) => vendedor_id === origin);
  // With a, b and c ticked and only c still linked to the origin after a reload, `chosen` is just
  // c, and submitting again sends only that one.
  const customerIds = new Set(customers.map(({ id }) => id));
  // After a move that broke off halfway, those who have left are no longer chosen.
  const chosen = ticked.filter((id) => customerIds.has(id));
  // Narrows the rows on show by code, either name or city. Ticked customers hidden by the search
  // remain in `chosen` and are moved too.
  const found = customers.filter(({ codigo, razao_social, nome_fantasia, cidade }) =>
    matchesSearch([codigo, razao_social, nome_fantasia, cidade], search),
  );
  const tickedIds = new Set(ticked);
  // Rows in sight that are not ticked yet. This one list decides both the label of the button and
  // what it does, so the two cannot disagree.
  const left = found.filter(({ id }) => !tickedIds.has(id));

  /** Those in sight: whoever searched for a city does not mean the others. */
  function toggleFound() {
    // Say a, b and c are in sight while b and x are ticked: the first press adds a and c, giving
    // b, x, a, c. The second finds nothing left and removes a, b and c, so x, outside the search,
    // survives both.
    const ids = new Set(found.map(({ id }) => id));
    if (left.length > 0) setTicked([...ticked, ...left.map(({ id }) => id)]);
    else setTicked(ticked.filter((id) => !ids.has(id)));
  }

  // Ticks belong to the former origin, so they go with it. The destination is dropped only when it
  // equals the new origin, since the destination picker does not offer that person and nobody can
  // be moved to where they are.
  function chooseOrigin(id: string | null) {
    setOrigin(id);
    setTicked([]);
    if (id === destination) setDestination(null);
  }

  return (
    <FormDialog
      opened={open}
      onClose={close}
      title="Realocação em Massa"
      submitLabel={move.isPending ? 'Realocando...' : `Realocar ${chosen.length} cliente(s)`}
      submitDisabled={chosen.length === 0 || !destination}
      changed={chosen.length > 0}
      onSubmit={() =>
        closeWhenDone(
          move.mutateAsync({
            clienteIds: chosen,
            vendedorId: destination as VendedorId,
            onMoved: setMoved,
          }),
          close,
        )
      }
    >
      <Text c="dimmed" size="sm">
        Transferir múltiplos clientes de um vendedor para outro
      </Text>
      <SelectField
        label="Vendedor de Origem"
        placeholder="Selecione o vendedor"
        options={people}
        query={vendedores}
        value={origin}
        onChange={chooseOrigin}
        disabled={vendedores.isLoading}
      />
      <SelectField
        label="Vendedor de Destino"
        placeholder="Selecione o destino"
        options={people.filter(({ value }) => value !== origin)}
        query={vendedores}
        value={destination}
        onChange={setDestination}
        disabled={vendedores.isLoading || !origin}
      />
      {origin && destination && (
        <Alert p="sm">
          <Group gap="xs">
            De <strong>{nameOf(origin)}</strong>
            <IconArrowRight size={18} aria-hidden />
            Para <strong>{nameOf(destination)}</strong>
          </Group>
        </Alert>
      )}
      {origin && (
        <>
          <Group justify="space-between">
            <Text fw={600}>Clientes do Vendedor {links.data && `(${customers.length})`}</Text>
            {found.length > 0 && (
              <Button variant="subtle" size="compact-sm" onClick={toggleFound}>
                {left.length > 0 ? 'Selecionar todos' : 'Desmarcar todos'}
              </Button>
            )}
          </Group>
          <QueryState query={links}>
            {() => (
              <CheckList
                label="Clientes do vendedor"
                placeholder="Buscar cliente..."
                emptyText={
                  customers.length === 0
                    ? 'Nenhum cliente vinculado a este vendedor'
                    : 'Nenhum cliente encontrado'
                }
                items={found.map((customer) => ({
                  id: customer.id,
                  label: (
                    <>
                      {customerNameOf(customer)}{' '}
                      <Badge size="sm" color={(customer.status ?? 'ativo') === 'ativo' ? 'green' : 'gray'}>
                        {customer.status ?? 'ativo'}
                      </Badge>
                    </>
                  ),
                  note: `${customer.codigo} • ${customer.cidade || 'Sem cidade'}/${customer.uf || '--'}`,
                }))}
                selected={chosen}
                onToggle={(id) => setTicked(toggled(ticked, id))}
                search={search}
                onSearchChange={setSearch}
              />
            )}
          </QueryState>
          {chosen.length > 0 && (
            <Text size="sm" c="dimmed">
              {chosen.length} cliente(s) selecionado(s)
              {move.isPending && ` · ${moved} transferido(s)`}
            </Text>
          )}
        </>
      )}
    </FormDialog>
  );
}
