/*
 * Draws the page section on the sales hierarchy: counters, the two views with their shared
 * filters, and the three dialogs for linking and adding people. The list of people gates the whole
 * section, while the tree is awaited only inside the chart view. View, search and position filter
 * live in the page address; which dialog is open and for whom is local state. Both views report a
 * person through the same callback, which opens the linking dialog.
 */
import { ActionIcon, Button, Group, Tooltip } from '@mantine/core';
import { IconHelpCircle, IconPlus, IconUsersPlus } from '@tabler/icons-react';
import { useState } from 'react';
import { useArvoreHierarquica, useVendedoresComCargo, type VendedorComCargo } from '@/access/data/hierarchy';
import { NovoVendedorDialog } from '@/access/people/components/NovoVendedorDialog';
import { CARGOS } from '@/access/rules/cargos';
import { FilterChips } from '@/kit/fields/FilterChips';
import { SearchField } from '@/kit/fields/SearchField';
import { SegmentedFilter } from '@/kit/fields/SegmentedFilter';
import { QueryState } from '@/kit/lists/QueryState';
import { FigureRow } from '@/kit/marks/FigureRow';
import { Section } from '@/kit/page/Section';
import { useAddressParam } from '@/kit/page/useAddressParam';
import { useAddressSearch } from '@/kit/page/useAddressSearch';
import { useIsPhone } from '@/kit/page/useIsPhone';
import { type CargoFilter, hierarquiaCargoLabels, hierarquiaCargoTones } from '../rules/cargoLook';
import styles from './hierarchy.module.css';
import { OrganogramaTree } from './OrganogramaTree';
import { TeamList } from './TeamList';
import { VincularEmMassaDialog } from './VincularEmMassaDialog';
import { VincularSuperiorDialog } from './VincularSuperiorDialog';

/**
 * 'all' stands for no filter and is the default of the address parameter below. The other values
 * are positions and go to both views unchanged.
 */
const cargoFilters: readonly { value: CargoFilter; label: string }[] = [
  { value: 'all', label: 'Todos os cargos' },
  { value: 'diretor', label: 'Diretores' },
  { value: 'gerente', label: 'Gerentes' },
  { value: 'coordenador', label: 'Coordenadores' },
  { value: 'vendedor', label: 'Vendedores' },
];

