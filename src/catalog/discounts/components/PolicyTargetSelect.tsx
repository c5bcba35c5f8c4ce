/*
 * Offers the field that picks what a discount policy is aimed at: a product, a product group or a
 * customer. The kind decides which select is drawn and where its options come from. Products and
 * groups come from option hooks, while customers are looked up by the text typed.
 */
import { SelectField } from '@/kit/pickers/SelectField';
import { namedOption } from '@/kit/pickers/useOptions';
import { findCustomers } from '../../data/customerOptions';
import { useProductOptions } from '../../products/components/useProductChoices';
import { useGruposProdutosAtivos } from '../../products/data/productGroups';
import type { PolicyWithTargets } from '../data/policies';

/** The column that names what a policy is aimed at. */
export type PolicyTarget = 'produto_id' | 'grupo_id' | 'cliente_id';

const searchCustomers = async (text: string) =>
  (await findCustomers(text)).map(({ id, nome, codigo }) => ({
    value: id,
    label: nome,
    description: codigo ?? undefined,
  }));

type Props = {
  kind: PolicyTarget;
  value: string | null;
  onChange: (id: string | null) => void;
  policy?: PolicyWithTargets | null;
};

/**
 * Both option hooks run whatever the kind, since hooks must be called in the same order on each
 * render. The key makes React build a new select when the kind changes, so nothing typed or held
 * in one carries over to the next.
 */
export function PolicyTargetSelect({ kind, value, onChange, policy }: Props) {
  const products = useProductOptions();
  const groups = useGruposProdutosAtivos();
  const shared = { value, onChange, required: true };
  // The stored name is offered as a label only while the value is still the policy's own product;
  // after another choice it would name the wrong one.
  if (kind === 'produto_id') {
    return (
      <SelectField
        {...shared}
        key={kind}
        label="Produto"
        placeholder="Selecione o produto"
        valueLabel={policy?.produto_id === value ? policy?.produto?.nome : undefined}
        {...products}
      />
    );
  }
  if (kind === 'grupo_id') {
    return (
      <SelectField
        {...shared}
        key={kind}
        label="Grupo"
        placeholder="Selecione o grupo"
        valueLabel={policy?.grupo?.nome}
        query={groups}
        toOption={namedOption}
      />
    );
  }
  // Customers have no preloaded list, so a stored customer needs its label from the policy. If the
  // joined row is absent, a general text stands in for the name.
  return (
    <SelectField
      {...shared}
      key={kind}
      label="Cliente"
      placeholder="Selecione o cliente"
      emptyText="Nenhum cliente encontrado."
      valueLabel={
        policy?.cliente_id === value ? (policy?.cliente?.razao_social ?? 'Cliente selecionado') : undefined
      }
      search={searchCustomers}
    />
  );
}
