/** Sales channels a price table is made for. */
export const PRICING_CANAIS = ['ATACADO', 'VAREJO', 'INDUSTRIA', 'FOODSERVICE'] as const;

export const PRICING_REGIMES = ['SIMPLES', 'LUCRO_REAL', 'LUCRO_PRESUMIDO'] as const;

/** In the order of the states' names, not of their codes. */
export const BRAZILIAN_UFS =
  'AC AL AP AM BA CE DF ES GO MA MT MS MG PA PB PR PE PI RJ RN RS RO RR SC SP SE TO'.split(' ');

/** The fixed words as a picker takes them. */
export const optionsOf = (words: readonly string[], labelOf = (word: string) => word) =>
  words.map((word) => ({ value: word, label: labelOf(word) }));

/** "LUCRO_PRESUMIDO" reads "LUCRO PRESUMIDO". */
export const spacedWord = (word: string) => word.replace('_', ' ');
