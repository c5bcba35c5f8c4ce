import { createContext, type ReactNode } from 'react';

export type LeaveQuestion = {
  title: string;
  message?: ReactNode;
  confirmLabel?: string;
  cancelLabel?: string;
};

type Place = { pathname: string; search: string };
type Work = { place: Place; params: readonly string[]; question: LeaveQuestion };

/** What was typed on the page itself and is not saved yet. */
const works = new Set<Work>();

/**
 * Words of the address that choose what is mounted, such as a tab: another value takes the form away, while a filter
 * leaves it where it is.
 */
export const PlaceParamsContext = createContext<readonly string[]>([]);

export const isSamePlace = (one: Place, other: Place, params: readonly string[]) => {
  const before = new URLSearchParams(one.search);
  const after = new URLSearchParams(other.search);
  return one.pathname === other.pathname && params.every((name) => before.get(name) === after.get(name));
};

export const currentPlace = (): Place => {
  const { pathname, search } = window.location;
  return { pathname, search };
};

/** Answers how to end it. */
export function holdWork(params: readonly string[], question: LeaveQuestion) {
  const work = { place: currentPlace(), params, question };
  works.add(work);
  return () => void works.delete(work);
}

/** The question before going there, or before everything on the page goes; none where nothing would be lost. */
export const questionBefore = (to?: Place): LeaveQuestion | undefined =>
  [...works].find(({ place, params }) => !to || !isSamePlace(place, to, params))?.question;

/** Once it is saved or thrown away. */
export const forgetWork = () => works.clear();
