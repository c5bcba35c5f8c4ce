import { Menu } from '@mantine/core';
import { IconDotsVertical, IconHistory, IconPencil, IconRuler2, type TablerIcon } from '@tabler/icons-react';
import { useState } from 'react';
import { PageMenu } from '@/kit/dialogs/PageMenu';
import type { Product } from '../../products/rules/product';
import styles from './ProductButtons.module.css';

/** What can be done from one product of the stock page. */
export type ProductActions = {
  produto: Product;
  onManageUnits: (product: Product) => void;
  onEdit?: (product: Product) => void;
  onViewMovimentacoes?: (product: Product) => void;
  isAdmin: boolean;
};

type Action = { label: string; icon: TablerIcon; run: (product: Product) => void };

function actionsOf({ isAdmin, onEdit, onViewMovimentacoes, onManageUnits }: ProductActions): Action[] {
  const actions: Action[] = [];
  if (isAdmin && onEdit) actions.push({ label: 'Editar', icon: IconPencil, run: onEdit });
  if (onViewMovimentacoes) {
    actions.push({ label: 'Movimentações', icon: IconHistory, run: onViewMovimentacoes });
  }
  return [...actions, { label: 'Unidades', icon: IconRuler2, run: onManageUnits }];
}

/** The name opens what the person does most with a product; the whole card or line around it answers to the tap. */
export function ProductOpener(product: ProductActions) {
  const { run } = actionsOf(product)[0]!;
  return (
    <button
      type="button"
      className={styles.opener}
      aria-haspopup="dialog"
      onClick={() => run(product.produto)}
    >
      {product.produto.nome}
    </button>
  );
}

/** Plain buttons: dozens of them come into sight with every flick through thousands of products. */
export const ProductButtons = (product: ProductActions) => (
  <div className={styles.buttons}>
    {actionsOf(product).map(({ label, icon: Icon, run }) => (
      <button
        key={label}
        type="button"
        className={styles.button}
        title={label}
        aria-label={`${label} de ${product.produto.nome}`}
        onClick={() => run(product.produto)}
      >
        <Icon size={19} aria-hidden />
      </button>
    ))}
  </div>
);

/** The same deeds behind one button, where a phone has no room for more. */
export function ProductMenu(product: ProductActions) {
  // The menu is made when somebody asks for it, not for every product that passes by.
  const [isAsked, setIsAsked] = useState(false);
  const button = (
    <button
      type="button"
      className={styles.button}
      title="Ações"
      aria-label={`Ações de ${product.produto.nome}`}
      aria-haspopup="menu"
      onClick={() => setIsAsked(true)}
    >
      <IconDotsVertical size={20} aria-hidden />
    </button>
  );
  if (!isAsked) return button;
  return (
    <PageMenu position="bottom-end" defaultOpened>
      <Menu.Target>{button}</Menu.Target>
      <Menu.Dropdown>
        {actionsOf(product).map(({ label, icon: Icon, run }) => (
          <Menu.Item
            key={label}
            leftSection={<Icon size={18} aria-hidden />}
            onClick={() => run(product.produto)}
          >
            {label}
          </Menu.Item>
        ))}
      </Menu.Dropdown>
    </PageMenu>
  );
}
