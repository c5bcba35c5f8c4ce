/*
 * Lets the user choose which tables to synchronise, map their fields, add or remove custom ones,
 * start the run and read its results. Selection, mappings and run state all live in the sync panel
 * passed in; this card keeps only which dialog is open and which table is being mapped. Mappings
 * are first edited in the panel and reach the database through each row's save button. The
 * selected keys feed both the run and the wipe dialog.
 */
import { ActionIcon, Badge, Button, Checkbox, Text } from '@mantine/core';
import {
  IconAdjustments,
  IconBox,
  IconBuildingStore,
  IconCategory,
  IconCreditCard,
  IconDeviceFloppy,
  IconPlus,
  IconReceipt,
  IconReceiptTax,
  IconRefresh,
  IconRulerMeasure,
  IconShoppingCart,
  IconTable,
  IconTags,
  IconTrash,
  IconUsers,
  type TablerIcon,
} from '@tabler/icons-react';
import { useState } from 'react';
import { QueryState } from '@/kit/lists/QueryState';
import parts from '@/kit/look/parts.module.css';
import { Section } from '@/kit/page/Section';
import { capitalize } from '@/shared/text';
import { FieldMappingDialog } from '../../components/FieldMappingDialog';
import { useCustomSqls } from '../../data/customSqls';
import type { SyncTableResult } from '../../rules/syncResults';
import { standardSyncTables, type TableChoice } from '../../rules/tables';
import { AddTableDialog } from './AddTableDialog';
import styles from './SyncTablesCard.module.css';
import type { SyncPanel } from './useSyncPanel';
import { WipeDialog } from './WipeDialog';

/**
 * Keyed by table key. A key without an entry, as a custom table may have, falls back to IconTable,
 * so a new table works without a change here.
 */
const icons: Record<string, TablerIcon> = {
  clientes: IconBuildingStore,
  produtos: IconBox,
  estoque: IconBox,
  pedidos: IconShoppingCart,
  formas_pagamento: IconCreditCard,
  condicoes_pagamento: IconCreditCard,
  tabelas_preco: IconTags,
  tipos_cliente: IconUsers,
  unidades_medida: IconRulerMeasure,
  grupos_produtos: IconCategory,
  vendedores: IconUsers,
  precos_produto: IconTags,
  boletos: IconReceipt,
  condicao_pag_tabela: IconCreditCard,
  clientes_vendedores: IconUsers,
  impostos_produto: IconReceiptTax,
};
/**
 * Decides whether a row gets a remove button: tables from the fixed list can't be removed, the
 * added ones can.
 */
const isStandard = (key: string) => standardSyncTables.some((table) => table.key === key);

export function SyncTablesCard({ sync }: { sync: SyncPanel }) {
  const { tables, selected, mappings, run } = sync;
  // Separate from open, so the mapping dialog still has its table while it is closed. The initial
  // value merely gives it a valid key before the first choice.
  const [mapped, setMapped] = useState('clientes');
  // One state for all three dialogs, so that no two can be open at once.
  const [open, setOpen] = useState<'mapping' | 'wipe' | 'add' | null>(null);
  // Fits the dialogs' onOpenChange: false closes whichever is open, and true is ignored because
  // opening goes through setOpen with a name.
  const closer = (isOpen: boolean) => !isOpen && setOpen(null);
  // Undefined until the query has loaded, and passed to the mapping dialog like that.
  const customSqls = useCustomSqls().query.data;
  // Compares counts only, so it relies on selected holding no key twice and none that is missing
  // from tables. With 16 tables, 15 selected keys leave the box unchecked, and a click then
  // selects all.
  const isAll = selected.length === tables.length;
  return (
    <Section title="Sincronização">
      <div className={parts.toolbar} data-spread>
        <Text>Selecione as tabelas para sincronizar:</Text>
        <div className={parts.toolbar}>
          <Checkbox
            label={isAll ? 'Deselecionar todas' : 'Selecionar todas'}
            checked={isAll}
            onChange={() => sync.selectAll(!isAll)}
          />
          <Button
            variant="default"
            leftSection={<IconPlus size={16} aria-hidden />}
            onClick={() => setOpen('add')}
          >
            Adicionar Tabela
          </Button>
        </div>
      </div>
      <QueryState query={sync.saved.query}>
        {() => (
          <>
            <ul className={styles.tables}>
              {tables.map((table) => (
                <SyncTableEntry
                  key={table.key}
                  table={table}
                  sync={sync}
                  onMap={() => {
                    // Both updates land in the same render, so the dialog opens with the clicked
                    // table and not with the one mapped before.
                    setMapped(table.key);
                    setOpen('mapping');
                  }}
                />
              ))}
            </ul>
            <QueryState query={sync.customTables.query} loading={null}>
              {() => null}
            </QueryState>
          </>
        )}
      </QueryState>
      <div className={parts.toolbar}>
        <Button
          leftSection={<IconRefresh size={18} aria-hidden />}
          disabled={run.loading || selected.length === 0 || !sync.saved.query.data}
          onClick={() => void sync.start()}
        >
          {run.loading ? 'Sincronizando...' : 'Sincronizar Dados'}
        </Button>
        <Button
          color="red"
          variant="light"
          leftSection={<IconTrash size={18} aria-hidden />}
          disabled={selected.length === 0}
          onClick={() => setOpen('wipe')}
        >
          Limpar Tabelas Selecionadas
        </Button>
      </div>
      {run.progress && <Text role="status">{run.progress}</Text>}
      <SyncResults results={run.results} />
      <FieldMappingDialog
        open={open === 'mapping'}
        onOpenChange={closer}
        table={mapped}
        currentMapping={mappings[mapped]}
        customSqls={customSqls}
        onSave={sync.edit}
      />
      <WipeDialog open={open === 'wipe'} onOpenChange={closer} keys={selected} />
      <AddTableDialog open={open === 'add'} onOpenChange={closer} sync={sync} />
    </Section>
  );
}

