/*
 * Configures the shared record dialog for two kinds of record, questionnaires and question groups,
 * which both have a code and a name. A null record makes the dialog create, any other makes it
 * edit. The questionnaire dialog also tells its parent the id of a new record, and the group
 * dialog adds the columns that the user does not fill in.
 */
import type { DialogState } from '@/kit/dialogs/dialogState';
import { RecordDialog } from '@/kit/records/RecordDialog';
import type { RecordField } from '@/shared/recordForm';
import { groupWrites, questionnaireWrites } from '../data/questionnaireWrites';
import type { QuestionGroup, Questionnaire } from '../rules/questionnaire';

type Named = { codigo: string; nome: string };
/**
 * Both fields carry the same message, so leaving out either one asks for the two together.
 */
const codeAndName = (requiredText: string): RecordField<Named>[] => [
  { name: 'codigo', label: 'Código', kind: 'text', required: true, requiredText },
  { name: 'nome', label: 'Nome', kind: 'text', required: true, requiredText },
];

/**
 * The cast widens fields typed for code and name alone to the row that also has a description.
 */
const questionnaireFields: RecordField<Named & { descricao: string }>[] = [
  ...(codeAndName('Preencha código e nome') as RecordField<Named & { descricao: string }>[]),
  { name: 'descricao', label: 'Descrição', kind: 'text', lines: 3 },
];

type QuestionnaireProps = DialogState & {
  questionnaire: Questionnaire | null;
  onCreated: (id: string) => void;
};

export const QuestionnaireDialog = ({ questionnaire, onCreated, ...state }: QuestionnaireProps) => (
  <RecordDialog
    {...state}
    titles={['Novo Questionário', 'Editar Questionário']}
    fields={questionnaireFields}
    defaults={{ codigo: '', nome: '', descricao: '' }}
    stored={questionnaire}
    writes={{
      ...questionnaireWrites,
      // Must come after the spread, or the plain `useCreate` would replace it. Updating stays as
      // `questionnaireWrites` defines it.
      useCreate() {
        const { mutateAsync } = questionnaireWrites.useCreate();
        return {
          mutateAsync: async (row) => {
            const created = await mutateAsync(row);
            // Runs only once the insert has succeeded; a failed one throws above and the parent
            // hears nothing. The id can be taken from `row` because it is part of what is
            // inserted.
            onCreated(row.id);
            return created;
          },
        };
      },
    }}
  />
);

type GroupProps = DialogState & { group: QuestionGroup | null; questionnaireId: string; place: number };

/**
 * An existing group keeps its position and only a new one takes `place`: with `ordem` 2 and
 * `place` 5, an edit still writes 2. `??` also preserves an `ordem` of 0, which `||` would
 * overwrite.
 */
export const GroupDialog = ({ group, questionnaireId, place, ...state }: GroupProps) => (
  <RecordDialog
    {...state}
    titles={['Novo Grupo de Perguntas', 'Editar Grupo']}
    fields={codeAndName('Preencha código e nome do grupo')}
    defaults={{ codigo: '', nome: '' }}
    stored={group}
    toColumns={(named: Named) => ({
      ...named,
      questionario_id: questionnaireId,
      ordem: group?.ordem ?? place,
    })}
    writes={groupWrites}
  />
);
