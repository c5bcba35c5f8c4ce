/*
 * Loads the company's settings, lets the caller draw the fields for them and saves what was
 * changed when the form is submitted. Stored values are laid over the defaults, and useChanges
 * keeps track of what was edited on top. Submitting first checks the fields; only without errors
 * does it save, and only a successful save marks the changes as stored.
 */
import { Button } from '@mantine/core';
import { IconDeviceFloppy } from '@tabler/icons-react';
import { type FormEvent, type ReactNode, useState } from 'react';
import {
  type EmpresaConfig,
  useEmpresaConfigAdmin,
  useSaveEmpresaConfig,
} from '@/access/data/companySettings';
import { goToRefusedField } from '@/kit/fields/refusedField';
import { QueryState } from '@/kit/lists/QueryState';
import type { RecordForm } from '@/kit/records/RecordFields';
import { useChanges } from '@/kit/records/useChanges';
import {
  errorsAfterChange,
  fieldErrors,
  loadedValues,
  type RecordField,
  settledValues,
} from '@/shared/recordForm';

type Props<Values extends object> = {
  fields: readonly RecordField<Values>[];
  /** What a company that has decided nothing yet begins with. */
  defaults: Values;
  /**
   * The caller only places the fields; the form element, the errors and the save button are
   * provided around them.
   */
  children: (form: RecordForm<Values>) => ReactNode;
};

/** A part of the company's settings that is saved by its button. Until the stored ones are read there is no form. */
export function CompanyForm<Values extends object>({ fields, defaults, children }: Props<Values>) {
  const stored = useEmpresaConfigAdmin();
  const { mutateAsync: save, isPending } = useSaveEmpresaConfig();
  const { values, changes, changesOf, change, markSaved } = useChanges(
    loadedValues(defaults, stored.data as Partial<Values> | null | undefined),
  );
  const [errors, setErrors] = useState<Partial<Record<string, string>>>({});

  // Nothing is sent while a save is running or a field is refused. `changes` is the set from the
  // moment of submitting, and that set is what markSaved gets afterwards.
  function submit(event: FormEvent<HTMLFormElement>) {
    event.preventDefault();
    // Kept in a variable because React clears currentTarget once the handler is done, and the
    // timeout below still needs the form.
    const form = event.currentTarget;
    if (isPending || goToRefusedField(form)) return;
    const found = fieldErrors(fields, values);
    // Set even when nothing was found, which clears the messages of the previous attempt.
    setErrors(found);
    if (Object.keys(found).length > 0) {
      // The timeout lets React render the new errors first; before that the fields are not yet
      // marked aria-invalid and there would be nothing to focus.
      setTimeout(() => form.querySelector<HTMLElement>('[aria-invalid="true"]')?.focus());
      return;
    }
    // A refusal has its notice, and what was typed stays.
    save(changesOf(settledValues(fields, values), { fields }) as Partial<EmpresaConfig>).then(
      () => markSaved(changes),
      () => {},
    );
  }

  return (
    <QueryState query={stored}>
      {() => (
        <form noValidate onSubmit={submit} style={{ display: 'contents' }}>
          {children({
            values,
            errors,
            onChange: (more) => {
              change(more);
              // Uses the updater form, so several changes in one go build on each other's errors.
              setErrors((before) => errorsAfterChange(before, more));
            },
          })}
          <div>
            <Button
              type="submit"
              loading={isPending}
              leftSection={<IconDeviceFloppy size={18} aria-hidden />}
            >
              Salvar Configurações
            </Button>
          </div>
        </form>
      )}
    </QueryState>
  );
}
