import { Overlay } from '@mantine/core';
import { type ReactNode, useEffect, useEffectEvent, useState } from 'react';
import { explainFailure } from '@/shared/errors';
import { notice } from '@/shared/notices';
import { PageSpinner } from '../page/PageSpinner';

type Props<Script> = {
  /** From `loadedAhead`: most times the script is there before anybody asks for it. */
  load: () => Promise<Script>;
  /** Somebody has opened the dialog, and waits for it. */
  isOpen: boolean;
  onClose: () => void;
  /** What to say when the script can't be loaded. */
  failureTitle: string;
  children: (script: Script) => ReactNode;
};

/** A dialog above all pages whose script is not part of the first one. */
export function LateDialog<Script>({ load, isOpen, onClose, failureTitle, children }: Props<Script>) {
  const [script, setScript] = useState<{ value: Script } | null>(null);
  const fail = useEffectEvent((error: unknown) => {
    if (!isOpen) return;
    notice.error(failureTitle, { description: explainFailure(error) });
    onClose();
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: what failed ahead is tried again once it is asked for
  useEffect(() => {
    if (script) return;
    let isCurrent = true;
    load().then(
      (value) => isCurrent && setScript({ value }),
      (error) => isCurrent && fail(error),
    );
    return () => {
      isCurrent = false;
    };
  }, [load, script, isOpen]);
  if (script) return children(script.value);
  return (
    isOpen && (
      <Overlay fixed center color="var(--mantine-color-body)" backgroundOpacity={0.7}>
        <PageSpinner />
      </Overlay>
    )
  );
}
