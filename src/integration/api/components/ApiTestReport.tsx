/*
 * Shows what one test of an address found, leaving out each part the result has nothing for, and
 * scrolls itself into view when it appears.
 */
import { Badge } from '@mantine/core';
import parts from '@/kit/look/parts.module.css';
import type { ApiTestResult } from '../data/apiSources';
import styles from './api.module.css';

/** Comes into sight by itself: it stands below a long form. */
const scrollTo = (report: HTMLElement | null) => report?.scrollIntoView({ block: 'end' });

/**
 * `scrollTo` is one constant function, so React calls it on mounting and unmounting and not on
 * each render; written inline, it would scroll at every keystroke in the form. The dialog clears
 * the old result before a new test, so each answer mounts a new report and scrolls again. A count
 * of 0 gets no badge, just like a missing one, while a sample of null is still shown, as only
 * undefined hides it.
 */
export const ApiTestReport = ({ result }: { result: ApiTestResult }) => (
  <section ref={scrollTo} className={styles.frame} aria-label="Resultado do Teste" aria-live="polite">
    <strong>Resultado do Teste</strong>
    <div className={parts.toolbar}>
      <Badge tt="none" color={result.status >= 400 ? 'red' : 'green'}>
        Status: {result.status}
      </Badge>
      {result.is_json && (
        <Badge tt="none" variant="light">
          JSON válido
        </Badge>
      )}
      {Boolean(result.total_records) && (
        <Badge tt="none" variant="light">
          {result.total_records} registros
        </Badge>
      )}
    </div>
    {result.fields && result.fields.length > 0 && (
      <>
        <span className={styles.caption}>Campos detectados (clique para mapear na aba Mapeamento):</span>
        <div className={parts.toolbar}>
          {result.fields.map((name) => (
            <Badge key={name} tt="none" variant="default" className={styles.code}>
              {name}
            </Badge>
          ))}
        </div>
      </>
    )}
    {result.sample !== undefined && (
      <details>
        <summary>Ver amostra</summary>
        <pre className={styles.json}>{JSON.stringify(result.sample, null, 2)}</pre>
      </details>
    )}
  </section>
);
