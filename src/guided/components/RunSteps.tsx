/*
 * Lists a playbook's steps with the state of each in the run, and moves the run on. The step at
 * hand and the button below share one function and one mutation, so a pending update blocks both.
 * Moving on from the last step completes the run.
 */
import { Button } from '@mantine/core';
import {
  IconArrowRight,
  IconCheck,
  IconCircle,
  IconCircleCheckFilled,
  IconCircleDot,
} from '@tabler/icons-react';
import type { Row } from '@/backend/types';
import { StatusPill } from '@/kit/marks/StatusPill';
import { useUpdateLeadExecucao } from '../data/runs';
import { isActive, type Run, stepState } from '../rules/playbook';
import styles from './PlaybookExecutionPanel.module.css';

const icons = { done: IconCircleCheckFilled, current: IconCircleDot, coming: IconCircle };

type Props = {
  steps: readonly Row<'playbook_etapas'>[];
  run: Run | null | undefined;
  /** Begins the run; missing where there is one, or nobody knows yet. */
  onStart?: () => void;
};

/** The way through the talk: a tap on the step at hand goes on. */
export function RunSteps({ steps, run, onStart }: Props) {
  const update = useUpdateLeadExecucao();
  // The position counts from 1, so with 5 steps a run at 5 is on its last one. The comparison also
  // holds for a run at 5 whose playbook has only 4 steps left.
  const isLast = run ? run.etapa_atual >= steps.length : false;

  // Undefined unless the run is active, which hides the button and leaves the step at hand as
  // plain text. Otherwise it moves from 2 to 3, say, or on the last step sets status and time and
  // leaves the position alone.
  const advance = isActive(run)
    ? () =>
        update.mutate({
          id: run.id,
          ...(isLast
            ? { status: 'concluido', completed_at: new Date().toISOString() }
            : { etapa_atual: run.etapa_atual + 1 }),
        })
    : undefined;

  return (
    <section className={styles.block}>
      <h3>Etapas do roteiro</h3>
      <ol className={styles.steps}>
        {steps.map(({ id, titulo, instrucoes, obrigatoria }, index) => {
          // The index counts from 0, the steps of a run from 1.
          const state = stepState(run, index + 1);
          const Icon = icons[state];
          // Steps that are not at hand can only begin a run. As onStart is missing once there is
          // one, steps done or still coming can't be tapped then.
          const onTap = state === 'current' ? advance : onStart;
          const Row = onTap ? 'button' : 'div';
          return (
            <li key={id}>
              <Row
                className={styles.step}
                data-state={state}
                aria-current={state === 'current' ? 'step' : undefined}
                {...(onTap && { type: 'button', onClick: onTap, disabled: update.isPending })}
              >
                <Icon size={20} aria-hidden />
                <span className={styles.words}>
                  <span className={styles.title}>{titulo}</span>
                  {state === 'current' && instrucoes && <span className={styles.typed}>{instrucoes}</span>}
                </span>
                {obrigatoria && state !== 'done' && <StatusPill size="sm" tone="warning" label="Obrig." />}
              </Row>
            </li>
          );
        })}
      </ol>
      {advance && (
        <Button
          loading={update.isPending}
          rightSection={
            isLast ? <IconCheck size={18} aria-hidden /> : <IconArrowRight size={18} aria-hidden />
          }
          onClick={advance}
        >
          {isLast ? 'Concluir Playbook' : 'Avançar Etapa'}
        </Button>
      )}
    </section>
  );
}
