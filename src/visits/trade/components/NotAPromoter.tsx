/*
 * Tells a user who is not registered as a promoter how to get access, giving AdminHint both a
 * request to pass on to an administrator and the route where promoters are registered.
 */
import { IconUserOff } from '@tabler/icons-react';
import { AdminHint } from '@/access/components/AdminHint';
import { MessageCard } from '@/kit/lists/MessageCard';

export const NotAPromoter = () => (
  <MessageCard
    icon={IconUserOff}
    title="Acesso de Promotor"
    text={
      <>
        Seu usuário ainda não está cadastrado como promotor.{' '}
        <AdminHint
          ask="Peça ao administrador para cadastrá-lo em Configurações → Promotores, com o e-mail deste login."
          deed="Cadastrar promotores"
          to="/trade/configuracoes"
        />
      </>
    }
  />
);
