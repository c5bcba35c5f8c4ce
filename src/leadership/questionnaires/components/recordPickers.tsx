/*
 * Offers answer fields that pick a product, a seller or a customer from a searchable list. The
 * exported fields differ in the query they run and in how they name a row; the shared picker turns
 * a choice into an answer value. That value carries the id as text and the chosen row as JSON, and
 * clearing the field empties both.
 */
import { ActionIcon, Tooltip } from '@mantine/core';
import { IconShoppingCart } from '@tabler/icons-react';
import { Link } from 'react-router';
import { useProdutos } from '@/catalog/products/data/products';
import { useClientes } from '@/customers/portfolio/data/clientes';
import { customerNameOf } from '@/customers/rules/customerNameOf';
import parts from '@/kit/look/parts.module.css';
import { SelectField } from '@/kit/pickers/SelectField';
import type { QueryLike } from '@/shared/queryLike';
import { useOwnTeam } from '../data/ownTeam';
import type { AnswerFieldProps } from './answerFieldProps';

type Named = { id: string; codigo: string | null; nome: string };

/**
 * The row type is generic so that `nameOf` fits what `query` delivers; an `id` is all it must
 * have.
 */
type PickerProps<Row extends { id: string }> = AnswerFieldProps & {
  query: QueryLike<readonly Row[]>;
  nameOf: (row: Row) => string;
  placeholder: string;
  emptyText: string;
};

/** Keeps the id and, for the reports, the record as it was when it was chosen. */
function RecordPicker<Row extends { id: string; codigo?: string | null }>({
  question,
  value,
  onChange,
  disabled,
  query,
  nameOf,
  ...texts
}: PickerProps<Row>) {
  // Gives the field a label even while the list is loading or when the record is no longer in it.
  const kept = value.valor_json as Row | null | undefined;
  // An empty `valor_texto` is passed on as null, meaning nothing is chosen. On a change the row is
  // looked up in the loaded list: choosing "p1" keeps "p1" and its row, and clearing gives null
  // for both. Should the id not be found in the list, the id is still kept and only the JSON is
  // null.
  return (
    <SelectField
      {...texts}
      label={question.texto}
      hideLabel
      clearable={!disabled}
      disabled={disabled}
      query={query}
      toOption={(row) => ({ value: row.id, label: nameOf(row), description: row.codigo ?? undefined })}
      value={value.valor_texto || null}
      valueLabel={kept ? nameOf(kept) : undefined}
      onChange={(id) =>
        onChange({
          valor_texto: id,
          valor_json: id ? (query.data?.find((row) => row.id === id) ?? null) : null,
        })
      }
    />
  );
}

/**
 * For rows whose name is simply `nome`; customers need `customerNameOf` instead.
 */
const ownName = ({ nome }: Named) => nome;

/**
 * The query hook runs while this component renders, so the list is loaded only where such a
 * question is on screen.
 */
export const CampoProduto = (props: AnswerFieldProps) => (
  <RecordPicker
    {...props}
    query={useProdutos() as QueryLike<Named[]>}
    nameOf={ownName}
    placeholder="Buscar produto..."
    emptyText="Nenhum produto encontrado"
  />
);

export const CampoVendedor = (props: AnswerFieldProps) => (
  <RecordPicker
    {...props}
    query={useOwnTeam() as QueryLike<Named[]>}
    nameOf={ownName}
    placeholder="Buscar vendedor..."
    emptyText="Nenhum vendedor encontrado"
  />
);

/**
 * `minWidth: 0` lets the picker shrink below the width of a long customer name, which would
 * otherwise push the button out of the line.
 */
export function CampoCliente(props: AnswerFieldProps) {
  // The order link appears once a customer is chosen and passes the id on in the address. It does
  // not depend on `disabled`, so it also works when the answer can no longer be changed.
  const customerId = props.value.valor_texto;
  return (
    <div className={parts.line}>
      <div style={{ flex: 1, minWidth: 0 }}>
        <RecordPicker
          {...props}
          query={useClientes()}
          nameOf={customerNameOf}
          placeholder="Buscar cliente..."
          emptyText="Nenhum cliente encontrado"
        />
      </div>
      {customerId && (
        <Tooltip label="Digitar pedido">
          <ActionIcon
            component={Link}
            to={`/pedidos?cliente=${customerId}`}
            variant="default"
            size={44}
            aria-label="Digitar pedido"
          >
            <IconShoppingCart size={20} aria-hidden />
          </ActionIcon>
        </Tooltip>
      )}
    </div>
  );
}
