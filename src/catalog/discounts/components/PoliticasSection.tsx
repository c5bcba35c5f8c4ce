/*
 * Lists the volume discount policies with their targets, validity, number of tiers and current
 * status. All of it comes from a single query that brings the targets and tiers along with each
 * policy. Adding and editing go through the policy dialog, which receives the full row.
 */
import { Badge } from '@mantine/core';
import { IconDiscount2 } from '@tabler/icons-react';
import { StatusPill } from '@/kit/marks/StatusPill';
import { RecordList } from '@/kit/records/RecordList';
import { nameColumn } from '@/kit/records/recordCells';
import { formatDate } from '@/shared/dates';
import { countOf } from '@/shared/text';
import { brazilianToday } from '@/shared/validity';
import { type PolicyWithTargets, useDeletePoliticaDesconto, usePoliticasDesconto } from '../data/policies';
import { policyStatus } from '../rules/volumePolicy';
import { PoliticaDescontoDialog } from './PoliticaDescontoDialog';

/**
 * Works from the joined rows, so a target without one is left out. A policy aimed at a product X
 * gives "Produto: X", and one without targets gives an empty text.
 */
const scopeOf = ({ produto, grupo, cliente }: PolicyWithTargets) =>
  [
    produto && `Produto: ${produto.nome}`,
    grupo && `Grupo: ${grupo.nome}`,
    cliente && `Cliente: ${cliente.razao_social}`,
  ]
    .filter(Boolean)
    .join(', ');

export function PoliticasSection() {
  const policies = usePoliticasDesconto();
  const remove = useDeletePoliticaDesconto();
  return (
    <RecordList
      title="Políticas de Desconto por Volume"
      newLabel="Nova Política"
      query={policies}
      nameOf={(row) => row.nome}
      columns={[
        nameColumn(),
        { key: 'escopo', title: 'Escopo', cell: scopeOf },
        {
          key: 'validade',
          title: 'Validade',
          cell: (row) => `${formatDate(row.data_inicio)} - ${formatDate(row.data_fim)}`,
        },
        {
          key: 'faixas',
          title: 'Faixas',
          // A row that came without a tier list counts as 0. The minimum width keeps the count
          // from being cut off in a narrow column.
          cell: (row) => (
            <Badge color="gray" miw="max-content">
              {countOf(row.faixas_desconto?.length ?? 0, 'faixa', 'faixas')}
            </Badge>
          ),
        },
        {
          key: 'status',
          title: 'Status',
          // The status is worked out at render from the row and today's date in Brazil, so it can
          // change from one day to the next without the row being edited.
          cell: (row) => <StatusPill size="sm" {...policyStatus(row, brazilianToday())} />,
        },
      ]}
      empty={{ icon: IconDiscount2, title: 'Nenhuma política de desconto cadastrada' }}
      deletion={{
        title: 'Excluir Política de Desconto',
        message:
          'Tem certeza que deseja excluir esta política de desconto? Todas as faixas de desconto associadas também serão excluídas. Esta ação não pode ser desfeita.',
        // Sends one delete, for the policy row; its tiers get no delete call of their own from
        // here.
        remove: (row) => remove.mutate(row.id),
      }}
      dialog={({ editing, ...state }) => <PoliticaDescontoDialog {...state} politica={editing} />}
    />
  );
}
