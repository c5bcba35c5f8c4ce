/**
 * A salesperson has two ids. `roteiros_visita`, `metas_vendas`, `metas_produtos` and `configuracoes` keep the
 * login's id in a column called `vendedor_id`; every other table keeps `vendedores.id` there. Two types, so
 * that the compiler refuses the wrong one.
 */
export type LoginId = string & { readonly __id: 'login' };
export type VendedorId = string & { readonly __id: 'vendedor' };

export const asLoginId = (id: string) => id as LoginId;
export const asVendedorId = (id: string) => id as VendedorId;

/** Goals and visits of a salesperson without a login wait under his own id until he gets one. */
export const workLoginOf = ({ id, user_id }: { id: VendedorId; user_id: LoginId | null }): LoginId =>
  user_id ?? asLoginId(id);

export const newId = () => crypto.randomUUID();

/** The same id for the same text, on whichever device. */
export async function idOfText(text: string): Promise<string> {
  const digest = new Uint8Array(await crypto.subtle.digest('SHA-256', new TextEncoder().encode(text)));
  const hex = Array.from(digest, (byte) => byte.toString(16).padStart(2, '0')).join('');
  return hex.replace(/^(.{8})(.{4})(.{4})(.{4})(.{12}).*$/, '$1-$2-$3-$4-$5');
}
