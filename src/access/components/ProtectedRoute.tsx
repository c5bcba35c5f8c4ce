/*
 * Gathers the sign-in, the seller record, the profile approval, the customer link and the
 * connection state, and hands them to `decideProtected`, which names one outcome. The switch turns
 * that outcome into the page, a spinner, a redirect or a message screen. The hooks run on each
 * render before the decision, so their order does not depend on it. Customers are sorted out only
 * after the outcome is "open", because they belong in the shop and not on these pages.
 */
import { Button } from '@mantine/core';
import { IconCloudOff, IconUserOff, IconWifiOff } from '@tabler/icons-react';
import { Fragment, type ReactNode } from 'react';
import { Navigate, useLocation } from 'react-router';
import { useQuery } from '@/backend/queries';
import { MessageScreen } from '@/kit/lists/MessageCard';
import { PageSpinner } from '@/kit/page/PageSpinner';
import { recheckConnection } from '@/offline/connection/monitor';
import { useOnlineStatus } from '@/offline/connection/useOnlineStatus';
import { isOfflineContextUsable, loadOfflineContext } from '@/offline/store/offlineContext';
import { useEffectiveUser } from '../data/AdminSimulationProvider';
import { useAuth } from '../data/AuthProvider';
import { readLastUserId } from '../data/lastUser';
import { profileApprovalQuery } from '../data/profileApproval';
import { useIsCliente, useVendedorAtual } from '../data/roles';
import { decideProtected } from '../rules/guardDecision';
import { useSessionEndedNotice } from './useSessionEndedNotice';
import { useTimeoutElapsed } from './useTimeoutElapsed';

/**
 * A missing id gives false before the device's storage is read. Otherwise the saved context is
 * loaded for the id and checked against that same id.
 */
const usableOffline = (userId: string | null | undefined) =>
  Boolean(userId) && isOfflineContextUsable(loadOfflineContext(userId), userId);

/** Lets in whoever is signed in, approved and active, also without a network when the device knows the person. */
export function ProtectedRoute({ children }: { children: ReactNode }) {
  const { user, loading, signOut } = useAuth();
  // Serves only as the remount key further down; the sign-in and the profile approval are judged
  // by the real user, even during a simulation.
  const { effectiveUserId } = useEffectiveUser();
  const vendedor = useVendedorAtual();
  const profile = useQuery(profileApprovalQuery(user?.id));
  // Who sells for the company is no customer of it, and need not wait for the question.
  const buying = useIsCliente(vendedor.data === null);
  const buyer = buying.data;
  const { isOnline } = useOnlineStatus();
  const waitedLongEnough = useTimeoutElapsed();
  const { pathname, search } = useLocation();
  useSessionEndedNotice(isOnline);

  // `signedIn` is also true for a user restored from the device, whose session is null. The two
  // offline checks differ in whose data they look at: the last user remembered by the device, or
  // the user now in the auth context. While online both are false without reading the storage.
  const decision = decideProtected({
    stillLoading: loading || vendedor.isLoading || profile.isLoading || buying.isLoading,
    waitedLongEnough,
    signedIn: user !== null,
    isOnline,
    lastUserUsableOffline: !isOnline && usableOffline(readLastUserId()),
    ownDataUsableOffline: !isOnline && usableOffline(user?.id),
    profile: profile.data,
    vendedor: vendedor.data,
  });

  switch (decision) {
    case 'open':
      // Both conditions count: a seller who also has a customer link stays on the company's pages.
      // Null means that the seller lookup found nobody, while undefined means that it has no
      // answer.
      if (buyer?.isCliente && vendedor.data === null) {
        // A customer login without a `clienteId` gets a message instead of the redirect.
        // ClienteRoute sends such a login back to "/", so a redirect to a page behind that guard
        // could go round in circles.
        return buyer.clienteId ? <Navigate to="/b2b" replace /> : <UnlinkedCustomer onSignOut={signOut} />;
      }
      // Another person, real or simulated, starts on a fresh screen: nothing read or typed for the last one stays.
      return <Fragment key={effectiveUserId}>{children}</Fragment>;
    case 'wait':
      return <PageSpinner fullScreen />;
    case 'sign-in':
      // Path and query are encoded together so that they stay one parameter: "/pedidos" with
      // "?status=aberto" becomes "/auth?returnUrl=%2Fpedidos%3Fstatus%3Daberto". With `replace`,
      // the back button does not return to the guarded address.
      return <Navigate to={`/auth?returnUrl=${encodeURIComponent(pathname + search)}`} replace />;
    case 'awaiting-approval':
      return <Navigate to="/aguardando-aprovacao" replace />;
    case 'session-expired-offline':
      // Both ways out load the page anew, so the auth provider starts again and asks for the
      // session once more.
      return (
        <MessageScreen
          icon={IconWifiOff}
          tone="neutral"
          title="Sessão expirada e sem conexão"
          text="Seus dados offline continuam salvos neste aparelho. Conecte-se à internet e entre novamente para sincronizar os pedidos pendentes."
          actions={
            <>
              <Button onClick={() => window.location.reload()}>Tentar novamente</Button>
              <Button component="a" href="/auth" variant="subtle">
                Ir para o login
              </Button>
            </>
          }
        />
      );
    case 'deactivated':
      return (
        <MessageScreen
          icon={IconUserOff}
          tone="danger"
          title="Acesso Desativado"
          text="Sua conta de vendedor foi desativada pelo administrador. Entre em contato com o suporte para mais informações."
          actions={
            <Button variant="default" onClick={signOut}>
              Sair do Sistema
            </Button>
          }
        />
      );
    // Asks for a new connection check without a reload; a changed online state renders this guard
    // again and the decision is taken afresh.
    case 'offline-unavailable':
      return (
        <MessageScreen
          icon={IconCloudOff}
          tone="neutral"
          title="Modo offline indisponível"
          text="Este aparelho ainda não tem seus dados validados. Conecte-se à internet uma vez para liberar o uso offline."
          actions={
            <Button variant="default" onClick={() => void recheckConnection()}>
              Verificar conexão
            </Button>
          }
        />
      );
  }
}

/**
 * Signing out is the one action here, since this login has neither a seller record nor a customer
 * to show.
 */
const UnlinkedCustomer = ({ onSignOut }: { onSignOut: () => void }) => (
  <MessageScreen
    icon={IconUserOff}
    tone="neutral"
    title="Acesso sem cliente"
    text="Seu login não está ligado a nenhum cliente da empresa. Fale com o seu vendedor para liberar a loja."
    actions={
      <Button variant="default" onClick={onSignOut}>
        Sair
      </Button>
    }
  />
);
