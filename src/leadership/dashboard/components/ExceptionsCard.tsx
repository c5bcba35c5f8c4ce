/*
 * Condenses the exception radar into a dashboard card with the summary counts on top and a few
 * exceptions below as links. An exception with a salesperson leads to that person's page, any
 * other to the radar. One query feeds both parts: the counts wait for its data, while QueryState
 * stands in for the list until then.
 */
import { Button } from '@mantine/core';
import { IconChevronRight } from '@tabler/icons-react';
import { Link } from 'react-router';
import { QueryState } from '@/kit/lists/QueryState';
import { StatusPill } from '@/kit/marks/StatusPill';
import { Section } from '@/kit/page/Section';
import { countOf } from '@/shared/text';
import { useExceptionRadar } from '../../radar/data/radar';
import { severityConfig } from '../../radar/rules/exceptions';
import styles from '../../team/components/team.module.css';

/**
 * The cut is made from the front without sorting, so the order in which the radar delivers
 * excecoes decides which ones appear.
 */
const SHOWN = 4;

/** Who needs the leader today, and why. Nothing while nobody does; a radar that could not be read says so. */
export function ExceptionsCard() {
  const radar = useExceptionRadar();
  // The zeros also stand in while nothing has been read yet, so they cannot by themselves mean
  // that all is quiet.
  const { criticos = 0, alertas = 0 } = radar.data?.resumo ?? {};
  // Asking for radar.data first keeps the card in place while loading or after a failure; with the
  // sum alone, 0 + 0 would hide it in those cases too.
  if (radar.data && criticos + alertas === 0) return null;
  return (
    <Section
      title="Exceções detectadas"
      description={
        radar.data && `${countOf(criticos, 'crítico', 'críticos')}, ${countOf(alertas, 'alerta', 'alertas')}`
      }
      actions={
        <Button
          component={Link}
          to="/lideranca/radar-excecoes"
          variant="default"
          rightSection={<IconChevronRight size={16} aria-hidden />}
        >
          Ver Radar
        </Button>
      }
    >
      <QueryState query={radar}>
        {({ excecoes }) => (
          <ul className={styles.links}>
            {excecoes.slice(0, SHOWN).map(({ severidade, vendedor, cliente, descricao }, index) => (
              <li key={index}>
                <Link to={vendedor ? `/lideranca/vendedor/${vendedor.id}` : '/lideranca/radar-excecoes'}>
                  <span className={styles.linkText}>
                    {vendedor?.nome}
                    <small>
                      {cliente && `${cliente.nome}: `}
                      {descricao}
                    </small>
                  </span>
                  <StatusPill size="sm" {...severityConfig[severidade]} />
                  <IconChevronRight size={18} aria-hidden />
                </Link>
              </li>
            ))}
          </ul>
        )}
      </QueryState>
    </Section>
  );
}
