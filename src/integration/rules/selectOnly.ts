const forbiddenSqlWords =
  'insert, update, delete, drop, truncate, alter, create, grant, revoke, exec, execute'.split(', ');

/** Why a text can't be kept as a source, or null. The server judges again whatever it runs. */
export function selectOnlyFault(sql: string): string | null {
  const text = sql.trim().toLowerCase();
  if (text === '') return null;
  if (!/^(select|with)/.test(text)) return 'A consulta deve começar com SELECT';
  const word = forbiddenSqlWords.find((forbidden) => new RegExp(`\\b${forbidden}\\b`).test(text));
  return word
    ? `Operação "${word.toUpperCase()}" não é permitida. Apenas consultas SELECT são aceitas.`
    : null;
}
