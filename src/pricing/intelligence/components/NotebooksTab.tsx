/*
 * Tells the user how to retrain the models by hand, as fixed text with a list of the notebooks.
 * Nothing is loaded or started from here.
 */
import { Code } from '@mantine/core';
import parts from '@/kit/look/parts.module.css';
import { Section } from '@/kit/page/Section';
import styles from './intelligence.module.css';

/**
 * Pairs of file name and purpose. The name also serves as the list key, so it must be unique.
 */
const notebooks = [
  ['01_baseline.ipynb', 'Mede aceite e churn atuais (não treina nada).'],
  ['02_train_aceite.ipynb', 'Treina XGBoost de probabilidade de aceite.'],
  ['03_train_churn.ipynb', 'Treina XGBoost de score de churn.'],
];

/**
 * The last step names the modes as the model card's buttons do, Shadow before Ativo, so
 * predictions are logged before they are applied.
 */
export const NotebooksTab = () => (
  <Section
    title="Como retreinar"
    description={
      <>
        Os notebooks de treino ficam em <Code>ml/notebooks</Code> no repositório.
      </>
    }
  >
    <ol>
      <li>Abra o notebook desejado no Google Colab.</li>
      <li>
        Configure as variáveis de ambiente do Colab (Runtime → Secrets): <Code>SUPABASE_URL</Code>{' '}
        <Code>SUPABASE_SERVICE_ROLE_KEY</Code> <Code>TENANT_ID</Code>
      </li>
      <li>Rode todas as células. O notebook treina, mostra métricas e faz upsert das predições.</li>
      <li>
        Volte a esta página, alterne o modelo para <b>Shadow</b>, depois <b>Ativo</b>.
      </li>
    </ol>
    <ul className={styles.rows}>
      {notebooks.map(([name, text]) => (
        <li key={name}>
          <div className={styles.main}>
            <Code>{name}</Code>
            <p className={parts.quiet}>{text}</p>
          </div>
        </li>
      ))}
    </ul>
  </Section>
);
