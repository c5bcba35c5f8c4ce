import { IconRouteOff } from '@tabler/icons-react';
import { useParams } from 'react-router';
import { useLeavePage } from '@/kit/dialogs/backButton';
import { useAskBeforeLeaving } from '@/kit/dialogs/useAskBeforeLeaving';
import { QueryState } from '@/kit/lists/QueryState';
import { AppPage } from '@/shell/components/AppPage';
import { RoteiroEditor } from '../components/RoteiroEditor';
import { usePlanEditor } from '../components/usePlanEditor';
import { type RoteiroComItens, useRoteiro } from '../data/roteiros';

const HOME = '/roteirizacao';

export function RoteiroEditorPage() {
  const { id } = useParams();
  const roteiro = useRoteiro(id);
  if (!id) return <EditorPage key="novo" roteiro={null} />;
  // A plan begins to be edited as it is stored now, not as a saved copy had it.
  if (roteiro.data && !roteiro.isFetching) return <EditorPage key={id} roteiro={roteiro.data} />;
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
