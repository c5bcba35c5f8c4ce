/*
 * Shows one machine learning model as a card where its operating mode and numeric parameters can
 * be changed. The card loads the models, picks the row of its kind and gives it to the settings
 * form, which keeps slider changes as a draft until a save. Both the mode buttons and the save
 * button go through the same mutation and, on success, tell the draft which changes are now
 * stored. A kind without a row yet is treated as switched off, with default parameters, and its
 * first save sends the full values instead of only the changes.
 */
import { Button, Slider, Tooltip } from '@mantine/core';
import { IconInfoCircle } from '@tabler/icons-react';
import { type ReactNode, useId } from 'react';
import type { Row } from '@/backend/types';
import { FactList } from '@/kit/lists/FactList';
import { QueryState } from '@/kit/lists/QueryState';
import parts from '@/kit/look/parts.module.css';
import { StatusPill } from '@/kit/marks/StatusPill';
import { Section } from '@/kit/page/Section';
import { useChanges } from '@/kit/records/useChanges';
import { changedColumns } from '@/shared/changedColumns';
import { formatDateTime } from '@/shared/dates';
import { type ModelKind, useMlModels, useMlTrainingRuns, useSaveMlModel } from '../data/mlModels';
import { formatRatioPercent } from '../rules/mlBaseline';

/**
 * The id is what gets stored in modo, button and text serve the settings form, and label and tone
 * serve the badge. That is why 'off' reads Off on its button and Desligado on the badge. The array
 * order is the order of the buttons.
 */
const modes = [
  { id: 'off', button: 'Off', label: 'Desligado', tone: 'neutral', text: 'ignora ML.' },
  {
    id: 'shadow',
    button: 'Shadow',
    label: 'Shadow',
    tone: 'warning',
    text: 'prediz e loga sem alterar comportamento.',
  },
  { id: 'ativo', button: 'Ativo', label: 'Ativo', tone: 'success', text: 'aplica predição.' },
];

function MlModeBadge({ modo }: { modo: string }) {
  // A stored mode that is not in the list shows under its raw name in the neutral tone, so the
  // badge never comes out blank for lack of an entry.
  const { label, tone } = modes.find(({ id }) => id === modo) ?? { label: modo, tone: 'neutral' };
  return <StatusPill size="sm" label={label} tone={tone} />;
}

/**
 * Statuses not listed here give undefined at run time, despite the declared type, and the place of
 * use turns that into 'neutral'.
 */
const runTones: Record<string, string> = { sucesso: 'success', erro: 'danger' };

/**
 * Tells changesOf which columns the sliders edit. The mode is left out because it is not part of
 * the draft.
 */
const about = {
  fields: [
    { name: 'threshold', label: 'Threshold' },
    { name: 'peso_ml', label: 'Peso do ML na ordenação' },
  ],
};

type Props = { tipo: ModelKind; titulo: string; descricao: string };

/** Nothing can be set before the stored values are there. */
export function MlModelCard({ tipo, titulo, descricao }: Props) {
  const models = useMlModels();
  // Undefined both while loading and when no row has this kind. The badge tells the two apart by
  // testing models.data: no badge at first, then Desligado.
  const model = models.data?.find((row) => row.tipo === tipo);
  // The key changes from undefined to the new id once a first save has created the row, so the
  // form mounts again and its draft starts from the stored values.
  return (
    <Section
      title={titulo}
      description={descricao}
      actions={models.data && <MlModeBadge modo={model?.modo ?? 'off'} />}
    >
      <QueryState query={models}>
        {() => <ModelSettings key={model?.id} tipo={tipo} model={model} />}
      </QueryState>
    </Section>
  );
}

/**
 * A mode button saves at once and takes unsaved slider changes along, whereas Salvar parâmetros
 * sends the parameters without a mode.
 */
