import type { InvalidRow } from './checkCsv';

const MOST_NAMED = 10;

/** Skipped rows are told in one line, refused ones each in its own. */
export function skippedLines(invalid: readonly InvalidRow[], isSkipped: boolean): string[] {
  if (!isSkipped)
    return invalid.map(
      ({ line, missing }) => `Linha ${line}: campos obrigatórios vazios: ${missing.join(', ')}`,
    );
  if (invalid.length === 0) return [];
  return [
    invalid.length > MOST_NAMED
      ? `${invalid.length} linhas ignoradas (campos obrigatórios vazios)`
      : `Linhas ignoradas (campos obrigatórios vazios): ${invalid.map(({ line }) => line).join(', ')}`,
  ];
}
