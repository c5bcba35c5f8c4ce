const BYTE_ORDER_MARK = '\uFEFF';

const PLAIN_NUMBER = /^[+-]?\d+([.,]\d+)*$/;

/** Spreadsheets run a text that starts like a formula; an apostrophe in front makes them show it. */
const asShownText = (text: string) =>
  /^[=+\-@\t\r]/.test(text) && !PLAIN_NUMBER.test(text) ? `'${text}` : text;

/** A sign that would end the cell or the line keeps its place only between quotes. */
function csvCell(value: unknown, isAlwaysQuoted = false): string {
  const text = value === null || value === undefined ? '' : asShownText(String(value));
  return isAlwaysQuoted || /[;"\r\n]/.test(text) ? `"${text.replaceAll('"', '""')}"` : text;
}

/** The one writer for every exported table. Columns in `quoted` stand between quotes in each row, as some readers expect. */
export const csvText = (
  header: readonly string[],
  rows: readonly (readonly unknown[])[],
  quoted: readonly boolean[] = [],
): string =>
  BYTE_ORDER_MARK +
  [
    header.map((cell) => csvCell(cell)),
    ...rows.map((row) => row.map((cell, at) => csvCell(cell, quoted[at]))),
  ]
    .map((cells) => cells.join(';'))
    .join('\n');
