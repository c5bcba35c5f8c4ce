/*
 * Offers the customer type and the terms that orders start from: price table, payment condition
 * and payment method, plus whether the customer is bound to its table. Each catalog read is turned
 * into a list of choices by the same helper, which looks at the id now in the form. The components
 * keep no state of their own; a choice goes straight to the form through change.
 */
import { useTiposClienteAtivos } from '@/catalog/data/customerTypes';
import { useCondicoesPagamento, useFormasPagamento } from '@/catalog/payment/data/paymentTerms';
import { useTabelasPreco } from '@/catalog/prices/data/priceTables';
import type { ClienteForm } from '@/customers/rules/clienteInput';
import { SelectField } from '@/kit/pickers/SelectField';
import { RecordFields } from '@/kit/records/RecordFields';
import type { QueryLike } from '@/shared/queryLike';

import type { LookupProps } from './ClienteLookups';

/**
 * Covers catalogs of two shapes. A row with descricao is labelled by it; otherwise code and name
 * are joined, so codigo "T1" and nome "Varejo" give "T1 - Varejo". An ativo of null counts as
 * active, as only false hides a row.
 */
type Described = { id: string; descricao?: string; codigo?: string; nome?: string; ativo: boolean | null };
/**
 * Until data has arrived the list of options is empty; the read itself goes along as query.
 */
type Read = QueryLike<readonly Described[]>;

/** The active ones, and the one that the customer has, though it may be out of use. */
const choiceOf = (read: Read, chosen: string | null) => ({
  kind: 'choice' as const,
  clearable: true,
  options: (read.data ?? [])
    .filter(({ id, ativo }) => ativo !== false || id === chosen)
    .map(({ id, descricao, codigo, nome }) => ({ value: id, label: descricao ?? `${codigo} - ${nome}` })),
  query: read,
});

export function CustomerType({ form, change }: LookupProps) {
  const types = useTiposClienteAtivos();
  return (
    <RecordFields
      values={form}
      onChange={change}
      fields={[
        {
          name: 'tipo_cliente_id',
          label: 'Tipo de Cliente',
          placeholder: 'Selecione o tipo',
          ...choiceOf(types, form.tipo_cliente_id),
        },
      ]}
    />
  );
}

/**
 * Ties the texts that a select works with to the three stored states. False and null must stay
 * apart: "nao" gives false, which ?? lets through, while a cleared select matches no entry and
 * ends as null, the same as "padrao".
 */
const restrictions = [
  { value: 'padrao', label: 'Usar padrão global', stored: null },
  { value: 'sim', label: 'Sim, restringir', stored: true },
  { value: 'nao', label: 'Não, liberar todas', stored: false },
];

/** What an order for this customer begins with. */
export function CommercialTerms({ form, change }: LookupProps) {
  // The chosen id comes from the form, not from the saved customer: an inactive term drops out of
  // the list as soon as another one is picked.
  const tables = useTabelasPreco();
  const conditions = useCondicoesPagamento();
  const methods = useFormasPagamento();
  return (
    <>
      <RecordFields<ClienteForm>
        values={form}
        onChange={change}
        fields={[
          {
            name: 'tabela_preco_id',
            label: 'Tabela de Preço',
            placeholder: 'Selecione a tabela de preço',
            ...choiceOf(tables, form.tabela_preco_id),
          },
        ]}
      />
      <SelectField
        label="Restringir à tabela vinculada"
        description="Sobrescreve a configuração global. Deixe vazio para usar o padrão."
        options={restrictions}
        value={restrictions.find(({ stored }) => stored === form.restringir_tabela_preco)?.value ?? null}
        onChange={(chosen) =>
          change({
            restringir_tabela_preco: restrictions.find(({ value }) => value === chosen)?.stored ?? null,
          })
        }
      />
      <RecordFields<ClienteForm>
        values={form}
        onChange={change}
        fields={[
          {
            name: 'condicao_pagamento_id',
            label: 'Condição de Pagamento',
            half: true,
            ...choiceOf(conditions, form.condicao_pagamento_id),
          },
          {
            name: 'forma_pagamento_id',
            label: 'Forma de Pagamento',
            half: true,
            ...choiceOf(methods, form.forma_pagamento_id),
          },
        ]}
      />
    </>
  );
}
