import type { Cliente } from '../rules/customer';

export type ClienteCardProps = {
  cliente: Cliente;
  /** Without it the button is absent; so with orders. */
  onViewBoletos?: (cliente: Cliente) => void;
  onCreateOrder?: (cliente: Cliente) => void;
  /** In the portfolio of whoever looks. */
  isVinculado?: boolean;
  showVinculoActions?: boolean;
  /** Undefined as long as nobody can say. */
  hasBoletoVencido?: boolean;
  hasBoletoAberto?: boolean;
  /** Of the oldest overdue bill. */
  diasAtraso?: number;
  pendingActionsCount?: number;
  pendingActionsMaxPriority?: string;
};
