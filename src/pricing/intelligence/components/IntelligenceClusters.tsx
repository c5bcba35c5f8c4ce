/*
 * Shows the customer clusters as a grid of cards and, for the one clicked, a dialog with its
 * members. The clicked cluster is held in state and passed to the dialog, which loads the members
 * by its id. A new clustering is started through the engine that the parent hands in, either from
 * the header or from the empty state.
 */
import { Badge, Button } from '@mantine/core';
import { IconRefresh, IconUsersGroup } from '@tabler/icons-react';
import { useState } from 'react';
import { ViewDialog } from '@/kit/dialogs/ViewDialog';
import { DataTable } from '@/kit/lists/DataTable';
import { QueryState } from '@/kit/lists/QueryState';
import parts from '@/kit/look/parts.module.css';
import { Section } from '@/kit/page/Section';
import { formatDateTime } from '@/shared/dates';
import { formatMoney } from '@/shared/money';
import { useClusterMembers, useCustomerClusters } from '../data/intelligence';
import { clusterColour } from './clusterColour';
import type { Engine } from './engine';
import styles from './intelligence.module.css';

/**
 * Derived from the hook, so it follows whatever the query returns. `NonNullable` removes the
 * undefined of a read without an answer, and `[number]` picks one element of the list.
 */
type Cluster = NonNullable<ReturnType<typeof useCustomerClusters>['data']>[number];

export function IntelligenceClusters({ engine }: { engine: Engine }) {
  const clusters = useCustomerClusters();
  // Holds the whole cluster and not just its id, so the dialog has name, colour and count at once,
  // before any member is loaded. It is the cluster as it was when clicked: a list that is read
  // again meanwhile does not change the title of an open dialog. Null means closed.
  const [open, setOpen] = useState<Cluster | null>(null);
  // The first cluster speaks for the whole list, which assumes that all were calculated in the
  // same run. While loading, or with no clusters, this is undefined and the section gets no
  // description.
  const madeAt = clusters.data?.[0]?.calculado_em;
  // Both buttons start the same 'cluster' run, but only the one in the header shows that it is
  // running. The second appears just when the list is empty. Inside a card the row of badges is
  // left out unless at least one of the two flags is set, so that an empty row takes up no space.
  // The cards are real buttons, which makes them reachable by keyboard without further code.
  return (
    <Section
      plain
      title="Clusters de Clientes"
      description={madeAt && `Calculados em ${formatDateTime(madeAt)} com os pedidos dos últimos 12 meses`}
      actions={
        <Button
          variant="default"
          leftSection={<IconRefresh size={18} aria-hidden />}
          loading={engine.isPending}
          onClick={() => engine.mutate('cluster')}
        >
          Reclusterizar
        </Button>
      }
    >
      <QueryState
        query={clusters}
        empty={{
          icon: IconUsersGroup,
          title: 'Nenhum cluster criado ainda',
          actions: <Button onClick={() => engine.mutate('cluster')}>Executar Clusterização</Button>,
        }}
      >
        {(all) => (
          <div className={styles.grid}>
            {all.map((cluster) => (
              <button
                key={cluster.id}
                type="button"
                className={styles.cluster}
                style={clusterColour(cluster.cor)}
                onClick={() => setOpen(cluster)}
              >
                <strong>{cluster.nome}</strong>
                <span className={parts.quiet}>{cluster.descricao}</span>
                {(cluster.risco_churn || cluster.potencial_alto) && (
                  <span className={parts.toolbar}>
                    {cluster.risco_churn && <Badge color="red">Risco</Badge>}
                    {cluster.potencial_alto && <Badge variant="light">Potencial</Badge>}
                  </span>
                )}
                <span className={parts.line} data-spread>
                  <span className={parts.quiet}>Clientes</span> <b>{cluster.total_clientes}</b>
                </span>
                <span className={parts.line} data-spread>
                  <span className={parts.quiet}>Valor Total</span>{' '}
                  <b>{formatMoney(cluster.valor_total_periodo)}</b>
                </span>
                <span className={parts.quiet}>Clique para ver clientes</span>
              </button>
            ))}
          </div>
        )}
      </QueryState>
      <ClusterMembersDialog cluster={open} onClose={() => setOpen(null)} />
    </Section>
  );
}

/**
 * Stays mounted while closed and is shown through `opened`, so `cluster` is null for most of its
 * life. Anything read from it here needs a guard, as the title has.
 */
function ClusterMembersDialog({ cluster, onClose }: { cluster: Cluster | null; onClose: () => void }) {
  // A hook may not be called conditionally, so it also runs while the dialog is closed, with null
  // in place of an id. Another cluster means another id, and with it another list of members.
  const members = useClusterMembers(cluster?.id ?? null);
  // The members sit in a table with 25 rows to a page. On a phone the name serves as the title of
  // a row and the code as a line of it, which is what `onPhone` says for those two columns.
  return (
    <ViewDialog
      opened={cluster !== null}
      onClose={onClose}
      size="56rem"
      title={
        cluster && (
          <span className={parts.toolbar} style={clusterColour(cluster.cor)}>
            <span className={styles.dot} aria-hidden /> {cluster.nome}
            <Badge variant="light">{cluster.total_clientes} clientes</Badge>
          </span>
        )
      }
    >
      <QueryState query={members} empty={{ title: 'Nenhum cliente encontrado neste cluster' }}>
        {(all) => (
          <DataTable
            label="Clientes do cluster"
            rows={all}
            rowKey={({ id }) => id}
            pageSize={25}
            columns={[
              { key: 'codigo', title: 'Código', onPhone: 'line', cell: ({ cliente }) => cliente?.codigo },
              {
                key: 'cliente',
                title: 'Cliente',
                isMain: true,
                onPhone: 'title',
                // The customer comes as a nested record that may be absent. The cell then stays
                // empty and the figures of the row are still shown.
                cell: ({ cliente }) => cliente?.nome,
              },
              {
                key: 'rfm',
                title: 'RFM',
                cell: ({ rfm_score }) => (
                  <Badge variant="outline" color="gray">
                    {rfm_score}
                  </Badge>
                ),
              },
              {
                key: 'ticket',
                title: 'Ticket Médio',
                align: 'right',
                // A missing average is shown as an amount of zero, so the table does not tell it
                // apart from a real zero.
                cell: ({ ticket_medio }) => formatMoney(ticket_medio ?? 0),
              },
              {
                key: 'frequencia',
                title: 'Frequência',
                align: 'right',
                // The unit is part of the text, so 4 purchases read as "4x".
                cell: ({ frequencia_compras }) => `${frequencia_compras}x`,
              },
              {
                key: 'dias',
                title: 'Dias s/ Compra',
                align: 'right',
                // Shown as stored and not worked out from today's date, so the number changes only
                // when the stored one does.
                cell: ({ dias_desde_ultima_compra }) => `${dias_desde_ultima_compra} dias`,
              },
            ]}
          />
        )}
      </QueryState>
    </ViewDialog>
  );
}
