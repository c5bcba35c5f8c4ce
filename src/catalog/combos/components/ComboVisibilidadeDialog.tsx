/*
 * Edits who may see a combo, with one tab each for state, seller and customer. The stored rules
 * are shown until the first change; from then on an edited copy takes over, together with the
 * rules as they stood before that change. Saving hands both to `useSaveComboVisibilidade`, which
 * compares them kind by kind and merges with what is stored by then. `RuleTabs` holds no rules
 * itself and reports a complete new set on each change.
 */
import { Badge, Radio, SimpleGrid, Stack, Tabs, Text } from '@mantine/core';
import { useState } from 'react';
import { closeWhenDone } from '@/kit/dialogs/closeWhenDone';
import type { DialogState } from '@/kit/dialogs/dialogState';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { useOnOpen } from '@/kit/dialogs/useOnOpen';
import { QueryState } from '@/kit/lists/QueryState';
import { useFreshStart } from '@/kit/records/useFreshStart';
import { toggled } from '@/shared/toggled';
import { useComboVisibilidade, useSaveComboVisibilidade } from '../data/comboVisibility';
import {
  type ComboScope,
  type ComboVisibilidadeRules,
  VISIBILITY_KINDS,
  type VisibilityChoice,
  type VisibilityMode,
} from '../rules/visibility';
import { visibilityPickers } from './visibilityPickers';

/**
 * The same values and labels stand in `fields` of the data module, so a change of wording has to
 * be made in both places.
 */
const MODES = [
  { value: 'permitir', label: 'Somente os selecionados' },
  { value: 'bloquear', label: 'Todos exceto os selecionados' },
] as const;

/**
 * Keyed by the entries of `VISIBILITY_KINDS`; a new kind needs a name here and a picker in
 * `visibilityPickers`.
 */
const KIND_NAMES = { uf: 'UF', vendedor: 'Vendedor', cliente: 'Cliente' };

type Props = DialogState & { comboId: string | null; comboNome?: string | null; escopo?: ComboScope };

export function ComboVisibilidadeDialog({ open, onOpenChange, comboId, comboNome, escopo = 'combo' }: Props) {
  // Loaded only while the dialog is open and a combo is given, so a list with many rows does not
  // fetch the rules of each one.
  const stored = useFreshStart(useComboVisibilidade(comboId, escopo, open), open && comboId !== null);
  const save = useSaveComboVisibilidade();
  // Null means nothing was changed, which is also what `changed` tells the form dialog.
  const [edited, setEdited] = useState<{
    comboId: string | null;
    rules: ComboVisibilidadeRules;
    seen: ComboVisibilidadeRules;
  } | null>(null);
  // What was typed belongs to one combo; for any other the stored rules stand.
  const rules = edited?.comboId === comboId ? edited.rules : stored.data;

  // Drops edits left over from an earlier opening, so the dialog starts from the stored rules
  // again.
  useOnOpen(open, () => setEdited(null));
  const close = () => onOpenChange(false);

  async function submit() {
    if (!comboId || !rules) return;
    // Without an edit both sides are the same object, so the save finds no difference and writes
    // nothing.
    const seen = edited?.seen ?? rules;
    return closeWhenDone(save.mutateAsync({ combo_id: comboId, escopo, seen, rules }), close);
  }

  // The tabs wait for the rules, since editing an empty set in the meantime could overwrite stored
  // ones. `seen` is taken at the first change and carried along unchanged by later ones; replacing
  // it each time would hide the earlier edits from the comparison on save.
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
        <RuleTabs
          rules={rules}
          onChange={(changed) => setEdited({ comboId, rules: changed, seen: edited?.seen ?? rules })}
        />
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
      const ValuePicker = visibilityPickers[kind];
      // Replaces one kind and keeps the others as they are: choosing SP under `uf` leaves
      // `vendedor` and `cliente` untouched, so they are skipped on save. Mode and values are
      // changed independently, so switching the mode keeps the selection.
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
