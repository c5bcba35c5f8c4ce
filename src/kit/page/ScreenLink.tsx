import { createContext, use } from 'react';
import { Link, type LinkProps } from 'react-router';

/** Tells whether an address of the app has its screen already; the table of addresses provides it. */
export const HasScreen = createContext<(to: string) => boolean>(() => true);

/** Menus and buttons lead only where there is something to see. */
export const useHasScreen = () => use(HasScreen);

/** What is worth reading also while the screen behind it is still missing. */
export function ScreenLink({ to, children, className, onClick, ...props }: LinkProps & { to: string }) {
  if (!useHasScreen()(to)) return <div className={className}>{children}</div>;
  return (
    <Link to={to} className={className} onClick={onClick} {...props}>
      {children}
    </Link>
  );
}
