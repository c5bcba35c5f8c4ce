import { supabase } from '@/backend/client';
import { fetchAllPages } from '@/backend/network';
import { useQuery } from '@/backend/queries';
import { useWrite } from '@/backend/useWrite';
import { notice } from '@/shared/notices';
import {
  type ComboScope,
  foldVisibilityRules,
  noVisibilityRules,
  type VisibilityKind,
  type VisibilityMode,
} from '../rules/visibility';

export const useComboVisibilidade = (comboId: string | null, escopo: ComboScope = 'combo', enabled = true) =>
  useQuery({
    queryKey: ['combo-visibilidade', escopo, comboId],
    reads: ['combo_visibilidade'],
    queryFn: async () =>
      comboId
        ? foldVisibilityRules(
            // Saving replaces what is stored: a customer left out here would lose the combo.
            await fetchAllPages((first, last) =>
              supabase
                .from('combo_visibilidade')
                .select('id, combo_id, tipo, valor, modo, escopo')
                .eq('combo_id', comboId)
                .eq('escopo', escopo)
                .order('id')
                .range(first, last),
            ),
          )
        : noVisibilityRules(),
    enabled: !!comboId && enabled,
    staleTime: 0,
  });

/** How many rules each combo of that kind has. */
export const useComboVisibilidadeResumo = (escopo: ComboScope = 'combo') =>
  useQuery({
    queryKey: ['combo-visibilidade-resumo', escopo],
    reads: ['combo_visibilidade'],
    queryFn: async () => {
      const rows = await fetchAllPages((first, last) =>
        supabase
          .from('combo_visibilidade')
          .select('combo_id, tipo, escopo')
          .eq('escopo', escopo)
          .order('id')
          .range(first, last),
      );
      const counts: Record<string, number> = {};
      for (const { combo_id } of rows) counts[combo_id] = (counts[combo_id] ?? 0) + 1;
      return counts;
    },
  });

type Choice = {
  combo_id: string;
  tipo: VisibilityKind;
  modo: VisibilityMode;
  valores: string[];
  escopo?: ComboScope;
};

export const useSaveComboVisibilidade = () =>
  useWrite({
    write: async ({ combo_id, tipo, modo, valores, escopo = 'combo' }: Choice) => {
      const { error } = await supabase.rpc('salvar_regras_visibilidade_combo', {
        p_combo_id: combo_id,
        p_tipo: tipo,
        p_modo: modo,
        p_valores: valores,
        p_escopo: escopo,
      });
      if (error) throw error;
    },
    success: () => {
      // The dialog saves three kinds at once; one notice is enough for all of them.
      notice.success('Regras de visibilidade salvas', { id: 'combo-visibilidade' });
      return null;
    },
    failure: 'Erro ao salvar regras de visibilidade',
    changes: ['salvar_regras_visibilidade_combo'],
  });
