import { useQuery } from '@tanstack/react-query';
import { dataOrThrow, supabase } from '@/backend/client';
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
    write: async ({ id, ...fields }: Campaign) => {
      const rows = supabase.from('campanhas_comerciais');
      const written = id === undefined ? rows.insert(fields) : rows.update(fields).eq('id', id);
      dataOrThrow(await written.select('id').single());
    },
    success: 'Campanha salva com sucesso',
    failure: 'Erro ao salvar campanha',
    refreshes,
  });

export const useDeleteCampanhaComercial = () =>
  useWrite({
    write: async (id: number) => {
      dataOrThrow(await supabase.from('campanhas_comerciais').delete().eq('id', id).select('id').single());
    },
    success: 'Campanha excluída',
    failure: 'Erro ao excluir',
    refreshes,
  });

export const useToggleCampanhaAtiva = () =>
  useWrite({
    write: async ({ id, ativo }: { id: number; ativo: boolean }) => {
      dataOrThrow(
        await supabase.from('campanhas_comerciais').update({ ativo }).eq('id', id).select('id').single(),
      );
    },
    failure: 'Erro ao alterar status',
    refreshes,
  });
