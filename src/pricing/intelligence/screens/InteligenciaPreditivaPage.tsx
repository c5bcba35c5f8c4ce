import { Alert } from '@mantine/core';
import { IconBrain, IconChartDots, IconNotebook } from '@tabler/icons-react';
import { AddressTabs } from '@/kit/page/AddressTabs';
import { AppPage } from '@/shell/components/AppPage';
import styles from '../components/intelligence.module.css';
import { MlBaselineTab } from '../components/MlBaselineTab';
import { MlModelCard } from '../components/MlModelCard';
import { NotebooksTab } from '../components/NotebooksTab';

const models = (
  <div className={styles.halves}>
    <MlModelCard
      tipo="aceite"
      titulo="Probabilidade de Aceite"
      descricao="Reordena sugestões pelo que o vendedor tem mais chance de fechar."
    />
    <MlModelCard
      tipo="churn"
      titulo="Score de Churn"
      descricao="Refina o evento de risco no Radar com probabilidade calibrada."
    />
  </div>
);

/** How the two predictive models are used, and what they have to beat. */
export const InteligenciaPreditivaPage = () => (
  <AppPage
    title="Inteligência Preditiva"
    subtitle="ML para ranquear sugestões e prever risco de churn"
    back="/configuracoes"
  >
    <Alert title="Como funciona" icon={<IconBrain aria-hidden />}>
      Os modelos são treinados manualmente em notebooks (Colab) e gravam predições no banco. As Edge Functions
      atuais consomem essas predições com fallback para a heurística existente. Comece pelo modo <b>Shadow</b>{' '}
      para validar antes de ativar.
    </Alert>
    <AddressTabs
      label="Inteligência Preditiva"
      tabs={[
        { id: 'baseline', label: 'Baseline', icon: IconChartDots, content: <MlBaselineTab /> },
        { id: 'modelos', label: 'Modelos', icon: IconBrain, content: models },
        { id: 'notebooks', label: 'Notebooks', icon: IconNotebook, content: <NotebooksTab /> },
      ]}
    />
  </AppPage>
);
