/*
 * Shows one held order with what explains its wait, and lets the user approve or reject it. Four
 * queries feed it: the settings and lines together give the reason, from which `Reason` chooses a
 * note, a table of gifts or a table of reduced prices; the missing FLEX amount and the earlier
 * decisions stand beside them. The buttons only set the state that opens `DecisionDialog`, which
 * does the writing. For an order already decided, the FLEX warning and the buttons are left out.
 */
import { Button } from '@mantine/core';
import { IconCheck, IconX } from '@tabler/icons-react';
import { useState } from 'react';
import { useEmpresaConfig } from '@/access/data/companySettings';
import { customerNameOf } from '@/customers/rules/customerNameOf';
import { DataTable } from '@/kit/lists/DataTable';
import { FactList } from '@/kit/lists/FactList';
import { QueryState } from '@/kit/lists/QueryState';
import type { TableColumn } from '@/kit/lists/tableView';
import parts from '@/kit/look/parts.module.css';
import { StatusPill } from '@/kit/marks/StatusPill';
import { formatDate } from '@/shared/dates';
import { formatMoney } from '@/shared/money';
import { formatNumber } from '@/shared/numbers';
import { bonusNote } from '@/shared/orderFigures';
import { joinFilled } from '@/shared/text';
import { useFaltaFlex, useHistoricoAprovacoes, useItensPedidoAprovacao } from '../data/approvals';
import {
  approvalSettingsOf,
  bonusLinesOf,
  bonusTotalOf,
  flexColorOf,
  flexedLinesOf,
  type HeldLine,
  type HeldOrder,
  type HoldReason,
  holdReasonOf,
  holdReasonWords,
  priceCutOf,
  reductionOf,
  reductionText,
} from '../rules/priceApproval';
import { ApprovalHistory } from './ApprovalHistory';
import styles from './approval.module.css';
import { DecisionDialog, type DecisionKind } from './DecisionDialog';
import { WaitReasons } from './WaitReasons';

/** Why the order was held, and the decision about it. */
export function HeldOrderDetail({ order, isDecided }: { order: HeldOrder; isDecided: boolean }) {
  const lines = useItensPedidoAprovacao(order.id);
  const config = useEmpresaConfig();
  const missingFlex = useFaltaFlex(order.id);
  const history = useHistoricoAprovacoes(order.id);
  const settings = approvalSettingsOf(config.data);
  // Provisional until both queries have answered: no lines and default settings stand in. The
  // section that shows it is drawn inside the QueryStates of both, and the buttons stay disabled
  // meanwhile.
  const reason = holdReasonOf(order, lines.data ?? [], settings);
  // Kind and openness are kept apart so that closing leaves the kind alone; otherwise a fading
  // rejection would turn into an approval.
  const [decision, setDecision] = useState<{ kind: DecisionKind; isOpen: boolean }>({
    kind: 'approve',
    isOpen: false,
  });
  // Nobody decides about what he could not see.
  const isUnseen = [config, lines, missingFlex].some(({ data }) => data === undefined);
  const reasons = order.motivos_espera ?? [];

  // An empty history drops its section, but `undefined !== 0` keeps the section while there is no
  // answer yet, so that its QueryState can deal with that. The history is not among the queries in
  // `isUnseen`, so the buttons don't wait for it.
  return (
    <div className={styles.detail}>
      <FactList
        facts={[
          ['Pedido:', order.numero],
          ['Cliente:', customerNameOf(order.cliente)],
          ['Data Entrega:', formatDate(order.data_entrega) || '-'],
          ['Total:', joinFilled([formatMoney(order.valor_total), bonusNote(order)], ', ')],
        ]}
      />
      {reasons.length > 0 && (
        <div>
          <h3 className={styles.subtitle}>Por que o pedido espera</h3>
          <WaitReasons reasons={reasons} />
        </div>
      )}
      {!isDecided && (
        <QueryState query={missingFlex}>
          {(missing) =>
            missing > 0 && (
              <p className={styles.note}>
                <strong>Verba FLEX insuficiente:</strong> faltam {formatMoney(missing)} no saldo do vendedor
                para os descontos deste pedido.
              </p>
            )
          }
        </QueryState>
      )}
      <QueryState query={config}>
        {() => (
          <QueryState query={lines}>
            {(held) =>
              reason !== 'outro' && (
                <div>
                  <h3 className={styles.subtitle}>{holdReasonWords[reason].title}</h3>
                  <Reason reason={reason} order={order} lines={held} settings={settings} />
                </div>
              )
            }
          </QueryState>
        )}
      </QueryState>
      {history.data?.length !== 0 && (
        <div>
          <h3 className={styles.subtitle}>Histórico de Aprovações</h3>
          <QueryState query={history}>
            {(entries) => <ApprovalHistory entries={entries} by="Por:" />}
          </QueryState>
        </div>
      )}
      {order.observacoes && (
        <div>
          <h3 className={styles.subtitle}>Observações:</h3>
          <p className={styles.note}>{order.observacoes}</p>
        </div>
      )}
      {!isDecided && (
        <div className={styles.buttons}>
          <Button
            variant="outline"
            color="red"
            leftSection={<IconX size={18} aria-hidden />}
            disabled={isUnseen}
            onClick={() => setDecision({ kind: 'reject', isOpen: true })}
          >
            Rejeitar
          </Button>
          <Button
            leftSection={<IconCheck size={18} aria-hidden />}
            disabled={isUnseen}
            onClick={() => setDecision({ kind: 'approve', isOpen: true })}
          >
            Aprovar
          </Button>
        </div>
      )}
      <DecisionDialog
        order={order}
        reason={reason}
        kind={decision.kind}
        open={decision.isOpen}
        onClose={() => setDecision({ ...decision, isOpen: false })}
      />
    </div>
  );
}

