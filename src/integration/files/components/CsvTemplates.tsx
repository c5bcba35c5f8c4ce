/*
 * Saves the current mapping as a named template, and applies or deletes the templates kept for the
 * same table. `name` doubles as a switch: null shows the button, and a string, even an empty one,
 * shows the input. The templates come from a query, while the id of the one in use lives in the
 * shared import state; `chosen` brings the two together.
 */
import { ActionIcon, Button, TextInput } from '@mantine/core';
import { IconDeviceFloppy, IconTrash } from '@tabler/icons-react';
import { useState } from 'react';
import { confirmDeletion } from '@/kit/dialogs/confirmAction';
import parts from '@/kit/look/parts.module.css';
import { SelectField } from '@/kit/pickers/SelectField';
import { notice } from '@/shared/notices';
import { useCsvMappingTemplates } from '../data/csvMappingTemplates';
import type { CsvTable } from '../rules/csvTables';
import type { CsvImportState } from './useCsvImport';

/**
 * Matches no template's id, so choosing it passes null to `applyTemplate`.
 */
const AUTOMATIC = '';

/** Keeps the mapping under a name, and brings back those kept for this table. */
export function CsvTemplates({ csv, table }: { csv: CsvImportState; table: CsvTable }) {
  const { query, save, remove } = useCsvMappingTemplates();
  const [name, setName] = useState<string | null>(null);
  // The query may return templates of several tables, and a mapping made for another table would
  // name other fields.
  const own = query.data?.filter(({ target_table }) => target_table === table) ?? [];
  // Undefined when no template is in use and while the list is loading, which also hides the
  // delete button.
  const chosen = own.find(({ id }) => id === csv.templateId);

  async function store() {
    // Spaces alone count as no name, and " Vendas " is saved as "Vendas".
    if (!name?.trim()) {
      notice.error('Digite um nome para o template');
      return;
    }
    // Only fields that have a column are kept: of 12 fields with 5 mapped, 5 are saved. Applying a
    // template must therefore cope with fields that it does not mention.
    const field_mappings = csv.mapping.filter(({ csvColumn }) => csvColumn);
    // The notice has told a failure; the name stays for the next try.
    await save.mutateAsync({ name: name.trim(), target_table: table, field_mappings }).then(
      () => setName(null),
      () => {},
    );
  }

  async function drop() {
    // Without a chosen template the `&&` stops before the question is asked. A truthy `isSure`
    // thus also means that `chosen` is set, which the next step relies on.
    const isSure =
      chosen &&
      (await confirmDeletion({
        title: 'Excluir template',
        message: 'Tem certeza que deseja excluir este template?',
      }));
    // The id is cleared only once the deletion has succeeded, so after a failure the template
    // stays selected. Only `templateId` is passed, so the mapping it brought is not touched from
    // here.
    if (isSure) remove.mutate(chosen.id, { onSuccess: () => csv.change({ templateId: null }) });
  }

  return (
    <>
      {name === null ? (
        <Button
          variant="default"
          leftSection={<IconDeviceFloppy size={16} aria-hidden />}
          style={{ alignSelf: 'flex-start' }}
          onClick={() => setName('')}
        >
          Salvar Template
        </Button>
      ) : (
        <div className={parts.toolbar}>
          <TextInput
            aria-label="Nome do template"
            placeholder="Nome do template"
            style={{ flex: '1 1 12rem' }}
            autoFocus
            value={name}
            onChange={({ currentTarget }) => setName(currentTarget.value)}
            onKeyDown={(event) => {
              if (event.key !== 'Enter') return;
              // Enter would go on to the preview.
              event.preventDefault();
              // Not awaited: `store` handles a failed save itself, so no rejection from it is left
              // open here.
              void store();
            }}
          />
          <Button loading={save.isPending} onClick={() => void store()}>
            Salvar
          </Button>
          <Button variant="default" onClick={() => setName(null)}>
            Cancelar
          </Button>
        </div>
      )}
      {own.length > 0 && (
        <div className={parts.line} style={{ alignItems: 'flex-end' }}>
          <div style={{ flex: 1 }}>
            <SelectField
              label="Templates:"
              placeholder="Carregar template"
              options={[
                { value: AUTOMATIC, label: '-- Mapeamento automático --' },
                ...own.map(({ id, name: label }) => ({ value: id, label })),
              ]}
              value={csv.templateId}
              onChange={(id) => csv.applyTemplate(own.find((template) => template.id === id) ?? null)}
            />
          </div>
          {chosen && (
            <ActionIcon
              size="input-md"
              variant="subtle"
              color="red"
              aria-label="Excluir template"
              loading={remove.isPending}
              onClick={() => void drop()}
            >
              <IconTrash size={18} aria-hidden />
            </ActionIcon>
          )}
        </div>
      )}
    </>
  );
}
