import { useCallback, useLayoutEffect, useRef, useState } from 'react';
import { type RecordField, settledValues } from '@/shared/recordForm';
import { useUnsavedWork } from '../dialogs/useUnsavedWork';
import { RecordFields } from './RecordFields';
import fieldStyles from './RecordFields.module.css';
import styles from './SavedFields.module.css';

type Props<Values extends object> = {
  fields: readonly RecordField<Values>[];
  stored: Values;
  /** Called with one changed field; a refusal is told by the write itself. */
  onSave: (changes: Partial<Values>) => Promise<unknown>;
};

/** Settings that are saved one by one as they are changed, each with its own "Salvo". */
export const SavedFields = <Values extends object>({ fields, ...props }: Props<Values>) => (
  <div className={fieldStyles.fields}>
    {fields.map((field) => (
      <SavedField key={field.name} field={field} {...props} />
    ))}
  </div>
);

/** Long enough to end a number; until then "4" on the way to "45" would count for everybody. */
const TYPING_PAUSE_MS = 1_200;
const TYPED_KINDS = ['text', 'masked', 'whole', 'decimal', 'money', 'percent', 'degrees'];
const SAYINGS = { saving: 'Salvando…', saved: 'Salvo', failed: 'Não foi salvo' };

type Draft = { value: unknown };

function SavedField<Values extends object>({
  field,
  stored,
  onSave,
}: Omit<Props<Values>, 'fields'> & { field: RecordField<Values> }) {
  const { name } = field;
  const isTyped = TYPED_KINDS.includes(field.kind);
  const [draft, setDraft] = useState<Draft | null>(null);
  const [state, setState] = useState<keyof typeof SAYINGS | null>(null);
  const cell = useRef<HTMLDivElement>(null);
  const unsent = useRef<Draft | null>(null);
  const newest = useRef<Draft | null>(null);
  const timer = useRef(0);
  // One after the other, so that the value chosen last is the one that stays.
  const line = useRef<Promise<unknown>>(Promise.resolve());

  function send() {
    clearTimeout(timer.current);
    const mine = unsent.current;
    // It stands there with its fault, to be mended.
    if (!mine || cell.current?.querySelector('[data-refused]')) return;
    unsent.current = null;
    const changes = settledValues([field], { [name]: mine.value } as Partial<Values> as Values);
    setState('saving');
    line.current = line.current
      .then(() => onSave(changes))
      .then(
        () => true,
        () => false,
      )
      .then((isDone) => {
        if (newest.current !== mine) return;
        setState(isDone ? 'saved' : 'failed');
        // What was typed stays after a failure, and goes out when the field is left again.
        if (isDone || !isTyped) setDraft(null);
        else unsent.current = mine;
      });
  }

  const sendNow = useRef(send);
  useLayoutEffect(() => {
    sendNow.current = send;
  });
  const sendWhatWaits = useCallback(() => sendNow.current(), []);
  // Leaving the page by the keyboard or the device's back button leaves the field without a word.
  useLayoutEffect(() => sendWhatWaits, [sendWhatWaits]);

  useUnsavedWork(draft !== null);

  function change(changes: Partial<Values>) {
    const mine = { value: changes[name as keyof Values] };
    setDraft(mine);
    setState(null);
    unsent.current = mine;
    newest.current = mine;
    clearTimeout(timer.current);
    if (!isTyped) send();
    // An emptied field is about to be filled again.
    else if (mine.value !== null && mine.value !== '')
      timer.current = window.setTimeout(sendWhatWaits, TYPING_PAUSE_MS);
  }

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: what is done in the field inside arrives here
    <div
      ref={cell}
      className={`${styles.cell} ${field.half ? '' : fieldStyles.whole}`}
      data-danger={field.danger || undefined}
      onBlur={isTyped ? sendWhatWaits : undefined}
      onKeyDown={(event) => isTyped && event.key === 'Enter' && sendWhatWaits()}
    >
      <RecordFields
        fields={[{ ...field, half: false }]}
        values={draft ? { ...stored, [name]: draft.value } : stored}
        onChange={change}
      />
      <span role="status" className={styles.state} data-failed={state === 'failed' || undefined}>
        {state && SAYINGS[state]}
      </span>
    </div>
  );
}
