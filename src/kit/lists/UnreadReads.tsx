import { onlineManager, type Query, useQueryClient } from '@tanstack/react-query';
import { useEffect, useState } from 'react';
import parts from '../look/parts.module.css';
import { isAnythingTold, isTold, subscribeTold } from './toldFailures';
import { UnreadAlert } from './UnreadNote';

/** Reads fail in bursts, and whoever tells of one is drawn a moment later. */
const PAUSE_MS = 100;

const isUnread = ({ state, observers }: Query) =>
  state.status === 'error' &&
  state.data === undefined &&
  !isTold(state.error) &&
  observers.some(({ options }) => options.enabled !== false && options.meta?.isOnScreen);

const NONE: readonly Query[] = [];

/**
 * What every page and dialog says when something on it could not be read and nothing in its place tells so: without
 * it a zero, an empty list or a missing warning would pass for the truth.
 */
export function UnreadReads({ isOverPage = false }) {
  const cache = useQueryClient().getQueryCache();
  const [unread, setUnread] = useState(NONE);
  const [isAsking, setIsAsking] = useState(false);
  // What failed before a dialog was opened belongs to the page under it, and is told there.
  const [since] = useState(() => (isOverPage ? Date.now() : 0));

  useEffect(() => {
    let timer: ReturnType<typeof setTimeout> | undefined;
    const look = () => {
      timer = undefined;
      // Without a line everybody knows why something is missing: it is said once.
      const isSaid = !onlineManager.isOnline() && isAnythingTold();
      const found = isSaid
        ? NONE
        : cache.findAll({ predicate: (query) => isUnread(query) && query.state.errorUpdatedAt >= since });
      setUnread((before) => (found.length + before.length === 0 ? before : found));
    };
    const lookSoon = () => {
      timer ??= setTimeout(look, PAUSE_MS);
    };
    const stops = [cache.subscribe(lookSoon), subscribeTold(lookSoon)];
    lookSoon();
    return () => {
      clearTimeout(timer);
      for (const stop of stops) stop();
    };
  }, [cache, since]);

  if (unread.length === 0 && !isAsking) return null;
  // Whoever works without a line all day needs no alert on each page, and what is missing comes by itself.
  if (!onlineManager.isOnline()) {
    return (
      <p className={parts.quiet} role="status">
        Nem tudo aqui está neste aparelho: o que falta pode aparecer vazio ou zerado.
      </p>
    );
  }
  const askAgain = async () => {
    setIsAsking(true);
    await Promise.allSettled(unread.map((query) => query.fetch()));
    setIsAsking(false);
  };
  return (
    <UnreadAlert isAsking={isAsking} onAsk={() => void askAgain()}>
      Nem tudo aqui pôde ser carregado: o que falta pode aparecer vazio ou zerado.
    </UnreadAlert>
  );
}
