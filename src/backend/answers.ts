/** Answers carry data and an error side by side; here the error becomes a thrown one with the backend's text. */
export function dataOrThrow<T>(answer: { data: T; error: { message: string } | null }): NonNullable<T> {
  if (answer.error) throw new Error(answer.error.message, { cause: answer.error });
  return answer.data as NonNullable<T>;
}

/** For what may be missing without harm, such as a name beside a note: a failure counts as none, and is logged. */
export function dataOrNone<T>(answer: { data: T; error: { message: string } | null }): T | null {
  if (answer.error) console.warn('Leitura dispensável falhou:', answer.error.message);
  return answer.error ? null : answer.data;
}

/** The same for a read of several steps. */
export function readOrNone<T, None>(read: Promise<T>, none: None): Promise<T | None> {
  return read.catch((error: Error) => {
    console.warn('Leitura dispensável falhou:', error.message);
    return none;
  });
}
