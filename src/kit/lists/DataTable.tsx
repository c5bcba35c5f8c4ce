import { ActionIcon, Pagination } from '@mantine/core';
import { IconChevronLeft, IconChevronRight } from '@tabler/icons-react';
import { useMemo, useState } from 'react';
import { formatNumber } from '@/shared/numbers';
import { useIsPhone } from '../page/useIsPhone';
import styles from './DataTable.module.css';
import { DeskTable } from './DeskTable';
import { PhoneCards } from './PhoneCards';
import { sortRows, type TableSort } from './tableRows';
import type { TableProps } from './tableView';

/** Rows and columns on a desk, cards on a phone. Loading, empty and failed states come from `QueryState` around it. */
export function DataTable<Row>(props: TableProps<Row>) {
  const { columns, rows, rowKey, pageSize, initialSort, detailsOf } = props;
  const isPhone = useIsPhone();
  const [sort, setSort] = useState<TableSort | null>(initialSort ?? null);
  const [page, setPage] = useState(1);
  const [openRow, setOpenRow] = useState<string | null>(null);
  const sortBy = columns.find((column) => column.key === sort?.key)?.sortBy;
  const descending = sort?.descending ?? false;
  // `columns` is usually written in place; the key stands for it, or every render would sort anew.
  // biome-ignore lint/correctness/useExhaustiveDependencies: see above
  const sorted = useMemo(() => sortRows(rows, sortBy, descending), [rows, sort?.key, descending]);
  const pages = pageSize ? Math.max(1, Math.ceil(rows.length / pageSize)) : 1;
  const openPage = Math.min(page, pages);
  const shown = pageSize ? sorted.slice((openPage - 1) * pageSize, openPage * pageSize) : sorted;

  function changeSort(next: TableSort | null) {
    setSort(next);
    setPage(1);
  }

  const toggleDetails = (row: Row) => setOpenRow((open) => (open === rowKey(row) ? null : rowKey(row)));
  const onRowClick = detailsOf ? toggleDetails : props.onRowClick;
  const view = { ...props, onRowClick, openRow, shown, sort, onSortChange: changeSort };
  return (
    <div>
      {isPhone ? <PhoneCards {...view} /> : <DeskTable {...view} />}
      {pageSize && rows.length > pageSize && (
        <div className={styles.foot}>
          <span role="status">
            {(openPage - 1) * pageSize + 1}–{Math.min(openPage * pageSize, rows.length)} de{' '}
            {formatNumber(rows.length)}
          </span>
          {isPhone ? (
            <PageSteps page={openPage} pages={pages} onChange={setPage} />
          ) : (
            <Pagination
              total={pages}
              value={openPage}
              onChange={setPage}
              size={40}
              styles={{ control: { fontSize: 'var(--mantine-font-size-sm)' } }}
              getControlProps={(control) => ({ 'aria-label': pageSteps[control] })}
            />
          )}
        </div>
      )}
    </div>
  );
}

const pageSteps = {
  first: 'Primeira página',
  previous: 'Página anterior',
  next: 'Próxima página',
  last: 'Última página',
};

type PageStepsProps = { page: number; pages: number; onChange: (page: number) => void };

const PageSteps = ({ page, pages, onChange }: PageStepsProps) => (
  <ActionIcon.Group>
    <ActionIcon
      variant="default"
      aria-label={pageSteps.previous}
      disabled={page === 1}
      onClick={() => onChange(page - 1)}
    >
      <IconChevronLeft size={20} aria-hidden />
    </ActionIcon>
    <ActionIcon
      variant="default"
      aria-label={pageSteps.next}
      disabled={page === pages}
      onClick={() => onChange(page + 1)}
    >
      <IconChevronRight size={20} aria-hidden />
    </ActionIcon>
  </ActionIcon.Group>
);
