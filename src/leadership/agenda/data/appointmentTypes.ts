/*
 * Reads and writes behind the settings screen for appointment types: the types themselves, the
 * questionnaires that can be linked to them, and the texts for creating and updating.
 */
import { tableWrites } from '@/access/data/tableWrites';
import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';

/**
 * Has no filter on ativo, so a type that was switched off can still be found and switched on
 * again.
 */
export const useTiposCompromissoAdmin = () =>
  useQuery({
    queryKey: ['tipos-compromisso-admin'],
    reads: ['tipos_compromisso'],
    queryFn: async () =>
      dataOrThrow(await supabase.from('tipos_compromisso').select('*').order('descricao').order('id')),
  });

/**
 * Inactive questionnaires are left out; names that are equal keep a steady order through the id.
 */
export const useQuestionariosAtivos = () =>
  useQuery({
    queryKey: ['questionarios-ativos'],
    reads: ['questionarios'],
    queryFn: async () =>
      dataOrThrow(
        await supabase
          .from('questionarios')
          .select('id, nome, ativo')
          .eq('ativo', true)
          .order('nome')
          .order('id'),
      ),
  });

/** Never deleted: a type that is switched off stays on its appointments. */
export const appointmentTypeWrites = tableWrites('tipos_compromisso', {
  create: { success: 'Tipo de compromisso criado!', failure: 'Erro ao criar tipo de compromisso' },
  update: { success: 'Tipo de compromisso atualizado!', failure: 'Erro ao atualizar tipo de compromisso' },
  remove: { success: '', failure: '' },
});
