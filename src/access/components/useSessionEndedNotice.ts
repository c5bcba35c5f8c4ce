import { useEffect } from 'react';
import { useNavigate } from 'react-router';
import { hasStoredSession } from '@/backend/client';
import { notice } from '@/shared/notices';
import { useAuth } from '../data/AuthProvider';

const NOTICE_ID = 'sessao-encerrada';

/**
 * A session that the server has ended leaves the saved identity on the screen. Online that would be a trap: reads
 * come back empty and orders wait for ever, so the person is asked to sign in, without losing what is being typed.
 */
export function useSessionEndedNotice(isOnline: boolean) {
  const { user, session, loading } = useAuth();
  const navigate = useNavigate();
  const hasEnded = isOnline && !loading && user !== null && session === null && !hasStoredSession();

  useEffect(() => {
    if (!hasEnded) return;
    notice.warning('Sua sessão terminou', {
      id: NOTICE_ID,
      description: 'Entre novamente para atualizar os dados e enviar os pedidos pendentes.',
      duration: Number.POSITIVE_INFINITY,
      action: { label: 'Entrar', onClick: () => void navigate('/auth') },
    });
    return () => notice.dismiss(NOTICE_ID);
  }, [hasEnded, navigate]);
}
