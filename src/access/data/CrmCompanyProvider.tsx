import {
  createContext,
  type ReactNode,
  useCallback,
  useContext,
  useEffect,
  useMemo,
  useRef,
  useState,
} from 'react';
import { useAuth } from '@/access/data/AuthProvider';
import { supabase } from '@/backend/client';
import type { Database } from '@/backend/types';

type CrmCompany = Database['public']['Tables']['crm_companies']['Row'];

export type CrmCompanyContextValue = {
  company: CrmCompany | null;
  companyRole: string | null;
  loading: boolean;
  hasCompany: boolean;
  refetch: () => Promise<void>;
};

const CrmCompanyContext = createContext<CrmCompanyContextValue | null>(null);

type Membership = { company: CrmCompany | null; companyRole: string | null };
const NO_MEMBERSHIP: Membership = { company: null, companyRole: null };

async function fetchMembership(userId: string): Promise<Membership> {
  const found = await supabase.from('crm_companies').select('*').limit(1).maybeSingle();
  if (found.error) throw found.error;
  if (!found.data) return NO_MEMBERSHIP;
  const member = await supabase
    .from('crm_company_members')
    .select('role')
    .eq('company_id', found.data.id)
    .eq('user_id', userId)
    .maybeSingle();
  if (member.error) throw member.error;
  return { company: found.data, companyRole: member.data?.role ?? null };
}

export function CrmCompanyProvider({ children }: { children: ReactNode }) {
  const userId = useAuth().user?.id ?? null;
  const [membership, setMembership] = useState(NO_MEMBERSHIP);
  const [loading, setLoading] = useState(true);
  const latestUser = useRef(userId);

  const refetch = useCallback(async () => {
    latestUser.current = userId;
    let read = NO_MEMBERSHIP;
    try {
      if (userId) read = await fetchMembership(userId);
    } catch (error) {
      console.error('Erro ao buscar empresa CRM:', error);
    }
    // An answer that arrives after the user has changed belongs to nobody.
    if (latestUser.current !== userId) return;
    setMembership(read);
    setLoading(false);
  }, [userId]);

  useEffect(() => void refetch(), [refetch]);

  const value = useMemo(
    () => ({ ...membership, loading, hasCompany: membership.company !== null, refetch }),
    [membership, loading, refetch],
  );
  return <CrmCompanyContext value={value}>{children}</CrmCompanyContext>;
}

export function useCrmCompany(): CrmCompanyContextValue {
  const value = useContext(CrmCompanyContext);
  if (!value) throw new Error('useCrmCompany must be used within a CrmCompanyProvider');
  return value;
}
