import { confirmAction } from '@/kit/dialogs/confirmAction';
import { mayLeave } from '@/kit/dialogs/mayLeave';
import { isOfflineNow } from '@/offline/connection/monitor';

/** Signing out takes the catalog off the device, and without a network nobody gets in again. */
export async function maySignOut(): Promise<boolean> {
  const isSure =
    !isOfflineNow() ||
    (await confirmAction({
      title: 'Sair sem conexão?',
      message: 'Você só poderá entrar de novo, e fazer pedidos, quando o sinal voltar.',
      confirmLabel: 'Sair',
      danger: true,
    }));
  // Last: from its "yes" on nothing asks for the typed work any more.
  return isSure && mayLeave();
}
