type Band = { linha_produto_id: string; percentual_minimo: number; percentual_maximo: number };

/** Bands of the lines in use, in the order of the lines. */
export const bandsOfLines = <Line extends { id: string }, Row extends Band>(
  bands: readonly Row[],
  lines: readonly Line[],
) =>
  lines.flatMap((linha) =>
    bands.filter(({ linha_produto_id }) => linha_produto_id === linha.id).map((band) => ({ ...band, linha })),
  );
