/*
 * Shows how the API is called: a list of fixed facts, the filter operators, and code samples with
 * a copy button each. The facts are plain text here, so a change of the limit or the operators
 * must be repeated by hand.
 */
import { Code } from '@mantine/core';
import { functionsUrl } from '@/backend/env';
import { FactList } from '@/kit/lists/FactList';
import parts from '@/kit/look/parts.module.css';
import { CopyTextButton } from '@/kit/marks/CopyTextButton';
import { Section } from '@/kit/page/Section';
import { apiDocSamples } from '../rules/apiDocSamples';
import styles from './ApiDocsCard.module.css';

/**
 * Built once as the module loads, from the base URL alone; no real key is passed in.
 */
const samples = apiDocSamples(functionsUrl);

/**
 * A sample's title is its React key, heading and accessible name at once, so titles must differ.
 */
export const ApiDocsCard = () => (
  <Section title="Documentação da API">
    <FactList
      facts={[
        [
          'Autenticação:',
          <span key="header">
            Header <Code>X-API-Key</Code>
          </span>,
        ],
        [
          'Método:',
          <span key="method">
            Somente <Code>GET</Code>
          </span>,
        ],
        ['Limite por request:', '10.000 registros'],
        ['Filtros:', <Code key="filters">filters=campo:operador:valor</Code>],
      ]}
    />
    <p className={parts.quiet}>Operadores: eq, neq, gt, gte, lt, lte, like, ilike, is</p>
    {samples.map(({ title, code }) => (
      <section key={title} className={styles.sample} aria-label={title}>
        <div className={parts.line} data-spread>
          <h3>{title}</h3>
          <CopyTextButton text={code} withText success="Código copiado!" size="compact-sm" />
        </div>
        <pre className={styles.code}>{code}</pre>
      </section>
    ))}
  </Section>
);
