type Named = { nome_fantasia?: string | null; razao_social?: string | null };

/** What people call the customer, for places that have room for one name. */
export const customerNameOf = (customer: Named | null | undefined) =>
  customer?.nome_fantasia || customer?.razao_social || 'Cliente';
