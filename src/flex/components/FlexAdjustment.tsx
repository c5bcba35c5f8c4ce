/*
 * Credits or debits a salesperson by hand, through a dialog opened from its own button. All fields
 * write into one draft, and the signed amount is worked out from it on each render. That one
 * amount decides whether the form can be submitted, feeds the preview of the balance and is the
 * value sent. The balance query follows the chosen seller, so the preview shows only once someone
 * is picked.
 */
import { Alert, Button, Stack, Textarea } from '@mantine/core';
import { IconAdjustments } from '@tabler/icons-react';
import { useState } from 'react';
import { useAllVendedores, type Vendedor } from '@/access/data/vendedores';
import { useFlexSaldoMes } from '@/catalog/flex/data/flex';
import { useCreateFlexAdjustment } from '@/catalog/flex/data/flexAccounts';
import { closeWhenDone } from '@/kit/dialogs/closeWhenDone';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { MoneyField } from '@/kit/fields/MoneyField';
import { SegmentedFilter } from '@/kit/fields/SegmentedFilter';
import { QueryState } from '@/kit/lists/QueryState';
import type { PickerOption } from '@/kit/pickers/pickerOptions';
import { SelectField } from '@/kit/pickers/SelectField';
import type { VendedorId } from '@/shared/ids';
import { formatMoney, roundToCents } from '@/shared/money';

/**
 * Start and reset value of the draft. The casts widen the nulls; without them the two fields would
 * be typed as null alone and could never hold a seller or an amount.
 */
const EMPTY = {
  sellerId: null as VendedorId | null,
  sign: '1',
  amount: null as number | null,
  description: '',
};

const signs = [
  { value: '1', label: 'Adicionar' },
  { value: '-1', label: 'Retirar' },
] as const;

/**
 * Drops a seller only when ativo is exactly false. Any other value, a missing one included, keeps
 * the person in the list.
 */
const toOption = ({ id, nome, codigo, ativo }: Vendedor): PickerOption | null =>
  ativo === false ? null : { value: id, label: `${nome} (${codigo})` };

/** Lets the office give a salesperson a budget, or correct one. */
export function FlexAdjustment() {
  const [isOpen, setIsOpen] = useState(false);
  const [draft, setDraft] = useState(EMPTY);
  // Merges into the latest draft through the updater form, so two changes made before the next
  // render do not undo each other.
  const change = (changes: Partial<typeof EMPTY>) => setDraft((current) => ({ ...current, ...changes }));
  const people = useAllVendedores();
  const balance = useFlexSaldoMes(draft.sellerId);
  const adjust = useCreateFlexAdjustment();
  const { sellerId, description } = draft;
  // The sign is text for the segmented control and becomes a number here: '-1' with 50 gives -50.
  // An empty field counts as 0, and even the -0 that '-1' makes of it equals 0, so the submit
  // button stays disabled.
  const amount = Number(draft.sign) * (draft.amount ?? 0);
  // Serves both the dialog's own closing and closeWhenDone after the mutation. Emptying the draft
  // here keeps one seller's amount and reason from turning up at the next opening.
  const close = () => {
    setIsOpen(false);
    setDraft(EMPTY);
  };
  return (
    <>
      <Button
        variant="default"
        leftSection={<IconAdjustments size={18} aria-hidden />}
        onClick={() => setIsOpen(true)}
      >
        Ajustar saldo
      </Button>
      <FormDialog
        opened={isOpen}
        onClose={close}
        title="Ajustar Saldo FLEX"
        size="sm"
        submitLabel="Confirmar Ajuste"
        submitDisabled={!sellerId || amount === 0 || description.trim() === ''}
        onSubmit={() =>
          closeWhenDone(
            adjust.mutateAsync({ vendedorId: sellerId!, amount, description: description.trim() }),
            close,
          )
        }
      >
        <Stack gap="md">
          <SelectField
            label="Vendedor"
            placeholder="Selecione o vendedor"
            emptyText="Nenhum vendedor encontrado."
            query={people}
            toOption={toOption}
            value={sellerId}
            onChange={(id) => change({ sellerId: id as VendedorId | null })}
          />
          <SegmentedFilter
            label="O que fazer"
            options={signs}
            value={draft.sign}
            onChange={(sign) => change({ sign })}
          />
          <MoneyField label="Valor" value={draft.amount} onChange={(value) => change({ amount: value })} />
          <Textarea
            label="Motivo"
            description="O vendedor o vê no extrato."
            placeholder="Ex: Verba do mês"
            rows={2}
            maxLength={300}
            value={description}
            onChange={(event) => change({ description: event.currentTarget.value })}
          />
          {sellerId && (
            <QueryState query={balance}>
              {(now) => (
                <Alert color="blue">
                  Saldo atual: <strong>{formatMoney(now ?? 0)}</strong>
                  {amount !== 0 && (
                    <>
                      . Depois do ajuste: <strong>{formatMoney(roundToCents((now ?? 0) + amount))}</strong>
                    </>
                  )}
                </Alert>
              )}
            </QueryState>
          )}
        </Stack>
      </FormDialog>
    </>
  );
}
