import { useQuery } from '@tanstack/react-query';
import { dataOrThrow, supabase } from '@/backend/client';
import type { StoredCampaign } from '@/catalog/campaigns/rules/campaign';
import { readCatalogTable } from '@/offline/store/catalogRows';
import { todayKey } from '@/shared/dates';

async function fetchActiveCampaigns(): Promise<StoredCampaign[]> {
  const today = todayKey();
  if (navigator.onLine) {
    return dataOrThrow(
      await supabase
        .from('campanhas_comerciais')
        .select('*')
        .eq('ativo', true)
        .lte('dt_inicio', today)
        .gte('dt_fim', today)
        .order('id'),
    );
  }
  const saved = await readCatalogTable<StoredCampaign>('campanhas_comerciais');
  return saved.filter(
    ({ ativo, dt_inicio, dt_fim }) =>
      ativo !== false && (!dt_inicio || dt_inicio <= today) && (!dt_fim || dt_fim >= today),
  );
}

export const useCampanhasAtivas = () =>
  useQuery({ queryKey: ['campanhas-ativas'], queryFn: fetchActiveCampaigns, staleTime: 5 * 60_000 });
