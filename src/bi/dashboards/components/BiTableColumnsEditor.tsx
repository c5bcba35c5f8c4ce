/*
 * Draws one block of controls per result column: header text, format, alignment and whether to
 * total it. The component keeps no settings of its own; each control reads its value from `config`
 * and reports an edit through `change`, which marks the form as changed and hands the parent a
 * whole new settings list. An edit shows up once the parent passes that list back.
 */
import { ActionIcon, Checkbox, Code, Group, Input, Text, TextInput, Tooltip } from '@mantine/core';
import { IconAlignCenter, IconAlignLeft, IconAlignRight } from '@tabler/icons-react';
import { useMarkChanged } from '@/kit/dialogs/formChanges';
import { SelectField } from '@/kit/pickers/SelectField';
import { biColumnAligns, biColumnFormats, canTotal, settingOf } from '../rules/cells';
import type { BiColumnSetting } from '../rules/records';
import styles from './dialogs.module.css';

const alignIcons = { left: IconAlignLeft, center: IconAlignCenter, right: IconAlignRight };

type Props = {
  columns: readonly string[];
  config: readonly BiColumnSetting[];
  onChange: (config: BiColumnSetting[]) => void;
};

export function BiTableColumnsEditor({ columns, config, onChange }: Props) {
  const markChanged = useMarkChanged();
  // The hook call stays ahead of this return, since React needs the same hooks in the same order
  // on each render.
  if (columns.length === 0)
    return <Text c="dimmed">Execute a query para configurar as colunas da tabela.</Text>;

  function change(column: string, changes: Partial<BiColumnSetting>) {
    // The edit is spread last so that it wins, while the column's other settings are carried over.
    const changed = { ...settingOf(column, config), ...changes };
    // A column without an entry must be appended, because mapping over the list would find nothing
    // to replace and lose the edit. With an entry for `a` only, a new header for `b` gives entries
    // for `a` and `b`.
    const isKnown = config.some((setting) => setting.column === column);
    markChanged();
    onChange(
      isKnown
        ? config.map((setting) => (setting.column === column ? changed : setting))
        : [...config, changed],
    );
  }

  return (
    <div>
      <span className={styles.caption}>Configuração das Colunas</span>
      {columns.map((column) => {
        const setting = settingOf(column, config);
        return (
          <div key={column} className={styles.column}>
            <Code>{column}</Code>
            <TextInput
              label="Cabeçalho"
              placeholder={column}
              value={setting.header}
              onChange={(event) => change(column, { header: event.currentTarget.value })}
            />
            <SelectField
              label="Formato"
              options={biColumnFormats}
              value={setting.format}
              onChange={(format) => change(column, { format: format ?? 'text' })}
            />
            <Input.Wrapper label="Alinhamento" labelElement="div">
              <Group gap={4}>
                {biColumnAligns.map(({ value, label }) => {
                  // Each value in `biColumnAligns` needs a key in `alignIcons`; without one `Icon`
                  // would be undefined and the render would fail.
                  const Icon = alignIcons[value];
                  return (
                    <Tooltip key={value} label={label}>
                      <ActionIcon
                        variant={setting.align === value ? 'filled' : 'default'}
                        aria-label={`${label}: ${column}`}
                        aria-pressed={setting.align === value}
                        onClick={() => change(column, { align: value })}
                      >
                        <Icon size={18} aria-hidden />
                      </ActionIcon>
                    </Tooltip>
                  );
                })}
              </Group>
            </Input.Wrapper>
            <Checkbox
              label="Somar"
              aria-label={`Totalizar ${column}`}
              checked={setting.showTotal}
              disabled={!canTotal(setting)}
              onChange={(event) => change(column, { showTotal: event.currentTarget.checked })}
            />
          </div>
        );
      })}
    </div>
  );
}
