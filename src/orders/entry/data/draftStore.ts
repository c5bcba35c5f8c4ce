import { createListeners } from '@/shared/listeners';
import { notice } from '@/shared/notices';
import { newDraft, type OrderDraft } from '../rules/draft';
import type { DraftEvent } from '../rules/events';
import { step } from '../rules/reduce';

/** Holds one order form's draft outside React, so that an event runs once and its result is there at once. */
export function createDraftStore() {
  let draft: OrderDraft = newDraft();
  const listeners = createListeners<OrderDraft>();
  return {
    read: () => draft,
    subscribe: (listener: () => void) => listeners.add(listener),
    send(event: DraftEvent): OrderDraft {
      const before = draft;
      const result = step(draft, event);
      draft = result.draft;
      if (draft !== before) listeners.notify(draft);
      for (const { kind, text } of result.notices) notice[kind](text);
      return draft;
    },
  };
}

export type DraftStore = ReturnType<typeof createDraftStore>;
