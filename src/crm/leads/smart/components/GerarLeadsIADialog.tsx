/*
 * Turns a sentence and a result limit into proposed leads through a generation request, then hands
 * them to the parent with onGenerate. The prompt can be typed or filled by clicking an example,
 * which replaces whatever stood in the field. Nothing is stored here: the leads only pass through
 * submit on their way to the caller, which also owns whether the dialog is open.
 */
import { Button, Textarea } from '@mantine/core';
import { useState } from 'react';
import type { DialogState } from '@/kit/dialogs/dialogState';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { DecimalField } from '@/kit/fields/DecimalField';
import parts from '@/kit/look/parts.module.css';
import { useGenerateLeadsByText } from '../data/generateLeads';
import { type GeneratedLead, leadAiPromptExamples } from '../rules/generation';
import styles from './leads.module.css';

type Props = DialogState & { onGenerate: (leads: GeneratedLead[]) => void };

/** Asks for leads in a sentence. */
export function GerarLeadsIADialog({ open, onOpenChange, onGenerate }: Props) {
  const [prompt, setPrompt] = useState('');
  // Starts at 50, within the field's 10 to 200. It can also be null, which submit sends as 0.
  const [limit, setLimit] = useState<number | null>(50);
  const generate = useGenerateLeadsByText();

  async function submit() {
    // A rejected request is turned into an empty list, so submit itself does not reject and a
    // failure takes the same path as a search that found nothing.
    const leads = await generate
      .mutateAsync({ prompt: prompt.trim(), limite_resultados: limit ?? 0 })
      .catch(() => []);
    // With no leads the prompt stays as typed, so it can be reworded and sent again, and the
    // parent is not called.
    if (leads.length === 0) return;
    // Cleared only after a successful run; the limit keeps its value for the next one.
    setPrompt('');
    onGenerate(leads);
  }

  return (
    <FormDialog
      opened={open}
      onClose={() => onOpenChange(false)}
      title="Gerar Leads com IA"
      submitLabel={generate.isPending ? 'Analisando...' : 'Gerar com IA'}
      submitDisabled={!prompt.trim()}
      changed={false}
      onSubmit={submit}
    >
      <p className={parts.quiet}>
        Descreva que tipo de leads você quer gerar e a IA analisará os dados dos clientes
      </p>
      <Textarea
        label="Descreva os leads que deseja encontrar"
        placeholder="Ex: Clientes de SP que não compram há mais de 60 dias e têm bom histórico de crédito..."
        autosize
        minRows={3}
        value={prompt}
        onChange={({ currentTarget }) => setPrompt(currentTarget.value)}
      />
      <section className={styles.group}>
        <p className={parts.quiet}>Exemplos de prompts:</p>
        <div className={parts.toolbar}>
          {leadAiPromptExamples.map((example) => (
            <Button
              key={example}
              size="compact-sm"
              variant="default"
              className={styles.sentence}
              onClick={() => setPrompt(example)}
            >
              {example}
            </Button>
          ))}
        </div>
      </section>
      <DecimalField
        label="Limite de resultados"
        min={10}
        max={200}
        maxDigits={0}
        value={limit}
        onChange={setLimit}
      />
    </FormDialog>
  );
}
