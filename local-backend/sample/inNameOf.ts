import type { Writer } from './insertRows';

/**
 * What somebody's own device or an import in his name would have done: checked, judged and booked as theirs is. With
 * `role`, it also has no more rights than he.
 */
export async function inNameOf<T>(
  db: Writer,
  userId: string,
  work: () => Promise<T>,
  role = 'none',
): Promise<T> {
  const become = (claims: string, as: string) =>
    db.query(`select set_config('request.jwt.claims', $1, true), set_config('role', $2, true)`, [claims, as]);
  await become(JSON.stringify({ sub: userId, role: 'authenticated' }), role);
  const answer = await work();
  // People may not take another role by themselves.
  await db.query('reset role');
  await become('', 'none');
  return answer;
}
