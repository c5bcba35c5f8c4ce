import { useCrmCompany } from '@/access/data/CrmCompanyProvider';
import { dataOrThrow, supabase } from '@/backend/client';
import { useQuery } from '@/backend/queries';
import { insertRow, updateRow } from '@/backend/rowWrites';
import type { Row } from '@/backend/types';
import { useWrite } from '@/backend/useWrite';
import { useCrmCompanyId } from '../../../core/data/catalogs';
import { isCrmAdminRole } from '../../../core/rules/memberRoles';

export type Gateway = Row<'crm_evolution_instances'>;
export type GatewayForm = Pick<Gateway, 'instance_name' | 'api_url' | 'api_key'>;

const LONGEST_WAIT_MS = 15_000;

/** With its key: only for those who set it up, and never kept on the device. */
export function useGateway() {
  const companyId = useCrmCompanyId();
  const isAdmin = isCrmAdminRole(useCrmCompany().companyRole);
  return useQuery({
    queryKey: ['crm-evolution-instance', companyId],
    reads: ['crm_evolution_instances'],
    meta: { secret: true },
    enabled: isAdmin && companyId !== '',
    refetchInterval: 30_000,
    queryFn: async () => {
      const found = await supabase
        .from('crm_evolution_instances')
        .select('*')
        .eq('company_id', companyId)
        .maybeSingle();
      if (found.error) throw found.error;
      return found.data;
    },
  });
}

/** What every member may know of it. */
function useGatewayStatus() {
  const companyId = useCrmCompanyId();
  return useQuery({
    queryKey: ['crm-evolution-status', companyId],
    reads: ['crm_evolution_instances'],
    enabled: companyId !== '',
    refetchInterval: 30_000,
    queryFn: async () =>
      dataOrThrow(
        await supabase
          .from('crm_evolution_status')
          .select('id, instance_name, is_connected')
          .eq('company_id', companyId)
          .order('id')
          .limit(1),
      )[0] ?? null,
  });
}

export type GatewayState = { kind: 'state'; state: string } | { kind: 'missing' };

/** Asks the gateway itself whether the telephone is connected. */
export async function askGatewayState({
  api_url,
  api_key,
  instance_name,
}: GatewayForm): Promise<GatewayState> {
  const address = `${api_url.trim().replace(/\/+$/, '')}/instance/connectionState/${encodeURIComponent(instance_name)}`;
  // Whatever does not speak as a gateway is none, also where it says that nothing is found there.
  const [answer, body] = await fetch(address, {
    headers: { 'Content-Type': 'application/json', apikey: api_key },
    signal: AbortSignal.timeout(LONGEST_WAIT_MS),
  })
    .then(async (found) => [found, await found.json()] as const)
    .catch((cause) => {
      throw new Error('Não foi possível conectar à API', { cause });
    });
  if (answer.status === 404) return { kind: 'missing' };
  if (!answer.ok) throw new Error(body?.message || body?.error || `HTTP ${answer.status}`);
  return { kind: 'state', state: String(body?.instance?.state ?? body?.state ?? '') };
}

export const isOpenState = (state: string) => state === 'open' || state === 'connected';
export const isClosedState = (state: string) => state === 'close' || state === 'disconnected';

/**
 * Whether messages go out. Who holds the key asks the gateway itself and writes down what differs for everybody else;
 * a message refused since then tells more than its last word. Missing until it is known, null without a gateway.
 */
export function useGatewayLine(): { name: string; isConnected: boolean } | null | undefined {
  const { data: status, dataUpdatedAt: readAt } = useGatewayStatus();
  const gateway = useGateway().data;
  const live = useQuery({
    queryKey: ['crm-evolution-real-status', gateway?.id],
    reads: [],
    meta: { secret: true },
    enabled: Boolean(gateway?.api_url),
    refetchInterval: 60_000,
    staleTime: 30_000,
    retry: false,
    queryFn: async () => {
      const answer = await askGatewayState(gateway!);
      if (answer.kind === 'missing') return null;
      const is_connected = isOpenState(answer.state);
      if (is_connected !== gateway!.is_connected) {
        // The next look writes it, should this one fail.
        await updateRow('crm_evolution_instances', gateway!.id, { is_connected }).catch(() => {});
      }
      return is_connected;
    },
  });
  if (!status) return status;
  const told = live.isError || live.dataUpdatedAt < readAt ? null : live.data;
  return { name: status.instance_name ?? '', isConnected: told ?? status.is_connected ?? false };
}

export function useSaveGateway() {
  const company_id = useCrmCompanyId();
  return useWrite({
    write: ({
      id,
      ...saved
    }: { id: string } & ({ form: GatewayForm } | { changes: Partial<GatewayForm> })) =>
      'form' in saved
        ? insertRow('crm_evolution_instances', { ...saved.form, id, company_id })
        : updateRow('crm_evolution_instances', id, saved.changes),
    success: 'Configuração da Evolution API salva',
    failure: 'Erro ao salvar configuração',
    changes: ['crm_evolution_instances'],
  });
}

export const useMarkConnected = () =>
  useWrite({
    write: ({ id, is_connected }: { id: string; is_connected: boolean }) =>
      updateRow('crm_evolution_instances', id, { is_connected }),
    failure: null,
    changes: ['crm_evolution_instances'],
  });
