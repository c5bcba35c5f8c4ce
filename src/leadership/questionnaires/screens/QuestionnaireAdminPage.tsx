/*
 * Shows the list of questionnaires beside an editor for the chosen one, with its questions and
 * score bands in tabs. The page holds the selected id and the state of the questionnaire dialog,
 * which serves both creating and editing. The editor loads the whole questionnaire by that id,
 * hands its pencil button back to the page through `onEdit`, and keeps the state of its own group
 * dialog.
 */
import { ActionIcon, Button, Group, Text } from '@mantine/core';
import { IconClipboardList, IconPencil, IconPlus } from '@tabler/icons-react';
import { useState } from 'react';
import { DataList } from '@/kit/lists/DataList';
import { QueryState } from '@/kit/lists/QueryState';
import parts from '@/kit/look/parts.module.css';
import { AddressTabs } from '@/kit/page/AddressTabs';
import { Section } from '@/kit/page/Section';
import { useAddressParam } from '@/kit/page/useAddressParam';
import { LeadershipLayout } from '@/leadership/frame/components/LeadershipLayout';
import { BandsTab } from '../components/BandsTab';
import { GroupDialog, QuestionnaireDialog } from '../components/codeNameDialogs';
import { QuestionsTab } from '../components/QuestionsTab';
import { useQuestionarioCompleto, useQuestionarios } from '../data/questionnaires';
import type { QuestionGroup, Questionnaire } from '../rules/questionnaire';
import styles from './QuestionnaireAdminPage.module.css';

export function QuestionnaireAdminPage() {
  const questionnaires = useQuestionarios();
  // An empty string means that nothing is selected, and the hint to choose a questionnaire takes
  // the place of the editor. A newly created questionnaire is selected through the same setter,
  // which the dialog receives as `onCreated`.
  const [selectedId, setSelectedId] = useAddressParam<string>('questionario', '');
  const [open, setOpen] = useState(false);
  // Null stands for a new questionnaire. `open` is kept apart from it, because null alone could
  // not tell a closed dialog from one that is creating.
  const [editing, setEditing] = useState<Questionnaire | null>(null);
  // Both states are set on each opening. Without resetting `editing`, the button for a new
  // questionnaire would open the dialog with the one edited before.
  const edit = (questionnaire: Questionnaire | null) => {
    setEditing(questionnaire);
    setOpen(true);
  };

  return (
    <LeadershipLayout
      title="Questionários"
      subtitle="Gerencie os questionários de acompanhamento"
      help={{
        title: 'Questionários de Acompanhamento',
        description: 'Crie formulários estruturados para avaliações em campo.',
        items: [
          'Grupos organizam perguntas por tema',
          'Perguntas com score geram pontuação automática',
          'Faixas de desempenho classificam os resultados',
        ],
        tip: 'Vincule questionários aos tipos de compromisso para uso automático em campo.',
      }}
      actions={
        <Button leftSection={<IconPlus size={18} aria-hidden />} onClick={() => edit(null)}>
          Novo Questionário
        </Button>
      }
    >
      <div className={styles.sides}>
        <Section title="Questionários">
          <DataList
            query={questionnaires}
            itemKey={({ id }) => id}
            gap={2}
            estimatedHeight={52}
            empty={{ icon: IconClipboardList, title: 'Nenhum questionário' }}
            renderItem={({ id, nome, codigo }) => (
              <button
                type="button"
                className={styles.choice}
                aria-pressed={id === selectedId}
                onClick={() => setSelectedId(id)}
              >
                <strong>{nome}</strong>
                <p className={parts.quiet}>{codigo}</p>
              </button>
            )}
          />
        </Section>
        {selectedId ? (
          <Editor key={selectedId} id={selectedId} onEdit={edit} />
        ) : (
          <Section title="Selecione um questionário">
            <Text c="dimmed">Selecione um questionário para editar</Text>
          </Section>
        )}
      </div>
      <QuestionnaireDialog
        open={open}
        onOpenChange={setOpen}
        questionnaire={editing}
        onCreated={setSelectedId}
      />
    </LeadershipLayout>
  );
}

/**
 * The page passes the id as `key` too, so choosing another questionnaire mounts a new editor.
 * Without that, an open group dialog and its group would carry over from the previous
 * questionnaire.
 */
function Editor({ id, onEdit }: { id: string; onEdit: (questionnaire: Questionnaire) => void }) {
  const whole = useQuestionarioCompleto(id);
  const [open, setOpen] = useState(false);
  // As with the questionnaire, null means a new group; the questions tab passes an existing one to
  // edit through `onEditGroup`.
  const [group, setGroup] = useState<QuestionGroup | null>(null);
  // Sets the group before showing the dialog, for both uses. The dialog also gets a `place` one
  // past the present number of groups, so with three groups it is 4.
  const editGroup = (next: QuestionGroup | null) => {
    setGroup(next);
    setOpen(true);
  };

  // The group dialog is drawn inside the query's content because it needs the loaded groups to
  // work out that place. The bands tab gets only the id, not the loaded data.
  return (
    <QueryState query={whole}>
      {({ questionario, grupos }) => (
        <Section
          title={questionario.nome}
          actions={
            <Group gap="xs">
              <ActionIcon aria-label="Editar questionário" onClick={() => onEdit(questionario)}>
                <IconPencil size={19} aria-hidden />
              </ActionIcon>
              <Button
                variant="default"
                leftSection={<IconPlus size={18} aria-hidden />}
                onClick={() => editGroup(null)}
              >
                Grupo
              </Button>
            </Group>
          }
        >
          <AddressTabs
            label="Partes do questionário"
            tabs={[
              {
                id: 'perguntas',
                label: 'Perguntas',
                content: <QuestionsTab groups={grupos} onEditGroup={editGroup} />,
              },
              { id: 'faixas', label: 'Faixas de Score', content: <BandsTab questionnaireId={id} /> },
            ]}
          />
          <GroupDialog
            open={open}
            onOpenChange={setOpen}
            group={group}
            questionnaireId={id}
            place={grupos.length + 1}
          />
        </Section>
      )}
    </QueryState>
  );
}
