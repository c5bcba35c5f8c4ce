import { createContext, useContext, useEffect, useState } from 'react';

/** Told when a file sets out and when it has arrived or failed. */
export const FilesUnderWay = createContext<(step: 1 | -1) => void>(() => {});

/** For a field whose photo or signature takes a moment to be prepared or sent. */
export function useUnderWay(isUnderWay: boolean) {
  const tell = useContext(FilesUnderWay);
  useEffect(() => {
    if (!isUnderWay) return;
    tell(1);
    return () => tell(-1);
  }, [isUnderWay, tell]);
}

/** For the form around such fields: what it saves before they have arrived would lack them. */
export function useFilesUnderWay() {
  const [count, setCount] = useState(0);
  const [tell] = useState(() => (step: 1 | -1) => setCount((before) => before + step));
  return { isWaiting: count > 0, tell };
}
