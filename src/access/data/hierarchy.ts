import { useMemo } from 'react';
import { dataOrThrow, supabase } from '@/backend/client';
import { queryOptions, useQuery } from '@/backend/queries';
import { queryClient } from '@/offline/queries/queryClient';
import type { LoginId, VendedorId } from '@/shared/ids';
import { isLeaderCargo } from '../rules/cargos';
import { buildHierarchyTree, type HierarchyLink, type HierarchyNodeOf } from '../rules/hierarchyTree';

export type VendedorComCargo = {
  id: VendedorId;
  user_id: LoginId | null;
  codigo: string;
  nome: string;
  email: string | null;
  cargo: string | null;
  ativo: boolean | null;
  superior_imediato_id: VendedorId | null;
};

/** A row of `hierarquia_comercial`: who answers to whom. A link is ended, never deleted. */
type VinculoComercial = HierarchyLink & {
  id: string;
  tipo_vinculo: string | null;
  ativo: boolean;
  data_inicio: string | null;
  data_fim: string | null;
  vendedor: VendedorComCargo | null;
  superior: VendedorComCargo | null;
};

export type HierarchyNode = HierarchyNodeOf<VendedorComCargo>;

const PERSON_COLUMNS = 'id, user_id, codigo, nome, email, cargo, ativo, superior_imediato_id';

async function fetchVendedoresComCargo(): Promise<VendedorComCargo[]> {
  const rows = dataOrThrow(
    await supabase.from('vendedores').select(PERSON_COLUMNS).order('nome').order('id'),
  );
  return rows as unknown as VendedorComCargo[];
}

export const useVendedoresComCargo = () =>
  useQuery({ queryKey: ['vendedores-com-cargo'], reads: ['vendedores'], queryFn: fetchVendedoresComCargo });

async function fetchHierarquiaComercial(): Promise<VinculoComercial[]> {
  const rows = dataOrThrow(
    await supabase
      .from('hierarquia_comercial')
      .select(
        `*, vendedor:vendedores!hierarquia_comercial_vendedor_id_fkey (${PERSON_COLUMNS}), superior:vendedores!hierarquia_comercial_superior_id_fkey (${PERSON_COLUMNS})`,
      )
      .eq('ativo', true)
      .order('id'),
  );
  return rows as unknown as VinculoComercial[];
}

/** The active links, each with both people. */
export const useHierarquiaComercial = () =>
  useQuery({
    queryKey: ['hierarquia-comercial'],
    reads: ['hierarquia_comercial', 'vendedores'],
    queryFn: fetchHierarquiaComercial,
  });

/** Built from the two lists above; how it stands is told by the one that is still missing. */
export function useArvoreHierarquica() {
  const people = useVendedoresComCargo();
  const links = useHierarquiaComercial();
  const data = useMemo(
    (): HierarchyNode[] | undefined =>
      people.data && links.data && buildHierarchyTree(people.data, links.data),
    [people.data, links.data],
  );
  const { isError, error, isFetching, fetchStatus, dataUpdatedAt, refetch } = people.data ? links : people;
  return { data, isError, error, isFetching, fetchStatus, dataUpdatedAt, refetch };
}

/** Several parts of a page ask for the same team within a moment. */
const TEAM_FRESH_MS = 10_000;

const subordinadosQuery = (superiorId: VendedorId) =>
  queryOptions({
    queryKey: ['subordinados', superiorId],
    reads: ['get_subordinados_todos'],
    staleTime: TEAM_FRESH_MS,
    // Those who ask try again.
    retry: false,
    queryFn: async () => {
      const answer = await supabase.rpc('get_subordinados_todos', { p_superior_id: superiorId });
      return (dataOrThrow(answer) ?? []) as unknown as VendedorId[];
    },
  });

/** Everybody below a salesperson, at every level. */
export const fetchSubordinados = (superiorId: VendedorId) =>
  queryClient.fetchQuery(subordinadosQuery(superiorId));

/** Whose data a salesperson sees: the own, and for a leader also the team's. A failed read fails the caller. */
export async function fetchTeamIds(me: { id: VendedorId; cargo: string | null }): Promise<VendedorId[]> {
  return isLeaderCargo(me.cargo) ? [me.id, ...(await fetchSubordinados(me.id))] : [me.id];
}
