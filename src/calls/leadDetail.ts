import { type ComponentType, createContext } from 'react';

/** A smart lead over the page, for screens that stand below the leads; the app provides it. */
export const LeadDetail = createContext<ComponentType<{ leadId: string; onClose: () => void }> | null>(null);
