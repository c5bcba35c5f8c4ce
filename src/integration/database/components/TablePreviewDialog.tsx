/*
 * Shows the columns of one table of an outside database and a sample of its rows, in a dialog that
 * is open while a table name is given. Two queries run side by side, one for the structure and one
 * for the sample. Both call functions of the `database` passed in, and both go through `rowsOf`,
 * which turns a reply into rows or a thrown error. Choosing another sample size changes the key of
 * the second query only, so the structure is not asked for again.
 */
import { Badge, Select, Stack, Table, Text } from '@mantine/core';
import { useState } from 'react';
import { useQuery } from '@/backend/queries';
import { ViewDialog } from '@/kit/dialogs/ViewDialog';
import { QueryState } from '@/kit/lists/QueryState';
import parts from '@/kit/look/parts.module.css';
import { countOf } from '@/shared/text';
import { RowsTable } from '../../components/RowsTable';
import type { ExternalDbReply } from '../../data/externalDb';
import type { OutsideDatabase } from './useOutsideDatabase';

const sampleSizes = ['5', '10', '20', '50'].map((value) => ({ value, label: `${value} registros` }));

/**
 * A failure arrives here as a value, but a query learns of it only through a rejected promise. An
 * empty array is truthy and passes, so a table without rows is a result and not an error. A reply
 * that claims success but has no data throws the `failure` text.
 */
async function rowsOf<Row>(reply: Promise<ExternalDbReply<Row>>, failure: string): Promise<Row[]> {
  const { success, data, error } = await reply;
  if (!success || !data) throw new Error(error || failure);
  return data;
}

type Props = { table: string | null; onClose: () => void; database: OutsideDatabase };

/**
 * The inner component is mounted only when there is a name, so its queries can take `table` as a
 * plain string and do not run without one.
 */
export function TablePreviewDialog({ table, onClose, database }: Props) {
  return (
    <ViewDialog opened={table !== null} onClose={onClose} title={<code>{table}</code>} size="xl">
      {table && <TablePreview table={table} database={database} />}
    </ViewDialog>
  );
}

function TablePreview({ table, database }: { table: string; database: OutsideDatabase }) {
  const [size, setSize] = useState('5');
  // Shared by both queries. With `staleTime` and `gcTime` at 0, rows from outside are fetched anew
  // on each mount and dropped once unused, and `retry: false` shows a failure after the first
  // attempt.
  const outside = {
    reads: [],
    meta: { keptOnDevice: false },
    staleTime: 0,
    gcTime: 0,
    retry: false,
  } as const;
  const columns = useQuery({
    ...outside,
    queryKey: ['external-db-preview', table],
    queryFn: () => rowsOf(database.getColumns(table), 'Erro ao carregar colunas'),
  });
  // The size belongs to the key, so going from 5 to 20 is a new query with its own loading state.
  // The key of `columns` is a prefix of this one: invalidating by that prefix reaches both.
  const sample = useQuery({
    ...outside,
    queryKey: ['external-db-preview', table, size],
    queryFn: () => rowsOf(database.selectFrom(table, Number(size)), 'Erro ao carregar registros'),
  });
  return (
    <Stack>
      <p className={parts.quiet}>
        {columns.isLoading
          ? 'Carregando estrutura...'
          : `${countOf(columns.data?.length ?? 0, 'campo', 'campos')} · ${countOf(sample.data?.length ?? 0, 'registro', 'registros')} de amostra`}
      </p>
      <Text fw={600}>Estrutura dos Campos</Text>
      <QueryState query={columns}>
        {(fields) => (
          <Table.ScrollContainer minWidth={420} mah={320}>
            <Table stickyHeader>
              <Table.Thead>
                <Table.Tr>
                  {['Campo', 'Tipo', 'Nulo', 'Padrão'].map((title) => (
                    <Table.Th key={title}>{title}</Table.Th>
                  ))}
                </Table.Tr>
              </Table.Thead>
              <Table.Tbody>
                {fields.map(({ column_name, data_type, is_nullable, column_default }) => (
                  <Table.Tr key={column_name}>
                    <Table.Td>
                      <code>{column_name}</code>
                    </Table.Td>
                    <Table.Td>
                      <Badge variant="default" tt="none">
                        {data_type}
                      </Badge>
                    </Table.Td>
                    <Table.Td>{is_nullable === 'YES' ? 'Sim' : 'Não'}</Table.Td>
                    <Table.Td>{column_default ?? '—'}</Table.Td>
                  </Table.Tr>
                ))}
              </Table.Tbody>
            </Table>
          </Table.ScrollContainer>
        )}
      </QueryState>
      <div className={parts.toolbar} data-spread>
        <Text fw={600}>Amostra de Dados</Text>
        <Select
          aria-label="Tamanho da amostra"
          data={sampleSizes}
          allowDeselect={false}
          w={160}
          value={size}
          onChange={(chosen) => chosen && setSize(chosen)}
        />
      </div>
      <QueryState query={sample} empty={{ title: 'Nenhum registro encontrado' }}>
        {(rows) => <RowsTable label="Amostra de dados" rows={rows} />}
      </QueryState>
    </Stack>
  );
}
