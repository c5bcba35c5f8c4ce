import { type ComponentType, createContext } from 'react';
import type { VendedorId } from '@/shared/ids';

/** Which playbook is worked, and what the talk is about: a proposed action, a smart lead, or else the customer. */
export type GuidedSale = {
  playbookId: string;
  actionId?: string;
  leadId?: string;
  clienteId?: string | null;
  vendedorId?: VendedorId | null;
};

/** The guided run, for screens that stand below it; the app provides it. */
export const GuidedSalePanel = createContext<ComponentType<GuidedSale> | null>(null);
