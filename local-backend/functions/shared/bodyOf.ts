/** What was sent, with nothing in it where that is no JSON: anybody may send anything. */
export async function bodyOf<Body = Record<string, unknown>>(request: Request): Promise<Body> {
  const body: unknown = await request.json().catch(() => null);
  return (typeof body === 'object' && body !== null ? body : {}) as Body;
}
