/*
 * Creates or edits a question of a questionnaire, including its answer type, options and scores.
 * The form is one object: each input hands its change to change, and the row editors return whole
 * new lists. On submit the form is turned into columns; a new question is written in full, an
 * existing one with just what differs. Which row editor appears depends on the type and on whether
 * scoring is on.
 */
import { ActionIcon, Button, SimpleGrid, Stack, Switch, Text, Textarea, TextInput } from '@mantine/core';
import { IconPlus, IconX } from '@tabler/icons-react';
import { closeWhenDone } from '@/kit/dialogs/closeWhenDone';
import type { DialogState } from '@/kit/dialogs/dialogState';
import { FormDialog } from '@/kit/dialogs/FormDialog';
import { DecimalField } from '@/kit/fields/DecimalField';
import parts from '@/kit/look/parts.module.css';
import { SelectField } from '@/kit/pickers/SelectField';
import { useDialogForm } from '@/kit/records/useDialogForm';
import { changedColumns } from '@/shared/changedColumns';
import { notice } from '@/shared/notices';
import { questionWrites } from '../data/questionnaireWrites';
import { type AnswerTypeName, answerTypeOptions, canScore } from '../rules/answerTypes';
import { formOf, newQuestion, type OptionRow, questionColumns, withType } from '../rules/questionEditor';
import type { Question, QuestionGroup } from '../rules/questionnaire';

/**
 * A null question means a new one. The group supplies the parent id and the position, and without
 * it nothing is saved.
 */
type Props = DialogState & { group: QuestionGroup | null; question: Question | null };

export function QuestionDialog({ open, onOpenChange, group, question }: Props) {
  const stored = question ? formOf(question) : newQuestion;
  const { form, seen, change, newId } = useDialogForm(open, stored);
  const create = questionWrites.useCreate();
  const update = questionWrites.useUpdate();
  // For these two types the person writes the options; for others the rows have fixed texts and
  // just their scores can be edited.
  const isChoice = form.tipo_resposta === 'selecao' || form.tipo_resposta === 'selecao_multipla';

  // A new type can bring other rows and another score setting, so withType works out all three
  // together. Just these are passed on, which leaves the question text and the required switch as
  // they were.
  function changeType(type: AnswerTypeName) {
    const { tipo_resposta, rows, hasScore } = withType(form, type);
    change({ tipo_resposta, rows, hasScore });
  }

  // Checks the group and the text first, then writes. A new question goes to the end of its group:
  // with four questions there, ordem becomes 5.
  function submit() {
    if (!group || !form.texto) {
      notice.error('Preencha todos os campos');
      return;
    }
    const columns = questionColumns(form, question);
    // Both sides pass through questionColumns, so columns are compared with columns and not with
    // form fields.
    const changed = changedColumns(questionColumns(seen, question), columns);
    // An edit without changes closes the dialog without a write.
    if (question && Object.keys(changed).length === 0) return onOpenChange(false);
    const write = question
      ? update.mutateAsync({ id: question.id, ...changed })
      : create.mutateAsync({
          id: newId,
          grupo_id: group.id,
          ordem: group.perguntas.length + 1,
          ...columns,
        });
    // Closing is tied to the write through closeWhenDone and not done right here, while the write
    // is still running.
    return closeWhenDone(write, () => onOpenChange(false));
  }

  return (
    <FormDialog
      opened={open}
      onClose={() => onOpenChange(false)}
      title={question ? 'Editar Pergunta' : 'Nova Pergunta'}
      submitLabel={question ? 'Salvar' : 'Criar'}
      onSubmit={submit}
    >
      <Textarea
        label="Texto da Pergunta"
        autosize
        minRows={2}
        value={form.texto}
        onChange={(event) => change({ texto: event.currentTarget.value })}
      />
      <SelectField
        label="Tipo de Resposta"
        options={answerTypeOptions}
        value={form.tipo_resposta}
        onChange={(type) => type && changeType(type as AnswerTypeName)}
      />
      {canScore(form.tipo_resposta) && (
        <Switch
          label="Habilitar Score"
          description="Atribuir pontuação às respostas"
          checked={form.hasScore}
          onChange={(event) => change({ hasScore: event.currentTarget.checked })}
        />
      )}
      {isChoice && (
        <OptionRows rows={form.rows} hasScore={form.hasScore} onChange={(rows) => change({ rows })} />
      )}
      {!isChoice && form.hasScore && (
        <ScoreRows
          title={form.tipo_resposta === 'escala' ? 'Scores por Valor da Escala' : 'Scores'}
          rows={form.rows}
          onChange={(rows) => change({ rows })}
        />
      )}
      <Switch
        label="Pergunta obrigatória"
        checked={form.obrigatoria}
        onChange={(event) => change({ obrigatoria: event.currentTarget.checked })}
      />
    </FormDialog>
  );
}

type RowsProps = { rows: OptionRow[]; onChange: (rows: OptionRow[]) => void };

/**
 * Returns a new list and a new object for the changed row; the other rows stay the same objects.
 * With rows A and B, place 1 and a score of 5, A is kept and B is copied with 5.
 */
const replaced = (rows: OptionRow[], place: number, changes: Partial<OptionRow>) =>
  rows.map((row, other) => (other === place ? { ...row, ...changes } : row));

/**
 * The texts can't be edited here, so they serve as keys and must differ from each other. Up to
 * five columns are used: three rows give three, and eight wrap after the fifth. An emptied score
 * counts as 0.
 */
const ScoreRows = ({ title, rows, onChange }: RowsProps & { title: string }) => (
  <div>
    <Text fw={600} mb="xs">
      {title}
    </Text>
    <SimpleGrid cols={Math.min(5, rows.length)} spacing="xs">
      {rows.map(({ texto, score }, place) => (
        <DecimalField
          key={texto}
          label={texto}
          maxDigits={2}
          value={score}
          onChange={(points) => onChange(replaced(rows, place, { score: points ?? 0 }))}
        />
      ))}
    </SimpleGrid>
  </div>
);

/**
 * Rows are keyed by place because their text is being typed: a key made of the text would change
 * with each letter, remount the input and lose the focus, and two new empty rows would share one.
 * Removal also goes by place, so of two options with equal text just the chosen one disappears.
 * Scores stay in the rows while their fields are hidden.
 */
const OptionRows = ({ rows, onChange, hasScore }: RowsProps & { hasScore: boolean }) => (
  <Stack gap="xs">
    <div className={parts.line} data-spread>
      <Text fw={600}>Opções</Text>
      <Button
        variant="default"
        leftSection={<IconPlus size={18} aria-hidden />}
        onClick={() => onChange([...rows, { texto: '', score: 0 }])}
      >
        Opção
      </Button>
    </div>
    {rows.map(({ texto, score }, place) => (
      <div key={place} className={parts.line}>
        <TextInput
          aria-label={`Opção ${place + 1}`}
          placeholder="Texto da opção"
          style={{ flex: 1 }}
          value={texto}
          onChange={(event) => onChange(replaced(rows, place, { texto: event.currentTarget.value }))}
        />
        {hasScore && (
          <DecimalField
            aria-label={`Score da opção ${place + 1}`}
            placeholder="Score"
            maxDigits={2}
            w={80}
            value={score}
            onChange={(points) => onChange(replaced(rows, place, { score: points ?? 0 }))}
          />
        )}
        <ActionIcon
          aria-label={`Remover opção ${place + 1}`}
          onClick={() => onChange(rows.filter((_, other) => other !== place))}
        >
          <IconX size={18} aria-hidden />
        </ActionIcon>
      </div>
    ))}
  </Stack>
);
