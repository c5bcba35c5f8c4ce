/*
 * Shows one combo line as an editable row, with the product and its base price on top and unit,
 * operation, quantity, unit price and subtotal below. The row keeps no state: each edit leaves
 * through `onChange` as a partial line, and the parent has to merge it and pass the line back
 * before the field shows it. Choosing a unit goes through `unitChange`, which also gets the line
 * and the sale units.
 */
import { ActionIcon } from '@mantine/core';
import { IconTrash } from '@tabler/icons-react';
import { DecimalField } from '@/kit/fields/DecimalField';
import { MoneyField } from '@/kit/fields/MoneyField';
import { SelectField } from '@/kit/pickers/SelectField';
import { formatMoney } from '@/shared/money';
import { formatNumber } from '@/shared/numbers';
import { conversionFactor } from '../../prices/rules/saleUnits';
import { useProdutoUnidades, useUnidadesMedida } from '../../products/data/saleUnits';
import { type ComboLine, unitChange } from '../rules/comboDraft';
import styles from './ComboLineRow.module.css';
import { OperationSelect } from './OperationSelect';

type Props = { line: ComboLine; onChange: (changes: Partial<ComboLine>) => void; onRemove: () => void };

export function ComboLineRow({ line, onChange, onRemove }: Props) {
  // The list is empty while it loads as well as for a product without sale units; in both cases
  // the options below fall back to all units of measure.
  const { data: saleUnits = [] } = useProdutoUnidades(line.produto_id);
  const measures = useUnidadesMedida();
  // Also names the current unit, so a line whose unit is not among the product's sale units still
  // shows its code.
  const allUnits = measures.data ?? [];
  const units =
    saleUnits.length > 0
      ? saleUnits.map((unit) => ({
          value: unit.unidade_id,
          label: `${unit.unidade?.codigo ?? ''} (x${formatNumber(conversionFactor(unit), 3)})`,
        }))
      : allUnits.map((unit) => ({ value: unit.id, label: unit.codigo }));
  // The subtotal is derived on render and not stored: 3 at 2.50 gives 7.50, and an empty quantity
  // or price counts as 0.
  return (
    <div className={styles.line}>
      <div className={styles.head}>
        <div className={styles.name}>
          {line.codigo} {line.nome}
          <span className={styles.quiet}>Base: {formatMoney(line.preco_base)}</span>
        </div>
        <ActionIcon aria-label={`Remover ${line.nome}`} onClick={onRemove}>
          <IconTrash size={19} aria-hidden />
        </ActionIcon>
      </div>
      <div className={styles.fields}>
        <SelectField
          label="Unidade"
          placeholder="UN"
          options={units}
          query={measures}
          valueLabel={allUnits.find((unit) => unit.id === line.unidade_id)?.codigo ?? ''}
          value={line.unidade_id}
          onChange={(unit) => onChange(unitChange(line, unit, saleUnits))}
        />
        <OperationSelect
          label="Operação"
          placeholder="—"
          separator=" - "
          value={line.operacao_codigo}
          onChange={(operacao_codigo) => onChange({ operacao_codigo })}
        />
        <DecimalField
          label="Qtd"
          min={0}
          maxDigits={3}
          value={line.quantidade}
          onChange={(quantidade) => onChange({ quantidade })}
        />
        <MoneyField
          label="Preço Unit."
          value={line.preco_unitario}
          onChange={(preco_unitario) => onChange({ preco_unitario })}
        />
        <div className={styles.subtotal}>
          <span className={styles.quiet}>Subtotal</span>
          {formatMoney((line.quantidade ?? 0) * (line.preco_unitario ?? 0))}
        </div>
      </div>
    </div>
  );
}
