/*
 * Draws one customer in two shapes: a card that unfolds its details, and a single line without
 * them. Both take the same props and work out the credit state in the same way, by rules kept
 * elsewhere, then hand the props on to the buttons. Both also separate "all is well" from "not
 * known yet", so a customer whose debt or bills are missing is drawn in a neutral tone.
 */
import { IconChevronDown, IconMapPin, IconMapPinOff, IconPhone } from '@tabler/icons-react';
import { memo, useId, useState } from 'react';
import { customerNameOf } from '@/customers/rules/customerNameOf';
import { StatusPill } from '@/kit/marks/StatusPill';
import { toneClass } from '@/kit/marks/tones';
import { formatMoney } from '@/shared/money';
import { joinFilled } from '@/shared/text';
import { type ClienteStatusKey, clienteStatusKey, clienteStatusStyles } from '../rules/credit';
import { type Cliente, formatCidadeUf, formatClienteEndereco } from '../rules/customer';
import styles from './ClienteCard.module.css';
import { ClienteCardDeeds, ClienteRowDeeds } from './ClienteDeeds';
import { ClienteDetails } from './ClienteDetails';
import type { ClienteCardProps } from './clienteCardProps';
import { PendingActionsBadge } from './PendingActionsBadge';

/**
 * Gives the days late, as in "(12d)" for 12. The flag alone is not enough: with no day count, or
 * with 0, the result is null and no days are shown.
 */
const overdueText = ({ hasBoletoVencido, diasAtraso = 0 }: ClienteCardProps) =>
  hasBoletoVencido && diasAtraso > 0 ? `(${diasAtraso}d)` : null;

/**
 * The mark appears when both coordinates are missing or zero. A single one that is set hides it,
 * so a customer right on the equator is not marked.
 */
const NoPosition = ({ cliente }: { cliente: Cliente }) =>
  cliente.latitude || cliente.longitude ? null : (
    <span className={styles.noPosition} title="Sem coordenadas GPS">
      <IconMapPinOff size={15} role="img" aria-label="Sem coordenadas GPS" />
    </span>
  );

/** Customers go by their trade name; the other one tells apart those who share it. */
const LegalName = ({ cliente }: { cliente: Cliente }) =>
  cliente.nome_fantasia ? <span className={styles.legal}>({cliente.razao_social})</span> : null;

/**
 * Without the debt, as on rows found on the device while the backend still looks, or without the overdue bills nobody
 * can say that all is well.
 */
const isCreditKnownOf = ({ cliente, hasBoletoVencido }: ClienteCardProps, key: ClienteStatusKey) =>
  key !== 'ok' || (hasBoletoVencido !== undefined && cliente.saldo_devedor !== undefined);

