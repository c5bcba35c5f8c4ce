/*
 * Shows one saved order in a dialog: its facts and state, where it was taken, its lines, approval
 * history, totals and the buttons that act on it. The outer component exchanges the row it was
 * given for the one from the row hook and mounts the body anew for each order id. The lines are
 * read once in the body and handed to both the item list and the totals, while other sections run
 * their own queries by order id and fill in as these answer. Taxes are worked out per line for the
 * list, but taken from the order's stored amounts for the totals.
 */
import { Button } from '@mantine/core';
import { IconCopy, IconTicket } from '@tabler/icons-react';
import { useState } from 'react';
import { confirmAction } from '@/kit/dialogs/confirmAction';
import { ViewDialog } from '@/kit/dialogs/ViewDialog';
import { FactList } from '@/kit/lists/FactList';
import { QueryState } from '@/kit/lists/QueryState';
import parts from '@/kit/look/parts.module.css';
import { useIsPhone } from '@/kit/page/useIsPhone';
import { NeedsNetwork } from '@/offline/components/NeedsNetwork';
import { useOnlineStatus } from '@/offline/connection/useOnlineStatus';
import { useImpostosProduto } from '@/orders/entry/data/productTaxes';
import { useOrderDetails, useOrderItems } from '@/orders/entry/data/storedOrder';
import { calcPesoTotal, formatPeso } from '@/orders/entry/rules/formulas/weight';
import type { StoredLine } from '@/orders/entry/rules/opening/storedOrder';
import { formatDate, formatTime } from '@/shared/dates';
import { formatMoney } from '@/shared/money';
import { orderNetValue } from '@/shared/orderFigures';
import { ApprovalHistory } from '../../approval/components/ApprovalHistory';
import { WaitReasons } from '../../approval/components/WaitReasons';
import { useHistoricoAprovacoes } from '../../approval/data/approvals';
import { OrderStatePill } from '../../list/components/OrderStatePill';
import { usePedidoRow } from '../../list/data/orders';
import type { PedidoListRow } from '../../list/rules/orderRow';
import { AWAITS_APPROVAL, ON_ITS_WAY_TO_ERP } from '../../list/rules/orderStatus';
import { AbrirChamadoDialog } from '../../tickets/components/AbrirChamadoDialog';
import { useOrderCondicao, useProdutoPesos } from '../data/orderFacts';
import { conditionText, totalsWithTaxes } from '../rules/orderFacts';
import { orderActionsFor, orderDetailStatusConfig } from '../rules/statusChanges';
import styles from './detail.module.css';
import { OrderItemList } from './OrderItemList';
import { OrderItemsDialog } from './OrderItemsDialog';
import { OrderPlace } from './OrderPlace';
import { OrderStatusButtons } from './OrderStatusButtons';

type Props = {
  order: PedidoListRow | null;
  open: boolean;
  onOpenChange: (open: boolean) => void;
  onEdit?: (orderId: string) => void;
  onReplicate?: (orderId: string) => void;
};

/** A saved order with all that is known of it. */
export function OrderDetailsDialog({ order: shown, open, ...props }: Props) {
  // Called ahead of the null check, since React needs the same hooks on every render. Without a
  // row nothing is mounted, whatever `open` says.
  const order = usePedidoRow(shown);
  if (!order) return null;
  return (
    <ViewDialog
      opened={open}
      onClose={() => props.onOpenChange(false)}
      title={<span id="order-title">Detalhes do Pedido</span>}
    >
      <OrderDetails key={order.id} order={order} {...props} />
    </ViewDialog>
  );
}

const moment = (value: string) => `${formatDate(value)} às ${formatTime(value)}`;

type DetailsProps = Omit<Props, 'order' | 'open'> & { order: PedidoListRow };

