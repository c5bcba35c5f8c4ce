import { ActionIcon } from '@mantine/core';
import { IconCheck, IconX } from '@tabler/icons-react';
import { type KeyboardEvent, useState } from 'react';
import { columnStep } from '@/kit/fields/columnStep';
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
  /** Typed before, and not stored. */
  refused: number | undefined;
  /** The next price is open by now: what was typed here waits in its cell. */
  onRefused: (price: number) => void;
  onClose: () => void;
};

/** A price changed in its own cell; Enter and the arrows lead on to the next one. */
export function ItemPriceField({ tableId, item, field, label, refused, onRefused, onClose }: Props) {
  const [price, setPrice] = useState<number | null>(refused ?? item[field] ?? 0);
  const update = useUpdatePricingTabelaItem(tableId);

  function save() {
    if (price === null || price < 0) return notice.error('Valor inválido');
    update.mutate({ item_id: item.id, ...editedPrice(item, field, price) }, { onSuccess: onClose });
  }

  function saveAndGoOn(event: KeyboardEvent) {
    const step = columnStep(event, `[data-price="${field}"]`);
    if (!step) return;
    if (!step.opener) {
      if (event.key === 'Enter') save();
      return;
    }
    if (price === null || price < 0) return notice.error('Valor inválido');
    step.opener.click();
    if (price === (item[field] ?? 0)) return;
    update
      .mutateAsync({ item_id: item.id, ...editedPrice(item, field, price) })
      .catch(() => onRefused(price));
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
          if (event.key === 'Escape') onClose();
          else saveAndGoOn(event);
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
