/*
 * Shows the saved quantity tiers of a policy as editable rows, with one more row for typing a new
 * tier. A saved number is written as soon as its field reports it, while the new row lives in
 * local state until it is added. The tiers are read from the shared policies query and not copied
 * into state, so that query stays the only source of what is saved. The surrounding form is told
 * whether the new row holds anything, so it can hold back its own save.
 */
import { ActionIcon, Stack, Text } from '@mantine/core';
import { IconPlus, IconTrash } from '@tabler/icons-react';
import { type ComponentType, useState } from 'react';
import { DecimalField, type DecimalFieldProps } from '@/kit/fields/DecimalField';
import { PercentField } from '@/kit/fields/PercentField';
import { goToRefusedField } from '@/kit/fields/refusedField';
import { SavedNumberField } from '@/kit/fields/SavedNumberField';
import { newId } from '@/shared/ids';
import {
  useCreateFaixaDesconto,
  useDeleteFaixaDesconto,
  usePoliticasDesconto,
  useUpdateFaixaDesconto,
} from '../data/policies';
import { tiersInOrder } from '../rules/volumePolicy';
import styles from './FaixasDescontoEditor.module.css';

/**
 * Defined outside the component so its identity stays the same; a component created during render
 * would be remounted each time and the input would lose focus. The digit limit comes before the
 * spread, so passed props can override it.
 */
const QuantityField = (props: DecimalFieldProps) => <DecimalField maxDigits={3} {...props} />;

type Column = {
  name: 'quantidade_minima' | 'quantidade_maxima' | 'percentual_desconto';
  title: string;
  placeholder?: string;
  field: ComponentType<DecimalFieldProps>;
  min?: number;
  /**
   * Set for the upper quantity alone. Left empty, a tier has no upper limit, which saved rows show
   * as ∞.
   */
  canBeEmpty?: boolean;
};

const columns: Column[] = [
  { name: 'quantidade_minima', title: 'De (Qtd)', placeholder: 'Min', field: QuantityField, min: 1 },
  {
    name: 'quantidade_maxima',
    title: 'Até (Qtd)',
    placeholder: 'Máx (opcional)',
    field: QuantityField,
    min: 0,
    canBeEmpty: true,
  },
  { name: 'percentual_desconto', title: 'Desconto %', field: PercentField },
];

/**
 * The numbers are nullable because the row is still being typed, but the id exists from the start.
 * A retry after a failed add therefore sends the same id again.
 */
type NewTier = { id: string } & Record<Column['name'], number | null>;

const emptyTier = (): NewTier => ({
  id: newId(),
  quantidade_minima: null,
  quantidade_maxima: null,
  percentual_desconto: null,
});

type Props = {
  politicaId: string;
  /** Whether a new tier is typed that has not been added. */
  onTypedChange?: (isTyped: boolean) => void;
};

/** The quantity tiers of one policy; each change is saved by itself. */
export function FaixasDescontoEditor({ politicaId, onTypedChange }: Props) {
  const { data: policies = [] } = usePoliticasDesconto();
  // Until the policies have loaded, or if this one is not among them, the list is simply empty.
  const tiers = tiersInOrder(policies.find((policy) => policy.id === politicaId)?.faixas_desconto ?? []);
  // The function itself is passed, so an id isn't generated again on each render.
  const [added, setAdded] = useState(emptyTier);
  const create = useCreateFaixaDesconto();
  const update = useUpdateFaixaDesconto();
  const remove = useDeleteFaixaDesconto();
  const { quantidade_minima, percentual_desconto } = added;
  // Compared with null and not by truthiness, so a discount of 0 counts as filled in. The upper
  // quantity may stay empty.
  const isComplete = quantidade_minima !== null && percentual_desconto !== null;

  // Reports from the next value, since the state variable still holds the old one until the next
  // render. Clearing the last filled field reports false again.
  function changeAdded(next: NewTier) {
    setAdded(next);
    onTypedChange?.(columns.some(({ name }) => next[name] !== null));
  }

  // Reached both by the button and by Enter in a field. The button is disabled while the row is
  // incomplete, but Enter is not, so the checks are repeated here; the pending check keeps a
  // second Enter from inserting the tier twice.
  function add({ currentTarget }: { currentTarget: Element }) {
    if (!isComplete || create.isPending || goToRefusedField(currentTarget)) return;
    // On its way it no longer keeps the dialog from closing; its notice tells a failure.
    onTypedChange?.(false);
    // The two numbers are repeated after the spread because the completeness check narrows these
    // constants to numbers, while the same fields inside the state object stay nullable. Success
    // starts an empty row with a new id; failure keeps the typed values and reports them as
    // unsaved again.
    create.mutate(
      { ...added, politica_id: politicaId, quantidade_minima, percentual_desconto },
      { onSuccess: () => changeAdded(emptyTier()), onError: () => onTypedChange?.(true) },
    );
  }

  return (
    <Stack gap="xs">
      <div className={`${styles.row} ${styles.head}`}>
        {columns.map((column) => (
          <span key={column.name}>{column.title}</span>
        ))}
      </div>
      {tiers.map((tier) => (
        <div key={tier.id} className={styles.row}>
          {columns.map(({ name, title, field, min, canBeEmpty }) => (
            <SavedNumberField
              key={name}
              aria-label={title}
              field={field}
              min={min}
              canBeEmpty={canBeEmpty}
              placeholder={canBeEmpty ? '∞' : undefined}
              stored={tier[name]}
              onSave={(value) => update.mutateAsync({ id: tier.id, [name]: value })}
            />
          ))}
          <ActionIcon
            aria-label={`Excluir faixa a partir de ${tier.quantidade_minima}`}
            disabled={remove.isPending}
            onClick={() => remove.mutate(tier.id)}
          >
            <IconTrash size={19} aria-hidden />
          </ActionIcon>
        </div>
      ))}
      <div className={`${styles.row} ${styles.new}`}>
        {columns.map(({ name, title, placeholder, field: Field, min }) => (
          <Field
            key={name}
            aria-label={`${title} da nova faixa`}
            placeholder={placeholder}
            min={min}
            value={added[name]}
            onChange={(value) => changeAdded({ ...added, [name]: value })}
            onKeyDown={(event) => {
              if (event.key !== 'Enter') return;
              // The policy around it has its own button.
              event.preventDefault();
              add(event);
            }}
          />
        ))}
        <ActionIcon
          variant="filled"
          color="accent"
          aria-label="Adicionar faixa"
          disabled={!isComplete}
          loading={create.isPending}
          onClick={add}
        >
          <IconPlus size={19} aria-hidden />
        </ActionIcon>
      </div>
      {tiers.length === 0 && (
        <Text size="sm" c="dimmed">
          Adicione faixas de desconto usando a linha acima
        </Text>
      )}
    </Stack>
  );
}
