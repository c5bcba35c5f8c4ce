import type { Session } from '@supabase/supabase-js';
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
import { supabase } from '@/backend/client';
import { isOfflineNow } from '@/offline/connection/monitor';
import { countUnsentWork } from '@/offline/outbox/countUnsentWork';
import { queryClient } from '@/offline/queries/queryClient';
import { clearOfflineData, clearOfflineDataOnLogout, forgetEnteredCompany } from '@/offline/store/cleaning';
import {
  getOfflineUserSnapshot,
  isOfflineContextUsable,
  loadOfflineContext,
  patchOfflineContext,
} from '@/offline/store/offlineContext';
import { clearQueryCache } from '@/offline/store/queryCache';
import { enteredCompany, leaveCompany } from '@/shared/enteredCompany';
import { asLoginId } from '@/shared/ids';
import { notice } from '@/shared/notices';
import { countOf } from '@/shared/text';
import { tabText } from '@/shared/textStorage';
import { ADMIN_SIMULATION_KEY } from '../rules/adminSimulation';
import { type AuthOutcome, endBackendSession, logActivity, signIn, signUp } from './authCalls';
import type { User } from './currentUser';
import { endCompanyPass } from './endCompanyPass';
import { onSignedOutElsewhere, readLastUserId, writeLastUserId } from './lastUser';

export type AuthContextValue = {
  /** Also set without a network, from what the device knows of the last user; `session` is null then. */
  user: User | null;
  session: Session | null;
  loading: boolean;
  signIn: (email: string, password: string) => Promise<AuthOutcome>;
  signUp: (email: string, password: string, nome: string) => Promise<AuthOutcome>;
  signOut: () => Promise<void>;
};

const AuthContext = createContext<AuthContextValue | null>(null);

export function useAuth(): AuthContextValue {
  const value = useContext(AuthContext);
  if (!value) throw new Error('useAuth must be used within an AuthProvider');
  return value;
}

/** Somebody has asked to sign out, and the page was loaded anew for it. */
const SIGN_OUT_KEY = 'app:signOut';

/** Without a network the session read may hang; nobody should look at an empty screen for longer. */
const LONGEST_START_MS = 1500;
export function buildOfflineUser(userId: string | null): User | null {
  if (!userId || !isOfflineContextUsable(loadOfflineContext(userId), userId)) return null;
  const snapshot = getOfflineUserSnapshot(userId);
  if (!snapshot?.userId) return null;
  return {
    id: asLoginId(snapshot.userId),
    aud: 'authenticated',
    role: 'authenticated',
    ...(snapshot.email ? { email: snapshot.email } : {}),
    app_metadata: {},
    user_metadata: snapshot.nome ? { nome: snapshot.nome } : {},
    created_at: new Date(snapshot.updatedAt || Date.now()).toISOString(),
  };
}

/** Everything read for one person. Orders and visits that still wait to be sent are never touched. */
export async function clearUserCaches(): Promise<void> {
  // Emptied before the first wait: by then the next user's reads are running, and they must survive.
  const steps = [() => queryClient.clear(), clearQueryCache, clearOfflineData];
  for (const step of steps) {
    try {
      await step();
    } catch (error) {
      console.warn('[auth] Falha ao limpar dados do usuário anterior:', error);
    }
  }
}

/** Whoever leaves a shared device would else believe that all has arrived. */
function tellUnsentWork(count: number) {
  if (count === 0) return;
  notice.warning(countOf(count, 'registro ainda não foi enviado', 'registros ainda não foram enviados'), {
    description: 'O envio continua quando você entrar de novo neste aparelho.',
    duration: 12_000,
  });
}

type AuthState = Pick<AuthContextValue, 'user' | 'session' | 'loading'>;

