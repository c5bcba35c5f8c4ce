/*
 * Lets an administrator choose which tables to sync, define how each is mapped to the outside
 * source, and start the sync. The mappings are loaded first and handed to the inner component,
 * which joins the standard tables with the company's own into one set of tiles. Tiles and the
 * details table both open the same mapping dialog by table key. Starting a sync sends the selected
 * keys together with the mappings that belong to them.
 */
import { ActionIcon, Badge, Button, Checkbox, Collapse } from '@mantine/core';
import { IconPencil, IconPlus, IconRefresh, IconSettings, IconTrash, IconX } from '@tabler/icons-react';
import { useState } from 'react';
import type { Row } from '@/backend/types';
import { FieldMappingDialog } from '@/integration/components/FieldMappingDialog';
import { mappingColumns, mappingOf } from '@/integration/rules/mapping';
import { standardSyncTables } from '@/integration/rules/tables';
import { DataTable } from '@/kit/lists/DataTable';
import { QueryState } from '@/kit/lists/QueryState';
import parts from '@/kit/look/parts.module.css';
import { Section } from '@/kit/page/Section';
import { changedColumns } from '@/shared/changedColumns';
import { countOf } from '@/shared/text';
import { toggled } from '@/shared/toggled';
import { workspaceCustomSqls } from '../data/workspaceRecords';
import {
  useDeleteWorkspaceSyncCustomTable,
  useDeleteWorkspaceSyncMapping,
  useSaveWorkspaceSyncMapping,
  useTriggerWorkspaceSync,
  useWorkspaceSyncCustomTables,
  useWorkspaceSyncMappings,
  workspaceMappingAccess,
} from '../data/workspaceSync';
import { NewSyncTableDialog } from './NewSyncTableDialog';
import styles from './WorkspaceSyncCard.module.css';
import { YesNoBadge } from './YesNoBadge';

type Mapping = Row<'sync_field_mappings'>;
type Props = { tenantId: string };

/**
 * Counts the mapped fields: { a: 'x', b: 'y' } gives 2. A table without a mapping, or a mapping
 * without fields, gives 0 instead of failing.
 */
const fieldsOf = (mapping: Mapping | undefined) => Object.keys(mapping?.field_mappings ?? {}).length;

/** Which of the company's tables its outside database fills, and with what. */
export const WorkspaceSyncCard = ({ tenantId }: Props) => (
  <Section title="Sincronização">
    <QueryState query={useWorkspaceSyncMappings(tenantId)}>
      {(mappings) => <SyncTables tenantId={tenantId} mappings={mappings} />}
    </QueryState>
  </Section>
);

/**
 * Mounted only once the mappings have been handed over, so it can treat them as a plain array. The
 * company's own tables load separately, and the second query state further down draws nothing for
 * their data or while loading: the standard tiles are usable before they arrive.
 */
