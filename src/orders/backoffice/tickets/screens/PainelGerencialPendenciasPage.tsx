/*
 * Shows managers how the sectors keep their deadlines, which causes recur and who has the most
 * open work, and offers an AI analysis on request. The page owns the three queries so that one
 * refresh can first have the backend update its figures and then read them all again. Sections
 * draw their own query, so one can wait or be empty while the others show data. The analysis is
 * separate: it runs on a click and keeps its result in local state.
 */
import { Button, Progress, SimpleGrid } from '@mantine/core';
import { IconArrowLeft, IconBulb, IconRefresh, IconSparkles } from '@tabler/icons-react';
import { useState } from 'react';
import { Link } from 'react-router';
import { QueryState } from '@/kit/lists/QueryState';
import parts from '@/kit/look/parts.module.css';
import { StatusPill } from '@/kit/marks/StatusPill';
import { Section } from '@/kit/page/Section';
import { explainFailure } from '@/shared/errors';
import { notice } from '@/shared/notices';
import { formatNumber } from '@/shared/numbers';
import { countOf } from '@/shared/text';
import { AppPage } from '@/shell/components/AppPage';
import { ChamadoKpis } from '../components/ChamadoKpis';
import styles from '../components/tickets.module.css';
import { type CausaRaiz, useChamadoAiCausaRaiz } from '../data/chamadoAi';
import {
  refreshChamadosKpis,
  useChamadoPerfis,
  useChamadosKpisSetor,
  useChamadosKpisVendedor,
  useChamadosTopCausas,
} from '../data/chamados';
import { chamadoSetores, wordOf } from '../rules/vocabulary';

/**
 * The rows are cut in the order the backend returns them; nothing is sorted here, so the rank
 * shown is that order.
 */
const REQUESTERS_SHOWN = 10;
/**
 * The section heading spells out 30 days as text, so a change here must be made there too.
 */
const ANALYSED_DAYS = 30;

/** How fast the sectors answer, and what comes back again and again. */
export function PainelGerencialPendenciasPage() {
  const setores = useChamadosKpisSetor();
  const solicitantes = useChamadosKpisVendedor();
  const causas = useChamadosTopCausas();
  const [isRefreshing, setIsRefreshing] = useState(false);

  // The backend has to finish first; refetching at the same time could read the figures from
  // before the update. The three reads do not depend on one another and run together.
  async function refresh() {
    setIsRefreshing(true);
    try {
      await refreshChamadosKpis();
      // By default refetch resolves even when the request fails. Without this option the catch
      // would be skipped and the success notice shown over old figures.
      const read = { throwOnError: true };
      await Promise.all([setores.refetch(read), solicitantes.refetch(read), causas.refetch(read)]);
      notice.success('KPIs atualizados');
    } catch (error) {
      notice.error('Erro ao atualizar', { description: explainFailure(error) });
    } finally {
      // Runs after success and failure alike, so the button does not stay in its loading state.
      setIsRefreshing(false);
    }
  }

  return (
    <AppPage title="Painel Gerencial — Pendências" subtitle="Indicadores de SLA, setores e reincidências">
      <div className={styles.bar}>
        <Button
          component={Link}
          to="/operacoes"
          variant="default"
          leftSection={<IconArrowLeft size={18} aria-hidden />}
        >
          Voltar
        </Button>
        <Button
          variant="default"
          leftSection={<IconRefresh size={18} aria-hidden />}
          loading={isRefreshing}
          onClick={refresh}
        >
          Atualizar KPIs
        </Button>
      </div>
      <ChamadoKpis />
      <Section title="SLA e Volume por Setor">
        <QueryState
          query={setores}
          empty={{ title: 'Sem dados ainda.', text: 'Os números vêm dos chamados abertos pela equipe.' }}
        >
          {(rows) => rows.map((row) => <SetorFigures key={row.setor_destino} {...row} />)}
        </QueryState>
      </Section>
      <SimpleGrid cols={{ base: 1, md: 2 }} spacing="md">
        <Section title="Top 10 — Causas mais frequentes">
          <QueryState query={causas} empty={{ title: 'Sem dados.' }}>
            {(rows) => (
              <ol className={styles.ranking}>
                {rows.map(({ titulo, count }, index) => (
                  <li key={titulo}>
                    <span>
                      {index + 1}. {titulo}
                    </span>
                    <StatusPill size="sm" tone="neutral" label={String(count)} />
                  </li>
                ))}
              </ol>
            )}
          </QueryState>
        </Section>
        <Section title="Top solicitantes (volume aberto)">
          <QueryState query={solicitantes} empty={{ title: 'Sem dados.' }}>
            {(rows) => <Requesters rows={rows.slice(0, REQUESTERS_SHOWN)} />}
          </QueryState>
        </Section>
      </SimpleGrid>
      <RootCauses />
    </AppPage>
  );
}

/**
 * Taken from the hook's own answer, so a change in the backend function's type shows up here as a
 * compile error.
 */
