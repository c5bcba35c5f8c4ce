/*
 * Adds automations and a lead webhook to each CRM company, along with a made-up record of their
 * past work. The companies are read back from the database, so their CRM data must be inserted
 * first; the logs also refer to their opportunities. Times here count from the real clock, in SQL
 * or through hoursAgo, and not from a sample calendar.
 */
import { insertRows, type Writer } from './insertRows';

/**
 * An action names its delay only when it differs from 0. Whether a rule is active decides if it
 * gets a log.
 */
const rules = [
  {
    name: 'Lembrar de oportunidades paradas',
    description: 'Avisa quem cuida dela depois de uma semana sem novidade.',
    trigger_type: 'inactivity',
    trigger_config: { days: 7 },
    is_active: true,
    actions: [
      {
        action_type: 'notify',
        action_config: { message: '{{oportunidade.titulo}} está parada há uma semana.', priority: 'high' },
      },
      {
        action_type: 'create_activity',
        action_config: { title: 'Retomar {{oportunidade.titulo}}', type: 'call' },
      },
    ],
  },
  {
    name: 'Boas-vindas por WhatsApp',
    description: null,
    trigger_type: 'new_opportunity',
    trigger_config: {},
    is_active: false,
    actions: [
      {
        action_type: 'send_whatsapp',
        action_config: { message: 'Olá, {{contato.nome}}! Recebemos seu contato e já vamos falar com você.' },
        delay_minutes: 10,
      },
    ],
  },
];

/**
 * One lead created, one duplicate and one error; the webhook's totals of 3, 1 and 1 and its last
 * receipt 5 hours ago repeat this list and must change with it.
 */
const received = [
  {
    rd_lead_name: 'Mercearia Boa Vista',
    rd_lead_email: 'compras@boavista.com.br',
    status: 'success',
    hours: 5,
  },
  {
    rd_lead_name: 'Cantina do Lago',
    rd_lead_email: 'cantina@dolago.com.br',
    status: 'success',
    dedup: true,
    hours: 29,
  },
  {
    rd_lead_name: 'Quitanda Central',
    status: 'error',
    error: 'O lead não tem e-mail nem telefone',
    hours: 54,
  },
];

/** Rules with what they did so far, and an address to which a marketing service has posted leads. */
export async function addCrmAutomations(db: Writer) {
  const { rows: companies } = await db.query<{ id: string; tenant_id: string }>(
    'select id, tenant_id from crm_companies order by name',
  );
  for (const { id: company_id, tenant_id } of companies) {
    // The actions are split off because they are rows of another table, not a column of the rule.
    for (const { actions, ...rule } of rules) {
      const automation_id = crypto.randomUUID();
      await insertRows(db, 'crm_automations', [{ ...rule, id: automation_id, company_id }]);
      // The default delay stands before the spread, so an action's own value wins, such as the 10
      // minutes of the welcome message.
      await insertRows(
        db,
        'crm_automation_actions',
        actions.map((action, position) => ({ delay_minutes: 0, ...action, automation_id, position })),
      );
      // Moves the creation back 60 days, so the log entries of up to 15 days ago come after it.
      await db.query(`update crm_automations set created_at = now() - interval '60 days' where id = $1`, [
        automation_id,
      ]);
      if (!rule.is_active) continue;
      // Logs up to five opportunities, the first by id, at 3, 6, 9, 12 and 15 days back plus 17
      // minutes. The third is skipped, with no actions and an error text; the others list the two
      // actions of the active rule.
      await db.query(
        `insert into crm_automation_logs
           (automation_id, executed_at, status, entity_type, entity_id, actions_executed, error_message)
         select $1, now() - make_interval(days => 3 * place::integer, mins => 17), s.status, 'opportunity', id,
           s.actions::jsonb, s.error
         from (select id, row_number() over (order by id) as place from crm_opportunities
           where company_id = $2 order by id limit 5) o
         cross join lateral (select case when place = 3 then 'skipped' else 'success' end as status,
           case when place = 3 then '[]' else '["notify", "create_activity"]' end as actions,
           case when place = 3 then 'O registro não existe mais' end as error) s`,
        [automation_id, company_id],
      );
    }
    const webhook_id = crypto.randomUUID();
    await insertRows(db, 'crm_rdstation_webhooks', [
      {
        id: webhook_id,
        company_id,
        tenant_id,
        nome: 'RD - Seja um revendedor',
        default_tags: ['rdstation'],
        total_recebidos: 3,
        total_criados: 1,
        total_duplicados: 1,
        last_received_at: hoursAgo(5),
      },
    ]);
    // Defaults come first, so each entry states just what differs. The hours are taken out and
    // turned into the creation time.
    await insertRows(
      db,
      'crm_rdstation_webhook_logs',
      received.map(({ hours, ...log }) => ({
        dedup: false,
        rd_lead_email: null,
        error: null,
        ...log,
        webhook_id,
        company_id,
        created_at: hoursAgo(hours),
      })),
    );
  }
}

/**
 * An hour has 3,600,000 milliseconds; the result is an ISO time in UTC.
 */
const hoursAgo = (hours: number) => new Date(Date.now() - hours * 3_600_000).toISOString();
