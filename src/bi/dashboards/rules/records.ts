import type { Row } from '@/backend/types';

export type BiWidgetPosition = { x: number; y: number; w: number; h: number };

export type BiColumnSetting = {
  column: string;
  header: string;
  align: string;
  format: string;
  showTotal: boolean;
};

export type BiChartConfig = {
  valueColumn?: string;
  previousColumn?: string;
  previousLabel?: string;
  format?: string;
  prefix?: string;
  suffix?: string;
  label?: string;
  icon?: string;
  chartType?: string;
  xAxis?: string;
  yAxis?: string;
  columns?: BiColumnSetting[];
};

export type BiOptionItem = { label: string; value: string };
export type BiQueryOptions = { query: string; label_column: string; value_column: string };

export type BiDashboard = Row<'bi_dashboards'>;
export type BiWidgetRecord = Omit<Row<'bi_widgets'>, 'chart_config' | 'position'> & {
  chart_config: BiChartConfig | null;
  position: BiWidgetPosition;
};
export type BiDashboardParameter = Row<'bi_dashboard_parameters'>;

export const biWidgetKinds = [
  { value: 'kpi', label: 'KPI', description: 'Número grande com tendência' },
  { value: 'chart', label: 'Gráfico', description: 'Barras, linhas, pizza, área' },
  { value: 'table', label: 'Tabela', description: 'Dados em formato tabular' },
];

export const biChartKinds = [
  { value: 'bar', label: 'Barras' },
  { value: 'line', label: 'Linhas' },
  { value: 'pie', label: 'Pizza' },
  { value: 'area', label: 'Área' },
];

export const biParameterKinds = [
  { value: 'date', label: 'Data' },
  { value: 'daterange', label: 'Período' },
  { value: 'select', label: 'Seleção' },
  { value: 'number', label: 'Número' },
  { value: 'text', label: 'Texto' },
];

export const biViewerCargoOptions = [
  { value: 'vendedor', label: 'Vendedor' },
  { value: 'promotor', label: 'Promotor' },
  { value: 'supervisor', label: 'Supervisor' },
  { value: 'coordenador', label: 'Coordenador' },
  { value: 'gerente', label: 'Gerente' },
  { value: 'diretor', label: 'Diretor' },
];

export const isQueryParameterOptions = (options: unknown): options is BiQueryOptions =>
  typeof options === 'object' && options !== null && 'query' in options && 'label_column' in options;

/** The choices written by hand; a bare text names and is its own value. Without a value there is nothing to choose. */
export const storedChoices = (options: unknown): BiOptionItem[] =>
  (Array.isArray(options) ? options : [])
    .map((item) =>
      typeof item === 'string'
        ? { label: item, value: item }
        : { label: String(item?.label ?? ''), value: String(item?.value ?? '') },
    )
    .filter(({ value }) => value !== '');

/** How a parameter is called in SQL, and how a choice without a value of its own is stored. */
export const placeholderName = (typed: string) => typed.toLowerCase().replace(/\s+/g, '_');

/** What stands for a parameter in SQL; a period has its first and its last day. */
export const placeholdersOf = (name: string, type: string) =>
  type === 'daterange' ? [`{{${name}_start}}`, `{{${name}_end}}`] : [`{{${name}}}`];

/** A new widget lands below all others. */
export const bottomOf = (positions: readonly BiWidgetPosition[]) =>
  Math.max(0, ...positions.map(({ y, h }) => y + h));
