const GIFT_OPERATIONS = new Set([2, 351, 365, 376, 426, 428, 359]);

/** "0426" is 426; a text without a number in front is 0. */
export const parseCodeInt = (code: string | null | undefined) => Number.parseInt(code ?? '', 10) || 0;

/** Under these operations the ERP bills nothing. */
export const isGiftOperation = (operation: number) => GIFT_OPERATIONS.has(operation);
