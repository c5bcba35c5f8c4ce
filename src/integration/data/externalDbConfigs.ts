import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import { deleteRow, insertRow, updateRow } from '@/backend/rowWrites';
import type { Row } from '@/backend/types';
import { useWrite } from '@/backend/useWrite';
import { explainFailure } from '@/shared/errors';
import type { SyncScheduleSettings } from '../rules/schedule';
import type { ConnectionValues } from './externalDb';

/** What a view says of its columns is less than what they are. */
export type ExternalDbConfig = Row<'external_db_config'>;

/** Stands in every row in the place of the password, which never comes back. */
export const PASSWORD_MASK = '********';

type Columns = ConnectionValues &
  SyncScheduleSettings & { nome: string; ativo: boolean; schedule_next_run_at: string | null };

/** Of a stored one its changes; a new one has its id from the start: saved again after a failure, it is still one. */
export type ExternalDbConfigInput = (Partial<Columns> & { id: string }) | (Columns & { newId: string });

const texts = { changes: ['external_db_config'] } as const;

async function storePassword(id: string, password: string) {
  const { error } = await supabase.rpc('store_external_db_password', {
    p_config_id: id,
    p_password: password,
  });
  if (!error) return;
  console.error('Error storing password in vault:', error);
  throw new Error(`Erro ao armazenar senha de forma segura: ${explainFailure(error)}`);
}

/** The outside databases of the company; one of them is in use. The backend ends the former one with the next. */
export function useExternalDbConfigs() {
  const query = useQuery({
    queryKey: ['external-db-config'],
    reads: ['external_db_config'],
    meta: { secret: true },
    queryFn: async () =>
      dataOrThrow(
        await supabase
          .from('external_db_config_safe')
          .select('*')
          .order('created_at', { ascending: false })
          .order('id'),
      ) as ExternalDbConfig[],
  });
  const save = useWrite({
    ...texts,
    write: async (input: ExternalDbConfigInput) => {
      const isRetyped = (password?: string): password is string => !!password && password !== PASSWORD_MASK;
      if ('id' in input) {
        const { id, password, ...changes } = input;
        await updateRow('external_db_config', id, changes);
        if (isRetyped(password)) await storePassword(id, password);
        return;
      }
      const { newId, password, ...columns } = input;
      // In use only once it can be: until then the former connection goes on.
      const row = { ...columns, id: newId, ativo: false, password: '***PENDING***' };
      await insertRow('external_db_config', row);
      if (isRetyped(password)) await storePassword(row.id, password);
      if (columns.ativo) await updateRow('external_db_config', row.id, { ativo: true });
    },
    success: 'Configuração salva com sucesso',
    failure: 'Erro ao salvar configuração',
  });
  const remove = useWrite({
    ...texts,
    write: (id: string) => deleteRow('external_db_config', id),
    success: 'Configuração excluída',
    failure: 'Erro ao excluir',
  });
  const activate = useWrite({
    ...texts,
    write: (id: string) => updateRow('external_db_config', id, { ativo: true }),
    success: 'Configuração ativada',
    failure: 'Erro ao ativar',
  });
  const configs = query.data ?? [];
  return {
    query,
    configs,
    activeConfig: configs.find(({ ativo }) => ativo) ?? null,
    isLoading: query.isLoading,
    error: query.error,
    saveConfig: save.mutateAsync,
    deleteConfig: remove.mutate,
    /** For several at once: each tells its own failure. */
    deleteConfigAsync: remove.mutateAsync,
    setActiveConfig: activate.mutate,
    isSaving: save.isPending,
    isActivating: activate.isPending,
    activatingId: activate.isPending ? activate.variables : null,
  };
}
