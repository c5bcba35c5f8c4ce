/** What a sum of orders counts: told beside each, in the same words, as screens count for different ends. */
export const salesCounted = {
  net: 'Conta os pedidos sem rascunhos, cancelados e bonificações.',
  day: 'Conta os pedidos não cancelados, também rascunhos, sem bonificações.',
  goal: 'Conta todos os pedidos não cancelados, também rascunhos, pelo valor cheio.',
  listed: 'Soma todos os pedidos da lista, também rascunhos e cancelados, sem bonificações.',
  billed: 'Conta só pedidos confirmados, enviados ou concluídos pelo ERP.',
};
