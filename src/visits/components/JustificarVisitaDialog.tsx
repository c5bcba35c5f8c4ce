/*
 * Closes a visit with a reason, either because it was not made or because nothing was sold. The
 * chosen `kind` selects an entry of `kinds`, which settles the reasons offered, the status and the
 * column the reason goes to. Opening clears the form and asks for a position; the reason is
 * required, while the position is added only if it has arrived by the time of submitting.
 */
import { Radio, Stack, Textarea } from '@mantine/core';
import { useEffect, useState } from 'react';
import { closeWhenDone } from '@/kit/dialogs/closeWhenDone';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { useOnOpen } from '@/kit/dialogs/useOnOpen';
import { SelectField } from '@/kit/pickers/SelectField';
import { useUpdateRoteiroVisita } from '../data/roteiroWrites';
import { motivosVisitaNaoRealizada, motivosVisitaSemVenda, type VisitaRoteiro } from '../rules/visita';
import { PositionPanel, usePositionFix } from './PositionPanel';
import styles from './visits.module.css';

type Props = { roteiro: VisitaRoteiro | null; open: boolean; onOpenChange: (open: boolean) => void };

/**
 * The radios, the list of reasons and `submit` read from here, so a further kind needs all four
 * entries. `as const` keeps statuses and columns as literal types.
 */
const kinds = {
  nao_visita: {
    label: 'Não visitei o cliente',
    status: 'nao_realizada',
    column: 'motivo_nao_visita',
    reasons: motivosVisitaNaoRealizada,
  },
  sem_venda: {
    label: 'Visitei mas não vendi',
    status: 'venda_sem_sucesso',
    column: 'motivo_sem_venda',
    reasons: motivosVisitaSemVenda,
  },
} as const;
type Kind = keyof typeof kinds;

/**
 * The casts widen the types, as `reason` would otherwise admit only null.
 */
const NOTHING = { kind: 'nao_visita' as Kind, reason: null as string | null, note: '' };

/** Closes a visit that was not made, or ended without a sale. */
export function JustificarVisitaDialog({ roteiro, open, onOpenChange }: Props) {
  const [{ kind, reason, note }, setValues] = useState(NOTHING);
  const fix = usePositionFix();
  const update = useUpdateRoteiroVisita();
  useOnOpen(open, () => setValues(NOTHING));
  // Taken out because `fix` is a new object on each render. With `fix` as a dependency, asking
  // would change the state, and that would run the effect and ask again; `ask` itself stays the
  // same function.
  const { ask } = fix;
  useEffect(() => {
    if (open) ask();
  }, [open, ask]);
  const close = () => onOpenChange(false);

  function submit() {
    if (!roteiro || !reason) return;
    const { status, column } = kinds[kind];
    // For `sem_venda` with reason R this gives status 'venda_sem_sucesso' and `motivo_sem_venda:
    // R`. An empty note and a null position spread to nothing, so their columns are left out
    // instead of being sent empty.
    const outcome = {
      id: roteiro.id,
      status,
      [column]: reason,
      ...(note && { observacoes: note }),
      ...fix.position,
    };
    return closeWhenDone(update.mutateAsync(outcome), close);
  }

  // Changing the kind clears the reason, because each kind has its own list; a reason kept from
  // the other list would land in the wrong column.
  return (
    <FormDialog
      opened={open}
      onClose={close}
      title="Justificar Visita"
      submitLabel={update.isPending ? 'Salvando...' : 'Salvar'}
      submitDisabled={reason === null}
      onSubmit={submit}
    >
      <strong className={styles.who}>{roteiro?.cliente_nome}</strong>
      <PositionPanel {...fix} />
      <Radio.Group
        label="Tipo de Justificativa"
        value={kind}
        onChange={(next) => setValues((before) => ({ ...before, kind: next as Kind, reason: null }))}
      >
        <Stack gap="sm" mt="xs">
          {Object.entries(kinds).map(([value, { label }]) => (
            <Radio key={value} value={value} label={label} />
          ))}
        </Stack>
      </Radio.Group>
      <SelectField
        label="Motivo"
        required
        placeholder="Selecione o motivo"
        options={kinds[kind].reasons.map((text) => ({ value: text, label: text }))}
        value={reason}
        onChange={(next) => setValues((before) => ({ ...before, reason: next }))}
      />
      <Textarea
        label="Observações"
        placeholder="Detalhes adicionais..."
        rows={3}
        value={note}
        onChange={(event) => {
          // Read before the state update: the updater may run after the event is handled, when
          // `currentTarget` is null again.
          const text = event.currentTarget.value;
          setValues((before) => ({ ...before, note: text }));
        }}
      />
    </FormDialog>
  );
}
