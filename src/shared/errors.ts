/** The text to show for anything that was thrown or that the backend answered. */
export function errorMessageOf(error: unknown): string {
  if (typeof error === 'string') return error;
  if (typeof error === 'object' && error !== null && 'message' in error) {
    const { message } = error as { message: unknown };
    if (typeof message === 'string' && message) return message;
  }
  return 'Erro desconhecido';
}

const EXPLANATIONS: [reason: RegExp, text: string][] = [
  [/^update or delete on table .* violates foreign key/, 'Outros registros ainda usam este.'],
  [/^insert or update on table .* violates foreign key/, 'Um dos registros usados não existe mais.'],
  [/^duplicate key value/, 'Já existe um registro com estes dados.'],
  [/row-level security|^permission denied/, 'Você não tem permissão para esta alteração.'],
];

/** For people: what the browser or the database says in its own words comes explained. */
export function explainFailure(error: unknown): string {
  const message = errorMessageOf(error);
  // Each browser and client has its own text for a lost connection, none of them for people.
  if (/failed to (fetch|send a request)|networkerror|load failed/i.test(message)) {
    return 'Sem conexão com o servidor. Tente novamente quando o sinal voltar.';
  }
  const known = EXPLANATIONS.find(([reason]) => reason.test(message));
  return known ? `${known[1]} (${message})` : message;
}
