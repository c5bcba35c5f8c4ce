/*
 * Holds the vocabulary of lead generation: the modes, periods, limits and weights a user can
 * choose, the form they fill in and the shape of a proposed lead. A form starts from
 * generationDefaults, and generationRequest turns it, together with the stored weights and the
 * product list, into the body sent to the generator. Chosen groups and categories are resolved to
 * product ids on the way by targetProducts, while combos travel as their own ids. The functions
 * are pure and share only constants.
 */
import type { Row } from '@/backend/types';
import type { VendedorId } from '@/shared/ids';

export const leadPeriods = [30, 60, 90, 120, 180];
export const resultLimits = [50, 100, 200, 500, 1000];

export const generationModes = [
  { value: 'inativos', label: 'Clientes Inativos', description: 'Clientes sem compras no período' },
  {
    value: 'itens_alvo',
    label: 'Itens Alvo',
    description: 'Clientes que não compraram produtos específicos',
  },
  { value: 'automatico', label: 'Sugestões Automáticas', description: 'Baseado em RFM e coocorrência' },
];

export const leadAiPromptExamples = [
  'Clientes de SP que não compram há mais de 60 dias',
  'Clientes com ticket médio alto que estão diminuindo compras',
  'Clientes que compraram cervejas mas nunca compraram refrigerantes',
  'Melhores clientes da região sul para campanha de verão',
  'Clientes inativos com bom histórico de crédito',
  'Clientes que compraram poucos produtos diferentes',
];

export type LeadsConfig = Omit<Row<'crm_leads_config'>, 'id' | 'company_id'>;
/**
 * The four weights add up to 100 (30 + 20 + 20 + 30). Each stands in alone for a weight missing
 * from the stored configuration, so a partly filled row mixes stored and usual values.
 */
export const usualLeadsConfig: LeadsConfig = {
  peso_recencia: 30,
  peso_frequencia: 20,
  peso_ticket: 20,
  peso_credito: 30,
  limite_alerta_percentual: 30,
};

/**
 * Targets and hasTargets both derive from this list. A kind added here is counted by hasTargets at
 * once, and the compiler then asks for its empty list in generationDefaults, but generationRequest
 * has to be taught to send it.
 */
export const targetKinds = ['produtos', 'grupos', 'categorias', 'combos', 'combosGrupo'] as const;
export type TargetKind = (typeof targetKinds)[number];
export type Targets = Record<TargetKind, string[]>;

export type GenerationForm = {
  modo: string;
  periodo: number;
  targets: Targets;
  vendedor_id: VendedorId | null;
  uf: string;
  cidade: string;
  blocked: boolean;
  /**
   * Null, an emptied field, is sent as 0 and not as the usual 30.
   */
  alertPercent: number | null;
  limit: number;
};
export const generationDefaults: GenerationForm = {
  modo: 'inativos',
  periodo: 90,
  targets: { produtos: [], grupos: [], categorias: [], combos: [], combosGrupo: [] },
  vendedor_id: null,
  uf: '',
  cidade: '',
  blocked: false,
  alertPercent: 30,
  limit: 100,
};

export const hasTargets = (targets: Targets) => targetKinds.some((kind) => targets[kind].length > 0);

type Product = { id: string; grupo_id: string | null; categoria: string | null };

/** Everything chosen becomes products, each once: first those picked one by one. */
export const targetProducts = ({ produtos, grupos, categorias }: Targets, products: readonly Product[]) => [
  ...new Set([
    ...produtos,
    ...products.filter(({ grupo_id }) => grupo_id && grupos.includes(grupo_id)).map(({ id }) => id),
    ...products.filter(({ categoria }) => categoria && categorias.includes(categoria)).map(({ id }) => id),
  ]),
];

/** What the generator is asked. */
export function generationRequest(
  form: GenerationForm,
  config: Partial<LeadsConfig> | null | undefined,
  products: readonly Product[],
) {
  const { modo, targets, vendedor_id, uf, cidade } = form;
  // Targets stay in the form when the mode changes, so the mode decides here whether they are
  // sent. With "inativos" and a combo still chosen, the request carries no target at all.
  const isTargeted = modo === 'itens_alvo';
  // An empty combo list becomes undefined, and JSON then leaves its key out. The product list
  // differs: in the targeted mode it is sent even when empty.
  const filled = (ids: string[]) => (isTargeted && ids.length > 0 ? ids : undefined);
  const { limite_alerta_percentual: _, ...usual } = usualLeadsConfig;
  // `??` keeps a stored weight of 0, which `||` would replace: a peso_credito of 0 stays 0, and
  // only null or a missing one becomes 30.
  const weightOf = (name: keyof typeof usual) => config?.[name] ?? usual[name];
  return {
    modo,
    periodo_dias: form.periodo,
    itens_alvo: isTargeted ? targetProducts(targets, products) : undefined,
    combos_fixos_alvo: filled(targets.combos),
    combos_variaveis_alvo: filled(targets.combosGrupo),
    filtros: {
      vendedor_id: vendedor_id ?? undefined,
      cidade: cidade || undefined,
      uf: uf || undefined,
    },
    regras_credito: { incluir_bloqueados: form.blocked, limite_alerta_percentual: form.alertPercent ?? 0 },
    limite_resultados: form.limit,
    config: {
      peso_recencia: weightOf('peso_recencia'),
      peso_frequencia: weightOf('peso_frequencia'),
      peso_ticket: weightOf('peso_ticket'),
      peso_credito: weightOf('peso_credito'),
    },
  };
}

/** A lead as the generators propose it, before somebody keeps it. */
export type GeneratedLead = {
  cliente_id: string;
  cliente_nome: string;
  cliente_codigo: string;
  cliente_cidade: string | null;
  cliente_uf: string | null;
  score: number;
  score_explicacao: Record<string, number>;
  motivo: string;
  tipo: string;
  sugestoes_produtos: { nome: string; motivo: string }[];
  valor_sugerido: number;
  ultima_compra?: string | null;
  credito: { status_credito: string; disponivel: number };
};
