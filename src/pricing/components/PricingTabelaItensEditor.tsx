/*
 * Shows the items of one price table in a dialog, with search, paging, price editing, removal and
 * recalculation while the table is a draft. The outer component finds the table and its status,
 * and `Editor` holds the state of the session: search text, selection, the open price field and
 * the refused prices. That state is passed to `itemColumns`, whose cells report back through
 * `edit`, `onRefused` and `remove`. Outside a draft the same list is drawn without those deeds.
 */
import { Badge, Button } from '@mantine/core';
import { IconRefresh, IconTrash } from '@tabler/icons-react';
import { useMemo, useState } from 'react';
import { confirmDeletion } from '@/kit/dialogs/confirmAction';
import { ViewDialog } from '@/kit/dialogs/ViewDialog';
import { SearchField } from '@/kit/fields/SearchField';
import { DataTable } from '@/kit/lists/DataTable';
import { ProgressList } from '@/kit/lists/ProgressList';
import { QueryState } from '@/kit/lists/QueryState';
import parts from '@/kit/look/parts.module.css';
import { textFinder } from '@/shared/text';
import { usePricingTabelas } from '../data/priceTables';
import {
  type PricingItem,
  useDeletePricingTabelaItens,
  usePricingTabelaItens,
  useRecalculatePricingTabela,
} from '../data/tableItems';
import { type Editing, itemColumns, refusedKey } from './itemColumns';
import styles from './pricing.module.css';

/**
 * The id doubles as the open flag: null means closed.
 */
type Props = { tabelaId: string | null; onClose: () => void };

const ROWS_A_PAGE = 50;
/**
 * Measured against all items and not the ones found, so narrowing a search from 16 rows to 2 does
 * not change the styling of the list.
 */
const ROWS_WITHOUT_SCROLL = 15;
/**
 * One shared array for the time before the data arrives. A fresh `[]` on each render would change
 * the dependency of the memos below and rebuild the finder each time.
 */
const NO_ITEMS: PricingItem[] = [];

/** The prices of one table; they can be changed while it is a draft. */
export function PricingTabelaItensEditor({ tabelaId, onClose }: Props) {
  // Looked up in the list of tables by id, so a change of status there reaches an open editor.
  // Until that list has loaded the table is undefined, which leaves the title without a name and
  // the editor read-only.
  const table = usePricingTabelas().data?.find(({ id }) => id === tabelaId);
  return (
    <ViewDialog
      opened={tabelaId !== null}
      onClose={onClose}
      title={`Editor de Tabela: ${table?.nome ?? ''}`}
      size="72rem"
    >
      {tabelaId && (
        <Editor key={tabelaId} tableId={tabelaId} isDraft={table?.status === 'RASCUNHO'} onClose={onClose} />
      )}
    </ViewDialog>
  );
}

type EditorProps = { tableId: string; isDraft: boolean; onClose: () => void };

/**
 * Mounted with the table's id as its key, so opening another table starts with fresh state.
 * Without that key a selection made in one table could be carried into the next and sent off with
 * the wrong `tabela_id`.
 */
function Editor({ tableId, isDraft, onClose }: EditorProps) {
  const [text, setText] = useState('');
  const [selected, setSelected] = useState<string[]>([]);
  // At most one price field is open at a time, named by item and price.
  const [editing, setEditing] = useState<Editing | null>(null);
  // Prices typed but not stored, by `refusedKey`. They live only as long as this component and are
  // lost when it unmounts.
  const [refused, setRefused] = useState<Readonly<Record<string, number>>>({});
  const items = usePricingTabelaItens(tableId);
  const recalculate = useRecalculatePricingTabela();
  const remove = useDeletePricingTabelaItens();
  const all = items.data ?? NO_ITEMS;
  const find = useMemo(() => textFinder(all, ({ produto }) => [produto?.codigo, produto?.nome]), [all]);
  const shown = useMemo(() => find(text), [find, text]);

  /** A refused price is taken up or given up with its field. */
  function edit(next: Editing | null) {
    // Forgets the refused price of the field being left, not that of the one being opened, so
    // other cells keep their mark. Because of this, a refusal recorded while its field is still
    // open vanishes when the field closes; one recorded afterwards stays.
    if (editing) setRefused(({ [refusedKey(editing)]: _, ...others }) => others);
    setEditing(next);
  }

  // Serves both the toolbar and the menu of a single row. The ids become the selection before the
  // question is asked, so the user sees which rows are meant. Removing one row from its menu
  // therefore replaces a larger selection made earlier.
  async function askToRemove(ids: string[]) {
    setSelected(ids);
    const isSure = await confirmDeletion({
      title: 'Remover itens',
      message: `Deseja remover ${ids.length} item(s) da tabela?`,
      confirmLabel: 'Remover',
    });
    // The selection is cleared only on success. After a refusal in the dialog or a failed write
    // the rows stay selected and the removal can be tried again.
    if (isSure) remove.mutate({ tabela_id: tableId, item_ids: ids }, { onSuccess: () => setSelected([]) });
  }

  return (
    <div className={styles.stack}>
      <div className={parts.toolbar} data-spread>
        {isDraft ? (
          <span className={parts.quiet}>
            {items.data ? all.length : '–'} produtos • Clique em um preço para editar
          </span>
        ) : (
          <Badge variant="light" color="gray">
            Somente leitura
          </Badge>
        )}
        {isDraft && (
          <Button
            variant="default"
            leftSection={<IconRefresh size={18} aria-hidden />}
            loading={recalculate.isPending}
            onClick={() => recalculate.mutate({ tabela_id: tableId })}
          >
            Recalcular
          </Button>
        )}
      </div>
      {recalculate.progress && <ProgressList steps={[{ name: 'Itens', ...recalculate.progress }]} />}
      <SearchField value={text} onChange={setText} placeholder="Buscar produto..." />
      {isDraft && selected.length > 0 && (
        <div className={parts.toolbar}>
          <Badge variant="light">{selected.length} selecionado(s)</Badge>
          <Button
            color="red"
            size="compact-md"
            leftSection={<IconTrash size={16} aria-hidden />}
            loading={remove.isPending}
            onClick={() => askToRemove(selected)}
          >
            Remover
          </Button>
        </div>
      )}
      <div className={all.length > ROWS_WITHOUT_SCROLL ? parts.steady : undefined}>
        <QueryState
          query={items}
          isEmpty={() => shown.length === 0}
          empty={{ title: text ? 'Nenhum item encontrado' : 'Nenhum item cadastrado nesta tabela' }}
        >
          {() => (
            <DataTable
              label="Itens da tabela"
              columns={itemColumns({
                tableId,
                editing: isDraft ? editing : null,
                edit: isDraft ? edit : undefined,
                refused,
                // Merges into the latest state, so refusals of several cells add up; a second one
                // for the same cell replaces the first.
                onRefused: (key, price) => setRefused((all) => ({ ...all, [key]: price })),
                remove: ({ id }) => void askToRemove([id]),
              })}
              rows={shown}
              rowKey={({ id }) => id}
              selection={isDraft ? { selected, onChange: setSelected } : undefined}
              initialSort={{ key: 'produto', descending: false }}
              pageSize={ROWS_A_PAGE}
            />
          )}
        </QueryState>
      </div>
      <div className={parts.toolbar} data-spread>
        <span className={parts.quiet}>{items.data && `${shown.length} de ${all.length} itens`}</span>
        <Button variant="default" onClick={onClose}>
          Fechar
        </Button>
      </div>
    </div>
  );
}