function SyncTables({ tenantId, mappings }: Props & { mappings: readonly Mapping[] }) {
  const own = useWorkspaceSyncCustomTables(tenantId);
  const removeTable = useDeleteWorkspaceSyncCustomTable(tenantId);
  const sync = useTriggerWorkspaceSync(tenantId);
  // The standard tables begin ticked. The company's own do not, as they may not be loaded yet when
  // this runs; one added through the dialog is ticked by its callback, which skips a key already
  // in the list.
  const [selected, setSelected] = useState<string[]>(() => standardSyncTables.map(({ key }) => key));
  // Holds the table's key, not its mapping, so the dialog can also open for a table that has none
  // yet. The key doubles as the dialog's React key, which gives each table a dialog with fresh
  // state.
  const [mappedTable, setMappedTable] = useState<string | null>(null);
  const [isAdding, setIsAdding] = useState(false);
  const [areDetailsOpen, setAreDetailsOpen] = useState(false);

  // Standard tables come first, the company's own after them. Only the latter are marked isOwn,
  // and that mark is what puts a remove button on a tile. An own table without a label is shown by
  // its key.
  const tables = [
    ...standardSyncTables.map((table) => ({ ...table, isOwn: false })),
    ...(own.data ?? []).map(({ table_key, table_label }) => ({
      key: table_key,
      label: table_label || table_key,
      isOwn: true,
    })),
  ];
  // Matches on the table key; undefined means that the table is not mapped yet.
  const mappingFor = (key: string) => mappings.find(({ table_name }) => table_name === key);

  // Sends every selected table but only the mappings among them. With a and b selected and
  // mappings for b and c, tables is [a, b] and fieldMappings has just b: a goes without one, and c
  // is left out.
  const runSync = () =>
    sync.mutate({
      tables: selected,
      fieldMappings: Object.fromEntries(
        mappings
          .filter(({ table_name }) => selected.includes(table_name))
          .map(({ table_name, source_table, field_mappings }) => [
            table_name,
            { sourceTable: source_table, targetTable: table_name, fields: field_mappings ?? {} },
          ]),
      ),
    });

  return (
    <>
      <div className={parts.toolbar} data-spread>
        <span>Selecione as tabelas para sincronizar:</span>
        <span className={parts.toolbar}>
          <Badge variant="light" color="gray">
            {countOf(mappings.length, 'mapeamento', 'mapeamentos')}
          </Badge>
          <Button
            variant="default"
            leftSection={<IconPlus size={18} aria-hidden />}
            onClick={() => setIsAdding(true)}
          >
            Adicionar Tabela
          </Button>
        </span>
      </div>
      <div className={styles.tiles}>
        {tables.map(({ key, label, isOwn }) => {
          // The badge depends on the mapping existing, not on this count, so a mapping without
          // fields shows zero while an unmapped table shows no badge.
          const fields = fieldsOf(mappingFor(key));
          return (
            <div key={key} className={styles.tile}>
              <Checkbox
                className={styles.name}
                label={label}
                checked={selected.includes(key)}
                onChange={() => setSelected(toggled(selected, key))}
              />
              {mappingFor(key) && (
                <Badge variant="light" color="gray">
                  {countOf(fields, 'campo', 'campos')}
                </Badge>
              )}
              {isOwn && (
                <ActionIcon
                  aria-label={`Remover tabela ${label}`}
                  title="Remover tabela"
                  onClick={() => {
                    // Not awaited: the key is unticked below at the same moment, without waiting
                    // for the reply.
                    removeTable.mutate({ table_key: key });
                    // Without this the removed table would have no tile left to untick, yet would
                    // still be counted on the button and sent with the next sync.
                    setSelected(selected.filter((other) => other !== key));
                  }}
                >
                  <IconX size={18} aria-hidden />
                </ActionIcon>
              )}
              <ActionIcon
                aria-label={`Configurar mapeamento de ${label}`}
                title="Configurar mapeamento"
                onClick={() => setMappedTable(key)}
              >
                <IconSettings size={18} aria-hidden />
              </ActionIcon>
            </div>
          );
        })}
      </div>
      <QueryState query={own} loading={null}>
        {() => null}
      </QueryState>
      <Button
        leftSection={<IconRefresh size={18} aria-hidden />}
        loading={sync.isPending}
        disabled={selected.length === 0}
        onClick={runSync}
      >
        {sync.isPending ? 'Sincronizando...' : `Sincronizar Dados (${selected.length})`}
      </Button>
      {mappings.length > 0 && (
        <>
          <Button
            variant="subtle"
            aria-expanded={areDetailsOpen}
            onClick={() => setAreDetailsOpen(!areDetailsOpen)}
          >
            Ver Detalhes dos Mapeamentos
          </Button>
          <Collapse expanded={areDetailsOpen}>
            <MappingTable tenantId={tenantId} mappings={mappings} onEdit={setMappedTable} />
          </Collapse>
        </>
      )}
      {mappedTable && (
        <MappingDialog
          key={mappedTable}
          tenantId={tenantId}
          table={mappedTable}
          stored={mappingFor(mappedTable)}
          onClose={() => setMappedTable(null)}
        />
      )}
      <NewSyncTableDialog
        tenantId={tenantId}
        opened={isAdding}
        onClose={() => setIsAdding(false)}
        onAdd={(key) => setSelected((current) => (current.includes(key) ? current : [...current, key]))}
      />
    </>
  );
}

