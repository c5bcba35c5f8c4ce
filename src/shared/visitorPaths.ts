/** Pages for people who never sign in. They have an app of their own, which starts without the salesperson's. */
export const VISITOR_PATHS = ['/loja/*', '/demo', '/proposta-comercial'] as const;

/** Also stands in the page itself, which chooses the script by it. */
export const VISITOR_ADDRESS = new RegExp(
  `^(?:${VISITOR_PATHS.map((path) => path.replace('*', '.+')).join('|')})/?$`,
);
