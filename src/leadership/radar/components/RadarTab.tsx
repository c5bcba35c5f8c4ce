/*
 * Shows one radar, whichever types and summary it has: counters on top, chips by type, then the
 * rows that pass both filters. The filters live in the address, while the exceptions and the
 * summary come from the query once QueryState has them. The counters read the summary of the whole
 * radar, so they keep their figures while the list below gets shorter.
 */
import { Stack } from '@mantine/core';
import { IconCircleCheck, type TablerIcon } from '@tabler/icons-react';
import type { ReactNode } from 'react';
import { FilterChips } from '@/kit/fields/FilterChips';
import { MessageCard } from '@/kit/lists/MessageCard';
import { QueryState } from '@/kit/lists/QueryState';
import { VirtualList } from '@/kit/lists/VirtualList';
import { KpiGrid, KpiTile } from '@/kit/marks/KpiTile';
import { Section } from '@/kit/page/Section';
import { useAddressParam } from '@/kit/page/useAddressParam';
import { formatNumber } from '@/shared/numbers';
import type { QueryLike } from '@/shared/queryLike';
import { type RadarException, type Severity, severityConfig } from '../rules/exceptions';
import { ExceptionRow } from './ExceptionRow';

/**
 * Stands for no filter, both in the address and as the first chip, so no type or severity may bear
 * this name.
 */
const ALL = 'todos';

/**
 * Type ties the exceptions to the labels and icons in Props: a type without either does not
 * compile.
 */
type Radar<Type extends string, Summary> = { excecoes: RadarException<Type>[]; resumo: Summary };

type Props<Type extends string, Summary> = {
  query: QueryLike<Radar<Type, Summary>>;
  title: string;
  types: Record<Type, { label: string; tone: string }>;
  icons: Record<Type, TablerIcon>;
  /** Word of the filter by type in the address. */
  param: string;
  /** Those that have a severity filter the list. */
  counters: readonly {
    title: string;
    value: (summary: Summary) => ReactNode;
    /**
     * Without it the tile is a mere figure that cannot be pressed.
     */
    severity?: Severity;
  }[];
  /**
   * What it returns goes to the row as value; false or null leaves the place at the right empty.
   */
  stakeOf: (exception: RadarException<Type>) => ReactNode;
  allClear: { title: string; text: string };
};

/** Counters that filter, the types, and every exception that is left. */
export function RadarTab<Type extends string, Summary>(props: Props<Type, Summary>) {
  const { query, types, icons, counters, title } = props;
  const [type, setType] = useAddressParam<string>(props.param, ALL);
  // The word is the same for every RadarTab, whereas the word of the type comes from param because
  // the types differ between radars.
  const [severity, setSeverity] = useAddressParam<string>('severidade', ALL);
  // The chips stand in the order in which the keys are written in types.
  const typeOptions = Object.entries<{ label: string }>(types).map(([value, { label }]) => ({
    value,
    label,
  }));
  return (
    <QueryState query={query}>
      {({ excecoes, resumo }) => {
        // Both filters must agree, and ALL lets everything through: with type at ALL and severity
        // at critico, the critical ones of each type stay. The order of excecoes is kept, so the
        // worst remain on top.
        const shown = excecoes.filter(
          ({ tipo, severidade }) =>
            (type === ALL || tipo === type) && (severity === ALL || severidade === severity),
        );
        return (
          <Stack gap="md">
            <KpiGrid>
              {counters.map((counter) => {
                // When undefined, it also switches off the tone, the click and the pressed state
                // below. Otherwise a click sets the severity, and a click on the pressed tile goes
                // back to ALL.
                const own = counter.severity;
                return (
                  <KpiTile
                    key={counter.title}
                    title={counter.title}
                    value={counter.value(resumo)}
                    tone={own && severityConfig[own].tone}
                    onClick={own && (() => setSeverity(severity === own ? ALL : own))}
                    isPressed={own && severity === own}
                  />
                );
              })}
            </KpiGrid>
            <FilterChips
              label="Filtrar por tipo"
              options={[{ value: ALL, label: 'Todos' }, ...typeOptions]}
              value={type}
              onChange={(next) => setType(next === type ? ALL : next)}
            />
            <Section title={title} actions={`${formatNumber(shown.length)} item(s)`} plain>
              {shown.length > 0 ? (
                <VirtualList
                  items={shown}
                  estimatedHeight={134}
                  gap={10}
                  label={title}
                  renderItem={(exception) => (
                    <ExceptionRow
                      exception={exception}
                      look={types[exception.tipo]}
                      icon={icons[exception.tipo]}
                      value={props.stakeOf(exception)}
                    />
                  )}
                />
              ) : (
                <MessageCard icon={IconCircleCheck} tone="success" {...props.allClear} />
              )}
            </Section>
          </Stack>
        );
      }}
    </QueryState>
  );
}
