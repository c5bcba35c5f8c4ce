/*
 * Puts a question between a navigation and typed work that it would leave. Each push or replace is
 * reduced to its path and query; with no question for that place it runs at once, otherwise only
 * after `mayLeave` resolves to yes. Everything below the provider gets this navigator from the
 * router's context.
 */
import { type ReactNode, useContext, useMemo } from 'react';
import { type Navigator, parsePath, type To, UNSAFE_NavigationContext } from 'react-router';
import { keepHold } from './backButton';
import { mayLeave } from './mayLeave';
import { currentPlace, questionBefore } from './typedWork';

const placeOf = (to: To) => {
  // A target such as "?tab=2" has no path of its own and stays on the current one.
  const { pathname = currentPlace().pathname, search = '' } = typeof to === 'string' ? parsePath(to) : to;
  return { pathname, search };
};

const asking =
  (go: Navigator['push']): Navigator['push'] =>
  (to, ...rest) => {
    const place = placeOf(to);
    if (!questionBefore(place)) return go(to, ...rest);
    void mayLeave(place).then((isLeaving) => isLeaving && go(to, ...rest));
  };

/** Links, menus and buttons lead away from typed work only after its question. Stands once, around all pages. */
export function LeaveGuard({ children }: { children: ReactNode }) {
  const context = useContext(UNSAFE_NavigationContext);
  const guarded = useMemo(() => {
    const { navigator } = context;
    const push = asking(navigator.push);
    const replace = asking((to, ...rest) => keepHold(() => navigator.replace(to, ...rest)));
    // The original stays untouched as the prototype, so its other methods still work.
    return { ...context, navigator: Object.assign(Object.create(navigator) as Navigator, { push, replace }) };
  }, [context]);
  return <UNSAFE_NavigationContext value={guarded}>{children}</UNSAFE_NavigationContext>;
}
