/*
 * Shows the special prices as a table in which one row at a time turns into input fields. A row
 * can be saved with its button, or from the keyboard, which opens the next row while the write is
 * still running. Three layers of values work together: the rows from the list, the typed values
 * laid over them until they are stored, and the row being edited. Each write sends the columns
 * that differ from what the row held when it was opened.
 */
import { ActionIcon, Group, Text } from '@mantine/core';
import { IconCheck, IconPencil, IconTrash, IconX } from '@tabler/icons-react';
import { type KeyboardEvent, useMemo, useState } from 'react';
import { confirmDeletion } from '@/kit/dialogs/confirmAction';
import { columnStep } from '@/kit/fields/columnStep';
import { MoneyField } from '@/kit/fields/MoneyField';
import { PercentField } from '@/kit/fields/PercentField';
import { goToRefusedField } from '@/kit/fields/refusedField';
import { DataTable } from '@/kit/lists/DataTable';
import type { TableColumn } from '@/kit/lists/tableView';
import { changedColumns } from '@/shared/changedColumns';
import { formatMoney } from '@/shared/money';
import { formatPercent } from '@/shared/numbers';
import { type ProductPrice, useDeletePrecoProduto, useUpdatePrecoProduto } from '../data/productPrices';
import { PERCENTAGES, type PriceFields } from './priceFields';

/**
 * PrecosProdutoDialog also uses this to decide whether a search field is worth showing.
 */
export const ROWS_PER_PAGE = 50;

/**
 * Names the columns that changedColumns compares. A percentage added to PERCENTAGES is picked up
 * here, but fieldsOf copies by name and has to be extended by hand.
 */
const about = {
  fields: [
    { name: 'preco', label: 'Preço Tabela' },
    ...PERCENTAGES.map(({ name, label }) => ({ name, label })),
  ],
};

/**
 * Cuts a full row down to what can be edited, so that the product and other columns don't end up
 * in the edited state.
 */
const fieldsOf = ({ preco, margem, tolerancia_abaixo, tolerancia_acima }: PriceFields): PriceFields => ({
  preco,
  margem,
  tolerancia_abaixo,
  tolerancia_acima,
});

/** What was typed in a row that has been left: shown until it is stored, and kept where that failed. */
type Typed = { fields: PriceFields; hasFailed: boolean };

const without = (all: Readonly<Record<string, Typed>>, id: string) =>
  Object.fromEntries(Object.entries(all).filter(([other]) => other !== id));