/** A customer at a glance: who, where, may they buy, do they owe. A tap shows the rest. */
export const ClienteCard = memo(function ClienteCard(props: ClienteCardProps) {
  const { cliente, pendingActionsCount = 0, pendingActionsMaxPriority = 'medio' } = props;
  // By name: in a search the card goes on to the next customer.
  const [openId, setOpenId] = useState<string | null>(null);
  // Derived from the id, so no effect has to reset it. If the card was opened for customer A and
  // is then given customer B, the ids differ and it is closed at once.
  const isOpen = openId === cliente.id;
  const detailsId = useId();
  // Overdue bills that are not known count as none here, which can give 'ok' too early. That is
  // why isCreditKnownOf looks at the raw props again: an undefined flag with 'ok' ends as not
  // known, while any other state stands.
  const key = clienteStatusKey(cliente, props.hasBoletoVencido ?? false);
  const { label, tone } = clienteStatusStyles[key];
  const isCreditKnown = isCreditKnownOf(props, key);
  // For display alone. A missing debt becomes 0 here and draws nothing, so whether the debt is
  // known must be read from the customer and not from this number.
  const balance = cliente.saldo_devedor ?? 0;
  // The tone falls to neutral and the pill goes away together when the credit is not known. The
  // details are mounted just while the card is open, so a closed card does not run the queries
  // inside them. They are told whether actions are pending, which spares the section for those
  // when the count is 0.
  return (
    <article className={`${styles.card} ${toneClass(isCreditKnown ? tone : 'neutral')}`}>
      <div className={styles.summary}>
        <div className={styles.head}>
          <code className={styles.code}>{cliente.codigo}</code>
          <button
            type="button"
            className={styles.toggle}
            aria-expanded={isOpen}
            aria-controls={detailsId}
            onClick={() => setOpenId(isOpen ? null : cliente.id)}
          >
            {customerNameOf(cliente)}
          </button>
          <LegalName cliente={cliente} />
          <PendingActionsBadge count={pendingActionsCount} maxPrioridade={pendingActionsMaxPriority} />
          <IconChevronDown size={20} className={styles.chevron} data-open={isOpen || undefined} aria-hidden />
        </div>
        <div className={styles.where}>
          <span className={styles.address}>
            <IconMapPin size={15} aria-hidden />
            <span>{formatClienteEndereco(cliente)}</span>
          </span>
          <NoPosition cliente={cliente} />
          {cliente.telefone && (
            <a className={styles.phone} href={`tel:${cliente.telefone}`} title="Ligar">
              <IconPhone size={15} aria-hidden />
              {cliente.telefone}
            </a>
          )}
        </div>
        <div className={styles.foot}>
          {isCreditKnown && (
            <span className={styles.state}>
              <StatusPill size="sm" tone={tone} label={joinFilled([label, overdueText(props)], ' ')} />
            </span>
          )}
          <div className={styles.lastLine}>
            {balance > 0 && <span className={styles.balance}>Saldo: {formatMoney(balance)}</span>}
            <ClienteCardDeeds {...props} />
          </div>
        </div>
      </div>
      {isOpen && (
        <div id={detailsId}>
          <ClienteDetails cliente={cliente} hasActions={pendingActionsCount > 0} />
        </div>
      )}
    </article>
  );
});

/** One line for a customer, for those who look through many. */
export const ClienteListItem = memo(function ClienteListItem(props: ClienteCardProps) {
  // The defaults match those of the card, so a caller that knows nothing about actions gives a
  // count of 0.
  const { cliente, pendingActionsCount = 0, pendingActionsMaxPriority = 'medio' } = props;
  const key = clienteStatusKey(cliente, props.hasBoletoVencido ?? false);
  const { label, tone } = clienteStatusStyles[key];
  const balance = cliente.saldo_devedor ?? 0;
  // Has to use the same key as the tone and label above, or the dot's colour and its spoken name
  // could contradict each other.
  const isCreditKnown = isCreditKnownOf(props, key);
  // A line has no status pill, just a coloured dot. These two states are therefore also written
  // out before the name, where colour alone could be missed.
  const isStopped = key === 'inativo' || key === 'blocked';
  // The dot is an image to screen readers, and its label says when the credit was not checked. A
  // dash stands for no balance and for an unknown one alike. With nothing owed, data-owes is
  // undefined and React leaves the attribute out, so a style that looks for its presence does not
  // apply.
  return (
    <article className={`${styles.row} ${toneClass(isCreditKnown ? tone : 'neutral')}`}>
      <span className={styles.dot} role="img" aria-label={isCreditKnown ? label : 'Crédito não conferido'} />
      <span className={styles.rowName}>
        <strong>
          {isStopped && <span className={styles.stopped}>{label}</span>}
          {customerNameOf(cliente)}
        </strong>
        <LegalName cliente={cliente} />
        <span className={styles.rowFacts}>
          #{cliente.codigo}
          <PendingActionsBadge count={pendingActionsCount} maxPrioridade={pendingActionsMaxPriority} />
          {overdueText(props) && <span className={styles.overdue}>{overdueText(props)}</span>}
          <NoPosition cliente={cliente} />
        </span>
      </span>
      <span className={styles.rowPlace}>
        <IconMapPin size={15} aria-hidden /> {formatCidadeUf(cliente, '-') || '—'}
      </span>
      <span className={styles.rowBalance} data-owes={balance > 0 || undefined}>
        {balance > 0 ? formatMoney(balance) : '—'}
      </span>
      <ClienteRowDeeds {...props} />
    </article>
  );
});
