/*
 * Edits an automation rule in a dialog: its name, its trigger and an ordered list of actions. One
 * form state holds the whole rule; it is filled when the dialog opens, and the trigger and action
 * fields send changed copies of their config back into it. Nothing reaches the backend until the
 * form is submitted, when the rule's columns and its actions go out in a single save. The dialog
 * is then left to close once that save is done.
 */
import { ActionIcon, Button, Textarea, TextInput } from '@mantine/core';
import { IconPlus, IconTrash } from '@tabler/icons-react';
import { useState } from 'react';
import { useCrmStages } from '@/crm/core/data/catalogs';
import { closeWhenDone } from '@/kit/dialogs/closeWhenDone';
import type { DialogState } from '@/kit/dialogs/dialogState';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { useOnOpen } from '@/kit/dialogs/useOnOpen';
import { DecimalField } from '@/kit/fields/DecimalField';
import parts from '@/kit/look/parts.module.css';
import { SelectField } from '@/kit/pickers/SelectField';
import { newId } from '@/shared/ids';
import { notice } from '@/shared/notices';
import {
  type Automation,
  type AutomationAction,
  type Config,
  useSaveCrmAutomation,
} from '../data/automations';
import { automationActionTypes, automationTriggerTypes, triggerHints } from '../rules/automations';
import { ActionFields } from './ActionFields';
import styles from './automations.module.css';

/**
 * Upper bound for the days of inactivity. The wait before an action is held to the same span in
 * minutes: 3650 × 24 × 60 = 5,256,000.
 */
const MOST_DAYS = 3650;
const MOST_MINUTES = MOST_DAYS * 24 * 60;

/**
 * The form of a new rule, which also gives the form its type; the casts are there because a bare
 * {} and [] would be typed too narrowly. Every opening for a new rule starts from this same
 * object, so changes must copy it and never write into it.
 */
const empty = {
  name: '',
  description: '',
  trigger_type: 'stage_change',
  trigger_config: {} as Config,
  actions: [] as AutomationAction[],
};

/**
 * Takes over only what the dialog edits and leaves the other columns of the stored row out of the
 * save. Nulls become an empty text or an empty config, since the inputs and the spreads below work
 * on those. The actions keep their ids, by which they are changed and removed here.
 */
const formOf = ({ name, description, trigger_type, trigger_config, actions }: Automation): typeof empty => ({
  name,
  description: description ?? '',
  trigger_type,
  trigger_config: (trigger_config ?? {}) as Config,
  actions: actions.map(({ id, action_type, action_config, delay_minutes }) => ({
    id,
    action_type,
    action_config: (action_config ?? {}) as Config,
    delay_minutes,
  })),
});

/**
 * Without an automation the dialog creates a new rule; with one it edits that rule.
 */
type Props = DialogState & { automation: Automation | null };

