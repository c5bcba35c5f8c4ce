/*
 * Edits one affinity, a link saying that buyers of a source product may be offered a target
 * product, or creates a new one. A null affinity means a new record, and that one test chooses the
 * starting values, the mutation and the wording. The fields report partial changes to the state
 * kept by useDialogForm, and save turns that state into a create or an update call. The dialog
 * closes through the onOpenChange handed in by its owner.
 */
import { useProductOptions } from '@/catalog/products/components/useProductChoices';
import { closeWhenDone } from '@/kit/dialogs/closeWhenDone';
import type { DialogState } from '@/kit/dialogs/dialogState';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { ShareSlider } from '@/kit/fields/ShareSlider';
import { StatusPill } from '@/kit/marks/StatusPill';
import { SelectField } from '@/kit/pickers/SelectField';
import { useDialogForm } from '@/kit/records/useDialogForm';
import { changedColumns } from '@/shared/changedColumns';
import { formatNumber } from '@/shared/numbers';
import { type Affinity, useCreateProductAffinity, useUpdateProductAffinity } from '../data/affinities';
import { affinityRelationTypes, relationTypeOf } from '../rules/affinities';
import styles from './mixAdmin.module.css';
import { ProductName } from './ProductName';

type Props = DialogState & { affinity: Affinity | null };

/**
 * The ids are asserted as nullable because this object also supplies the form's type; a bare null
 * would not let a chosen id be assigned later.
 */
const newAffinity = {
  produto_origem_id: null as string | null,
  produto_destino_id: null as string | null,
  tipo_relacao: 'cross_sell' as string,
  score: 1,
};

/**
 * A score of null or 0 becomes 1, since 0 lies below the slider's minimum of 0.1; a stored 0.5
 * stays 0.5.
 */
const formOf = (affinity: Affinity): typeof newAffinity => ({
  produto_origem_id: affinity.produto_origem_id,
  produto_destino_id: affinity.produto_destino_id,
  tipo_relacao: relationTypeOf(affinity.tipo_relacao).value,
  score: affinity.score || 1,
});

export function AfinidadeDialog({ open, onOpenChange, affinity }: Props) {
  const stored = affinity ? formOf(affinity) : newAffinity;
  const { form, seen, seenRow, change } = useDialogForm(open, stored, affinity);
  const create = useCreateProductAffinity();
  const update = useUpdateProductAffinity();
  // The query is split off because the two product selects use it differently. The origin select
  // takes the remaining options as they are, while the destination select wraps toOption to return
  // null for the chosen origin.
  const { query, ...options } = useProductOptions(open);
  const { produto_origem_id: origin, produto_destino_id: offered, tipo_relacao, score } = form;
  const type = relationTypeOf(tipo_relacao);
  // Gives undefined while the products are still loading or when nothing is chosen; the preview
  // pair at the foot appears once both lookups succeed.
  const productOf = (id: string | null) => query.data?.find((product) => product.id === id);
  const [first, second] = [productOf(origin), productOf(offered)];

  // The guard narrows both ids from nullable to string for the calls below. That the two products
  // differ is checked in submitDisabled, which also covers an origin picked after an equal
  // destination.
  function save() {
    if (!origin || !offered) return;
    const fields = { produto_origem_id: origin, produto_destino_id: offered, tipo_relacao, score };
    // An update sends the id plus what changedColumns yields from the seen and the present values,
    // whereas a create sends the four fields whole. The score arrives rounded to one decimal by
    // the slider's handler, so 0.30000000000000004 is sent as 0.3.
    const saving = affinity
      ? update.mutateAsync({ id: affinity.id, ...changedColumns(seen, fields, { seenRow }) })
      : create.mutateAsync(fields);
    return closeWhenDone(saving, () => onOpenChange(false));
  }

  return (
    <FormDialog
      opened={open}
      onClose={() => onOpenChange(false)}
      title={affinity ? 'Editar Afinidade' : 'Nova Afinidade de Produto'}
      submitLabel={affinity ? 'Salvar Alterações' : 'Criar Afinidade'}
      submitDisabled={!origin || !offered || origin === offered}
      onSubmit={save}
    >
      <p className={styles.under}>Configure a relação entre dois produtos para sugestões inteligentes.</p>
      <SelectField
        {...options}
        query={query}
        label="Produto Origem (quando cliente compra...)"
        placeholder="Selecione o produto origem"
        valueLabel={affinity?.produto_origem?.nome}
        value={origin}
        onChange={(produto_origem_id) => change({ produto_origem_id })}
      />
      <SelectField
        label="Tipo de Relação"
        description={type.description}
        options={affinityRelationTypes.map(({ value, label }) => ({ value, label }))}
        value={type.value}
        onChange={(value) => change({ tipo_relacao: value ?? 'cross_sell' })}
      />
      <SelectField
        query={query}
        toOption={(product) => (product.id === origin ? null : options.toOption(product))}
        emptyText={options.emptyText}
        label="Produto Destino (...sugerir este produto)"
        placeholder="Selecione o produto destino"
        valueLabel={affinity?.produto_destino?.nome}
        value={offered}
        onChange={(produto_destino_id) => change({ produto_destino_id })}
      />
      <ShareSlider
        label="Força da Relação (Score)"
        description="Valores maiores priorizam esta sugestão em relação a outras."
        min={0.1}
        max={2}
        step={0.1}
        format={(value) => formatNumber(value, 1, 1)}
        value={score}
        onChange={(value) => change({ score: Math.round(value * 10) / 10 })}
      />
      {first && second && (
        <div className={styles.pair}>
          <ProductName {...first} />
          <StatusPill tone={type.tone} label={`${type.label} →`} />
          <ProductName {...second} />
        </div>
      )}
    </FormDialog>
  );
}
