/*
 * Loads one dashboard with its widgets and parameters, and supplies the writes that change those
 * two. The query gathers three selects into one OpenDashboard. Each write hook pairs one row
 * operation with its messages and, under changes, the table it touches, using the same table names
 * that the query lists under reads. The dashboard's own row is only read here.
 */
import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import { deleteRow, insertRow, updateRow } from '@/backend/rowWrites';
import type { Insert, Update } from '@/backend/types';
import { useWrite } from '@/backend/useWrite';
import type { BiDashboard, BiDashboardParameter, BiWidgetPosition, BiWidgetRecord } from '../rules/records';

export type OpenDashboard = {
  dashboard: BiDashboard | null;
  widgets: BiWidgetRecord[];
  parameters: BiDashboardParameter[];
};

/** One dashboard with all that stands in it. A null dashboard is gone, or not for the caller. */
export const useBiDashboard = (id: string) =>
  useQuery({
    queryKey: ['bi-dashboard', id],
    reads: ['bi_dashboards', 'bi_widgets', 'bi_dashboard_parameters'],
    queryFn: async (): Promise<OpenDashboard> => {
      // The three selects run side by side, since the widgets and parameters are found by the id
      // alone and need not wait for the dashboard. Ordering by id last settles ties, so rows with
      // the same created_at or order_index don't swap places between two loads.
      const [dashboard, widgets, parameters] = await Promise.all([
        supabase.from('bi_dashboards').select('*').eq('id', id).maybeSingle(),
        supabase.from('bi_widgets').select('*').eq('dashboard_id', id).order('created_at').order('id'),
        supabase
          .from('bi_dashboard_parameters')
          .select('*')
          .eq('dashboard_id', id)
          .order('order_index')
          .order('id'),
      ]);
      // maybeSingle answers null instead of an error when no row matches, which is how the null
      // dashboard comes about. The casts on the widgets give the JSON columns their own types;
      // nothing is checked at run time.
      return {
        dashboard: dataOrThrow(dashboard) as BiDashboard | null,
        widgets: dataOrThrow(widgets) as unknown as BiWidgetRecord[],
        parameters: dataOrThrow(parameters),
      };
    },
  });

export const useAddWidget = () =>
  useWrite({
    // The id comes from the function that useWrite hands over, and the input type leaves it out.
    write: (widget: Omit<Insert<'bi_widgets'>, 'id'>, ids) =>
      insertRow('bi_widgets', { id: ids(), ...widget }),
    success: 'Widget adicionado',
    failure: 'Erro ao adicionar widget',
    changes: ['bi_widgets'],
  });

export const useUpdateWidget = () =>
  useWrite({
    // The id is split off to choose the row, so it does not stand among the changed columns.
    write: ({ id, ...changes }: Update<'bi_widgets'> & { id: string }) =>
      updateRow('bi_widgets', id, changes),
    success: 'Widget atualizado',
    failure: 'Erro ao atualizar widget',
    changes: ['bi_widgets'],
  });

export const usePlaceWidget = () =>
  useWrite({
    // Position is one column, so x, y, w and h are written together. There is no success text,
    // unlike in useUpdateWidget.
    write: ({ id, position }: { id: string; position: BiWidgetPosition }) =>
      updateRow('bi_widgets', id, { position }),
    failure: 'Erro ao atualizar widget',
    changes: ['bi_widgets'],
  });

export const useDeleteWidget = () =>
  useWrite({
    write: (id: string) => deleteRow('bi_widgets', id),
    success: 'Widget removido',
    failure: 'Erro ao remover widget',
    changes: ['bi_widgets'],
  });

export const useAddParameter = () =>
  useWrite({
    write: (parameter: Omit<Insert<'bi_dashboard_parameters'>, 'id'>, ids) =>
      insertRow('bi_dashboard_parameters', { id: ids(), ...parameter }),
    // The message takes the label from what was passed to write, not from its result.
    success: (_result, { label }) => `Parâmetro "${label}" adicionado`,
    failure: 'Erro ao adicionar parâmetro',
    changes: ['bi_dashboard_parameters'],
  });

export const useUpdateParameter = () =>
  useWrite({
    write: ({ id, ...changes }: Update<'bi_dashboard_parameters'> & { id: string }) =>
      updateRow('bi_dashboard_parameters', id, changes),
    success: 'Parâmetro atualizado',
    failure: 'Erro ao atualizar parâmetro',
    changes: ['bi_dashboard_parameters'],
  });

export const useDeleteParameter = () =>
  useWrite({
    write: (id: string) => deleteRow('bi_dashboard_parameters', id),
    success: 'Parâmetro removido',
    failure: 'Erro ao remover parâmetro',
    changes: ['bi_dashboard_parameters'],
  });
