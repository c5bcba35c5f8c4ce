/*
 * Shows the form that gives one product a price of its own in a price table. What is typed stays
 * in local state until save sends it as a single new row, and onClose is called once that has
 * succeeded or when the user cancels.
 */
import { Button, Group, Paper, SimpleGrid, Stack } from '@mantine/core';
import { useMemo, useState } from 'react';
import { MoneyField } from '@/kit/fields/MoneyField';
import { PercentField } from '@/kit/fields/PercentField';
import { goToRefusedField } from '@/kit/fields/refusedField';
import { SelectField } from '@/kit/pickers/SelectField';
import { newId } from '@/shared/ids';
import type { Product } from '../../products/rules/product';
import { useCreatePrecoProduto } from '../data/productPrices';
import { noPrice, PERCENTAGES } from './priceFields';

type Props = { tableId: string; available: readonly Product[]; onClose: () => void };

export function NewPrice({ tableId, available, onClose }: Props) {
  const [productId, setProductId] = useState<string | null>(null);
  // The price and the percentages live in one object, so each field's change copies the others
  // along.
  const [fields, setFields] = useState(noPrice);
  // newId is passed, not called: React runs it once on mount, so a second try after a failed save
  // sends the same id.
  const [priceId] = useState(newId);
  const create = useCreatePrecoProduto();
  const { preco } = fields;
  const options = useMemo(
    () => available.map(({ id, codigo, nome }) => ({ value: id, label: `${codigo} - ${nome}` })),
    [available],
  );

  // A price of 0 may be saved; just null counts as missing, which is why the check isn't a plain
  // falsy one. goToRefusedField gets the clicked button and stops the save when it returns
  // something truthy.
  function save({ currentTarget }: { currentTarget: Element }) {
    if (!productId || preco === null || goToRefusedField(currentTarget)) return;
    // A failure skips onSuccess, so the form stays open with its values.
    create.mutate(
      { id: priceId, tabela_preco_id: tableId, produto_id: productId, ...fields, preco },
      { onSuccess: onClose },
    );
  }

  return (
    <Paper withBorder p="md">
      <Stack gap="sm">
        <SelectField
          label="Produto"
          placeholder="Selecione um produto"
          options={options}
          value={productId}
          onChange={setProductId}
        />
        <SimpleGrid cols={{ base: 2, sm: 4 }} spacing="sm">
          <MoneyField
            label="Preço (R$)"
            value={preco}
            onChange={(value) => setFields({ ...fields, preco: value })}
          />
          {PERCENTAGES.map(({ name, label }) => (
            <PercentField
              key={name}
              label={label}
              placeholder="Produto"
              value={fields[name]}
              onChange={(value) => setFields({ ...fields, [name]: value })}
            />
          ))}
        </SimpleGrid>
        <Group gap="xs" justify="flex-end">
          <Button variant="default" onClick={onClose}>
            Cancelar
          </Button>
          <Button disabled={!productId || preco === null} loading={create.isPending} onClick={save}>
            Salvar
          </Button>
        </Group>
      </Stack>
    </Paper>
  );
}
