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

async function readInvitingCompany(invite: string): Promise<CompanyBranding> {
  const [company] = dataOrThrow(await supabase.rpc('get_empresa_do_convite', { invitation_token: invite }));
  return { logo_url: company?.logo_url ?? null, nome_fantasia: company?.nome ?? null, razao_social: null };
}

/**
 * Name and logo for people who are not signed in yet: the company that invites them, that of the device, or on a new
 * device the first.
 */
export function useCompanyBranding(invite: string | null): CompanyBranding | undefined {
  const [own] = useState(() => parseJsonLeniently<CompanyBranding>(companyText.read(DEVICE_KEY)));
  const first = useQuery({
    queryKey: ['empresa-marca'],
    reads: ['empresa_configuracoes'],
    queryFn: readFirstCompany,
    retry: false,
    enabled: !own && !invite,
  });
  const inviting = useQuery({
    queryKey: ['empresa-do-convite', invite],
    reads: ['get_empresa_do_convite'],
    queryFn: () => readInvitingCompany(invite!),
    retry: false,
    enabled: invite !== null,
    meta: { keptOnDevice: false },
  });
  return invite === null ? (own ?? first.data) : inviting.data;
}
