const DAY_MS = 24 * 60 * 60 * 1000;

function storedTime(key: string): number {
  try {
    return Number(localStorage.getItem(key) || Number.NaN);
  } catch {
    return Number.NaN;
  }
}

/** Remembers on this device that the user sent a hint away, so that it stays away for some days. */
function dismissal(key: string, days: number) {
  return {
    isRecent: (now = Date.now()) => now - storedTime(key) < days * DAY_MS,
    mark(now = Date.now()) {
      try {
        localStorage.setItem(key, String(now));
      } catch {
        // Without storage the hint merely comes back at the next start.
      }
    },
  };
}

export const installBannerDismissal = dismissal('pwa-install-dismissed-at', 7);
export const apkHintDismissal = dismissal('apk.aviso.dispensado_em', 3);

const IOS_HINT_KEY = 'ios-install-prompt-dismissed-v1';

/** Closed once, the iPhone steps never come back on this device. */
export const iosHintDismissal = {
  isMarked() {
    try {
      return localStorage.getItem(IOS_HINT_KEY) !== null;
    } catch {
      return false;
    }
  },
  mark: dismissal(IOS_HINT_KEY, 0).mark,
};
