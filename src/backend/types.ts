// biome-ignore lint/suspicious/noExplicitAny: written anew by `npm run types`
export type Database = any;
