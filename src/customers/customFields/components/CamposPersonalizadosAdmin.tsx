/*
 * Lets an administrator list, add, edit, switch on or off and delete the custom fields of one kind
 * of record at a time. The chosen entity drives everything below it: the query, the structure
 * viewer, the empty message and the entity that a new field is saved for. One dialog serves both
 * creating and editing, told apart by whether a field is handed to it. Switching and deleting are
 * written straight from the table, without the dialog.
 */
import { ActionIcon, Badge, Button, Code, Group, Switch, Text } from '@mantine/core';
import { IconEdit, IconGripVertical, IconListDetails, IconPlus, IconTrash } from '@tabler/icons-react';
import { useState } from 'react';
import { confirmDeletion } from '@/kit/dialogs/confirmAction';
import { FilterChips } from '@/kit/fields/FilterChips';
import { DataTable } from '@/kit/lists/DataTable';
import { QueryState } from '@/kit/lists/QueryState';
import { countOf } from '@/shared/text';
import { useCustomFieldMutations, useCustomFieldsAll } from '../data/customFields';
import {
  type CustomField,
  customFieldEntities,
  customFieldTypeLabel,
  type EntityType,
  hasOptions,
} from '../rules/customField';
import { CustomFieldEditorDialog } from './CustomFieldEditorDialog';
import styles from './customFields.module.css';
import { TableStructureViewer } from './TableStructureViewer';

/** The fields that a company adds to its records, kind by kind. */
export function CamposPersonalizadosAdmin() {
  // The structure viewer takes this as its key as well, so a change of entity mounts it afresh and
  // nothing of the previous table stays in its state.
  const [entity, setEntity] = useState<EntityType>('cliente');
  const [isEditorOpen, setIsEditorOpen] = useState(false);
  // Null stands for a new field. It is kept apart from the open flag, so that closing leaves it
  // alone and the dialog does not change its title and button on the way out.
  const [editing, setEditing] = useState<CustomField | null>(null);
  const fields = useCustomFieldsAll(entity);
  // The assertion holds only as long as each EntityType has an entry in customFieldEntities; one
  // without would fail at known.table.
  const known = customFieldEntities.find((one) => one.entity === entity)!;

  // The field and the open flag change in one event, which React batches into one render. The
  // dialog fills its form on opening and so finds the right field already in place.
  function openEditor(field: CustomField | null) {
    setEditing(field);
    setIsEditorOpen(true);
  }

  return (
    <section className={styles.entity} aria-label="Campos Personalizados">
      <div className={styles.head}>
        <Text c="dimmed">Crie campos adicionais por entidade sem alterar o schema base.</Text>
        <Button leftSection={<IconPlus size={19} aria-hidden />} onClick={() => openEditor(null)}>
          Novo campo
        </Button>
      </div>
      <FilterChips<EntityType>
        label="Entidade"
        options={customFieldEntities.map(({ entity: value, label }) => ({ value, label }))}
        value={entity}
        onChange={setEntity}
      />
      <TableStructureViewer key={entity} tableName={known.table} entityType={entity} />
      <QueryState
        query={fields}
        empty={{
          icon: IconListDetails,
          title: `Nenhum campo personalizado para ${known.label}`,
          text: 'Clique em "Novo campo" para começar',
          actions: (
            <Button variant="default" onClick={() => openEditor(null)}>
              Criar primeiro campo
            </Button>
          ),
        }}
      >
        {(rows) => <FieldsTable fields={rows} onEdit={openEditor} />}
      </QueryState>
      <CustomFieldEditorDialog
        open={isEditorOpen}
        onOpenChange={setIsEditorOpen}
        entityType={entity}
        editingField={editing}
      />
    </section>
  );
}

/**
 * Describes where a field's values come from. For a type with options only the active ones count,
 * so three options with one switched off count as 2. A lookup names its source, such as "→
 * vendedores", and other types show a dash.
 */
function choicesText({ data_type, options, lookup_entity }: CustomField) {
  if (hasOptions(data_type)) return countOf(options.filter(({ active }) => active).length, 'opção', 'opções');
  return data_type === 'lookup' ? `→ ${lookup_entity}` : '—';
}

/**
 * Only editing goes up to the parent, because the dialog lives there.
 */
type TableProps = { fields: readonly CustomField[]; onEdit: (field: CustomField) => void };

function FieldsTable({ fields, onEdit }: TableProps) {
  const { update, remove } = useCustomFieldMutations();

  // Nothing is sent until the user has agreed, since the deletion takes the stored values of the
  // field with it.
  async function askAndRemove(field: CustomField) {
    const isSure = await confirmDeletion({
      title: 'Remover campo personalizado?',
      message:
        'Todos os valores armazenados para este campo serão apagados permanentemente. Esta ação não pode ser desfeita.',
      confirmLabel: 'Remover',
    });
    // Started without waiting: the row is not taken out here but goes when the rows handed in no
    // longer hold it.
    if (isSure) remove.mutate(field.id);
  }

  // Marks the key and the label of an inactive field; undefined leaves an active one without an
  // extra class.
  const dimmed = ({ active }: CustomField) => (active ? undefined : styles.inactive);
  return (
    <DataTable
      label="Campos personalizados"
      rows={fields}
      rowKey={({ id }) => id}
      columns={[
        {
          key: 'ordem',
          title: '',
          width: 36,
          onPhone: 'hidden',
          cell: () => <IconGripVertical size={17} color="var(--ink-quiet)" aria-hidden />,
        },
        { key: 'chave', title: 'Chave', cell: (field) => <Code className={dimmed(field)}>{field.key}</Code> },
        {
          key: 'label',
          title: 'Label',
          onPhone: 'title',
          cell: (field) => <span className={dimmed(field)}>{field.label}</span>,
        },
        { key: 'tipo', title: 'Tipo', cell: ({ data_type }) => customFieldTypeLabel(data_type) },
        {
          key: 'obrigatorio',
          title: 'Obrigatório',
          cell: ({ required }) => (required ? <Badge color="red">Sim</Badge> : 'Não'),
        },
        { key: 'opcoes', title: 'Opções', cell: choicesText },
        {
          key: 'ativo',
          title: 'Ativo',
          // The switch keeps no state of its own. It shows field.active and sends the opposite, so
          // it moves when the row itself changes. Only id and active are sent, which leaves the
          // other columns of the field alone.
          cell: (field) => (
            <Switch
              size="sm"
              style={{ display: 'inline-flex' }}
              aria-label={`${field.label} ativo`}
              checked={field.active}
              onChange={() => update.mutate({ id: field.id, active: !field.active })}
            />
          ),
        },
        {
          key: 'acoes',
          title: 'Ações',
          align: 'right',
          onPhone: 'wide',
          // The field's label is part of each button's name, because an icon alone would sound the
          // same in each row to a screen reader.
          cell: (field) => (
            <Group gap={4} wrap="nowrap" justify="flex-end">
              <ActionIcon aria-label={`Editar ${field.label}`} onClick={() => onEdit(field)}>
                <IconEdit size={20} aria-hidden />
              </ActionIcon>
              <ActionIcon aria-label={`Remover ${field.label}`} onClick={() => askAndRemove(field)}>
                <IconTrash size={20} aria-hidden />
              </ActionIcon>
            </Group>
          ),
        },
      ]}
    />
  );
}
