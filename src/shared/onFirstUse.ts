/**
 * Made when it is first asked for, and then kept. What knows a language (`Intl`) takes a slow phone up to a tenth of a
 * second to make: built while the scripts load, it would hold up every start of the app.
 */
export function onFirstUse<Made>(make: () => Made): () => Made {
  let made: { value: Made } | undefined;
  return () => {
    made ??= { value: make() };
    return made.value;
  };
}
