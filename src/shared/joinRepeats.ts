const isPlain = (value: object) =>
  Array.isArray(value) || [Object.prototype, null].includes(Object.getPrototypeOf(value));

/** Null where two inputs cannot be compared by their text: files, maps, functions. */
export function comparableText(input: unknown): string | null {
  let isComparable = true;
  const text = JSON.stringify([input], (_name, value: unknown) => {
    if (typeof value === 'function' || (typeof value === 'object' && value !== null && !isPlain(value))) {
      isComparable = false;
    }
    return value;
  });
  return isComparable ? text : null;
}

/**
 * A second tap comes before the button can be switched off. While a call runs, the very same one asked for next is
 * answered by it; after any other call it counts again.
 */
export function joinRepeats<Input, Rest extends unknown[], Result>(
  run: (input: Input, ...rest: Rest) => Promise<Result>,
) {
  let last: { text: string; answer: Promise<Result> } | null = null;
  return (input: Input, ...rest: Rest): Promise<Result> => {
    const text = comparableText(input);
    if (text !== null && last?.text === text) return last.answer;
    const answer = run(input, ...rest);
    const mine = text === null ? null : { text, answer };
    last = mine;
    const forget = () => {
      if (last === mine) last = null;
    };
    answer.then(forget, forget);
    return answer;
  };
}
