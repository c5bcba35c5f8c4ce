/**
 * The notice of the write has told a failure: the dialog stays open, with everything typed. `markFailure` may show
 * beside the fields what was refused.
 */
export const closeWhenDone = (
  write: Promise<unknown>,
  close: () => void,
  markFailure: (error: unknown) => void = () => {},
) => write.then(close, markFailure);
