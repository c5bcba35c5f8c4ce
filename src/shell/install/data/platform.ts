/** Windows phones name the iPhone in their user agent, too. */
const WINDOWS_PHONE = /Windows Phone|IEMobile/i;

const userAgent = () => (typeof navigator === 'undefined' ? '' : navigator.userAgent);

export const isAndroidDevice = () => /android/i.test(userAgent());

export function isStandaloneDisplay(): boolean {
  try {
    const onHomeScreen = (navigator as Navigator & { standalone?: boolean }).standalone === true;
    return onHomeScreen || window.matchMedia('(display-mode: standalone)').matches;
  } catch {
    return false;
  }
}

const hasTouch = () => typeof document !== 'undefined' && 'ontouchend' in document;

/** An iPad calls itself a Macintosh; only the touch screen gives it away. */
export function isIosDevice(): boolean {
  const agent = userAgent();
  if (WINDOWS_PHONE.test(agent)) return false;
  return /iPad|iPhone|iPod/.test(agent) || (agent.includes('Macintosh') && hasTouch());
}

export function isSafariUserAgent(): boolean {
  const agent = userAgent();
  return agent.includes('Safari') && !/CriOS|FxiOS|EdgiOS|OPiOS/.test(agent);
}
