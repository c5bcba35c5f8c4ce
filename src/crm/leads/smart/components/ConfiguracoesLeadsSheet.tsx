/*
 * Edits the weights of the lead score and the credit limit for clients in ALERTA. The form starts
 * from the stored settings combined with the usual ones, and saving is possible once the settings
 * have loaded and the four weights add up to 100. If a stored row exists, the save is narrowed to
 * what changed; otherwise the whole form is saved.
 */
import { closeWhenDone } from '@/kit/dialogs/closeWhenDone';
import type { DialogState } from '@/kit/dialogs/dialogState';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { ShareSlider } from '@/kit/fields/ShareSlider';
import { QueryState } from '@/kit/lists/QueryState';
import parts from '@/kit/look/parts.module.css';
import { useDialogForm } from '@/kit/records/useDialogForm';
import { useFreshStart } from '@/kit/records/useFreshStart';
import { changedColumns } from '@/shared/changedColumns';
import { loadedValues } from '@/shared/recordForm';
import { useCrmLeadsConfig, useSaveCrmLeadsConfig } from '../data/leads';
import { usualLeadsConfig } from '../rules/generation';
import styles from './leads.module.css';

/**
 * The name is also the key in the settings, used to read config and to write the change. A new
 * weight therefore needs its column and a place in the total below.
 */
const weights = [
  {
    name: 'peso_recencia',
    label: 'Recência',
    description: 'Quanto mais recente a última compra, maior a pontuação',
  },
  { name: 'peso_frequencia', label: 'Frequência', description: 'Quantidade de pedidos no último ano' },
  { name: 'peso_ticket', label: 'Ticket Médio', description: 'Valor médio das compras do cliente' },
  { name: 'peso_credito', label: 'Crédito', description: 'Situação de crédito e disponibilidade' },
] as const;

/**
 * Describes the fields for changedColumns. The four weights are named as belonging together
 * because they are valid only as a set: one saved without the others could break the sum of 100.
 */
const about = {
  fields: [...weights, { name: 'limite_alerta_percentual', label: 'Limite para ALERTA (%)' }],
  together: weights.map(({ name }) => name),
};

/** How the company scores its leads. */
export function ConfiguracoesLeadsSheet({ open, onOpenChange }: DialogState) {
  // Undefined data means not loaded yet and blocks saving. Loaded but empty data is allowed and
  // leads to saving the complete form.
  const stored = useFreshStart(useCrmLeadsConfig(), open);
  const { form: config, seen, change } = useDialogForm(open, loadedValues(usualLeadsConfig, stored.data));
  const save = useSaveCrmLeadsConfig();
  const { peso_recencia, peso_frequencia, peso_ticket, peso_credito, limite_alerta_percentual } = config;
  // Weights of 40, 30, 20 and 10 give 100 and may be saved; raising the first to 45 gives 105,
  // which turns the status red and disables the button until another one is lowered. The sliders
  // do not adjust each other.
  const total = peso_recencia + peso_frequencia + peso_ticket + peso_credito;
  const close = () => onOpenChange(false);

  // The comparison on saving runs against seen, the form's own baseline, and not against the
  // newest stored row.
  return (
    <FormDialog
      opened={open}
      onClose={close}
      title="Configurações de Leads"
      submitDisabled={stored.data === undefined || total !== 100}
      onSubmit={() =>
        closeWhenDone(save.mutateAsync(stored.data ? changedColumns(seen, config, about) : config), close)
      }
    >
      <p className={parts.quiet}>Configure os pesos do score e regras de crédito</p>
      <QueryState query={stored}>
        {() => (
          <>
            <section className={styles.group}>
              <h3>Pesos do Score</h3>
              <p className={parts.quiet}>A soma dos pesos deve ser igual a 100</p>
            </section>
            {weights.map(({ name, ...texts }) => (
              <ShareSlider
                key={name}
                {...texts}
                value={config[name]}
                onChange={(value) => change({ [name]: value })}
                format={String}
              />
            ))}
            <strong role="status" style={{ color: `var(--${total === 100 ? 'success' : 'danger'})` }}>
              Total: {total}/100{total !== 100 && ' (deve ser 100)'}
            </strong>
            <section className={styles.group}>
              <h3>Regras de Crédito</h3>
            </section>
            <ShareSlider
              label="Limite para ALERTA (%)"
              description="Para clientes com crédito em ALERTA, o valor sugerido será limitado a este percentual do crédito disponível"
              value={limite_alerta_percentual}
              onChange={(value) => change({ limite_alerta_percentual: value })}
            />
          </>
        )}
      </QueryState>
    </FormDialog>
  );
}
