/*
 * Signs people in, registers salespeople and requests portal access for buyers, then moves the
 * signed-in person on. A sign-up leaves a note in the tab's storage of what to join; once a user
 * may move on and no submit is running, useMoveOn takes up that note and picks the destination.
 * The busy flag ties the two halves together, as it holds back the move until the submit has
 * finished. Failures of signing in or up appear as notices, while a failed customer lookup is
 * returned as an error of its field.
 */
import { Alert, Code } from '@mantine/core';
import { IconShoppingBagCheck } from '@tabler/icons-react';
import { useEffect, useState } from 'react';
import { useNavigate, useSearchParams } from 'react-router';
import { PageSpinner } from '@/kit/page/PageSpinner';
import { useOnlineStatus } from '@/offline/connection/useOnlineStatus';
import { queryClient } from '@/offline/queries/queryClient';
import { errorMessageOf, explainFailure } from '@/shared/errors';
import { showTitledNotice } from '@/shared/notices';
import { tabText } from '@/shared/textStorage';
import { AuthForm } from '../components/AuthForm';
import { useAuth } from '../data/AuthProvider';
import { lookupCliente } from '../data/clienteLookup';
import { useCompanyBranding } from '../data/companyBranding';
import { isB2BCustomer, joinPendingCompany, pendingJoin } from '../data/joining';
import { profileApprovalQuery } from '../data/profileApproval';
import { vendedorAtualQuery } from '../data/roles';
import { useTenant } from '../data/TenantProvider';
import { authErrorText } from '../rules/authErrors';
import { type AuthErrors, type AuthMode, type AuthValues, safeReturnUrl } from '../rules/authForm';
import styles from './AuthPage.module.css';

/**
 * The connection state is read when the failure happens, so the wording can depend on being
 * offline at that moment.
 */
const errorTextOf = (error: unknown) => authErrorText(errorMessageOf(error), navigator.onLine);

const showFailure = (title: string, error: unknown) =>
  showTitledNotice({ title, description: errorTextOf(error), variant: 'destructive' });

export function AuthPage() {
  const [params] = useSearchParams();
  const { user, session, loading, signIn, signUp } = useAuth();
  const { isOnline } = useOnlineStatus();
  const [busy, setBusy] = useState(false);
  const invite = params.get('invite');
  /** Whoever tried to register by the link, and has a login from before, takes it up when he signs in. */
  const [invited, setInvited] = useState<string | null>(null);

  // A saved identity whose session the server has ended must find the form here, or nobody could sign in again.
  const mayMoveOn = user !== null && (session !== null || !isOnline);
  // A null id keeps the hook idle. When a submit ends with a session present, busy turns false,
  // the id appears and the effect runs.
  useMoveOn(mayMoveOn && !busy ? user.id : null, safeReturnUrl(params.get('returnUrl')));

  async function enter({ email, password }: AuthValues): Promise<AuthErrors> {
    // Only the address whose sign-up just failed takes the invite along. Someone else who signs in
    // on the same page, under another email, does not join by it.
    if (invite && email === invited) tabText.write(pendingJoin.invite, invite);
    const { error } = await signIn(email, password);
    if (error) {
      // Without this, a later sign-in in the same tab would still find the invite and act on it.
      tabText.remove(pendingJoin.invite);
      showFailure('Erro ao entrar', error);
    } else showTitledNotice({ title: 'Bem-vindo!', description: 'Login realizado com sucesso' });
    return {};
  }

  async function registerVendedor({ email, password, nome, codigoEmpresa }: AuthValues): Promise<AuthErrors> {
    // An invite wins over a typed company code; just one of the two is noted. It is written before
    // signUp, as the session may arrive while that call is still running.
    if (invite) tabText.write(pendingJoin.invite, invite);
    else tabText.write(pendingJoin.companyCode, codigoEmpresa.trim());
    const { error } = await signUp(email, password, nome);
    if (error) {
      tabText.remove(pendingJoin.invite);
      tabText.remove(pendingJoin.companyCode);
      // Remembered for enter(): if the address already has a login, signing in with it next
      // carries the invite over.
      setInvited(email);
      showFailure('Erro no cadastro', error);
    } else {
      showTitledNotice({
        title: 'Cadastro realizado!',
        description: invite
          ? 'Seu convite está sendo processado...'
          : 'Aguardando vinculação com a empresa...',
      });
    }
    return {};
  }

  async function requestB2BAccess(values: AuthValues): Promise<AuthErrors> {
    let cliente: Awaited<ReturnType<typeof lookupCliente>>;
    try {
      cliente = await lookupCliente(values.clienteCodigo, values.codigoEmpresa);
    } catch (error) {
      // Nothing has been noted yet at this point, so a failed lookup leaves nothing to undo and
      // the form can simply be sent again.
      return { clienteCodigo: `Não foi possível consultar o cliente agora. ${explainFailure(error)}` };
    }
    if (!cliente?.id) {
      return { clienteCodigo: 'Cliente não encontrado. Verifique o código ou CNPJ informado.' };
    }
    const companyCode = values.codigoEmpresa.trim();
    // The code is optional here; a blank one, also one of spaces only, leaves no note.
    if (companyCode) tabText.write(pendingJoin.companyCode, companyCode);
    // Noted first: a page that is loaded anew in the middle must not take the buyer for a colleague.
    tabText.write(pendingJoin.b2bCliente, cliente.id);
    const { error } = await signUp(values.email, values.password, values.nome);
    if (error) {
      // Both notes go, or the next person to sign in in this tab would be joined as this buyer.
      tabText.remove(pendingJoin.companyCode);
      tabText.remove(pendingJoin.b2bCliente);
      showFailure('Erro no cadastro', error);
      return {};
    }
    // Uses || rather than ??, so an empty trade name also falls through to the legal name and then
    // to the plain word.
    const name = cliente.nome_fantasia || cliente.razao_social || 'cliente';
    showTitledNotice({
      title: 'Cadastro realizado!',
      description: `Aguarde a aprovação do administrador para acessar o portal B2B de ${name}.`,
    });
    return {};
  }

  async function handleSubmit(mode: AuthMode, values: AuthValues): Promise<AuthErrors> {
    // Each mode has its own handler with the same signature, so a new AuthMode needs an entry
    // here.
    const submit = { login: enter, signup: registerVendedor, b2b: requestB2BAccess }[mode];
    // The session may arrive before the sign-up has noted what to join; moving on waits for both.
    setBusy(true);
    try {
      return await submit(values);
    } finally {
      // In finally, so that a handler that throws does not leave the page busy, which would block
      // moving on for good.
      setBusy(false);
    }
  }

  // During a submit a newly arrived session does not swap the form for the spinner; once busy
  // ends, the spinner covers the time until useMoveOn navigates.
  if (loading || (mayMoveOn && !busy)) return <PageSpinner fullScreen />;
  return (
    <main className={styles.page} data-long-form>
      <div className={styles.card}>
        <Brand invite={invite} />
        <AuthForm hasInvite={invite !== null} onSubmit={handleSubmit} />
        {isSampleOver() && (
          <Alert color="yellow" title="A empresa de exemplo envelheceu" mt="md">
            Ela parou no dia em que foi criada. Encerre o servidor e inicie com{' '}
            <Code style={{ whiteSpace: 'nowrap' }}>npm start -- --fresh</Code> para refazê-la com as datas de
            hoje.
          </Alert>
        )}
      </div>
    </main>
  );
}

