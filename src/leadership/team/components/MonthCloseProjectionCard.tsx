/*
 * Draws the projected close of the month for a team from figures computed elsewhere. The outer
 * card handles the state of the query, the missing goal and the pill for the probability. The
 * inner part is drawn only with a goal above zero, and shows progress, projected close, pace and
 * the sellers who are behind.
 */
import { Progress, Text } from '@mantine/core';
import { IconChevronRight } from '@tabler/icons-react';
import { Link } from 'react-router';
import { QueryState } from '@/kit/lists/QueryState';
import { FigureRow } from '@/kit/marks/FigureRow';
import { StatusPill } from '@/kit/marks/StatusPill';
import { toneClass } from '@/kit/marks/tones';
import { Section } from '@/kit/page/Section';
import { formatMoneyShort } from '@/shared/money';
import { formatPercent, wholePercentReached } from '@/shared/numbers';
import type { QueryLike } from '@/shared/queryLike';
import { salesCounted } from '@/shared/salesCounted';
import { type MonthCloseProjection, probabilityBandConfig } from '../rules/projection';
import styles from './team.module.css';

/**
 * Limits the list of names only; the counts below it still cover the whole team.
 */
const SHOWN_SHORTFALLS = 3;

/** Where the month will close at today's pace, and who holds it back. */
export function MonthCloseProjectionCard({
  query,
}: {
  /**
   * Only the projection is required of the data, so a query that carries more figures of the team
   * can be passed in as it is.
   */
  query: QueryLike<{ projection: MonthCloseProjection }>;
}) {
  // The heading is drawn before the data arrives, so the empty object keeps the destructuring from
  // failing and leaves both values undefined.
  const { metaMes, probabilidadeMeta } = query.data?.projection.resumo ?? {};
  // Without a goal there is nothing to be probable about, so a goal of zero hides the pill even if
  // a probability was computed.
  const band = metaMes && probabilidadeMeta ? probabilityBandConfig[probabilidadeMeta] : null;
  return (
    <Section
      title="Projeção de Fechamento"
      description={salesCounted.billed}
      actions={band && <StatusPill tone={band.tone} label={band.label} />}
    >
      <QueryState query={query}>
        {({ projection }) =>
          projection.resumo.metaMes > 0 ? (
            <Projection {...projection} />
          ) : (
            <Text c="dimmed">Nenhuma meta configurada para este período</Text>
          )
        }
      </QueryState>
    </Section>
  );
}

/**
 * Relies on the caller for a goal above zero, and does not handle its absence here.
 */
function Projection({ resumo, porVendedor }: MonthCloseProjection) {
  // Both values are differences, so an explicit plus is added where they are positive and a
  // negative number brings its own minus. A gap of exactly zero counts as reached and gets the
  // plus and the success tone, while an unchanged pace shows no pill.
  const { gap, variacaoRitmo } = resumo;
  // The filter keeps the given order, which puts the largest gap first, so cutting after it leaves
  // the three worst. Cutting before it could spend places on sellers who are on course.
  const shortfalls = porVendedor
    .filter(({ status }) => status === 'critico' || status === 'abaixo')
    .slice(0, SHOWN_SHORTFALLS);
  // The bar stops at 100 because it cannot be more than full, while the text below starts from the
  // uncapped percentage. The counts at the end can exceed the names listed, since a seller who
  // sold nothing is counted but does not appear in porVendedor.
  return (
    <>
      <div className={styles.ends}>
        <span>
          Realizado: <strong>{formatMoneyShort(resumo.realizadoAtual)}</strong>
        </span>
        <span>
          Meta: <strong>{formatMoneyShort(resumo.metaMes)}</strong>
        </span>
      </div>
      <Progress value={Math.min(100, resumo.percentualMeta)} size="lg" my={6} aria-label="Meta do mês" />
      <div className={styles.ends}>
        <Text size="sm" c="dimmed">
          {formatPercent(wholePercentReached(resumo.percentualMeta))}
        </Text>
        <Text size="sm" c="dimmed">
          Faltam {resumo.diasUteisRestantes} dias úteis
        </Text>
      </div>
      <FigureRow
        plain
        figures={[
          { key: 'projecao', title: 'Projeção', value: formatMoneyShort(resumo.projecaoFechamento) },
          {
            key: 'gap',
            title: 'Gap',
            value: `${gap >= 0 ? '+' : ''}${formatMoneyShort(gap)}`,
            tone: gap >= 0 ? 'success' : 'danger',
          },
        ]}
      />
      <div className={styles.ends}>
        <span>
          Ritmo atual: <strong>{formatMoneyShort(resumo.mediaDiariaAtual)}/dia</strong>
        </span>
        {variacaoRitmo !== 0 && (
          <StatusPill
            size="sm"
            tone={variacaoRitmo > 0 ? 'success' : 'danger'}
            label={`${variacaoRitmo > 0 ? '+' : ''}${formatPercent(variacaoRitmo, 0)}`}
          />
        )}
      </div>
      {shortfalls.length > 0 && (
        <div>
          <strong>Atenção necessária:</strong>
          <ul className={styles.links}>
            {shortfalls.map((seller) => (
              <li key={seller.vendedorId}>
                <Link to={`/lideranca/vendedor/${seller.vendedorId}`}>
                  <span className={styles.linkText}>{seller.vendedorNome}</span>
                  <span className={`${styles.toned} ${toneClass(seller.gap < 0 ? 'danger' : 'neutral')}`}>
                    {formatMoneyShort(seller.gap)}
                  </span>
                  <IconChevronRight size={18} aria-hidden />
                </Link>
              </li>
            ))}
          </ul>
        </div>
      )}
      <ul className={styles.pace}>
        {(
          [
            ['success', resumo.vendedoresAcimaRitmo, 'acima'],
            ['warning', resumo.vendedoresNoRitmo, 'no ritmo'],
            ['danger', resumo.vendedoresAbaixoRitmo, 'abaixo'],
          ] as const
        ).map(([tone, count, label]) => (
          <li key={label} className={toneClass(tone)}>
            <i aria-hidden />
            {count} {label}
          </li>
        ))}
      </ul>
    </>
  );
}
