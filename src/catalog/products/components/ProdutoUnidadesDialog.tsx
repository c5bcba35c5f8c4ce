/*
 * Shows the sale units of one stored product and writes each change at once, unlike a form with a
 * final save. The loaded list is passed to the form for a new unit and to each card, since marking
 * a default means clearing the others first. Administrators get the add form, editable factor and
 * price fields and the remove button; others read factor and price as text. Deeds made of several
 * writes share one helper that reports the outcome.
 */
import { ActionIcon, Badge, Button, Checkbox, Group, Paper, SimpleGrid, Stack, Text } from '@mantine/core';
import { IconPlus, IconRuler2, IconStar, IconStarFilled, IconTrash } from '@tabler/icons-react';
import { type ComponentProps, useState } from 'react';
import { useIsAdmin } from '@/access/data/roles';
import type { DialogState } from '@/kit/dialogs/dialogState';
import { ViewDialog } from '@/kit/dialogs/ViewDialog';
import { DecimalField, type DecimalFieldProps } from '@/kit/fields/DecimalField';
import { MoneyField } from '@/kit/fields/MoneyField';
import { goToRefusedField } from '@/kit/fields/refusedField';
import { SavedNumberField } from '@/kit/fields/SavedNumberField';
import { QueryState } from '@/kit/lists/QueryState';
import { SelectField } from '@/kit/pickers/SelectField';
import { newId } from '@/shared/ids';
import { formatMoney } from '@/shared/money';
import { notice } from '@/shared/notices';
import { formatNumber } from '@/shared/numbers';
import {
  type ProductSaleUnit,
  useCreateProdutoUnidade,
  useDeleteProdutoUnidade,
  useIsWritingUnits,
  useProdutoUnidades,
  useUnidadesMedida,
  useUpdateProdutoUnidade,
} from '../data/saleUnits';
import type { ProductLabel } from '../rules/product';

/**
 * The props are spread last, so a caller can override the minimum or the digits.
 */
const FactorField = (props: DecimalFieldProps) => <DecimalField min={0.001} maxDigits={3} {...props} />;

type Props = DialogState & { produto: ProductLabel | null };

/** The units in which one product is sold. What they cost and hold is for administrators to say. */
export function ProdutoUnidadesDialog({ produto, open, onOpenChange }: Props) {
  // The role is undefined while it loads, and the strict comparison treats that as not an
  // administrator, so the editing controls appear once the role is known.
  const isAdmin = useIsAdmin().data === true;
  // Stands above the early return because React needs the same hooks in the same order on each
  // render. A closed dialog passes null in place of the product id.
  const units = useProdutoUnidades(open ? produto?.id : null);
  if (!produto) return null;
  return (
    <ViewDialog opened={open} onClose={() => onOpenChange(false)} title="Unidades de Venda" size="lg">
      <Stack gap="md">
        <Text c="dimmed">
          {produto.nome} ({produto.codigo})
        </Text>
        <QueryState query={units} isEmpty={() => false}>
          {(all) => (
            <>
              {isAdmin && <NewUnit productId={produto.id} units={all} />}
              <Text fw={600}>Unidades cadastradas ({all.length})</Text>
              {all.length === 0 && (
                <Stack align="center" gap={4} py="lg" c="dimmed">
                  <IconRuler2 size={30} stroke={1.5} aria-hidden />
                  <Text fw={600}>Nenhuma unidade cadastrada</Text>
                  {isAdmin && <Text size="sm">Adicione unidades de venda para este produto</Text>}
                </Stack>
              )}
              {all.map((unit) => (
                <UnitCard key={unit.id} unit={unit} units={all} isAdmin={isAdmin} />
              ))}
            </>
          )}
        </QueryState>
      </Stack>
    </ViewDialog>
  );
}

/** One after the other, and before the new default is marked: a failure leaves none, never two. */
function useDemoteDefaults() {
  const update = useUpdateProdutoUnidade();
  return async (units: readonly ProductSaleUnit[], exceptId?: string) => {
    // With CX marked and FD not, demoting sends one write, for CX. Awaiting each write makes a
    // failure reject before the caller goes on to mark its new default.
    for (const { id, produto_id, unidade_padrao } of units) {
      // The exception spares the unit that is about to become the default from being cleared
      // first.
      if (unidade_padrao && id !== exceptId) {
        await update.mutateAsync({ id, produto_id, unidade_padrao: false });
      }
    }
  };
}

