import { useQuery } from '@/backend/queries';
import type { Change, TableName } from '@/backend/tableEffects';
import { useWrite } from '@/backend/useWrite';
import type { TitledNotice } from '@/shared/notices';
import { callWorkspaceAction } from './callWorkspaceAction';

/** What one company holds, under a key of its own and in the memory alone. */
export const useWorkspaceQuery = <Reply>(
  head: string,
  action: string,
  tenantId: string,
  reads: readonly TableName[],
  refetchInterval?: number,
) =>
  useQuery({
    queryKey: [`workspace-${head}`, tenantId],
    reads,
    meta: { secret: true },
    refetchInterval,
    queryFn: () => callWorkspaceAction<Reply>(action, tenantId),
  });

type Notices<Input> = {
  success?: string | ((input: Input) => string);
  failure?: string;
  changes?: readonly Change[];
};

/** A deed in one company; what it is given becomes the action's data. */
export const useWorkspaceWrite = <Input extends object | undefined, Reply = unknown>(
  action: string,
  tenantId: string,
  { success, failure = 'Erro', changes = [] }: Notices<Input>,
) =>
  useWrite({
    write: (data: Input) => callWorkspaceAction<Reply>(action, tenantId, data),
    success: success
      ? (_reply: Reply | null, input: Input): TitledNotice => ({
          title: typeof success === 'string' ? success : success(input),
        })
      : undefined,
    failureTitle: failure,
    changes,
  });
