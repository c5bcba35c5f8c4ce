/*
 * Supplies the reports and figures that show how offline loads went. One part polls the device for
 * its last report and for a diagnostic of scope, readiness and row counts. The other reads
 * offline_sync_reports from the server, either for the signed-in user or for a period and
 * optionally one seller. Seller names are looked up in a second request and joined to the rows
 * here.
 */
import { dataOrThrow, readOrNone, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import { fetchInChunks } from '@/shared/chunks';
import type { VendedorId } from '@/shared/ids';
import type { SyncStepRecord } from '../rules/catalogLoad';
import type { ReportSeller } from '../rules/syncReports';
import { catalogBlockReason, readCatalogReadiness } from '../store/catalogReadiness';
import { countCatalogRows } from '../store/catalogRows';
import { getOfflineScope, loadOfflineContext } from '../store/offlineContext';
import { readLastSyncReport } from './catalogDownload';

/**
 * Server answers are cast to this type, so nothing checks at run time that the columns match.
 */
export type ServerSyncReport = {
  id: string;
  user_id: string | null;
  vendedor_id: VendedorId | null;
  vendedor_codigo: string | null;
  started_at: string;
  total_ms: number;
  status: string;
  steps: SyncStepRecord[] | null;
};

export type TenantSyncReport = ServerSyncReport & ReportSeller;

/**
 * Each name is both the table to count and the key of its count in the copied text.
 */
const DIAGNOSED_TABLES = [
  'clientes',
  'clientes_vendedores',
  'produtos',
  'precos_produto',
  'condicoes_pagamento',
  'empresa_configuracoes',
] as const;

/** Read from the device alone: these two work without a network, too. */
export const useLocalSyncReport = () =>
  useQuery({
    queryKey: ['offline-sync-local-report'],
    reads: [],
    queryFn: readLastSyncReport,
    networkMode: 'always',
    refetchInterval: 5_000,
    staleTime: 0,
  });

export const useLoadDiagnostic = () =>
  useQuery({
    queryKey: ['offline-escopo-diagnostico'],
    reads: [],
    queryFn: readLoadDiagnostic,
    networkMode: 'always',
    refetchInterval: 10_000,
  });

/** The user copies this as text for support, so its names are part of the format. */
export async function readLoadDiagnostic() {
  const escopo = getOfflineScope();
  const readiness = readCatalogReadiness();
  const motivoBloqueio = catalogBlockReason(escopo.userId, escopo.tenantId);
  // Without a user or a stored context, vendedor and isAdmin come out null, which means unknown
  // and not "no".
  const context = escopo.userId ? loadOfflineContext(escopo.userId) : null;
  const contagens: Record<string, number> = {};
  // The tables are counted one after another, and one failing count rejects the whole diagnostic.
  for (const table of DIAGNOSED_TABLES) contagens[table] = await countCatalogRows(table);
  return {
    escopo,
    vendedor: context?.vendedor ?? null,
    isAdmin: context?.isAdmin ?? null,
    readiness,
    motivoBloqueio,
    contagens,
  };
}

export type LoadDiagnostic = Awaited<ReturnType<typeof readLoadDiagnostic>>;

async function fetchMyReports(limit: number): Promise<ServerSyncReport[]> {
  const { data, error } = await supabase.auth.getUser();
  // Without an answer nobody knows whose reports these would be; that is no empty history.
  if (error) throw error;
  // Signed out without an error gives an empty list, while a failed lookup throws above.
  if (!data.user) return [];
  const answer = await supabase
    .from('offline_sync_reports')
    .select('*')
    .eq('user_id', data.user.id)
    .order('started_at', { ascending: false })
    .limit(limit);
  return dataOrThrow(answer) as unknown as ServerSyncReport[];
}

export const useMyOfflineSyncReports = ({ limit = 20 }: { limit?: number } = {}) =>
  useQuery({
    queryKey: ['offline-sync-reports', 'me', limit],
    reads: ['offline_sync_reports'],
    queryFn: () => fetchMyReports(limit),
  });

type TenantReportOptions = {
  vendedorId?: VendedorId | null;
  fromDays?: number;
  limit?: number;
  enabled?: boolean;
};

async function fetchTenantReports(
  vendedorId: VendedorId | null,
  fromDays: number,
  limit: number,
): Promise<TenantSyncReport[]> {
  // The window goes back by calendar days and keeps the time of day: 7 days before 10:00 on 20 May
  // is 10:00 on 13 May, local time, sent as UTC.
  const since = new Date();
  since.setDate(since.getDate() - fromDays);
  const reports = supabase
    .from('offline_sync_reports')
    .select('*')
    .gte('started_at', since.toISOString())
    .order('started_at', { ascending: false })
    .limit(limit);
  // Nothing is sent until the builder is awaited, so the seller filter added after the limit still
  // applies before the rows are cut off.
  const rows = dataOrThrow(
    await (vendedorId ? reports.eq('vendedor_id', vendedorId) : reports),
  ) as unknown as ServerSyncReport[];

  // Rows without a seller add nothing and repeated ones count once: a, null, a gives just a.
  const sellerIds = [...new Set(rows.flatMap((row) => row.vendedor_id || []))];
  // Without the names the rows are still worth showing.
  const sellers = await readOrNone(
    fetchInChunks(sellerIds, async (ids) =>
      dataOrThrow(await supabase.from('vendedores').select('id, nome, codigo').in('id', ids)),
    ),
    [],
  );
  const sellerById = new Map(sellers.map((seller) => [seller.id, seller]));
  // The code stored with the report wins over the seller's present one. An empty stored code
  // counts as none, so '' with a seller code of '12' resolves to '12'.
  return rows.map((row) => {
    const seller = row.vendedor_id ? sellerById.get(row.vendedor_id) : undefined;
    return {
      ...row,
      vendedor_nome: seller?.nome ?? null,
      vendedor_codigo_resolvido: row.vendedor_codigo || seller?.codigo || null,
    };
  });
}

export const useTenantOfflineSyncReports = ({
  vendedorId = null,
  fromDays = 7,
  limit = 200,
  enabled = true,
}: TenantReportOptions = {}) =>
  useQuery({
    queryKey: ['offline-sync-reports', 'tenant', vendedorId, fromDays, limit],
    reads: ['offline_sync_reports', 'vendedores'],
    // The start of the window is worked out at each fetch, so it moves on although the key holds
    // only the number of days.
    queryFn: () => fetchTenantReports(vendedorId, fromDays, limit),
    enabled,
  });
