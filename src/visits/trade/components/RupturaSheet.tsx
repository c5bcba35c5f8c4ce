/*
 * Records stock and missing products for one client in a bottom dialog. The product list comes
 * from the client's recent history, whereas the counts live in a draft copied from the rupturas
 * prop. The list component matches the two by product id and reports edits back to the sheet,
 * which updates the draft. Saving hands the entire draft to the caller and closes the dialog.
 */
import { Button } from '@mantine/core';
import { IconCheck, IconX } from '@tabler/icons-react';
import { useEffect, useMemo, useState } from 'react';
import { PlainDialog } from '@/kit/dialogs/PlainDialog';
import { DecimalField } from '@/kit/fields/DecimalField';
import { goToRefusedField } from '@/kit/fields/refusedField';
import { SearchField } from '@/kit/fields/SearchField';
import { QueryState } from '@/kit/lists/QueryState';
import parts from '@/kit/look/parts.module.css';
import type { TradeVisitRupture } from '@/offline/rules/storedRecords';
import { textFinder } from '@/shared/text';
import { useProdutosHistCliente } from '../data/pontosDeVenda';
import { withChanges } from '../rules/blocks';
import type { RecentProduct } from '../rules/history';
import styles from './trade.module.css';

type Status = TradeVisitRupture['status_ruptura'];
/**
 * One button steps through three states: not assessed (null), present ("ok"), missing ("ruptura"),
 * then back to null.
 */
const next = (status: Status): Status => (status === 'ok' ? 'ruptura' : status === 'ruptura' ? null : 'ok');

type Props = {
  open: boolean;
  onOpenChange: (open: boolean) => void;
  clienteId: string;
  meses: number;
  rupturas: readonly TradeVisitRupture[];
  onSave: (rupturas: TradeVisitRupture[]) => void;
};

/** Counts the shelf and marks what is missing. Edits stay here, also while it is closed, until they are saved. */
export function RupturaSheet({ open, onOpenChange, clienteId, meses, rupturas, onSave }: Props) {
  const [rows, setRows] = useState(rupturas);
  const [search, setSearch] = useState('');
  const products = useProdutosHistCliente(clienteId, meses);
  // A new rupturas array replaces the draft and drops unsaved edits. The caller must therefore
  // pass the same array between renders as long as nothing has changed.
  useEffect(() => setRows(rupturas), [rupturas]);

  // Works on the state handed in by React and not on the rows of this render, so two quick edits
  // build on each other instead of the second undoing the first.
  const change = (produto_id: string, fields: Partial<TradeVisitRupture>) =>
    setRows((before) => {
      const known = before.find((row) => row.produto_id === produto_id);
      // Replaces only the row that was found; the others keep their identity and order.
      if (known) return before.map((row) => (row === known ? withChanges(row, fields) : row));
      // A product gets a row at its first edit. A tap on the mark of an untouched product adds one
      // with status "ok", no stock figure and the unit UN. Products that are never touched are not
      // part of what is saved.
      const fresh = { produto_id, qt_estoque: null, un_estoque: 'UN', status_ruptura: null };
      return [...before, { ...fresh, ...fields }];
    });

  return (
    <PlainDialog
      opened={open}
      onClose={() => onOpenChange(false)}
      side="bottom"
      size="90%"
      title="Estoque & Ruptura"
      classNames={{ content: styles.sheet, body: styles.sheetBody }}
    >
      <SearchField value={search} onChange={setSearch} label="Buscar produto" placeholder="Buscar produto…" />
      <div className={styles.products}>
        <QueryState query={products}>
          {(found) => <Products products={found} search={search} rows={rows} onChange={change} />}
        </QueryState>
      </div>
      <Button
        fullWidth
        onClick={({ currentTarget }) => {
          // Leaves the dialog open and saves nothing while a field is refused.
          if (goToRefusedField(currentTarget)) return;
          // Passes all rows, including those hidden by the search or no longer in the recent
          // history. The copy turns the readonly draft into the mutable array that onSave expects.
          onSave([...rows]);
          onOpenChange(false);
        }}
      >
        Salvar Ruptura
      </Button>
    </PlainDialog>
  );
}

type ProductsProps = {
  products: readonly RecentProduct[];
  search: string;
  rows: readonly TradeVisitRupture[];
  onChange: (produtoId: string, fields: Partial<TradeVisitRupture>) => void;
};

function Products({ products, search, rows, onChange }: ProductsProps) {
  // The finder is rebuilt only when the product list changes, so typing in the search field or
  // editing a count reuses it.
  const find = useMemo(() => textFinder(products, ({ codigo, nome }) => [codigo, nome]), [products]);
  const found = find(search);
  if (found.length === 0) return <p className={parts.quiet}>Nenhum produto no histórico recente.</p>;
  return found.map(({ id, codigo, nome }) => {
    // A product without a row yet shows an empty stock field and the dash.
    const row = rows.find((one) => one.produto_id === id);
    const status = row?.status_ruptura ?? null;
    return (
      <div key={id} className={styles.product}>
        <div>
          {nome}
          <p className={parts.quiet}>{codigo}</p>
        </div>
        <DecimalField
          aria-label={`Estoque de ${nome}`}
          placeholder="Estoque"
          maxDigits={3}
          min={0}
          value={row?.qt_estoque ?? null}
          onChange={(qt_estoque) => onChange(id, { qt_estoque })}
        />
        <button
          type="button"
          className={styles.mark}
          data-state={status ?? undefined}
          aria-label={`${nome}: ${status === 'ok' ? 'presente' : status === 'ruptura' ? 'ruptura' : 'não avaliado'}`}
          onClick={() => onChange(id, { status_ruptura: next(status) })}
        >
          {status === 'ok' ? <IconCheck size={20} aria-hidden /> : null}
          {status === 'ruptura' ? <IconX size={20} aria-hidden /> : null}
          {status ? null : '—'}
        </button>
      </div>
    );
  });
}
