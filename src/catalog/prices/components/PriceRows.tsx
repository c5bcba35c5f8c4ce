import { ActionIcon, Group, Text } from '@mantine/core';
import { IconCheck, IconPencil, IconTrash, IconX } from '@tabler/icons-react';
import { useState } from 'react';
import { confirmDeletion } from '@/kit/dialogs/confirmAction';
import { MoneyField } from '@/kit/fields/MoneyField';
import { PercentField } from '@/kit/fields/PercentField';
import { goToRefusedField } from '@/kit/fields/refusedField';
import { DataTable } from '@/kit/lists/DataTable';
import type { TableColumn } from '@/kit/lists/tableView';
import { formatMoney } from '@/shared/money';
import { formatPercent } from '@/shared/numbers';
import { type ProductPrice, useDeletePrecoProduto, useUpdatePrecoProduto } from '../data/productPrices';
import { PERCENTAGES, type PriceFields } from './priceFields';

export const ROWS_PER_PAGE = 50;

/** The table of prices; one row at a time is changed in its place. */
export function PriceRows({ tableId, rows }: { tableId: string; rows: readonly ProductPrice[] }) {
  const [edited, setEdited] = useState<(PriceFields & { id: string }) | null>(null);
  const update = useUpdatePrecoProduto();
  const remove = useDeletePrecoProduto();
  const change = (changes: Partial<PriceFields>) => edited && setEdited({ ...edited, ...changes });

  function save({ currentTarget }: { currentTarget: Element }) {
    if (!edited || edited.preco === null || goToRefusedField(currentTarget)) return;
    update.mutate(
      { ...edited, preco: edited.preco, tabela_preco_id: tableId },
      // On a slow line the next row may be open by now.
      { onSuccess: () => setEdited((now) => (now?.id === edited.id ? null : now)) },
    );
  }

  async function askToRemove(row: ProductPrice) {
    const isSure = await confirmDeletion({
      title: 'Remover preço específico?',
      message: 'O produto voltará a usar o preço base com ajuste percentual da tabela.',
      confirmLabel: 'Remover',
    });
    if (isSure) remove.mutate({ id: row.id, tabela_preco_id: tableId });
  }

  const columns: TableColumn<ProductPrice>[] = [
    {
      key: 'codigo',
      title: 'Código',
      onPhone: 'line',
      cell: ({ produto }) => produto?.codigo,
      sortBy: ({ produto }) => produto?.codigo,
    },
    {
      key: 'produto',
      title: 'Produto',
      isMain: true,
      onPhone: 'title',
      cell: ({ produto }) => produto?.nome ?? '—',
      sortBy: ({ produto }) => produto?.nome,
    },
    {
      key: 'base',
      title: 'Preço Base',
      align: 'right',
      cell: ({ produto }) => formatMoney(produto?.preco_base ?? 0),
    },
    {
      key: 'preco',
      title: 'Preço Tabela',
      align: 'right',
      width: 150,
      cell: (row) =>
        edited?.id === row.id ? (
          <MoneyField
            aria-label="Preço Tabela"
            value={edited.preco}
            onChange={(preco) => change({ preco })}
          />
        ) : (
          <b>{formatMoney(row.preco ?? 0)}</b>
        ),
    },
    ...PERCENTAGES.map(
      ({ name, title }): TableColumn<ProductPrice> => ({
        key: name,
        title,
        align: 'right',
        width: 120,
        cell: (row) => {
          const own = row.produto?.[name] ?? 0;
          if (edited?.id === row.id) {
            return (
              <PercentField
                aria-label={title}
                placeholder={String(own)}
                value={edited[name]}
                onChange={(value) => change({ [name]: value })}
              />
            );
          }
          return row[name] === null ? (
            <Text span inherit c="dimmed">
              {formatPercent(own)}
            </Text>
          ) : (
            formatPercent(row[name])
          );
        },
      }),
    ),
    {
      key: 'acoes',
      title: 'Ações',
      align: 'right',
      onPhone: 'wide',
      cell: (row) => {
        const name = row.produto?.nome ?? 'produto';
        return edited?.id === row.id ? (
          <Group gap={0} justify="flex-end" wrap="nowrap">
            <ActionIcon
              color="accent"
              aria-label={`Salvar preço de ${name}`}
              loading={update.isPending}
              onClick={save}
            >
              <IconCheck size={20} aria-hidden />
            </ActionIcon>
            <ActionIcon aria-label="Cancelar edição" onClick={() => setEdited(null)}>
              <IconX size={20} aria-hidden />
            </ActionIcon>
          </Group>
        ) : (
          <Group gap={0} justify="flex-end" wrap="nowrap">
            <ActionIcon
              aria-label={`Editar preço de ${name}`}
              onClick={() => {
                const { id, preco, margem, tolerancia_abaixo, tolerancia_acima } = row;
                setEdited({ id, preco, margem, tolerancia_abaixo, tolerancia_acima });
              }}
            >
              <IconPencil size={19} aria-hidden />
            </ActionIcon>
            <ActionIcon aria-label={`Remover preço de ${name}`} onClick={() => askToRemove(row)}>
              <IconTrash size={19} aria-hidden />
            </ActionIcon>
          </Group>
        );
      },
    },
  ];

  return (
    <DataTable
      label="Preços por produto"
      columns={columns}
      rows={rows}
      rowKey={(row) => row.id}
      initialSort={{ key: 'codigo', descending: false }}
      pageSize={ROWS_PER_PAGE}
      minWidth={900}
    />
  );
}
