/** A column that somebody else has changed while it was being edited here. */
export type BothChanged = { label: string; mine: string; theirs: string };

type Asker = (changes: readonly BothChanged[]) => Promise<boolean>;
let asker: Asker | undefined;

/** The kit asks on the screen; answers how to stop. */
export function answerBothChanged(ask: Asker) {
  asker = ask;
  return () => {
    if (asker === ask) asker = undefined;
  };
}

let asked = 0;

/** A save that waits for the user is no sign of a silent line. */
export const isAskingUser = () => asked > 0;

/** Whether the user's own version goes over the other one. Without a screen there is nobody to ask: the last counts. */
export async function keepsOwnVersion(changes: readonly BothChanged[]): Promise<boolean> {
  if (!asker) return true;
  asked++;
  try {
    return await asker(changes);
  } finally {
    asked--;
  }
}
