/*
 * Creates or edits a bonus combo: its own columns, the eligible products and the tiers that pair a
 * sold quantity with a maximum bonus. On opening, the form state is filled from the combo or from
 * defaults, and a snapshot of the same data is kept in `loaded`. Submitting checks the draft,
 * turns empty tier quantities into numbers, then sends either the whole record or just what
 * differs from the snapshot. The dialog closes through `closeWhenDone`, which is given the running
 * write.
 */
import { Button, Group, Text } from '@mantine/core';
import { IconPlus } from '@tabler/icons-react';
import { useState } from 'react';
import { closeWhenDone } from '@/kit/dialogs/closeWhenDone';
import type { DialogState } from '@/kit/dialogs/dialogState';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { useOnOpen } from '@/kit/dialogs/useOnOpen';
import { CheckList } from '@/kit/records/CheckList';
import { RecordFields } from '@/kit/records/RecordFields';
import { changedColumns } from '@/shared/changedColumns';
import { notice } from '@/shared/notices';
import { loadedValues, type RecordField } from '@/shared/recordForm';
import { toggled } from '@/shared/toggled';
import { useProductItems } from '../../products/components/useProductChoices';
import { useCreateComboMixBonus, useUpdateComboMixBonus } from '../data/mixBonusCombos';
import type { MixBonusCombo } from '../rules/combo';
import { defaultBonusTier, mixBonusFault, type TierDraft } from '../rules/comboDraft';
import { BonusTierFields } from './BonusTierFields';
import { OperationSelect } from './OperationSelect';

/**
 * The columns edited as plain fields; the eligible products and the tiers have state of their own
 * because they are lists with their own controls.
 */
type Values = Omit<MixBonusCombo, 'id' | 'elegiveis' | 'faixas'>;

/**
 * Starting values of a new combo, and the base onto which `loadedValues` lays an existing one.
 */
const defaults: Values = {
  codigo: '',
  nome: '',
  descricao: '',
  operacao: null,
  ativo: true,
  data_inicio: null,
  data_fim: null,
};

const headFields: RecordField<Values>[] = [
  { name: 'codigo', label: 'Código', kind: 'text', required: true, placeholder: 'CMB001', half: true },
  {
    name: 'nome',
    label: 'Nome',
    kind: 'text',
    required: true,
    placeholder: 'Promo Volume Bonificada',
    half: true,
  },
  { name: 'descricao', label: 'Descrição', kind: 'text', lines: 2 },
];

/**
 * Kept apart from `headFields` so that the operation picker can stand between the two groups; both
 * edit the same `values`.
 */
const validityFields: RecordField<Values>[] = [
  { name: 'data_inicio', label: 'Data Início', kind: 'date', half: true },
  { name: 'data_fim', label: 'Data Fim', kind: 'date', notBefore: 'data_inicio', half: true },
  { name: 'ativo', label: 'Ativo', kind: 'switch' },
];

export function ComboMixBonusDialog({
  open,
  onOpenChange,
  combo,
}: DialogState & { combo?: MixBonusCombo | null }) {
  const [values, setValues] = useState(defaults);
  // What the form held on opening, under the same keys as the record written in `submit`, since
  // the two are compared key by key.
  const [loaded, setLoaded] = useState({});
  const [eligible, setEligible] = useState<string[]>([]);
  const [tiers, setTiers] = useState<TierDraft[]>([]);
  const [search, setSearch] = useState('');
  // Gets the chosen ids besides the search text, because the selection can hold products that the
  // current search does not find.
  const products = useProductItems(search, 'Nenhum produto', eligible, open);
  const create = useCreateComboMixBonus();
  const update = useUpdateComboMixBonus();

  // Refills the whole form on opening, so edits abandoned earlier do not show up again. The id it
  // returns is used for a new combo: a second attempt after a failed create sends the same id and
  // completes that combo instead of making another.
  const newComboId = useOnOpen(open, () => {
    const begun = loadedValues(defaults, combo);
    const produtos_elegiveis_ids = (combo?.elegiveis ?? []).map((product) => product.produto_id);
    // A combo without tiers, like a new one, starts with one default tier, so there is something
    // to fill in.
    const faixas = combo?.faixas.length ? combo.faixas : [defaultBonusTier()];
    setValues(begun);
    setEligible(produtos_elegiveis_ids);
    setTiers(faixas);
    setLoaded({ ...begun, produtos_elegiveis_ids, faixas });
    setSearch('');
  });
  const close = () => onOpenChange(false);
  // Merges into the latest state, so two changes made before the next render are both kept.
  const change = (changes: Partial<Values>) => setValues((before) => ({ ...before, ...changes }));

  function submit() {
    const draft = { ...values, produtos_elegiveis_ids: eligible, faixas: tiers };
    // Checked on the draft, before empty quantities become 0, so that the check can still tell an
    // empty field from a typed zero.
    const fault = mixBonusFault(draft);
    if (fault) return notice.error(fault);
    // Tier quantities may be null while being typed but are written as numbers: a tier with
    // minimum 25 and an empty maximum goes out as 25 and 0.
    const written = {
      ...draft,
      faixas: tiers.map((tier) => ({
        ...tier,
        qtd_venda_minima: tier.qtd_venda_minima ?? 0,
        qtd_bonus_maxima: tier.qtd_bonus_maxima ?? 0,
      })),
    };
    // An update carries the id and the changed columns alone; if just `nome` was edited, neither
    // products nor tiers are sent. A create sends everything.
    return closeWhenDone(
      combo
        ? update.mutateAsync({ id: combo.id, ...changedColumns(loaded, written) })
        : create.mutateAsync({ id: newComboId, ...written }),
      close,
    );
  }

  // A new tier starts from the items of the first one. The last remaining tier gets no `onRemove`,
  // so the list cannot be emptied here.
  return (
    <FormDialog
      opened={open}
      onClose={close}
      title={combo ? 'Editar Combo Mix Bonificação' : 'Novo Combo Mix Bonificação'}
      submitLabel={combo ? 'Salvar' : 'Criar'}
      onSubmit={submit}
      size="lg"
    >
      <Text size="sm" c="dimmed">
        Defina produtos elegíveis e faixas de quantidade vendida → quantidade máxima de bônus.
      </Text>
      <RecordFields fields={headFields} values={values} onChange={change} />
      <OperationSelect
        label="Operação do bônus"
        placeholder="Selecione"
        value={values.operacao}
        onChange={(operacao) => change({ operacao })}
      />
      <RecordFields fields={validityFields} values={values} onChange={change} />
      <Text fw={600}>Produtos elegíveis * ({eligible.length})</Text>
      <CheckList
        label="Produtos elegíveis"
        {...products}
        selected={eligible}
        onToggle={(id) => setEligible((before) => toggled(before, id))}
        search={search}
        onSearchChange={setSearch}
        placeholder="Buscar produtos..."
        selectedFirst
      />
      <Group justify="space-between">
        <Text fw={600}>Faixas de bonificação *</Text>
        <Button
          variant="default"
          leftSection={<IconPlus size={18} aria-hidden />}
          onClick={() => setTiers([...tiers, defaultBonusTier(tiers[0]?.itens)])}
        >
          Faixa
        </Button>
      </Group>
      {tiers.map((tier) => (
        <BonusTierFields
          key={tier.id}
          tier={tier}
          onChange={(changes) =>
            setTiers((before) => before.map((one) => (one.id === tier.id ? { ...one, ...changes } : one)))
          }
          onRemove={tiers.length > 1 ? () => setTiers(tiers.filter((other) => other !== tier)) : undefined}
        />
      ))}
    </FormDialog>
  );
}
