/*
 * Gives one strategic role to many products at once by updating their papel_estrategico.
 */
import { supabase } from '@/backend/client';
import { changeRows } from '@/backend/rowWrites';
import { useWrite } from '@/backend/useWrite';
import { fetchInChunks } from '@/shared/chunks';
import type { StrategicRole } from '../rules/strategicRoles';

export const useSetStrategicRole = () =>
  useWrite({
    write: async ({ ids, role }: { ids: readonly string[]; role: StrategicRole }) => {
      // The ids go out in parts, so a long selection does not end up in one huge id filter;
      // changeRows gets the size of its own part.
      await fetchInChunks(ids, (part) =>
        changeRows(
          supabase.from('produtos').update({ papel_estrategico: role }).in('id', part).select('id'),
          part.length,
        ),
      );
    },
    success: 'Classificação atualizada com sucesso',
    failure: 'Erro ao atualizar classificação',
    changes: ['produtos'],
  });