function OrderDetails({ order, ...props }: DetailsProps) {
  // Two readings of the state: `shown` picks the pill and its label, `status` decides which texts
  // appear. What the user may do is asked again by the buttons, which pass the administrator role
  // along.
  const { shown, status } = orderActionsFor(order);
  const condition = useOrderCondicao(order.id).data;
  const { isOnline } = useOnlineStatus();
  // Until the lines arrive the totals get an empty list. That costs them only the weight, because
  // the money comes from the order itself.
  const items = useOrderItems(order.id);
  // Online, the history section is left out only when the answer is known to be empty, so loading
  // and failure remain visible. Offline it needs entries already at hand; otherwise the user would
  // look at a section that cannot fill.
  const history = useHistoricoAprovacoes(order.id);
  // While the details load there are simply no reasons, and the block is absent.
  const reasons = useOrderDetails(order.id).data?.motivos_espera ?? [];
  // A draft can carry reasons before it is waiting for anybody, so it counts here too. In other
  // states the reasons are not drawn, even if the order still has some.
  const isHeld = order.aguarda_aprovacao || status === 'draft';
  return (
    <>
      <div className={styles.body}>
        <Deeds order={order} {...props} />
        <FactList
          facts={[
            ['Número', order.numero],
            ['Cliente', order.cliente_nome],
            ['Data', moment(order.data_pedido)],
            ['Condição', condition && conditionText(condition)],
          ]}
        />
        <div className={styles.state}>
          <OrderStatePill state={{ key: shown, ...orderDetailStatusConfig[shown] }} />
          {order.aguarda_aprovacao && <p className={styles.quiet}>{AWAITS_APPROVAL}</p>}
          {order.envio_erp_desde && (
            <p className={styles.quiet}>
              {status === 'cancelled'
                ? 'Uma parte deste pedido pode ter chegado ao ERP: ele precisa ser cancelado lá também.'
                : `${ON_ITS_WAY_TO_ERP}: o pedido não pode ser editado, e só um administrador pode cancelá-lo.`}
            </p>
          )}
          {isHeld && reasons.length > 0 && <WaitReasons reasons={reasons} />}
        </div>
        {status === 'cancelled' && order.motivo_cancelamento && (
          <div className={`${styles.box} ${styles.cancelled}`}>
            <h3 className={styles.subtitle}>Motivo do cancelamento:</h3>
            <p className={styles.text}>{order.motivo_cancelamento}</p>
            {order.data_cancelamento && (
              <p className={styles.quiet}>Cancelado em: {moment(order.data_cancelamento)}</p>
            )}
          </div>
        )}
        <OrderPlace order={order} />
        {order.observacoes?.trim() && (
          <div>
            <h3 className={styles.subtitle}>Observação</h3>
            <p className={styles.text}>{order.observacoes}</p>
          </div>
        )}
        <QueryState query={items}>{(lines) => <Items order={order} items={lines} />}</QueryState>
        {(isOnline ? history.data?.length !== 0 : !!history.data?.length) && (
          <div className={styles.body}>
            <h3 className={styles.subtitle}>Histórico de Aprovação</h3>
            <QueryState query={history}>
              {(entries) => <ApprovalHistory entries={entries} by="por" />}
            </QueryState>
          </div>
        )}
      </div>
      <div className={styles.footer}>
        <Totals order={order} items={items.data ?? []} />
        <NeedsNetwork reason="Sem conexão: o pedido pode ser alterado quando o sinal voltar.">
          <OrderStatusButtons order={order} {...props} />
        </NeedsNetwork>
      </div>
    </>
  );
}

/** Copying, and asking the back office about the order. */
function Deeds({ order, onOpenChange, onReplicate }: DetailsProps) {
  const [isTicketOpen, setIsTicketOpen] = useState(false);
  const isPhone = useIsPhone();
  const { isOnline } = useOnlineStatus();
  // Online, the copy button works whether or not the details have loaded. Offline it works only if
  // this query has an answer, since nothing more could be fetched then.
  const isOnDevice = useOrderDetails(order.id).data !== undefined;

  // Nothing happens before the confirmation: a refusal leaves the dialog open and the caller
  // uninformed.
  async function replicate() {
    const isSure = await confirmAction({
      title: 'Replicar pedido',
      message:
        'Um novo pedido será aberto para edição com os mesmos produtos e quantidades deste pedido, sem descontos e sem itens de combos, campanhas ou bonificações. Nada será salvo automaticamente.',
      confirmLabel: 'Replicar',
    });
    if (!isSure) return;
    // Closed before the caller gets the id, so that this dialog doesn't lie over whatever the
    // caller opens for the copy.
    onOpenChange(false);
    onReplicate?.(order.id);
  }

  return (
    <div className={styles.buttons}>
      {onReplicate && (
        <Button
          variant="default"
          size="sm"
          aria-label="Replicar pedido"
          leftSection={isPhone ? undefined : <IconCopy size={18} aria-hidden />}
          flex={isPhone ? 'none' : undefined}
          disabled={!isOnline && !isOnDevice}
          onClick={replicate}
        >
          {isPhone ? <IconCopy size={18} aria-hidden /> : 'Replicar'}
        </Button>
      )}
      <Button
        variant="default"
        size="sm"
        disabled={!isOnline}
        leftSection={<IconTicket size={18} aria-hidden />}
        onClick={() => setIsTicketOpen(true)}
      >
        Abrir chamado
      </Button>
      <AbrirChamadoDialog
        open={isTicketOpen}
        onOpenChange={setIsTicketOpen}
        defaultPedidoId={order.id}
        defaultPedidoNumero={order.numero}
        defaultPedidoClienteNome={order.cliente_nome}
        defaultClienteId={order.cliente_id ?? undefined}
      />
    </div>
  );
}

