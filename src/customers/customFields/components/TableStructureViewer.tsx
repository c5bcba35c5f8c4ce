/*
 * Shows a table's columns in a section that starts closed, and lets the `campos_custom` row open
 * further into the custom fields defined for the entity. Both levels read late: the columns once
 * the section is open, the fields once their list is mounted. The two open states live in the
 * viewer, and the data comes from the query hooks. The list of defined fields is exported too and
 * can stand alone.
 */
import { Badge, Code, Text } from '@mantine/core';
import { IconChevronDown, IconChevronRight, IconStarFilled } from '@tabler/icons-react';
import { useState } from 'react';
import { QueryState } from '@/kit/lists/QueryState';
import { toneClass } from '@/kit/marks/tones';
import { useCustomFieldsAll, useTableColumns } from '../data/customFields';
import { customFieldTypeLabel, type EntityType } from '../rules/customField';
import styles from './customFields.module.css';

/**
 * The table name picks the columns and the entity type picks the defined fields; nothing here
 * checks that the two belong together.
 */
type Props = { tableName: string; entityType: EntityType };

/**
 * Searched from top to bottom, and the first match wins, so the order matters for a name that fits
 * several patterns. Except for uuid the patterns match anywhere in the name: "bigint" is found by
 * `int` and "timestamp with time zone" by `time`. Only the last one ignores case, so that "ARRAY"
 * is found.
 */
const typeTones: readonly (readonly [RegExp, string])[] = [
  [/^uuid$/, 'purple'],
  [/text|character/, 'success'],
  [/int|numeric|double|real/, 'info'],
  [/bool/, 'warning'],
  [/date|time/, 'orange'],
  [/json/, 'accent'],
  [/array/i, 'danger'],
];

/**
 * A type that no pattern fits, such as "bytea", is neutral.
 */
const toneOfType = (type: string) => typeTones.find(([pattern]) => pattern.test(type))?.[1] ?? 'neutral';

/** The columns that a table has anyway; read when somebody wants to see them. */
export function TableStructureViewer({ tableName, entityType }: Props) {
  const [isOpen, setIsOpen] = useState(false);
  // Held outside the part that is hidden, so a list of fields left open is open again when the
  // section is closed and reopened.
  const [showsFields, setShowsFields] = useState(false);
  // The flag holds the read back until the section is opened; the hook itself must run on each
  // render, so it cannot be put behind a condition.
  const columns = useTableColumns(tableName, isOpen);
  const Arrow = isOpen ? IconChevronDown : IconChevronRight;
  // The row for `campos_custom` spans both columns and has its type written out as jsonb, so it
  // passes by the tones. All other rows show the type as the query returned it.
  return (
    <div className={styles.structure}>
      <button
        type="button"
        className={styles.toggle}
        aria-expanded={isOpen}
        onClick={() => setIsOpen(!isOpen)}
      >
        <Arrow size={18} aria-hidden />
        Estrutura da tabela <Code>{tableName}</Code>
      </button>
      {isOpen && (
        <QueryState query={columns} loading={<Text c="dimmed">Carregando colunas...</Text>}>
          {(rows) => (
            <table className={styles.columns}>
              <thead>
                <tr>
                  <th>Coluna</th>
                  <th>Tipo</th>
                </tr>
              </thead>
              <tbody>
                {rows.map(({ column_name, data_type }) =>
                  column_name === 'campos_custom' ? (
                    <tr key={column_name}>
                      <td colSpan={2}>
                        <button
                          type="button"
                          className={styles.own}
                          aria-expanded={showsFields}
                          onClick={() => setShowsFields(!showsFields)}
                        >
                          campos_custom <IconStarFilled size={13} aria-hidden /> jsonb
                          <span>ver campos definidos</span>
                        </button>
                        {showsFields && <DefinedCustomFieldsList entityType={entityType} />}
                      </td>
                    </tr>
                  ) : (
                    <tr key={column_name}>
                      <td>{column_name}</td>
                      <td className={toneClass(toneOfType(data_type))}>{data_type}</td>
                    </tr>
                  ),
                )}
              </tbody>
            </table>
          )}
        </QueryState>
      )}
    </div>
  );
}

/**
 * Inactive fields are listed as well and carry a badge, because records may still hold values
 * under their keys. The key comes first, being the name under which a value is found in
 * `campos_custom`.
 */
export function DefinedCustomFieldsList({ entityType }: { entityType: EntityType }) {
  // Needs no flag of its own: the viewer mounts this list only when it is opened, and mounting
  // starts the read.
  const fields = useCustomFieldsAll(entityType);
  return (
    <QueryState query={fields} loading={<Text c="dimmed">carregando...</Text>}>
      {(rows) =>
        rows.length === 0 ? (
          <Text size="sm" c="dimmed">
            nenhum campo definido
          </Text>
        ) : (
          <ul className={styles.defined}>
            {rows.map(({ id, key, data_type, label, active }) => (
              <li key={id}>
                <Code>{key}</Code> · {customFieldTypeLabel(data_type)} · {label}{' '}
                {!active && (
                  <Badge size="sm" color="gray">
                    inativo
                  </Badge>
                )}
              </li>
            ))}
          </ul>
        )
      }
    </QueryState>
  );
}
