import { type ComponentType, use } from 'react';
import { runWhenIdle } from '@/shared/runWhenIdle';
import { loadOnce } from './loadOnce';

/** The day's own figures come first. */
const OTHER_PARTS_AFTER_MS = 3_000;

type Load = () => Promise<unknown>;
const dayParts: Load[] = [];
const otherParts: Load[] = [];

/** What a salesperson opens next is loaded as soon as the home page has been drawn, the other areas behind it. */
type Options = { ofTheDay?: boolean };

/** A script of its own, so that the first one stays small; loaded ahead, it is there when it is asked for. */
export function loadedAhead<Loaded>(load: () => Promise<Loaded>, { ofTheDay = false }: Options = {}) {
  const getLoaded = loadOnce(load);
  (ofTheDay ? dayParts : otherParts).push(getLoaded);
  return getLoaded;
}

/** An area of the app. Its module exports the screens; the answered function gives one of them to the route table. */
export function part<Screens extends Record<string, ComponentType>>(
  load: () => Promise<Screens>,
  options?: Options,
) {
  const getScreens = loadedAhead(load, options);
  return (name: keyof Screens) =>
    // biome-ignore lint/correctness/noComponentHookFactories: called once for each line of the route table
    function PartScreen() {
      const Screen: ComponentType = use(getScreens())[name]!;
      return <Screen />;
    };
}

function loadInTurn([next, ...rest]: Load[]) {
  if (!next) return;
  // Asked for again when one of its screens is opened.
  runWhenIdle(() => void next().then(() => loadInTurn(rest), console.warn));
}

/** Makes every screen open at once, and from this very build, also when a newer one takes its place on the site. */
export function loadPartsWhenIdle() {
  loadInTurn(dayParts);
  setTimeout(() => loadInTurn(otherParts), OTHER_PARTS_AFTER_MS);
}