/**
 * Decides only whether the button for the separate dialog is offered: 3 lines have none, 4 lines
 * do. The list here receives all lines either way.
 */
const ITEMS_WITHOUT_DIALOG = 3;
/**
 * One shared map, so the fallback stays the same object from render to render. Being untyped, it
 * fits in place of the tax query's result.
 */
const NO_TAXES = new Map();

function Items({ order, items }: { order: PedidoListRow; items: readonly StoredLine[] }) {
  const [isListOpen, setIsListOpen] = useState(false);
  // Taxes are asked for by product code together with the customer's `cliente_uf`, so the same
  // products can give other figures for another customer.
  const taxes = useImpostosProduto(
    items.map(({ produto_codigo }) => produto_codigo),
    order.cliente_uf,
  );
  const details = useOrderDetails(order.id).data;
  // Until it is known whether the customer pays ST, no total with taxes is right.
  const known = (details && taxes.data) || NO_TAXES;
  // ST is included unless the details say 'N'; a missing value counts as yes. While the details
  // are loading the flag is true as well, but then the tax map is still the empty one. The result
  // is keyed by line id and serves both the short list and the dialog.
  const totals = totalsWithTaxes(items, known, details?.cliente_calcula_st !== 'N');
  return (
    <div className={styles.body}>
      <div className={parts.line} data-spread>
        <h3 className={styles.subtitle}>Itens do Pedido ({items.length})</h3>
        {items.length > ITEMS_WITHOUT_DIALOG && (
          <Button variant="subtle" size="compact-sm" onClick={() => setIsListOpen(true)}>
            Ver todos
          </Button>
        )}
      </div>
      {items.length === 0 ? (
        <p className={styles.quiet}>Nenhum item encontrado</p>
      ) : (
        <OrderItemList items={items} totalsWithTaxes={totals} />
      )}
      <OrderItemsDialog
        open={isListOpen}
        onOpenChange={setIsListOpen}
        items={items}
        orderNumber={order.numero}
        itemTotalComImpostos={totals}
      />
    </div>
  );
}

function Totals({ order, items }: { order: PedidoListRow; items: readonly StoredLine[] }) {
  // Lines without a product may be passed as they are: the hook drops empty ids and repeated ones
  // before it asks.
  const weights = useProdutoPesos(items.map(({ produto_id }) => produto_id)).data;
  // Undefined until the weights are loaded, and then no weight row is drawn. A line without a
  // product still goes into the calculation instead of being filtered out, because the result also
  // counts lines lacking a weight: with one or more of them the label reads "Peso (parcial)".
  const weight =
    weights &&
    calcPesoTotal(
      items.map(({ produto_id, quantidade, fator_conversao }) => ({
        produtoId: produto_id ?? '',
        quantidade,
        fatorConversao: fator_conversao,
      })),
      (id) => weights.get(id),
    );
  const net = orderNetValue(order);
  // These are the amounts stored with the order, not a sum over the lines. With a net value of
  // 1000, `valor_st` 80 and `valor_ipi` 50, the second row shows 1130; with no taxes it is left
  // out, as it would repeat the first.
  const taxes = order.valor_st + order.valor_ipi;
  return (
    <div>
      <div className={styles.total} data-main>
        <span>Total do Pedido</span>
        <span>{formatMoney(net)}</span>
      </div>
      {taxes > 0 && (
        <div className={styles.total}>
          <span>c/ impostos</span>
          <span>{formatMoney(net + taxes)}</span>
        </div>
      )}
      {weight?.temPeso && (
        <div className={styles.total}>
          <span>Peso{weight.itensSemPeso > 0 && ' (parcial)'}</span>
          <span>{formatPeso(weight.pesoTotal)}</span>
        </div>
      )}
    </div>
  );
}
