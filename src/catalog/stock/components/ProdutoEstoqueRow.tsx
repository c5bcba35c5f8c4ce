import { ActionIcon, Menu } from '@mantine/core';
import {
  IconAlertTriangle,
  IconDotsVertical,
  IconHistory,
  IconPencil,
  IconRuler2,
} from '@tabler/icons-react';
import { memo } from 'react';
import { toneClass } from '@/kit/tones';
import { useIsPhone } from '@/kit/useIsPhone';
import { formatNumber } from '@/shared/numbers';
import { unitOf } from '../../products/rules/product';
import { getEstoqueStatus, isRunningLow } from '../rules/stockStatus';
import type { ProductActions } from './productActions';
import styles from './StockProduct.module.css';

export const ProdutoEstoqueRow = memo(function ProdutoEstoqueRow({
  produto,
  onManageUnits,
  onEdit,
  onViewMovimentacoes,
  isAdmin,
}: ProductActions) {
  const isPhone = useIsPhone();
  const status = getEstoqueStatus(produto);
  const actions = [
    isAdmin && onEdit && { label: 'Editar', icon: IconPencil, run: onEdit },
    onViewMovimentacoes && { label: 'Movimentações', icon: IconHistory, run: onViewMovimentacoes },
    { label: 'Unidades', icon: IconRuler2, run: onManageUnits },
  ].filter((action) => !!action);
  return (
    <div className={`${styles.row} ${toneClass(status.tone)}`}>
      <span className={styles.dot} title={status.label} />
      <div className={styles.names}>
        <span className={styles.name}>{produto.nome}</span>
        <span className={styles.quiet}>#{produto.codigo}</span>
      </div>
      {isRunningLow(produto) && (
        <IconAlertTriangle
          size={17}
          color="var(--warning)"
          role="img"
          aria-label="Abaixo do estoque mínimo"
          style={{ flex: 'none' }}
        />
      )}
      {!isPhone && <span className={`${styles.quiet} ${styles.group}`}>{produto.grupo_nome ?? '—'}</span>}
      <span className={`${styles.quantity} ${status.kind === 'normal' ? toneClass('neutral') : ''}`}>
        {formatNumber(produto.estoque_disponivel ?? 0, 3)} {unitOf(produto)}
      </span>
      {!isPhone && (
        <span className={`${styles.quiet} ${styles.minimum}`}>
          min: {formatNumber(produto.estoque_minimo ?? 0, 3)}
        </span>
      )}
      {isPhone ? (
        <Menu position="bottom-end">
          <Menu.Target>
            <ActionIcon title="Ações" aria-label={`Ações de ${produto.nome}`}>
              <IconDotsVertical size={20} aria-hidden />
            </ActionIcon>
          </Menu.Target>
          <Menu.Dropdown>
            {actions.map(({ label, icon: Icon, run }) => (
              <Menu.Item
                key={label}
                leftSection={<Icon size={18} aria-hidden />}
                onClick={() => run(produto)}
              >
                {label}
              </Menu.Item>
            ))}
          </Menu.Dropdown>
        </Menu>
      ) : (
        actions.map(({ label, icon: Icon, run }) => (
          <ActionIcon
            key={label}
            title={label}
            aria-label={`${label} de ${produto.nome}`}
            onClick={() => run(produto)}
          >
            <Icon size={19} aria-hidden />
          </ActionIcon>
        ))
      )}
    </div>
  );
});
