/*
 * Carries an appointment that is under way through to its end: answers to the questionnaire,
 * closing notes and a signature, saved as a draft or concluded. The page first settles whether the
 * appointment exists and is under way, then waits for the questionnaire if there is one, and only
 * then mounts the form. The form lays local changes over what the server has stored, and keeps a
 * copy on the device while something is unsaved. Saving sends the answers first and the
 * appointment's own columns after them.
 */
import { Alert, Button, Skeleton, Stack, Text, Textarea, Title } from '@mantine/core';
import { useEffect, useState } from 'react';
import { useParams } from 'react-router';
import { useLeavePage } from '@/kit/dialogs/backButton';
import { useAskBeforeLeaving } from '@/kit/dialogs/useAskBeforeLeaving';
import { FilesUnderWay, useFilesUnderWay } from '@/kit/fields/filesUnderWay';
import { goToRefusedField } from '@/kit/fields/refusedField';
import { QueryState } from '@/kit/lists/QueryState';
import { ActionBar } from '@/kit/page/ActionBar';
import { Section } from '@/kit/page/Section';
import { useFreshStart } from '@/kit/records/useFreshStart';
import { LeadershipLayout } from '@/leadership/frame/components/LeadershipLayout';
import { CampoAssinatura } from '@/leadership/questionnaires/components/CampoAssinatura';
import { QuestionnaireAnswerForm } from '@/leadership/questionnaires/components/QuestionnaireAnswerForm';
import {
  type StoredAnswer,
  useQuestionarioCompleto,
  useRespostasQuestionario,
  useSaveRespostasQuestionario,
} from '@/leadership/questionnaires/data/questionnaires';
import {
  type AnswerDraft,
  type AnswerValue,
  missingQuestions,
  type QuestionGroup,
  type Questionnaire,
} from '@/leadership/questionnaires/rules/questionnaire';
import { changedColumns } from '@/shared/changedColumns';
import { dateOfDay, formatDayOfYear } from '@/shared/dates';
import { explainFailure } from '@/shared/errors';
import { notice } from '@/shared/notices';
import { PlannedActions } from '../components/AppointmentCard';
import { AppointmentSummary } from '../components/AppointmentSummary';
import { useCompleteCompromisso, useCompromisso, useKeepConclusion } from '../data/appointments';
import { forgetAnswers, keepAnswers, readKeptAnswers } from '../data/keptAnswers';
import { type Appointment, hourOf } from '../rules/appointment';

export function AttendancePage() {
  const { agendaId = '' } = useParams();
  // The data is undefined while loading and null when no such appointment exists; the title below
  // tells the two apart.
  const appointment = useCompromisso(agendaId);
  const found = appointment.data;
  const title = found ? 'Atendimento' : found === null || appointment.isError ? 'Erro' : 'Carregando...';
  // Goes back to the day of the appointment, or to the agenda in general as long as that day is
  // unknown.
  const backTo = found ? `/lideranca/agenda/${found.data_programada}` : '/lideranca/agenda';
  return (
    <LeadershipLayout title={title} showBackButton backTo={backTo} narrow>
      <QueryState query={appointment} loading={<Placeholder />}>
        {(row) => {
          if (!row) return <Alert color="red">Compromisso não encontrado</Alert>;
          // The writes further down match 'em_andamento' alone, so the form would be useless in
          // another status. A planned appointment gets its actions here instead.
          if (row.status !== 'em_andamento') {
            return (
              <>
                <Alert color="yellow">
                  Este compromisso não está em andamento. Status atual: {row.status}
                </Alert>
                {row.status === 'programada' && <PlannedActions id={row.id} />}
              </>
            );
          }
          // The key makes React build a new form for another appointment. Without it the notes,
          // signature and changed answers of the previous one would stay, because they are read
          // just once, when the form mounts.
          return (
            <>
              <AppointmentSummary appointment={row} when={momentOf(row)} />
              {row.tipo_compromisso?.questionario_id ? (
                <WithQuestionnaire
                  key={row.id}
                  appointment={row}
                  questionnaireId={row.tipo_compromisso.questionario_id}
                />
              ) : (
                <Attendance key={row.id} appointment={row} questionnaire={null} stored={[]} />
              )}
            </>
          );
        }}
      </QueryState>
    </LeadershipLayout>
  );
}

