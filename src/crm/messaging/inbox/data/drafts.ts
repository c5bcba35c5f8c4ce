import { useSyncExternalStore } from 'react';
import { storedUserId } from '@/backend/client';
import { newId } from '@/shared/ids';
import { createListeners } from '@/shared/listeners';

type Draft = {
  text: string;
  isSending: boolean;
  /** Keeps its id until it is known to have arrived: tried again, the same words are the same message. */
  attempt?: { content: string; id: string };
};

const NOTHING: Draft = { text: '', isSending: false };
const drafts = new Map<string, Draft>();
const listeners = createListeners<null>();
const keyOf = (conversationId: string) => `${storedUserId()} ${conversationId}`;

export const draftOf = (conversationId: string) => drafts.get(keyOf(conversationId)) ?? NOTHING;

export function changeDraft(conversationId: string, changes: Partial<Draft>) {
  drafts.set(keyOf(conversationId), { ...draftOf(conversationId), ...changes });
  listeners.notify(null);
}

/** What is typed belongs to its talk, whichever one is open by the time it has been sent. */
export const useDraft = (conversationId: string) =>
  useSyncExternalStore(listeners.add, () => draftOf(conversationId));

const isTyped = () => [...drafts.values()].some(({ text }) => text !== '');

/** In whichever talk. */
export const useHasDrafts = () => useSyncExternalStore(listeners.add, isTyped);

export function attemptOf(conversationId: string, content: string): string {
  const earlier = draftOf(conversationId).attempt;
  return earlier?.content === content ? earlier.id : newId();
}
