/*
 * Raises two installation notices: the general offer, and the Android package for people already
 * using the shortcut. Both wait in effects and remember a dismissal on the device. They don't meet
 * at the start, because standalone display, which the second requires, makes the first count as
 * installed.
 */
import { useEffect, useRef } from 'react';
import { isNativeApp } from '@/shared/device';
import { notice } from '@/shared/notices';
import { downloadApk, fetchApkInfo } from '../data/androidPackage';
import { apkHintDismissal } from '../data/dismissals';
import { useInstallPrompt } from '../data/installOffer';
import { isAndroidDevice, isStandaloneDisplay } from '../data/platform';

const BANNER_DELAY_MS = 4_000;
const BANNER_SHOWN_MS = 12_000;

/** Offers the installation once a visit, when the user has settled in. Draws nothing itself. */
export function InstallBanner() {
  const { installed, isIOS, canInstall, promptInstall, wasRecentlyDismissed, markDismissed } =
    useInstallPrompt();
  // The effect runs again whenever its inputs change; this ref keeps a later run from raising a
  // second notice.
  const raised = useRef(false);
  // promptInstall is a new function on every render. Listed as a dependency it would restart the
  // 4-second wait each time; the ref gives the click the latest one instead.
  const prompt = useRef(promptInstall);
  prompt.current = promptInstall;

  useEffect(() => {
    if (isNativeApp() || raised.current || installed || !canInstall || wasRecentlyDismissed()) return;
    const timer = setTimeout(() => {
      // Set only when the timer fires: a change of inputs during the wait cancels the timer, and
      // the next run must be free to start another.
      raised.current = true;
      notice.info('Instalar o Korvalo?', {
        description: isIOS
          ? 'Toque em Compartilhar > Adicionar à Tela de Início no Safari.'
          : 'Abra o app direto da tela inicial, mais rápido e em tela cheia.',
        icon: 'download',
        inPage: true,
        duration: BANNER_SHOWN_MS,
        action: isIOS ? undefined : { label: 'Instalar', onClick: () => void prompt.current() },
        cancel: { label: 'Agora não', onClick: () => markDismissed() },
        onDismiss: () => markDismissed(),
      });
    }, BANNER_DELAY_MS);
    return () => clearTimeout(timer);
  }, [installed, canInstall, isIOS, wasRecentlyDismissed, markDismissed]);

  return null;
}

/** Who uses the shortcut on Android is told of the package, which opens without a network from its first start. */
export function useApkUpgradeToast() {
  useEffect(() => {
    if (isNativeApp() || !isAndroidDevice() || !isStandaloneDisplay() || apkHintDismissal.isRecent()) return;
    let gone = false;
    const putAway = () => apkHintDismissal.mark();
    void fetchApkInfo().then((info) => {
      // Without a description no notice is raised, nor after an unmount.
      if (!info || gone) return;
      notice.info('Instale o app Android', {
        id: 'apk-upgrade',
        description:
          'Você está usando o atalho do navegador. O app instalado abre sem internet e é onde os pedidos offline ficam guardados.',
        duration: Number.POSITIVE_INFINITY,
        inPage: true,
        action: {
          label: 'Baixar',
          // Downloading counts as an answer too, so the notice rests for the same three days as
          // after a dismissal.
          onClick: () => {
            void downloadApk(info);
            putAway();
          },
        },
        cancel: { label: 'Depois', onClick: putAway },
        onDismiss: putAway,
      });
    });
    return () => {
      gone = true;
    };
  }, []);
}
