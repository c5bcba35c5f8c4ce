/*
 * Shows what the last offline load left on this device: its scope, whether the critical steps
 * finished, whether offline reading is blocked, and the row count of each mirrored table. One
 * diagnostic query feeds everything. QueryState passes its result to the findings, while the copy
 * button serialises the same object, so a pasted report matches what the screen shows.
 */
import { Button, Group } from '@mantine/core';
import { IconCopy } from '@tabler/icons-react';
import { QueryState } from '@/kit/lists/QueryState';
import { KpiGrid, KpiTile } from '@/kit/marks/KpiTile';
import { Section } from '@/kit/page/Section';
import { notice } from '@/shared/notices';
import { formatNumber } from '@/shared/numbers';
import { type LoadDiagnostic, useLoadDiagnostic } from '../sync/syncReports';
import { RefreshButton } from './RefreshButton';
import { StepName } from './StepName';
import styles from './SyncReports.module.css';

export function OfflineLoadDiagnostics() {
  const diagnostic = useLoadDiagnostic();
  // The copy button stays disabled until this is set, so copy has an object to serialise when it
  // is clicked.
  const { data } = diagnostic;

  const copy = async () => {
    // Both a missing clipboard API and a refused write land in the catch, because the property
    // access and the awaited call stand inside the try.
    try {
      await navigator.clipboard.writeText(JSON.stringify(data, null, 2));
      notice.success('Diagnóstico copiado');
    } catch {
      notice.error('Não foi possível copiar');
    }
  };

  return (
    <Section
      title="Diagnóstico da carga offline"
      description="Escopo, integridade e contagem por tabela — é o que explica uma lista vazia."
    >
      <Group gap="xs">
        <RefreshButton query={diagnostic} />
        <Button
          size="sm"
          variant="default"
          disabled={!data}
          onClick={copy}
          leftSection={<IconCopy size={16} aria-hidden />}
        >
          Copiar
        </Button>
      </Group>
      <QueryState query={diagnostic} loading={<p className={styles.quiet}>Carregando…</p>}>
        {(found) => <Findings diagnostic={found} />}
      </QueryState>
    </Section>
  );
}

/**
 * Three outcomes: no readiness record means no load at all, which must not be confused with a load
 * whose critical steps failed.
 */
function criticalSteps(readiness: LoadDiagnostic['readiness']) {
  if (!readiness) return 'sem carga';
  return readiness.criticalOk ? 'OK' : 'incompletas';
}

function Findings({ diagnostic }: { diagnostic: LoadDiagnostic }) {
  // readiness may be absent. The scope tile then shows a dash and the critical steps warning is
  // left out, since that warning speaks of a load that ran.
  const { readiness, motivoBloqueio, vendedor, isAdmin, contagens } = diagnostic;
  // The first non-empty value wins: code, then the first 8 characters of the id, then the admin
  // word, then the unresolved text. A seller without a code and with id "3f2a91c07b" shows as
  // "3f2a91c0". Only the last case, neither seller nor admin, also brings up the seller warning
  // below.
  const seller = vendedor?.codigo || vendedor?.id.slice(0, 8) || (isAdmin ? 'admin' : 'não resolvido');
  return (
    <>
      <KpiGrid>
        <KpiTile title="Escopo da carga" value={readiness?.scope ?? '—'} />
        <KpiTile title="Etapas críticas" value={criticalSteps(readiness)} />
        <KpiTile
          title="Leitura offline"
          value={motivoBloqueio ? `bloqueada (${motivoBloqueio})` : 'liberada'}
        />
        <KpiTile title="Vendedor / admin" value={seller} />
      </KpiGrid>
      {readiness && !readiness.criticalOk && (
        <p className={styles.warning}>
          A última carga não concluiu as etapas críticas — o app está usando a carga anterior (ou nenhuma).
          Etapas que falharam: {readiness.failedSteps?.join(', ') || '—'}
        </p>
      )}
      {!vendedor && !isAdmin && (
        <p className={styles.warning}>
          Cadastro de vendedor não identificado neste aparelho. A carga por carteira é abortada de propósito
          nesse estado, para não gravar uma carteira vazia. Conecte-se e toque em "Sincronizar agora".
        </p>
      )}
      <div>
        <h3 className={styles.label}>Linhas no espelho local</h3>
        <dl className={styles.counts}>
          {Object.entries(contagens).map(([table, count]) => (
            <div key={table}>
              <dt>
                <StepName step={table} />
              </dt>
              <dd className={count === 0 ? styles.bad : undefined}>{formatNumber(count)}</dd>
            </div>
          ))}
        </dl>
      </div>
    </>
  );
}
