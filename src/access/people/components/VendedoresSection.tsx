/*
 * Lists the salespeople for the administration, with search, a status filter, headline counts and
 * the dialogs for creating, editing and linking a login. People and customer links are two
 * separate queries: the list needs only the first, and each card receives the second to show its
 * own loading. A card asks for a dialog by name; this section remembers the person and the name,
 * and renders the dialogs once for the whole list.
 */
import { Button } from '@mantine/core';
import { IconPlus } from '@tabler/icons-react';
import { useMemo, useState } from 'react';
import { useAdminClientesVinculados, useAdminVendedores, type Vendedor } from '@/access/data/vendedores';
import { SearchField } from '@/kit/fields/SearchField';
import { SegmentedFilter } from '@/kit/fields/SegmentedFilter';
import { QueryState } from '@/kit/lists/QueryState';
import { type Figure, FigureRow } from '@/kit/marks/FigureRow';
import { Section } from '@/kit/page/Section';
import { useAddressParam } from '@/kit/page/useAddressParam';
import { useAddressSearch } from '@/kit/page/useAddressSearch';
import { newestOf } from '@/kit/records/useDialogForm';
import { groupBy } from '@/shared/groupBy';
import { readAnew } from '@/shared/queryLike';
import { filterVendedores, type StatusFilter, statusFilterOptions } from '../rules/vendedorFilter';
import { EditarVendedorDialog } from './EditarVendedorDialog';
import { NovoVendedorDialog } from './NovoVendedorDialog';
import { VendedorCard, type VendedorDialog, type VendedorGoal } from './VendedorCard';
import styles from './VendedoresSection.module.css';
import { VincularVendedorUsuarioDialog } from './VincularVendedorUsuarioDialog';

/**
 * One value for all dialogs, so two can't be open together.
 */
type OpenDialog = 'novo' | VendedorDialog | null;

type Props = {
  /** Beside the counts of people and customers. */
  figures?: readonly Figure[];
  /** How far somebody has come; null without a goal. */
  goalOf?: (vendedor: Vendedor) => VendedorGoal | null;
};

/** The administration's salespeople: their customers, their login and whether they may work. */
export function VendedoresSection({ figures = [], goalOf }: Props) {
  // The counts at the top use the whole list and ignore search and status; only the cards below
  // are filtered.
  const people = useAdminVendedores();
  const links = useAdminClientesVinculados();
  const [search, setSearch] = useAddressSearch();
  const [status, setStatus] = useAddressParam<StatusFilter>('situacao', 'all');
  // A single id, so unfolding one card folds the one before.
  const [openId, setOpenId] = useState<string | null>(null);
  const [dialog, setDialog] = useState<OpenDialog>(null);
  const [picked, setChosen] = useState<Vendedor | null>(null);
  // The picked person is a snapshot from the moment of the click. It is looked up against the
  // current list on each render, so an open dialog can follow a record that was read again.
  const chosen = newestOf(people.data, picked);
  // Groups the links once per answer instead of filtering them for each card. A person without
  // customers has no group, hence the empty list passed in that case.
  const customersOf = useMemo(
    () => groupBy(links.data ?? [], ({ vendedor_id }) => vendedor_id),
    [links.data],
  );
  // Builds the open state for one dialog by name: stateOf('editar') is open only while dialog is
  // 'editar', and closing sets null. The picked person is left alone on closing, so the dialog
  // still has somebody to show while it disappears.
  const stateOf = (name: OpenDialog) => ({
    open: dialog === name,
    onOpenChange: (open: boolean) => setDialog(open ? name : null),
  });

  return (
    <Section
      plain
      title="Vendedores"
      actions={
        <Button leftSection={<IconPlus size={18} aria-hidden />} onClick={() => setDialog('novo')}>
          Novo Vendedor
        </Button>
      }
    >
      {people.data && links.data && (
        <FigureRow
          figures={[
            {
              key: 'ativos',
              title: 'Vendedores Ativos',
              value: people.data.filter(({ ativo }) => ativo).length,
            },
            { key: 'clientes', title: 'Clientes Vinculados', value: links.data.length },
            ...figures,
          ]}
        />
      )}
      <SearchField
        value={search}
        onChange={setSearch}
        placeholder="Buscar vendedor por nome, código ou email..."
      />
      <SegmentedFilter label="Status" options={statusFilterOptions} value={status} onChange={setStatus} />
      <QueryState
        query={people}
        isEmpty={(all) => filterVendedores(all, search, status).length === 0}
        empty={{ title: 'Nenhum vendedor encontrado' }}
      >
        {(all) => (
          <ul className={styles.list}>
            {filterVendedores(all, search, status).map((vendedor) => (
              <VendedorCard
                key={vendedor.id}
                vendedor={vendedor}
                goal={goalOf?.(vendedor) ?? null}
                links={links}
                customers={customersOf.get(vendedor.id) ?? []}
                isOpen={vendedor.id === openId}
                onToggle={() => setOpenId(vendedor.id === openId ? null : vendedor.id)}
                onOpen={(name) => {
                  readAnew(people);
                  // Person and dialog are set in the same click, and React applies both in one
                  // render, so the dialog doesn't open on whoever was picked before.
                  setChosen(vendedor);
                  setDialog(name);
                }}
              />
            ))}
          </ul>
        )}
      </QueryState>
      <NovoVendedorDialog {...stateOf('novo')} />
      <EditarVendedorDialog {...stateOf('editar')} vendedor={chosen} />
      <VincularVendedorUsuarioDialog {...stateOf('vincular')} vendedor={chosen} />
    </Section>
  );
}
