/*
 * Writes pipeline stages and counts the open deals in one. The write hooks name both tables in
 * changes, since deals point to their stage through stage_id. A new stage needs the list already
 * read, because its position follows from the others.
 */
import { supabase } from '@/backend/client';
import { countAlong } from '@/backend/countAlong';
import { deleteRow, insertRow, updateRow } from '@/backend/rowWrites';
import { useWrite } from '@/backend/useWrite';
import { useCrmCompanyId, useCrmStages } from '../../../core/data/catalogs';

type Stage = { name: string; color: string };
const changes = ['crm_pipeline_stages', 'crm_opportunities'] as const;

export const stageWrites = {
  /** After all others. */
  useCreate() {
    const company_id = useCrmCompanyId();
    const stages = useCrmStages().data;
    return useWrite({
      write: (stage: Stage & { id: string }) => {
        // An unread list is not an empty one: taken as empty, it would give the new stage position
        // 0.
        if (!stages) throw new Error('Os estágios ainda não foram lidos');
        // Positions 0, 1 and 4 give 5, so gaps are not filled. Without any stage the -1 leads to
        // 0, where Math.max alone would give -Infinity.
        const position = Math.max(-1, ...stages.map((known) => known.position)) + 1;
        return insertRow('crm_pipeline_stages', { ...stage, company_id, position });
      },
      success: 'Estágio criado',
      failure: 'Erro ao salvar estágio',
      changes,
    });
  },
  useUpdate: () =>
    useWrite({
      write: ({ id, ...stage }: Partial<Stage> & { id: string }) =>
        updateRow('crm_pipeline_stages', id, stage),
      success: 'Estágio atualizado',
      failure: 'Erro ao salvar estágio',
      changes,
    }),
};

export const useDeleteStage = () =>
  useWrite({
    write: (id: string) => deleteRow('crm_pipeline_stages', id),
    success: 'Estágio removido',
    failure: 'Erro ao remover estágio',
    changes,
  });

/**
 * With head: true the count comes without the rows. Deals whose status is not open are left out.
 */
export const countDealsInStage = (id: string) =>
  countAlong([
    [
      supabase
        .from('crm_opportunities')
        .select('id', { count: 'exact', head: true })
        .eq('stage_id', id)
        .eq('status', 'open'),
      'oportunidade aberta',
      'oportunidades abertas',
    ],
  ]);
