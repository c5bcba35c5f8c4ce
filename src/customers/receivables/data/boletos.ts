/*
 * Reads a customer's bills from the server, with the rows saved on the device as the other source,
 * and offers them as a full list or as a summary. Both hooks go through fetchBoletos; the summary
 * asks for open bills only.
 */
import { supabase } from '@/backend/client';
import { fetchAllPages } from '@/backend/network';
import { useQuery } from '@/backend/queries';
import { fetchOrReadSaved } from '@/offline/queries/fetchOrReadSaved';
import { readCatalogTable } from '@/offline/store/catalogRows';
import { type Boleto, summarizeBoletos } from '../rules/boleto';

/** The ERP writes these; the app only reads them. */

const ofClienteOnDevice = async (clienteId: string) =>
  (await readCatalogTable<Boleto>('boletos'))
    .filter(({ cliente_id }) => cliente_id === clienteId)
    .sort((a, b) => (a.data_vencimento < b.data_vencimento ? -1 : 1));

/**
 * Shared by the server query and the device filter, so both sources leave out the same bills.
 */
const OPEN = ['aberto', 'vencido'];

async function savedBoletos(clienteId: string, onlyOpen: boolean): Promise<Boleto[]> {
  const bills = await ofClienteOnDevice(clienteId);
  return onlyOpen ? bills.filter(({ status }) => OPEN.includes(status)) : bills;
}

const readBoletos = (clienteId: string, onlyOpen: boolean) =>
  fetchAllPages<Boleto>((from, to) => {
    // Bills can share a due date. The id settles their order, or a bill could be repeated or
    // skipped between two pages.
    const page = supabase
      .from('boletos')
      .select('*')
      .eq('cliente_id', clienteId)
      .order('data_vencimento')
      .order('id')
      .range(from, to);
    return onlyOpen ? page.in('status', OPEN) : page;
  });

const fetchBoletos = (clienteId: string, onlyOpen = false) =>
  fetchOrReadSaved(
    () => readBoletos(clienteId, onlyOpen),
    () => savedBoletos(clienteId, onlyOpen),
  );

/** All of a customer's bills, the earliest due first. */
export const useBoletos = (clienteId: string | null | undefined) =>
  useQuery({
    queryKey: ['boletos', clienteId],
    reads: ['boletos'],
    // The cast holds because enabled keeps the query from running without an id.
    queryFn: () => fetchBoletos(clienteId as string),
    enabled: Boolean(clienteId),
  });

/**
 * Stands in when no customer is chosen: the query is disabled then, and callers still get a
 * summary instead of undefined.
 */
const NOTHING_OWED = summarizeBoletos([]);

/** For order entry, which warns about customers in arrears or refuses their orders. */
export const useBoletosSummary = (clienteId: string | null | undefined) =>
  useQuery({
    queryKey: ['boletos-summary', clienteId],
    reads: ['boletos'],
    queryFn: async () => summarizeBoletos(await fetchBoletos(clienteId as string, true)),
    enabled: Boolean(clienteId),
    ...(clienteId ? {} : { initialData: NOTHING_OWED }),
  });
