import { recordNames } from './recordNames';

/** The text to show for anything that was thrown or that the backend answered. */
export function errorMessageOf(error: unknown): string {
  if (typeof error === 'string') return error;
  if (typeof error === 'object' && error !== null && 'message' in error) {
    const { message } = error as { message: unknown };
    if (typeof message === 'string' && message) return message;
  }
  return 'Erro desconhecido';
}

/** What the database says in its own words, and what it means to people. */
const EXPLANATIONS: [reason: RegExp, text: string][] = [
  [/violates foreign key/, 'Um dos registros usados não existe mais.'],
  [/duplicate key value .*_codigo_key/, 'Já existe um registro com este código.'],
  [/duplicate key value/, 'Já existe um registro com estes dados.'],
  [/row-level security|permission denied/, 'Você não tem permissão para esta alteração.'],
  [/violates not-null constraint/, 'Falta preencher um campo obrigatório.'],
  [/violates check constraint|field overflow|out of range/, 'Um dos valores está fora do permitido.'],
  [/value too long for type/, 'Um dos textos é longo demais.'],
  [/invalid input (syntax|value)/, 'Um dos valores não pôde ser lido.'],
  [/statement timeout|deadlock detected/, 'O servidor demorou demais. Tente novamente.'],
  [
    /^Tempo limite de rede|signal is aborted|AbortError|(signal|operation) timed out/,
    'O servidor não respondeu a tempo.',
  ],
  [/non-2xx status code|^Relay Error/, 'O servidor não pôde atender. Tente novamente.'],
  [/JWT expired/i, 'Sua sessão expirou. Entre novamente.'],
];

/** For people: what the browser or the database says in its own words comes explained. */
export function explainFailure(error: unknown): string {
  const message = errorMessageOf(error);
  // Each browser and client has its own text for a lost connection, none of them for people.
  if (/failed to (fetch|send a request)|networkerror|load failed/i.test(message)) {
    return 'Sem conexão com o servidor. Tente novamente quando o sinal voltar.';
  }
  const users = usersOf(message);
  if (users) return `Ainda em uso em: ${users}. Em vez de excluir, desative.`;
  return EXPLANATIONS.find(([reason]) => reason.test(message))?.[1] ?? message;
}

/** Whose rows hold a record that was to be deleted, as people call them; null where something else went wrong. */
export function usersOf(error: unknown): string | null {
  const [, table] =
    /^update or delete on table .* violates .*foreign key .* on table "(\w+)"/.exec(errorMessageOf(error)) ??
    [];
  return table ? (recordNames[table] ?? 'outros registros') : null;
}

/** The name of the rule that another record broke the write with; it is made of table and columns. */
export function takenConstraintOf(error: unknown): string | null {
  const [, name] = /unique constraint "([^"]+)"/.exec(errorMessageOf(error)) ?? [];
  if (name) return name;
  const cause = error instanceof Error ? error.cause : null;
  return cause ? takenConstraintOf(cause) : null;
}
