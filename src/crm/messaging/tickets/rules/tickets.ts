/**
 * Holds the fixed choices of a ticket and the rules that hang on them. In each entry value is what
 * is stored and compared, label what is shown, filter the wording in the filter list and tone the
 * colour of the pill. A changed value would no longer match rows stored with the old one.
 */
export const ticketStatuses = [
  { value: 'aberto', label: 'Aberto', filter: 'Abertos', tone: 'info' },
  { value: 'em_andamento', label: 'Em Andamento', filter: 'Em Andamento', tone: 'warning' },
  { value: 'aguardando_cliente', label: 'Aguardando Cliente', filter: 'Aguardando Cliente', tone: 'orange' },
  { value: 'resolvido', label: 'Resolvido', filter: 'Resolvidos', tone: 'success' },
  { value: 'fechado', label: 'Fechado', filter: 'Fechados', tone: 'neutral' },
];
export const ticketPriorities = [
  { value: 'baixa', label: 'Baixa', tone: 'neutral' },
  { value: 'media', label: 'Média', tone: 'info' },
  { value: 'alta', label: 'Alta', tone: 'orange' },
  { value: 'urgente', label: 'Urgente', tone: 'danger' },
];
export const ticketKinds = [
  { value: 'suporte', label: 'Suporte' },
  { value: 'reclamacao', label: 'Reclamação' },
  { value: 'duvida', label: 'Dúvida' },
  { value: 'solicitacao', label: 'Solicitação' },
];

/** Stored words that are none of these are shown as they stand. */
export const pillOf = (entries: readonly { value: string; label: string; tone: string }[], value: string) =>
  entries.find((entry) => entry.value === value) ?? { label: value, tone: 'neutral' };

/**
 * 'resolvido' gives resolved_at alone and 'fechado' closed_at alone; any other status gives an
 * empty object. A caller may pass now to fix the time.
 */
export const stampsFor = (status: string, now = new Date()) => ({
  ...(status === 'resolvido' && { resolved_at: now.toISOString() }),
  ...(status === 'fechado' && { closed_at: now.toISOString() }),
});

/**
 * Here tipo and prioridade must be values from the lists above. The cast lets account_id take an
 * id later; from null alone the type would not allow one.
 */
export const ticketDefaults = {
  titulo: '',
  tipo: 'suporte',
  prioridade: 'media',
  account_id: null as string | null,
  descricao: '',
};
