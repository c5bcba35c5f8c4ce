/*
 * Draws the top line of a customer's health report: the way back, the name with code and place,
 * and two actions. One hands the customer's id to `openTicketForm`, the other sets local state
 * that opens the purchase history dialog. On a phone the action buttons shrink to their icons, and
 * `aria-label` keeps them named for screen readers.
 */
import { ActionIcon, Button } from '@mantine/core';
import { IconArrowLeft, IconListDetails, IconTicket } from '@tabler/icons-react';
import { useState } from 'react';
import { openTicketForm } from '@/calls/ticketForm';
import { customerNameOf } from '@/customers/rules/customerNameOf';
import parts from '@/kit/look/parts.module.css';
import { useIsPhone } from '@/kit/page/useIsPhone';
import { joinFilled } from '@/shared/text';
import type { ClienteSaude } from '../rules/clienteSaude';
import styles from './HealthReport.module.css';
import { HistoricoComprasDialog } from './HistoricoComprasDialog';

/**
 * `clienteId` comes separately because `report.cliente` carries a code but no id.
 */
type Props = { report: ClienteSaude; clienteId: string; onBack: () => void };

/** Who the report is about, and what can be done about it. */
export function HealthHeader({ report, clienteId, onBack }: Props) {
  // The dialog stays mounted and receives this flag, which also keeps its query off until the
  // first opening.
  const [isHistoryOpen, setIsHistoryOpen] = useState(false);
  const isPhone = useIsPhone();
  // City and state may both be null; the line then ends after the code, without a dangling
  // separator.
  const { codigo, cidade, uf } = report.cliente;
  const name = customerNameOf(report.cliente);
  return (
    <div className={parts.line}>
      <ActionIcon onClick={onBack} aria-label="Voltar">
        <IconArrowLeft size={22} aria-hidden />
      </ActionIcon>
      <div className={styles.names}>
        <h1>{name}</h1>
        <p>
          Cód: {codigo}
          {(cidade || uf) && ` · ${joinFilled([cidade, uf], '/')}`}
        </p>
      </div>
      <Button
        variant="default"
        px={isPhone ? 'sm' : undefined}
        aria-label="Abrir chamado"
        onClick={() => openTicketForm({ clienteId })}
      >
        <IconTicket size={20} aria-hidden />
        {!isPhone && <span style={{ marginLeft: 8 }}>Abrir chamado</span>}
      </Button>
      <Button
        variant="default"
        px={isPhone ? 'sm' : undefined}
        aria-label="Ver pedidos"
        onClick={() => setIsHistoryOpen(true)}
      >
        <IconListDetails size={20} aria-hidden />
        {!isPhone && <span style={{ marginLeft: 8 }}>Ver pedidos</span>}
      </Button>
      <HistoricoComprasDialog
        open={isHistoryOpen}
        onOpenChange={setIsHistoryOpen}
        clienteId={clienteId}
        clienteName={name}
      />
    </div>
  );
}
