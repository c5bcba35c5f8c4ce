/*
 * Holds which leader an administrator looks as and loads the leaders to choose from. The choice is
 * plain component state, so a reload or leaving the module ends it. Components and queries below
 * read it through `useLeadershipView` and change it through `setSelectedLeader`, which clears the
 * query string in the same step.
 */
import { createContext, type ReactNode, useCallback, useContext, useMemo, useState } from 'react';
import { useNavigate } from 'react-router';
import { useIsAdmin } from '@/access/data/roles';
import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import type { QueryLike } from '@/shared/queryLike';
import { LEADER_CARGO_ORDER, type TeamPerson } from '../rules/team';

/**
 * Enough to list and name a leader. `useCurrentLeader` reads the full record again by `id`, and so
 * notices one who is no longer active.
 */
export type LeaderOption = Pick<TeamPerson, 'id' | 'codigo' | 'nome' | 'cargo' | 'email' | 'user_id'>;

type LeadershipView = {
  /** Through whose eyes the module looks; `null` is the user's own view. */
  selectedLeader: LeaderOption | null;
  setSelectedLeader: (leader: LeaderOption | null) => void;
  /**
   * Empty until the list has been read and for whoever may not look as others; `leadersQuery`
   * tells these cases apart.
   */
  availableLeaders: readonly LeaderOption[];
  isLoadingLeaders: boolean;
  leadersQuery: QueryLike<LeaderOption[]>;
  isViewingAs: boolean;
  canViewAs: boolean;
};

/**
 * The null default is how `useLeadershipView` notices that no provider stands above.
 */
const LeadershipViewContext = createContext<LeadershipView | null>(null);

async function fetchLeaders(): Promise<LeaderOption[]> {
  // The picker groups by cargo in its own order, so what it keeps of this sorting is the order
  // within a group: by name, and by `id` where names are equal.
  const rows = dataOrThrow(
    await supabase
      .from('vendedores')
      .select('id, codigo, nome, cargo, email, user_id')
      .in('cargo', LEADER_CARGO_ORDER)
      .eq('ativo', true)
      .order('cargo')
      .order('nome')
      .order('id'),
  );
  // The cast checks nothing at run time: the selected columns and `LeaderOption` have to be
  // changed together.
  return rows as unknown as LeaderOption[];
}

/**
 * One array for all renders, so that an empty list does not look like a new one each time.
 */
const nobody: LeaderOption[] = [];

/** Stands around all pages of the module, so that the choice lasts between them and ends with the last one. */
export function LeadershipViewProvider({ children }: { children: ReactNode }) {
  const canViewAs = useIsAdmin().data === true;
  const [chosen, setChosen] = useState<LeaderOption | null>(null);
  const navigate = useNavigate();
  const setSelectedLeader = useCallback(
    (leader: LeaderOption | null) => {
      setChosen(leader);
      // Its filters name people of the former team.
      void navigate({ search: '' }, { replace: true });
    },
    [navigate],
  );
  const leadersQuery = useQuery({
    queryKey: ['leadership-leaders-for-view'],
    reads: ['vendedores'],
    queryFn: fetchLeaders,
    enabled: canViewAs,
  });
  // Derived instead of reset: once the role is no longer confirmed, the view is the user's own in
  // the same render, even though `chosen` still holds somebody.
  const selectedLeader = canViewAs ? chosen : null;
  const value = useMemo(
    () => ({
      selectedLeader,
      setSelectedLeader,
      availableLeaders: (canViewAs && leadersQuery.data) || nobody,
      isLoadingLeaders: leadersQuery.isLoading,
      leadersQuery,
      isViewingAs: selectedLeader !== null,
      canViewAs,
    }),
    [selectedLeader, setSelectedLeader, canViewAs, leadersQuery],
  );
  return <LeadershipViewContext value={value}>{children}</LeadershipViewContext>;
}

export function useLeadershipView(): LeadershipView {
  const view = useContext(LeadershipViewContext);
  if (!view) throw new Error('useLeadershipView must be used within a LeadershipViewProvider');
  return view;
}
