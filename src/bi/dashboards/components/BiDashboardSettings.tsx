/*
 * Edits a dashboard's name, description and visibility in a dialog and lists its parameters with
 * buttons to add, edit or remove them. Edits gather in the form of useDialogForm, and submitting
 * hands onSave what changedColumns finds between seen and form. The viewer picker keeps no
 * selection of its own: it gets both lists from the form and reports new ones through change.
 * Adding or editing a parameter goes through leaveBy, which asks before unsaved edits are given
 * up, while removal calls the parent straight away.
 */
import {
  ActionIcon,
  Button,
  Checkbox,
  Code,
  Divider,
  Group,
  Stack,
  Switch,
  Text,
  TextInput,
} from '@mantine/core';
import { IconPencil, IconPlus, IconTrash } from '@tabler/icons-react';
import { useState } from 'react';
import { confirmDiscard } from '@/kit/dialogs/confirmAction';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { StatusPill } from '@/kit/marks/StatusPill';
import { CheckList } from '@/kit/records/CheckList';
import { useDialogForm } from '@/kit/records/useDialogForm';
import { changedColumns } from '@/shared/changedColumns';
import { matchesSearch } from '@/shared/text';
import { toggled } from '@/shared/toggled';
import type { DashboardSettings } from '../data/useBiDashboards';
import { useViewers } from '../data/useViewers';
import {
  type BiDashboard,
  type BiDashboardParameter,
  biViewerCargoOptions,
  placeholdersOf,
} from '../rules/records';
import styles from './dialogs.module.css';

type Props = {
  opened: boolean;
  onClose: () => void;
  dashboard: BiDashboard;
  parameters: readonly BiDashboardParameter[];
  /**
   * Gets a partial record, so a column that is absent from it means unchanged, not cleared.
   */
  onSave: (changes: Partial<DashboardSettings>) => Promise<unknown>;
  onAddParameter: () => void;
  onEditParameter: (parameter: BiDashboardParameter) => void;
  /**
   * Takes the id alone and is called directly by the trash button; this dialog asks nothing first,
   * so any question is up to the caller.
   */
  onDeleteParameter: (id: string) => void;
};

/**
 * Covers just the visibility columns, in the wording that the dialog shows, and each name has to
 * match a key of the settings. It goes to changedColumns on submit only; leaveBy compares without
 * it, since it just counts the keys.
 */
const about = {
  fields: [
    { name: 'is_public', label: 'Visível para todos do tenant' },
    { name: 'allowed_cargos', label: 'Cargos permitidos' },
    { name: 'allowed_user_ids', label: 'Usuários específicos' },
  ],
};

/**
 * Picks the five editable columns, so that the record's id and the rest never enter the form or a
 * comparison. A null description becomes '' because the text input is controlled and needs a
 * string.
 */
const start = ({ name, description, is_public, allowed_cargos, allowed_user_ids }: BiDashboard) => ({
  name,
  description: description ?? '',
  is_public,
  allowed_cargos,
  allowed_user_ids,
});

