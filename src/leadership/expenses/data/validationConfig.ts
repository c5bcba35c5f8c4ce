/*
 * Reads and saves a company's rules for checking receipts, held as one row per tenant. Saving
 * looks the row up first and then updates it or inserts the first one, so callers pass only the
 * fields they change and need not know whether any exist.
 */
import { useTenant } from '@/access/data/TenantProvider';
import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import { insertRow, updateRow } from '@/backend/rowWrites';
import { useWrite } from '@/backend/useWrite';

export type ValidationFields = {
  validation_enabled: boolean;
  require_valid_document: boolean;
  auto_flag_on_violation: boolean;
  prohibited_terms: string[];
};

const readConfig = async (tenantId: string) => {
  // No row gives null, which is a normal answer here; more than one row for the tenant would be an
  // error.
  const row = await supabase
    .from('expense_validation_config')
    .select('*')
    .eq('tenant_id', tenantId)
    .maybeSingle();
  return dataOrThrow(row) as (ValidationFields & { id: string }) | null;
};

/** Null until the company has saved any. */
export function useExpenseValidationConfig() {
  const { tenantId } = useTenant();
  return useQuery({
    queryKey: ['expense-validation-config', tenantId],
    reads: ['expense_validation_config'],
    queryFn: () => readConfig(tenantId!),
    enabled: tenantId !== null,
  });
}

export function useSaveExpenseValidationConfig() {
  const { tenantId } = useTenant();
  return useWrite({
    write: async (fields: Partial<ValidationFields>, ids) => {
      if (!tenantId) throw new Error('Tenant não identificado');
      // Read afresh rather than taken from the screen's query, which may be stale or not loaded
      // yet. An update sends just the given fields, and the others keep their stored values.
      const stored = await readConfig(tenantId);
      return stored
        ? updateRow('expense_validation_config', stored.id, fields)
        : insertRow('expense_validation_config', { id: ids(), tenant_id: tenantId, ...fields });
    },
    success: 'Configuração salva com sucesso',
    failure: 'Erro ao salvar configuração',
    changes: ['expense_validation_config'],
  });
}
