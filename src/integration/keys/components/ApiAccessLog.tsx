/*
 * Shows the API requests that useApiAccessLogs delivers, one list item each. QueryState takes the
 * query and hands its rows to the render function. A status below 400 gets a light gray badge, any
 * other a filled red one.
 */
import { Badge } from '@mantine/core';
import { QueryState } from '@/kit/lists/QueryState';
import { Section } from '@/kit/page/Section';
import { formatLogTime } from '@/shared/dates';
import { useApiAccessLogs } from '../data/apiKeys';
import styles from './ApiAccessLog.module.css';

/**
 * The response time goes through Boolean because React would print a bare 0 as text; a time of 0
 * or null is left out.
 */
export function ApiAccessLog() {
  const logs = useApiAccessLogs();
  return (
    <Section title="Últimas Requisições">
      <QueryState query={logs} empty={{ title: 'Nenhum log de acesso' }}>
        {(rows) => (
          <ul className={styles.requests} aria-label="Últimas Requisições">
            {rows.map(({ id, status_code, endpoint, response_time_ms, created_at }) => (
              <li key={id} className={styles.request}>
                <Badge
                  variant={status_code < 400 ? 'light' : 'filled'}
                  color={status_code < 400 ? 'gray' : 'red'}
                >
                  {status_code}
                </Badge>
                <code>{endpoint}</code>
                <span className={styles.when}>
                  {Boolean(response_time_ms) && <span>{response_time_ms}ms</span>}
                  <time dateTime={created_at}>{formatLogTime(created_at)}</time>
                </span>
              </li>
            ))}
          </ul>
        )}
      </QueryState>
    </Section>
  );
}
