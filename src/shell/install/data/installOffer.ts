/*
 * Keeps the browser's installation offer until the user asks for it. captureInstallPrompt must be
 * called before the browser fires its event; it parks the offer on window and announces it. Each
 * mounted useInstallPrompt copies it into state and rereads it on the two custom events, so when
 * one component uses the offer, the others drop it too.
 */
import { useEffect, useState } from 'react';
import { installBannerDismissal } from './dismissals';
import { isIosDevice, isStandaloneDisplay } from './platform';

type InstallOffer = Event & {
  prompt: () => Promise<unknown>;
  userChoice: Promise<{ outcome: 'accepted' | 'dismissed' }>;
};

declare global {
  interface Window {
    __deferredInstallPrompt?: InstallOffer | null;
  }
  interface WindowEventMap {
    beforeinstallprompt: InstallOffer;
  }
}

const CAPTURED = 'brisato:bip-captured';
const CONSUMED = 'brisato:bip-consumed';

/** Browsers make the offer once and early, often before the first screen is there to take it. */
export function captureInstallPrompt() {
  window.addEventListener('beforeinstallprompt', (offer) => {
    // Holds back the browser's own install prompt, so the page can open it later from a click.
    offer.preventDefault();
    window.__deferredInstallPrompt = offer;
    window.dispatchEvent(new Event(CAPTURED));
  });
  window.addEventListener('appinstalled', () => {
    window.__deferredInstallPrompt = null;
  });
}

export const getDeferredInstallPrompt = () => window.__deferredInstallPrompt ?? null;

export function consumeInstallPrompt() {
  window.__deferredInstallPrompt = null;
  window.dispatchEvent(new Event(CONSUMED));
}

export function useInstallPrompt() {
  // Starts true only in standalone display: an app installed earlier but opened in a browser tab
  // still counts as not installed.
  const [installed, setInstalled] = useState(isStandaloneDisplay);
  const [isIOS] = useState(isIosDevice);
  const [offer, setOffer] = useState(getDeferredInstallPrompt);

  useEffect(() => {
    const reread = () => setOffer(getDeferredInstallPrompt());
    const markInstalled = () => {
      setInstalled(true);
      setOffer(null);
    };
    // Catches an offer that came between the first render and this effect, before the listeners
    // were in place.
    reread();
    window.addEventListener(CAPTURED, reread);
    window.addEventListener(CONSUMED, reread);
    // Needed beside the custom events, because the global handler clears the offer on installation
    // without announcing it.
    window.addEventListener('appinstalled', markInstalled);
    return () => {
      window.removeEventListener(CAPTURED, reread);
      window.removeEventListener(CONSUMED, reread);
      window.removeEventListener('appinstalled', markInstalled);
    };
  }, []);

  async function promptInstall(): Promise<'accepted' | 'dismissed' | 'unavailable'> {
    // Falls back to window when the state has not caught up. With no offer in either place it
    // returns before the try, so nothing is consumed.
    const current = offer ?? getDeferredInstallPrompt();
    if (!current) return 'unavailable';
    try {
      await current.prompt();
      const { outcome } = await current.userChoice;
      if (outcome === 'accepted') setInstalled(true);
      return outcome;
    } catch {
      return 'unavailable';
    } finally {
      // An offer can be shown only once, whatever came of it.
      consumeInstallPrompt();
    }
  }

  // On iOS canInstall is true without any offer as long as the app isn't installed, so callers
  // must check isIOS before calling promptInstall.
  return {
    installed,
    isIOS,
    canInstall: offer !== null || (isIOS && !installed),
    promptInstall,
    wasRecentlyDismissed: installBannerDismissal.isRecent,
    markDismissed: installBannerDismissal.mark,
  };
}
