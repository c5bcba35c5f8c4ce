/*
 * A dialog that creates a sales playbook from a name, a category, a priority and two optional
 * texts. The texts share one state object, while the two choices have states of their own, so that
 * a successful creation can clear the former and leave the latter. Closing without saving clears
 * nothing.
 */
import { Textarea, TextInput } from '@mantine/core';
import { useState } from 'react';
import { useCreatePlaybook } from '@/guided/data/playbooks';
import { playbookCategorias } from '@/guided/rules/playbook';
import { closeWhenDone } from '@/kit/dialogs/closeWhenDone';
import type { DialogState } from '@/kit/dialogs/dialogState';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { useOnOpen } from '@/kit/dialogs/useOnOpen';
import { SelectField } from '@/kit/pickers/SelectField';

const priorities = [
  { value: 'alto', label: 'Alto' },
  { value: 'medio', label: 'Médio' },
  { value: 'baixo', label: 'Baixo' },
];
/**
 * Serves as first state and as the value to return to after a creation. It is never mutated, since
 * each change spreads into a new object.
 */
const noTexts = { nome: '', objetivo: '', descricao: '' };

/** Category and priority keep the last choice: playbooks of one kind are often written together. */
export function NewPlaybookDialog({ open, onOpenChange }: DialogState) {
  // Lives as long as the component stays mounted, which is longer than one opening.
  const [texts, setTexts] = useState(noTexts);
  const [categoria, setCategoria] = useState('reativacao');
  const [prioridade, setPrioridade] = useState('medio');
  const create = useCreatePlaybook();
  // The callback is empty because nothing is reset on opening; a reset here would lose the draft.
  const id = useOnOpen(open, () => {});
  const { nome, objetivo, descricao } = texts;

  // Empty optional texts are left out altogether: with objetivo '' the spread adds no key, so the
  // write gets no objetivo instead of an empty one.
  const submit = () =>
    closeWhenDone(
      create.mutateAsync({
        id,
        nome,
        categoria,
        prioridade,
        ...(objetivo && { objetivo }),
        ...(descricao && { descricao }),
      }),
      () => {
        // Runs in the callback given to closeWhenDone, not straight after the call, so the texts
        // remain while the write is under way.
        setTexts(noTexts);
        onOpenChange(false);
      },
    );

  return (
    <FormDialog
      opened={open}
      onClose={() => onOpenChange(false)}
      title="Novo Playbook Comercial"
      submitLabel={create.isPending ? 'Criando...' : 'Criar Playbook'}
      submitDisabled={!nome.trim()}
      // What was typed is there at the next opening.
      changed={false}
      onSubmit={submit}
    >
      <TextInput
        label="Nome"
        required
        placeholder="Ex: Reativação de Inativos 120d"
        value={nome}
        onChange={({ currentTarget }) => setTexts({ ...texts, nome: currentTarget.value })}
      />
      <SelectField
        label="Categoria"
        options={playbookCategorias}
        value={categoria}
        onChange={(value) => setCategoria(value ?? categoria)}
      />
      <SelectField
        label="Prioridade"
        options={priorities}
        value={prioridade}
        onChange={(value) => setPrioridade(value ?? prioridade)}
      />
      <TextInput
        label="Objetivo"
        placeholder="Ex: Reativar clientes sem compra há mais de 120 dias"
        value={objetivo}
        onChange={({ currentTarget }) => setTexts({ ...texts, objetivo: currentTarget.value })}
      />
      <Textarea
        label="Descrição"
        placeholder="Descrição detalhada do roteiro..."
        autosize
        minRows={3}
        value={descricao}
        onChange={({ currentTarget }) => setTexts({ ...texts, descricao: currentTarget.value })}
      />
    </FormDialog>
  );
}
