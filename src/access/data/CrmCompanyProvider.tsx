/*
 * Reads the CRM company and the user's role in it, and shares both through a context. One query
 * makes the two reads in turn, since the role is looked up by the id of the company found first.
 * Consumers get flattened fields for everyday use and the query itself for telling a failure from
 * an empty answer.
 */
import { createContext, type ReactNode, useContext, useMemo } from 'react';
import { useAuth } from '@/access/data/AuthProvider';
import { supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import type { Database } from '@/backend/types';
import type { QueryLike } from '@/shared/queryLike';

type CrmCompany = Database['public']['Tables']['crm_companies']['Row'];
type Membership = { company: CrmCompany | null; companyRole: string | null };

/**
 * `hasCompany` is false while loading and after a failed first read as well, so by itself it does
 * not prove that there is no company.
 */
export type CrmCompanyContextValue = Membership & {
  loading: boolean;
  hasCompany: boolean;
  /** Tells a read that failed from a user without a company. */
  query: QueryLike<Membership>;
  refetch: () => Promise<void>;
};

const CrmCompanyContext = createContext<CrmCompanyContextValue | null>(null);

const NO_MEMBERSHIP: Membership = { company: null, companyRole: null };

async function fetchMembership(userId: string): Promise<Membership> {
  // Of several rows returned, the one with the lowest id is taken, so the choice stays the same
  // between reads. `limit(1)` is needed because `maybeSingle` treats more than one row as an
  // error.
  const found = await supabase.from('crm_companies').select('*').order('id').limit(1).maybeSingle();
  if (found.error) throw found.error;
  if (!found.data) return NO_MEMBERSHIP;
  const member = await supabase
    .from('crm_company_members')
    .select('role')
    .eq('company_id', found.data.id)
    .eq('user_id', userId)
    .maybeSingle();
  if (member.error) throw member.error;
  // A company without a member row for this user is still returned, with a null role.
  return { company: found.data, companyRole: member.data?.role ?? null };
}

/** The key names the user: an answer that arrives after somebody else has signed in is never his. */
export function CrmCompanyProvider({ children }: { children: ReactNode }) {
  const userId = useAuth().user?.id ?? null;
  const query = useQuery({
    queryKey: ['crm-company', userId],
    reads: ['crm_companies', 'crm_company_members'],
    enabled: userId !== null,
    queryFn: async () => {
      try {
        return await fetchMembership(userId as string);
      } catch (error) {
        console.error('Erro ao buscar empresa CRM:', error);
        // Thrown again after logging, so that the query ends as failed and not as an empty
        // membership.
        throw error;
      }
    },
  });

  const value = useMemo(() => {
    // Without a user the membership is empty, whatever the query still holds.
    const membership = (userId && query.data) || NO_MEMBERSHIP;
    return {
      ...membership,
      loading: query.isLoading,
      hasCompany: membership.company !== null,
      query,
      refetch: async () => void (await query.refetch()),
    };
  }, [userId, query]);
  return <CrmCompanyContext value={value}>{children}</CrmCompanyContext>;
}

export function useCrmCompany(): CrmCompanyContextValue {
  const value = useContext(CrmCompanyContext);
  if (!value) throw new Error('useCrmCompany must be used within a CrmCompanyProvider');
  return value;
}