/** The table of prices; one row at a time is changed in its place, and the keyboard leads on to the next. */
export function PriceRows({ tableId, rows }: { tableId: string; rows: readonly ProductPrice[] }) {
  // `seen` holds the values taken for stored when the row was opened; a save compares against it.
  const [edited, setEdited] = useState<(PriceFields & { id: string; seen: PriceFields }) | null>(null);
  const [column, setColumn] = useState<keyof PriceFields>('preco');
  const [typed, setTyped] = useState<Readonly<Record<string, Typed>>>({});
  // Lays the typed values over the list. A row without an entry spreads undefined, which adds
  // nothing.
  const shown = useMemo(() => rows.map((row) => ({ ...row, ...typed[row.id]?.fields })), [rows, typed]);
  const update = useUpdatePrecoProduto();
  const remove = useDeletePrecoProduto();
  const change = (changes: Partial<PriceFields>) => edited && setEdited({ ...edited, ...changes });

  // The updates take the current state as a function, since they also run after a write, when
  // later renders may have added other rows.
  const forget = (id: string) => setTyped((all) => without(all, id));
  /** What is on its way stays in sight until it is stored. */
  const forgetFailed = (id: string) => setTyped((all) => (all[id]?.hasFailed ? without(all, id) : all));

  function leave() {
    // Cancelling a row whose save had failed drops the typed price, and the one from the list
    // shows again.
    if (edited) forgetFailed(edited.id);
    setEdited(null);
  }

  function save({ currentTarget }: { currentTarget: Element }) {
    if (!edited || edited.preco === null || goToRefusedField(currentTarget)) return;
    // Takes id and seen out, so that fields holds nothing but the editable values.
    const { id, seen, ...fields } = edited;
    update.mutate(
      { id, ...changedColumns(seen, fields, about), tabela_preco_id: tableId },
      {
        onSuccess: () => {
          // `edited` is still the row as it was when the save began, whatever is open now.
          forget(edited.id);
          // On a slow line the next row may be open by now.
          setEdited((now) => (now?.id === edited.id ? null : now));
        },
      },
    );
  }

  /** The next row opens at once: whoever types a list of prices does not wait for each of them. */
  async function saveAndGoOn(name: keyof PriceFields, event: KeyboardEvent<HTMLInputElement>) {
    const step = columnStep(event, '[data-opens-price]');
    if (!step || !edited) return;
    // With no further row to open, Enter saves like the button, and other keys that make a step do
    // nothing here.
    if (!step.opener) {
      if (event.key === 'Enter') save(event);
      return;
    }
    const { id, seen, ...fields } = edited;
    // Checked before the click below, because that click replaces the edited row and a refused
    // value would be lost from sight.
    if (fields.preco === null || goToRefusedField(event.currentTarget)) return;
    step.opener.click();
    // Has to follow the click: the opener's own handler sets the column to 'preco', and the later
    // call wins. That way, going down from a percentage lands in the same percentage.
    setColumn(name);
    const changes = changedColumns(seen, fields, about);
    // Also covers a failed price typed back to the stored one: stored 10, failed 12, now 10 again.
    // There is nothing to send, so just the failure mark goes.
    if (Object.keys(changes).length === 0) return forgetFailed(id);
    // The fields object serves as a token too: on success the entry is removed only if it still
    // holds this very object.
    const keep = (hasFailed: boolean) => setTyped((all) => ({ ...all, [id]: { fields, hasFailed } }));
    keep(false);
    try {
      // Say 10 is stored and 12 on its way when the row is opened again, so seen is 12. If the
      // write fails, seen goes back to 10; otherwise an untouched 12 would look unchanged and not
      // be sent again.
      await update.mutateAsync({ id, ...changes, tabela_preco_id: tableId });
      // Typed anew meanwhile, the row waits for that.
      setTyped((all) => (all[id]?.fields === fields ? without(all, id) : all));
    } catch {
      // The notice has told why.
      keep(true);
      // Opened again meanwhile, the row has taken this price for stored.
      setEdited((now) => (now?.id === id ? { ...now, seen } : now));
    }
  }

  // Spread into each input of the open row; autoFocus puts the cursor in the column last worked
  // in.
  const keysOf = (name: keyof PriceFields) => ({
    autoFocus: name === column,
    // Escape leaves the row, not the dialog around it.
    'data-mantine-stop-propagation': 'true',
    onKeyDown: (event: KeyboardEvent<HTMLInputElement>) => {
      if (event.key === 'Escape') leave();
      else void saveAndGoOn(name, event);
    },
  });

  async function askToRemove(row: ProductPrice) {
    const isSure = await confirmDeletion({
      title: 'Remover preço específico?',
      message: 'O produto voltará a usar o preço base com ajuste percentual da tabela.',
      confirmLabel: 'Remover',
    });
    // Nothing is removed unless the question was answered with yes.
    if (isSure) remove.mutate({ id: row.id, tabela_preco_id: tableId });
  }

  // Built anew on each render, as the cells read the edited row and the typed values.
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
            // The column is as wide as its figures.
            leftSection={null}
            value={edited.preco}
            onChange={(preco) => change({ preco })}
            {...keysOf('preco')}
          />
        ) : (
          <b>
            {formatMoney(row.preco ?? 0)}
            {typed[row.id]?.hasFailed && (
              <Text size="xs" c="var(--danger)">
                Não salvo
              </Text>
            )}
          </b>
        ),
    },
    ...PERCENTAGES.map(
      ({ name, title }): TableColumn<ProductPrice> => ({
        key: name,
        title,
        align: 'right',
        width: 120,
        cell: (row) => {
          // The product's own percentage, which stands in wherever this table sets none.
          const own = row.produto?.[name] ?? 0;
          if (edited?.id === row.id) {
            return (
              <PercentField
                aria-label={title}
                placeholder={String(own)}
                value={edited[name]}
                onChange={(value) => change({ [name]: value })}
                {...keysOf(name)}
              />
            );
          }
          // Null means that the product's value applies, shown dimmed; 0 is a value set for this
          // table. With 10 on the product, null shows 10 and 0 shows 0.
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
            <ActionIcon aria-label="Cancelar edição" onClick={leave}>
              <IconX size={20} aria-hidden />
            </ActionIcon>
          </Group>
        ) : (
          <Group gap={0} justify="flex-end" wrap="nowrap">
            <ActionIcon
              aria-label={`Editar preço de ${name}`}
              data-opens-price
              onClick={() => {
                // Runs for a mouse click as well as for the click that saveAndGoOn triggers.
                setColumn('preco');
                // A price on its way counts as stored, although the list doesn't hold it yet.
                const stored = typed[row.id]?.hasFailed ? rows.find(({ id }) => id === row.id) : row;
                // `row` carries the typed values, `stored` those of the list. After a failed
                // change from 10 to 12 the field opens with 12 and seen is 10, so saving sends the
                // 12 again. While 12 is still on its way, both are 12.
                setEdited({ ...fieldsOf(row), id: row.id, seen: fieldsOf(stored ?? row) });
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
      rows={shown}
      rowKey={(row) => row.id}
      initialSort={{ key: 'codigo', descending: false }}
      pageSize={ROWS_PER_PAGE}
      minWidth={900}
    />
  );
}
