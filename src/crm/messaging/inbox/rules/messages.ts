type Stored = { id: string; created_at: string };

/** Both in the order of their time; a message that both hold is taken from the second. */
export function joinMessages<M extends Stored>(known: readonly M[], fresh: readonly M[]): M[] {
  const all = new Map([...known, ...fresh].map((message) => [message.id, message]));
  const timed = [...all.values()].map((message) => ({ message, at: Date.parse(message.created_at) }));
  return timed
    .sort((a, b) => a.at - b.at || (a.message.id < b.message.id ? -1 : 1))
    .map(({ message }) => message);
}

export const conversationStatuses = {
  open: { label: 'Aberta', filter: 'Abertas', tone: 'success' },
  waiting: { label: 'Aguardando', filter: 'Aguardando', tone: 'warning' },
  resolved: { label: 'Resolvida', filter: 'Resolvidas', tone: 'neutral' },
} as const;

const STEPS: [seconds: number, one: string, many: string][] = [
  [31_536_000, 'ano', 'anos'],
  [2_592_000, 'mês', 'meses'],
  [86_400, 'dia', 'dias'],
  [3_600, 'hora', 'horas'],
  [60, 'min', 'min'],
];

/** "3 dias", for a narrow list. */
export function shortAge(moment: string, now = Date.now()): string {
  const seconds = (now - Date.parse(moment)) / 1000;
  const step = STEPS.find(([length]) => seconds >= length);
  if (!step) return 'agora';
  const count = Math.floor(seconds / step[0]);
  return `${count} ${count === 1 ? step[1] : step[2]}`;
}

/** Files of up to ten megabytes; the storage refuses more. */
export const MOST_FILE_BYTES = 10 * 1024 * 1024;
