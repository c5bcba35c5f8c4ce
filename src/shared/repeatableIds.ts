import { newId } from './ids';
import { comparableText } from './joinRepeats';

export type RepeatableIds = (name?: string) => string;
type Attempt = RepeatableIds & { settle: () => void };

/**
 * Ids that a write keeps from one try to the next. Another content is another thing: it must never take the place
 * of one whose answer was lost, but which may have arrived.
 */
export function repeatableIds() {
  const waiting = new Map<string, Map<string, string>>();
  return (content: unknown): Attempt => {
    const text = comparableText(content);
    const ids = (text !== null && waiting.get(text)) || new Map<string, string>();
    if (text !== null) waiting.set(text, ids);
    const idOf = (name = '') => {
      const id = ids.get(name) ?? newId();
      ids.set(name, id);
      return id;
    };
    return Object.assign(idOf, { settle: () => void (text !== null && waiting.delete(text)) });
  };
}
