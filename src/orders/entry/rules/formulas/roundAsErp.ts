/** Halves go up in plain double precision (1.005 gives 1), as the ERP rounds the same figures. */
export const roundAsErp = (value: number) => Math.round(value * 100) / 100;
