/*
 * Draws one exception as a card: its pills and optional stake on top, then the description, the
 * people and the advised action. The severity colours the card and the type's look colours the
 * icon, so each can change without the other. Nothing is computed or kept here; vendedor and
 * cliente are optional, and a link is drawn for whichever is present.
 */
import { IconArrowRight, IconBulb, type TablerIcon } from '@tabler/icons-react';
import type { ReactNode } from 'react';
import { Link } from 'react-router';
import { StatusPill } from '@/kit/marks/StatusPill';
import { toneClass } from '@/kit/marks/tones';
import { type RadarException, severityConfig } from '../rules/exceptions';
import styles from './ExceptionRow.module.css';

type Props = {
  exception: RadarException;
  /**
   * Belongs to the exception's type, not to its severity. It is spread whole into StatusPill, so a
   * further key would arrive there as a prop.
   */
  look: { label: string; tone: string };
  icon: TablerIcon;
  /** What is at stake, at the right. */
  value?: ReactNode;
};

/** What is wrong, with whom, and what to do; leads to the people behind it. */
export function ExceptionRow({ exception, look, icon: Icon, value }: Props) {
  const { severidade, vendedor, cliente, descricao, acao } = exception;
  // Has an entry for each Severity and therefore no fallback; any other value would fail at
  // severity.tone below.
  const severity = severityConfig[severidade];
  return (
    <article className={`${styles.row} ${toneClass(severity.tone)}`}>
      <Icon size={22} className={`${styles.icon} ${toneClass(look.tone)}`} aria-hidden />
      <div className={styles.body}>
        <div className={styles.head}>
          <span className={styles.pills}>
            <StatusPill size="sm" {...severity} />
            <StatusPill size="sm" {...look} />
          </span>
          {value && <strong className={styles.value}>{value}</strong>}
        </div>
        <p className={styles.text}>{descricao}</p>
        <div className={styles.people}>
          {vendedor && (
            <Link to={`/lideranca/vendedor/${vendedor.id}`}>
              {vendedor.nome} <IconArrowRight size={15} aria-hidden />
            </Link>
          )}
          {cliente && (
            <span>
              Cliente: <Link to={`/clientes/${cliente.id}/saude`}>{cliente.nome}</Link>
            </span>
          )}
        </div>
        <p className={styles.deed}>
          <IconBulb size={15} aria-hidden /> {acao}
        </p>
      </div>
    </article>
  );
}
