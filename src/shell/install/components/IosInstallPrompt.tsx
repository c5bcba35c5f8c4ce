/*
 * Shows iPhone and iPad users in Safari how to add the app to the home screen. After mounting, an
 * effect checks device, display and an earlier dismissal, then reveals the hint with a short
 * delay. Both buttons store the dismissal.
 */
import { Button, CloseButton } from '@mantine/core';
import { IconShare2, IconSquareRoundedPlus } from '@tabler/icons-react';
import { useEffect, useState } from 'react';
import parts from '@/kit/look/parts.module.css';
import { iosHintDismissal } from '../data/dismissals';
import { isIosDevice, isSafariUserAgent, isStandaloneDisplay } from '../data/platform';
import styles from './install.module.css';

const SHOW_AFTER_MS = 2_500;

/** iPhones never offer the installation by themselves: the steps are told once. */
export function IosInstallPrompt() {
  const [shown, setShown] = useState(false);

  useEffect(() => {
    // Checked once per mount. Other iOS browsers are left out because the text describes Safari's
    // own menu.
    if (!isIosDevice() || isStandaloneDisplay() || !isSafariUserAgent() || iosHintDismissal.isMarked())
      return;
    const timer = setTimeout(() => setShown(true), SHOW_AFTER_MS);
    // Leaving within the 2.5 seconds cancels the hint without marking it, so a later mount can
    // still show it.
    return () => clearTimeout(timer);
  }, []);

  if (!shown) return null;
  const putAway = () => {
    iosHintDismissal.mark();
    setShown(false);
  };
  return (
    <aside className={styles.hint} aria-label="Instalação">
      <div className={parts.line} data-spread>
        <strong>Instale o Korvalo no iPhone</strong>
        <CloseButton onClick={putAway} aria-label="Fechar" />
      </div>
      <p>
        Use offline e abra como um app. Toque em <IconShare2 size={18} aria-hidden /> <b>Compartilhar</b> e
        depois em <IconSquareRoundedPlus size={18} aria-hidden /> <b>Adicionar à Tela de Início</b>.
      </p>
      <Button size="sm" variant="outline" onClick={putAway}>
        Entendi
      </Button>
    </aside>
  );
}
