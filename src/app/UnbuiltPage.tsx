import { IconHammer } from '@tabler/icons-react';
import type { ReactNode } from 'react';
import { MessageScreen } from '@/kit/lists/MessageCard';

/** Stands at the address of a screen that does not exist yet. */
export const UnbuiltPage = ({ actions }: { actions?: ReactNode }) => (
  <MessageScreen
    icon={IconHammer}
    title="Esta tela ainda não existe"
    text="O endereço está certo, mas esta parte do sistema ainda não foi construída."
    actions={actions}
  />
);