const Placeholder = () => (
  <Stack>
    <Skeleton height={140} />
    <Skeleton height={320} />
  </Stack>
);

/**
 * Gives the day alone when no starting hour was set; otherwise the hour follows after "às".
 */
function momentOf({ data_programada, hora_inicio }: Appointment) {
  const day = formatDayOfYear(dateOfDay(data_programada));
  return hora_inicio ? `${day} às ${hourOf(hora_inicio)}` : day;
}

type WholeQuestionnaire = { questionario: Questionnaire; grupos: QuestionGroup[] };

/** Nothing can be saved before both are there: it would conclude without answers. */
function WithQuestionnaire({
  appointment,
  questionnaireId,
}: {
  appointment: Appointment;
  questionnaireId: string;
}) {
  // Both hooks run on the first render, so the two reads go side by side although their loading
  // states are nested.
  const questionnaire = useQuestionarioCompleto(questionnaireId);
  const answers = useFreshStart(useRespostasQuestionario(appointment.id));
  return (
    <QueryState query={questionnaire} loading={<Placeholder />}>
      {(whole) => (
        <QueryState query={answers} loading={<Placeholder />}>
          {(stored) => <Attendance appointment={appointment} questionnaire={whole} stored={stored} />}
        </QueryState>
      )}
    </QueryState>
  );
}

/**
 * A null questionnaire means that the type has none. The form then works with no groups and no
 * stored answers.
 */
type Props = {
  appointment: Appointment;
  questionnaire: WholeQuestionnaire | null;
  stored: readonly StoredAnswer[];
};

/**
 * Takes off the stored row's own id and its appointment id, so stored answers and fresh drafts
 * have the same shape.
 */
const draftOf = ({ id: _, agenda_id: __, ...answer }: StoredAnswer): AnswerDraft => answer;

/**
 * Builds a filter that keeps drafts whose question is not among the given answers. It serves both
 * to overlay changes and to replace a single one.
 */
const isOther = (answers: readonly AnswerDraft[]) => (draft: AnswerDraft) =>
  answers.every(({ pergunta_id }) => pergunta_id !== draft.pergunta_id);

