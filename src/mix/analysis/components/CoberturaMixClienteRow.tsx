/*
 * Shows a customer's mix coverage as a button: who he is, the percentage, the counts behind it and
 * a bar. The tone and the bar's colour follow from the percentage through the shared bands, and a
 * click is passed on to the parent, which holds what is open.
 */
import { Progress } from '@mantine/core';
import { toneClass } from '@/kit/marks/tones';
import { formatDate } from '@/shared/dates';
import { formatMoney } from '@/shared/money';
import { joinFilled } from '@/shared/text';
import { bandLooks, bandOf, type CoveredCustomer } from '../rules/coverage';
import styles from './analysis.module.css';

/**
 * onOpen takes no argument, so the parent binds the customer to it.
 */
type Props = { cliente: CoveredCustomer; onOpen: () => void };

/** One customer; a tap shows which lines he lacks. */
export function CoberturaMixClienteRow({ cliente, onOpen }: Props) {
  // The band is worked out here from the percentage with the same bandOf that the tab filters by,
  // so a row's colour agrees with the filter.
  const { tone, color } = bandLooks[bandOf(cliente.cobertura_percentual)];
  // The row is one button, so its content is built from spans and even Progress is rendered as
  // one; a div is not valid inside a button. The bar is hidden from screen readers because the
  // percentage is already there as text. The counts are of lines when por_linha is set, else of
  // products.
  return (
    <button type="button" className={`${styles.customer} ${toneClass(tone)}`} onClick={onOpen}>
      <span className={styles.ends}>
        <span>
          <strong>{cliente.cliente_nome}</strong>{' '}
          {cliente.cliente_codigo && <span className={styles.code}>{cliente.cliente_codigo}</span>}
          <span className={styles.quiet}>
            {joinFilled(
              [
                cliente.tipo_cliente_nome,
                cliente.vendedor_nome,
                cliente.ultima_compra && `Última compra: ${formatDate(cliente.ultima_compra)}`,
              ],
              ' • ',
            )}
          </span>
        </span>
        <span className={styles.covered} data-figures>
          <strong>{cliente.cobertura_percentual}%</strong>
          <span className={styles.quiet}>
            {cliente.produtos_comprados}/{cliente.produtos_total} {cliente.por_linha ? 'linhas' : 'produtos'}
          </span>
        </span>
      </span>
      <Progress component="span" value={cliente.cobertura_percentual} color={color} size="sm" aria-hidden />
      {cliente.valor_comprado > 0 && (
        <span className={styles.quiet} data-figures>
          Valor no período: {formatMoney(cliente.valor_comprado)}
        </span>
      )}
    </button>
  );
}
