/*
 * Lists the most urgent suggested actions, with customer, due day and potential value where these
 * are known. The query's state decides what is seen: skeletons while loading, nothing at all for
 * an empty list, otherwise the rows. Each row and the header button lead to the same page of
 * actions, not to a single action.
 */
import { Button, Skeleton } from '@mantine/core';
import { IconCalendar, IconChevronRight, IconSparkles } from '@tabler/icons-react';
import { Link } from 'react-router';
import { useUnifiedActions } from '@/customers/actions/data/recommendedActions';
import { actionPriorityTone, mostUrgent } from '@/customers/actions/rules/recommendedActions';
import { QueryState } from '@/kit/lists/QueryState';
import { StatusPill } from '@/kit/marks/StatusPill';
import { Section } from '@/kit/page/Section';
import { formatDayMonth } from '@/shared/dates';
import { formatMoney } from '@/shared/money';
import rows from './DayRow.module.css';
import { IconChip } from './IconChip';
import styles from './SuggestedActionsCard.module.css';

/**
 * Limits the rows, not the count in the header: with 7 suggestions the header says 7 and three
 * rows are drawn.
 */
const SHOWN = 3;

export function SuggestedActionsCard() {
  const actions = useUnifiedActions('sugerida');
  // The fallback 0 stands for not read yet as well, so the checks below also ask for actions.data.
  const count = actions.data?.length ?? 0;
  // Hides the card just for a list that was read and is empty. Loading and failure go on to
  // QueryState.
  if (actions.data && count === 0) return null;
  return (
    <Section
      title="Ações Sugeridas"
      description={actions.data && `${count} ${count === 1 ? 'oportunidade nova' : 'oportunidades novas'}`}
      actions={
        <Button component={Link} to="/acoes" variant="subtle" size="compact-sm" px={4}>
          Ver todas
        </Button>
      }
    >
      <QueryState query={actions} loading={[0, 1].map((row) => <Skeleton key={row} height={56} mb="xs" />)}>
        {(suggested) => (
          <div>
            {mostUrgent(suggested, SHOWN).map((action) => {
              // A missing or unlisted priority is drawn in neutral. An unlisted one still gets its
              // pill with the text as stored, a missing one gets none.
              const tone = actionPriorityTone[action.prioridade ?? ''] ?? 'neutral';
              return (
                <Link key={action.id} to="/acoes" className={rows.row}>
                  <IconChip icon={IconSparkles} tone={tone} />
                  <span className={rows.body}>
                    <span className={rows.head}>
                      <strong>{action.titulo}</strong>
                      {action.prioridade && <StatusPill size="sm" tone={tone} label={action.prioridade} />}
                    </span>
                    <span className={rows.line}>
                      <span className={rows.cut}>{action.cliente?.nome}</span>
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
                  <IconChevronRight size={18} className={rows.chevron} aria-hidden />
                </Link>
              );
            })}
          </div>
        )}
      </QueryState>
    </Section>
  );
}
