/*
 * Offers three buttons that delete all connections, all saved field mappings or all custom SQLs.
 * Each hands its keys and a delete function to the same button component, which asks first,
 * deletes key by key and reports success once. A button whose list is empty isn't shown.
 */
import { Button } from '@mantine/core';
import { IconTrash } from '@tabler/icons-react';
import { useState } from 'react';
import { confirmDeletion } from '@/kit/dialogs/confirmAction';
import { notice } from '@/shared/notices';
import { useCustomSqls } from '../../data/customSqls';
import type { useExternalDbConfigs } from '../../data/externalDbConfigs';
import type { SyncPanel } from './useSyncPanel';

type ClearProps = {
  label: string;
  question: string;
  done: string;
  keys: readonly string[];
  /** Tells its own failure. */
  remove: (key: string) => Promise<unknown>;
  /**
   * Runs only after every deletion has succeeded; the mappings use it to drop the edited state
   * held by the panel as well.
   */
  onCleared?: () => void;
};

/** Deletes all of a kind, and says that they are gone only once they are. */
function ClearButton({ label, question, done, keys, remove, onCleared }: ClearProps) {
  const [isClearing, setIsClearing] = useState(false);
  async function clear() {
    if (!(await confirmDeletion({ title: label, message: question, confirmLabel: 'Apagar' }))) return;
    setIsClearing(true);
    // The deletions run side by side, and allSettled waits for all of them even when one fails.
    // With Promise.all the first failure would end the wait while others were still running.
    const outcomes = await Promise.allSettled(keys.map(remove));
    setIsClearing(false);
    // One failure out of ten is enough to skip both onCleared and the success notice; the other
    // nine stay deleted.
    if (outcomes.some(({ status }) => status === 'rejected')) return;
    onCleared?.();
    notice.success(done);
  }
  if (keys.length === 0) return null;
  return (
    <Button
      variant="light"
      color="red"
      leftSection={<IconTrash size={16} aria-hidden />}
      loading={isClearing}
      onClick={() => void clear()}
    >
      {label}
    </Button>
  );
}

type Props = { connections: ReturnType<typeof useExternalDbConfigs>; sync: SyncPanel };

export function ClearButtons({ connections, sync }: Props) {
  const customSqls = useCustomSqls();
  return (
    <>
      <ClearButton
        label="Limpar Configs"
        question="Tem certeza que deseja apagar TODAS as configurações de banco?"
        done="Todas as configurações foram apagadas"
        keys={connections.configs.map(({ id }) => id)}
        remove={connections.deleteConfigAsync}
      />
      <ClearButton
        label="Limpar Mapeamentos"
        question="Tem certeza que deseja apagar TODOS os mapeamentos de campos?"
        done="Todos os mapeamentos foram apagados"
        keys={Object.keys(sync.saved.mappings)}
        remove={sync.saved.deleteMappingAsync}
        onCleared={sync.forgetEdited}
      />
      <ClearButton
        label="Limpar SQLs"
        question="Tem certeza que deseja apagar TODOS os SQLs customizados?"
        done="Todos os SQLs foram apagados"
        keys={customSqls.query.data?.map(({ id }) => id) ?? []}
        remove={customSqls.remove.mutateAsync}
      />
    </>
  );
}
