/*
 * Reads and writes the playbooks of a company and the four kinds of parts that belong to them.
 * Queries list the tables they read and writes list the tables they change, under the same names,
 * so a new join or a wider write has to be added to its list too. The hooks for parts are thin
 * wrappers around one shared way to add and one to remove. Counting the ticks of an objection
 * stands apart as a plain function, to be called when the number is wanted.
 */
import { useTenantId } from '@/access/data/TenantProvider';
import { dataOrThrow, supabase } from '@/backend/client';
import { countAlong } from '@/backend/countAlong';
import { useQuery } from '@/backend/queries';
import { deleteRow, insertRow, updateRow } from '@/backend/rowWrites';
import type { Insert, Row, Update } from '@/backend/types';
import { useWrite } from '@/backend/useWrite';

export type Playbook = Row<'playbooks'>;

/** All of the company, newest first. */
export function usePlaybooks() {
  // The tenant may not be known yet; the query stays disabled until it is, and the cast to string
  // below leans on that.
  const tenantId = useTenantId();
  return useQuery({
    queryKey: ['playbooks', tenantId],
    reads: ['playbooks'],
    enabled: Boolean(tenantId),
    // The second order, by id, settles playbooks created at the same instant, so that they do not
    // swap places between two reads.
    queryFn: async () =>
      dataOrThrow(
        await supabase
          .from('playbooks')
          .select('*')
          .eq('tenant_id', tenantId as string)
          .order('created_at', { ascending: false })
          .order('id'),
      ),
  });
}

/** One playbook with all that belongs to it. */
export const usePlaybookDetail = (id: string | null | undefined) =>
  useQuery({
    queryKey: ['playbook-detail', id],
    reads: ['playbooks', 'playbook_etapas', 'playbook_scripts', 'playbook_objecoes', 'playbook_regras'],
    enabled: Boolean(id),
    // An id without a row gives null instead of an error, because of maybeSingle. The parts come
    // embedded under short names and without a stated order, so whoever shows the steps has to
    // sort them.
    queryFn: async () =>
      dataOrThrow(
        await supabase
          .from('playbooks')
          .select(
            '*, etapas:playbook_etapas(*), scripts:playbook_scripts(*), objecoes:playbook_objecoes(*), regras:playbook_regras(*)',
          )
          .eq('id', id as string)
          .maybeSingle(),
      ),
  });

/**
 * The loaded playbook with its parts; the cases of no data and no such row are taken out of the
 * type.
 */
export type PlaybookDetail = NonNullable<ReturnType<typeof usePlaybookDetail>['data']>;

export type NewPlaybook = Pick<Playbook, 'nome' | 'categoria' | 'prioridade'> & {
  objetivo?: string;
  descricao?: string;
};

export function useCreatePlaybook() {
  const tenantId = useTenantId();
  return useWrite({
    // The id comes from the caller, who therefore knows it before the row exists; parts get theirs
    // from ids() instead.
    write: async ({ id, ...playbook }: NewPlaybook & { id: string }) => {
      if (!tenantId) throw new Error('Empresa não identificada');
      // The id and tenant_id stand after the spread, so nothing in the form's values can replace
      // them.
      return insertRow('playbooks', { ...playbook, id, tenant_id: tenantId });
    },
    success: 'Playbook criado com sucesso',
    failure: 'Erro ao criar playbook',
    changes: ['playbooks'],
  });
}

export const useUpdatePlaybook = () =>
  useWrite({
    // The id is taken out of the columns: it picks the row and is not itself written.
    write: ({ id, ...columns }: Update<'playbooks'> & { id: string }) => updateRow('playbooks', id, columns),
    success: 'Playbook atualizado',
    failure: 'Erro ao atualizar playbook',
    changes: ['playbooks'],
  });

/**
 * Runs refer to a playbook by playbook_id, so lead_execucoes is listed as changed along with the
 * playbooks.
 */
export const useDeletePlaybook = () =>
  useWrite({
    write: (id: string) => deleteRow('playbooks', id),
    success: 'Playbook excluído',
    failure: 'Erro ao excluir playbook',
    changes: ['playbooks', 'lead_execucoes'],
  });

/**
 * The same four tables that usePlaybookDetail joins and lists; a further kind of part has to be
 * added in both places.
 */
type PartTable = 'playbook_etapas' | 'playbook_scripts' | 'playbook_objecoes' | 'playbook_regras';

/** Steps, scripts, objections and rules are added and deleted in one way. */
const useAdd = <Table extends PartTable>(table: Table) =>
  useWrite({
    // Callers are checked against the columns of their own table. The cast is needed inside, where
    // Table is still open and TypeScript cannot tell that the row with its id fits.
    write: (row: Omit<Insert<Table>, 'id'>, ids) => insertRow(table, { ...row, id: ids() } as never),
    failure: 'Erro ao adicionar',
    changes: [table],
  });
const useRemove = (table: PartTable) =>
  useWrite({ write: (id: string) => deleteRow(table, id), failure: 'Erro ao excluir', changes: [table] });

export const useCreatePlaybookEtapa = () => useAdd('playbook_etapas');
export const useDeletePlaybookEtapa = () => useRemove('playbook_etapas');
export const useCreatePlaybookScript = () => useAdd('playbook_scripts');
export const useDeletePlaybookScript = () => useRemove('playbook_scripts');
export const useCreatePlaybookObjecao = () => useAdd('playbook_objecoes');
export const useDeletePlaybookObjecao = () => useRemove('playbook_objecoes');
export const useCreatePlaybookRegra = () => useAdd('playbook_regras');
export const useDeletePlaybookRegra = () => useRemove('playbook_regras');

/** The report of objections counts what salespeople ticked in their talks. */
export const countTicksOfObjection = (id: string) =>
  countAlong([
    [
      supabase
        .from('lead_execucao_objecoes')
        .select('id', { count: 'exact', head: true })
        .eq('objecao_id', id),
      'marcação em venda guiada',
      'marcações em vendas guiadas',
    ],
  ]);
