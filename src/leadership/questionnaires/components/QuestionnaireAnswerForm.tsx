/*
 * Lays out one accordion section per question group and, inside it, an answer field for each
 * active question. The form holds no answers itself: it looks each value up in the drafts it
 * receives and reports a change upward with the question's id. The parent has to pass the changed
 * drafts back in before a field can show them.
 */
import { Accordion, Badge, Group, Stack, Text } from '@mantine/core';
import { IconClipboardOff } from '@tabler/icons-react';
import { MessageCard } from '@/kit/lists/MessageCard';
import { countOf } from '@/shared/text';
import type { AnswerDraft, AnswerValue, QuestionGroup } from '../rules/questionnaire';
import { AnswerField } from './AnswerField';

type Props = {
  groups: readonly QuestionGroup[];
  agendaId: string;
  /**
   * Matched by `pergunta_id`. If two drafts name the same question, the first one is shown.
   */
  drafts: readonly AnswerDraft[];
  onChange: (questionId: string, value: AnswerValue) => void;
  disabled?: boolean;
};

/**
 * One shared object stands in for each missing draft, so an unanswered field gets the same
 * reference on every render.
 */
const NOTHING: AnswerValue = {};

export function QuestionnaireAnswerForm({ groups, agendaId, drafts, onChange, disabled }: Props) {
  if (groups.length === 0) {
    return <MessageCard icon={IconClipboardOff} title="Nenhum questionário configurado" />;
  }
  // `defaultValue` counts only when the accordion mounts: the groups known then start open, and
  // one that arrives later starts closed.
  return (
    <Accordion multiple variant="separated" defaultValue={groups.map(({ id }) => id)}>
      {groups.map(({ id, nome, perguntas }) => (
        <Accordion.Item key={id} value={id}>
          <Accordion.Control>
            <Group justify="space-between">
              <strong>{nome}</strong>
              <Badge tt="none" mr="xs">
                {countOf(perguntas.length, 'pergunta', 'perguntas')}
              </Badge>
            </Group>
          </Accordion.Control>
          <Accordion.Panel>
            <Stack gap="lg">
              {perguntas
                .filter(({ ativo }) => ativo)
                .map((question) => (
                  <div key={question.id}>
                    <Text fw={600} mb={6}>
                      {question.texto}
                      {question.obrigatoria && (
                        <Text span c="red">
                          {' *'}
                        </Text>
                      )}
                    </Text>
                    <AnswerField
                      question={question}
                      agendaId={agendaId}
                      value={drafts.find(({ pergunta_id }) => pergunta_id === question.id) ?? NOTHING}
                      onChange={(value) => onChange(question.id, value)}
                      disabled={disabled}
                    />
                  </div>
                ))}
            </Stack>
          </Accordion.Panel>
        </Accordion.Item>
      ))}
    </Accordion>
  );
}
