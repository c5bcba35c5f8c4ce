/*
 * Edits one bonus tier as a controlled part of a larger form. The tier itself lives with the
 * parent: each edit is sent up through onChange as a partial tier holding just the changed key,
 * and the new tier comes back as a prop. The product list is ticked through toggle, and each
 * selected product keeps its own price inside the tier's items. The search text is the one thing
 * kept here.
 */
import { ActionIcon, Group, Paper, Stack, Text } from '@mantine/core';
import { IconGift, IconTrash } from '@tabler/icons-react';
import { useState } from 'react';
import { DecimalField } from '@/kit/fields/DecimalField';
import { MoneyField } from '@/kit/fields/MoneyField';
import { CheckList } from '@/kit/records/CheckList';
import { useProductItems } from '../../products/components/useProductChoices';
import type { TierDraft } from '../rules/comboDraft';

/**
 * Without onRemove the remove button is not drawn, so the parent decides which tiers can be
 * removed. Changes must be merged into the tier, since they carry a part of it.
 */
type Props = { tier: TierDraft; onChange: (changes: Partial<TierDraft>) => void; onRemove?: () => void };

/** One tier of a mix-bonus combo: how much must be sold, and what may be given for it. */
export function BonusTierFields({ tier, onChange, onRemove }: Props) {
  const [search, setSearch] = useState('');
  // Derived from the tier on each render, so the ticks cannot drift from the items that will be
  // saved.
  const selected = tier.itens.map((item) => item.produto_id);
  const products = useProductItems(search, 'Nenhum produto', selected);
  // Sends a whole new item list and leaves the old one untouched. With A and B selected, toggling
  // B leaves A, and toggling C adds it at price 0. Unticking drops the item's price too, so
  // ticking it again starts from 0. The price field shows that 0 as empty, and an emptied field is
  // stored as 0.
  const toggle = (produto_id: string) =>
    onChange({
      itens: tier.itens.some((item) => item.produto_id === produto_id)
        ? tier.itens.filter((item) => item.produto_id !== produto_id)
        : [...tier.itens, { produto_id, preco_unitario: 0 }],
    });
  return (
    <Paper withBorder p="md">
      <Stack gap="sm">
        <Group align="flex-end" gap="xs" wrap="nowrap">
          <DecimalField
            flex={1}
            label="Qtd. vendida ≥"
            maxDigits={0}
            min={0}
            value={tier.qtd_venda_minima}
            onChange={(qtd_venda_minima) => onChange({ qtd_venda_minima })}
          />
          <DecimalField
            flex={1}
            label="Qtd. bonificada máx"
            leftSection={<IconGift size={18} aria-hidden />}
            maxDigits={0}
            min={0}
            value={tier.qtd_bonus_maxima}
            onChange={(qtd_bonus_maxima) => onChange({ qtd_bonus_maxima })}
          />
          {onRemove && (
            <ActionIcon aria-label="Remover faixa" onClick={onRemove}>
              <IconTrash size={19} aria-hidden />
            </ActionIcon>
          )}
        </Group>
        <Text size="sm" fw={600}>
          Produtos bonificáveis * ({tier.itens.length})
        </Text>
        <CheckList
          label="Produtos bonificáveis"
          {...products}
          selected={selected}
          onToggle={toggle}
          search={search}
          onSearchChange={setSearch}
          placeholder="Buscar produtos..."
          selectedFirst
          details={(id) => (
            <MoneyField
              aria-label="Preço"
              placeholder="Preço"
              value={tier.itens.find((item) => item.produto_id === id)?.preco_unitario || null}
              onChange={(price) =>
                onChange({
                  itens: tier.itens.map((item) =>
                    item.produto_id === id ? { ...item, preco_unitario: price ?? 0 } : item,
                  ),
                })
              }
            />
          )}
        />
      </Stack>
    </Paper>
  );
}
