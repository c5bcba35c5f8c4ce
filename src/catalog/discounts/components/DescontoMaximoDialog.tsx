/*
 * Creates or edits the maximum discount for a seller and a product, where either side may be
 * everybody. Opening the dialog loads its state from the row being edited or empties it, and
 * submitting checks that state before it inserts or updates. Only the percentage can change on a
 * stored ceiling; whom and what it covers is fixed once it is created. WhomField draws both
 * choices, and its state keeps "everybody" apart from "nothing chosen yet".
 */
import { Checkbox, Stack } from '@mantine/core';
import { useState } from 'react';
import { closeWhenDone } from '@/kit/dialogs/closeWhenDone';
import type { DialogState } from '@/kit/dialogs/dialogState';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { useOnOpen } from '@/kit/dialogs/useOnOpen';
import { DecimalField } from '@/kit/fields/DecimalField';
import { SelectField } from '@/kit/pickers/SelectField';
import { changedColumns } from '@/shared/changedColumns';
import { asVendedorId } from '@/shared/ids';
import { notice } from '@/shared/notices';
import type { QueryLike } from '@/shared/queryLike';
import {
  type SellerCeilingRow,
  sellerCeilingWrites,
  useProdutosAtivosDesconto,
  useVendedoresAtivosDesconto,
} from '../data/ceilings';

/**
 * With all set, id is null. An id of null without all means that nothing was chosen yet, and
 * submit refuses that for a new ceiling.
 */
type Choice = { all: boolean; id: string | null };
const nobody: Choice = { all: false, id: null };

export function DescontoMaximoDialog({
  open,
  onOpenChange,
  editing,
}: DialogState & { editing: SellerCeilingRow | null }) {
  const [seller, setSeller] = useState(nobody);
  const [product, setProduct] = useState(nobody);
  const [percent, setPercent] = useState<number | null>(null);
  // The percentage as it was on opening, kept apart from the one being typed so that saving can
  // compare the two.
  const [seen, setSeen] = useState<number | null>(null);
  const sellers = useVendedoresAtivosDesconto();
  const products = useProdutosAtivosDesconto();
  const insert = sellerCeilingWrites.useCreate();
  const update = sellerCeilingWrites.useUpdate();

  // Fills the form on opening. A stored null stands for everybody: a row without vendedor_id opens
  // with the box for all sellers ticked. The returned id is the one under which a new ceiling is
  // inserted.
  const newCeilingId = useOnOpen(open, () => {
    setSeller(editing ? { all: !editing.vendedor_id, id: editing.vendedor_id } : nobody);
    setProduct(editing ? { all: !editing.produto_id, id: editing.produto_id } : nobody);
    setPercent(editing?.percentual_desconto ?? null);
    setSeen(editing?.percentual_desconto ?? null);
  });
  const close = () => onOpenChange(false);

  function submit() {
    // Both 0 and 100 are accepted. The test for null is needed because null compares like 0 and
    // would pass the range check.
    if (percent === null || percent < 0 || percent > 100) {
      return notice.error('Percentual deve ser entre 0 e 100');
    }
    const ceiling = { percentual_desconto: percent };
    // Returns before the seller and product checks, since both fields are locked while editing and
    // only the percentage is sent.
    if (editing)
      return closeWhenDone(
        update.mutateAsync({ id: editing.id, ...changedColumns({ percentual_desconto: seen }, ceiling) }),
        close,
      );
    if (!seller.all && !seller.id) {
      return notice.error("Selecione um vendedor ou marque 'Todos os vendedores'");
    }
    if (!product.all && !product.id) {
      return notice.error("Selecione um produto ou marque 'Todos os produtos'");
    }
    // Everybody is stored as null in the seller or product column; the checks above make sure that
    // null was a deliberate choice.
    return closeWhenDone(
      insert.mutateAsync({
        id: newCeilingId,
        vendedor_id: seller.id ? asVendedorId(seller.id) : null,
        produto_id: product.id,
        ...ceiling,
      }),
      close,
    );
  }

  return (
    <FormDialog
      opened={open}
      onClose={close}
      title={editing ? 'Editar Desconto Máximo' : 'Novo Desconto Máximo'}
      submitLabel={editing ? 'Atualizar' : 'Salvar'}
      onSubmit={submit}
    >
      <WhomField
        label="Vendedor"
        allLabel="Todos os vendedores (regra geral)"
        placeholder="Selecione um vendedor"
        emptyText="Nenhum vendedor encontrado"
        query={sellers}
        choice={seller}
        onChange={setSeller}
        disabled={!!editing}
      />
      <WhomField
        label="Produto"
        allLabel="Todos os produtos"
        placeholder="Selecione um produto"
        emptyText="Nenhum produto encontrado"
        query={products}
        choice={product}
        onChange={setProduct}
        disabled={!!editing}
      />
      <DecimalField
        label="Percentual de Desconto Máximo (%)"
        rightSection="%"
        inputMode="decimal"
        maxDigits={2}
        placeholder="Ex: 15"
        value={percent}
        onChange={setPercent}
      />
    </FormDialog>
  );
}

type Named = { id: string; nome: string; codigo: string | null };

/**
 * The name is what people pick by; the code only goes along as a description, when there is one.
 */
const toOption = ({ id, nome, codigo }: Named) => ({
  value: id,
  label: nome,
  description: codigo ?? undefined,
});

/**
 * Placeholder, empty text and query are passed on to the select untouched; the other props are
 * used here.
 */
type WhomProps = {
  label: string;
  allLabel: string;
  placeholder: string;
  emptyText: string;
  query: QueryLike<Named[]>;
  choice: Choice;
  onChange: (choice: Choice) => void;
  disabled: boolean;
};

/** Everybody, or one of them. */
function WhomField({ label, allLabel, choice, onChange, disabled, ...select }: WhomProps) {
  // The select disappears while everybody is ticked. Ticking or clearing the box resets the id to
  // null, so an earlier pick does not come back and has to be made again.
  return (
    <Stack gap="xs">
      {!choice.all && (
        <SelectField
          {...select}
          label={label}
          disabled={disabled}
          toOption={toOption}
          value={choice.id}
          onChange={(id) => onChange({ all: false, id })}
        />
      )}
      <Checkbox
        label={allLabel}
        checked={choice.all}
        disabled={disabled}
        onChange={(event) => onChange({ all: event.currentTarget.checked, id: null })}
      />
    </Stack>
  );
}
