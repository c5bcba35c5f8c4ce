/*
 * Reads and writes volume discount policies and their quantity tiers. There are two reads: all
 * policies for administration, and those in force today for pricing, which can also come from rows
 * saved on the device. The calculator is built on the second and answers from loaded policies,
 * without a request per order line. Policies and tiers live in separate tables and are written
 * separately, but both reads bring them together.
 */
import { useCallback } from 'react';
import { supabase } from '@/backend/client';
import { fetchAllPages } from '@/backend/network';
import { useQuery } from '@/backend/queries';
import { deleteRow, insertRow, updateRow } from '@/backend/rowWrites';
import { useWrite } from '@/backend/useWrite';
import { useOnlineStatus } from '@/offline/connection/useOnlineStatus';
import { fetchOrReadSaved } from '@/offline/queries/fetchOrReadSaved';
import { readCatalogTable } from '@/offline/store/catalogRows';
import { brazilianToday, isAtivoNaData } from '@/shared/validity';
import {
  calcPoliticaDesconto,
  type DiscountPolicy,
  type DiscountTier,
  NO_POLICY,
  type PolicyQuestion,
} from '../rules/volumePolicy';

type Target = { id: string; nome: string; codigo: string };

export type PolicyWithTargets = DiscountPolicy & {
  produto?: Target | null;
  grupo?: Target | null;
  cliente?: { id: string; razao_social: string; codigo: string } | null;
};

/**
 * Used by both server reads, so they return the same shape. The names before the colons become the
 * property names of the joined rows.
 */
const COLUMNS = `*, produto:produtos(id, nome, codigo), grupo:grupos_produtos(id, nome, codigo),
  cliente:clientes(id, razao_social, codigo), faixas_desconto(*)`;

export const usePoliticasDesconto = () =>
  useQuery({
    queryKey: ['politicas-desconto'],
    reads: ['faixas_desconto', 'politicas_desconto', 'produtos', 'grupos_produtos', 'clientes'],
    // Highest priority first, then by name; the id settles ties, so that no row is repeated or
    // skipped between pages.
    queryFn: () =>
      fetchAllPages<PolicyWithTargets>((first, last) =>
        supabase
          .from('politicas_desconto')
          .select(COLUMNS)
          .order('prioridade', { ascending: false })
          .order('nome')
          .order('id')
          .range(first, last),
      ),
  });

/**
 * The counterpart of the server read for saved rows: the same day decides what is in force, and
 * higher priority comes first. A missing priority counts as 0, so 5, null and 2 come out as 5, 2,
 * null. Sorting in place is harmless to the rows read, because the filter has already made a new
 * array.
 */
async function savedActivePolicies(today: string): Promise<PolicyWithTargets[]> {
  const rows = await readCatalogTable<PolicyWithTargets>('politicas_desconto');
  return rows
    .filter((policy) => isAtivoNaData(policy, today))
    .sort((a, b) => (b.prioridade ?? 0) - (a.prioridade ?? 0));
}

/**
 * Both end dates are included: a policy running from the 1st to the 10th is still returned on the
 * 10th. A policy lacking either date is not returned, since a comparison with null doesn't match.
 */
const fetchActivePolicies = (today: string) =>
  fetchAllPages<PolicyWithTargets>((first, last) =>
    supabase
      .from('politicas_desconto')
      .select(COLUMNS)
      .eq('ativo', true)
      .lte('data_inicio', today)
      .gte('data_fim', today)
      .order('prioridade', { ascending: false })
      .order('id')
      .range(first, last),
  );

export function usePoliticasDescontoAtivas() {
  const { isOnline } = useOnlineStatus();
  const today = brazilianToday();
  // The day is part of the key, so a render after midnight asks for a new result and doesn't reuse
  // yesterday's. The online state is part of it too, which keeps results from the two states
  // apart.
  return useQuery({
    queryKey: ['politicas-desconto-ativas', today, isOnline],
    reads: ['faixas_desconto', 'politicas_desconto', 'produtos', 'grupos_produtos', 'clientes'],
    queryFn: () =>
      fetchOrReadSaved(
        () => fetchActivePolicies(today),
        () => savedActivePolicies(today),
      ),
    staleTime: 5 * 60_000,
  });
}

/**
 * A constant, because a new empty array on each render would give the calculator a new identity
 * each time.
 */
const NONE: DiscountPolicy[] = [];

/** Volume discounts for order lines, answered at once from the policies in force today. */
export function usePoliticaDescontoCalculator() {
  const { data: politicas = NONE, isLoading } = usePoliticasDescontoAtivas();
  // While the policies load, the answer is "no policy" and not an error. The function changes when
  // the policies or the loading state do, so effects and memos that depend on it run again with
  // the right data.
  const calcularDesconto = useCallback(
    (question: PolicyQuestion) => (isLoading ? NO_POLICY : calcPoliticaDesconto(politicas, question)),
    [politicas, isLoading],
  );
  return { calcularDesconto, isLoading, politicas };
}

/**
 * The columns of the policy's own row. Tiers are left out because they have their own table and
 * writes.
 */
export type PolicyFields = Omit<DiscountPolicy, 'id' | 'faixas_desconto'>;

export const useCreatePoliticaDesconto = () =>
  useWrite({
    // The id comes from the caller, which lets the form go on to add tiers under it without
    // reading the new row back.
    write: (policy: PolicyFields & { id: string }) => insertRow('politicas_desconto', policy),
    success: 'Política de desconto criada com sucesso!',
    failure: 'Erro ao criar política de desconto',
    changes: ['politicas_desconto'],
  });

export const useUpdatePoliticaDesconto = () =>
  useWrite({
    write: ({ id, ...fields }: { id: string } & Partial<PolicyFields>) =>
      updateRow('politicas_desconto', id, fields),
    success: 'Política atualizada com sucesso!',
    failure: 'Erro ao atualizar política',
    changes: ['politicas_desconto'],
  });

export const useDeletePoliticaDesconto = () =>
  useWrite({
    write: (id: string) => deleteRow('politicas_desconto', id),
    success: 'Política excluída com sucesso!',
    failure: 'Erro ao excluir política',
    changes: ['politicas_desconto'],
  });

export const useCreateFaixaDesconto = () =>
  useWrite({
    // The tier carries its policy's id, so the policy must be stored before this runs.
    write: (tier: DiscountTier) => insertRow('faixas_desconto', tier),
    success: 'Faixa de desconto adicionada!',
    failure: 'Erro ao adicionar faixa de desconto',
    changes: ['faixas_desconto'],
  });

/**
 * Has no success text, unlike the other tier writes: each number in a row is saved by itself.
 */
export const useUpdateFaixaDesconto = () =>
  useWrite({
    // A partial change is enough, so saving one number leaves the tier's other columns as they
    // are.
    write: ({ id, ...fields }: { id: string } & Partial<Omit<DiscountTier, 'id'>>) =>
      updateRow('faixas_desconto', id, fields),
    failure: 'Erro ao atualizar faixa de desconto',
    changes: ['faixas_desconto'],
  });

export const useDeleteFaixaDesconto = () =>
  useWrite({
    write: (id: string) => deleteRow('faixas_desconto', id),
    success: 'Faixa de desconto removida!',
    failure: 'Erro ao remover faixa de desconto',
    changes: ['faixas_desconto'],
  });