function Attendance({ appointment, questionnaire, stored }: Props) {
  const leavePage = useLeavePage();
  // Read once on mounting, before the effect below can write over it.
  const [kept] = useState(() => readKeptAnswers(appointment.id));
  // Only these are sent. Later reads bring what another device has answered, and take none of them away.
  const [changed, setChanged] = useState(kept?.drafts ?? []);
  // A changed answer hides the stored one to the same question. With stored answers to questions A
  // and B and a change to B, the list is A from the server and B from here.
  const drafts = [...stored.map(draftOf).filter(isOther(changed)), ...changed];
  // The appointment as it was when the form opened. Comparing with it, and not with later reads,
  // keeps a refreshed row from altering what counts as changed here.
  const [begun] = useState(appointment);
  const [notes, setNotes] = useState(kept?.notes ?? begun.observacoes_conclusao ?? '');
  // Undefined and null differ here: undefined means that nothing was kept, so the stored signature
  // counts, while a kept null means that it was removed and must not come back.
  const [signature, setSignature] = useState(
    (kept?.signature === undefined ? begun.assinatura_url : kept.signature) ?? null,
  );
  // Names the deed that is running, so both buttons can be blocked while just one changes its
  // label.
  const [busy, setBusy] = useState<'saving' | 'concluding' | null>(null);
  const files = useFilesUnderWay();
  const saveAnswers = useSaveRespostasQuestionario();
  const complete = useCompleteCompromisso();
  const keep = useKeepConclusion();
  const groups = questionnaire?.grupos ?? [];
  const missing = missingQuestions(groups, drafts).length;
  // Empty notes are compared as null, so a column that was null and is still blank doesn't count
  // as a change.
  const conclusion = changedColumns(
    { observacoes_conclusao: begun.observacoes_conclusao, assinatura_url: begun.assinatura_url },
    { observacoes_conclusao: notes || null, assinatura_url: signature },
  );
  // Answers and closing columns are tracked apart, and either is enough to ask before leaving and
  // to keep a copy on the device.
  const isUnsaved = changed.length > 0 || Object.keys(conclusion).length > 0;
  useAskBeforeLeaving(isUnsaved);
  useEffect(() => {
    if (isUnsaved) keepAnswers(appointment.id, { drafts: changed, notes, signature });
  }, [isUnsaved, appointment.id, changed, notes, signature]);
  // Left on purpose, the question has been answered; closed or reloaded, the effect never ends.
  useEffect(() => () => forgetAnswers(appointment.id), [appointment.id]);

  // Starts from the present draft, stored or changed, so parts of the answer that value doesn't
  // mention survive. The question's id comes last and can't be overwritten.
  function change(pergunta_id: string, value: AnswerValue) {
    const answer = { ...drafts.find((draft) => draft.pergunta_id === pergunta_id), ...value, pergunta_id };
    // Removes the earlier change to this question before adding the new one, so changed holds one
    // entry per question however often it is edited.
    setChanged((before) => [...before.filter(isOther([answer])), answer]);
  }

  const storeAnswers = async () => {
    if (changed.length > 0) await saveAnswers.mutateAsync({ agendaId: appointment.id, respostas: changed });
  };

  // The one path for both buttons. The button is passed in for the check of refused fields, which
  // ends the run before anything is sent.
  async function run(deed: 'saving' | 'concluding', button: Element) {
    if (goToRefusedField(button)) return;
    setBusy(deed);
    try {
      // Answers go before the conclusion: if they fail, the appointment is still under way and the
      // person can try again. The other way round, it could end up concluded without them.
      await storeAnswers();
      if (deed === 'concluding') {
        await complete.mutateAsync({ id: appointment.id, ...conclusion });
      } else if (Object.keys(conclusion).length > 0) {
        // Skipped when notes and signature are untouched, as the update would have no columns.
        await keep.mutateAsync({ id: appointment.id, ...conclusion });
      }
      notice.success(deed === 'saving' ? 'Respostas salvas!' : 'Atendimento concluído com sucesso!');
      // Leaving unmounts the form, and its cleanup drops the copy on the device. After a failure
      // the form stays mounted and the copy remains.
      await leavePage(`/lideranca/agenda/${appointment.data_programada}`);
    } catch (error) {
      console.error(deed === 'saving' ? 'Error saving draft:' : 'Error completing:', error);
      const failed = deed === 'saving' ? 'Erro ao salvar respostas' : 'Erro ao concluir atendimento';
      notice.error(`${failed}: ${explainFailure(error)}`);
      // Reset on failure alone. After a success the buttons stay blocked while the page is being
      // left, so a second press can't send it again.
      setBusy(null);
    }
  }

  // A file still under way blocks both buttons. Unanswered required questions block concluding but
  // not the draft, so a half-filled questionnaire can be saved and finished later.
  return (
    <FilesUnderWay value={files.tell}>
      {questionnaire ? (
        <>
          <Title order={2} size="h3">
            {questionnaire.questionario.nome}
          </Title>
          <QuestionnaireAnswerForm
            groups={groups}
            agendaId={appointment.id}
            drafts={drafts}
            onChange={change}
          />
          {missing > 0 && (
            <Alert color="yellow">{missing} pergunta(s) obrigatória(s) ainda não respondida(s)</Alert>
          )}
        </>
      ) : (
        <Section>
          <Text c="dimmed">Nenhum questionário vinculado a este tipo de compromisso</Text>
        </Section>
      )}
      <Section title="Observações de Conclusão">
        <Textarea
          aria-label="Observações de Conclusão"
          placeholder="Descreva como foi o atendimento, pontos observados, feedback..."
          rows={4}
          value={notes}
          onChange={(event) => setNotes(event.currentTarget.value)}
        />
      </Section>
      <Section title="Assinatura Digital">
        <CampoAssinatura
          label="Assinatura Digital"
          agendaId={appointment.id}
          value={signature}
          onChange={setSignature}
        />
      </Section>
      <ActionBar>
        <Button
          variant="default"
          disabled={busy !== null || files.isWaiting}
          onClick={(event) => run('saving', event.currentTarget)}
        >
          Salvar Rascunho
        </Button>
        <Button
          px="xs"
          disabled={busy !== null || files.isWaiting || missing > 0}
          onClick={(event) => run('concluding', event.currentTarget)}
        >
          {files.isWaiting ? 'Enviando imagem...' : busy === 'concluding' ? 'Concluindo...' : 'Concluir'}
        </Button>
      </ActionBar>
    </FilesUnderWay>
  );
}
