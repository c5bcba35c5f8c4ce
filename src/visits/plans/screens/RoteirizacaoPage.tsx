/*
 * Lists the visit plans with a text search, a status filter and a menu to edit or delete each one.
 * The page loads the plans through one query, filters them in memory and hands the rest to the
 * table. useColumns brings its own query for the client counts and its own deletion, so the cells
 * and the row menu need nothing from the page.
 */
import { Button } from '@mantine/core';
import { IconPencil, IconPlus, IconRoute, IconTrash } from '@tabler/icons-react';
import { Link, useNavigate } from 'react-router';
import { confirmDeletion } from '@/kit/dialogs/confirmAction';
import { SearchField } from '@/kit/fields/SearchField';
import { SegmentedFilter } from '@/kit/fields/SegmentedFilter';
import { DataTable } from '@/kit/lists/DataTable';
import { MessageCard } from '@/kit/lists/MessageCard';
import { QueryState } from '@/kit/lists/QueryState';
import { RowMenu } from '@/kit/lists/RowMenu';
import type { TableColumn } from '@/kit/lists/tableView';
import { StatusPill } from '@/kit/marks/StatusPill';
import { Section } from '@/kit/page/Section';
import { useAddressParam } from '@/kit/page/useAddressParam';
import { useAddressSearch } from '@/kit/page/useAddressSearch';
import { formatDate } from '@/shared/dates';
import { formatKm } from '@/shared/geo';
import { matchesSearch } from '@/shared/text';
import { AppPage } from '@/shell/components/AppPage';
import { NextStep } from '@/shell/components/NextStep';
import { usePortfolioSizes } from '../data/portfolios';
import { type RoteiroListado, useDeleteRoteiro, useRoteiros } from '../data/roteiros';
import { statusLook, statusOptions } from '../rules/plan';

export function RoteirizacaoPage() {
  const roteiros = useRoteiros();
  const [search, setSearch] = useAddressSearch();
  // The 'all' given here is the same word that the filter below takes as no restriction, so the
  // two must change together. Another value has to equal roteiro.status exactly, and one that no
  // plan has leaves the list empty.
  const [status, setStatus] = useAddressParam<string>('situacao', 'all');
  const columns = useColumns();
  const navigate = useNavigate();
  const open = ({ id }: RoteiroListado) => navigate(`/roteirizacao/${id}`);

  return (
    <AppPage title="Roteirização" subtitle="Gerencie os roteiros de visita por vendedor" back="/">
      <Section
        plain
        title="Roteiros"
        actions={
          <Button component={Link} to="/roteirizacao/novo" leftSection={<IconPlus size={18} aria-hidden />}>
            Novo Roteiro
          </Button>
        }
      >
        <SearchField value={search} onChange={setSearch} placeholder="Buscar roteiros..." />
        <SegmentedFilter label="Status" options={statusOptions} value={status} onChange={setStatus} />
        <QueryState query={roteiros}>
          {(all) => {
            // Both tests must pass. A plan can lack a seller, hence the optional access to the
            // name.
            const shown = all.filter(
              (roteiro) =>
                (status === 'all' || roteiro.status === status) &&
                matchesSearch([roteiro.nome, roteiro.vendedor?.nome], search),
            );
            // An empty result has two causes. The next step is offered only where there are no
            // plans at all; where the filters hide them, text is false and the title stands alone.
            return shown.length === 0 ? (
              <MessageCard
                icon={IconRoute}
                title="Nenhum roteiro encontrado"
                text={all.length === 0 && <NextStep />}
              />
            ) : (
              <DataTable
                label="Roteiros"
                rows={shown}
                rowKey={({ id }) => id}
                columns={columns}
                onRowClick={open}
              />
            );
          }}
        </QueryState>
      </Section>
    </AppPage>
  );
}

/**
 * Calls hooks, so it must run unconditionally in the page, ahead of the query's render function.
 * The cells close over sizes, and the table can show its rows before the counts are there.
 */
function useColumns(): TableColumn<RoteiroListado>[] {
  // With sizes { v1: 40 }, a plan of v1 shows 40, while a plan of v2 or one without a seller shows
  // 0. The dash is kept for the time without data.
  const sizes = usePortfolioSizes().data;
  const deletion = useDeleteRoteiro();
  const navigate = useNavigate();

  async function remove({ id }: RoteiroListado) {
    const isSure = await confirmDeletion({
      title: 'Excluir roteiro',
      message: 'Tem certeza que deseja excluir este roteiro? Esta ação não pode ser desfeita.',
    });
    // Nothing is deleted until the question has been answered with yes; the dialog is awaited, the
    // mutation is only started.
    if (isSure) deletion.mutate(id);
  }

  return [
    { key: 'nome', title: 'Nome', isMain: true, onPhone: 'title', cell: ({ nome }) => nome },
    { key: 'vendedor', title: 'Vendedor', cell: ({ vendedor }) => vendedor?.nome ?? '-' },
    { key: 'inicio', title: 'Data Início', cell: ({ data_inicio }) => formatDate(data_inicio) || '-' },
    {
      key: 'clientes',
      title: 'Clientes',
      align: 'right',
      // A count that has not arrived is no zero.
      cell: ({ vendedor_id }) => (sizes ? ((vendedor_id && sizes[vendedor_id]) ?? 0) : '–'),
    },
    { key: 'roteirizados', title: 'Roteirizados', align: 'right', cell: ({ roteirizados }) => roteirizados },
    {
      key: 'km',
      title: 'KM',
      align: 'right',
      // Compared with null and not by truthiness, so that a stored distance of 0 is still
      // formatted as a distance.
      cell: ({ distancia_total_km: km }) => (km === null ? '- km' : formatKm(km)),
    },
    {
      key: 'status',
      title: 'Status',
      cell: ({ status }) => <StatusPill size="sm" {...statusLook(status)} />,
    },
    {
      key: 'acoes',
      title: '',
      align: 'right',
      onPhone: 'corner',
      // The label carries the plan's name, which tells one row's menu from the next. Editing leads
      // to the same address as a click on the row.
      cell: (roteiro) => (
        <RowMenu
          label={`Ações de ${roteiro.nome}`}
          items={[
            { label: 'Editar', icon: IconPencil, onClick: () => navigate(`/roteirizacao/${roteiro.id}`) },
            { label: 'Excluir', icon: IconTrash, danger: true, onClick: () => remove(roteiro) },
          ]}
        />
      ),
    },
  ];
}
