/*
 * Offers the display settings that fit a widget's kind and prepares them for storing. The form
 * keeps no state: controls read from `config` and report just the changed keys, which the parent
 * must merge into the rest. Two plain functions work on the same settings, one dropping references
 * to columns that are gone, the other keeping only what a kind uses. The button groups for
 * choosing a kind live here as well.
 */
import { ActionIcon, Group, Stack, TextInput, Tooltip } from '@mantine/core';
import { SelectField } from '@/kit/pickers/SelectField';
import { type BiChartConfig, type BiWidgetRecord, biChartKinds } from '../rules/records';
import { BiTableColumnsEditor } from './BiTableColumnsEditor';
import styles from './dialogs.module.css';
import { kpiIconOptions } from './kpiIconOptions';

const kpiFormats = [
  { value: 'number', label: 'Número' },
  { value: 'currency', label: 'Moeda (R$)' },
  { value: 'percent', label: 'Porcentagem' },
];

type Props = {
  type: BiWidgetRecord['type'];
  columns: readonly string[];
  config: BiChartConfig;
  /**
   * Receives a partial set of changes, not the whole config; replacing the config with it would
   * lose the other settings.
   */
  onChange: (changes: BiChartConfig) => void;
};

/** How the columns of a result are shown, by the widget's kind. */
export function WidgetSettings({ type, columns, config, onChange }: Props) {
  // Column names serve as both value and label, so the settings refer to columns by name.
  const options = columns.map((value) => ({ value, label: value }));
  // Builds the select for one column setting. An empty stored name is shown as no choice, and
  // clearing the field reports undefined under that key.
  const pick = (
    label: string,
    key: 'valueColumn' | 'previousColumn' | 'xAxis' | 'yAxis',
    clearable = false,
  ) => (
    <SelectField
      label={label}
      options={options}
      placeholder={clearable ? 'Nenhuma' : 'Selecione'}
      clearable={clearable}
      value={config[key] || null}
      onChange={(column) => onChange({ [key]: column ?? undefined })}
    />
  );
  // Here the editor returns the complete column list, which is wrapped as a change of the single
  // key `columns`.
  if (type === 'table')
    return (
      <BiTableColumnsEditor
        columns={columns}
        config={config.columns ?? []}
        onChange={(settings) => onChange({ columns: settings })}
      />
    );
  if (type === 'chart')
    return (
      <div className={styles.pair}>
        {pick('Eixo X (Categorias)', 'xAxis')}
        {pick('Eixo Y (Valores)', 'yAxis')}
      </div>
    );
  // Reached by any kind other than table or chart, so an unknown kind gets the KPI settings too.
  return (
    <Stack gap="sm">
      <div>
        <span className={styles.caption}>Ícone</span>
        <Group gap={6}>
          {kpiIconOptions.map(({ id, label, icon: Icon }) => {
            // No icon is stored as undefined but offered as the option `none`; the two are
            // translated here and again in the click handler.
            const isChosen = (config.icon ?? 'none') === id;
            return (
              <Tooltip key={id} label={label}>
                <ActionIcon
                  aria-label={label}
                  aria-pressed={isChosen}
                  variant={isChosen ? 'filled' : 'default'}
                  onClick={() => onChange({ icon: id === 'none' ? undefined : id })}
                >
                  {Icon ? <Icon size={18} aria-hidden /> : '–'}
                </ActionIcon>
              </Tooltip>
            );
          })}
        </Group>
      </div>
      <div className={styles.pair}>
        {pick('Coluna de Valor', 'valueColumn')}
        {pick('Coluna de Comparação (opcional)', 'previousColumn', true)}
      </div>
      <SelectField
        label="Formato"
        options={kpiFormats}
        value={config.format ?? 'number'}
        onChange={(format) => onChange({ format: format ?? 'number' })}
      />
      <div className={styles.pair}>
        <TextInput
          label="Prefixo"
          placeholder="Ex: R$"
          value={config.prefix ?? ''}
          onChange={(event) => onChange({ prefix: event.currentTarget.value })}
        />
        <TextInput
          label="Sufixo"
          placeholder="Ex: un"
          value={config.suffix ?? ''}
          onChange={(event) => onChange({ suffix: event.currentTarget.value })}
        />
      </div>
    </Stack>
  );
}

/**
 * Kinds are plain strings here, so the buttons serve widget kinds and chart kinds alike.
 */
type KindsProps = { value: string; onChange: (kind: string) => void };

export const ChartKinds = ({ value, onChange }: KindsProps) => (
  <KindButtons label="Tipo de Gráfico" kinds={biChartKinds} value={value} onChange={onChange} />
);

/** A few kinds, all in sight, one chosen. */
export const KindButtons = ({
  label,
  kinds,
  value,
  onChange,
}: KindsProps & {
  label: string;
  /**
   * The description is optional, and a kind without one shows its label alone.
   */
  kinds: readonly { value: string; label: string; description?: string }[];
}) => (
  // biome-ignore lint/a11y/useSemanticElements: buttons with their caption, no fields
  <div role="group" aria-label={label}>
    <span className={styles.caption}>{label}</span>
    <div className={styles.kinds}>
      {kinds.map((kind) => (
        <button
          key={kind.value}
          type="button"
          aria-pressed={kind.value === value}
          onClick={() => onChange(kind.value)}
        >
          <strong>{kind.label}</strong>
          {kind.description && <span>{kind.description}</span>}
        </button>
      ))}
    </div>
  </div>
);

/** The settings without columns that the query no longer has. Without a result nothing is known of them. */
export function withoutLost(config: BiChartConfig, columns: readonly string[]): BiChartConfig {
  // An empty list would otherwise wipe each column choice before the query has even been run.
  if (columns.length === 0) return config;
  // Gives back the name if the result has that column, else undefined. With columns `mes` and
  // `total`, an X axis of `mes` stays and a Y axis of `valor` is dropped.
  const kept = (name?: string) => (name && columns.includes(name) ? name : undefined);
  return {
    ...config,
    xAxis: kept(config.xAxis),
    yAxis: kept(config.yAxis),
    valueColumn: kept(config.valueColumn),
    previousColumn: kept(config.previousColumn),
    columns: config.columns?.filter(({ column }) => columns.includes(column)),
  };
}

/** The settings that belong to the kind; what another kind left behind is not stored. */
export function configFor(type: string, name: string, config: BiChartConfig): BiChartConfig {
  // Naming the KPI keys one by one keeps axes, chart type and table columns out of the result
  // below.
  const { valueColumn, previousColumn, previousLabel, format, prefix, suffix, icon } = config;
  if (type === 'table') return { columns: config.columns ?? [] };
  // Unchosen axes are stored as empty strings, so whoever reads them must treat an empty name as
  // not chosen.
  if (type === 'chart')
    return { chartType: config.chartType ?? 'bar', xAxis: config.xAxis ?? '', yAxis: config.yAxis ?? '' };
  // Any remaining kind is stored as a KPI, with the widget's name as its label. Value column,
  // comparison and icon may stay undefined, while format, prefix and suffix get defaults.
  return {
    valueColumn,
    previousColumn,
    previousLabel,
    format: format ?? 'number',
    prefix: prefix ?? '',
    suffix: suffix ?? '',
    label: name,
    icon,
  };
}