type ReasonProps = {
  /**
   * 'outro' is excluded because it has neither a title nor a view of its own; `Reason` handles the
   * three others.
   */
  reason: Exclude<HoldReason, 'outro'>;
  order: HeldOrder;
  lines: readonly HeldLine[];
  settings: ReturnType<typeof approvalSettingsOf>;
};

const productColumn: TableColumn<HeldLine> = {
  key: 'produto',
  title: 'Produto',
  cell: ({ produto }) => (
    <>
      {produto?.nome ?? 'Produto'}
      <span className={styles.code}>{produto?.codigo}</span>
    </>
  ),
};

const bonusColumns: readonly TableColumn<HeldLine>[] = [
  productColumn,
  { key: 'qtd', title: 'Qtd', align: 'right', cell: ({ quantidade }) => formatNumber(quantidade, 3) },
  {
    key: 'unitario',
    title: 'Valor Unit.',
    align: 'right',
    cell: ({ preco_unitario }) => formatMoney(preco_unitario),
  },
  {
    key: 'total',
    title: 'Valor Total',
    align: 'right',
    // Null counts as 0 here as in `bonusTotalOf`, so the rows add up to the total below the table.
    cell: ({ valor_total }) => formatMoney(valor_total ?? 0),
  },
];

/**
 * A function and not a constant like `bonusColumns`, because the tone of the last column depends
 * on the company's limit.
 */
const flexColumns = (limit: number): readonly TableColumn<HeldLine>[] => [
  productColumn,
  {
    key: 'ref',
    title: 'Ref.',
    align: 'right',
    cell: ({ preco_referencia }) => (preco_referencia ? formatMoney(preco_referencia) : '-'),
  },
  {
    key: 'vendido',
    title: 'Vendido',
    align: 'right',
    cell: ({ preco_unitario }) => formatMoney(preco_unitario),
  },
  {
    key: 'flex',
    title: 'Flex %',
    align: 'right',
    // Worked out from the prices as well as the stored percentage, so it can exceed what the line
    // itself tells: 27.35 sold against 35 shows -21.9% even with 0 stored.
    cell: (line) => reductionText(priceCutOf(line)),
  },
  {
    key: 'desc',
    title: 'Desc %',
    align: 'right',
    cell: (line) => reductionText(line.percentual_desconto),
  },
  {
    key: 'efetivo',
    title: 'Efetivo',
    align: 'right',
    // Cut and discount together: 8 and 4 under a limit of 10 show -12.0% in the danger tone, 3 and
    // 2 show -5.0% as a warning. Green lines never get here, as `flexedLinesOf` drops them.
    cell: (line) => (
      <StatusPill
        tone={flexColorOf(line, limit) === 'red' ? 'danger' : 'warning'}
        label={reductionText(reductionOf(line))}
      />
    ),
  },
];

function Reason({ reason, order, lines, settings }: ReasonProps) {
  // `holdReasonOf` gives this reason only for remarks that are more than blanks, so `observacoes`
  // is not null here.
  if (reason === 'observacao') {
    return (
      <p className={styles.note}>
        <strong>Observação do pedido:</strong>
        {`\n${order.observacoes}`}
      </p>
    );
  }
  const table = { label: holdReasonWords[reason].title, rowKey: ({ id }: HeldLine) => id };
  if (reason === 'flex') {
    const limit = settings.limite_flexibilidade_preco;
    const flexed = flexedLinesOf(lines, limit);
    // Reached when the order names no reasons and no line is reduced: `holdReasonOf` falls back to
    // 'flex' then.
    if (flexed.length === 0) return <p className={parts.quiet}>Nenhum item abaixo do preço de referência.</p>;
    return <DataTable {...table} columns={flexColumns(limit)} rows={flexed} />;
  }
  // Only 'bonus' is left. Its total exceeds the limit shown beside it, since that is what made
  // `holdReasonOf` choose it.
  return (
    <>
      <DataTable {...table} columns={bonusColumns} rows={bonusLinesOf(lines)} />
      <p className={parts.quiet}>
        Total bonificado: {formatMoney(bonusTotalOf(lines))} · Limite sem aprovação:{' '}
        {formatMoney(settings.valor_maximo_bonificacao_sem_aprovacao)}
      </p>
    </>
  );
}
