import { Button } from '@mantine/core';
import { IconHome, IconLock } from '@tabler/icons-react';
import { useNavigate } from 'react-router';
import { MessageScreen } from '@/kit/lists/MessageCard';

export function ModuloBloqueadoScreen({ moduloNome }: { moduloNome: string }) {
  const navigate = useNavigate();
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
        <Button fullWidth leftSection={<IconHome size={18} />} onClick={() => void navigate('/')}>
          Voltar ao início
        </Button>
      }
    />
  );
}
