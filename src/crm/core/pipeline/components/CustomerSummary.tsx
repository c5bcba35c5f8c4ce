/*
 * Shows the main facts of a deal's customer, with a link to the customer's health page. The row is
 * fetched by its id and cached under it, and QueryState draws the facts once it is there. Phone
 * and e-mail can come from the CRM contact that the caller hands in.
 */
import { Button } from '@mantine/core';
import { IconHeartbeat } from '@tabler/icons-react';
import { Link } from 'react-router';
import { useQuery } from '@/backend/queries';
import { customerNameOf } from '@/customers/rules/customerNameOf';
import { FactList } from '@/kit/lists/FactList';
import { QueryState } from '@/kit/lists/QueryState';
import { Section } from '@/kit/page/Section';
import { formatMoney } from '@/shared/money';
import { joinFilled } from '@/shared/text';
import { realPhone } from '../../rules/fields';
import { fetchCustomer } from '../data/customerContact';
import type { Deal } from '../rules/deals';

/**
 * clienteId must be a real id: the query has no condition that would hold it back, so the
 * component is to be drawn only for a deal with a customer. The contact may be missing.
 */
type Props = { clienteId: string; contact: Deal['contact'] };

/** The sales-force customer behind a deal; what he lacks comes from the deal's contact. */
export function CustomerSummary({ clienteId, contact }: Props) {
  const customer = useQuery({
    queryKey: ['crm-cliente', clienteId],
    reads: ['clientes'],
    queryFn: () => fetchCustomer(clienteId),
  });
  // Phone and e-mail fall back with ||, so an empty string in the customer's row gives way to the
  // contact just as null does. The credit limit is compared with null instead, so a limit of 0 is
  // shown as an amount and not taken for a missing one.
  return (
    <Section
      title="Cliente"
      actions={
        <Button
          component={Link}
          to={`/clientes/${clienteId}/saude`}
          variant="subtle"
          size="compact-sm"
          leftSection={<IconHeartbeat size={17} aria-hidden />}
        >
          Saúde
        </Button>
      }
    >
      <QueryState query={customer}>
        {(row) => (
          <FactList
            facts={[
              ['Nome', customerNameOf(row)],
              ['Código', row.codigo],
              ['Telefone', row.telefone || realPhone(contact?.phone)],
              ['E-mail', row.email || contact?.email],
              ['Cidade', joinFilled([row.cidade, row.uf], ' - ')],
              ['Limite de crédito', row.limite_credito !== null && formatMoney(row.limite_credito)],
            ]}
          />
        )}
      </QueryState>
    </Section>
  );
}