type TableProps = Props & { mappings: readonly Mapping[]; onEdit: (table: string) => void };

/**
 * Gives an overview of the stored mappings and hands editing back to the parent, which owns the
 * dialog shared with the tiles.
 */
function MappingTable({ tenantId, mappings, onEdit }: TableProps) {
  // One mutation serves all rows, so while a deletion is pending the delete buttons of every row
  // are disabled.
  const remove = useDeleteWorkspaceSyncMapping(tenantId);
  return (
    <DataTable
      label="Mapeamentos"
      rows={mappings}
      rowKey={({ id }) => id}
      columns={[
        { key: 'local', title: 'Tabela Local', onPhone: 'title', cell: ({ table_name }) => table_name },
        { key: 'origem', title: 'Tabela Origem', cell: ({ source_table }) => source_table || '—' },
        { key: 'campos', title: 'Campos', cell: (row) => countOf(fieldsOf(row), 'campo', 'campos') },
        { key: 'chave', title: 'Upsert Key', cell: ({ upsert_key }) => upsert_key || '—' },
        {
          key: 'soft',
          title: 'Soft Delete',
          cell: ({ soft_delete_enabled }) => <YesNoBadge isYes={soft_delete_enabled} />,
        },
        {
          key: 'acoes',
          title: 'Ações',
          align: 'right',
          onPhone: 'corner',
          // Editing goes by table name, because the parent looks the mapping up by table; deleting
          // goes by the id of the mapping row itself.
          cell: ({ id, table_name }) => (
            <ActionIcon.Group display="inline-flex">
              <ActionIcon
                aria-label={`Editar mapeamento de ${table_name}`}
                onClick={() => onEdit(table_name)}
              >
                <IconPencil size={18} aria-hidden />
              </ActionIcon>
              <ActionIcon
                aria-label={`Excluir mapeamento de ${table_name}`}
                disabled={remove.isPending}
                onClick={() => remove.mutate({ id })}
              >
                <IconTrash size={18} aria-hidden />
              </ActionIcon>
            </ActionIcon.Group>
          ),
        },
      ]}
    />
  );
}

/**
 * An undefined stored mapping means the table is being mapped for the first time.
 */
type DialogProps = Props & { table: string; stored: Mapping | undefined; onClose: () => void };

/**
 * Adapts the general mapping dialog to one workspace table: it converts the stored row to the
 * dialog's form, supplies the sources to choose from, and turns the result back into columns on
 * saving.
 */
function MappingDialog({ tenantId, table, stored, onClose }: DialogProps) {
  // The same saved queries that the SQL card manages, offered here as sources; undefined until
  // they have loaded.
  const queries = workspaceCustomSqls.useAll(tenantId);
  const save = useSaveWorkspaceSyncMapping(tenantId);
  // Created once per mount, so the dialog receives the same object on each render instead of a new
  // one that could look like a change.
  const [access] = useState(() => workspaceMappingAccess(tenantId));
  return (
    <FieldMappingDialog
      open
      onOpenChange={onClose}
      table={table}
      currentMapping={stored && mappingOf(stored)}
      customSqls={queries.data}
      access={access}
      hideSchedule
      sourceDeed="Selecione uma tabela de origem"
      onSave={(mapping, begun) => {
        // Both the starting mapping and the edited one go through mappingColumns, so they are
        // compared in the same shape. Without a starting mapping the whole set of columns is sent.
        const columns = mappingColumns(mapping);
        // The promise is returned so that the dialog can wait for the save and learn of a failure.
        // The table name stands outside the comparison: it does not change during editing, yet the
        // save needs it to know which mapping is meant.
        return save.mutateAsync({
          table_name: table,
          ...(begun ? changedColumns(mappingColumns(begun), columns) : columns),
        });
      }}
    />
  );
}
