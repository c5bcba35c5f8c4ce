export const databaseRoles = ['anon', 'authenticated', 'service_role'] as const;
export type DatabaseRole = (typeof databaseRoles)[number];

export type Claims = { role: DatabaseRole; sub?: string; email?: string; session_id?: string } & Record<
  string,
  unknown
>;
