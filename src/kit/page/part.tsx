import { type ComponentType, use } from 'react';
import { runWhenIdle } from '@/shared/runWhenIdle';
import { loadOnce } from './loadOnce';

/** The day's own screens and figures come first. */
const OTHER_PARTS_AFTER_MS = 3_000;

const parts: (() => Promise<unknown>)[] = [];

/**
 * An area of the app that is a script of its own, so that the first one stays small. Its module exports the screens;
 * the answered function gives one of them to the route table.
 */
export function part<Screens extends Record<string, ComponentType>>(load: () => Promise<Screens>) {
  const getScreens = loadOnce(load);
  parts.push(getScreens);
  return (name: keyof Screens) =>
    // biome-ignore lint/correctness/noComponentHookFactories: called once for each line of the route table
    function PartScreen() {
      const Screen: ComponentType = use(getScreens())[name]!;
      return <Screen />;
    };
}

/** Makes every screen open at once, and from this very build, also when a newer one takes its place on the site. */
export function loadPartsWhenIdle() {
  const loadNext = ([next, ...rest]: typeof parts) => {
    if (!next) return;
    // Asked for again when one of its screens is opened.
    runWhenIdle(() => void next().then(() => loadNext(rest), console.warn));
  };
  setTimeout(() => loadNext(parts), OTHER_PARTS_AFTER_MS);
}
