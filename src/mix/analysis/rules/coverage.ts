/** One customer as the backend counts him. */
export type CustomerCount = {
  cliente_id: string;
  cliente_codigo: string | null;
  cliente_nome: string;
  tipo_cliente_id: string;
  tipo_cliente_nome: string;
  /**
   * Products, or lines where por_linha is set, as is the total below; the ratio of the two is what
   * makes customers comparable.
   */
  produtos_comprados: number;
  produtos_total: number;
  /** The type names no products, so lines were counted. */
  por_linha: boolean;
  valor_comprado: number;
  ultima_compra: string | null;
  vendedor_nome: string | null;
};

export type CoveredCustomer = CustomerCount & { cobertura_percentual: number };

export type Band = 'alta' | 'media' | 'baixa' | 'zero';

/**
 * The satisfies clause makes a band without a look a compile error, while as const keeps the exact
 * tone names.
 */
export const bandLooks = {
  alta: { label: 'Alta', tone: 'success', color: 'green' },
  media: { label: 'Média', tone: 'warning', color: 'yellow' },
  baixa: { label: 'Baixa', tone: 'orange', color: 'orange' },
  zero: { label: 'Zero', tone: 'danger', color: 'red' },
} as const satisfies Record<Band, object>;

/**
 * Tested from the top, with each bound belonging to the higher band: 80 is alta, 79 and 50 are
 * media, 49 and 1 are baixa. It expects whole percentages, as mixCoverage makes them.
 */
export const bandOf = (percent: number): Band =>
  percent >= 80 ? 'alta' : percent >= 50 ? 'media' : percent >= 1 ? 'baixa' : 'zero';

/** How much of the mix that suits its type each customer bought, the best first. */
export function mixCoverage(counts: readonly CustomerCount[]) {
  // The map builds a new array, so sorting leaves the caller's counts in their order. A total of 0
  // gives 0 % instead of a division by zero.
  const clientes = counts
    .map(
      (count): CoveredCustomer => ({
        ...count,
        cobertura_percentual: count.produtos_total
          ? Math.round((count.produtos_comprados / count.produtos_total) * 100)
          : 0,
      }),
    )
    .sort((a, b) => b.cobertura_percentual - a.cobertura_percentual);
  const inBand = (band: Band) =>
    clientes.filter(({ cobertura_percentual }) => bandOf(cobertura_percentual) === band).length;
  // Adds the rounded percentages, so each customer weighs the same however many products his type
  // has.
  const sum = clientes.reduce((total, { cobertura_percentual }) => total + cobertura_percentual, 0);
  return {
    clientes,
    resumo: {
      total_clientes: clientes.length,
      media_cobertura: clientes.length > 0 ? Math.round(sum / clientes.length) : 0,
      clientes_cobertura_alta: inBand('alta'),
      clientes_cobertura_media: inBand('media'),
      clientes_cobertura_baixa: inBand('baixa'),
      clientes_sem_compra: inBand('zero'),
    },
  };
}
