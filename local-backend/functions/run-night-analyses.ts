/*
 * Runs the nightly work of at most one company per call, for the service role only. The database
 * hands out the turn; the company is then refreshed, and its switches choose which analyses run on
 * it, one after another.
 */
import type { EdgeFunction } from '../server/functionRoutes';
import { refreshCompany } from './shared/refreshCompany';

type Switches = {
  clusterizacao_ativa: boolean;
  eventos_ativos: boolean;
  forecast_ativo: boolean;
  acoes_automaticas: boolean;
};

/** Called by the server itself every few seconds: a new month of budgets at once, then one company a call, each once a night. */
const runNightAnalyses: EdgeFunction = async (_request, context) => {
  const { asService, claims } = context;
  if (claims.role !== 'service_role') return Response.json({ error: 'Acesso negado' }, { status: 403 });
  await asService('select private.begin_flex_month()');
  const [turn] = await asService<{ tenant: string | null }>('select private.begin_night() as tenant');
  if (!turn?.tenant) return Response.json({ companies: 0 });
  await refreshCompany(context, turn.tenant);
  // Without an active module there is no row, so the company is refreshed but not analysed, and
  // still counts as 1 in the answer.
  const [switches] = await asService<Switches>(
    'select * from intelligence_config where tenant_id = $1 and modulo_ativo',
    [turn.tenant],
  );
  // A switch that is off leaves a false entry, which the loop skips. With only clusterizacao_ativa
  // on, cluster_customers, apply_learning and generate_executive_snapshot run, in that order.
  const analyses = switches && [
    switches.clusterizacao_ativa && 'cluster_customers',
    switches.eventos_ativos && 'detect_sales_events',
    switches.forecast_ativo && 'generate_forecast',
    'apply_learning',
    switches.acoes_automaticas && 'generate_recommend_actions',
    'generate_executive_snapshot',
  ];
  for (const analysis of analyses ?? []) {
    // A function name cannot be a bound parameter, so it is written into the SQL; it comes only
    // from the fixed list above.
    if (analysis) await asService(`select private.${analysis}($1)`, [turn.tenant]);
  }
  return Response.json({ companies: 1 });
};
export default runNightAnalyses;
