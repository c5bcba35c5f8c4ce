import { useQuery } from '@tanstack/react-query';
import { useMemo } from 'react';
import { dataOrThrow, supabase } from '@/backend/client';
import { useWrite } from '@/backend/useWrite';
import type { LoginId, VendedorId } from '@/shared/ids';
import { type Cargo, isLeaderCargo } from '../rules/cargos';
import {
  buildHierarchyTree,
  type HierarchyLink,
  type HierarchyNodeOf,
  wouldCloseCircle,
} from '../rules/hierarchyTree';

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
  useQuery({ queryKey: ['vendedores-com-cargo'], queryFn: fetchVendedoresComCargo });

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
  useQuery({ queryKey: ['hierarquia-comercial'], queryFn: fetchHierarquiaComercial });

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

/** Everybody below a salesperson, at every level. */
async function fetchSubordinados(superiorId: VendedorId): Promise<VendedorId[]> {
  const answer = await supabase.rpc('get_subordinados_todos', { p_superior_id: superiorId });
  return (dataOrThrow(answer) ?? []) as unknown as VendedorId[];
}

/** Whose data a salesperson sees: the own, and for a leader also the team's. A failed read fails the caller. */
export async function fetchTeamIds(me: { id: VendedorId; cargo: string | null }): Promise<VendedorId[]> {
  return isLeaderCargo(me.cargo) ? [me.id, ...(await fetchSubordinados(me.id))] : [me.id];
}

/** The links are dated in UTC, as the backend dates them. */
const todayInUtc = (now = new Date()) => now.toISOString().slice(0, 10);

async function refuseCircle(link: HierarchyLink) {
  const links = dataOrThrow(
    await supabase
      .from('hierarquia_comercial')
      .select('vendedor_id, superior_id')
      .eq('ativo', true)
      .order('id'),
  ) as unknown as HierarchyLink[];
  if (wouldCloseCircle(link, links)) {
    throw new Error('O superior escolhido já responde a este vendedor. Desfaça esse vínculo antes.');
  }
}

/** Brings the pair's earlier link back, or makes the first one. */
async function activateLink(link: HierarchyLink, tipoVinculo: string | null) {
  await refuseCircle(link);
  const { vendedor_id, superior_id } = link;
  const earlier = dataOrThrow(
    await supabase
      .from('hierarquia_comercial')
      .select('id')
      .eq('vendedor_id', vendedor_id)
      .eq('superior_id', superior_id)
      .maybeSingle(),
  ) as { id: string } | null;
  const written = earlier
    ? await supabase
        .from('hierarquia_comercial')
        .update({
          ativo: true,
          data_inicio: todayInUtc(),
          data_fim: null,
          ...(tipoVinculo ? { tipo_vinculo: tipoVinculo } : {}),
        })
        .eq('id', earlier.id)
        .select('id')
        .single()
    : await supabase
        .from('hierarquia_comercial')
        .insert({ vendedor_id, superior_id, tipo_vinculo: tipoVinculo ?? 'direto' } as never)
        .select('id')
        .single();
  dataOrThrow(written);
}

async function endLinks(vendedorId: VendedorId, superiorIds: readonly VendedorId[]) {
  if (superiorIds.length === 0) return;
  dataOrThrow(
    await supabase
      .from('hierarquia_comercial')
      .update({ ativo: false, data_fim: todayInUtc() })
      .eq('vendedor_id', vendedorId)
      .in('superior_id', [...superiorIds])
      .select('id'),
  );
}

type LinkInput = { vendedorId: VendedorId; superiorId: VendedorId; tipoVinculo?: string };

export const linkSuperior = ({ vendedorId, superiorId, tipoVinculo = 'direto' }: LinkInput) =>
  activateLink({ vendedor_id: vendedorId, superior_id: superiorId }, tipoVinculo);

const LINK_KEYS = ['hierarquia-comercial'];

export const useUpdateCargo = () =>
  useWrite({
    write: async ({ vendedorId, cargo }: { vendedorId: VendedorId; cargo: Cargo }) => {
      dataOrThrow(
        await supabase.from('vendedores').update({ cargo }).eq('id', vendedorId).select('id').single(),
      );
    },
    success: { title: 'Cargo atualizado', description: 'O cargo foi alterado com sucesso.' },
    failureTitle: 'Erro ao atualizar cargo',
    refreshes: ['vendedores-com-cargo'],
  });

export const useLinkSuperior = () =>
  useWrite({
    write: linkSuperior,
    success: { title: 'Vínculo criado', description: 'O subordinado foi vinculado ao superior com sucesso.' },
    failureTitle: 'Erro ao criar vínculo',
    refreshes: LINK_KEYS,
  });

export const useUnlinkSuperior = () =>
  useWrite({
    write: ({ vendedorId, superiorId }: { vendedorId: VendedorId; superiorId: VendedorId }) =>
      endLinks(vendedorId, [superiorId]),
    success: { title: 'Vínculo removido', description: 'O subordinado foi desvinculado do superior.' },
    failureTitle: 'Erro ao remover vínculo',
    refreshes: LINK_KEYS,
  });

type MoveInput = { vendedorId: VendedorId; novoSuperiorId: VendedorId; superioresAtuais: VendedorId[] };

export async function moveVendedor({ vendedorId, novoSuperiorId, superioresAtuais }: MoveInput) {
  // The new link first: if the second step fails the person has one superior too many, not none.
  await activateLink({ vendedor_id: vendedorId, superior_id: novoSuperiorId }, null);
  await endLinks(
    vendedorId,
    superioresAtuais.filter((id) => id !== novoSuperiorId),
  );
}

export const useMoveVendedor = () =>
  useWrite({
    write: moveVendedor,
    success: { title: 'Hierarquia atualizada', description: 'O vendedor foi movido para o novo superior.' },
    failureTitle: 'Erro ao mover vendedor',
    refreshes: LINK_KEYS,
  });

export const useMoveToTopLevel = () =>
  useWrite({
    write: async ({ vendedorId, superioresAtuais }: Omit<MoveInput, 'novoSuperiorId'>) => {
      if (superioresAtuais.length === 0) throw new Error('Este vendedor já está no primeiro nível');
      await endLinks(vendedorId, superioresAtuais);
    },
    success: { title: 'Hierarquia atualizada', description: 'O vendedor foi movido para o primeiro nível.' },
    failureTitle: 'Erro ao mover vendedor',
    refreshes: LINK_KEYS,
  });
