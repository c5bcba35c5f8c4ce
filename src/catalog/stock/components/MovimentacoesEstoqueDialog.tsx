/*
 * Lists stock movements in a dialog, narrowed by product, type and dates and cut into pages. The
 * filters and the page number are local state and go together into useMovimentacoesEstoque, whose
 * answer QueryState draws as rows with the pager below them. A change of any filter also sets the
 * page to 1, because the narrower result may have fewer pages than the one left behind. The query
 * sees only the dates; the period decides what those dates are and whether the two date fields
 * appear.
 */
import { ActionIcon, Group, Stack } from '@mantine/core';
import { IconChevronLeft, IconChevronRight, IconHistory } from '@tabler/icons-react';
import { useState } from 'react';
import type { DialogState } from '@/kit/dialogs/dialogState';
import { useOnOpen } from '@/kit/dialogs/useOnOpen';
import { ViewDialog } from '@/kit/dialogs/ViewDialog';
import { DateField } from '@/kit/fields/DateField';
import { DecimalField } from '@/kit/fields/DecimalField';
import { QueryState, SkeletonRows } from '@/kit/lists/QueryState';
import parts from '@/kit/look/parts.module.css';
import { useIsPhone } from '@/kit/page/useIsPhone';
import { SelectField } from '@/kit/pickers/SelectField';
import { useProductOptions } from '../../products/components/useProductChoices';
import { useMovimentacoesEstoque } from '../data/movements';
import {
  MOVEMENT_PERIODS,
  type MovementPeriod,
  movementPeriod,
  movimentacaoTipoConfig,
} from '../rules/movements';
import { MovimentacaoItem } from './MovimentacaoItem';
import styles from './MovimentacoesEstoqueDialog.module.css';

/**
 * The keys of the config become the option values, and the chosen key is compared as it stands
 * with the tipo column, so they must match what the table holds.
 */
const TYPE_OPTIONS = Object.entries(movimentacaoTipoConfig).map(([value, { label }]) => ({ value, label }));

type Props = DialogState & { produtoId?: string | null; produtoNome?: string | null };

/** What changed the stock, of one product or of all. */
export function MovimentacoesEstoqueDialog({ open, onOpenChange, produtoId, produtoNome }: Props) {
  const [productId, setProductId] = useState<string | null>(null);
  const [type, setType] = useState<string | null>(null);
  const [period, setPeriod] = useState<MovementPeriod>('ultimo_mes');
  // Starts from the same period as the state above; the two must agree, since the query would
  // otherwise use other dates than the select shows. The function form works the dates out on the
  // first render only.
  const [{ start, end }, setDates] = useState(() => movementPeriod('ultimo_mes'));
  const [page, setPage] = useState(1);
  const products = useProductOptions(open);
  // The product is copied from the props into state so that another one can be picked inside the
  // dialog. A missing produtoId becomes null, which filters nothing and so lists all products.
  // Type, period and dates are left as they were.
  useOnOpen(open, () => {
    setProductId(produtoId ?? null);
    setPage(1);
  });
  // The end day is stretched to 23:59:59 because created_at is compared with "less than or equal":
  // a bare day would stand for its midnight and lose that day's movements. An empty end stays
  // empty and sets no upper bound. The second argument keeps the query off while the dialog is
  // closed.
  const movements = useMovimentacoesEstoque(
    { produtoId: productId, tipo: type, dataInicio: start, dataFim: end && `${end}T23:59:59`, page },
    open,
  );

  // A ready-made period replaces both dates. The custom one keeps the dates in force as a starting
  // point for the two fields and takes a bound from the last month only where it is null, so a
  // start without an end keeps its start.
  function choosePeriod(next: MovementPeriod) {
    setPeriod(next);
    setPage(1);
    if (next !== 'personalizado') return setDates(movementPeriod(next));
    const lastMonth = movementPeriod('ultimo_mes');
    setDates({ start: start ?? lastMonth.start, end: end ?? lastMonth.end });
  }

  return (
    <ViewDialog opened={open} onClose={() => onOpenChange(false)} title="Movimentações de Estoque" size="xl">
      <Stack gap="md">
        <div className={styles.filters}>
          <SelectField
            label="Produto"
            placeholder="Todos os produtos"
            clearable
            {...products}
            valueLabel={productId === produtoId ? (produtoNome ?? undefined) : undefined}
            value={productId}
            onChange={(id) => {
              setProductId(id);
              setPage(1);
            }}
          />
          <SelectField
            label="Tipo"
            placeholder="Todos"
            clearable
            options={TYPE_OPTIONS}
            value={type}
            onChange={(next) => {
              setType(next);
              setPage(1);
            }}
          />
          <SelectField
            label="Período"
            options={MOVEMENT_PERIODS}
            value={period}
            onChange={(next) => choosePeriod((next ?? 'todos') as MovementPeriod)}
          />
        </div>
        {period === 'personalizado' && (
          <Group grow>
            <DateField
              label="Data Início"
              value={start}
              max={end ?? undefined}
              onChange={(day) => {
                // The state is replaced as a whole, so the other bound has to be passed along or
                // it would be lost.
                setDates({ start: day, end });
                setPage(1);
              }}
            />
            <DateField
              label="Data Fim"
              value={end}
              min={start ?? undefined}
              onChange={(day) => {
                setDates({ start, end: day });
                setPage(1);
              }}
            />
          </Group>
        )}
        <QueryState
          query={movements}
          isEmpty={({ data }) => data.length === 0}
          empty={{ icon: IconHistory, title: 'Nenhuma movimentação encontrada' }}
          loading={<SkeletonRows />}
        >
          {({ data, totalCount, totalPages }) => (
            <div>
              {data.map((movement) => (
                <MovimentacaoItem key={movement.id} movement={movement} />
              ))}
              <Pages count={totalCount} page={page} pages={totalPages || 1} onChange={setPage} />
            </div>
          )}
        </QueryState>
      </Stack>
    </ViewDialog>
  );
}

type PagesProps = { count: number; page: number; pages: number; onChange: (page: number) => void };

/**
 * Keeps no page of its own: the arrows and the number field all report the wanted page to the
 * parent, and the new value comes back through the props. The caller passes at least 1 for pages,
 * so the text never reads "1 de 0".
 */
function Pages({ count, page, pages, onChange }: PagesProps) {
  const isPhone = useIsPhone();
  return (
    <div className={parts.toolbar} data-spread>
      <span className={parts.quiet} role="status">
        {count} movimentações{!isPhone && ` • Página ${page} de ${pages}`}
      </span>
      <Group gap={4}>
        <ActionIcon aria-label="Página anterior" disabled={page <= 1} onClick={() => onChange(page - 1)}>
          <IconChevronLeft size={20} aria-hidden />
        </ActionIcon>
        <DecimalField
          aria-label="Página"
          w={64}
          maxDigits={0}
          value={page}
          onChange={(next) => {
            // An emptied field gives null and leaves the page alone, as does a number out of
            // range. With 5 pages, 3 is passed on and 9 is dropped.
            if (next !== null && next >= 1 && next <= pages) onChange(next);
          }}
        />
        <span>/ {pages}</span>
        <ActionIcon aria-label="Próxima página" disabled={page >= pages} onClick={() => onChange(page + 1)}>
          <IconChevronRight size={20} aria-hidden />
        </ActionIcon>
      </Group>
    </div>
  );
}
