/*
 * Creates or edits a product, including its picture, group, line, prices and promotion. Input goes
 * into one draft; submit checks it, then save either creates the product and its sale units or
 * updates the changed columns. A new product is written first and its units follow one by one. If
 * a unit fails, the product counts as created, and the next submit updates it and resumes with the
 * units that are left.
 */
import { Text } from '@mantine/core';
import { useState } from 'react';
import { type ProductLine, useLinhasProdutoAtivas } from '@/catalog/products/data/productLines';
import { closeWhenDone } from '@/kit/dialogs/closeWhenDone';
import type { DialogState } from '@/kit/dialogs/dialogState';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { useOnOpen } from '@/kit/dialogs/useOnOpen';
import { SelectField } from '@/kit/pickers/SelectField';
import { namedOption } from '@/kit/pickers/useOptions';
import { RecordFields } from '@/kit/records/RecordFields';
import { useDialogForm } from '@/kit/records/useDialogForm';
import { changedColumns } from '@/shared/changedColumns';
import { showTitledNotice } from '@/shared/notices';
import {
  errorsAfterChange,
  fieldErrors,
  loadedValues,
  settledValues,
  takenFieldErrors,
} from '@/shared/recordForm';
import { useGruposProdutosAtivos } from '../data/productGroups';
import { useCreateProduto, useUpdateProduto } from '../data/products';
import { useCreateProdutoUnidade } from '../data/saleUnits';
import type { Product } from '../rules/product';
import {
  classFields,
  figureFields,
  identityFields,
  type PendingProdutoUnidade,
  type ProductDraft,
  productColumns,
  productDefaults,
  promotionFields,
  promotionSwitch,
} from '../rules/productForm';
import { PendingUnits } from './PendingUnits';
import { ProdutoImageUpload } from './ProdutoImageUpload';

/**
 * A line without a colour gets the quiet ink colour instead of an empty one.
 */
const lineOption = ({ id, nome, cor }: ProductLine) => ({
  value: id,
  label: nome,
  color: cor || 'var(--ink-quiet)',
});