/** When a rule begins, and what it does then, one thing after the other. */
export function CrmAutomationEditorDialog({ open, onOpenChange, automation }: Props) {
  const [form, setForm] = useState(empty);
  // Refills the form on opening, so what was typed and then abandoned doesn't come back. The
  // returned id is used only for a new rule; a stored one is saved under its own.
  const id = useOnOpen(open, () => setForm(automation ? formOf(automation) : empty));
  // Merges into the latest state rather than into that of this render, so two changes in a row to
  // different fields both count.
  const change = (changes: Partial<typeof empty>) => setForm((before) => ({ ...before, ...changes }));
  const save = useSaveCrmAutomation();
  const close = () => onOpenChange(false);
  // Parts the actions from the rule's own columns, because the save takes them separately.
  const { actions, ...rule } = form;
  // Finds the action by id, not by place, so the change lands on the right one after others were
  // removed. The order of the list stays as it was.
  const changeAction = (actionId: string, changes: Partial<AutomationAction>) =>
    change({ actions: actions.map((one) => (one.id === actionId ? { ...one, ...changes } : one)) });

  function submit() {
    // A name of nothing but spaces counts as missing. The dialog stays open with what was entered.
    if (!form.name.trim()) return notice.error('Nome é obrigatório');
    // The reverse of the step in formOf: an empty description is stored as null.
    const columns = { ...rule, description: rule.description || null };
    // The rule as it was loaded goes along as "stored", next to the new columns and the full list
    // of actions, so the save has both states at hand.
    return closeWhenDone(
      save.mutateAsync({ id: automation?.id ?? id, stored: automation, columns, actions }),
      close,
    );
  }

  return (
    <FormDialog
      opened={open}
      onClose={close}
      title={automation ? 'Editar Automação' : 'Nova Automação'}
      size="lg"
      submitLabel={automation ? 'Salvar Alterações' : 'Criar Automação'}
      onSubmit={submit}
    >
      <TextInput
        label="Nome da Automação"
        withAsterisk
        placeholder="Ex: Notificar quando lead muda de estágio"
        value={form.name}
        onChange={({ currentTarget }) => change({ name: currentTarget.value })}
      />
      <Textarea
        label="Descrição"
        placeholder="Descreva o objetivo desta automação..."
        autosize
        minRows={2}
        value={form.description}
        onChange={({ currentTarget }) => change({ description: currentTarget.value })}
      />
      <strong>Gatilho (Quando executar)</strong>
      <SelectField
        label="Tipo de Gatilho"
        options={automationTriggerTypes}
        value={form.trigger_type}
        valueLabel="Webhook"
        onChange={(type) => change({ trigger_type: type ?? form.trigger_type })}
      />
      <TriggerFields
        type={form.trigger_type}
        config={form.trigger_config}
        onChange={(trigger_config) => change({ trigger_config })}
      />
      <div className={parts.line} data-spread>
        <strong>Ações (O que fazer)</strong>
        <Button
          variant="default"
          leftSection={<IconPlus size={18} aria-hidden />}
          onClick={() =>
            change({
              actions: [
                ...actions,
                { id: newId(), action_type: 'notify', action_config: {}, delay_minutes: 0 },
              ],
            })
          }
        >
          Adicionar Ação
        </Button>
      </div>
      {actions.length === 0 && (
        <p className={parts.quiet}>Nenhuma ação adicionada. Clique em "Adicionar Ação" para começar.</p>
      )}
      {actions.map((action, place) => (
        <div key={action.id} className={styles.action}>
          <div className={parts.line} data-spread>
            <strong>{place + 1}ª ação</strong>
            <ActionIcon
              aria-label={`Remover ${place + 1}ª ação`}
              onClick={() => change({ actions: actions.filter(({ id: one }) => one !== action.id) })}
            >
              <IconTrash size={18} aria-hidden />
            </ActionIcon>
          </div>
          <SelectField
            label="Tipo de Ação"
            options={automationActionTypes}
            value={action.action_type}
            onChange={(type) => changeAction(action.id, { action_type: type ?? action.action_type })}
          />
          <DecimalField
            label="Espera (minutos)"
            min={0}
            max={MOST_MINUTES}
            maxDigits={0}
            value={action.delay_minutes}
            onChange={(minutes) => changeAction(action.id, { delay_minutes: minutes ?? 0 })}
          />
          <ActionFields
            type={action.action_type}
            config={action.action_config}
            onChange={(action_config) => changeAction(action.id, { action_config })}
          />
        </div>
      ))}
    </FormDialog>
  );
}

/**
 * The config may still hold settings of a trigger type chosen earlier: changing the type doesn't
 * clear them, and each field here replaces only its own key.
 */
type TriggerProps = { type: string; config: Config; onChange: (config: Config) => void };

function TriggerFields({ type, config, onChange }: TriggerProps) {
  // Called before the first return, although only one trigger type uses the stages, because React
  // needs the same hooks on every render.
  const stages = useCrmStages();
  // Seven days are shown while none are stored. An emptied field goes back to 7 as well, so the
  // rule never gets a wait of zero days from here.
  if (type === 'inactivity') {
    return (
      <DecimalField
        label="Dias de Inatividade"
        description="O que já estava parado conta a partir da ativação da regra, e vem aos poucos: 20 por dia."
        min={1}
        max={MOST_DAYS}
        maxDigits={0}
        value={Number(config.days ?? 7)}
        onChange={(days) => onChange({ ...config, days: days || 7 })}
      />
    );
  }
  // The remaining types have nothing to set, just a hint.
  if (type !== 'stage_change') return <p className={parts.quiet}>{triggerHints[type]}</p>;
  // Both ends of the move can be left open: a cleared field stores null, which the placeholder
  // shows as any stage. With only the target set, the origin still reads as any.
  return [
    ['from_stage_id', 'Estágio de Origem'] as const,
    ['to_stage_id', 'Estágio de Destino'] as const,
  ].map(([name, label]) => (
    <SelectField
      key={name}
      label={label}
      placeholder="Qualquer estágio"
      query={stages}
      toOption={(stage) => ({ value: stage.id, label: `Pipeline Principal → ${stage.name}` })}
      value={(config[name] as string | null | undefined) ?? null}
      onChange={(stage) => onChange({ ...config, [name]: stage })}
      clearable
    />
  ));
}
