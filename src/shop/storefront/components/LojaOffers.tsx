/*
 * Draws a shop's offers: a strip of discounts and coupons, and a strip of combos that can be
 * bought. Both components hold no state and render nothing for empty lists, so no bare heading or
 * empty strip is left on the page. Coupons are shown for information only, while a click on a
 * combo hands the whole kit to the caller's addCombo.
 */
import { Button } from '@mantine/core';
import { IconGift, IconShoppingCartPlus, IconTag, IconTicket } from '@tabler/icons-react';
import { Picture } from '@/kit/marks/Picture';
import { formatMoneyPoint } from '@/shared/money';
import { priceTag } from '../../rules/markup';
import { comboSaving } from '../../rules/promotions';
import type { StoreCampaign, StoreCoupon, StoreKit } from '../data/shopRows';
import styles from './LojaOffers.module.css';

/**
 * Any tipo_desconto other than these two is read as an amount of money. For 'frete_gratis' the
 * value is ignored.
 */
const couponWorth = ({ tipo_desconto, valor_desconto }: StoreCoupon) =>
  tipo_desconto === 'percentual'
    ? `${valor_desconto}% OFF`
    : tipo_desconto === 'frete_gratis'
      ? 'Frete Grátis'
      : `${formatMoneyPoint(valor_desconto)} OFF`;

export function LojaCouponChips({
  campanhas,
  cupons,
}: {
  campanhas: readonly StoreCampaign[];
  cupons: readonly StoreCoupon[];
}) {
  // A campaign without a discount has nothing to show on a chip. The chips append 20 to cor_fundo
  // as hex transparency, so #FF0000 becomes #FF000020, about 13% opaque; this needs colours
  // written with six hex digits.
  const discounts = campanhas.filter(({ desconto_percentual }) => desconto_percentual > 0);
  // Either list alone is enough to show the strip.
  if (discounts.length + cupons.length === 0) return null;
  return (
    // biome-ignore lint/a11y/noNoninteractiveTabindex: scrolled by the keyboard, too
    <section className={styles.strip} aria-label="Descontos e cupons" tabIndex={0}>
      {discounts.map(({ id, titulo, cor_fundo, desconto_percentual }) => (
        <span
          key={id}
          className={styles.chip}
          style={{ borderColor: cor_fundo, background: `${cor_fundo}20` }}
        >
          <IconTag size={16} color={cor_fundo} aria-hidden />
          {titulo} <strong>-{desconto_percentual}%</strong>
        </span>
      ))}
      {cupons.map((coupon) => (
        <span key={coupon.id} className={styles.chip}>
          <IconTicket size={16} aria-hidden />
          <strong>{coupon.codigo}</strong> {couponWorth(coupon)}
          {coupon.valor_minimo_pedido > 0 && ` (mín. ${formatMoneyPoint(coupon.valor_minimo_pedido)})`}
        </span>
      ))}
    </section>
  );
}

type CombosProps = { combos: readonly StoreKit[]; addCombo: (combo: StoreKit) => void };

export function LojaCombos({ combos, addCombo }: CombosProps) {
  if (combos.length === 0) return null;
  return (
    <section className={styles.section}>
      <h2>Combos & Kits</h2>
      <div className={styles.strip}>
        {combos.map((combo) => {
          // One number decides on both the struck-out price and the saving line, so they appear
          // together. At zero or below, the kit shows preco_combo alone.
          const saving = comboSaving(combo);
          return (
            <article key={combo.id} className={styles.kit}>
              <Picture src={combo.imagem_url} alt="" size={84} fallback={IconGift} />
              <div className={styles.about}>
                <h3 className={styles.name}>{combo.nome}</h3>
                <span className={styles.prices}>
                  <strong>{priceTag(combo.preco_combo)}</strong>
                  {saving > 0 && <s>{priceTag(combo.preco_original)}</s>}
                </span>
                {saving > 0 && <span className={styles.saving}>Economize {saving}%</span>}
              </div>
              <Button
                className={styles.add}
                leftSection={<IconShoppingCartPlus size={18} aria-hidden />}
                aria-label={`Adicionar ${combo.nome}`}
                onClick={() => addCombo(combo)}
              >
                Adicionar
              </Button>
            </article>
          );
        })}
      </div>
    </section>
  );
}
