import { Button } from '@mantine/core';
import { IconDeviceFloppy, IconPackage } from '@tabler/icons-react';
import { memo, useCallback, useEffect, useState } from 'react';
import { DecimalField } from '@/kit/fields/DecimalField';
import { MessageCard } from '@/kit/lists/MessageCard';
import { VirtualList } from '@/kit/lists/VirtualList';
import { toneClass } from '@/kit/marks/tones';
import { ActionBar } from '@/kit/page/ActionBar';
import { useIsPhone } from '@/kit/page/useIsPhone';
import { beginLongOperation, endLongOperation } from '@/shared/longOperation';
import { type Product, unitOf } from '../../products/rules/product';
import { useSaveStockCounts } from '../data/bulkStock';
import { getEstoqueStatus } from '../rules/stockStatus';
import styles from './EstoqueDigitacaoGrid.module.css';

/** Counted quantities by product id, until they are saved together. */
type Counts = ReadonlyMap<string, number>;

/** On a slow line more is typed while the first counts are being saved. */
const countedSince = (now: Counts, saved: Counts): Counts =>
  new Map([...now].filter(([id, quantity]) => saved.get(id) !== quantity));

export function EstoqueDigitacaoGrid({
  produtos,
  isAdmin,
}: {
  produtos: readonly Product[];
  isAdmin: boolean;
}) {
  const isPhone = useIsPhone();
  const [counts, setCounts] = useState<Counts>(new Map());
  const save = useSaveStockCounts();
  const count = useCallback(
    (id: string, quantity: number) => setCounts((before) => new Map(before).set(id, quantity)),
    [],
  );

  const hasCounts = counts.size > 0;
  useEffect(() => {
    if (!hasCounts) return;
    beginLongOperation();
    return endLongOperation;
  }, [hasCounts]);

  if (!isAdmin) {
    return <MessageCard icon={IconPackage} title="Somente administradores podem editar o estoque." />;
  }
  return (
    <>
      {produtos.length === 0 && <MessageCard icon={IconPackage} title="Nenhum produto encontrado" />}
      {!isPhone && produtos.length > 0 && (
        <div className={`${styles.row} ${styles.head}`}>
          <span>Código</span>
          <span>Produto</span>
          <span>Grupo</span>
          <span>UN</span>
          <span>Estoque Disponível</span>
        </div>
      )}
      <VirtualList
        label="Digitação de estoque"
        items={produtos}
        itemKey={(product) => product.id}
        renderItem={(product) => (
          <CountRow product={product} counted={counts.get(product.id)} onCount={count} />
        )}
        estimatedHeight={62}
        gap={6}
      />
      {hasCounts && (
        <ActionBar summary={`${counts.size} produto(s) modificado(s)`}>
          <Button
            leftSection={<IconDeviceFloppy size={18} aria-hidden />}
            loading={save.isPending}
            onClick={() =>
              save.mutate(counts, { onSuccess: () => setCounts((now) => countedSince(now, counts)) })
            }
          >
            Salvar Todos
          </Button>
        </ActionBar>
      )}
    </>
  );
}

type RowProps = {
  product: Product;
  counted: number | undefined;
  onCount: (id: string, quantity: number) => void;
};

const CountRow = memo(function CountRow({ product, counted, onCount }: RowProps) {
  const isPhone = useIsPhone();
  const quantity = counted ?? product.estoque_disponivel ?? 0;
  const { tone } = getEstoqueStatus({ ...product, estoque_disponivel: quantity });
  return (
    <div className={`${styles.row} ${toneClass(tone)}`} data-modified={counted !== undefined || undefined}>
      {isPhone ? (
        <span>
          <span className={styles.name}>{product.nome}</span>
          <br />
          <span className={styles.quiet}>
            {product.codigo} · {product.grupo_nome ?? '-'} · {unitOf(product)}
          </span>
        </span>
      ) : (
        <>
          <span className={styles.quiet}>{product.codigo}</span>
          <span className={styles.name}>{product.nome}</span>
          <span className={styles.quiet}>{product.grupo_nome ?? '-'}</span>
          <span className={styles.quiet}>{unitOf(product)}</span>
        </>
      )}
      <DecimalField
        label={isPhone ? 'Disponível' : undefined}
        aria-label={`Estoque disponível de ${product.nome}`}
        min={0}
        maxDigits={3}
        value={quantity}
        onChange={(value) => onCount(product.id, Math.max(0, value ?? 0))}
      />
    </div>
  );
});