/** Runs a deed of several writes and says how it went. */
async function told(deed: () => Promise<unknown>, success: string, failure: string) {
  // Resolves to true or false and does not reject when the deed fails, so click handlers can call
  // it without a catch of their own. The deed is passed as a function so that it starts inside the
  // try.
  try {
    await deed();
    notice.success(success);
    return true;
  } catch (error) {
    console.error(`${failure}:`, error);
    notice.error(failure);
    return false;
  }
}

function NewUnit({ productId, units }: { productId: string; units: readonly ProductSaleUnit[] }) {
  const measures = useUnidadesMedida();
  // Passed as a function, newId runs for the first render and not on each one. The id outlives a
  // failed try, so a retry asks for the same row and not for a second one.
  const [saleUnitId, setSaleUnitId] = useState(newId);
  const [isAdding, setIsAdding] = useState(false);
  const [unitId, setUnitId] = useState<string | null>(null);
  const [factor, setFactor] = useState<number | null>(1);
  const [price, setPrice] = useState<number | null>(null);
  const [isDefault, setIsDefault] = useState(false);
  const create = useCreateProdutoUnidade();
  const demoteDefaults = useDemoteDefaults();
  // Measures this product already has are left out of the picker, which keeps each unit to one
  // entry.
  const used = new Set(units.map((unit) => unit.unidade_id));

  async function add({ currentTarget }: { currentTarget: Element }) {
    if (goToRefusedField(currentTarget)) return;
    // An empty factor is null and is refused here; 0 gets its own message on the next line. An
    // empty price is allowed and stored as null.
    if (!unitId || factor === null) return notice.error('Preencha todos os campos obrigatórios');
    if (factor <= 0) return notice.error('Fator de conversão deve ser maior que zero');
    if (price !== null && price < 0) return notice.error('Preço inválido');
    setIsAdding(true);
    const isDone = await told(
      async () => {
        // The old defaults are cleared before the insert. No exception is needed, because the new
        // unit is not in the list yet.
        if (isDefault) await demoteDefaults(units);
        await create.mutateAsync({
          id: saleUnitId,
          produto_id: productId,
          unidade_id: unitId,
          fator_conversao: factor,
          preco: price,
          unidade_padrao: isDefault,
        });
      },
      'Unidade adicionada com sucesso',
      'Erro ao adicionar unidade',
    );
    setIsAdding(false);
    // After a failure the inputs and the id stay, so the same unit can be tried again without
    // retyping.
    if (!isDone) return;
    // The next unit needs a fresh id; keeping the old one would point at the row just created.
    setSaleUnitId(newId());
    setUnitId(null);
    setFactor(1);
    setPrice(null);
    setIsDefault(false);
  }

  return (
    <Paper withBorder p="md">
      <Stack gap="sm">
        <Text fw={600}>Adicionar nova unidade</Text>
        <SelectField
          label="Unidade"
          query={measures}
          toOption={(measure) =>
            !used.has(measure.id)
              ? { value: measure.id, label: `${measure.codigo} - ${measure.descricao ?? ''}` }
              : null
          }
          value={unitId}
          onChange={setUnitId}
        />
        <SimpleGrid cols={2} spacing="sm">
          <FactorField label="Fator" placeholder="Fator" value={factor} onChange={setFactor} />
          <MoneyField label="Preço (opcional)" placeholder="Auto" value={price} onChange={setPrice} />
        </SimpleGrid>
        <Checkbox
          label="Definir como unidade padrão"
          checked={isDefault}
          onChange={(event) => setIsDefault(event.currentTarget.checked)}
        />
        <Button
          leftSection={<IconPlus size={18} aria-hidden />}
          disabled={!unitId}
          loading={isAdding}
          onClick={add}
        >
          Adicionar
        </Button>
        <Text size="sm" c="dimmed">
          Fator de conversão: quantas unidades base equivalem a esta unidade. Ex: 1 CX = 12 UN → fator = 12. O
          preço é opcional - se não informado, será calculado pelo fator × preço base.
        </Text>
      </Stack>
    </Paper>
  );
}

