/*
 * Turns the filters in force on the customer list into a row of removable pills. The parent owns
 * the filters: each render builds the chips afresh from the props, and removing one hands back a
 * whole new filter object through onChange. Products, groups and customer types are held as ids,
 * so their names are looked up in lists loaded here.
 */
import { Pill } from '@mantine/core';
import { memo } from 'react';
import { useTiposClienteAtivos } from '@/catalog/data/customerTypes';
import { useGruposProdutos } from '@/catalog/products/data/productGroups';
import { useProdutos } from '@/catalog/products/data/products';
import { toggled } from '@/shared/toggled';
import { type ClienteFilters, creditFilterLabels } from '../rules/filters';
import styles from './ClienteFilters.module.css';

/**
 * The overdue mode is no part of the filters, so its chip leaves through a callback of its own and
 * not through onChange.
 */
type Props = {
  filters: ClienteFilters;
  onChange: (filters: ClienteFilters) => void;
  isOverdueMode: boolean;
  onLeaveOverdueMode: () => void;
};

type Chip = { key: string; label: string; remove: () => void };

/** What narrows the list right now, each with its way out. */
export const ActiveFilters = memo(function ActiveFilters({
  filters,
  onChange,
  isOverdueMode,
  onLeaveOverdueMode,
}: Props) {
  // The flag tells the hook whether a product filter is set, since the names are needed for those
  // chips alone. Until rows come the list is empty, and the chips fall back on the id.
  const products = useProdutos(filters.produtosNaoComprados.length > 0).data ?? [];
  const groups = useGruposProdutos(filters.gruposNaoComprados.length > 0).data ?? [];
  const types = useTiposClienteAtivos().data ?? [];
  // Called while the chips are built, this gives back the handler for later. The handler spreads
  // the filters of its own render and replaces just the named part, so the other filters stay as
  // they were.
  const change = (changes: Partial<ClienteFilters>) => () => onChange({ ...filters, ...changes });
  const nameIn = (
    rows: readonly { id: string; nome?: string | null; descricao?: string | null }[],
    id: string,
  ) => {
    // A chip must have a label even before its row has loaded or when the row is gone: name first,
    // then description, then the start of the id. With no row, 'a1b2c3d4' reads 'a1b2c3'.
    const row = rows.find((one) => one.id === id);
    return row?.nome ?? row?.descricao ?? id.slice(0, 6);
  };
  const { cidades, ufs, credito, diasSemCompra, acoes } = filters;
  const { produtosNaoComprados, gruposNaoComprados, tiposCliente } = filters;
  // The days are compared with null and not for truth, so 0 would still give a chip, "Sem compra
  // +0d". For actions, 'all' is the state without a filter, and removing that chip goes back to
  // it.
  const chips: Chip[] = [
    ...(isOverdueMode ? [{ key: 'modo', label: 'Boletos Vencidos', remove: onLeaveOverdueMode }] : []),
    ...cidades.map((city) => ({
      key: `cidade-${city}`,
      label: city,
      remove: change({ cidades: toggled(cidades, city) }),
    })),
    ...ufs.map((uf) => ({ key: `uf-${uf}`, label: `UF: ${uf}`, remove: change({ ufs: toggled(ufs, uf) }) })),
    ...credito.map((state) => ({
      key: `credito-${state}`,
      label: creditFilterLabels[state],
      remove: change({ credito: toggled(credito, state) }),
    })),
    ...(diasSemCompra === null
      ? []
      : [{ key: 'dias', label: `Sem compra +${diasSemCompra}d`, remove: change({ diasSemCompra: null }) }]),
    ...(acoes === 'all'
      ? []
      : [
          {
            key: 'acoes',
            label: acoes === 'pending' ? 'Com Ações' : 'Sem Ações',
            remove: change({ acoes: 'all' }),
          },
        ]),
    ...produtosNaoComprados.map((id) => ({
      key: id,
      label: `Não comprou: ${nameIn(products, id)}`,
      remove: change({ produtosNaoComprados: toggled(produtosNaoComprados, id) }),
    })),
    ...gruposNaoComprados.map((id) => ({
      key: id,
      label: `Sem grupo: ${nameIn(groups, id)}`,
      remove: change({ gruposNaoComprados: toggled(gruposNaoComprados, id) }),
    })),
    ...tiposCliente.map((id) => ({
      key: id,
      label: `Tipo: ${nameIn(types, id)}`,
      remove: change({ tiposCliente: toggled(tiposCliente, id) }),
    })),
  ];
  // Without chips there is no wrapper either, so no empty box is left above the list.
  if (chips.length === 0) return null;
  // Mantine keeps a pill's remove button out of the tab order and hidden from screen readers. The
  // props given here undo both and name the filter, so it can be removed from the keyboard.
  return (
    <div className={styles.active}>
      {chips.map(({ key, label, remove }) => (
        <Pill
          key={key}
          size="lg"
          withRemoveButton
          onRemove={remove}
          removeButtonProps={{ 'aria-label': `Remover filtro ${label}`, tabIndex: 0, 'aria-hidden': false }}
        >
          {label}
        </Pill>
      ))}
    </div>
  );
});
