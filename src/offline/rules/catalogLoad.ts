/** Each phase uses what the one before it loaded: customers lead to price tables, those to prices and products. */
export const CATALOG_PHASES = [
  [
    'tabelas_preco',
    'condicoes_pagamento',
    'formas_pagamento',
    'filiais',
    'operacoes',
    'tipos_cliente',
    'grupos_produtos',
    'unidades_medida',
    'empresa_configuracoes',
    'configuracoes',
    'flex_settings',
    'flex_account',
    'flex_transaction',
    'desconto_maximo_vendedor',
    'desconto_maximo_uf_valor',
    'politicas_desconto',
    'combos',
    'combos_grupo',
    'combos_mix_bonus',
    'combo_visibilidade',
    'campanhas_comerciais',
    'boletos',
  ],
  ['precos_produto'],
  ['produtos', 'faixas_desconto', 'condicao_pag_tabela', 'condicao_forma'],
  ['produtos_unidades', 'impostos_produto'],
] as const;

/** The portfolio and its customers come before all phases: they decide what the rest has to hold. */
export type CatalogStep = 'clientes_vendedores' | 'clientes' | (typeof CATALOG_PHASES)[number][number];

export const CATALOG_STEPS: readonly CatalogStep[] = [
  'clientes_vendedores',
  'clientes',
  ...CATALOG_PHASES.flat(),
];

export type CatalogScope = 'todos' | 'carteira';

export type CatalogProgress = {
  step: CatalogStep;
  current: number;
  total: number;
  durationMs?: number;
  rows?: number;
};

export type SyncStepRecord = { step: string; durationMs: number; rows: number; ok: boolean; error?: string };

export type SyncReport = { startedAt: number; finishedAt: number; totalMs: number; steps: SyncStepRecord[] };

const NEEDED_BY_EVERY_ORDER: readonly CatalogStep[] = [
  'clientes',
  'produtos',
  'precos_produto',
  'condicoes_pagamento',
  'empresa_configuracoes',
];

/** Without all of these an order could be priced wrongly, so the last complete load stays in use. */
export const criticalSteps = (scope: CatalogScope): readonly CatalogStep[] =>
  scope === 'carteira' ? [...NEEDED_BY_EVERY_ORDER, 'clientes_vendedores'] : NEEDED_BY_EVERY_ORDER;

export const failedStepsOf = (report: Pick<SyncReport, 'steps'>) =>
  report.steps.filter((step) => !step.ok).map((step) => step.step);

export function loadStatus({ steps }: Pick<SyncReport, 'steps'>): 'success' | 'partial' | 'error' {
  const failed = steps.filter((step) => !step.ok).length;
  if (failed === 0) return 'success';
  return failed === steps.length ? 'error' : 'partial';
}

/** A slow line is not flooded and a fast one is used. */
export function parallelSteps(lastLatencyMs: number | null): number {
  if (lastLatencyMs === null) return 4;
  if (lastLatencyMs > 3000) return 3;
  return lastLatencyMs > 1500 ? 5 : 6;
}

export const progressPercent = (progress: Pick<CatalogProgress, 'current' | 'total'> | null) =>
  progress ? Math.round((progress.current / Math.max(progress.total, 1)) * 100) : 0;

export const progressText = (progress: CatalogProgress | null) =>
  progress ? `${progress.current}/${progress.total} — ${progress.step}` : 'Iniciando…';
