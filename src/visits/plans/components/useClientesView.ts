/*
 * Gathers search, filters, mode, week, day and the AI result, and derives from them the customers
 * to show. All but the AI result come from the address hooks; that one is plain component state
 * and is gone after unmounting.
 */
import { useMemo, useState } from 'react';
import { customerNameOf } from '@/customers/rules/customerNameOf';
import { useAddressFilters } from '@/kit/page/useAddressFilters';
import { useAddressParam } from '@/kit/page/useAddressParam';
import { useAddressSearch } from '@/kit/page/useAddressSearch';
import { textFinder } from '@/shared/text';
import type { DiaRoteiro, SemanaDoPlano } from '@/visits/rules/schedule';
import type { AiFilter } from '../data/clientAiFilter';
import { defaultClienteFilters, filterClientes } from '../rules/clientFilters';
import type { ClienteRoteiro } from '../rules/plan';
import { isPlanDay } from '../rules/selections';

/** Which customers are looked at, and how. */
export function useClientesView(all: readonly ClienteRoteiro[]) {
  const [search, setSearch] = useAddressSearch();
  const [filters, setFilters] = useAddressFilters(defaultClienteFilters);
  const [mode, setMode] = useAddressParam<'tabela' | 'mapa'>('ver', 'tabela');
  const [weekText, setWeekText] = useAddressParam<string>('semana', '0');
  const [dayText, setDay] = useAddressParam<DiaRoteiro | ''>('dia', '');
  const [ai, setAi] = useState<AiFilter | null>(null);
  // Free text is narrowed before use: '3' gives 3, while '7', '12' or an empty text give 0, which
  // stands for all weeks.
  const week = (/^[1-4]$/.test(weekText) ? Number(weekText) : 0) as SemanaDoPlano;
  // Any text that is not a plan day turns off the day filter.
  const day = isPlanDay(dayText) ? dayText : null;

  // Built once per list, so typing only runs the finder again.
  const find = useMemo(
    () => textFinder(all, (cliente) => [customerNameOf(cliente), cliente.codigo, cliente.cidade]),
    [all],
  );
  // Null means no AI filter; an empty list of ids is passed on as such.
  const shown = useMemo(
    () => filterClientes(find(search), all, { day, filters, aiIds: ai?.ids ?? null }),
    [find, search, all, day, filters, ai],
  );
  return {
    search,
    setSearch,
    filters,
    setFilters,
    mode,
    setMode,
    week,
    setWeek: setWeekText,
    day,
    setDay,
    ai,
    setAi,
    shown,
  };
}

export type ClientesView = ReturnType<typeof useClientesView>;
