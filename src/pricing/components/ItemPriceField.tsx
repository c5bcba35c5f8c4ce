import { ActionIcon } from '@mantine/core';
import { IconCheck, IconX } from '@tabler/icons-react';
import { useState } from 'react';
import { MoneyField } from '@/kit/fields/MoneyField';
import { notice } from '@/shared/notices';
import { type PricingItem, useUpdatePricingTabelaItem } from '../data/tableItems';
import { type EditedPrice, editedPrice } from '../rules/tableItems';
import styles from './pricing.module.css';

type Props = {
  tableId: string;
  item: PricingItem;
  field: EditedPrice;
  label: string;
  onClose: () => void;
};

/** A price changed in its own cell. */
export function ItemPriceField({ tableId, item, field, label, onClose }: Props) {
  const [price, setPrice] = useState<number | null>(item[field] ?? 0);
  const update = useUpdatePricingTabelaItem(tableId);

  function save() {
    if (price === null || price < 0) return notice.error('Valor inválido');
    update.mutate({ item_id: item.id, ...editedPrice(item, field, price) }, { onSuccess: onClose });
  }

  return (
    <span className={styles.editing}>
      <MoneyField
        aria-label={label}
        autoFocus
        // Escape leaves the field, not the dialog around it.
        data-mantine-stop-propagation="true"
        value={price}
        onChange={setPrice}
        onKeyDown={(event) => {
          if (event.key === 'Enter') save();
          if (event.key === 'Escape') onClose();
        }}
      />
      <ActionIcon aria-label="Salvar preço" loading={update.isPending} onClick={save}>
        <IconCheck size={18} aria-hidden />
      </ActionIcon>
      <ActionIcon aria-label="Cancelar edição" onClick={onClose}>
        <IconX size={18} aria-hidden />
      </ActionIcon>
    </span>
  );
}
