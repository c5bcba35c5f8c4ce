/*
 * Edits the suggestion engine settings of one customer type. The stored row and the usual settings
 * are combined into the starting values, useChanges tracks the edits on top of them, and both the
 * generic fields and the sliders report through the same `change`. Saving first looks for a
 * refused field, then settles the values, then sends either the full set or only the changes.
 */
import { Badge, Button, Text } from '@mantine/core';
import { goToRefusedField } from '@/kit/fields/refusedField';
import { ShareSlider } from '@/kit/fields/ShareSlider';
import { RecordFields } from '@/kit/records/RecordFields';
import { useChanges } from '@/kit/records/useChanges';
import { loadedValues, settledValues } from '@/shared/recordForm';
import { useSaveMixIdealConfig } from '../data/idealMixWrites';
import {
  type EngineSettings,
  engineFields,
  engineWeights,
  upSellFields,
  usualEngineSettings,
} from '../rules/idealMix';
import styles from './mixAdmin.module.css';

/**
 * The weights are named as one group because they are only valid by their common sum, not one by
 * one.
 */
const about = {
  fields: [...engineFields, ...upSellFields, ...engineWeights],
  together: engineWeights.map(({ name }) => name),
};

/**
 * Single settings may be missing or null, and so may the whole row; a null row makes the save send
 * the full set.
 */
type Stored = { [Name in keyof EngineSettings]?: EngineSettings[Name] | null } | null;

/** How products are suggested to one type of customer. */
export function IdealMixEngine({ typeId, stored }: { typeId: string; stored: Stored }) {
  const {
    values: settings,
    changes,
    changesOf,
    change,
    markSaved,
  } = useChanges(loadedValues(usualEngineSettings, stored));
  const save = useSaveMixIdealConfig();
  // Compared with exactly 100: at 95 the badge turns red, the warning appears and saving is
  // disabled.
  const sum = engineWeights.reduce((total, { name }) => total + settings[name], 0);
  // In mode 'regras' the sliders are hidden, so their sum must not block saving: the user could
  // not see what to correct.
  const areWeightsUsed = settings.modo !== 'regras';
  return (
    <div className={styles.form}>
      <RecordFields fields={engineFields} values={settings} onChange={change} />
      {areWeightsUsed && (
        <fieldset className={styles.entry}>
          <legend className={styles.line}>
            <strong>Pesos do Algoritmo</strong>
            <Badge color={sum === 100 ? 'green' : 'red'}>{sum}%</Badge>
            {sum !== 100 && <Badge color="red">Deve ser 100%</Badge>}
          </legend>
          {engineWeights.map(({ name, label }) => (
            <ShareSlider
              key={name}
              label={label}
              value={settings[name]}
              onChange={(weight) => change({ [name]: weight })}
            />
          ))}
        </fieldset>
      )}
      <fieldset className={styles.entry}>
        <legend>
          <strong>Configuração de Up-Sell</strong>
        </legend>
        <Text size="sm" c="dimmed">
          Configure como aumentar o volume de vendas sugerindo quantidades maiores baseadas no histórico do
          cliente
        </Text>
        <ShareSlider
          label="Percentual de Up-Sell"
          description="Aumento sugerido sobre a média de compra do cliente"
          max={50}
          value={settings.percentual_acrescimo_volume}
          onChange={(percentual_acrescimo_volume) => change({ percentual_acrescimo_volume })}
        />
        <RecordFields fields={upSellFields} values={settings} onChange={change} />
      </fieldset>
      <Button
        disabled={areWeightsUsed && sum !== 100}
        loading={save.isPending}
        onClick={({ currentTarget }) => {
          // Must come before the mutation, so that nothing is sent while a field is refused.
          if (goToRefusedField(currentTarget)) return;
          const settled = settledValues([...engineFields, ...upSellFields], settings);
          const sent = stored ? changesOf(settled, about) : settled;
          // `changes` is the value from the render in which the button was clicked, so edits made
          // while the request runs are not among those marked as saved.
          save.mutate({ tipo_cliente_id: typeId, ...sent }, { onSuccess: () => markSaved(changes) });
        }}
      >
        Salvar Configuração
      </Button>
    </div>
  );
}
