/*
 * Edits the three weights that make up the IQV and lets them be saved only when they total exactly
 * 100. Stored weights, or the usual ones where none is stored, are the base on which useChanges
 * tracks the edits.
 */
import { Button, Text } from '@mantine/core';
import { type EmpresaConfig, useSaveEmpresaConfig } from '@/access/data/companySettings';
import { ShareSlider } from '@/kit/fields/ShareSlider';
import { Section } from '@/kit/page/Section';
import { useChanges } from '@/kit/records/useChanges';
import { notice } from '@/shared/notices';
import styles from './mixAdmin.module.css';

/**
 * The usual weights add up to 40 + 30 + 30 = 100, so a company without a configuration starts with
 * a total that can be saved.
 */
const weightFields = [
  { name: 'iqv_peso_mix', label: 'Mix de Produtos', usual: 40 },
  { name: 'iqv_peso_ticket', label: 'Ticket Médio', usual: 30 },
  { name: 'iqv_peso_margem', label: 'Margem', usual: 30 },
] as const;

const about = { fields: weightFields, together: weightFields.map(({ name }) => name) };

type Weights = Record<(typeof weightFields)[number]['name'], number>;

/** What the seller quality index is made of. */
export function IqvWeights({ config }: { config: EmpresaConfig | null }) {
  const save = useSaveEmpresaConfig();
  // The fallback works per weight, and a stored 0 is kept. With 50 stored for the mix and the
  // other two null, the total is 50 + 30 + 30 = 110, and saving stays disabled until the user
  // adjusts it.
  const stored = Object.fromEntries(
    weightFields.map(({ name, usual }) => [name, config?.[name] ?? usual]),
  ) as Weights;
  const { values: weights, changes, changesOf, change, markSaved } = useChanges(stored);
  const total = Object.values(weights).reduce((sum, weight) => sum + weight, 0);
  return (
    <Section title="Pesos do IQV" description="Configure os pesos para o Índice de Qualidade de Venda">
      <div className={styles.form}>
        {weightFields.map(({ name, label }) => (
          <ShareSlider
            key={name}
            label={label}
            value={weights[name]}
            onChange={(weight) => change({ [name]: weight })}
          />
        ))}
        <div className={styles.ends} data-ruled>
          <Text fw={600} c={total === 100 ? 'green' : 'red'} role="status">
            Total: {total}%
          </Text>
          <Button
            disabled={total !== 100}
            loading={save.isPending}
            onClick={() =>
              save.mutate(config ? changesOf(weights, about) : weights, {
                // Only the changes captured at the click are marked as saved.
                onSuccess: () => {
                  markSaved(changes);
                  notice.success('Pesos do IQV salvos');
                },
              })
            }
          >
            Salvar Pesos
          </Button>
        </div>
      </div>
    </Section>
  );
}
