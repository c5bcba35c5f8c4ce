/*
 * Lets the user maintain the question groups of a questionnaire: each group is an accordion
 * section with its questions, and one dialog serves both new and existing questions. Clicking a
 * question's pencil or the add button stores what is being edited and opens that dialog, while
 * editing a group is handed to the parent. Deletions ask for confirmation first and then go
 * through the write hooks; the list itself comes in as a prop and is not changed here.
 */
import { Accordion, ActionIcon, Badge, Button, Group, Stack } from '@mantine/core';
import { IconListDetails, IconPencil, IconPlus, IconTrash } from '@tabler/icons-react';
import { useState } from 'react';
import { confirmDeletion } from '@/kit/dialogs/confirmAction';
import { ListCard } from '@/kit/lists/ListCard';
import { MessageCard } from '@/kit/lists/MessageCard';
import { newestOf } from '@/kit/records/useDialogForm';
import { useDeleteGroup, useDeleteQuestion } from '../data/questionnaireWrites';
import type { Question, QuestionGroup } from '../rules/questionnaire';
import { QuestionDialog } from './QuestionDialog';

type Props = { groups: readonly QuestionGroup[]; onEditGroup: (group: QuestionGroup) => void };
/**
 * A null `question` means a new one is being added to `group`.
 */
type Editing = { group: QuestionGroup; question: Question | null };

/**
 * Shown with both confirmations. It holds because the delete hooks retire rows instead of removing
 * them.
 */
const ANSWERS_STAY = 'As respostas de compromissos anteriores continuam guardadas.';

export function QuestionsTab({ groups, onEditGroup }: Props) {
  // Kept apart from `editing`: closing the dialog flips only this flag, so the dialog still has
  // its group and question while it closes.
  const [open, setOpen] = useState(false);
  const [editing, setEditing] = useState<Editing | null>(null);
  const removeGroup = useDeleteGroup();
  const removeQuestion = useDeleteQuestion();

  // Both updates land in the same render, so the dialog never opens with the group or question of
  // the previous click.
  function edit(group: QuestionGroup, question: Question | null) {
    setEditing({ group, question });
    setOpen(true);
  }

  const askToDelete = (title: string) => confirmDeletion({ title, message: ANSWERS_STAY });

  // Nothing is written unless the user confirms. `mutate` is not awaited, as nothing here depends
  // on its outcome; the success and failure texts belong to the hook.
  async function deleteGroup({ id }: QuestionGroup) {
    if (await askToDelete('Excluir este grupo e todas as perguntas?')) removeGroup.mutate(id);
  }

  // The title quotes the question's text so that the user can tell which of several similar rows
  // is about to go.
  async function deleteQuestion({ id, texto }: Question) {
    if (await askToDelete(`Excluir a pergunta "${texto}"?`)) removeQuestion.mutate(id);
  }

  // This return has to stay below the hooks, since React needs them to run in the same order
  // whether or not there are groups.
  if (groups.length === 0) {
    return (
      <MessageCard
        icon={IconListDetails}
        title="Nenhum grupo de perguntas"
        text='Comece pelo botão "Grupo".'
      />
    );
  }
  // The edit and delete icons sit beside `Accordion.Control`, not inside it: the control is itself
  // a button, and buttons must not be nested. For the dialog, `newestOf` gets the questions of all
  // groups as they are now together with the one that was clicked, which is null for a new
  // question.
  return (
    <>
      <Accordion multiple variant="separated">
        {groups.map((group) => (
          <Accordion.Item key={group.id} value={group.id}>
            <Group gap={0} wrap="nowrap">
              <Accordion.Control>
                {group.nome} <Badge>{group.perguntas.length}</Badge>
              </Accordion.Control>
              <ActionIcon aria-label={`Editar ${group.nome}`} onClick={() => onEditGroup(group)}>
                <IconPencil size={19} aria-hidden />
              </ActionIcon>
              <ActionIcon color="red" aria-label={`Excluir ${group.nome}`} onClick={() => deleteGroup(group)}>
                <IconTrash size={19} aria-hidden />
              </ActionIcon>
            </Group>
            <Accordion.Panel>
              <Stack gap="xs">
                {group.perguntas.map((question) => (
                  <QuestionCard
                    key={question.id}
                    question={question}
                    onEdit={() => edit(group, question)}
                    onDelete={() => deleteQuestion(question)}
                  />
                ))}
                <Button
                  variant="default"
                  fullWidth
                  leftSection={<IconPlus size={18} aria-hidden />}
                  onClick={() => edit(group, null)}
                >
                  Pergunta
                </Button>
              </Stack>
            </Accordion.Panel>
          </Accordion.Item>
        ))}
      </Accordion>
      <QuestionDialog
        open={open}
        onOpenChange={setOpen}
        group={editing?.group ?? null}
        question={newestOf(
          groups.flatMap(({ perguntas }) => perguntas),
          editing?.question ?? null,
        )}
      />
    </>
  );
}

type CardProps = { question: Question; onEdit: () => void; onDelete: () => void };

/**
 * `configuracao` can be missing, in which case the question simply carries no score badge.
 */
const QuestionCard = ({ question, onEdit, onDelete }: CardProps) => (
  <ListCard
    title={question.texto}
    subtitle={
      <Group component="span" gap={6} mt={4}>
        <Badge tt="none" color="gray">
          {question.tipo_resposta}
        </Badge>
        {question.configuracao?.has_score && <Badge tt="none">Score</Badge>}
      </Group>
    }
    aside={
      <Group gap={0} wrap="nowrap">
        <ActionIcon aria-label={`Editar ${question.texto}`} onClick={onEdit}>
          <IconPencil size={19} aria-hidden />
        </ActionIcon>
        <ActionIcon color="red" aria-label={`Excluir ${question.texto}`} onClick={onDelete}>
          <IconTrash size={19} aria-hidden />
        </ActionIcon>
      </Group>
    }
  />
);
