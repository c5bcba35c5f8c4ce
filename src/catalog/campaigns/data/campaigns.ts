import { useQuery } from '@tanstack/react-query';
import { dataOrThrow, supabase } from '@/backend/client';
import { deleteRow, updateRow } from '@/backend/rowWrites';
import { useWrite } from '@/backend/useWrite';
import type { Campaign } from '../rules/campaign';

export const useCampanhasComerciais = () =>
  useQuery({
    queryKey: ['campanhas-comerciais'],
    queryFn: async () => dataOrThrow(await supabase.from('campanhas_comerciais').select('*').order('id')),
  });

const refreshes = ['campanhas-comerciais'];

export const useSaveCampanhaComercial = () =>
  useWrite({
    write: async ({ id, ...fields }: Campaign) =>
      id === undefined
        ? dataOrThrow(await supabase.from('campanhas_comerciais').insert(fields).select().single())
        : updateRow('campanhas_comerciais', id, fields),
    success: 'Campanha salva com sucesso',
    failure: 'Erro ao salvar campanha',
    refreshes,
  });

export const useDeleteCampanhaComercial = () =>
  useWrite({
    write: (id: number) => deleteRow('campanhas_comerciais', id),
    success: 'Campanha excluída',
    failure: 'Erro ao excluir',
    refreshes,
  });

export const useToggleCampanhaAtiva = () =>
  useWrite({
    write: ({ id, ativo }: { id: number; ativo: boolean }) =>
      updateRow('campanhas_comerciais', id, { ativo }),
    failure: 'Erro ao alterar status',
    refreshes,
  });
