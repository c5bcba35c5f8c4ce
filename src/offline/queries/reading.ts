import type { Query } from '@tanstack/query-core';
import { readCatalogReadiness } from '../store/catalogReadiness';

export type LateAnswer = { answer: unknown; at: number };

/** One read for a query. What it begins before its first wait belongs to it. */
export type Reading = {
  query: Query;
  /** When the server gave what the device has answered with in its place. */
  savedAt: number | null;
  /** Requests begun so far. */
  asked: number;
};

let underWay: Reading | null = null;

export function watchReading<T>(query: Query, read: () => T): { answer: T; reading: Reading } {
  const reading: Reading = { query, savedAt: null, asked: 0 };
  const outer = underWay;
  underWay = reading;
  try {
    return { answer: read(), reading };
  } finally {
    underWay = outer;
  }
}

export const readingUnderWay = () => underWay;

/** Most of what the device answers with comes from the downloaded catalog. */
export const catalogAnsweredAt = () => readCatalogReadiness()?.completedAt ?? 0;

const LATE_ANSWERS_HOLD_MS = 60_000;
const lateAnswers = new WeakMap<Query, Map<number, LateAnswer>>();

/** On a slow line the server's answer comes after the device's: the query reads once more, and finds it here. */
export function takeLateAnswer({ query }: Reading, place: number, answer: unknown) {
  const answers = lateAnswers.get(query) ?? new Map<number, LateAnswer>();
  lateAnswers.set(query, answers.set(place, { answer, at: Date.now() }));
  const readAgain = () => {
    if (query.isActive()) query.fetch(undefined, { cancelRefetch: true }).catch(() => {});
  };
  setTimeout(() => {
    // The device's own answer may still be on its way. The first of a query can't be broken off, only followed.
    const isFirst = query.state.data === undefined && query.state.fetchStatus === 'fetching';
    if (isFirst) query.fetch().then(readAgain, readAgain);
    else readAgain();
  }, 0);
}

export function findLateAnswer({ query }: Reading, place: number, changedAt: number): LateAnswer | undefined {
  const late = lateAnswers.get(query)?.get(place);
  return late && late.at > Math.max(changedAt, Date.now() - LATE_ANSWERS_HOLD_MS) ? late : undefined;
}
