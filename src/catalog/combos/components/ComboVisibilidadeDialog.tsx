import { Badge, Checkbox, Radio, SimpleGrid, Stack, Tabs, Text } from '@mantine/core';
import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useAllVendedores } from '@/access/data/vendedores';
import { closeWhenDone } from '@/kit/dialogs/closeWhenDone';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { useOnOpen } from '@/kit/dialogs/useOnOpen';
import { QueryState } from '@/kit/lists/QueryState';
import { stateOfOptions } from '@/kit/pickers/pickerOptions';
import { toggled } from '@/shared/toggled';
import { CheckList } from '../../components/CheckList';
import type { DialogState } from '../../components/RecordDialog';
import { type CustomerOption, findCustomers } from '../../data/customerOptions';
import { useComboVisibilidade, useSaveComboVisibilidade } from '../data/comboVisibility';
import { storedNow } from '../data/storedNow';
import {
  type ComboScope,
  type ComboVisibilidadeRules,
  VISIBILITY_KINDS,
  type VisibilityChoice,
  type VisibilityMode,
} from '../rules/visibility';

const STATES = 'AC AL AP AM BA CE DF ES GO MA MT MS MG PA PB PR PE PI RJ RN RS RO RR SC SP SE TO'.split(' ');

const MODES = [
  { value: 'permitir', label: 'Somente os selecionados' },
  { value: 'bloquear', label: 'Todos exceto os selecionados' },
] as const;

const KIND_NAMES = { uf: 'UF', vendedor: 'Vendedor', cliente: 'Cliente' };

type Props = DialogState & { comboId: string | null; comboNome?: string | null; escopo?: ComboScope };

export function ComboVisibilidadeDialog({ open, onOpenChange, comboId, comboNome, escopo = 'combo' }: Props) {
  const stored = storedNow(useComboVisibilidade(comboId, escopo, open));
  const save = useSaveComboVisibilidade();
  const [edited, setEdited] = useState<{ comboId: string | null; rules: ComboVisibilidadeRules } | null>(
    null,
  );
  // What was typed belongs to one combo; for any other the stored rules stand.
  const rules = edited?.comboId === comboId ? edited.rules : stored.data;

  useOnOpen(open, () => setEdited(null));
  const close = () => onOpenChange(false);

  async function submit() {
    if (!comboId || !rules) return;
    const writes = VISIBILITY_KINDS.map((tipo) =>
      save.mutateAsync({ combo_id: comboId, tipo, escopo, ...rules[tipo] }),
    );
    return closeWhenDone(Promise.all(writes), close);
  }

  return (
    <FormDialog
      opened={open}
      onClose={close}
      title="Visibilidade do combo"
      submitLabel="Salvar regras"
      submitDisabled={!comboId || !rules}
      onSubmit={submit}
      changed={edited !== null}
      size="lg"
    >
      <Text c="dimmed" size="sm">
        <b>{comboNome || 'Combo'}</b> — defina por UF, vendedor ou cliente quem pode ver este combo. Abas em
        branco = sem restrição.
      </Text>
      {rules ? (
        <RuleTabs rules={rules} onChange={(changed) => setEdited({ comboId, rules: changed })} />
      ) : (
        <QueryState query={stored}>{() => null}</QueryState>
      )}
    </FormDialog>
  );
}

type TabsProps = { rules: ComboVisibilidadeRules; onChange: (rules: ComboVisibilidadeRules) => void };

const RuleTabs = ({ rules, onChange }: TabsProps) => (
  <Tabs defaultValue="uf">
    <Tabs.List grow mb="md">
      {VISIBILITY_KINDS.map((kind) => (
        <Tabs.Tab
          key={kind}
          value={kind}
          rightSection={
            rules[kind].valores.length > 0 && <Badge size="sm">{rules[kind].valores.length}</Badge>
          }
        >
          {KIND_NAMES[kind]}
        </Tabs.Tab>
      ))}
    </Tabs.List>
    {VISIBILITY_KINDS.map((kind) => {
      const { modo, valores } = rules[kind];
      const ValuePicker = valuePickers[kind];
      const change = (changes: Partial<VisibilityChoice>) =>
        onChange({ ...rules, [kind]: { ...rules[kind], ...changes } });
      return (
        <Tabs.Panel key={kind} value={kind}>
          <Stack gap="sm">
            <Radio.Group
              aria-label="Quem vê o combo"
              value={modo}
              onChange={(chosen) => change({ modo: chosen as VisibilityMode })}
            >
              <SimpleGrid cols={{ base: 1, sm: 2 }} spacing="xs">
                {MODES.map((mode) => (
                  <Radio key={mode.value} {...mode} />
                ))}
              </SimpleGrid>
            </Radio.Group>
            <ValuePicker
              selected={valores}
              onToggle={(value) => change({ valores: toggled(valores, value) })}
            />
          </Stack>
        </Tabs.Panel>
      );
    })}
  </Tabs>
);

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
  const { data: sellers = [] } = sellerList;
  const term = search.trim().toLowerCase();
  return (
    <CheckList
      label="Vendedores"
      items={sellers
        .filter(({ nome, codigo }) => [nome, codigo].some((text) => text?.toLowerCase().includes(term)))
        .map(({ id, nome, codigo }) => ({ id, label: `${codigo ?? ''} — ${nome}` }))}
      selected={selected}
      onToggle={onToggle}
      search={search}
      onSearchChange={setSearch}
      placeholder="Buscar vendedor por nome ou código..."
      {...stateOfOptions(sellerList, 'Nenhum vendedor')}
      chipOf={(id) => sellers.find((seller) => seller.id === id)?.nome ?? id.slice(0, 8)}
    />
  );
}

function CustomerPicker({ selected, onToggle }: PickerProps) {
  const [search, setSearch] = useState('');
  const [seen, setSeen] = useState<ReadonlyMap<string, string>>(new Map());
  const found = useQuery({
    queryKey: ['clientes', 'opcoes', search],
    queryFn: () => findCustomers(search),
    placeholderData: keepPreviousData,
  });
  const { data: customers = [] } = found;

  function toggle(id: string) {
    // Its name stays known when the next search no longer finds it.
    const customer = customers.find((found) => found.id === id);
    if (customer) setSeen((before) => new Map(before).set(id, customer.nome));
    onToggle(id);
  }

  const labelOf = ({ codigo, nome }: CustomerOption) => `${codigo ?? ''} — ${nome}`;
  const emptyText = search ? 'Nenhum cliente encontrado' : 'Digite para buscar';
  return (
    <CheckList
      label="Clientes"
      items={customers.map((customer) => ({ id: customer.id, label: labelOf(customer), note: customer.uf }))}
      selected={selected}
      onToggle={toggle}
      search={search}
      onSearchChange={setSearch}
      placeholder="Buscar cliente por nome, código, CNPJ..."
      {...stateOfOptions(found, emptyText)}
      chipOf={(id) => customers.find((found) => found.id === id)?.nome ?? seen.get(id) ?? id.slice(0, 8)}
    />
  );
}

const valuePickers = { uf: StatePicker, vendedor: SellerPicker, cliente: CustomerPicker };
