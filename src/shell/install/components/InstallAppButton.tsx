/*
 * Offers the installation with one button whose press leads to the Android package, the iOS steps,
 * the browser's own prompt or the steps by hand. An effect looks for a package on Android, while
 * useInstallPrompt tells what the browser allows. The help state names the one dialog that is
 * open, so two can't be open together. Inside the native app nothing is drawn.
 */
import { Button, type ButtonVariant } from '@mantine/core';
import { IconDownload } from '@tabler/icons-react';
import { type ReactNode, useEffect, useState } from 'react';
import { PlainDialog } from '@/kit/dialogs/PlainDialog';
import { formatDateTime } from '@/shared/dates';
import { isNativeApp } from '@/shared/device';
import { type ApkInfo, downloadApk, fetchApkInfo, hasApk } from '../data/androidPackage';
import { useInstallPrompt } from '../data/installOffer';
import { isAndroidDevice } from '../data/platform';
import styles from './install.module.css';

type Props = {
  className?: string;
  variant?: ButtonVariant;
  /**
   * Called when the user accepts the browser's prompt or starts the package download; closing a
   * dialog of steps doesn't call it.
   */
  onAfterInstall?: () => void;
  /** Also where the browser has made no offer yet: the steps by hand are then shown. */
  alwaysShow?: boolean;
};

/**
 * Each value opens one StepsDialog below; null in the state means that all are closed.
 */
type Help = 'android' | 'ios' | 'manual';

export function InstallAppButton({
  className,
  variant = 'outline',
  onAfterInstall,
  alwaysShow = true,
}: Props) {
  const { installed, isIOS, canInstall, promptInstall } = useInstallPrompt();
  // Until a package is known to be there, Android installs as other browsers do.
  const [offersApk, setOffersApk] = useState(false);
  const [help, setHelp] = useState<Help | null>(null);
  // May stay null although a package is offered: hasApk then checked the default address, and
  // downloadApk uses the same one. Only the version line is left out.
  const [apk, setApk] = useState<ApkInfo | null>(null);
  const isNative = isNativeApp();

  useEffect(() => {
    if (!isAndroidDevice() || isNative) return;
    // Two requests run one after the other, and the component may unmount meanwhile; the flag
    // keeps a late answer from setting state.
    let gone = false;
    void fetchApkInfo().then(async (info) => {
      const isThere = await hasApk(info);
      if (gone) return;
      setApk(info);
      setOffersApk(isThere);
    });
    return () => {
      gone = true;
    };
  }, [isNative]);

  // A package outranks the other tests, so someone using the browser shortcut, who counts as
  // installed, still sees the button. Without one, the button goes away when installed, or when
  // alwaysShow is false and there is nothing to offer: alwaysShow false with canInstall false
  // gives null, alwaysShow true leads to the manual steps.
  if (isNative || (!offersApk && (installed || (!alwaysShow && !canInstall)))) return null;

  // The order decides the outcome. iOS must be caught before canInstall, which is true there even
  // without a browser offer; promptInstall would then answer 'unavailable' and the press would
  // show nothing.
  async function handlePress() {
    if (offersApk) return setHelp('android');
    if (isIOS) return setHelp('ios');
    if (!canInstall) return setHelp('manual');
    // A refused or unavailable prompt ends quietly, without the callback.
    if ((await promptInstall()) === 'accepted') onAfterInstall?.();
  }

  const close = () => setHelp(null);
  return (
    <>
      <Button
        fullWidth
        variant={variant}
        className={className}
        leftSection={<IconDownload size={18} aria-hidden />}
        onClick={handlePress}
      >
        {offersApk ? 'Instalar app (Android)' : 'Instalar aplicativo'}
      </Button>
      <StepsDialog
        opened={help === 'android'}
        onClose={close}
        title="Instalar o app no Android"
        description="Este é o app completo, que funciona sem internet desde a primeira abertura. Baixe e instale — leva menos de um minuto."
        steps={[
          <>
            Toque em <b>Baixar e instalar</b>. O arquivo vai para a pasta de downloads.
          </>,
          <>
            Se o Android pedir, permita a instalação de <b>apps desta fonte</b> — é o app da empresa, não vem
            da Play Store.
          </>,
          <>
            Abra o arquivo baixado e confirme em <b>Instalar</b>.
          </>,
        ]}
        buttons={
          <>
            <Button variant="subtle" color="gray" onClick={close}>
              Agora não
            </Button>
            <Button
              leftSection={<IconDownload size={18} aria-hidden />}
              onClick={() => {
                // The download isn't awaited, so the callback runs as soon as it has been started.
                // The dialog isn't closed here, which leaves the remaining steps readable while
                // the file arrives.
                void downloadApk(apk);
                onAfterInstall?.();
              }}
            >
              Baixar e instalar
            </Button>
          </>
        }
      >
        {apk?.geradoEm && (
          <p>
            Versão {apk.versao || '—'} · gerada em {formatDateTime(apk.geradoEm)}
          </p>
        )}
        <p className={styles.warning}>
          Antes de instalar, conecte-se à internet e envie todos os pedidos que ainda estiverem na fila.
          Pedidos não enviados ficam guardados na versão antiga e não aparecem depois da atualização.
        </p>
        <p>
          Depois de instalar, use sempre o app instalado. O atalho do navegador guarda os dados offline em
          outro lugar, e pedidos feitos nele não são enviados pelo app.
        </p>
      </StepsDialog>
      <StepsDialog
        opened={help === 'manual'}
        onClose={close}
        title="Instalar aplicativo"
        description="Seu navegador ainda não exibiu o aviso automático de instalação. Você pode criar o atalho manualmente pelo menu do navegador."
        steps={[
          <>
            Abra o menu do navegador (ícone <b>⋮</b> no canto superior direito).
          </>,
          <>
            Toque em <b>Instalar aplicativo</b> ou <b>Adicionar à tela inicial</b>.
          </>,
        ]}
      />
      <StepsDialog
        opened={help === 'ios'}
        onClose={close}
        title="Instalar no iPhone / iPad"
        description="No Safari, siga os passos abaixo para adicionar o app à tela inicial:"
        steps={[
          <>
            Toque no botão <b>Compartilhar</b> na barra do Safari.
          </>,
          <>
            Escolha <b>Adicionar à Tela de Início</b>.
          </>,
          <>
            Confirme em <b>Adicionar</b>. O app aparecerá na sua tela inicial.
          </>,
        ]}
      />
    </>
  );
}

type StepsProps = {
  opened: boolean;
  onClose: () => void;
  title: string;
  description: string;
  /**
   * Rendered in the order given and keyed by index, which suits these fixed lists; steps that move
   * or carry state would need keys of their own.
   */
  steps: ReactNode[];
  /**
   * Replaces the single closing button, so whoever passes this must include a way to close.
   */
  buttons?: ReactNode;
  children?: ReactNode;
};

/**
 * Holds no state: the parent decides through opened, and the children stand between the numbered
 * steps and the buttons.
 */
function StepsDialog({ opened, onClose, title, description, steps, buttons, children }: StepsProps) {
  return (
    <PlainDialog opened={opened} onClose={onClose} title={title} size="sm">
      <div className={styles.dialog}>
        <p>{description}</p>
        <ol>
          {steps.map((step, index) => (
            <li key={index}>{step}</li>
          ))}
        </ol>
        {children}
        <div className={styles.buttons}>{buttons ?? <Button onClick={onClose}>Entendi</Button>}</div>
      </div>
    </PlainDialog>
  );
}