export function ProdutoFormDialog({
  open,
  onOpenChange,
  editingProduto,
}: DialogState & { editingProduto?: Product | null }) {
  // Set once the new product is saved while some of its units are not: the next try goes on from there.
  const [created, setCreated] = useState<typeof productDefaults | null>(null);
  // After a partly failed creation the saved columns take the place of the defaults, so later
  // changes are measured against what was stored.
  const loaded = created ?? loadedValues(productDefaults, editingProduto);
  const begun: ProductDraft = { ...loaded, unidade: loaded.unidade || 'UN' };
  const { form: draft, seen, change: changeDraft, newId: newProductId } = useDialogForm(open, begun);
  const [errors, setErrors] = useState({});
  const [isUploading, setIsUploading] = useState(false);
  const [units, setUnits] = useState<PendingProdutoUnidade[]>([]);
  // Held here and not in PendingUnits, so that submit can see a unit that was chosen but not
  // added.
  const [chosenUnitId, setChosenUnitId] = useState<string | null>(null);
  const groups = useGruposProdutosAtivos();
  const lines = useLinhasProdutoAtivas(open);
  const create = useCreateProduto();
  const update = useUpdateProduto();
  const createUnit = useCreateProdutoUnidade();

  // Clears what an earlier use left behind. A leftover created would turn the next new product
  // into an update, and a leftover isUploading would keep the submit button disabled.
  useOnOpen(open, () => {
    setErrors({});
    setUnits([]);
    setChosenUnitId(null);
    setIsUploading(false);
    setCreated(null);
  });
  // Null means that no row exists yet and save must create one. An edited product has its own id;
  // a new one takes newProductId once it has been created.
  const id = editingProduto?.id ?? (created ? newProductId : null);
  const close = () => onOpenChange(false);
  const change = (changes: Partial<ProductDraft>) => {
    changeDraft(changes);
    setErrors((before) => errorsAfterChange(before, changes));
  };

  async function saveUnits(productId: string) {
    // One at a time, so a failure stops the rest. With CX, FD and PT pending and FD failing, CX is
    // already off the list, and the next try starts at FD.
    for (const unit of units) {
      // The code is for display and for the notice; the remaining fields, id included, are sent.
      const { unidade_codigo, ...fields } = unit;
      try {
        await createUnit.mutateAsync({ produto_id: productId, ...fields });
      } catch (error) {
        showTitledNotice({
          title: 'Produto salvo, mas faltam unidades de venda',
          description: `A unidade ${unidade_codigo} não foi salva. Salve de novo para tentar outra vez.`,
          variant: 'destructive',
        });
        // Makes save reject as well. Swallowed, the promise given to closeWhenDone would resolve
        // as if the units were stored.
        throw error;
      }
      // Updates from the latest state, since the units of this closure stay as they were when the
      // save began.
      setUnits((before) => before.filter((pending) => pending !== unit));
    }
  }

  async function save() {
    const product = productColumns(settledValues(figureFields, draft));
    if (!id) {
      await create.mutateAsync({ id: newProductId, ...product });
      // Must come before the units: if one of them fails, the next submit has to find the product
      // marked as created, or it would create it a second time.
      setCreated(product);
      return saveUnits(newProductId);
    }
    // Orders take stock while the form is open: sent back unchanged, it would bring sold units back.
    const changes = changedColumns(productColumns(seen), product, {
      fields: [...identityFields, ...figureFields],
    });
    // An unchanged product sends no update, yet the units left over from an earlier try are still
    // saved below.
    if (Object.keys(changes).length > 0) await update.mutateAsync({ id, ...changes });
    if (created) await saveUnits(newProductId);
  }

  function submit() {
    // Also replaces the errors of the last try, so a field that has been corrected loses its mark.
    const found = fieldErrors(identityFields, draft);
    setErrors(found);
    if (Object.keys(found).length > 0) {
      return showTitledNotice({ title: 'Preencha código e nome do produto', variant: 'destructive' });
    }
    // Saving now would silently drop that unit, because saveUnits reads the added list alone.
    if (chosenUnitId) {
      return showTitledNotice({
        title: 'Adicione a unidade de venda escolhida ou limpe-a antes de salvar',
        variant: 'destructive',
      });
    }
    // If the save fails, the field errors become whatever takenFieldErrors finds for codigo.
    return closeWhenDone(save(), close, (error) => setErrors(takenFieldErrors(error, ['codigo'])));
  }

  const shared = { values: draft, onChange: change };
  return (
    <FormDialog
      opened={open}
      onClose={close}
      title={editingProduto ? 'Editar Produto' : 'Novo Produto'}
      submitLabel={editingProduto ? 'Salvar' : 'Criar Produto'}
      onSubmit={submit}
      submitDisabled={isUploading}
      size="xl"
    >
      <RecordFields fields={identityFields} errors={errors} {...shared} />
      <ProdutoImageUpload
        imageUrl={draft.imagem_url}
        isUploading={isUploading}
        onUploadingChange={setIsUploading}
        onImageChange={(imagem_url) => change({ imagem_url })}
      />
      <RecordFields fields={classFields} {...shared} />
      <SelectField
        label="Grupo"
        placeholder="Nenhum"
        clearable
        valueLabel={(draft.grupo_id === editingProduto?.grupo_id && editingProduto?.grupo_nome) || undefined}
        query={groups}
        toOption={namedOption}
        value={draft.grupo_id}
        onChange={(grupo_id) => change({ grupo_id })}
      />
      <SelectField
        label="Linha de Produto"
        placeholder="Nenhuma"
        clearable
        valueLabel={
          (draft.linha_produto_id === editingProduto?.linha_produto_id && editingProduto?.linha_nome) ||
          undefined
        }
        query={lines}
        toOption={lineOption}
        value={draft.linha_produto_id}
        onChange={(linha_produto_id) => change({ linha_produto_id })}
      />
      <RecordFields fields={figureFields} {...shared} />
      {!editingProduto && (
        <PendingUnits units={units} onChange={setUnits} chosenId={chosenUnitId} onChoose={setChosenUnitId} />
      )}
      <Text fw={600}>Promoção</Text>
      <RecordFields
        fields={draft.em_promocao ? [promotionSwitch, ...promotionFields] : [promotionSwitch]}
        {...shared}
      />
    </FormDialog>
  );
}