/**
 * The card needs the whole list besides its own unit, because making it the default clears the
 * mark on the others.
 */
type CardProps = { unit: ProductSaleUnit; units: readonly ProductSaleUnit[]; isAdmin: boolean };

function UnitCard({ unit, units, isAdmin }: CardProps) {
  const update = useUpdateProdutoUnidade();
  const remove = useDeleteProdutoUnidade();
  // Locks the star and the remove button during a write, so that two changes of the default do not
  // overlap from here.
  const isWriting = useIsWritingUnits();
  const demoteDefaults = useDemoteDefaults();
  const { id, produto_id, unidade } = unit;
  // Also used in the button labels: 'Remover CX', or 'Remover unidade' when the measure is absent.
  const name = unidade?.codigo ?? 'unidade';

  // Builds the save handler for one column, so both fields share the same error handling. The
  // handler from save('preco', …) called with 12.5 sends preco 12.5 with the two ids and leaves
  // the factor out.
  const save =
    (
      column: 'fator_conversao' | 'preco',
      failure: string,
    ): ComponentProps<typeof SavedNumberField>['onSave'] =>
    async (value) => {
      try {
        await update.mutateAsync({ id, produto_id, [column]: value });
      } catch (error) {
        notice.error(failure);
        // Passed on after the notice, so that SavedNumberField learns that the value was not
        // stored.
        throw error;
      }
    };

  const makeDefault = () =>
    told(
      async () => {
        // Order matters: with CX as the default and FD clicked, CX is set to false and then FD to
        // true. If the second write fails, no unit is marked until the star is clicked again.
        await demoteDefaults(units, id);
        await update.mutateAsync({ id, produto_id, unidade_padrao: true });
      },
      'Unidade padrão definida',
      'Erro ao definir unidade padrão',
    );

  return (
    <Paper withBorder p="sm" bg={unit.unidade_padrao ? 'var(--accent-soft)' : undefined}>
      <Group gap="xs" wrap="nowrap">
        <b>{name}</b>
        <Text size="sm" c="dimmed" truncate>
          {unidade?.descricao}
        </Text>
        {unit.unidade_padrao && <Badge size="sm">Padrão</Badge>}
        <Group gap={0} ml="auto" wrap="nowrap">
          <ActionIcon
            title="Definir como padrão"
            aria-label={`Definir ${name} como padrão`}
            disabled={!!unit.unidade_padrao || isWriting}
            onClick={makeDefault}
          >
            {unit.unidade_padrao ? (
              <IconStarFilled size={19} aria-hidden />
            ) : (
              <IconStar size={19} aria-hidden />
            )}
          </ActionIcon>
          {isAdmin && (
            <ActionIcon
              aria-label={`Remover ${name}`}
              disabled={isWriting}
              onClick={() =>
                told(
                  () => remove.mutateAsync({ id, produto_id }),
                  'Unidade removida',
                  'Erro ao remover unidade',
                )
              }
            >
              <IconTrash size={19} aria-hidden />
            </ActionIcon>
          )}
        </Group>
      </Group>
      {isAdmin ? (
        <SimpleGrid cols={2} spacing="sm" mt={4}>
          <SavedNumberField
            label="Fator:"
            field={FactorField}
            stored={unit.fator_conversao}
            onSave={save('fator_conversao', 'Erro ao atualizar fator')}
          />
          <SavedNumberField
            label="Preço:"
            field={MoneyField}
            placeholder="Auto"
            canBeEmpty
            stored={unit.preco}
            onSave={save('preco', 'Erro ao atualizar preço')}
          />
        </SimpleGrid>
      ) : (
        <Text size="sm" mt={4}>
          Fator: {formatNumber(unit.fator_conversao ?? 1, 3)} · Preço:{' '}
          {unit.preco ? formatMoney(unit.preco) : 'automático'}
        </Text>
      )}
    </Paper>
  );
}
