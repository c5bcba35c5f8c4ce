import { createContext, useContext } from 'react';

/**
 * Controls that change without an event of the browser (pickers, calendars) tell the dialog around them here,
 * so that it asks before typed work is thrown away.
 */
export const FormChangesContext = createContext<() => void>(() => {});
export const useMarkChanged = () => useContext(FormChangesContext);
