/** Longer than a list may take to follow the letter, or the letter alone would be measured. */
const QUIET_MS = 200;
const BETWEEN_WORDS_MS = 800;

/** From the deed to the last frame that it changed. Lists may follow a frame or two after the letter. */
export function msToPainted(deed: () => void): Promise<number> {
  return new Promise((resolve) => {
    let painted = 0;
    let isDrawing = false;
    const start = performance.now();
    const observer = new MutationObserver(() => {
      if (isDrawing) return;
      isDrawing = true;
      requestAnimationFrame(() => {
        // Runs once the frame has been handed over for painting.
        const { port1, port2 } = new MessageChannel();
        port1.onmessage = () => {
          painted = performance.now();
          isDrawing = false;
        };
        port2.postMessage(null);
      });
    });
    observer.observe(document.body, {
      subtree: true,
      childList: true,
      characterData: true,
      attributes: true,
    });
    deed();
    const check = () => {
      if (isDrawing || !painted || performance.now() - painted < QUIET_MS) return setTimeout(check, 10);
      observer.disconnect();
      resolve(painted - start);
    };
    check();
  });
}

/** As the keyboard does it: React hears only of values that it hasn't set itself. */
function typeInto(input: HTMLInputElement, value: string) {
  Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value')!.set!.call(input, value);
  input.dispatchEvent(new Event('input', { bubbles: true }));
}

/** Every word letter by letter, as from one keyboard that never waits. */
export async function timeTyping(input: HTMLInputElement, words: readonly string[]): Promise<number[]> {
  const times: number[] = [];
  for (const word of words) {
    for (let end = 1; end <= word.length; end++) {
      times.push(await msToPainted(() => typeInto(input, word.slice(0, end))));
    }
    typeInto(input, '');
    // What the backend still has to say about the last word must not be taken for the next one's answer.
    await new Promise((rested) => setTimeout(rested, BETWEEN_WORDS_MS));
  }
  return times;
}

/** The time of every frame until `stop` is called. */
export function watchFrames(): { stop: () => number[] } {
  const times: number[] = [];
  let last = performance.now();
  let request = requestAnimationFrame(function next(now) {
    times.push(now - last);
    last = now;
    request = requestAnimationFrame(next);
  });
  return {
    stop: () => {
      cancelAnimationFrame(request);
      return times.slice(1);
    },
  };
}