export function AuthProvider({ children }: { children: ReactNode }) {
  const [state, setState] = useState<AuthState>({ user: null, session: null, loading: true });
  const lastUserId = useRef<string | null>(null);
  const isSigningOut = useRef(false);

  useEffect(() => {
    lastUserId.current = readLastUserId();
    let initialAnswerHandled = false;

    function applySession(session: Session | null, isChange: boolean) {
      // The saved identity still stands then: it would come back for a moment, as if the session had been lost.
      if (!session && isSigningOut.current) return;
      const previousId = lastUserId.current;
      if (!session) {
        const offlineUser = buildOfflineUser(previousId);
        if (offlineUser) {
          setState({ user: offlineUser, session: null, loading: false });
          return;
        }
      }
      const user = (session?.user as User | undefined) ?? null;
      const userId = user?.id ?? null;
      if (previousId && userId && previousId !== userId) {
        // The next person starts in a company of their own, where what the operator left is cleared away.
        if (enteredCompany) return leaveCompany('/');
        void clearUserCaches();
      } else if (isChange && previousId && !userId) {
        console.warn('[auth] Sessão encerrada sem contexto offline utilizável');
      }
      if (userId !== previousId) {
        lastUserId.current = userId;
        writeLastUserId(userId);
      }
      if (user) {
        const { nome } = user.user_metadata;
        patchOfflineContext(user.id, {
          email: user.email ?? null,
          nome: typeof nome === 'string' ? nome : null,
        });
      }
      setState({ user, session, loading: false });
    }

    const { data } = supabase.auth.onAuthStateChange((_event, session) => applySession(session, true));
    const handleInitialAnswer = (session: Session | null) => {
      if (initialAnswerHandled) return;
      initialAnswerHandled = true;
      applySession(session, false);
    };
    supabase.auth.getSession().then(
      (answer) => handleInitialAnswer(answer.data.session),
      () => handleInitialAnswer(null),
    );
    const showOfflineUser = () => {
      const offlineUser = buildOfflineUser(lastUserId.current);
      if (offlineUser) setState({ user: offlineUser, session: null, loading: false });
      return offlineUser !== null;
    };
    // Every morning the session of the day before has expired, and without a network its renewal only costs time.
    if (isOfflineNow()) showOfflineUser();
    const timer = setTimeout(() => {
      if (initialAnswerHandled || showOfflineUser()) return;
      setState((current) => ({ ...current, loading: false }));
    }, LONGEST_START_MS);

    // What this tab still shows would be there for whoever uses the device next.
    const stopListening = onSignedOutElsewhere(() => {
      if (isSigningOut.current) return;
      lastUserId.current = null;
      queryClient.clear();
      setState({ user: null, session: null, loading: false });
    });

    return () => {
      initialAnswerHandled = true;
      stopListening();
      clearTimeout(timer);
      data.subscription.unsubscribe();
    };
  }, []);

  const signOut = useCallback(async () => {
    if (enteredCompany) {
      await endCompanyPass();
      // What the device keeps of the operator's own company goes, too, and only its pages can reach that.
      await forgetEnteredCompany();
      tabText.write(SIGN_OUT_KEY, 'true');
      return leaveCompany('/');
    }
    await logActivity('logout', null);
    const unsent = await countUnsentWork().catch(() => 0);
    const leavingUserId = lastUserId.current;
    isSigningOut.current = true;
    await endBackendSession();
    await clearUserCaches();
    await clearOfflineDataOnLogout(leavingUserId ?? undefined);
    lastUserId.current = null;
    setState({ user: null, session: null, loading: false });
    writeLastUserId(null);
    tabText.remove(ADMIN_SIMULATION_KEY);
    isSigningOut.current = false;
    tellUnsentWork(unsent);
  }, []);

  useEffect(() => {
    if (!tabText.read(SIGN_OUT_KEY)) return;
    tabText.remove(SIGN_OUT_KEY);
    void signOut();
  }, [signOut]);

  const value = useMemo(() => ({ ...state, signIn, signUp, signOut }), [state, signOut]);
  return <AuthContext value={value}>{children}</AuthContext>;
}
