export const databaseRoles = ['anon', 'authenticated', 'service_role'] as const;
export type DatabaseRole = (typeof databaseRoles)[number];

export type Claims = {
  role: DatabaseRole;
  sub?: string;
  email?: string;
  session_id?: string;
  /** Of the request that carried the token, as far as the database asks for them. */
  headers?: Record<string, string>;
} & Record<string, unknown>;

const PASS = 'x-company-pass';

/** A token says who calls; a platform operator's request also carries the pass of the company that he has entered. */
export function claimsOfRequest(claims: Claims, headerOf: (name: string) => string | undefined): Claims {
  const pass = headerOf(PASS);
  return { ...claims, headers: pass ? { [PASS]: pass } : undefined };
}
