/*
 * Shows a company's labels as coloured chips and lets the user add, rename, recolour and remove
 * them; what the labels are and how they are stored comes in through the props. One RecordDialog
 * serves both adding and editing: edit() chooses the stored record, or none, and opens it. Saving
 * goes through the hooks in writes, while removal goes past the dialog, through askToRemove and
 * onRemove. The list keeps no copy of the labels, so a change shows once the caller passes new
 * ones.
 */
import { ActionIcon, Button, ColorInput } from '@mantine/core';
import { IconPencil, IconPlus, IconTrash } from '@tabler/icons-react';
import { useMemo, useState } from 'react';
import { confirmDeletion } from '@/kit/dialogs/confirmAction';
import { useMarkChanged } from '@/kit/dialogs/formChanges';
import { QueryState } from '@/kit/lists/QueryState';
import parts from '@/kit/look/parts.module.css';
import { Section } from '@/kit/page/Section';
import { RecordDialog, type RecordWrites } from '@/kit/records/RecordDialog';
import type { QueryLike } from '@/shared/queryLike';
import { ColorChip } from '../../../core/components/ColorChip';

export type Label = { id: string; name: string; color: string };
type Columns = { name: string; color: string };

type Props = {
  title: string;
  description: string;
  newLabel: string;
  titles: readonly [create: string, edit: string];
  nameLabel: string;
  placeholder: string;
  /**
   * The colour a new label starts with, and the placeholder of the colour field.
   */
  color: string;
  emptyText: string;
  /**
   * A function is for a question that must first be worked out from the label's id.
   */
  removal: { title: string; message: string | ((id: string) => Promise<string>) };
  query: QueryLike<unknown>;
  /**
   * Apart from query, because stored rows may use other column names: the caller maps them first.
   */
  labels: readonly Label[];
  writes: RecordWrites<Columns, string>;
  onRemove: (id: string) => void;
};

/** Stages and statuses: names in colours of the company's own. */
export function LabelList({ color, removal, labels, writes, onRemove, ...texts }: Props) {
  const [open, setOpen] = useState(false);
  // Null means a new label. Closing leaves it as it is; edit() sets it anew at the next opening.
  const [editing, setEditing] = useState<Label | null>(null);
  // One object for as long as color stays the same, so RecordDialog is not given new defaults at
  // each render.
  const defaults = useMemo(() => ({ name: '', color }), [color]);

  function edit(label: Label | null) {
    setEditing(label);
    setOpen(true);
  }

  async function askToRemove({ id }: Label) {
    const { title, message } = removal;
    const isSure = await confirmDeletion({
      title,
      message: typeof message === 'string' ? message : () => message(id),
      confirmLabel: 'Remover',
    });
    if (isSure) onRemove(id);
  }

  return (
    <Section
      title={texts.title}
      description={texts.description}
      actions={
        <Button leftSection={<IconPlus size={18} aria-hidden />} onClick={() => edit(null)}>
          {texts.newLabel}
        </Button>
      }
    >
      <QueryState query={texts.query} isEmpty={() => labels.length === 0} empty={{ title: texts.emptyText }}>
        {() =>
          labels.map((label) => (
            <div key={label.id} className={parts.line} data-spread>
              <ColorChip color={label.color} label={label.name} />
              <span>
                <ActionIcon aria-label={`Editar ${label.name}`} onClick={() => edit(label)}>
                  <IconPencil size={19} aria-hidden />
                </ActionIcon>
                <ActionIcon aria-label={`Remover ${label.name}`} onClick={() => askToRemove(label)}>
                  <IconTrash size={19} aria-hidden />
                </ActionIcon>
              </span>
            </div>
          ))
        }
      </QueryState>
      <RecordDialog
        open={open}
        onOpenChange={setOpen}
        titles={texts.titles}
        submitLabels={['Salvar', 'Salvar']}
        fields={[
          {
            name: 'name',
            label: texts.nameLabel,
            kind: 'text',
            placeholder: texts.placeholder,
            required: true,
          },
        ]}
        defaults={defaults}
        stored={editing}
        writes={writes}
      >
        {({ values, onChange }) => (
          <Color value={values.color} placeholder={color} onChange={(next) => onChange({ color: next })} />
        )}
      </RecordDialog>
    </Section>
  );
}

/**
 * A component of its own because useMarkChanged is a hook, and the function given to RecordDialog
 * as children is no place for one.
 */
function Color({
  value,
  placeholder,
  onChange,
}: {
  value: string;
  placeholder: string;
  onChange: (color: string) => void;
}) {
  const markChanged = useMarkChanged();
  return (
    <ColorInput
      label="Cor"
      placeholder={placeholder}
      value={value}
      onChange={(color) => {
        // The same colour reported again is no edit: from '#3B82F6' to '#3B82F6' marks nothing, to
        // '#3B82F7' does.
        if (color !== value) markChanged();
        onChange(color);
      }}
    />
  );
}
