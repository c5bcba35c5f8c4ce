/*
 * Edits one visit plan, a new one or a stored one, depending on whether the address has an id. A
 * stored plan is loaded first and EditorPage is mounted only once its data is there, so
 * usePlanEditor begins with a whole plan, or with null for a new one.
 */
import { IconRouteOff } from '@tabler/icons-react';
import { useParams } from 'react-router';
import { useLeavePage } from '@/kit/dialogs/backButton';
import { useAskBeforeLeaving } from '@/kit/dialogs/useAskBeforeLeaving';
import { QueryState } from '@/kit/lists/QueryState';
import { useFreshStart } from '@/kit/records/useFreshStart';
import { AppPage } from '@/shell/components/AppPage';
import { RoteiroEditor } from '../components/RoteiroEditor';
import { usePlanEditor } from '../components/usePlanEditor';
import { type RoteiroComItens, useRoteiro } from '../data/roteiros';

const HOME = '/roteirizacao';

export function RoteiroEditorPage() {
  const { id } = useParams();
  // The keys make React mount afresh when the id changes, so the editor state of one plan isn't
  // carried into another.
  return id ? <StoredPlan key={id} id={id} /> : <EditorPage key="novo" roteiro={null} />;
}

function StoredPlan({ id }: { id: string }) {
  const roteiro = useFreshStart(useRoteiro(id));
  // Whatever has no data falls through to QueryState, including null for a plan that is gone. Its
  // child can therefore render nothing.
  if (roteiro.data) return <EditorPage roteiro={roteiro.data} />;
  return (
    <AppPage title="Editar Roteiro" back={HOME}>
      <QueryState
        query={roteiro}
        isEmpty={(found) => found === null}
        empty={{ icon: IconRouteOff, title: 'Este roteiro não existe mais' }}
      >
        {() => null}
      </QueryState>
    </AppPage>
  );
}

function EditorPage({ roteiro }: { roteiro: RoteiroComItens | null }) {
  const leavePage = useLeavePage();
  const editor = usePlanEditor(roteiro);
  // The back control asks first while isChanged is true; onSalvar calls leavePage directly and
  // skips the question.
  const leave = useAskBeforeLeaving(editor.isChanged, HOME, {
    title: 'Descartar alterações?',
    message: 'O roteiro ainda não foi salvo.',
    confirmLabel: 'Descartar',
    cancelLabel: 'Continuar editando',
  });

  return (
    <AppPage title={editor.isNew ? 'Novo Roteiro' : 'Editar Roteiro'} back={() => leave()}>
      <RoteiroEditor editor={editor} onSalvar={() => void leavePage(HOME)} />
    </AppPage>
  );
}
