import { Button } from '@mantine/core';
import { IconUserOff } from '@tabler/icons-react';
import { Link } from 'react-router';
import { MessageCard } from '@/kit/lists/MessageCard';

export const NotAPromoter = () => (
  <MessageCard
    icon={IconUserOff}
    title="Acesso de Promotor"
    text="Seu usuário ainda não está cadastrado como promotor. Peça ao administrador para vinculá-lo em Configurações → Promotores."
    actions={
      <Button component={Link} to="/trade/configuracoes" variant="default">
        Abrir configurações
      </Button>
    }
  />
);
