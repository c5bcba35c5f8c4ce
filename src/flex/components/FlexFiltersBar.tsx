/*
 * Offers the month, seller, line, category and product by which the figures can be narrowed. It
 * keeps no state: each change hands the caller a complete set of filters, and the new values come
 * back as props. The pickers load their options through separate queries, so one slow list does
 * not hold up the others.
 */
import { Button } from '@mantine/core';
import { IconFilterOff } from '@tabler/icons-react';
import { useAllVendedores } from '@/access/data/vendedores';
import { useGruposProdutos } from '@/catalog/products/data/productGroups';
import { useLinhasProduto } from '@/catalog/products/data/productLines';
import { useProdutos } from '@/catalog/products/data/products';
import { Section } from '@/kit/page/Section';
import type { PickerOption } from '@/kit/pickers/pickerOptions';
import { SelectField } from '@/kit/pickers/SelectField';
import { namedOption } from '@/kit/pickers/useOptions';
import { todayKey } from '@/shared/dates';
import styles from './flex.module.css';
import { MonthFields } from './MonthFields';

/** An empty id stands for all. */
export type FlexFilters = {
  month: string;
  vendedorId: string;
  produtoId: string;
  linhaId: string;
  grupoId: string;
};

/**
 * The unfiltered state for a month, used both as the page's default and for clearing the bar.
 */
export const usualFlexFilters = (month: string): FlexFilters => ({
  month,
  vendedorId: '',
  produtoId: '',
  linhaId: '',
  grupoId: '',
});

/**
 * Shared by sellers and products. A code '12' with the name Ana reads '12 - Ana'; a null or empty
 * code leaves the name alone, without a stray dash.
 */
const codedOption = ({
  id,
  nome,
  codigo,
}: {
  id: string;
  nome: string;
  codigo: string | null;
}): PickerOption => ({
  value: id,
  label: codigo ? `${codigo} - ${nome}` : nome,
});

/** Groups that came without a name of their own carry only their number. */
const groupOption = (group: { id: string; nome: string }) =>
  /^\s*\d+\s*$/.test(group.nome) ? null : namedOption(group);

/**
 * The handler receives the whole set, not just the field that changed, so it can store it as it
 * is.
 */
type Props = { filters: FlexFilters; onChange: (filters: FlexFilters) => void };

export function FlexFiltersBar({ filters, onChange }: Props) {
  const people = useAllVendedores();
  const lines = useLinhasProduto();
  const groups = useGruposProdutos();
  const products = useProdutos();
  // Builds the props that the four id pickers share. The pickers use null for no choice and the
  // filters an empty string, so it converts both ways. The month is excluded because it can never
  // be empty and has fields of its own.
  const field = (name: Exclude<keyof FlexFilters, 'month'>) => ({
    value: filters[name] || null,
    onChange: (value: string | null) => onChange({ ...filters, [name]: value ?? '' }),
    clearable: true,
    emptyText: 'Nenhum resultado',
  });
  // A different month alone does not bring up the clear button. Pressing it, however, also returns
  // the month to the current one, taken from today's date at the time of the click.
  const isNarrowed = filters.vendedorId || filters.produtoId || filters.linhaId || filters.grupoId;
  return (
    <Section
      title="Filtros"
      actions={
        isNarrowed && (
          <Button
            size="sm"
            variant="subtle"
            leftSection={<IconFilterOff size={16} aria-hidden />}
            onClick={() => onChange(usualFlexFilters(todayKey().slice(0, 7)))}
          >
            Limpar
          </Button>
        )
      }
    >
      <div className={styles.filters}>
        <MonthFields month={filters.month} onChange={(month) => onChange({ ...filters, month })} />
        <SelectField
          label="Vendedor"
          placeholder="Todos"
          query={people}
          toOption={codedOption}
          {...field('vendedorId')}
        />
        <SelectField
          label="Linha"
          placeholder="Todas"
          query={lines}
          toOption={namedOption}
          {...field('linhaId')}
        />
        <SelectField
          label="Categoria"
          placeholder="Todas"
          query={groups}
          toOption={groupOption}
          {...field('grupoId')}
        />
        <SelectField
          label="Produto"
          placeholder="Todos"
          query={products}
          toOption={codedOption}
          {...field('produtoId')}
        />
      </div>
    </Section>
  );
}
