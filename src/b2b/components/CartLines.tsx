/*
 * Lists the lines of the cart with a stepper and a button to remove each. The lines come from the
 * caller already priced, while edits go to the shared cart by product id; this component keeps no
 * amounts of its own. A line whose product is gone shows a request to remove it in place of its
 * prices.
 */
import { ActionIcon } from '@mantine/core';
import { IconPackage, IconTrash } from '@tabler/icons-react';
import { Picture } from '@/kit/marks/Picture';
import { formatMoney } from '@/shared/money';
import { useB2BCart } from '../data/B2BCartProvider';
import type { CartLine } from '../rules/order';
import styles from './CartLines.module.css';
import { UnitStepper } from './UnitStepper';

export function CartLines({ lines }: { lines: readonly CartLine[] }) {
  const { removeItem, updateQuantity } = useB2BCart();
  return (
    <ul className={styles.lines} aria-label="Itens do carrinho">
      {lines.map((line) => {
        // Steps are counted from this amount, and a step down from 1 passes 0 on to
        // updateQuantity, as the minus button isn't blocked here. Typed text falls back to 1 when
        // it is empty, not a number or "0", so clearing the field in order to type another number
        // doesn't ask for 0.
        const { produtoId, produtoNome, quantidade } = line;
        return (
          <li key={produtoId} className={styles.line}>
            <Picture src={line.imagemUrl} alt="" size={60} fit="contain" fallback={IconPackage} />
            <div className={styles.about}>
              <span className={styles.quiet}>{line.produtoCodigo}</span>
              <b>{produtoNome}</b>
              {line.isGone ? (
                <span className={styles.gone}>Não está mais à venda: remova para finalizar</span>
              ) : (
                <span className={styles.quiet}>
                  {formatMoney(line.precoUnitario)} / {line.unidade}
                  {line.precoAnterior !== null && <> · antes {formatMoney(line.precoAnterior)}</>}
                </span>
              )}
            </div>
            <ActionIcon
              className={styles.remove}
              color="red"
              aria-label={`Remover ${produtoNome}`}
              onClick={() => removeItem(produtoId)}
            >
              <IconTrash size={19} aria-hidden />
            </ActionIcon>
            <div className={styles.amount}>
              <UnitStepper
                of={produtoNome}
                value={quantidade}
                onStep={(change) => updateQuantity(produtoId, quantidade + change)}
                onType={(text) => updateQuantity(produtoId, Number.parseInt(text, 10) || 1)}
              />
              {!line.isGone && <b>{formatMoney(line.valor)}</b>}
            </div>
          </li>
        );
      })}
    </ul>
  );
}