type EntryProps = { table: TableChoice; sync: SyncPanel; onMap: () => void };

/**
 * Shows one table with its checkbox and actions. Toggling, saving and removing go straight to the
 * panel by key; only mapping goes up through onMap, because the dialog is shared by all rows.
 */
function SyncTableEntry({ table: { key, label }, sync, onMap }: EntryProps) {
  // Undefined for a table that has no mapping yet; then the field count and the save button are
  // left out, while the button for mapping stays. An edited mapping turns the badge yellow and
  // fills the save button, as a sign that it still has to be saved.
  const mapping = sync.mappings[key];
  const Icon = icons[key] ?? IconTable;
  return (
    <li>
      <Checkbox
        className={styles.name}
        checked={sync.selected.includes(key)}
        onChange={() => sync.toggle(key)}
        label={
          <span className={parts.line}>
            <Icon size={18} aria-hidden style={{ flex: 'none' }} />
            {label}
            {mapping && (
              <Badge variant="light" miw="max-content" color={sync.isEdited(key) ? 'yellow' : undefined}>
                {Object.keys(mapping.fields).length} campos
              </Badge>
            )}
          </span>
        }
      />
      {!isStandard(key) && (
        <ActionIcon
          variant="subtle"
          color="red"
          title="Remover tabela customizada"
          aria-label={`Remover ${label}`}
          onClick={() => sync.customTables.remove.mutate(key)}
        >
          <IconTrash size={18} aria-hidden />
        </ActionIcon>
      )}
      {mapping && (
        <ActionIcon
          variant={sync.isEdited(key) ? 'filled' : 'subtle'}
          title="Salvar no banco"
          aria-label={`Salvar mapeamento de ${label}`}
          disabled={sync.saved.isSaving}
          onClick={() => sync.save(key)}
        >
          <IconDeviceFloppy size={18} aria-hidden />
        </ActionIcon>
      )}
      <ActionIcon variant="subtle" aria-label={`Mapear campos de ${label}`} onClick={onMap}>
        <IconAdjustments size={18} aria-hidden />
      </ActionIcon>
    </li>
  );
}

/**
 * Caps the messages listed for each table, while the count beside its name stays complete. With 8
 * errors, 5 are listed, followed by "... e mais 3 erros"; with exactly 5 that last line is absent.
 */
const MOST_ERRORS = 5;

/**
 * Renders nothing until there are results, so no bare heading shows before the first run. The
 * table name serves as the list key, so each table may appear in the results only once. Error
 * messages can repeat, which is why they are keyed by their position instead.
 */
function SyncResults({ results }: { results: readonly SyncTableResult[] }) {
  if (results.length === 0) return null;
  return (
    <>
      <Text fw={600}>Resultados da sincronização:</Text>
      <ul className={styles.results}>
        {results.map(({ table, inserted, updated, errors }) => (
          <li key={table}>
            <div className={parts.toolbar}>
              <b>{capitalize(table)}</b>
              <span style={{ color: 'var(--success)' }}>+{inserted} inseridos</span>
              <span style={{ color: 'var(--info)' }}>~{updated} atualizados</span>
              {errors.length > 0 && <span style={{ color: 'var(--danger)' }}>{errors.length} erros</span>}
            </div>
            {errors.length > 0 && (
              <details>
                <summary>Ver erros</summary>
                {errors.slice(0, MOST_ERRORS).map((error, place) => (
                  <div key={place}>{error}</div>
                ))}
                {errors.length > MOST_ERRORS && <div>... e mais {errors.length - MOST_ERRORS} erros</div>}
              </details>
            )}
          </li>
        ))}
      </ul>
    </>
  );
}
