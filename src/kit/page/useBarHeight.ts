import { type RefObject, useLayoutEffect } from 'react';

/** Tells the page how high the bar at its bottom is, as `--bar-h`: content and notices keep clear of it. */
export function useBarHeight(bar: RefObject<HTMLElement | null>, isOn = true) {
  useLayoutEffect(() => {
    const { current } = bar;
    if (!isOn || !current) return;
    const root = document.documentElement.style;
    const publish = () => root.setProperty('--bar-h', `${current.offsetHeight}px`);
    publish();
    const observer = new ResizeObserver(publish);
    observer.observe(current);
    return () => {
      observer.disconnect();
      root.setProperty('--bar-h', '0px');
    };
  }, [bar, isOn]);
}
