/*
 * Lets the server simulate an import of a stored source and shows the counts, warnings and a
 * preview. Only the id goes out, and the mutation itself holds the result, so nothing is kept once
 * the component is unmounted.
 */
import { Badge, Button } from '@mantine/core';
import { IconTestPipe } from '@tabler/icons-react';
import parts from '@/kit/look/parts.module.css';
import { useDryRun } from '../data/apiSources';
import styles from './api.module.css';

/**
 * Further warnings are only counted: of 8, the list shows 5 and then '+ 3 avisos adicionais'.
 */
const SHOWN_WARNINGS = 5;
/** It comes below a long list of fields. */
const showIt = (result: HTMLElement | null) => result?.scrollIntoView({ block: 'center' });

/** What the stored source would write; changes in the open form don't count yet. */
export function DryRun({ sourceId }: { sourceId: string }) {
  const run = useDryRun();
  // With no result during a run, the block below is taken out and mounted again, and that is what
  // makes `showIt` scroll to each new result.
  const result = run.isPending ? undefined : run.data;
  // The total covers the whole import while the preview may hold fewer records, such as 20 of 45
  // in the tests. Warnings use their place as key because two may read the same, and each run
  // replaces the list as a whole.
  return (
    <section className={styles.frame} aria-label="Dry-run (simulação)">
      <div className={parts.line} data-spread>
        <div>
          <strong>Dry-run (simulação)</strong>
          <p className={parts.quiet}>Executa a importação sem gravar dados — mostra o preview e validações</p>
        </div>
        <Button
          variant="default"
          leftSection={<IconTestPipe size={18} aria-hidden />}
          loading={run.isPending}
          onClick={() => run.mutate(sourceId)}
        >
          Simular
        </Button>
      </div>
      {result && (
        <>
          <div ref={showIt} className={parts.toolbar}>
            <Badge tt="none" variant="light">
              {result.total} registros
            </Badge>
            {result.warnings.length > 0 && (
              <Badge tt="none" color="red">
                {result.warnings.length} avisos
              </Badge>
            )}
          </div>
          {result.warnings.length > 0 && (
            <ul className={styles.warnings}>
              {result.warnings.slice(0, SHOWN_WARNINGS).map((warning, place) => (
                <li key={place}>⚠ {warning}</li>
              ))}
              {result.warnings.length > SHOWN_WARNINGS && (
                <li>+ {result.warnings.length - SHOWN_WARNINGS} avisos adicionais</li>
              )}
            </ul>
          )}
          <details open>
            <summary>
              Ver preview dos dados ({Math.min(20, result.preview.length)} primeiros registros)
            </summary>
            <pre className={styles.json}>{JSON.stringify(result.preview, null, 2)}</pre>
          </details>
        </>
      )}
    </section>
  );
}
