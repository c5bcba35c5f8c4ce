import { IconUserOff } from '@tabler/icons-react';
import { MessageCard } from '@/kit/lists/MessageCard';

/** Only administrators may open the settings that it names: nobody else is sent there. */
export const NotAPromoter = () => (
  <MessageCard
    icon={IconUserOff}
    title="Acesso de Promotor"
    text="Seu usuário ainda não está cadastrado como promotor. Peça ao administrador para vinculá-lo em Configurações → Promotores."
  />
);
