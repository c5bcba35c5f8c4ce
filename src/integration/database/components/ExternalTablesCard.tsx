/*
 * Shows the tables found in the outside database in a section that folds, and opens a preview of
 * the one clicked. The list and its loading state belong to the database object, so this card only
 * asks for a load and keeps what is local to the view: whether it is unfolded and which table is
 * previewed.
 */
import { Badge, Button, Collapse, UnstyledButton } from '@mantine/core';
import { IconChevronDown, IconEye, IconRefresh } from '@tabler/icons-react';
import { useState } from 'react';
import { DataTable } from '@/kit/lists/DataTable';
import parts from '@/kit/look/parts.module.css';
import { Section } from '@/kit/page/Section';
import { formatNumber } from '@/shared/numbers';
import { TablePreviewDialog } from './TablePreviewDialog';
import type { OutsideDatabase } from './useOutsideDatabase';

export function ExternalTablesCard({ database }: { database: OutsideDatabase }) {
  const { tables, isListing, loading } = database;
  // The length is read only at the first render: a card mounted with tables already listed starts
  // open. Tables that arrive later don't change this state, so the load button has to unfold the
  // section itself.
  const [isExpanded, setIsExpanded] = useState(tables.length > 0);
  // The name of the table in the preview; null means that there is none, and closing the dialog
  // sets it back.
  const [previewed, setPreviewed] = useState<string | null>(null);
  return (
    <Section
      title={
        <UnstyledButton
          className={parts.line}
          style={{ font: 'inherit' }}
          mih={36}
          aria-expanded={isExpanded}
          onClick={() => setIsExpanded(!isExpanded)}
        >
          <IconChevronDown size={18} aria-hidden style={{ rotate: isExpanded ? '180deg' : undefined }} />
          Tabelas Disponíveis
          {tables.length > 0 && <Badge variant="light">{formatNumber(tables.length)}</Badge>}
        </UnstyledButton>
      }
      actions={
        <Button
          variant="default"
          leftSection={<IconRefresh size={18} aria-hidden />}
          disabled={loading || isListing}
          onClick={async () => {
            // Unfolds only when loadTables resolves to a truthy value. Otherwise the section stays
            // as the user left it, folded or not.
            if (await database.loadTables()) setIsExpanded(true);
          }}
        >
          {isListing ? 'Carregando...' : 'Carregar Tabelas'}
        </Button>
      }
    >
      <Collapse expanded={isExpanded}>
        {tables.length === 0 ? (
          <p className={parts.quiet}>
            Clique em "Carregar Tabelas" para listar as tabelas disponíveis no banco externo.
          </p>
        ) : (
          <DataTable
            label="Tabelas do banco externo"
            rows={tables}
            rowKey={({ table_name }) => table_name}
            onRowClick={({ table_name }) => setPreviewed(table_name)}
            columns={[
              {
                key: 'nome',
                title: 'Nome da Tabela',
                isMain: true,
                cell: ({ table_name }) => <code>{table_name}</code>,
              },
              {
                key: 'tipo',
                title: 'Tipo',
                // BASE TABLE is the SQL catalog's term for an ordinary table and gets a Portuguese
                // label; other types, such as VIEW, are shown as they come.
                cell: ({ table_type }) => (
                  <Badge variant="default">{table_type === 'BASE TABLE' ? 'Tabela' : table_type}</Badge>
                ),
              },
              {
                key: 'ver',
                title: '',
                width: 56,
                onPhone: 'hidden',
                // The icon is only a hint, hidden from screen readers; the click is handled by the
                // whole row.
                cell: () => <IconEye size={18} color="var(--ink-quiet)" aria-hidden />,
              },
            ]}
          />
        )}
      </Collapse>
      <TablePreviewDialog table={previewed} onClose={() => setPreviewed(null)} database={database} />
    </Section>
  );
}
