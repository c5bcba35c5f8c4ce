/**
 * Holds the fixed vocabulary of automations: triggers, actions, log statuses and the settings each
 * action asks for. A small helper turns a record of labels into select options in the order
 * written, so `{ low: 'Baixa' }` becomes one option with value `low` and label `Baixa`. Action
 * kinds tie the tables together: a kind offered for choice is also the key to its fields and, for
 * some kinds, to a hint. The keys are therefore values to keep equal across the tables, while the
 * labels are free to change.
 */
const choices = (labels: Record<string, string>) =>
  Object.entries(labels).map(([value, label]) => ({ value, label }));

/**
 * Covers more than can be chosen: `webhook` keeps its label here, so a rule that has this trigger
 * is still shown by name in the list.
 */
export const automationTriggerLabels: Record<string, string> = {
  stage_change: 'Mudança de Estágio',
  inactivity: 'Inatividade',
  field_update: 'Campo Atualizado',
  schedule: 'Agendamento',
  webhook: 'Webhook',
  new_lead: 'Novo Lead',
  new_opportunity: 'Nova Oportunidade',
};
/**
 * Seven labels give six options, because `webhook` is filtered out.
 */
export const automationTriggerTypes = choices(automationTriggerLabels).filter(
  ({ value }) => value !== 'webhook',
);

/** When those without settings begin. */
export const triggerHints: Record<string, string> = {
  field_update: 'Sempre que os dados de uma oportunidade são alterados.',
  schedule: 'Às 8h do dia previsto para o fechamento de cada oportunidade.',
  new_lead: 'Para cada lead que é salvo.',
  new_opportunity: 'Para cada oportunidade que é criada.',
};

/**
 * Each value here needs an entry of the same name in `actionFields`; a hint in `actionHints` is
 * optional.
 */
export const automationActionTypes = choices({
  send_email: 'Enviar E-mail',
  send_whatsapp: 'Enviar WhatsApp',
  create_activity: 'Criar Atividade',
  update_field: 'Atualizar Campo',
  notify: 'Notificar Usuário',
  assign: 'Atribuir Responsável',
});

const logStatuses: Record<string, { label: string; tone: string }> = {
  success: { label: 'Sucesso', tone: 'success' },
  error: { label: 'Erro', tone: 'danger' },
  skipped: { label: 'Ignorado', tone: 'warning' },
};
/**
 * A status without an entry is shown as an error: `timeout` would give `Erro` in the danger tone.
 * The `!` holds as long as `error` stays in the table above.
 */
export const automationLogStatus = (status: string) => logStatuses[status] ?? logStatuses.error!;

type ConfigField = {
  name: string;
  label: string;
  placeholder?: string;
  /**
   * In the tables below, `lines` marks longer texts, `whole` a number of days and `member` a user
   * of the company.
   */
  kind?: 'text' | 'lines' | 'whole' | 'member';
  options?: { value: string; label: string }[];
  /**
   * Must be one of the values in `options`; below, each field with options names one, such as
   * `normal` for the priority.
   */
  usual?: string;
  /** Only while another setting has this value. */
  onlyIf?: readonly [name: string, value: string];
};

/**
 * Also the base of the e-mail hint, which swaps `contato.telefone` for `contato.email`. If that
 * text changes here, the replacement finds nothing and both hints read the same.
 */
const talk =
  'Variáveis: {{contato.nome}}, {{contato.telefone}}, {{oportunidade.titulo}}, {{oportunidade.valor}}';
export const actionHints: Record<string, string> = {
  send_whatsapp: talk,
  send_email: talk.replace('contato.telefone', 'contato.email'),
  update_field:
    'Status: aberta, ganha ou perdida. Temperatura: o nome de um status de lead. Probabilidade: de 0 a 100.',
};

/**
 * Keyed by action kind, with fields listed in order. An `onlyIf` pair must name a sibling field
 * and one of its option values: `user_id` depends on `method` being `specific`, so renaming either
 * means changing the pair too.
 */
export const actionFields: Record<string, ConfigField[]> = {
  send_whatsapp: [
    {
      name: 'message',
      label: 'Mensagem do WhatsApp',
      kind: 'lines',
      placeholder: 'Olá {{contato.nome}}, tudo bem? Gostaríamos de falar sobre {{oportunidade.titulo}}...',
    },
  ],
  send_email: [
    {
      name: 'subject',
      label: 'Assunto do E-mail',
      placeholder: 'Proposta Comercial - {{oportunidade.titulo}}',
    },
    {
      name: 'body',
      label: 'Corpo do E-mail',
      kind: 'lines',
      placeholder:
        'Prezado(a) {{contato.nome}},\n\nConforme conversamos, segue nossa proposta comercial...\n\nAtenciosamente,',
    },
  ],
  notify: [
    {
      name: 'message',
      label: 'Mensagem de Notificação',
      placeholder: 'Atenção: Oportunidade {{oportunidade.titulo}} precisa de follow-up!',
    },
    {
      name: 'priority',
      label: 'Prioridade',
      usual: 'normal',
      options: choices({ low: 'Baixa', normal: 'Normal', high: 'Alta', urgent: 'Urgente' }),
    },
  ],
  create_activity: [
    { name: 'title', label: 'Título da Atividade', placeholder: 'Follow-up com {{contato.nome}}' },
    {
      name: 'type',
      label: 'Tipo de Atividade',
      usual: 'task',
      options: choices({
        task: 'Tarefa',
        call: 'Ligação',
        meeting: 'Reunião',
        email: 'E-mail',
        visit: 'Visita',
      }),
    },
    { name: 'due_days', label: 'Prazo (dias)', kind: 'whole', placeholder: '3' },
    {
      name: 'description',
      label: 'Descrição',
      kind: 'lines',
      placeholder: 'Detalhes da atividade a ser criada...',
    },
  ],
  update_field: [
    {
      name: 'field',
      label: 'Campo a Atualizar',
      usual: 'status',
      options: choices({
        status: 'Status',
        temperature: 'Temperatura',
        probability: 'Probabilidade',
      }),
    },
    { name: 'value', label: 'Novo Valor', placeholder: 'Valor a ser definido' },
  ],
  assign: [
    {
      name: 'method',
      label: 'Método de Atribuição',
      usual: 'round_robin',
      options: choices({
        round_robin: 'Rodízio (Round Robin)',
        random: 'Aleatório',
        least_busy: 'Menos Ocupado',
        specific: 'Usuário Específico',
      }),
    },
    {
      name: 'user_id',
      label: 'ID do Usuário',
      kind: 'member',
      placeholder: 'ID do usuário responsável',
      onlyIf: ['method', 'specific'],
    },
  ],
};
