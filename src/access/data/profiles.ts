import { dataOrThrow, supabase } from '@/backend/client';
import { fetchInChunks } from '@/shared/chunks';

/** Names and addresses of logins, for lists that know only their ids. */
export const fetchProfiles = (userIds: readonly string[]) =>
  fetchInChunks(userIds, async (ids) =>
    dataOrThrow(await supabase.from('profiles').select('id, nome, email, ativo').in('id', ids)),
  );
