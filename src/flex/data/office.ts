/*
 * Reads other people's budgets for those above them: accounts with their balances, one month's
 * ranking, the people somebody leads, and totals by month. The hooks hand `useQuery` a key, the
 * names the result depends on and a function that fetches, and hold the query back until the ids
 * it needs are known. The ranking collects its rows page by page and leaves the netting to
 * `rankMonth`.
 */
import { fetchSubordinados } from '@/access/data/hierarchy';
import { useIsAdmin, useMeuCargo } from '@/access/data/roles';
import { useTenant } from '@/access/data/TenantProvider';
import { dataOrThrow, supabase } from '@/backend/client';
import { fetchAllPages } from '@/backend/network';
import { useQuery } from '@/backend/queries';
import type { FlexProductFilter } from '@/catalog/flex/data/flexItems';
import { fetchInChunks } from '@/shared/chunks';
import { todayKey } from '@/shared/dates';
import type { VendedorId } from '@/shared/ids';
import { compareTexts } from '@/shared/text';
import { flexLeaderCargos, type RankedMovement, rankMonth } from '../rules/ranking';

/** What administrators and leaders see of other people's budgets. */

type Options = { enabled?: boolean };

export function useFlexUserAccounts({ enabled = true }: Options = {}) {
  // The query waits for a tenant, which is what makes `tenantId!` in the filter sound. The id is
  // also in the key, so rows kept for one tenant are not shown for another.
  const { tenantId } = useTenant();
  return useQuery({
    queryKey: ['flex-user-accounts', tenantId],
    reads: ['flex_user_account', 'vendedores'],
    queryFn: async () =>
      dataOrThrow(
        await supabase
          .from('flex_user_account')
          .select('*, vendedor:vendedores(id, nome, codigo)')
          .eq('tenant_id', tenantId!)
          .order('current_balance', { ascending: false })
          .order('id'),
      ),
    enabled: enabled && !!tenantId,
  });
}

export function useFlexMonthRanking(month: string, { enabled = true }: Options = {}) {
  const { tenantId } = useTenant();
  return useQuery({
    queryKey: ['flex-ranking-month', tenantId, month],
    reads: ['flex_transaction', 'vendedores', 'flex_abre_mes'],
    queryFn: async () => {
      // Only the running month makes this call, and before the first page is read, so that the
      // rows ranked are those it leaves behind. On 2026-12-05, "2026-12" makes it and "2026-11"
      // goes straight to reading.
      if (month === todayKey().slice(0, 7)) dataOrThrow(await supabase.rpc('flex_abre_mes'));
      // Pages are cut by position, so the order must be total: without `id`, rows with the same
      // `created_at` could land on two pages or on none.
      return rankMonth(
        (await fetchAllPages((first, last) =>
          supabase
            .from('flex_transaction')
            .select(
              'vendedor_id, transaction_type, amount, vendedor:vendedores!flex_transaction_vendedor_id_fkey(id, nome, codigo, cargo, ativo)',
            )
            .eq('tenant_id', tenantId!)
            .eq('reference_month', month)
            .order('created_at')
            .order('id')
            .range(first, last),
        )) as unknown as RankedMovement[],
      );
    },
    enabled: enabled && !!tenantId,
  });
}

async function fetchSubordinates(superiorId: VendedorId) {
  const people = await fetchInChunks(await fetchSubordinados(superiorId), async (some) =>
    dataOrThrow(
      await supabase
        .from('vendedores')
        .select('id, nome, codigo')
        .in('id', some)
        .eq('ativo', true)
        .order('nome')
        .order('id'),
    ),
  );
  // Each chunk is ordered only within itself. "Ana, Rui" and "Bia" would otherwise stay in that
  // order when joined.
  return people.sort((a, b) => compareTexts(a.nome, b.nome));
}

/** Nobody, for people who lead nobody. */
export function useFlexSubordinates() {
  const mine = useMeuCargo().data;
  // Undefined until it is known, hence the comparison with `false` below: an administrator's query
  // must not start in the meantime.
  const isAdmin = useIsAdmin().data;
  const leads = flexLeaderCargos.includes(mine?.cargo?.toLowerCase() ?? '');
  return useQuery({
    queryKey: ['flex-subordinate-vendedores', mine?.id],
    reads: ['hierarquia_comercial', 'vendedores'],
    queryFn: () => fetchSubordinates(mine!.id),
    enabled: !!mine && leads && isAdmin === false,
  });
}

/** What the movements of some months add up to, by kind, with the sign of what they did to the balance. */
export function useFlexMonthTotals(
  months: readonly string[],
  { vendedorId, produtoId, linhaId, grupoId }: FlexProductFilter & { vendedorId?: VendedorId },
  { enabled = true }: Options = {},
) {
  const { tenantId } = useTenant();
  return useQuery({
    queryKey: ['flex-resumo-mensal', tenantId, months, { vendedorId, produtoId, linhaId, grupoId }],
    reads: ['flex_transaction', 'itens_pedido', 'produtos'],
    // Filters that are absent or empty go out as null. The tenant is no argument of this call; it
    // only keys the result and holds the query back.
    queryFn: async () =>
      dataOrThrow(
        await supabase.rpc('flex_resumo_mensal', {
          p_meses: [...months],
          p_vendedor_id: vendedorId || null,
          p_produto_id: produtoId || null,
          p_linha_id: linhaId || null,
          p_grupo_id: grupoId || null,
        }),
      ),
    enabled: enabled && !!tenantId,
  });
}
