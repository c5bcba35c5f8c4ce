/*
 * Offers two actions at the foot of a deal card: the purchase history of the customer and the
 * conversation with the contact. Customer ids, order counts and the history handler come from
 * useDealDesk; each button appears only when its customer or a real phone number is there.
 */
import { ActionIcon, Tooltip } from '@mantine/core';
import { IconMessageCircle, IconShoppingBag } from '@tabler/icons-react';
import type { MouseEvent } from 'react';
import { Link } from 'react-router';
import { joinFilled } from '@/shared/text';
import { realPhone } from '../../rules/fields';
import { type Deal, personOf } from '../rules/deals';
import styles from './DealCard.module.css';
import { useDealDesk } from './dealContext';

/** The card around them opens the deal; these open something else. */
const apart = (event: MouseEvent) => event.stopPropagation();

/** What the customer bought, and the talk with the contact. */
export function DealDeeds({ deal }: { deal: Deal }) {
  const { customers, orderCounts, onHistory } = useDealDesk();
  const customerId = customers.get(deal.id);
  // Null means unknown, either for want of a customer or because the counts have not arrived; 0
  // means that the counts are there and hold nothing for this customer. A 0 is still named in the
  // button's label, while the badge and the active mark need at least one order.
  const orders = customerId && orderCounts ? (orderCounts.get(customerId) ?? 0) : null;
  return (
    <>
      {customerId && (
        <Tooltip label="Histórico de compras">
          <ActionIcon
            size="lg"
            w="auto"
            px={8}
            aria-label={joinFilled(['Histórico de compras', orders !== null && `${orders} pedidos`], ': ')}
            className={styles.history}
            data-active={Boolean(orders) || undefined}
            onClick={(event) => {
              apart(event);
              // The name for the history comes from the account, then from the contact's company,
              // and is empty if both are missing. Only null and undefined fall through here.
              onHistory(customerId, deal.account?.razao_social ?? deal.contact?.company_name ?? '');
            }}
          >
            <IconShoppingBag size={18} aria-hidden />
            {Boolean(orders) && <span className={styles.count}>{orders}</span>}
          </ActionIcon>
        </Tooltip>
      )}
      {realPhone(deal.contact?.phone) && (
        <Tooltip label="Conversar">
          <ActionIcon
            size="lg"
            component={Link}
            to={`/crm/inbox?contact=${deal.contact_id}`}
            aria-label={`Conversar com ${personOf(deal)}`}
            className={styles.talk}
            onClick={apart}
          >
            <IconMessageCircle size={18} aria-hidden />
          </ActionIcon>
        </Tooltip>
      )}
    </>
  );
}
