/*
 * Supplies the campaigns that are active and valid today, from the backend or from the rows saved
 * on the device. Both readers apply the same limits, in which a missing start or end date leaves
 * that side open.
 */
import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import type { StoredCampaign } from '@/catalog/campaigns/rules/campaign';
import { fetchOrReadSaved } from '@/offline/queries/fetchOrReadSaved';
import { readCatalogTable } from '@/offline/store/catalogRows';
import { brazilianToday } from '@/shared/validity';

async function fetchCampaigns(today: string): Promise<StoredCampaign[]> {
  return dataOrThrow(
    await supabase
      .from('campanhas_comerciais')
      .select('*')
      .eq('ativo', true)
      .or(`dt_inicio.is.null,dt_inicio.lte.${today}`)
      .or(`dt_fim.is.null,dt_fim.gte.${today}`)
      .order('id'),
  );
}

async function readSavedCampaigns(today: string): Promise<StoredCampaign[]> {
  const saved = await readCatalogTable<StoredCampaign>('campanhas_comerciais');
  // The dates are compared as text, which works for year-first dates. Both end days are included.
  return saved.filter(
    ({ ativo, dt_inicio, dt_fim }) =>
      ativo !== false && (!dt_inicio || dt_inicio <= today) && (!dt_fim || dt_fim >= today),
  );
}

export const fetchActiveCampaigns = (today = brazilianToday()) =>
  fetchOrReadSaved(
    () => fetchCampaigns(today),
    () => readSavedCampaigns(today),
  );

export const useCampanhasAtivas = () =>
  useQuery({
    queryKey: ['campanhas-ativas'],
    reads: ['campanhas_comerciais'],
    // Wrapped in a function because the query passes its own context as first argument, which
    // would otherwise be taken for `today`.
    queryFn: () => fetchActiveCampaigns(),
    staleTime: 5 * 60_000,
  });
