/*
 * Wraps the browser's Notification API in a React hook that tracks support and permission, asks
 * for permission and shows notifications. An effect copies the browser's state into React after
 * mounting, and both returned functions decide by that copy: requestPermission updates it with the
 * answer, and sendNotification does nothing until it says granted.
 */
import { useEffect, useState } from 'react';
import { notice } from '@/shared/notices';

const HOW_TO_LONG_MS = 6_000;
const APP_ICON = '/favicon.ico';

/** The device's own notifications, seen also while the app is in the background. */
export function useNotificationPermission() {
  const [supported, setSupported] = useState(false);
  const [permission, setPermission] = useState<NotificationPermission>('default');
  const isGranted = permission === 'granted';

  // Until this has run, supported is false, so an earlier call is answered as if the browser had
  // no notifications.
  useEffect(() => {
    if (!('Notification' in window)) return;
    setSupported(true);
    setPermission(Notification.permission);
  }, []);

  async function requestPermission(): Promise<boolean> {
    if (!supported) {
      notice.error('Seu navegador não suporta notificações');
      return false;
    }
    // Once denied, browsers answer without a prompt, so the user is told where to lift the block.
    if (permission === 'denied') {
      notice.error('Notificações bloqueadas', {
        description:
          'Clique no ícone de cadeado na barra de endereço do navegador e permita notificações para este site.',
        duration: HOW_TO_LONG_MS,
      });
      return false;
    }
    try {
      const answer = await Notification.requestPermission();
      setPermission(answer);
      // A dismissed prompt answers 'default': no notice appears, the result is false, and the user
      // can be asked again.
      if (answer === 'granted') notice.success('Notificações ativadas!');
      if (answer === 'denied') {
        notice.error('Notificações bloqueadas', {
          description: 'Para ativar, clique no ícone de cadeado na barra de endereço e permita notificações.',
          duration: HOW_TO_LONG_MS,
        });
      }
      return answer === 'granted';
    } catch (error) {
      console.error('Erro ao solicitar permissão de notificações:', error);
      notice.error('Erro ao solicitar permissão de notificações');
      return false;
    }
  }

  async function sendNotification(
    title: string,
    options: NotificationOptions = {},
  ): Promise<Notification | undefined> {
    if (!supported || !isGranted) {
      console.log('Notificações não disponíveis');
      return undefined;
    }
    // The caller's options come last, so their icon or badge wins.
    const shown = { icon: APP_ICON, badge: APP_ICON, ...options };
    try {
      const notification = new Notification(title, shown);
      notification.onclick = () => {
        window.focus();
        notification.close();
      };
      return notification;
    } catch {
      // Phones refuse the page's own notifications and show only those of its worker.
      try {
        // Without a registration nothing is shown and nothing is thrown. This path returns
        // undefined even on success, so undefined doesn't prove failure.
        const worker = await navigator.serviceWorker?.getRegistration();
        await worker?.showNotification(title, shown);
      } catch (error) {
        console.error('Erro ao enviar notificação:', error);
      }
      return undefined;
    }
  }

  return { supported, permission, isGranted, requestPermission, sendNotification };
}
