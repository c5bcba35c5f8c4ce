/**
 * A salesperson has two ids. `roteiros_visita`, `metas_vendas`, `metas_produtos` and `configuracoes` keep the
 * login's id in a column called `vendedor_id`; every other table keeps `vendedores.id` there. Two types, so
 * that the compiler refuses the wrong one.
 */
export type LoginId = string & { readonly __id: 'login' };
export type VendedorId = string & { readonly __id: 'vendedor' };

export const asLoginId = (id: string) => id as LoginId;
export const asVendedorId = (id: string) => id as VendedorId;

export const newId = () => crypto.randomUUID();
