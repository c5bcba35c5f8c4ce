/** What was typed in a search and is not yet in the address, with the entry of the history that it belongs to. */
let typed: { entry: string; name: string; text: string } | undefined;

/** As the router names it. */
export const presentEntry = (): string => window.history.state?.key ?? 'default';

/** Somebody who comes back finds it, too, though he left before it could be written. */
export const unwrittenText = (entry: string, name: string) =>
  typed?.entry === entry && typed.name === name ? typed.text : undefined;

function write() {
  if (typed?.entry !== presentEntry()) return;
  const { name, text } = typed;
  typed = undefined;
  const params = new URLSearchParams(window.location.search);
  if (text) params.set(name, text);
  else params.delete(name);
  const query = params.toString();
  try {
    window.history.replaceState(
      window.history.state,
      '',
      `${window.location.pathname}${query && `?${query}`}`,
    );
  } catch {
    // Some browsers refuse after a hundred changes within seconds; the next letter brings the address up to date.
  }
}

export function rememberTyped(entry: string, name: string, text: string) {
  typed = { entry, name, text };
}

/** Writing takes as long as drawing a list: the list comes first. */
export function writeAfterDrawing() {
  if (typed) requestAnimationFrame(() => setTimeout(write));
}

/** The address as it stands now: a search writes into it without telling the router at every letter. */
export function currentParams() {
  write();
  return new URLSearchParams(window.location.search);
}

// Whoever leaves at once takes the last letters along.
for (const leaving of ['pointerdown', 'visibilitychange', 'pagehide']) {
  window.addEventListener(leaving, write, { capture: true });
}
const isLetter = ({ key, altKey, ctrlKey, metaKey }: KeyboardEvent) =>
  key?.length === 1 && !altKey && !ctrlKey && !metaKey;
window.addEventListener('keydown', (event) => isLetter(event) || write(), { capture: true });
