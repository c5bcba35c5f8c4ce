/*
 * Reads, saves and deletes plans with their stops. A plan without `seen` is written straight away;
 * an edited one carries in `seen` what its editor opened with, and `saveRoteiro` gives
 * `saveOverNewest` the ways to read, merge and write it. The merge compares three states: `seen`,
 * `mine` and `now`. Salesperson and stops are settled first, because they decide whether the
 * measured distance may stay, then the name and the start date.
 */
import { dataOrNone, dataOrThrow, supabase } from '@/backend/client';
import { overNewestLines, overNewestRecord } from '@/backend/overNewest';
import { useQuery } from '@/backend/queries';
import { deleteRow } from '@/backend/rowWrites';
import { saveOverNewest } from '@/backend/saveOverNewest';
import { useWrite } from '@/backend/useWrite';
import { keepsOwnVersion } from '@/shared/bothChanged';
import type { DayKey } from '@/shared/dates';
import type { VendedorId } from '@/shared/ids';
import { isSameValue } from '@/shared/mergeChanges';
import { countOf } from '@/shared/text';
import type { DiaRoteiro } from '@/visits/rules/schedule';
import { customerLines, itemsToSave, selectionsOfItems, stopsOfLines } from '../rules/selections';

/**
 * Naming the foreign key tells the API which relation between the two tables to follow.
 */
const PLAN = '*, vendedor:vendedores!roteiros_vendedor_id_fkey (id, nome)';

async function fetchRoteiros() {
  const [plans, clientes] = await Promise.all([
    supabase.from('roteiros').select(PLAN).order('created_at', { ascending: false }).order('id'),
    supabase.rpc('contar_clientes_por_roteiro'),
  ]);
  // The counts come as a map from plan id to number; a plan without an entry is shown with 0.
  const planned = dataOrThrow(clientes) as Record<string, number>;
  return dataOrThrow(plans).map((plan) => ({ ...plan, roteirizados: planned[plan.id] ?? 0 }));
}

export type RoteiroListado = Awaited<ReturnType<typeof fetchRoteiros>>[number];

/** The company's plans, the newest first. */
export const useRoteiros = () =>
  useQuery({
    queryKey: ['roteirizacao'],
    reads: ['roteiros', 'roteiro_itens', 'vendedores', 'contar_clientes_por_roteiro'],
    queryFn: fetchRoteiros,
  });

async function fetchRoteiro(id: string) {
  // Rows inside another one come without pages: what is missing of a long plan would be lost when it is saved.
  const [plan, itens] = await Promise.all([
    supabase.from('roteiros').select(PLAN).eq('id', id).maybeSingle(),
    supabase
      .from('roteiro_itens')
      .select('id, cliente_id, dia_semana, ordem_sequencia')
      .eq('roteiro_id', id)
      .order('ordem_sequencia')
      .order('id'),
  ]);
  // No row gives null and not an error, so a deleted plan can be told from a failed request. The
  // result for its stops is then not looked at.
  const found = dataOrThrow(plan);
  return found ? { ...found, itens: dataOrThrow(itens) } : null;
}

export type RoteiroComItens = NonNullable<Awaited<ReturnType<typeof fetchRoteiro>>>;

/** One plan with its stops; null where it was deleted. */
export const useRoteiro = (id: string | undefined) =>
  useQuery({
    queryKey: ['roteirizacao', id],
    reads: ['roteiros', 'roteiro_itens', 'vendedores'],
    enabled: id !== undefined,
    queryFn: () => fetchRoteiro(id as string),
  });

/**
 * The part of a plan that is compared as one: whose it is and which stops it has, in their order.
 */
type PlanContent = {
  vendedor_id: VendedorId;
  itens: { cliente_id: string; dia_semana: DiaRoteiro }[];
};

export type RoteiroToSave = {
  /** A stored plan as it was when its editor was opened. */
  seen?: PlanContent & { nome: string; data_inicio: DayKey | null };
  roteiro: {
    id: string;
    nome: string;
    vendedor_id: VendedorId;
    data_inicio: DayKey;
    /**
     * Null where the route has not been measured for these stops.
     */
    distancia_total_km: number | null;
    tempo_estimado_minutos: number | null;
  };
  itens: PlanContent['itens'];
  /**
   * Customers listed here get these visiting days together with the plan; the others keep theirs.
   */
  dias: { cliente_id: string; dias_atendimento: string[] }[];
};

const fields = [
  { name: 'nome', label: 'Nome do roteiro' },
  { name: 'data_inicio', label: 'Data de início' },
];

/**
 * Handed to the line merge as a callback, so a name is only read when the merge asks for it.
 */
const nameOfCliente = async ({ clienteId }: { clienteId: string }) =>
  dataOrNone(await supabase.from('clientes').select('razao_social').eq('id', clienteId).maybeSingle())
    ?.razao_social;

