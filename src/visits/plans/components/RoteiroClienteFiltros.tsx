/*
 * Renders the search box, the count of matching customers, the table/map switch and a collapsible
 * panel of filters. Search text, filter values, mode and the AI result live in the `view` object
 * handed in, so a change made here recomputes `view.shown`, which the badge sets against the full
 * list. Only the open state of the panel and the text of the AI question are local. `AiQuery`
 * sends that question together with the full list and gives the answer back through `onFound`,
 * after which it acts as one more filter.
 */
import { ActionIcon, Button, Checkbox, Loader, TextInput } from '@mantine/core';
import { IconAdjustmentsHorizontal, IconChevronDown, IconSend, IconX } from '@tabler/icons-react';
import { useState } from 'react';
import { DecimalField } from '@/kit/fields/DecimalField';
import { SearchField } from '@/kit/fields/SearchField';
import { SegmentedFilter } from '@/kit/fields/SegmentedFilter';
import { SelectField } from '@/kit/pickers/SelectField';
import { explainFailure } from '@/shared/errors';
import { notice } from '@/shared/notices';
import { type AiFilter, filterByAi } from '../data/clientAiFilter';
import {
  citiesOf,
  countFilters,
  defaultClienteFilters,
  frequencyFilters,
  geoFilters,
} from '../rules/clientFilters';
import type { ClienteRoteiro } from '../rules/plan';
import styles from './plans.module.css';
import type { ClientesView } from './useClientesView';

/** Narrows the table of customers; the map and the plan itself always hold all of them. */
export function RoteiroClienteFiltros({ view, all }: { view: ClientesView; all: readonly ClienteRoteiro[] }) {
  // The selects write 'all' when they are emptied, and an emptied or zero radius is written as 10,
  // so no null reaches `filters` from these fields.
  const { filters, setFilters, ai, setAi } = view;
  const [isOpen, setIsOpen] = useState(false);
  // Held here and not in `AiQuery`, which unmounts whenever the panel closes: the question
  // survives closing, and `clear` can empty it.
  const [query, setQuery] = useState('');
  // The AI result is no part of `filters`, so its presence is passed separately. At 0 both the
  // number on the button and "Limpar filtros" disappear.
  const active = countFilters(filters, ai !== null);
  // Builds on the filters of the current render. Two calls in one handler would start from the
  // same object and the second would undo the first, so fields that change together belong in one
  // call.
  const set = (changes: Partial<typeof filters>) => setFilters({ ...filters, ...changes });

  // The radius survives the reset: with 50 km set, the city and the other filters return to their
  // defaults and 50 is kept. The AI result, the question and the search are separate states and
  // need their own resets. Week, day and mode stay as they are.
  function clear() {
    setFilters({ ...defaultClienteFilters, raioKm: filters.raioKm });
    setAi(null);
    setQuery('');
    view.setSearch('');
  }

  return (
    <div className={styles.stack}>
      <div className={styles.filterRow}>
        <SearchField value={view.search} onChange={view.setSearch} placeholder="Buscar cliente..." />
        <span className={styles.badge} role="status">
          {view.shown.length} de {all.length} clientes
        </span>
        <Button
          variant="default"
          aria-expanded={isOpen}
          leftSection={<IconAdjustmentsHorizontal size={18} aria-hidden />}
          rightSection={<IconChevronDown size={16} className={styles.turning} aria-hidden />}
          onClick={() => setIsOpen(!isOpen)}
        >
          Filtros avançados{active > 0 && ` (${active})`}
        </Button>
        {active > 0 && (
          <Button variant="subtle" onClick={clear}>
            Limpar filtros
          </Button>
        )}
        <span className={styles.push}>
          <SegmentedFilter
            label="Visualização"
            options={[
              { value: 'tabela', label: 'Tabela' },
              { value: 'mapa', label: 'Mapa' },
            ]}
            value={view.mode}
            onChange={view.setMode}
          />
        </span>
      </div>
      {isOpen && (
        <div className={styles.advanced}>
          <div>
            <SelectField
              label="Cidade"
              placeholder="Todas"
              options={[
                { value: 'all', label: 'Todas as cidades' },
                ...citiesOf(all).map((city) => ({ value: city, label: city })),
              ]}
              value={filters.cidade}
              onChange={(cidade) => set({ cidade: cidade ?? 'all' })}
            />
            {filters.cidade !== 'all' && (
              <div className={styles.radius}>
                <Checkbox
                  label="Raio"
                  checked={filters.usaRaio}
                  onChange={({ currentTarget }) => set({ usaRaio: currentTarget.checked })}
                />
                {filters.usaRaio && (
                  <DecimalField
                    label="Raio em km"
                    maxDigits={0}
                    min={1}
                    max={500}
                    value={filters.raioKm}
                    onChange={(km) => set({ raioKm: km || 10 })}
                  />
                )}
              </div>
            )}
          </div>
          <SelectField
            label="Frequência"
            options={frequencyFilters}
            value={filters.frequencia}
            onChange={(frequencia) => set({ frequencia: frequencia ?? 'all' })}
          />
          <SelectField
            label="Geolocalização"
            options={geoFilters}
            value={filters.geo}
            onChange={(geo) => set({ geo: geo ?? 'all' })}
          />
          <AiQuery query={query} setQuery={setQuery} all={all} onFound={setAi} />
        </div>
      )}
      {ai?.explanation && (
        <span className={styles.badge} data-strong>
          IA: {ai.explanation}
          <ActionIcon size="sm" aria-label="Remover filtro da IA" onClick={() => setAi(null)}>
            <IconX size={14} aria-hidden />
          </ActionIcon>
        </span>
      )}
    </div>
  );
}

/**
 * `all` is the unfiltered list, so a question is put to the whole portfolio and not just to the
 * rows the other filters leave.
 */
type AiQueryProps = {
  query: string;
  setQuery: (query: string) => void;
  all: readonly ClienteRoteiro[];
  onFound: (filter: AiFilter) => void;
};

function AiQuery({ query, setQuery, all, onFound }: AiQueryProps) {
  const [isAsking, setIsAsking] = useState(false);

  async function ask() {
    // Enter calls this directly and is not stopped by the disabled button, so blank questions and
    // a second request during a running one are turned away here.
    if (!query.trim() || isAsking) return;
    setIsAsking(true);
    try {
      const found = await filterByAi(query, all);
      // An answer without ids is stored as well and replaces the earlier AI filter.
      onFound(found);
      if (found.ids.length > 0) notice.success(`IA filtrou ${found.ids.length} clientes`);
      else notice.info(found.explanation || 'Nenhum cliente encontrado');
    } catch (error) {
      console.error('AI filter error:', error);
      // A failed request never reaches `onFound`, so the previous AI filter and the typed question
      // both stay.
      notice.error(explainFailure(error) || 'Erro ao filtrar com IA');
    } finally {
      // Runs after success and failure alike; otherwise the button would stay disabled and Enter
      // would be ignored from then on.
      setIsAsking(false);
    }
  }

  return (
    <TextInput
      label="Filtro com IA"
      placeholder="Ex: clientes de Palhoça sem visita..."
      value={query}
      onChange={({ currentTarget }) => setQuery(currentTarget.value)}
      onKeyDown={({ key }) => key === 'Enter' && void ask()}
      rightSection={
        <ActionIcon
          variant="transparent"
          bg="transparent"
          aria-label="Filtrar com IA"
          disabled={!query.trim() || isAsking}
          onClick={ask}
        >
          {isAsking ? <Loader size={16} /> : <IconSend size={18} aria-hidden />}
        </ActionIcon>
      }
    />
  );
}
