/*
 * Reads and saves the visibility rules of combos, which lie in one table as rows and are folded
 * into one choice per kind for the dialog. `fetchRules` serves both the dialog's query and the
 * reread on saving, so both see the rules in the same form. The summary query counts rows per
 * combo for the dot in the lists.
 */
import { supabase } from '@/backend/client';
import { fetchAllPages } from '@/backend/network';
import { overNewestRecord } from '@/backend/overNewest';
import { useQuery } from '@/backend/queries';
import { saveOverNewest } from '@/backend/saveOverNewest';
import { useWrite } from '@/backend/useWrite';
import { changedColumns } from '@/shared/changedColumns';
import {
  type ComboScope,
  type ComboVisibilidadeRules,
  foldVisibilityRules,
  noVisibilityRules,
  VISIBILITY_KINDS,
} from '../rules/visibility';

/**
 * The fixed order by `id` matters for paging: without it, pages could repeat some rows and miss
 * others. The scope filter keeps apart rules of different kinds of combo.
 */
async function fetchRules(comboId: string, escopo: ComboScope) {
  // Saving replaces what is stored: a customer left out here would lose the combo.
  const rows = await fetchAllPages((first, last) =>
    supabase
      .from('combo_visibilidade')
      .select('id, combo_id, tipo, valor, modo, escopo')
      .eq('combo_id', comboId)
      .eq('escopo', escopo)
      .order('id')
      .range(first, last),
  );
  return foldVisibilityRules(rows);
}

export const useComboVisibilidade = (comboId: string | null, escopo: ComboScope = 'combo', enabled = true) =>
  useQuery({
    queryKey: ['combo-visibilidade', escopo, comboId],
    reads: ['combo_visibilidade'],
    // The query is disabled without a combo; the empty rules cover the case that it is run all the
    // same.
    queryFn: async () => (comboId ? fetchRules(comboId, escopo) : noVisibilityRules()),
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
      // Three rows for one combo, say two states and one customer, give 3. A combo without rows
      // has no entry at all, so a lookup yields undefined and not 0.
      const counts: Record<string, number> = {};
      for (const { combo_id } of rows) counts[combo_id] = (counts[combo_id] ?? 0) + 1;
      return counts;
    },
  });

type Save = {
  combo_id: string;
  escopo: ComboScope;
  /** As they were when the first of them was changed. */
  seen: ComboVisibilidadeRules;
  rules: ComboVisibilidadeRules;
};

/**
 * Describes `modo` for the merge, with the same wording as the choices in the dialog.
 */
const fields = [
  {
    name: 'modo',
    label: 'Quem vê o combo',
    options: [
      { value: 'permitir', label: 'Somente os selecionados' },
      { value: 'bloquear', label: 'Todos exceto os selecionados' },
    ],
  },
];

export const useSaveComboVisibilidade = () =>
  useWrite({
    /** Only the kinds that were changed, over what colleagues have chosen meanwhile. */
    write: async ({ combo_id, escopo, seen, rules }: Save) => {
      // Kinds are saved one after the other, each with its own call. If one fails, the later ones
      // are not tried, while those already written stay.
      for (const tipo of VISIBILITY_KINDS) {
        // Skips a kind whose mode and values both match what was seen, so it is neither reread nor
        // written.
        if (Object.keys(changedColumns(seen[tipo], rules[tipo])).length === 0) continue;
        // Gives the merge three versions of one kind: as first seen, as edited, and as stored now.
        // The result is written along with the version that `saveOverNewest` supplies.
        await saveOverNewest({
          rows: { table: 'combo_visibilidade', column: 'combo_id', owner: combo_id },
          seen: seen[tipo],
          mine: rules[tipo],
          // Rereads the whole set but returns this kind alone, to match the shape of `seen` and
          // `mine`.
          read: async () => (await fetchRules(combo_id, escopo))[tipo],
          merge: (before, mine, now) => overNewestRecord(before, mine, now, { fields }),
          write: ({ modo, valores }, version) =>
            supabase.rpc('salvar_regras_visibilidade_combo', {
              p_combo_id: combo_id,
              p_tipo: tipo,
              p_modo: modo,
              p_valores: valores,
              p_escopo: escopo,
              p_versao: version,
            }),
        });
      }
    },
    success: 'Regras de visibilidade salvas',
    failure: 'Erro ao salvar regras de visibilidade',
    changes: ['salvar_regras_visibilidade_combo'],
  });
