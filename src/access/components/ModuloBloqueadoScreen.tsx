/*
 * Tells the user that a module is not enabled for the company and offers a way back to the start
 * page. A login known to be a customer's gets a second button that signs out through the auth
 * context.
 */
import { Button } from '@mantine/core';
import { IconHome, IconLock } from '@tabler/icons-react';
import { useNavigate } from 'react-router';
import { MessageScreen } from '@/kit/lists/MessageCard';
import { useAuth } from '../data/AuthProvider';
import { useIsCliente } from '../data/roles';

export function ModuloBloqueadoScreen({ moduloNome }: { moduloNome: string }) {
  const navigate = useNavigate();
  const { signOut } = useAuth();
  // The portal may be the only place that a customer's login has.
  const isBuyer = useIsCliente().data?.isCliente;
  // Until the customer lookup has data, `isBuyer` is undefined and the second button stays hidden;
  // the way back does not depend on that lookup.
  return (
    <MessageScreen
      icon={IconLock}
      tone="neutral"
      title="Módulo não disponível"
      text={
        <>
          O módulo <strong>{moduloNome}</strong> não está habilitado para sua empresa.
          {'\n'}Entre em contato com o administrador da plataforma para ativar este recurso.
        </>
      }
      actions={
        <>
          <Button fullWidth leftSection={<IconHome size={18} />} onClick={() => void navigate('/')}>
            Voltar ao início
          </Button>
          {isBuyer && (
            <Button fullWidth variant="default" onClick={signOut}>
              Sair
            </Button>
          )}
        </>
      }
    />
  );
}
