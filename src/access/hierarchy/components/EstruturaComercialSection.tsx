import { ActionIcon, Button, Code, Group, Tooltip } from '@mantine/core';
import { IconHelpCircle, IconLink, IconPlus, IconUserSearch, IconUsersPlus } from '@tabler/icons-react';
import { useState } from 'react';
import { useArvoreHierarquica, useVendedoresComCargo, type VendedorComCargo } from '@/access/data/hierarchy';
import { CounterTiles } from '@/access/people/components/CounterTiles';
import { NovoVendedorDialog } from '@/access/people/components/NovoVendedorDialog';
import { CARGOS } from '@/access/rules/cargos';
import { FilterChips } from '@/kit/fields/FilterChips';
import { SearchField } from '@/kit/fields/SearchField';
import { SegmentedFilter } from '@/kit/fields/SegmentedFilter';
import { DataTable } from '@/kit/lists/DataTable';
import { MessageCard } from '@/kit/lists/MessageCard';
import { QueryState } from '@/kit/lists/QueryState';
import { RowMenu } from '@/kit/lists/RowMenu';
import type { TableColumn } from '@/kit/lists/tableView';
import { Section } from '@/kit/page/Section';
import { useIsPhone } from '@/kit/page/useIsPhone';
import { type CargoFilter, hierarquiaCargoLabels, hierarquiaCargoTones } from '../rules/cargoLook';
import { matchesPerson } from '../rules/teamFilter';
import { CargoSelect } from './CargoSelect';
import styles from './hierarchy.module.css';
import { OrganogramaTree } from './OrganogramaTree';
import { VincularEmMassaDialog } from './VincularEmMassaDialog';
import { VincularSuperiorDialog } from './VincularSuperiorDialog';

const cargoFilters: readonly { value: CargoFilter; label: string }[] = [
  { value: 'all', label: 'Todos os cargos' },
  { value: 'diretor', label: 'Diretores' },
  { value: 'gerente', label: 'Gerentes' },
  { value: 'coordenador', label: 'Coordenadores' },
  { value: 'vendedor', label: 'Vendedores' },
];

/** Who leads whom, and who holds which position. */
export function EstruturaComercialSection() {
  const people = useVendedoresComCargo();
  const tree = useArvoreHierarquica();
  const [view, setView] = useState<'organograma' | 'lista'>('organograma');
  const isPhone = useIsPhone();
  const [search, setSearch] = useState('');
  const [cargo, setCargo] = useState<CargoFilter>('all');
  const [dialog, setDialog] = useState<'vincular' | 'massa' | 'novo' | null>(null);
  const [linked, setLinked] = useState<VendedorComCargo | null>(null);
  const stateOf = (name: typeof dialog) => ({
    open: dialog === name,
    onOpenChange: (open: boolean) => setDialog(open ? name : null),
  });
  const startLinking = (vendedor: VendedorComCargo) => {
    setLinked(vendedor);
    setDialog('vincular');
  };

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

function TeamCounters({ people }: { people: readonly VendedorComCargo[] }) {
  const active = people.filter(({ ativo }) => ativo);
  return (
    <CounterTiles
      counters={[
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

type ListProps = {
  people: readonly VendedorComCargo[];
  search: string;
  cargo: CargoFilter;
  onVincular: (vendedor: VendedorComCargo) => void;
};

function TeamList({ people, search, cargo, onVincular }: ListProps) {
  const shown = people.filter((person) => person.ativo && matchesPerson(person, search.toLowerCase(), cargo));
  const nameOf = new Map(people.map(({ id, nome }) => [id, nome]));
  const columns: TableColumn<VendedorComCargo>[] = [
    { key: 'codigo', title: 'Código', onPhone: 'line', cell: ({ codigo }) => <Code>{codigo}</Code> },
    { key: 'nome', title: 'Nome', onPhone: 'title', cell: ({ nome }) => nome },
    { key: 'cargo', title: 'Cargo', cell: (vendedor) => <CargoSelect vendedor={vendedor} /> },
    {
      key: 'superior',
      title: 'Superior Imediato',
      cell: ({ superior_imediato_id: id }) => (id && nameOf.get(id)) || '-',
    },
    { key: 'email', title: 'Email', cell: ({ email }) => email || '-' },
    {
      key: 'acoes',
      title: '',
      align: 'right',
      onPhone: 'corner',
      cell: (vendedor) => (
        <RowMenu
          label={`Ações de ${vendedor.nome}`}
          items={[{ label: 'Vincular a superior', icon: IconLink, onClick: () => onVincular(vendedor) }]}
        />
      ),
    },
  ];
  if (shown.length === 0) return <MessageCard icon={IconUserSearch} title="Nenhum vendedor encontrado." />;
  return <DataTable label="Equipe de vendas" columns={columns} rows={shown} rowKey={({ id }) => id} />;
}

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
