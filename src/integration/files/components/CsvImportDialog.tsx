/*
 * Leads through a CSV import in four steps, inside one form dialog whose submit button changes its
 * label and action with the step. The state lives in `useCsvImport` and is handed whole to the
 * component of each step; this one turns it into labels, buttons and the way back. The last step
 * covers both the running import and its outcome, told apart by whether `result` is set.
 */
import { Button } from '@mantine/core';
import { IconArrowLeft } from '@tabler/icons-react';
import { useEffect, useRef } from 'react';
import type { DialogState } from '@/kit/dialogs/dialogState';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import parts from '@/kit/look/parts.module.css';
import { formatNumber } from '@/shared/numbers';
import { CsvMappingStep } from './CsvMappingStep';
import { CsvPreviewStep } from './CsvPreviewStep';
import { CsvResultStep } from './CsvResultStep';
import { CsvUploadStep } from './CsvUploadStep';
import { useCsvImport } from './useCsvImport';

const descriptions = {
  upload: 'Selecione um arquivo CSV para importar dados',
  mapping: 'Configure o mapeamento dos campos',
  preview: 'Visualize os dados antes de importar',
  importing: 'Importando dados...',
};

/** A file into one of the company's tables: read, mapped, looked at, written. */
export function CsvImportDialog({ open, onOpenChange }: DialogState) {
  const csv = useCsvImport();
  const { step, result } = csv;
  // The step before may have been left at its end.
  const top = useRef<HTMLParagraphElement>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: once a step
  useEffect(() => {
    // With `nearest` nothing moves if the line is already in view. The line is not rendered once
    // the import has ended, so the ref may be null.
    top.current?.scrollIntoView({ block: 'nearest' });
  }, [step]);
  // The step keeps the name `importing` after the run is over, so the result has to be looked at
  // as well.
  const isEnded = step === 'importing' && result !== null;
  // A lost run has a result but is not complete: submitting calls `csv.run` again, and starting
  // anew moves to a second button. It also still counts as changed, unlike an import that ended
  // normally.
  const isLost = isEnded && result.lostAfter !== null;
  // Null for the first step and for `importing`: once the import has been started there is no way
  // back to the preview.
  const before = step === 'preview' ? 'mapping' : step === 'mapping' ? 'upload' : null;

  const submit = {
    upload: { label: 'Continuar', run: () => csv.goTo('mapping') },
    mapping: { label: 'Visualizar', run: csv.preview },
    preview: { label: `Importar ${formatNumber(csv.parsed?.count ?? 0)} Registros`, run: csv.run },
    importing: isLost
      ? { label: 'Continuar importação', run: csv.run }
      : { label: 'Nova Importação', run: csv.reset },
  }[step];

  return (
    <FormDialog
      opened={open}
      onClose={() => {
        // The state belongs to this component and not to the dialog's content, so closing alone
        // would not clear it.
        csv.reset();
        onOpenChange(false);
      }}
      title="Importar CSV"
      size="xl"
      changed={isEnded ? isLost : csv.file !== null}
      onSubmit={submit.run}
      submitLabel={submit.label}
      submitDisabled={step === 'upload' && !(csv.parsed && csv.table)}
      cancelLabel={isEnded ? 'Fechar' : 'Cancelar'}
      extraActions={
        before ? (
          <Button
            variant="subtle"
            leftSection={<IconArrowLeft size={16} aria-hidden />}
            onClick={() => csv.goTo(before)}
          >
            Voltar
          </Button>
        ) : (
          isLost && (
            <Button variant="subtle" onClick={csv.reset}>
              Nova Importação
            </Button>
          )
        )
      }
    >
      {!isEnded && (
        <p ref={top} className={parts.quiet}>
          {descriptions[step]}
        </p>
      )}
      {step === 'upload' && <CsvUploadStep csv={csv} />}
      {step === 'mapping' && <CsvMappingStep csv={csv} />}
      {step === 'preview' && <CsvPreviewStep csv={csv} />}
      {step === 'importing' && <CsvResultStep csv={csv} />}
    </FormDialog>
  );
}
