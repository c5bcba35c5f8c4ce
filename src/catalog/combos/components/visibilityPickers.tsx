/*
 * Provides the controls that choose the values of a visibility rule: checkboxes for states,
 * searchable lists for sellers and customers. They share the same props, so the dialog can pick
 * one by kind, and leave the selection to the parent. Sellers are loaded as one list and filtered
 * locally, while customers are searched by query, so the names of selected customers must be
 * gathered separately.
 */
import { Checkbox, SimpleGrid } from '@mantine/core';
import { keepPreviousData } from '@tanstack/react-query';
import { useState } from 'react';
import { useAllVendedores } from '@/access/data/vendedores';
import { useQuery } from '@/backend/queries';
import { stateOfQuery, unnamed } from '@/kit/pickers/useOptions';
import { CheckList } from '@/kit/records/CheckList';
import { matchesSearch } from '@/shared/text';
import { type CustomerOption, fetchCustomerNames, findCustomers } from '../../data/customerOptions';

/**
 * These codes are the values that go into the rule, not just labels.
 */
const STATES = 'AC AL AP AM BA CE DF ES GO MA MT MS MG PA PB PR PE PI RJ RN RS RO RR SC SP SE TO'.split(' ');

type PickerProps = { selected: readonly string[]; onToggle: (value: string) => void };

const StatePicker = ({ selected, onToggle }: PickerProps) => (
  <SimpleGrid cols={{ base: 4, sm: 6 }} spacing="sm">
    {STATES.map((uf) => (
      <Checkbox
        key={uf}
        size="sm"
        radius="xs"
        label={uf}
        checked={selected.includes(uf)}
        onChange={() => onToggle(uf)}
      />
    ))}
  </SimpleGrid>
);

function SellerPicker({ selected, onToggle }: PickerProps) {
  const [search, setSearch] = useState('');
  const sellerList = useAllVendedores();
  // The full list also names the chips, so a seller hidden by the search still shows a name.
  const { data: sellers = [] } = sellerList;
  return (
    <CheckList
      label="Vendedores"
      items={sellers
        .filter(({ nome, codigo }) => matchesSearch([nome, codigo], search))
        .map(({ id, nome, codigo }) => ({ id, label: `${codigo ?? ''} — ${nome}` }))}
      selected={selected}
      onToggle={onToggle}
      search={search}
      onSearchChange={setSearch}
      placeholder="Buscar vendedor por nome ou código..."
      query={sellerList}
      emptyText="Nenhum vendedor"
      chipOf={(id) =>
        sellers.find((seller) => seller.id === id)?.nome ?? unnamed(id, stateOfQuery(sellerList))
      }
    />
  );
}

function CustomerPicker({ selected, onToggle }: PickerProps) {
  const [search, setSearch] = useState('');
  // Names of customers toggled in this picker, by id.
  const [seen, setSeen] = useState<ReadonlyMap<string, string>>(new Map());
  // The search text is part of the key, so each text has its own result; the previous one stays
  // visible while the next loads.
  const found = useQuery({
    queryKey: ['clientes', 'opcoes', search],
    reads: ['clientes'],
    queryFn: () => findCustomers(search),
    placeholderData: keepPreviousData,
  });
  const { data: customers = [] } = found;
  // Fixed when the picker mounts, so toggling does not start a new request for names. It therefore
  // has to mount with the rules already loaded, as `RuleTabs` does. The copy is needed because
  // `sort` changes its array, and the order keeps the key equal for the same set of ids.
  const [stored] = useState(() => [...selected].sort());
  const names = useQuery({
    queryKey: ['clientes', 'nomes', stored],
    reads: ['clientes'],
    queryFn: () => fetchCustomerNames(stored),
    enabled: stored.length > 0,
  });

  function toggle(id: string) {
    // Its name stays known when the next search no longer finds it.
    const customer = customers.find((found) => found.id === id);
    // Builds a new map, because React would not see a change made inside the old one.
    if (customer) setSeen((before) => new Map(before).set(id, customer.nome));
    onToggle(id);
  }

  const labelOf = ({ codigo, nome }: CustomerOption) => `${codigo ?? ''} — ${nome}`;
  const emptyText = search ? 'Nenhum cliente encontrado' : 'Digite para buscar';
  // A chip takes its name from the current results, then from customers toggled here, then from
  // the names fetched for the stored selection. If none has it, `unnamed` decides by the state of
  // that last query.
  return (
    <CheckList
      label="Clientes"
      items={customers.map((customer) => ({ id: customer.id, label: labelOf(customer), note: customer.uf }))}
      selected={selected}
      onToggle={toggle}
      search={search}
      onSearchChange={setSearch}
      placeholder="Buscar cliente por nome, código, CNPJ..."
      query={found}
      emptyText={emptyText}
      chipOf={(id) =>
        customers.find((customer) => customer.id === id)?.nome ??
        seen.get(id) ??
        names.data?.[id] ??
        unnamed(id, stateOfQuery(names))
      }
    />
  );
}

/** What picks the values of each kind of rule. */
export const visibilityPickers = { uf: StatePicker, vendedor: SellerPicker, cliente: CustomerPicker };
