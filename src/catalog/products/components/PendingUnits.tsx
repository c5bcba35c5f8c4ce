/*
 * Collects sale units for a product that is not stored yet. Nothing is written here: adding or
 * removing hands a new array to the parent, which owns the list and the chosen unit and saves them
 * later. The factor and the price being typed are local state and go back to 1 and empty after an
 * add.
 */
import { ActionIcon, Badge, Button, Group, Paper, Stack, Text } from '@mantine/core';
import { IconPlus, IconTrash } from '@tabler/icons-react';
import { useState } from 'react';
import { DecimalField } from '@/kit/fields/DecimalField';
import { MoneyField } from '@/kit/fields/MoneyField';
import { goToRefusedField } from '@/kit/fields/refusedField';
import { SelectField } from '@/kit/pickers/SelectField';
import { newId } from '@/shared/ids';
import { showTitledNotice } from '@/shared/notices';
import { formatNumber } from '@/shared/numbers';
import { useUnidadesMedida } from '../data/saleUnits';
import type { PendingProdutoUnidade } from '../rules/productForm';

type Props = {
  /**
   * Readonly because the array is the parent's state: changes go out as a new array through
   * onChange.
   */
  units: readonly PendingProdutoUnidade[];
  onChange: (units: PendingProdutoUnidade[]) => void;
  /** Chosen, but not added yet. */
  chosenId: string | null;
  onChoose: (unitId: string | null) => void;
};

/** Sale units that are saved together with a new product. */
export function PendingUnits({ units, onChange, chosenId, onChoose }: Props) {
  const measures = useUnidadesMedida();
  const [factor, setFactor] = useState<number | null>(1);
  const [price, setPrice] = useState<number | null>(null);

  function add({ currentTarget }: { currentTarget: Element }) {
    // Runs before the other checks, so a field refused here stops the add with the list and the
    // inputs left as they were.
    if (goToRefusedField(currentTarget)) return;
    // The chosen id is looked up in the loaded units because the code is copied into the entry. No
    // choice and a list still loading both end in the notice below.
    const unit = measures.data?.find((measure) => measure.id === chosenId);
    if (!unit) return showTitledNotice({ title: 'Selecione uma unidade', variant: 'destructive' });
    // The picker already leaves out units in the list. This keeps the rule of one entry per unit,
    // on which the React key of the rows also relies.
    if (units.some((pending) => pending.unidade_id === unit.id)) {
      return showTitledNotice({ title: 'Unidade já adicionada', variant: 'destructive' });
    }
    // The id is made now, so a later retry of the save sends the same one. Added to an empty list,
    // CX with factor 12 and no price gives fator_conversao 12, preco null and unidade_padrao true;
    // the next unit gets false. A factor of null or 0 becomes 1, and a price of 0 becomes null.
    onChange([
      ...units,
      {
        id: newId(),
        unidade_id: unit.id,
        unidade_codigo: unit.codigo,
        fator_conversao: factor || 1,
        preco: price || null,
        unidade_padrao: units.length === 0,
      },
    ]);
    // The parent refuses to save while a unit is still chosen, so the choice has to be cleared
    // once it is in the list.
    onChoose(null);
    setFactor(1);
    setPrice(null);
  }

  return (
    <Stack gap="sm">
      <Text fw={600}>Unidades de Venda</Text>
      <Group align="flex-end" gap="xs">
        <div style={{ flex: '2 1 10rem' }}>
          <SelectField
            label="Unidade"
            clearable
            query={measures}
            toOption={(measure) =>
              !units.some((pending) => pending.unidade_id === measure.id)
                ? { value: measure.id, label: `${measure.codigo} - ${measure.descricao ?? ''}` }
                : null
            }
            value={chosenId}
            onChange={onChoose}
          />
        </div>
        <DecimalField
          flex="1 1 5rem"
          label="Fator"
          min={0.01}
          maxDigits={2}
          value={factor}
          onChange={setFactor}
        />
        <MoneyField flex="1 1 7rem" label="Preço" value={price} onChange={setPrice} />
        <Button variant="default" leftSection={<IconPlus size={18} aria-hidden />} onClick={add}>
          Adicionar
        </Button>
      </Group>
      {units.map((unit) => (
        <Paper key={unit.unidade_id} withBorder py={4} pl="md" pr={4}>
          <Group gap="sm">
            <Badge>{unit.unidade_codigo}</Badge>
            <Text size="sm">Fator: {formatNumber(unit.fator_conversao)}x</Text>
            {unit.preco && <Text size="sm">R$ {unit.preco.toFixed(2)}</Text>}
            {unit.unidade_padrao && <Badge color="green">Padrão</Badge>}
            <ActionIcon
              ml="auto"
              aria-label={`Remover ${unit.unidade_codigo}`}
              onClick={() => onChange(units.filter((other) => other !== unit))}
            >
              <IconTrash size={19} aria-hidden />
            </ActionIcon>
          </Group>
        </Paper>
      ))}
      <Text size="sm" c="dimmed">
        O fator de conversão indica quantas unidades base equivalem a esta unidade de venda.
      </Text>
    </Stack>
  );
}
