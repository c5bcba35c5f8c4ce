/*
 * Shows the search text and the filters for deals, together with how many were found. It holds no
 * state: values come from the parent and every change goes back to it, the search through onSearch
 * and the rest as a whole new filter object through onChange. The choices for tag and status are
 * read from the company's catalogues.
 */
import { Button, Text } from '@mantine/core';
import { MoneyField } from '@/kit/fields/MoneyField';
import { PeriodField } from '@/kit/fields/PeriodField';
import { SearchField } from '@/kit/fields/SearchField';
import { Section } from '@/kit/page/Section';
import { SelectField } from '@/kit/pickers/SelectField';
import { countOf } from '@/shared/text';
import { useCrmLeadStatuses, useCrmTags } from '../../data/catalogs';
import { type DealFilters as Filters, noFilters } from '../rules/deals';
import styles from './DealFilters.module.css';

type Props = {
  /**
   * Kept apart from the filters, so whoever resets one has to reset the other as well.
   */
  search: string;
  onSearch: (text: string) => void;
  filters: Filters;
  onChange: (filters: Filters) => void;
  /** How many deals pass; null while nothing is asked for. */
  found: number | null;
};

export function DealFilters({ search, onSearch, filters, onChange, found }: Props) {
  const tags = useCrmTags();
  const statuses = useCrmLeadStatuses();
  // Builds on the filters of the current render. Two calls in one handler would both start from
  // the same object and the second would undo the first, so fields that change together go in one
  // call, as the two ends of the period do.
  const change = (changes: Partial<Filters>) => onChange({ ...filters, ...changes });
  // The text element stays in place while found is null, so that screen readers notice when a
  // count appears in it. A count of 0 is shown too, since the check is for null. One deal takes
  // the singular 'encontrada', 0 and 2 take 'encontradas'.
  return (
    <Section>
      <div className={styles.fields}>
        <SearchField
          label="Buscar por contato/título"
          placeholder="Nome, telefone, título..."
          value={search}
          onChange={onSearch}
        />
        <SelectField
          label="Tag"
          query={tags}
          toOption={({ id, name }) => ({ value: id, label: name })}
          value={filters.tag}
          onChange={(tag) => change({ tag })}
          placeholder="Todas as tags"
          clearable
        />
        <SelectField
          label="Status"
          query={statuses}
          toOption={({ id, nome }) => ({ value: id, label: nome })}
          value={filters.status}
          onChange={(status) => change({ status })}
          placeholder="Todos os status"
          clearable
        />
        <div className={styles.pair}>
          <MoneyField
            label="Valor (R$)"
            placeholder="Mín"
            value={filters.min}
            onChange={(min) => change({ min })}
          />
          <MoneyField label="até" placeholder="Máx" value={filters.max} onChange={(max) => change({ max })} />
        </div>
        <PeriodField
          label="Data de criação"
          value={{ from: filters.from, to: filters.to }}
          onChange={({ from, to }) => change({ from, to })}
          clearable
        />
      </div>
      <div className={styles.foot}>
        <Text c="dimmed" aria-live="polite">
          {found !== null &&
            `${countOf(found, 'oportunidade', 'oportunidades')} ${found === 1 ? 'encontrada' : 'encontradas'}`}
        </Text>
        <Button
          variant="subtle"
          onClick={() => {
            // Both calls are needed, as noFilters does not cover the search text.
            onSearch('');
            onChange(noFilters);
          }}
        >
          Limpar
        </Button>
      </div>
    </Section>
  );
}
