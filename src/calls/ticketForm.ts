import { createOpening } from './opening';

export const ticketForm = createOpening<{ clienteId: string }>();

/** Opens a ticket about a customer over the page. */
export const openTicketForm = ticketForm.open;