type SetorRow = NonNullable<ReturnType<typeof useChamadosKpisSetor>['data']>[number];

/**
 * Goes by the unrounded value: 90 is green, 89.6 is yellow although its label reads "90% SLA", 70
 * is still yellow and anything lower is red.
 */
const slaColour = (percent: number) => {
  if (percent >= 90) return 'green';
  return percent >= 70 ? 'yellow' : 'red';
};

function SetorFigures({ setor_destino, abertos, atrasados, criticos, ...row }: SetorRow) {
  // A sector without a percentage is treated as 0, which gives an empty bar, the red colour and
  // "0% SLA".
  const percent = row.sla_cumprimento_pct ?? 0;
  // Null and 0 both appear as a dash, because the check below is for truthiness.
  const hours = row.tempo_medio_horas;
  // The bar is capped at 100 while the label is not: 104 fills the bar and reads "104% SLA". The
  // pills for late and critical tickets appear from a count of 1.
  return (
    <div className={styles.sector}>
      <div className={styles.bar}>
        <div className={styles.pills}>
          <strong>{wordOf(chamadoSetores, setor_destino)}</strong>
          <StatusPill size="sm" tone="neutral" label={countOf(abertos, 'aberto', 'abertos')} />
          {atrasados > 0 && (
            <StatusPill size="sm" tone="danger" label={countOf(atrasados, 'atrasado', 'atrasados')} />
          )}
          {criticos > 0 && (
            <StatusPill size="sm" tone="orange" label={countOf(criticos, 'crítico', 'críticos')} />
          )}
        </div>
        <span className={parts.quiet}>Tempo médio: {hours ? `${formatNumber(hours, 1, 1)}h` : '—'}</span>
      </div>
      <div className={styles.meter}>
        <Progress
          value={Math.min(100, percent)}
          color={slaColour(percent)}
          aria-label={`SLA de ${wordOf(chamadoSetores, setor_destino)}`}
        />
        <span>{Math.round(percent)}% SLA</span>
      </div>
    </div>
  );
}

type RequesterRow = NonNullable<ReturnType<typeof useChamadosKpisVendedor>['data']>[number];

function Requesters({ rows }: { rows: readonly RequesterRow[] }) {
  // Until the profiles arrive the list is empty, so the rows appear at once with shortened ids and
  // gain their names later.
  const profiles = useChamadoPerfis(rows.map(({ user_id }) => user_id)).data ?? [];
  // Follows the same order as nomeDoPerfil, name before email, but ends in the first 8 characters
  // of the id, since a full one would crowd the ranking.
  const nameOf = (userId: string) => {
    const profile = profiles.find(({ id }) => id === userId);
    return profile?.nome || profile?.email || <code>{userId.slice(0, 8)}…</code>;
  };
  return (
    <ol className={styles.ranking}>
      {rows.map(({ user_id, em_aberto, atrasados }, index) => (
        <li key={user_id}>
          <span>
            {index + 1}. {nameOf(user_id)}
          </span>
          {atrasados > 0 && <StatusPill size="sm" tone="danger" label={`${atrasados} atr`} />}
          <StatusPill size="sm" tone="neutral" label={countOf(em_aberto, 'aberto', 'abertos')} />
        </li>
      ))}
    </ol>
  );
}

function RootCauses() {
  // Null until an analysis has succeeded. It is set on success alone, so a failed or running
  // repeat leaves the previous result on the screen.
  const [result, setResult] = useState<CausaRaiz | null>(null);
  // A mutation and not a query, so the analysis does not start on opening the page or repeat
  // itself in the background. The button is disabled while one is pending, which prevents a second
  // run from the same click target.
  const analyse = useChamadoAiCausaRaiz();
  // The recommendations heading is dropped when the list is empty, while the analysis and the size
  // of its sample are still shown.
  return (
    <Section
      title="Causa-raiz com IA (últimos 30 dias)"
      actions={
        <Button
          variant="default"
          leftSection={<IconSparkles size={18} aria-hidden />}
          disabled={analyse.isPending}
          onClick={() => analyse.mutate({ dias: ANALYSED_DAYS }, { onSuccess: setResult })}
        >
          {analyse.isPending ? 'Analisando…' : 'Analisar agora'}
        </Button>
      }
    >
      {result ? (
        <div className={styles.stack}>
          <p className={styles.text}>{result.analise}</p>
          {result.recomendacoes.length > 0 && (
            <div>
              <h3 className={styles.subtitle}>Recomendações</h3>
              <ul className={styles.ranking}>
                {result.recomendacoes.map((text) => (
                  <li key={text}>
                    <span>
                      <IconBulb size={16} color="var(--warning)" aria-hidden /> {text}
                    </span>
                  </li>
                ))}
              </ul>
            </div>
          )}
          <p className={parts.quiet}>Baseado em {result.amostra} chamados.</p>
        </div>
      ) : (
        <p className={parts.quiet}>
          Clique em "Analisar agora" para que a IA identifique padrões e recomende ações.
        </p>
      )}
    </Section>
  );
}
