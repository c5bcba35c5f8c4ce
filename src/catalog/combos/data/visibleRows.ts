import type { ComboVisibilityContext } from '../rules/visibility';

/** The listing procedures read a missing part of the context as null. */
export const contextArguments = ({ uf, vendedorId, clienteId }: ComboVisibilityContext) =>
  ({
    p_uf: uf || null,
    p_vendedor_id: vendedorId || null,
    p_cliente_id: clienteId || null,
  }) as { p_uf: string; p_vendedor_id: string; p_cliente_id: string };

/** Conditions on the dates of a combo; a missing date is an open end. */
export const hasBegun = (day: string) => `data_inicio.is.null,data_inicio.lte.${day}`;
export const isNotOver = (day: string) => `data_fim.is.null,data_fim.gte.${day}`;
