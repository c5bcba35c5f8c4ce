import { type ComponentType, createContext } from 'react';

/** The mark beside a title that opens the help centre on a module, for screens that stand below it. */
export const HelpCenterMark = createContext<ComponentType<{ section: string }> | null>(null);
