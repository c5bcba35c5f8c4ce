import { useQuery } from '@tanstack/react-query';
import { dataOrThrow, supabase } from '@/backend/client';

export type CompanyBranding = {
  logo_url: string | null;
  nome_fantasia: string | null;
  razao_social: string | null;
};

/** Name and logo for people who are not signed in yet. */
export const useCompanyBranding = () =>
  useQuery({
    queryKey: ['empresa-marca'],
    queryFn: async () =>
      dataOrThrow(
        await supabase
          .from('empresa_configuracoes')
          .select('logo_url, nome_fantasia, razao_social')
          .limit(1)
          .single(),
      ) as CompanyBranding,
    retry: false,
  });
