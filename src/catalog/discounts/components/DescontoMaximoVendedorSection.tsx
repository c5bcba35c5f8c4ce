/*
 * Lists the discount ceilings set per seller and product, where either side may be left open to
 * cover all of them. The rows arrive with the seller and product already joined, so the cells need
 * no lookups of their own. What kind of ceiling a row is and whether it matches a search are
 * decided by the shared ceiling rules.
 */
import { Badge, Text } from '@mantine/core';
import { IconDiscount } from '@tabler/icons-react';
import { RecordList } from '@/kit/records/RecordList';
import { formatPercent } from '@/shared/numbers';
import { sellerCeilingWrites, useDescontoMaximoVendedorAdmin } from '../data/ceilings';
import { ceilingKind, matchesCeiling } from '../rules/ceilings';
import { DescontoMaximoDialog } from './DescontoMaximoDialog';

export function DescontoMaximoVendedorSection() {
  const ceilings = useDescontoMaximoVendedorAdmin();
  const remove = sellerCeilingWrites.useDelete();
  return (
    <RecordList
      title="Desconto Máximo por Vendedor"
      newLabel="Novo"
      query={ceilings}
      nameOf={(row) => `desconto de ${row.vendedor?.nome ?? 'todos os vendedores'}`}
      search={{ placeholder: 'Buscar por vendedor ou produto...', matches: matchesCeiling }}
      columns={[
        {
          key: 'tipo',
          title: 'Tipo',
          onPhone: 'line',
          // A kind that has a colour gets a coloured badge and one without gets an outline. The
          // minimum width keeps the outlined label from being squeezed below its own text.
          cell: (row) => {
            const { label, color } = ceilingKind(row);
            return color ? (
              <Badge color={color}>{label}</Badge>
            ) : (
              <Badge variant="outline" miw="max-content">
                {label}
              </Badge>
            );
          },
        },
        {
          key: 'vendedor',
          title: 'Vendedor',
          onPhone: 'title',
          cell: (row) => <Whom id={row.vendedor_id} whom={row.vendedor} />,
        },
        {
          key: 'produto',
          title: 'Produto',
          cell: (row) => <Whom id={row.produto_id} whom={row.produto} />,
        },
        {
          key: 'maximo',
          title: 'Desc. Máx. (%)',
          align: 'right',
          cell: (row) => formatPercent(row.percentual_desconto),
          // Sorting uses the number itself, because formatted text would put 10 before 9.
          sortBy: (row) => row.percentual_desconto,
        },
      ]}
      empty={{ icon: IconDiscount, title: 'Nenhum desconto máximo por vendedor cadastrado' }}
      deletion={{
        title: 'Excluir Desconto Máximo',
        message:
          'Tem certeza que deseja excluir este registro? O desconto máximo voltará a ser o padrão do produto.',
        remove: (row) => remove.mutate(row.id),
      }}
      dialog={(state) => <DescontoMaximoDialog {...state} />}
    />
  );
}

function Whom({ id, whom }: { id: string | null; whom: { nome: string; codigo: string | null } | null }) {
  if (!id) {
    return (
      <Text span inherit c="dimmed" fs="italic">
        Todos
      </Text>
    );
  }
  return (
    <>
      {whom?.nome ?? '—'}{' '}
      {whom?.codigo && (
        <Badge variant="outline" color="gray" size="sm">
          {whom.codigo}
        </Badge>
      )}
    </>
  );
}
