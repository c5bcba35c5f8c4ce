import { deviceText } from '@/shared/textStorage';

const DAY_MS = 24 * 60 * 60 * 1000;

/** Remembers on this device that the user sent a hint away, so that it stays away for some days. */
const dismissal = (key: string, days: number) => ({
  isRecent: (now = Date.now()) => now - Number(deviceText.read(key) || Number.NaN) < days * DAY_MS,
  mark: (now = Date.now()) => void deviceText.write(key, String(now)),
});

export const installBannerDismissal = dismissal('pwa-install-dismissed-at', 7);
export const apkHintDismissal = dismissal('apk.aviso.dispensado_em', 3);

const IOS_HINT_KEY = 'ios-install-prompt-dismissed-v1';

/** Closed once, the iPhone steps never come back on this device. */
export const iosHintDismissal = {
  isMarked: () => deviceText.read(IOS_HINT_KEY) !== null,
  mark: dismissal(IOS_HINT_KEY, 0).mark,
};
