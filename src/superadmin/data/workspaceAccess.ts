import { overStored } from '@/backend/overNewest';
import { useQuery } from '@/backend/queries';
import type { Change, TableName } from '@/backend/tableEffects';
import { useWrite } from '@/backend/useWrite';
import type { TitledNotice } from '@/shared/notices';
import { callWorkspaceAction } from './callWorkspaceAction';

type List = {
  /** Begins the key; nothing under it stays on the device. */
  head: `workspace-${string}`;
  action: string;
  reads: readonly TableName[];
  refetchInterval?: number;
};

/** What one company holds. */
export const useWorkspaceList = <Row>(tenantId: string, { head, action, reads, refetchInterval }: List) =>
  useQuery({
    queryKey: [head, tenantId],
    reads,
    meta: { secret: true },
    refetchInterval,
    // The company's own people work on it meanwhile.
    staleTime: 0,
    queryFn: async () => (await callWorkspaceAction<Row[]>(action, tenantId)) ?? [],
  });

type Write<Input, Reply> = {
  success?: string | ((input: Input, reply: Reply | null) => TitledNotice);
  failure?: string;
  changes?: readonly Change[];
  /** Sent with every input. */
  more?: object;
  /** For an edit: the record as it is stored by now. What an administrator has changed meanwhile stays, or is asked about. */
  stored?: (input: Input) => Promise<object | null | undefined>;
};

/** A deed in one company; what it is given becomes the action's data. */
export const useWorkspaceWrite = <Input extends object | undefined, Reply = unknown>(
  tenantId: string,
  action: string,
  { success, failure = 'Erro', changes = [], more, stored }: Write<Input, Reply>,
) =>
  useWrite({
    write: async (data: Input) => {
      const sent = data && stored ? await overStored(data, () => stored(data)) : data;
      return callWorkspaceAction<Reply>(action, tenantId, more ? { ...sent, ...more } : sent);
    },
    success: (reply: Reply | null, input: Input) =>
      typeof success === 'string' ? { title: success } : (success?.(input, reply) ?? null),
    failureTitle: failure,
    changes,
  });
