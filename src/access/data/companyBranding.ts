import { useState } from 'react';
import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import { companyText } from '@/shared/enteredCompany';
import { parseJsonLeniently } from '@/shared/json';

export type CompanyBranding = {
  logo_url: string | null;
  nome_fantasia: string | null;
  razao_social: string | null;
};

const DEVICE_KEY = 'app:companyBranding';

/** Outlives the session: the device stays with its company, and nobody signed out could ask which one that is. */
export function keepCompanyBranding(company: CompanyBranding | null) {
  const { logo_url = null, nome_fantasia = null, razao_social = null } = company ?? {};
  companyText.write(DEVICE_KEY, JSON.stringify({ logo_url, nome_fantasia, razao_social }));
}

const readFirstCompany = async (): Promise<CompanyBranding> =>
  dataOrThrow(
    await supabase
      .from('empresa_configuracoes')
      .select('logo_url, nome_fantasia, razao_social')
      .limit(1)
      .single(),
  );

/** Name and logo for people who are not signed in yet: the device's own company, or on a new one the first. */
export function useCompanyBranding(): CompanyBranding | undefined {
  const [own] = useState(() => parseJsonLeniently<CompanyBranding>(companyText.read(DEVICE_KEY)));
  const first = useQuery({
    queryKey: ['empresa-marca'],
    reads: ['empresa_configuracoes'],
    queryFn: readFirstCompany,
    retry: false,
    enabled: !own,
  });
  return own ?? first.data;
}
