import { useEffect, useState } from 'react';

/** Turns true once, so many milliseconds after the component appeared. */
export function useTimeoutElapsed(ms = 2500): boolean {
  const [elapsed, setElapsed] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setElapsed(true), ms);
    return () => clearTimeout(timer);
  }, [ms]);
  return elapsed;
}
