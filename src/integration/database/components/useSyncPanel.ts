/*
 * Holds which tables are to be synchronised and the unsaved changes to their field mappings, and
 * starts the run with both. The selection and the mappings are worked out on each render: the
 * first from the ticks and the tables now on offer, the second by laying the edits over the saved
 * mappings. A run therefore uses edits that have not been saved yet. Saving a table removes its
 * edit, after which the saved mapping shows through again.
 */
import { useQueryClient } from '@tanstack/react-query';
import { useMemo, useState } from 'react';
import { refreshTables } from '@/backend/queries';
import type { TableName } from '@/backend/tableEffects';
import { useAskBeforeLeaving } from '@/kit/dialogs/useAskBeforeLeaving';
import { notice } from '@/shared/notices';
import { toggled } from '@/shared/toggled';
import { useExternalDbSync } from '../../data/externalDbSync';
import { useSyncMappings } from '../../data/syncMappings';
import type { SyncFieldMapping } from '../../rules/mapping';
import { physicalTable, standardSyncTables } from '../../rules/tables';
import { useCustomTables } from '../data/customTables';

type Mappings = { readonly [table: string]: SyncFieldMapping };

/** What is chosen, mapped and under way. It lives with the page, whichever of its tabs is open. */
export function useSyncPanel() {
  const customTables = useCustomTables();
  const saved = useSyncMappings();
  const queryClient = useQueryClient();
  const { sync, ...run } = useExternalDbSync();
  // `offered` holds the keys that existed at the last tick, so a key missing from it is new. Both
  // lists begin empty, which is why every table starts out selected.
  const [ticks, setTicks] = useState<{ selected: readonly string[]; offered: readonly string[] }>({
    selected: [],
    offered: [],
  });
  // Laid over the saved ones, so that saving one table keeps what was changed for the others.
  const [edited, setEdited] = useState<Mappings>({});
  /** The saved ones as they were when each was first changed. */
  const [seen, setSeen] = useState<Mappings>({});
  useAskBeforeLeaving(Object.keys(edited).length > 0);

  const tables = useMemo(
    () => [...standardSyncTables, ...(customTables.query.data ?? [])],
    [customTables.query.data],
  );
  const mappings: Mappings = { ...saved.mappings, ...edited };
  const keys = tables.map(({ key }) => key);
  /** In the order of ticking. What has been offered since begins as chosen. */
  const selected = [
    ...ticks.selected.filter((key) => keys.includes(key)),
    ...keys.filter((key) => !ticks.offered.includes(key)),
  ];

  // Leaves the entry in `seen` alone; the next first change of that table replaces or removes it.
  function forget(table: string) {
    setEdited(({ [table]: _, ...others }) => others);
  }

  return {
    customTables,
    saved,
    run,
    tables,
    mappings,
    selected,
    isEdited: (table: string) => table in edited,
    // Starts from the computed `selected`, not from `ticks.selected`, or tables chosen merely for
    // being new would be lost. With tables A and B and no ticks yet, switching A off stores B as
    // selected and both as offered, so A no longer counts as new.
    toggle: (key: string) => setTicks({ selected: toggled(selected, key), offered: keys }),
    selectAll: (isOn: boolean) => setTicks({ selected: isOn ? keys : [], offered: keys }),
    edit(mapping: SyncFieldMapping, begun: SyncFieldMapping | null) {
      const table = mapping.targetTable;
      // Only the first change records the starting point; later ones must not move it, as `save`
      // sends it along with the mapping. When `begun` is null, a record left from an earlier edit
      // is removed, and `save` then sends undefined.
      if (!(table in edited))
        setSeen(({ [table]: _, ...others }) => (begun ? { ...others, [table]: begun } : others));
      setEdited((before) => ({ ...before, [table]: mapping }));
    },
    save: (table: string) =>
      saved.saveMapping({ mapping: mappings[table]!, seen: seen[table] }, { onSuccess: () => forget(table) }),
    forgetEdited: () => setEdited({}),
    async start() {
      if (selected.length === 0) {
        notice.error('Selecione pelo menos uma tabela');
        return;
      }
      notice.info('Iniciando sincronização...');
      const outcome = await sync(selected, mappings);
      // Stands before the check for success, so that a run that broke off also refreshes the
      // tables it may have written to.
      void refreshTables(queryClient, 'sync_logs', ...selected.map((key) => physicalTable(key) as TableName));
      if (!outcome.success) {
        notice.error(outcome.error || 'Erro na sincronização');
        return;
      }
      // Inserted and updated rows count alike: 3 and 2 in one table plus 1 and 0 in another make
      // 6.
      const written = outcome.results.reduce((sum, { inserted, updated }) => sum + inserted + updated, 0);
      const errors = outcome.results.reduce((sum, result) => sum + result.errors.length, 0);
      if (outcome.unfinished)
        notice.warning(
          `Sincronização incompleta: ${written} registros processados. Falta terminar ${outcome.unfinished.join(', ')}.`,
        );
      else if (errors > 0)
        notice.warning(`Sincronização concluída com ${errors} erros. ${written} registros processados`);
      else notice.success(`Sincronização concluída! ${written} registros processados`);
    },
  };
}

export type SyncPanel = ReturnType<typeof useSyncPanel>;
