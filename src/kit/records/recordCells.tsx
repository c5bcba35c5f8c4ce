/*
 * Builds ready-made table columns for fields that recur from list to list. Each is a function and
 * not a constant, so that the caller's own row type fits as long as it has the fields the column
 * reads. Most cells show one field of the row, while the validity column hands the row to
 * `ValidityCell`, which works out its phase from the current day.
 */
import { Badge, Group, Text } from '@mantine/core';
import { formatDate } from '@/shared/dates';
import { brazilianToday, type Validity, validityPhase } from '@/shared/validity';
import type { TableColumn } from '../lists/tableView';
import { ActivePill } from '../marks/ActivePill';

/** Columns that most lists of master data share. */
export const codeColumn = <Row extends { codigo: string }>(): TableColumn<Row> => ({
  key: 'codigo',
  title: 'Código',
  cell: (row) => row.codigo,
  sortBy: (row) => row.codigo,
  onPhone: 'line',
});

export const nameColumn = <Row extends { nome: string }>(): TableColumn<Row> => ({
  key: 'nome',
  title: 'Nome',
  isMain: true,
  cell: (row) => row.nome,
  sortBy: (row) => row.nome,
  onPhone: 'title',
});

export const descriptionColumn = <Row extends { descricao: string }>(): TableColumn<Row> => ({
  key: 'descricao',
  title: 'Descrição',
  isMain: true,
  cell: (row) => row.descricao,
  sortBy: (row) => row.descricao,
  onPhone: 'title',
});

/**
 * Null is allowed and goes to `ActivePill` as it is, so that component decides how it looks.
 */
export const activeColumn = <Row extends { ativo: boolean | null }>(): TableColumn<Row> => ({
  key: 'ativo',
  title: 'Status',
  cell: (row) => <ActivePill ativo={row.ativo} />,
});

export const validityColumn = <Row extends Validity>(): TableColumn<Row> => ({
  key: 'validade',
  title: 'Validade',
  cell: (row) => <ValidityCell row={row} />,
});

function ValidityCell({ row }: { row: Validity }) {
  // Worked out on each render, so a list left open past midnight changes its badges only when it
  // is drawn again.
  const phase = validityPhase(row, brazilianToday());
  // Returns before any date is drawn. In the other phases each end appears only if it is set: a
  // row with just `data_inicio` shows "De:" and its date, without a stroke or "Até:". Only
  // `expirado` and `agendado` add a badge.
  if (phase === 'permanente') {
    return (
      <Text span c="dimmed" inherit>
        Permanente
      </Text>
    );
  }
  // Each end keeps together; a phone has a line for each, and needs no stroke between them.
  return (
    <Group gap={6} component="span" display="inline-flex">
      <span>
        {row.data_inicio && `De:\u00a0${formatDate(row.data_inicio)}`}
        {row.data_inicio && row.data_fim && (
          <>
            <Text span inherit visibleFrom="sm">
              {'\u00a0|'}
            </Text>{' '}
          </>
        )}
        {row.data_fim && `Até:\u00a0${formatDate(row.data_fim)}`}
      </span>
      {phase === 'expirado' && <Badge color="red">Expirado</Badge>}
      {phase === 'agendado' && <Badge color="gray">Agendado</Badge>}
    </Group>
  );
}
