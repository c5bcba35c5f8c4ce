import { Button } from '@mantine/core';
import { memo, useState } from 'react';
import { QuantityField } from '@/kit/fields/QuantityField';
import { Picture } from '@/kit/marks/Picture';
import { StatusPill } from '@/kit/marks/StatusPill';
import { formatMoney } from '@/shared/money';
import { discountedPrice } from '../../rules/promotions';
import type { LojaProduct } from '../rules/cart';
import styles from './Storefront.module.css';

type Props = {
  produto: LojaProduct;
  onAdd: (produto: LojaProduct, quantidade: number) => void;
  qtdCarrinho: number;
  campanhaDesconto: number;
  isRow: boolean;
};

export const LojaProductCard = memo(
  function LojaProductCard({ produto, onAdd, qtdCarrinho, campanhaDesconto, isRow }: Props) {
    const [quantity, setQuantity] = useState<number | null>(1);
    const { nome, preco, estoque, imagem_url, destaque } = produto;
    return (
      <article
        className={styles.card}
        data-row={isRow || undefined}
        data-promotion={campanhaDesconto > 0 || undefined}
      >
        <Picture
          src={imagem_url}
          alt=""
          width={isRow ? 64 : '100%'}
          height={isRow ? 64 : 110}
          fit="contain"
        />
        <div className={styles.about}>
          <h3 className={styles.name}>{nome}</h3>
          {campanhaDesconto > 0 && <s className={styles.old}>{formatMoney(preco)}</s>}
          <span className={styles.price}>{formatMoney(discountedPrice(preco, campanhaDesconto))}</span>
          <div className={styles.marks}>
            {campanhaDesconto > 0 && (
              <StatusPill size="sm" tone="danger" label={`${campanhaDesconto}% de desconto`} />
            )}
            {destaque && !isRow && <StatusPill size="sm" tone="info" label="Destaque" />}
            <StatusPill size="sm" tone={estoque > 10 ? 'success' : 'warning'} label={`${estoque} un`} />
            {qtdCarrinho > 0 && <StatusPill size="sm" tone="purple" label={`${qtdCarrinho} no carrinho`} />}
          </div>
        </div>
        <div className={styles.buy}>
          <QuantityField
            label={`Quantidade de ${nome}`}
            hideLabel
            value={quantity}
            onChange={setQuantity}
            min={1}
            max={Math.floor(estoque)}
            maxDigits={0}
          />
          <Button
            aria-label={`Adicionar ${nome}`}
            disabled={estoque < 1}
            onClick={() => {
              onAdd(produto, quantity ?? 1);
              setQuantity(1);
            }}
          >
            {estoque < 1 ? 'Indisponível' : 'Adicionar'}
          </Button>
        </div>
      </article>
    );
  },
  (before, now) =>
    before.produto === now.produto &&
    before.qtdCarrinho === now.qtdCarrinho &&
    before.campanhaDesconto === now.campanhaDesconto &&
    before.isRow === now.isRow,
);
