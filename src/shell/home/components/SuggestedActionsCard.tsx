/*
 * Lists a few suggested actions on the home page, with a link to the full list. One query feeds
 * both the count in the heading and the rows, which mostUrgent picks once QueryState hands over
 * the loaded data. Every row leads to the same actions page, not to its own action.
 */
import { Button, Skeleton } from '@mantine/core';
import { IconCalendar, IconChevronRight, IconSparkles } from '@tabler/icons-react';
import { Link } from 'react-router';
import { QueryState } from '@/kit/lists/QueryState';
import { StatusPill } from '@/kit/marks/StatusPill';
import { toneClass } from '@/kit/marks/tones';
import { Section } from '@/kit/page/Section';
import { formatDayMonth } from '@/shared/dates';
import { formatMoney } from '@/shared/money';
import { useUnifiedActions } from '@/shell/data/recommendedActions';
import { actionPriorityTone, mostUrgent } from '@/shell/rules/recommendedActions';
import styles from './home.module.css';

/**
 * Limits the rows but not the count: with 7 actions the heading says 7 while 3 is the limit handed
 * to mostUrgent.
 */
const SHOWN = 3;

export function SuggestedActionsCard() {
  const actions = useUnifiedActions('sugerida');
  const count = actions.data?.length ?? 0;
  // The test on data matters: while loading, count is 0 too, and leaving then would hide the
  // skeletons that QueryState draws.
  if (actions.data && count === 0) return null;
  return (
    <Section
      title="Ações Sugeridas"
      description={
        actions.data && `${count} ${count === 1 ? 'oportunidade pendente' : 'oportunidades pendentes'}`
      }
      actions={
        <Button component={Link} to="/acoes" variant="subtle" size="compact-md">
          Ver todas
        </Button>
      }
    >
      <QueryState query={actions} loading={[0, 1].map((row) => <Skeleton key={row} height={56} mb="xs" />)}>
        {(rows) => (
          <div>
            {mostUrgent(rows, SHOWN).map((action) => {
              // A priority that the table doesn't know falls back to 'neutral', and a missing one
              // also loses its pill. The potential value below is compared with 0 rather than
              // tested bare, because JSX would print a bare 0 as text.
              const tone = actionPriorityTone[action.prioridade ?? ''] ?? 'neutral';
              return (
                <Link key={action.id} to="/acoes" className={styles.action}>
                  <span className={`${styles.alertIcon} ${toneClass(tone)}`}>
                    <IconSparkles size={18} aria-hidden />
                  </span>
                  <span className={styles.visitBody}>
                    <span className={styles.visitHead}>
                      <strong>{action.titulo}</strong>
                      {action.prioridade && <StatusPill size="sm" tone={tone} label={action.prioridade} />}
                    </span>
                    <span className={styles.visitLine}>
                      {action.cliente?.nome}
                      {action.prazo_execucao && (
                        <>
                          <IconCalendar size={14} aria-hidden /> {formatDayMonth(action.prazo_execucao)}
                        </>
                      )}
                      {(action.valor_potencial ?? 0) > 0 && (
                        <b className={styles.potential}>{formatMoney(action.valor_potencial ?? 0)}</b>
                      )}
                    </span>
                  </span>
                  <IconChevronRight size={18} className={styles.chevron} aria-hidden />
                </Link>
              );
            })}
          </div>
        )}
      </QueryState>
    </Section>
  );
}
