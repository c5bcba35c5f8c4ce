/** What a product is sold for. */
export const strategicRoleOptions = [
  { value: 'GIRO', label: 'Giro', tone: 'info' },
  { value: 'MARGEM', label: 'Margem', tone: 'success' },
  { value: 'ESTRATEGICO', label: 'Estratégico', tone: 'warning' },
  { value: 'OPORTUNIDADE', label: 'Oportunidade', tone: 'purple' },
] as const;

/**
 * Taken from the options above, so a new option widens the type by itself; this relies on their as
 * const.
 */
export type StrategicRole = (typeof strategicRoleOptions)[number]['value'];