/** Takes up what a sign-up left to join, then sends the person to their own start. */
function useMoveOn(userId: string | null, returnUrl: string) {
  const navigate = useNavigate();
  const { refetch } = useTenant();

  useEffect(() => {
    if (!userId) return;
    // Guards only the navigation. Joining and the prefetches carry on after a cleanup, but an
    // outdated run no longer moves the person.
    let isCurrent = true;
    void (async () => {
      const { joined } = await joinPendingCompany(userId);
      // The company data loaded earlier dates from before the join, so it is fetched again before
      // the person moves on.
      if (joined) await refetch();
      // The guard of the next screen goes by these: it finds them on their way.
      void queryClient.prefetchQuery(vendedorAtualQuery);
      void queryClient.prefetchQuery(profileApprovalQuery(userId));
      // Asked after the join has been awaited. A buyer goes to the portal whatever return address
      // was given.
      const destination = (await isB2BCustomer(userId)) ? '/b2b' : returnUrl;
      if (isCurrent) await navigate(destination);
    })();
    return () => {
      isCurrent = false;
    };
  }, [userId, returnUrl, navigate, refetch]);
}

/** It may have been left running for weeks, where nobody sees the terminal. */
const isSampleOver = () => {
  const until = import.meta.env.VITE_SAMPLE_UNTIL;
  // Without the variable there is no sample and no alert. A date that cannot be parsed compares as
  // false, so it shows none either.
  return until !== undefined && new Date(until) < new Date();
};

function Brand({ invite }: { invite: string | null }) {
  // Until branding is there, or where a field is empty, the emblem and the default texts stand in.
  const company = useCompanyBranding(invite);
  return (
    <header className={styles.brand}>
      {company?.logo_url ? (
        <img className={styles.logo} src={company.logo_url} alt="Logo da empresa" />
      ) : (
        <span className={styles.emblem} aria-hidden>
          <IconShoppingBagCheck size={34} stroke={1.6} />
        </span>
      )}
      <h1 className={styles.name}>{company?.nome_fantasia || 'Korvalo'}</h1>
      <p className={styles.subtitle}>{company?.razao_social || 'Automação de Força de Vendas'}</p>
    </header>
  );
}
