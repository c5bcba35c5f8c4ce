/*
 * Supplies the FLEX settings of a tenant, what follows from them (the switch and the rule for
 * credit above base) and a seller's balance for the month. Each read gives `fetchOrReadSaved` a
 * backend request and a second reader, which takes the device's saved rows or, for the tenant's
 * permission, answers `null`. `fetchSettings` serves both the plain settings and the effective
 * ones. The queries name the tables they read and the save names the table it changes, so a new
 * table in a request belongs in those lists too.
 */
import { useTenant } from '@/access/data/TenantProvider';
import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import { upsertRow } from '@/backend/rowWrites';
import type { Row } from '@/backend/types';
import { useWrite } from '@/backend/useWrite';
import { fetchOrReadSaved } from '@/offline/queries/fetchOrReadSaved';
import { tableAnsweredAt } from '@/offline/store/catalogReadiness';
import { readCatalogTable } from '@/offline/store/catalogRows';
import { todayKey } from '@/shared/dates';
import type { VendedorId } from '@/shared/ids';
import { toNumber } from '@/shared/toNumber';
import { monthBalance, openMonthOf } from '../rules/flex';

export type FlexSettings = Row<'flex_settings'>;
export type FlexAccount = Row<'flex_account'> & { vendedor: { nome: string; codigo: string | null } | null };

const fetchSettings = (tenantId: string) =>
  fetchOrReadSaved<FlexSettings | null>(
    async () =>
      dataOrThrow(await supabase.from('flex_settings').select('*').eq('tenant_id', tenantId).maybeSingle()),
    async () => {
      // The saved table is searched for the tenant's row; `null` matches what `maybeSingle` gives
      // for no row, so callers see one shape either way.
      const rows = await readCatalogTable<FlexSettings>('flex_settings');
      return rows.find((row) => row.tenant_id === tenantId) ?? null;
    },
  );

/** `isEdited`: a form asks anew, for the device's copy may be older than the last change. */
export function useFlexSettings({ isEdited = false } = {}) {
  const { tenantId } = useTenant();
  return useQuery({
    queryKey: ['flex-settings', tenantId],
    reads: ['flex_settings'],
    queryFn: () => (tenantId ? fetchSettings(tenantId) : null),
    enabled: !!tenantId,
    refetchOnMount: isEdited ? 'always' : true,
  });
}

export function useFlexEnabled() {
  const { tenantId, loading } = useTenant();
  const { data: settings = null, isLoading } = useFlexSettings();
  // Until the settings arrive, and also without a settings row, the switch reads as off;
  // `isLoading` tells the two apart. Without a tenant the query is disabled, so only the tenant's
  // own loading counts.
  return {
    flexEnabled: settings?.flex_enabled ?? false,
    settings,
    isLoading: loading || (!!tenantId && isLoading),
  };
}

export function useSaveFlexSettings() {
  const { tenantId } = useTenant();
  return useWrite({
    write: async (fields: Partial<Omit<FlexSettings, 'tenant_id'>>) => {
      if (!tenantId) throw new Error('Tenant não encontrado');
      // `tenant_id` comes after the spread, so the current tenant wins even if the fields carried
      // another one.
      return upsertRow(
        'flex_settings',
        { ...fields, tenant_id: tenantId, updated_at: new Date().toISOString() },
        'tenant_id',
      );
    },
    success: 'Configurações FLEX salvas',
    failure: 'Erro ao salvar configurações',
    changes: ['flex_settings'],
  });
}

/**
 * `generateCreditAboveBase` is the outcome; the other two stay visible so that a screen can tell
 * which side said no.
 */
export type FlexEffectiveSettings = {
  generateCreditAboveBase: boolean;
  superAdminAllows: boolean;
  tenantWants: boolean;
};

/** Credit above the base price needs the platform's permission and the company's wish; both default to yes. */
async function fetchEffectiveSettings(tenantId: string): Promise<FlexEffectiveSettings> {
  // The two requests don't depend on each other and run together; if either rejects, the whole
  // answer does.
  const [settings, tenant] = await Promise.all([
    fetchSettings(tenantId),
    fetchOrReadSaved<{ flex_allow_credit_above_base: boolean | null } | null>(
      async () =>
        dataOrThrow(
          await supabase
            .from('tenants')
            .select('flex_allow_credit_above_base')
            .eq('id', tenantId)
            .maybeSingle(),
        ),
      () => null,
    ),
  ]);
  // `??` replaces only a missing value: a stored `false` stays `false`, while `null` or no row
  // becomes `true`. A wish of `null` with a permission of `false` therefore gives no credit.
  const tenantWants = settings?.flex_generate_credit_above_base ?? true;
  const superAdminAllows = tenant?.flex_allow_credit_above_base ?? true;
  return { tenantWants, superAdminAllows, generateCreditAboveBase: tenantWants && superAdminAllows };
}

export function useFlexEffectiveSettings() {
  const { tenantId } = useTenant();
  return useQuery({
    queryKey: ['flex-effective-settings', tenantId],
    reads: ['flex_settings', 'tenants'],
    // The `!` rests on `enabled`, which keeps the query from running without a tenant.
    queryFn: () => fetchEffectiveSettings(tenantId!),
    enabled: !!tenantId,
    staleTime: 60_000,
  });
}

/**
 * Embeds the seller's name and code under the alias `vendedor`, the shape that `FlexAccount`
 * declares; the two must change together.
 */
export const ACCOUNT_COLUMNS = '*, vendedor:vendedores(nome, codigo)';

const fetchMonthBalance = (sellerId: VendedorId) =>
  fetchOrReadSaved(
    async () => toNumber(dataOrThrow(await supabase.rpc('flex_saldo_mes', { p_vendedor_id: sellerId }))),
    async (tellAge) => {
      // The age reported is that of the bookings, since the balance is summed from them; the
      // account only helps to find the month.
      tellAge(tableAnsweredAt('flex_transaction'));
      const accounts = await readCatalogTable<Row<'flex_account'>>('flex_account');
      const account = accounts.find(({ vendedor_id }) => vendedor_id === sellerId);
      // The first seven characters keep year and month, as in 2026-03. The account may be
      // undefined here when the device holds none for this seller.
      const month = openMonthOf(account, todayKey().slice(0, 7));
      const rows = await readCatalogTable<Row<'flex_transaction'>>('flex_transaction');
      // Only this seller's bookings of that one month go into the sum.
      return monthBalance(
        rows.filter((row) => row.vendedor_id === sellerId && row.reference_month === month),
      );
    },
  );

export const useFlexSaldoMes = (sellerId: VendedorId | null | undefined) =>
  useQuery({
    queryKey: ['flex-saldo-mes', sellerId],
    reads: ['flex_transaction', 'flex_saldo_mes'],
    queryFn: () => (sellerId ? fetchMonthBalance(sellerId) : null),
    enabled: !!sellerId,
    staleTime: 30_000,
  });
