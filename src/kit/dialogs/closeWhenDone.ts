/** The notice of the write has told a failure: the dialog only stays open, with everything typed. */
export const closeWhenDone = (write: Promise<unknown>, close: () => void) => write.then(close, () => {});
