/*
 * Edits the cost parts of one product and shows the resulting unit cost while they are typed. The
 * opening values come from openingParts, given the product and its latest cost. At each render
 * empty fields are turned into zeros and the total is computed from them, so the amount on screen
 * is the one that gets saved.
 */
import { useState } from 'react';
import type { Product } from '@/catalog/products/rules/product';
import { closeWhenDone } from '@/kit/dialogs/closeWhenDone';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { useOnOpen } from '@/kit/dialogs/useOnOpen';
import { DecimalField } from '@/kit/fields/DecimalField';
import parts from '@/kit/look/parts.module.css';
import { formatMoney } from '@/shared/money';
import { useSavePricingCtu } from '../data/unitCosts';
import { costParts, ctuOf, openingParts, type UnitCost, type UnitCostParts } from '../rules/unitCost';

/**
 * The Record type demands an entry for each cost part, so a part added to UnitCostParts doesn't
 * compile until it has a label.
 */
const labels: Record<keyof UnitCostParts, { label: string; placeholder?: string }> = {
  cmu: { label: 'CMU - Custo Material Unitário (R$)', placeholder: 'Custo de aquisição do produto' },
  clu: { label: 'CLU - Custo Logístico Unitário (R$)', placeholder: 'Frete, armazenagem, etc.' },
  csu: { label: 'CSU - Cost to Serve Unitário (R$)', placeholder: 'Custo de atendimento' },
  custo_perda: { label: 'Custo Perda (R$)' },
  custo_estoque: { label: 'Custo Estoque (R$)' },
  custo_prazo: { label: 'Custo Prazo (R$)' },
};

type Props = { product: Product | null; latest: UnitCost | undefined; onClose: () => void };
/**
 * Null stands for an emptied field, which lets the user clear a number without a zero jumping in.
 */
type Typed = { [Part in keyof UnitCostParts]: number | null };

export function CtuDialog({ product, latest, onClose }: Props) {
  // There may be no product yet at mounting, so this state only gives the fields something to hold
  // until the opening below fills them in.
  const [typed, setTyped] = useState<Typed>(() => openingParts({ id: '' }, undefined));
  const save = useSavePricingCtu();
  // Replaces all parts at once when a product is opened, so values typed for the previous one
  // don't carry over.
  useOnOpen(product !== null, () => product && setTyped(openingParts(product, latest)));
  // Built from costParts, so that no part is left out: with cmu at 10 and clu emptied, the request
  // carries cmu 10 and clu 0. The typed state keeps its null.
  const filled = Object.fromEntries(costParts.map((part) => [part, typed[part] ?? 0])) as UnitCostParts;
  const ctu = ctuOf(filled);
  return (
    <FormDialog
      opened={product !== null}
      onClose={onClose}
      title="Configurar CTU"
      submitLabel="Salvar CTU"
      onSubmit={() =>
        product && closeWhenDone(save.mutateAsync({ produto_id: product.id, ...filled, ctu }), onClose)
      }
    >
      <p className={parts.quiet}>{product && `${product.codigo} - ${product.nome}`}</p>
      {costParts.map((part) => (
        <DecimalField
          key={part}
          {...labels[part]}
          description={
            part === 'cmu' && product?.custo
              ? `Sugestão: Custo cadastrado = ${formatMoney(product.custo)}`
              : undefined
          }
          leftSection="R$"
          maxDigits={4}
          minDigits={2}
          value={typed[part]}
          onChange={(value) => setTyped((before) => ({ ...before, [part]: value }))}
        />
      ))}
      <div className={parts.line} data-spread role="status">
        <span>CTU Calculado:</span>
        <strong>{formatMoney(ctu)}</strong>
      </div>
    </FormDialog>
  );
}