function ModelSettings({ tipo, model }: { tipo: ModelKind; model: Row<'ml_models'> | undefined }) {
  // The ?? keeps a stored 0 and fills in only for a missing row or a null column. The weight is in
  // the draft for every kind, even where its slider is hidden, so a first save stores 0.5 for it.
  const { values, changes, changesOf, change, markSaved } = useChanges({
    threshold: model?.threshold ?? 0.6,
    peso_ml: model?.peso_ml ?? 0.5,
  });
  const runs = useMlTrainingRuns(tipo);
  const save = useSaveMlModel();
  // Taken as the latest run, so the hook must give the newest first.
  const lastRun = runs.data?.[0];
  return (
    <>
      <div>
        <p>Modo de operação</p>
        <Button.Group>
          {modes.map(({ id, button }) => {
            // Compares with the stored row, not with a local choice, so the highlight moves only
            // once the model data has changed.
            const isCurrent = id === (model?.modo ?? 'off');
            return (
              <Button
                key={id}
                variant={isCurrent ? 'filled' : 'default'}
                aria-pressed={isCurrent}
                disabled={save.isPending}
                onClick={() =>
                  // The first save of a model holds all of it.
                  save.mutate(
                    {
                      tipo,
                      ...(model
                        ? { ...changesOf(values, about), ...changedColumns(model, { modo: id }) }
                        : { ...values, modo: id }),
                    },
                    { onSuccess: () => markSaved(changes) },
                  )
                }
              >
                {button}
              </Button>
            );
          })}
        </Button.Group>
        <p className={parts.quiet}>
          {modes.map(({ id, button, text }) => (
            <span key={id}>
              <b>{button}:</b> {text}{' '}
            </span>
          ))}
        </p>
      </div>
      <RatioSlider
        label="Threshold"
        value={values.threshold}
        onChange={(threshold) => change({ threshold })}
      />
      {tipo === 'aceite' && (
        <RatioSlider
          label="Peso do ML na ordenação"
          value={values.peso_ml}
          onChange={(peso_ml) => change({ peso_ml })}
          help="score_final = score_heuristica × (1 − peso) + prob_ml × peso"
        />
      )}
      <Button
        variant="default"
        loading={save.isPending}
        onClick={() =>
          save.mutate(
            { tipo, ...(model ? changesOf(values, about) : values) },
            { onSuccess: () => markSaved(changes) },
          )
        }
      >
        Salvar parâmetros
      </Button>
      <FactList
        facts={[
          ['Versão ativa', model?.versao ?? '—'],
          ['Último treino', formatDateTime(model?.treinado_em) || 'Nunca'],
          [
            'Último run',
            lastRun && (
              <StatusPill size="sm" label={lastRun.status} tone={runTones[lastRun.status] ?? 'neutral'} />
            ),
          ],
        ]}
      />
    </>
  );
}

/**
 * Values are ratios from 0 to 1, not percentages.
 */
type SliderProps = { label: string; value: number; onChange: (value: number) => void; help?: ReactNode };

/**
 * Steps of 0.05 from 0 to 1 give 21 positions. The slider's own floating label is turned off
 * because the value already stands above it as a percentage.
 */
function RatioSlider({ label, value, onChange, help }: SliderProps) {
  // Links the thumb to the visible label for screen readers. It has to be generated, since one
  // card can hold two of these sliders.
  const id = useId();
  return (
    <div>
      <div className={parts.line} data-spread>
        <span>
          <span id={id}>{label}</span>{' '}
          {help && (
            <Tooltip label={help} multiline maw={300} events={{ hover: true, focus: true, touch: true }}>
              <IconInfoCircle size={16} role="img" aria-label={`Sobre ${label}`} tabIndex={0} />
            </Tooltip>
          )}
        </span>
        <strong>{formatRatioPercent(value)}</strong>
      </div>
      <Slider
        thumbProps={{ 'aria-labelledby': id }}
        min={0}
        max={1}
        step={0.05}
        size="lg"
        thumbSize={24}
        my="sm"
        label={null}
        value={value}
        onChange={onChange}
      />
    </div>
  );
}