export function BiDashboardSettings({ opened, onClose, dashboard, parameters, ...props }: Props) {
  // The starting values are built anew on each render, but the inputs read form alone. seen is the
  // side that both comparisons measure against, the one on leaving and the one on submit.
  const { form, seen, change } = useDialogForm<DashboardSettings>(opened, start(dashboard));
  /** A parameter has a dialog of its own, in place of this one. */
  async function leaveBy(open: () => void) {
    // One key for each differing column: if just the name was edited the count is 1 and the
    // question comes up; at 0 the parameter dialog opens at once.
    const isChanged = Object.keys(changedColumns(seen, form)).length > 0;
    // The question is awaited only when something changed. If it is declined, open isn't called
    // and the edits stay in the form.
    if (!isChanged || (await confirmDiscard())) open();
  }
  // The parameter rows come from the props, not from the form. They are therefore no part of what
  // submit sends, and each of their buttons works through its own callback.
  return (
    <FormDialog
      opened={opened}
      onClose={onClose}
      title="Configurações do Dashboard"
      submitLabel="Salvar Configurações"
      onSubmit={() => props.onSave(changedColumns(seen, form, about))}
    >
      <Stack>
        <TextInput
          label="Nome"
          value={form.name}
          onChange={(event) => change({ name: event.currentTarget.value })}
        />
        <TextInput
          label="Descrição"
          value={form.description}
          onChange={(event) => change({ description: event.currentTarget.value })}
        />
        <Switch
          label="Visível para todos do tenant"
          description="Quando ligado e sem restrições abaixo, todos do tenant veem."
          checked={form.is_public}
          onChange={(event) => change({ is_public: event.currentTarget.checked })}
        />
        <Divider />
        <div>
          <span className={styles.caption}>Quem pode visualizar</span>
          <Text size="sm" c="dimmed">
            Restrinja por cargo e/ou usuários específicos.
          </Text>
        </div>
        <BiViewerPicker
          allowedCargos={form.allowed_cargos}
          allowedUserIds={form.allowed_user_ids}
          onChangeCargos={(allowed_cargos) => change({ allowed_cargos })}
          onChangeUserIds={(allowed_user_ids) => change({ allowed_user_ids })}
        />
        <Divider />
        <Group justify="space-between">
          <Text fw={600}>Parâmetros</Text>
          <Button
            variant="default"
            leftSection={<IconPlus size={16} aria-hidden />}
            onClick={() => leaveBy(props.onAddParameter)}
          >
            Adicionar
          </Button>
        </Group>
        {parameters.length === 0 && (
          <Text c="dimmed">
            Nenhum parâmetro configurado. Parâmetros permitem filtrar dados dinamicamente.
          </Text>
        )}
        {parameters.map((parameter) => (
          <Group key={parameter.id} wrap="nowrap" gap="xs">
            <StatusPill tone="neutral" size="sm" label={parameter.type} />
            <div style={{ flex: 1, minWidth: 0, overflowWrap: 'anywhere' }}>
              <div>{parameter.label}</div>
              <Code>{placeholdersOf(parameter.name, parameter.type).join(' ')}</Code>
            </div>
            <ActionIcon
              aria-label={`Editar ${parameter.label}`}
              onClick={() => leaveBy(() => props.onEditParameter(parameter))}
            >
              <IconPencil size={18} aria-hidden />
            </ActionIcon>
            <ActionIcon
              color="red"
              aria-label={`Remover ${parameter.label}`}
              onClick={() => props.onDeleteParameter(parameter.id)}
            >
              <IconTrash size={18} aria-hidden />
            </ActionIcon>
          </Group>
        ))}
      </Stack>
    </FormDialog>
  );
}

type PickerProps = {
  allowedCargos: readonly string[];
  allowedUserIds: readonly string[];
  /**
   * Both callbacks get the whole new list, not the one entry that was clicked, so the parent can
   * put it in the form as it is.
   */
  onChangeCargos: (cargos: string[]) => void;
  onChangeUserIds: (ids: string[]) => void;
};

function BiViewerPicker({ allowedCargos, allowedUserIds, onChangeCargos, onChangeUserIds }: PickerProps) {
  const viewers = useViewers();
  // Narrows the visible rows only. Toggling works on allowedUserIds, so people who were ticked
  // earlier stay selected while the search hides them.
  const [search, setSearch] = useState('');
  // Until the viewers are loaded this is an empty list; the query itself also goes to CheckList.
  // The email is searched too though no row shows it, so a match may not be visible in the row's
  // text.
  const people = (viewers.data ?? []).filter(({ nome, email }) => matchesSearch([nome, email], search));
  // With a count of 2 the text reads "Cargos permitidos (2)", with 0 it stands alone. For people
  // it counts the stored ids, including those that the search hides.
  const caption = (text: string, count: number) => (
    <span className={styles.caption}>{count > 0 ? `${text} (${count})` : text}</span>
  );
  // The hint at the bottom adds up both lists, so one cargo and no user (1 + 0) already shows the
  // restricted wording. The public switch isn't known here and plays no part in it.
  return (
    <Stack gap="sm">
      <div>
        {caption('Cargos permitidos', allowedCargos.length)}
        <div className={styles.pair}>
          {biViewerCargoOptions.map(({ value, label }) => (
            <Checkbox
              key={value}
              label={label}
              checked={allowedCargos.includes(value)}
              onChange={() => onChangeCargos(toggled(allowedCargos, value))}
            />
          ))}
        </div>
      </div>
      <div>
        {caption('Usuários específicos', allowedUserIds.length)}
        <CheckList
          label="Usuários específicos"
          items={people.map(({ user_id, nome, cargo }) => ({ id: user_id!, label: nome, note: cargo }))}
          selected={allowedUserIds}
          onToggle={(id) => onChangeUserIds(toggled(allowedUserIds, id))}
          search={search}
          onSearchChange={setSearch}
          placeholder="Buscar usuário..."
          emptyText="Nenhum usuário"
          query={viewers}
        />
      </div>
      <Text size="sm" c="dimmed">
        {allowedCargos.length + allowedUserIds.length > 0
          ? 'Apenas usuários nos cargos ou na lista acima poderão visualizar (além do criador).'
          : 'Sem restrições adicionais — visibilidade definida pelo toggle de público/privado.'}
      </Text>
    </Stack>
  );
}
