type KnownNames = {
  loginName?: string | null;
  vendedorName?: string | null;
  savedName?: string | null;
  email?: string | null;
};

/** The best name that the device knows for the signed-in user. */
export const displayNameOf = ({ loginName, vendedorName, savedName, email }: KnownNames): string =>
  loginName || vendedorName || savedName || email?.split('@')[0] || 'Vendedor';

/** Counts on small badges: more than two digits don't fit, and nobody counts them. */
export const badgeText = (count: number): string => (count > 99 ? '99+' : String(count));
