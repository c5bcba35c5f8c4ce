/*
 * Resolves an event type to a label and an icon by spreading the known kind over defaults; an
 * unknown type spreads undefined and keeps them.
 */
import {
  IconAlertTriangle,
  IconBolt,
  IconCoin,
  IconTrendingDown,
  IconTrendingUp,
  type TablerIcon,
} from '@tabler/icons-react';

/**
 * 'mix_empobrecido' names no icon, so the default bolt stays.
 */
const kinds: Record<string, { label: string; icon?: TablerIcon }> = {
  risco_churn: { label: 'Risco de Churn', icon: IconAlertTriangle },
  queda_volume: { label: 'Queda de Volume', icon: IconTrendingDown },
  crescimento_anormal: { label: 'Crescimento Anormal', icon: IconTrendingUp },
  desconto_excessivo: { label: 'Desconto Excessivo', icon: IconCoin },
  mix_empobrecido: { label: 'Mix Empobrecido' },
};

/** What the analysis noticed, in words and as a sign. */
export const salesEventKind = (type: string, unknown = 'Evento') => ({
  icon: IconBolt,
  label: unknown,
  ...kinds[type],
});
