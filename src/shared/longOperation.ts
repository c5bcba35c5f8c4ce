/**
 * While a long operation runs or a form holds typed work, a new build waits: the page would reload over it.
 * Every begin needs its end, also after a failure.
 */
let running = 0;

export const beginLongOperation = () => {
  running += 1;
};

export const endLongOperation = () => {
  running = Math.max(0, running - 1);
};

export const isLongOperationRunning = () => running > 0;
