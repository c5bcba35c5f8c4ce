/*
 * Shows one approval request with its facts and, for a price table, the items it would decide on.
 * While the request is pending it also offers rejection, with a reason, and approval. Both answers
 * go out as mutations whose promise is handed to closeWhenDone together with onClose. The request
 * itself comes from the parent: null means closed, and this component keeps nothing but the typed
 * reason.
 */
import { Button, Group, Textarea } from '@mantine/core';
import { useState } from 'react';
import { closeWhenDone } from '@/kit/dialogs/closeWhenDone';
import { useOnOpen } from '@/kit/dialogs/useOnOpen';
import { ViewDialog } from '@/kit/dialogs/ViewDialog';
import { DataTable } from '@/kit/lists/DataTable';
import { FactList } from '@/kit/lists/FactList';
import { QueryState } from '@/kit/lists/QueryState';
import { FigureRow } from '@/kit/marks/FigureRow';
import { StatusPill } from '@/kit/marks/StatusPill';
import { Section } from '@/kit/page/Section';
import { formatDateTime } from '@/shared/dates';
import { formatMoney } from '@/shared/money';
import {
  type PricingAprovacao,
  useApprovePricingAprovacao,
  useRejectPricingAprovacao,
} from '../data/approvals';
import { usePricingTabelaItensPreview } from '../data/tableItems';
import { marginText, summaryOf } from '../rules/tableItems';
import { requestTone } from './approvalTones';
import styles from './pricing.module.css';

/**
 * The request doubles as the open flag, so the parent has to set it back to null in onClose for
 * the dialog to disappear.
 */
type Props = { request: PricingAprovacao | null; onClose: () => void };

/** What is to be decided, with all its prices. */
export function AprovacaoDetailsDialog({ request, onClose }: Props) {
  // Only the rejection sends this text. Approval ignores it, even if something has been typed.
  const [motivo, setMotivo] = useState('');
  // The two mutations watch each other: each button is disabled while the other's request is
  // pending, so that a request isn't approved and rejected at the same time.
  const approve = useApprovePricingAprovacao();
  const reject = useRejectPricingAprovacao();
  // The component stays mounted between requests, so without this reset a reason typed for one
  // request would still be there for the next, and would already enable its reject button.
  useOnOpen(request !== null, () => setMotivo(''));
  // A request in another status can still be read, but has neither the reason field nor the
  // buttons. The optional chaining covers the closed state, where there is no request.
  const isPending = request?.status === 'PENDENTE';
  return (
    <ViewDialog opened={request !== null} onClose={onClose} title="Detalhes da Aprovação" size="60rem">
      {request && (
        <div className={styles.stack}>
          <FactList
            facts={[
              ['Tipo', request.tipo],
              ['Referência', request.referencia_tipo],
              ['Solicitado em', formatDateTime(request.solicitado_em)],
              ['Status', <StatusPill key="s" tone={requestTone(request.status)} label={request.status} />],
              ['Justificativa', request.justificativa],
              ['Motivo da Rejeição', request.motivo_rejeicao],
            ]}
          />
          {request.tipo === 'TABELA_PRECO' && <TableItems tableId={request.referencia_id} />}
          {isPending && (
            <>
              <Textarea
                label="Motivo da Rejeição (se rejeitar)"
                placeholder="Descreva o motivo da rejeição..."
                autosize
                minRows={2}
                value={motivo}
                onChange={(event) => setMotivo(event.currentTarget.value)}
              />
              <Group justify="flex-end" gap="xs">
                <Button variant="default" onClick={onClose}>
                  Cancelar
                </Button>
                <Button
                  color="red"
                  disabled={!motivo || approve.isPending}
                  loading={reject.isPending}
                  onClick={() =>
                    closeWhenDone(reject.mutateAsync({ aprovacao_id: request.id, motivo }), onClose)
                  }
                >
                  Rejeitar
                </Button>
                <Button
                  disabled={reject.isPending}
                  loading={approve.isPending}
                  onClick={() => closeWhenDone(approve.mutateAsync({ aprovacao_id: request.id }), onClose)}
                >
                  Aprovar
                </Button>
              </Group>
            </>
          )}
        </div>
      )}
    </ViewDialog>
  );
}

/**
 * A component of its own so that its query hook runs only when a price table is shown. Hooks can't
 * be called conditionally, and the dialog also handles requests of other types, whose
 * referencia_id isn't used as a table id.
 */
function TableItems({ tableId }: { tableId: string }) {
  const items = usePricingTabelaItensPreview(tableId);
  return (
    <Section plain title="Itens da Tabela">
      <QueryState query={items} empty={{ title: 'Nenhum item encontrado' }}>
        {(rows) => {
          // The figures summarise all rows handed over by the query, not just the five on the
          // current page of the table below.
          const { count, meanPrice, meanMargin, lowest, highest } = summaryOf(rows);
          return (
            <>
              <FigureRow
                figures={[
                  { key: 'total', title: 'Total Itens', value: count },
                  { key: 'preco', title: 'Preço Médio', value: formatMoney(meanPrice) },
                  { key: 'margem', title: 'Margem Média', value: marginText(meanMargin) },
                  { key: 'menor', title: 'Menor Preço', value: formatMoney(lowest) },
                  { key: 'maior', title: 'Maior Preço', value: formatMoney(highest) },
                ]}
              />
              <DataTable
                label="Itens da Tabela"
                rows={rows}
                rowKey={({ id }) => id}
                initialSort={{ key: 'produto', descending: false }}
                pageSize={5}
                columns={[
                  {
                    key: 'codigo',
                    title: 'Código',
                    onPhone: 'line',
                    // The joined product can be absent from an item; code and name then show a
                    // dash while the item's own prices still appear.
                    cell: ({ produto }) => produto?.codigo ?? '-',
                  },
                  {
                    key: 'produto',
                    title: 'Produto',
                    isMain: true,
                    onPhone: 'title',
                    // Gives the raw name, without the dash used for display. The table's initial
                    // sort refers to this column by its key, so renaming the key means changing
                    // initialSort as well.
                    sortBy: ({ produto }) => produto?.nome,
                    cell: ({ produto }) => produto?.nome ?? '-',
                  },
                  {
                    key: 'ctu',
                    title: 'CTU',
                    align: 'right',
                    // A missing cost is shown as an amount of zero, not as a dash, so here zero
                    // can mean either. The two price columns do the same.
                    cell: ({ ctu_snapshot }) => formatMoney(ctu_snapshot ?? 0),
                  },
                  {
                    key: 'min',
                    title: 'P. Mín',
                    align: 'right',
                    cell: ({ preco_min }) => formatMoney(preco_min ?? 0),
                  },
                  {
                    key: 'alvo',
                    title: 'P. Alvo',
                    align: 'right',
                    cell: ({ preco_alvo }) => formatMoney(preco_alvo ?? 0),
                  },
                  {
                    key: 'mcMin',
                    title: 'MC Mín',
                    align: 'right',
                    // Margins go to marginText without a fallback to zero, unlike the prices, so
                    // that function has to deal with whatever the item holds.
                    cell: ({ mc_min_pct }) => marginText(mc_min_pct),
                  },
                  {
                    key: 'mcAlvo',
                    title: 'MC Alvo',
                    align: 'right',
                    // Sorts by the number itself. Sorting by the displayed text would compare
                    // character by character and put 10 before 9.
                    sortBy: ({ mc_alvo_pct }) => mc_alvo_pct,
                    cell: ({ mc_alvo_pct }) => marginText(mc_alvo_pct),
                  },
                ]}
              />
            </>
          );
        }}
      </QueryState>
    </Section>
  );
}