/** Who leads whom, and who holds which position. */
export function EstruturaComercialSection() {
  // Counters and list view use this query alone. The tree has a QueryState of its own inside the
  // chart branch, so waiting for the tree doesn't hold up the list.
  const people = useVendedoresComCargo();
  const tree = useArvoreHierarquica();
  // The view is kept apart from search and position filter, and both views receive the same two
  // values. Somebody who searches in the chart and switches to the list therefore keeps the
  // search.
  const [view, setView] = useAddressParam<'organograma' | 'lista'>('ver', 'organograma');
  const isPhone = useIsPhone();
  const [search, setSearch] = useAddressSearch();
  const [cargo, setCargo] = useAddressParam<CargoFilter>('cargo', 'all');
  // One value names the open dialog, so two of them can't be open together. Null means that all
  // three are closed.
  const [dialog, setDialog] = useState<'vincular' | 'massa' | 'novo' | null>(null);
  // Closing the dialog leaves the person in place, and the next startLinking replaces them. Until
  // the first call the dialog gets a null id and an empty name.
  const [linked, setLinked] = useState<VendedorComCargo | null>(null);
  // Builds the open and onOpenChange pair for one dialog. With dialog at 'massa',
  // stateOf('massa').open is true and the other two are false; a close from any of them sets null.
  const stateOf = (name: typeof dialog) => ({
    open: dialog === name,
    onOpenChange: (open: boolean) => setDialog(open ? name : null),
  });
  // Both views use this: the chart passes its tree node, which has to keep the fields of
  // VendedorComCargo. React applies the two updates together, so the dialog opens with the right
  // person already set.
  const startLinking = (vendedor: VendedorComCargo) => {
    setLinked(vendedor);
    setDialog('vincular');
  };

  // The dialogs stand beside the QueryState and not inside it, so they stay mounted, with their
  // own state, whatever the query is showing.
  return (
    <>
      <QueryState query={people}>
        {(all) => (
          <>
            <TeamCounters people={all} />
            <Section
              plain
              title={
                <Group gap={4} component="span">
                  Estrutura Comercial <Help />
                </Group>
              }
              actions={
                <Group gap="xs">
                  <Button
                    variant="default"
                    px={isPhone ? 'sm' : undefined}
                    leftSection={!isPhone && <IconUsersPlus size={18} aria-hidden />}
                    onClick={() => setDialog('massa')}
                  >
                    Vincular em Massa
                  </Button>
                  <Button
                    px={isPhone ? 'sm' : undefined}
                    leftSection={!isPhone && <IconPlus size={18} aria-hidden />}
                    onClick={() => setDialog('novo')}
                  >
                    Novo Vendedor
                  </Button>
                </Group>
              }
            >
              <SegmentedFilter
                label="Visualização"
                value={view}
                onChange={setView}
                options={[
                  { value: 'organograma', label: 'Organograma' },
                  { value: 'lista', label: 'Lista' },
                ]}
              />
              <SearchField value={search} onChange={setSearch} placeholder="Buscar por nome ou código..." />
              <FilterChips
                label="Filtrar por cargo"
                options={cargoFilters}
                value={cargo}
                onChange={setCargo}
              />
              {view === 'organograma' ? (
                <QueryState query={tree}>
                  {(arvore) => (
                    <OrganogramaTree
                      arvore={arvore}
                      search={search}
                      filterCargo={cargo}
                      onVincular={startLinking}
                    />
                  )}
                </QueryState>
              ) : (
                <TeamList people={all} search={search} cargo={cargo} onVincular={startLinking} />
              )}
            </Section>
          </>
        )}
      </QueryState>
      <VincularSuperiorDialog
        {...stateOf('vincular')}
        vendedorId={linked?.id ?? null}
        vendedorNome={linked?.nome ?? ''}
      />
      <VincularEmMassaDialog {...stateOf('massa')} />
      <NovoVendedorDialog {...stateOf('novo')} />
    </>
  );
}

/**
 * Gets everybody, untouched by search and filter, so the figures stay the same while the views
 * narrow.
 */
function TeamCounters({ people }: { people: readonly VendedorComCargo[] }) {
  // Inactive people are left out of every figure. An active person whose position is none of
  // CARGOS counts in the total alone: with 12 active and one of them without a position, the total
  // is 12 and the positions add up to 11.
  const active = people.filter(({ ativo }) => ativo);
  return (
    <FigureRow
      figures={[
        { key: 'total', title: 'Total', value: active.length },
        ...CARGOS.map((position) => ({
          key: position,
          title: hierarquiaCargoLabels[position],
          tone: hierarquiaCargoTones[position],
          value: active.filter(({ cargo }) => cargo === position).length,
        })),
      ]}
    />
  );
}

/**
 * Touch is switched on because a phone has no hover and Mantine's tooltip leaves touch off by
 * default. Focus does the same for the keyboard, which is why the trigger is a real button with a
 * label.
 */
const Help = () => (
  <Tooltip
    multiline
    maw={320}
    position="right"
    events={{ hover: true, focus: true, touch: true }}
    label={
      <div className={styles.help}>
        <strong>O que é Estrutura Comercial?</strong>
        <p>Hierarquia da equipe de vendas que define supervisão e permissões.</p>
        <ul>
          <li>
            <b>Diretor:</b> Visão global da empresa
          </li>
          <li>
            <b>Gerente:</b> Gerencia coordenadores
          </li>
          <li>
            <b>Coordenador:</b> Aprova pedidos e supervisiona vendedores
          </li>
          <li>
            <b>Vendedor:</b> Atende clientes diretamente
          </li>
        </ul>
        <p>Arraste e solte no organograma para reorganizar a hierarquia.</p>
      </div>
    }
  >
    <ActionIcon aria-label="O que é Estrutura Comercial?">
      <IconHelpCircle size={19} aria-hidden />
    </ActionIcon>
  </Tooltip>
);
