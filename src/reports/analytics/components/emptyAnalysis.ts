import type { EmptyMessage } from '@/kit/lists/QueryState';

/** Nothing was found, or nobody has looked yet: the first analysis comes with the night, or when it is asked for. */
export const emptyAnalysis = ({ data }: { data?: unknown }, nothingFound: EmptyMessage): EmptyMessage =>
  data === null
    ? {
        icon: nothingFound.icon,
        title: 'Ainda não calculado',
        text: 'As análises são feitas toda noite. "Atualizar agora", acima, as faz já.',
      }
    : nothingFound;
