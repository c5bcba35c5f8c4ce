/*
 * Keeps a signed-in person waiting until their profile is both approved and active, then sends
 * them to the portal or the start page. The watched profile query drives two effects: one admits
 * and navigates, the other repeats a join request that is still pending. The text shown depends on
 * the same profile and on whether that request is still unsent.
 */
import { Button, Divider } from '@mantine/core';
import { IconClock } from '@tabler/icons-react';
import { useEffect, useState } from 'react';
import { useNavigate } from 'react-router';
import { useQuery } from '@/backend/queries';
import { MessageScreen } from '@/kit/lists/MessageCard';
import { useAuth } from '../data/AuthProvider';
import { hasPendingJoin, isB2BCustomer, joinPendingCompany } from '../data/joining';
import { admitApproved, profileWatchQuery } from '../data/profileApproval';

export function AguardandoAprovacaoPage() {
  const { user, signOut } = useAuth();
  const navigate = useNavigate();
  const [leaving, setLeaving] = useState(false);
  const [isUnsent, setIsUnsent] = useState(false);
  const { data: profile, dataUpdatedAt, isFetchedAfterMount } = useQuery(profileWatchQuery(user?.id));
  const userId = user?.id;

  useEffect(() => {
    // An answer from an earlier wait says nothing of today: the person may have been switched off since.
    if (!userId || !isFetchedAfterMount || profile?.aprovado !== true || profile.ativo !== true) return;
    // Runs before navigating, so the approval is handed over before the next screen is asked for.
    admitApproved(userId, profile);
    // Turns false when the effect is cleaned up, so a late buyer lookup cannot navigate after the
    // person has left.
    let isCurrent = true;
    // A buyer's place is the portal: the salesperson's start would greet them with goals and routes.
    void isB2BCustomer(userId).then((isBuyer) => {
      if (isCurrent) void navigate(isBuyer ? '/b2b' : '/', { replace: true });
    });
    return () => {
      isCurrent = false;
    };
  }, [userId, isFetchedAfterMount, profile, navigate]);

  // A request to join that the network swallowed is made again, or nobody would ever approve this person.
  useEffect(() => {
    // The time of the last answer is a dependency, so a newer answer tries again even if the
    // profile itself is unchanged. Whether something is still pending is read afresh after the
    // attempt.
    if (!userId || !dataUpdatedAt) return;
    if (hasPendingJoin()) void joinPendingCompany(userId).then(() => setIsUnsent(hasPendingJoin()));
  }, [userId, dataUpdatedAt]);

  async function handleLeave() {
    setLeaving(true);
    // Awaited first: the sign-in page would send a person who still has a user and session onward
    // again.
    await signOut();
    await navigate('/auth', { replace: true });
  }

  // Needs an explicit true and false. A profile that is unread, or was never approved, gets the
  // ordinary waiting text.
  const isSwitchedOff = profile?.aprovado === true && profile.ativo === false;
  return (
    <MessageScreen
      icon={IconClock}
      tone="warning"
      title="Aguardando Aprovação"
      text={
        <>
          <strong>
            {isSwitchedOff ? 'Seu acesso foi desativado.' : 'Sua conta foi criada com sucesso!'}
          </strong>
          {'\n\n'}
          {isSwitchedOff
            ? 'Fale com o administrador da empresa. Assim que ele reativar seu acesso, o sistema abre aqui mesmo.'
            : isUnsent
              ? 'Seu pedido de acesso ainda não chegou à empresa. Deixe esta página aberta: tentaremos de novo em instantes.'
              : 'Um administrador irá revisar seu cadastro em breve. Você receberá acesso ao sistema assim que sua conta for aprovada.'}
        </>
      }
      actions={
        <>
          <Divider w="100%" mb="xs" />
          <Button variant="default" loading={leaving} onClick={handleLeave}>
            Sair do Sistema
          </Button>
        </>
      }
    />
  );
}
