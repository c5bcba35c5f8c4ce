/*
 * Wraps the general SQL editor with a catalog of one company's external tables and columns,
 * fetched when the editor asks for them.
 */
import { useState } from 'react';
import { SqlEditor } from '@/sql/components/SqlEditor';
import type { SqlCatalog } from '@/sql/rules/biReply';
import { workspaceMappingAccess } from '../data/workspaceSync';

/** Without a connection the field is still one for SQL, only without suggestions. */
function catalogOf(tenantId: string): SqlCatalog {
  const { externalTables, externalColumns } = workspaceMappingAccess(tenantId);
  // Builds a catch handler for a given message: it logs the failure and answers with an empty
  // list, so the mapping that follows still has an array.
  const orNone = (text: string) => (error: unknown) => {
    console.error(text, error);
    return [];
  };
  return {
    listTables: async () =>
      (await externalTables().catch(orNone('Failed to load external tables for autocomplete:'))).map(
        (table_name) => ({ table_name }),
      ),
    // Only column names are available here, so the type the catalog requires is left blank.
    getColumns: async (table) =>
      (await externalColumns(table).catch(orNone(`Failed to load columns for ${table}:`))).map(
        (column_name) => ({ column_name, data_type: '' }),
      ),
  };
}

type Props = { tenantId: string; value: string; onChange: (text: string) => void; placeholder?: string };

/** Knows the tables of the company's outside database. */
export function WorkspaceSqlEditor({ tenantId, ...field }: Props) {
  // Built once per mount, so the editor gets the same catalog object on every render. A different
  // tenant needs a fresh mount.
  const [catalog] = useState(() => catalogOf(tenantId));
  return <SqlEditor label="SQL" minHeight={180} catalog={catalog} {...field} />;
}
