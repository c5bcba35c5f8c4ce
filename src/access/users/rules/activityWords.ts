/** Words and pill tones for what the activity log stores; anything else is shown as stored. */
const actions: Record<string, { label: string; tone: string }> = {
  login: { label: 'Login', tone: 'success' },
  logout: { label: 'Logout', tone: 'neutral' },
  create: { label: 'Criou', tone: 'info' },
  update: { label: 'Atualizou', tone: 'warning' },
  delete: { label: 'Excluiu', tone: 'danger' },
  view: { label: 'Visualizou', tone: 'neutral' },
  approve: { label: 'Aprovou', tone: 'success' },
  reject: { label: 'Rejeitou', tone: 'orange' },
  cancel: { label: 'Cancelou', tone: 'danger' },
};

const entities: Record<string, string> = {
  pedido: 'Pedido',
  cliente: 'Cliente',
  produto: 'Produto',
  configuracao: 'Configuração',
  usuario: 'Usuário',
  session: 'Sessão',
  roteiro: 'Roteiro',
  visita: 'Visita',
  meta: 'Meta',
};

/**
 * An action without an entry here keeps its stored text in a neutral pill: 'export' gives { label:
 * 'export', tone: 'neutral' }.
 */
export const actionWord = (action: string) => actions[action] ?? { label: action, tone: 'neutral' };
/**
 * Null and the empty text both give '', so callers can print the result without testing for null
 * first.
 */
export const entityWord = (entity: string | null) => (entity ? (entities[entity] ?? entity) : '');

/**
 * Compares the stored keys, not the Portuguese labels, and case counts: 'Login' is no match.
 */
export const isAccessEntry = ({ action }: { action: string }) => action === 'login' || action === 'logout';