/** Two salespeople's stops can't be mixed: where the plan has changed hands, whose stops it has is one decision. */
async function stopsOverNewest(seen: PlanContent, mine: PlanContent, now: PlanContent): Promise<PlanContent> {
  const isSame = (one: PlanContent, other: PlanContent) =>
    one.vendedor_id === other.vendedor_id && isSameValue(one.itens, other.itens);
  // Whoever changed nothing gives way. If mine is still what was seen, the newest state stands,
  // and if only mine differs, mine does. The steps below are for changes on both sides.
  if (isSame(mine, seen)) return now;
  if (isSame(now, seen)) return mine;
  // With one salesperson in all three states, the stops can be merged customer by customer.
  if (seen.vendedor_id === mine.vendedor_id && seen.vendedor_id === now.vendedor_id) {
    const lines = await overNewestLines(
      customerLines(seen.itens),
      customerLines(mine.itens),
      customerLines(now.itens),
      ({ clienteId }) => clienteId,
      nameOfCliente,
    );
    return { ...now, itens: stopsOfLines(lines) };
  }
  // Both sides have changed and the salesperson is not the same throughout. The user sees only the
  // number of visits on each side, say 5 against 7, and takes one side whole.
  const visits = ({ itens }: PlanContent) => countOf(itens.length, 'visita', 'visitas');
  const question = { label: 'Vendedor e clientes do roteiro', mine: visits(mine), theirs: visits(now) };
  return (await keepsOwnVersion([question])) ? mine : now;
}

/**
 * A stored plan may lack a start date, which `RoteiroToSave` demands; this type fits both.
 */
type Plan = Pick<RoteiroToSave, 'itens'> & {
  roteiro: Omit<RoteiroToSave['roteiro'], 'data_inicio'> & { data_inicio: DayKey | null };
};

/** The plan as it is by now; `null` where somebody has deleted it or its salesperson. */
async function fetchPlan(id: string): Promise<Plan | null> {
  const stored = await fetchRoteiro(id);
  if (!stored?.vendedor_id) return null;
  const { nome, vendedor_id, data_inicio, distancia_total_km, tempo_estimado_minutos } = stored;
  // Stored stops carry ids and positions of their own. Going through the selections gives them the
  // form that a save takes, so that they can be compared with the editor's.
  return {
    roteiro: { id, nome, vendedor_id, data_inicio, distancia_total_km, tempo_estimado_minutos },
    itens: itemsToSave(selectionsOfItems(stored.itens)),
  };
}

async function planOverNewest(seen: Plan | null, mine: Plan, now: Plan | null): Promise<Plan> {
  // Without an earlier state, or with the plan gone by now, there is nothing to merge with, and
  // mine is taken whole.
  if (!seen || !now) return mine;
  const contentOf = ({ roteiro, itens }: Plan) => ({ vendedor_id: roteiro.vendedor_id, itens });
  const { vendedor_id, itens } = await stopsOverNewest(contentOf(seen), contentOf(mine), contentOf(now));
  const headOf = ({ roteiro: { nome, data_inicio } }: Plan) => ({ nome, data_inicio });
  // Distance and time were measured for the editor's stops. If the merge brings in a stop from
  // somebody else, they describe another route and become null; if only the name was changed
  // elsewhere, they stay.
  const isMeasured = isSameValue(itens, mine.itens);
  return {
    roteiro: {
      id: mine.roteiro.id,
      ...(await overNewestRecord(headOf(seen), headOf(mine), headOf(now), { fields })),
      vendedor_id,
      distancia_total_km: isMeasured ? mine.roteiro.distancia_total_km : null,
      tempo_estimado_minutos: isMeasured ? mine.roteiro.tempo_estimado_minutos : null,
    },
    itens,
  };
}

/**
 * Without a version `p_versao` is undefined and is left out of the JSON that is sent.
 */
const writePlan = ({ roteiro, itens }: Plan, dias: RoteiroToSave['dias'], p_versao?: string) =>
  supabase.rpc('salvar_roteiro', { p_roteiro: roteiro, p_itens: itens, p_dias: dias, p_versao });

export async function saveRoteiro({ dias, seen, ...mine }: RoteiroToSave) {
  if (!seen) {
    dataOrThrow(await writePlan(mine, dias));
    return;
  }
  // `seen` has no id, distance or time, so these are filled in from `mine`. `head` is spread last
  // to put the earlier name, salesperson and date over the new ones.
  const { itens, ...head } = seen;
  await saveOverNewest<Plan | null, unknown>({
    rows: { table: 'roteiro_itens', column: 'roteiro_id', owner: mine.roteiro.id },
    seen: { roteiro: { ...mine.roteiro, ...head }, itens },
    mine,
    read: () => fetchPlan(mine.roteiro.id),
    // The type allows null because `fetchPlan` may answer it; falling back to `mine` keeps the
    // plan being saved in its place.
    merge: (before, plan, now) => planOverNewest(before, plan ?? mine, now),
    // `dias` goes along as the editor gave it, whatever the merge has made of the stops.
    write: (plan, version) => writePlan(plan ?? mine, dias, version),
  });
}

export const useSaveRoteiro = () =>
  useWrite({
    write: saveRoteiro,
    success: 'Roteiro salvo com sucesso!',
    failure: 'Erro ao salvar roteiro',
    changes: ['salvar_roteiro'],
  });

export const useDeleteRoteiro = () =>
  useWrite({
    // Its stops go with it.
    write: (id: string) => deleteRow('roteiros', id),
    success: 'Roteiro excluído com sucesso!',
    failure: 'Erro ao excluir roteiro',
    changes: ['roteiros', 'roteiro_itens'],
  });
