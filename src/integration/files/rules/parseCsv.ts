/**
 * Turns CSV text into trimmed cells, the first line that is not blank giving the headers and the
 * later ones the rows. The separator is settled on that first line and handed to `cellsOf` for
 * each line after it.
 */
const PREVIEW_ROWS = 5;

export type ParsedCsv = { headers: string[]; rows: string[][]; preview: string[][] };

/** Any semicolon in the first line makes it the separator of all. A quoted cell ends with its line. */
export function parseCsvText(text: string): ParsedCsv {
  const lines: string[][] = [];
  let separator = '';
  for (let start = 0; start < text.length; ) {
    const end = text.indexOf('\n', start);
    // A carriage return before the break stays in the line and goes when the cells are trimmed.
    const line = text.slice(start, end < 0 ? undefined : end);
    start = end < 0 ? text.length : end + 1;
    if (line.trim() !== '') {
      separator ||= line.includes(';') ? ';' : ',';
      lines.push(cellsOf(line, separator));
    }
  }
  const [headers, ...rows] = lines;
  if (!headers) throw new Error('Arquivo CSV vazio');
  return { headers, rows, preview: rows.slice(0, PREVIEW_ROWS) };
}

function cellsOf(line: string, separator: string): string[] {
  if (!line.includes('"')) return line.split(separator).map((cell) => cell.trim());
  const cells: string[] = [];
  let cell = '';
  let isQuoted = false;
  for (let at = 0; at < line.length; at++) {
    const sign = line[at]!;
    // Inside quotes a doubled quote stands for one. The second is skipped, or it would end the
    // quoted part.
    if (sign === '"' && isQuoted && line[at + 1] === '"') {
      cell += sign;
      at += 1;
    } else if (sign === '"') isQuoted = !isQuoted;
    else if (sign === separator && !isQuoted) {
      cells.push(cell.trim());
      cell = '';
    } else cell += sign;
  }
  return [...cells, cell.trim()];
}
