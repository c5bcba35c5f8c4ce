import { dataOrThrow, supabase } from '@/backend/client';
import { useWrite } from '@/backend/useWrite';
import { fetchInChunks } from '@/shared/chunks';
import type { StrategicRole } from '../rules/strategicRoles';

export const useSetStrategicRole = () =>
  useWrite({
    write: async ({ ids, role }: { ids: readonly string[]; role: StrategicRole }) => {
      const changed = await fetchInChunks(ids, async (part) =>
        dataOrThrow(
          await supabase.from('produtos').update({ papel_estrategico: role }).in('id', part).select('id'),
        ),
      );
      if (changed.length < ids.length) throw new Error('Nem todos os produtos puderam ser alterados');
    },
    success: 'Classificação atualizada com sucesso',
    failure: 'Erro ao atualizar classificação',
    changes: ['produtos'],
  });
