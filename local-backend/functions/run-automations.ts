/*
 * Works off the automation runs that are due. Each call claims a batch and takes its runs one
 * after another, doing a run's actions by position until all are done, one fails or one has to
 * wait for its delay. The run's row is updated before and after each action, so a later call goes
 * on from there and can tell a pause from an action that was broken off. `act` does one action and
 * throws where it can't; `work` turns that into the end of the run and a log entry.
 */
import { renderEmailTemplate } from '../../src/crm/mail/rules/emailText';
import {
  fillTemplateVariables,
  type TemplateValues,
  unfilledPlaceholders,
} from '../../src/crm/messaging/words/rules/templateVariables';
import { formatMoney } from '../../src/shared/money';
import { normalizeText } from '../../src/shared/text';
import type { EdgeFunction, FunctionContext } from '../server/functionRoutes';
import sendCrmEmail from './send-crm-email';
import { resumeCampaigns } from './shared/deliverCampaign';
import { hasGateway, NO_GATEWAY, sendWhatsApp, talkWith } from './shared/whatsApp';

/** `given_to` is whom an assignment has chosen. */
type Step = { id: string; action_type: string; given_to?: string };
type Action = Step & {
  action_config: Record<string, string | number | null>;
  delay_minutes: number;
};
/**
 * `done` counts the actions begun and `completed` lists those that ended, so `done` is one ahead
 * while an action is under way. Name, company and tenant aren't the run's own but joined in when
 * it is claimed.
 */
type Run = {
  id: string;
  automation_id: string;
  company_id: string;
  tenant_id: string;
  name: string;
  is_active: boolean;
  entity_type: 'opportunity' | 'lead';
  entity_id: string;
  started_at: string | Date;
  done: number;
  completed: Step[] | null;
};
/**
 * Deals and leads are brought into one shape, so that most actions needn't tell them apart. Leads
 * have neither contact nor account here.
 */
type Subject = {
  title: string | null;
  value: number | null;
  assigned_to: string | null;
  contact_id: string | null;
  account_id: string | null;
  name: string | null;
  phone: string | null;
  email: string | null;
};

/** As many as are worked off at a time; the others follow at the next call. */
const RUNS_AT_ONCE = 50;

/**
 * A deal without a contact is still found, with name, phone and email null; a lead needs its
 * customer's row. The placeholder for a missing phone becomes null, so that the check before
 * sending catches it.
 */
async function subjectOf({ asService }: FunctionContext, { entity_type, entity_id }: Run) {
  const [found] =
    entity_type === 'opportunity'
      ? await asService<Subject>(
          `select o.title, o.value::float8 as value, o.assigned_to, o.contact_id, o.account_id, c.name, c.email,
             nullif(c.phone, 'sem-telefone') as phone
           from crm_opportunities o left join crm_contacts c on c.id = o.contact_id where o.id = $1`,
          [entity_id],
        )
      : await asService<Subject>(
          `select l.motivo as title, l.valor_sugerido::float8 as value, v.user_id as assigned_to,
             null as contact_id, null as account_id, coalesce(c.nome_fantasia, c.razao_social) as name,
             c.telefone as phone, c.email
           from crm_leads l join clientes c on c.id = l.cliente_id left join vendedores v on v.id = l.vendedor_id
           where l.id = $1`,
          [entity_id],
        );
  return found;
}

/**
 * Only a null value is left out; a deal worth 0 is still formatted as money.
 */
const valuesOf = ({ name, phone, email, title, value }: Subject): TemplateValues => ({
  contato: { nome: name, telefone: phone, email },
  oportunidade: { titulo: title, valor: value === null ? null : formatMoney(value) },
});

/** Nobody reads braces in place of a name. */
function complete(text: string): string {
  // Looks at the text after filling, where a placeholder still standing is one that got no value.
  // The error ends the run before anything is sent.
  const missing = unfilledPlaceholders(text);
  if (missing.length > 0) throw new Error(`Faltam dados: ${missing.join(', ')}`);
  if (!text.trim()) throw new Error('A mensagem está vazia');
  return text;
}

/**
 * Looked up with the value after `normalizeText`; several words lead to one state, as `ganha` and
 * `ganho` both do to `won`.
 */
const dealStates: Record<string, string> = {
  open: 'open',
  aberta: 'open',
  aberto: 'open',
  won: 'won',
  ganha: 'won',
  ganho: 'won',
  lost: 'lost',
  perdida: 'lost',
  perdido: 'lost',
};
/**
 * Some words are in both tables: `perdido` is `lost` for a deal and `PERDIDO` for a lead, so the
 * kind of record has to pick the table.
 */
const leadStates: Record<string, string> = {
  novo: 'NOVO',
  em_contato: 'EM_CONTATO',
  'em contato': 'EM_CONTATO',
  convertido: 'CONVERTIDO',
  perdido: 'PERDIDO',
};

/**
 * Hands over the run's id and the new columns, not the record's id. An answer other than true is
 * taken to mean that the record is gone, and ends the run with an error.
 */
async function change({ asService }: FunctionContext, run: Run, columns: object) {
  const [answer] = await asService<{ changed: boolean }>(
    'select private.change_for_automation($1, $2) as changed',
    [run.id, JSON.stringify(columns)],
  );
  if (!answer?.changed) throw new Error('O registro não existe mais');
}

/** Whom the deal or lead goes to; in turn means that whoever got one longest ago is next, whatever became of it. */
async function chooseMember({ asService }: FunctionContext, run: Run, method: string, userId: unknown) {
  const isDeal = run.entity_type === 'opportunity';
  // In turn: if A last got one at 9:00, B at 10:00 and C none yet, C comes first, then A, then B.
  // This reads the `given_to` that `work` stores with each completed step, so leaving it out there
  // would break the order. A method that names no order leads to the member given by `userId`.
  const order = {
    random: 'random()',
    least_busy: isDeal
      ? `(select count(*) from crm_opportunities o
          where o.company_id = m.company_id and o.assigned_to = m.user_id and o.status = 'open')`
      : `(select count(*) from crm_leads l join vendedores v on v.id = l.vendedor_id
          where l.company_id = m.company_id and v.user_id = m.user_id and l.status in ('NOVO', 'EM_CONTATO'))`,
    round_robin: `(select max(r.started_at) from private.automation_runs r where r.automation_id = $2
      and r.completed @> jsonb_build_array(jsonb_build_object('given_to', m.user_id))) nulls first`,
  }[method];
  // Two of the orders don't use `$2`, and PostgreSQL can't tell the type of a parameter that
  // appears nowhere; the cast in the condition gives it one. Leads go only to members who are
  // active sellers. The user id settles ties.
  const [member] = order
    ? await asService<{ user_id: string }>(
        `select m.user_id from crm_company_members m where m.company_id = $1 and $2::uuid is not null
           ${isDeal ? '' : 'and exists (select from vendedores v where v.user_id = m.user_id and v.ativo)'}
         order by ${order}, m.user_id limit 1`,
        [run.company_id, run.automation_id],
      )
    : await asService<{ user_id: string }>(
        'select user_id from crm_company_members where company_id = $1 and user_id::text = $2',
        [run.company_id, userId ?? ''],
      );
  if (!member) throw new Error('Não há a quem atribuir');
  return member.user_id;
}

/** Answers whom it was given to, where it was an assignment. */
async function act(
  context: FunctionContext,
  run: Run,
  subject: Subject,
  { action_type, action_config }: Action,
): Promise<string | undefined> {
  const { asService } = context;
  const values = valuesOf(subject);
  const text = (name: string) => fillTemplateVariables(String(action_config[name] ?? ''), values);
  // Made from the run and the number of actions done before, so the same step gets the same id
  // however often it is computed, and the next step another. Both kinds of message carry it.
  const [{ id: stepId }] = (await asService<{ id: string }>('select md5($1 || $2)::uuid as id', [
    run.id,
    String(run.done),
  ])) as [{ id: string }];

  if (action_type === 'send_whatsapp') {
    if (!subject.phone) throw new Error('O contato não tem telefone');
    // The text is completed before the gateway and the conversation are looked for, so missing
    // data stops the action before a conversation is touched.
    const message = complete(text('message'));
    if (!(await hasGateway(context, run.company_id))) throw new Error(NO_GATEWAY);
    const conversationId = await talkWith(context, run.company_id, subject.phone, subject.name);
    await sendWhatsApp(context, { conversationId, id: stepId, text: message });
  } else if (action_type === 'send_email') {
    if (!subject.email) throw new Error('O contato não tem e-mail');
    const body = {
      company_id: run.company_id,
      message_id: stepId,
      to_email: subject.email,
      subject: complete(text('subject')),
      body_html: complete(renderEmailTemplate(String(action_config.body ?? ''), values)),
      contact_id: subject.contact_id,
      account_id: subject.account_id,
    };
    const request = new Request('http://localhost', { method: 'POST', body: JSON.stringify(body) });
    // The function is called directly, without a network; its address only has to be a valid one.
    // Nobody is signed in here, so what it would ask as the caller is asked as the service.
    const answer = await (await sendCrmEmail(request, { ...context, asCaller: asService })).json();
    if (!answer.success) throw new Error(answer.error);
  } else if (action_type === 'create_activity') {
    // Without `due_days` the activity is due at once. For a lead it is tied to no opportunity, as
    // the column takes deals only.
    await asService(
      `insert into crm_activities (company_id, title, type, description, due_date, opportunity_id, contact_id, assigned_to)
       values ($1, $2, $3, $4, now() + make_interval(days => $5), $6, $7, $8)`,
      [
        run.company_id,
        complete(text('title')),
        action_config.type ?? 'task',
        text('description') || null,
        Number(action_config.due_days ?? 0),
        run.entity_type === 'opportunity' ? run.entity_id : null,
        subject.contact_id,
        subject.assigned_to,
      ],
    );
  } else if (action_type === 'notify') {
    // Other priorities, or none, add no prefix.
    const urgent = { high: 'Importante: ', urgent: 'Urgente: ' }[String(action_config.priority)] ?? '';
    // Who has left the CRM reads nothing of it any more.
    const told = await asService(
      `insert into notificacoes (tenant_id, usuario_id, titulo, mensagem, tipo)
       select $1, user_id, $2, $3, 'automacao' from crm_company_members m
       where company_id = $4 and case when exists (
         select from crm_company_members a where a.company_id = $4 and a.user_id = $5::uuid)
         then user_id = $5::uuid else role = 'owner' end
       returning id`,
      [run.tenant_id, `${urgent}${run.name}`, complete(text('message')), run.company_id, subject.assigned_to],
    );
    // Comes about where the assigned person is missing or no longer a member and the company has
    // no owner either.
    if (told.length === 0) throw new Error('Não há a quem avisar');
  } else if (action_type === 'assign') {
    const { method, user_id } = action_config;
    const assigned_to = await chooseMember(context, run, String(method ?? 'round_robin'), user_id);
    if (run.entity_type === 'opportunity') {
      await change(context, run, { assigned_to });
      return assigned_to;
    }
    // A lead points to a row in `vendedores`, not to a user, so the chosen member is translated
    // first. The return value stays the user's id for both kinds, which the turn-taking compares.
    const [seller] = await asService<{ id: string }>('select id from vendedores where user_id = $1', [
      assigned_to,
    ]);
    if (!seller) throw new Error('Quem foi escolhido não é vendedor');
    await change(context, run, { vendedor_id: seller.id });
    return assigned_to;
  } else if (action_type === 'update_field') {
    const field = action_config.field ?? 'status';
    const value = normalizeText(text('value').trim());
    const isDeal = run.entity_type === 'opportunity';
    if (field === 'status') {
      const status = (isDeal ? dealStates : leadStates)[value];
      if (!status) throw new Error(`Status desconhecido: ${value}`);
      await change(context, run, { status });
    } else if (field === 'probability' && isDeal && /^\d{1,3}$/.test(value) && Number(value) <= 100) {
      // Reached for whole numbers from 0 to 100: `85` is written, `101` ends in the error further
      // down.
      await change(context, run, { probability: Number(value) });
    } else if (field === 'temperature' && isDeal) {
      const known = await asService<{ id: string; nome: string }>(
        'select id, nome from crm_lead_statuses where company_id = $1 and ativo order by ordem, id',
        [run.company_id],
      );
      // Where several names are equal after normalizing, the first by `ordem` wins.
      const status = known.find(({ nome }) => normalizeText(nome.trim()) === value);
      if (!status) throw new Error(`Temperatura desconhecida: ${value}`);
      await change(context, run, { lead_status_id: status.id });
    } else throw new Error(`Não é possível gravar "${value}" neste campo`);
  } else throw new Error(`Ação desconhecida: ${action_type}`);
}

/** All that is due of one occasion; what has a delay waits for a later call. */
async function work(context: FunctionContext, run: Run) {
  const { asService } = context;
  const actions = await asService<Action>(
    'select * from crm_automation_actions where automation_id = $1 order by position, id',
    [run.automation_id],
  );
  // By their ids, since the rule may be edited while a run waits. Older runs have only counted theirs.
  const completed: Step[] = run.completed ?? actions.slice(0, run.done);
  // `begun` is given apart from the list, because before an action it has to be one higher than
  // the number completed. The settings of the actions aren't stored with the steps.
  const keepProgress = (begun: number) =>
    asService('update private.automation_runs set done = $2, completed = $3 where id = $1', [
      run.id,
      begun,
      JSON.stringify(completed.map(({ id, action_type, given_to }) => ({ id, action_type, given_to }))),
    ]);
  // The run is closed before the log is written: a stop in between costs the log entry, but the
  // run isn't taken up again.
  const finish = async (status: string, error?: string) => {
    await asService('update private.automation_runs set finished_at = clock_timestamp() where id = $1', [
      run.id,
    ]);
    await asService(
      `insert into crm_automation_logs (automation_id, status, entity_type, entity_id, actions_executed, error_message)
       values ($1, $2, $3, $4, $5, $6)`,
      [
        run.automation_id,
        status,
        run.entity_type,
        run.entity_id,
        JSON.stringify(completed.map(({ action_type }) => action_type)),
        error ?? null,
      ],
    );
  };
  // With `done` at 2 and one completed step, the second action was begun and its end never stored.
  // Whether it took effect can't be known, so the run ends here instead of repeating it. Runs that
  // have no list skip this check.
  if (run.completed && run.done > completed.length)
    return finish('error', 'Uma ação foi interrompida por uma parada do servidor: veja se ela foi feita');
  // An action added to the rule while the run waited is done too, even at an earlier position; one
  // that was removed is not.
  for (const action of actions.filter(({ id }) => !completed.some((step) => step.id === id))) {
    if (!run.is_active) return finish('skipped', 'A automação foi desativada');
    // Delays count from the start of the run, not from the action before: with 10 and 30 minutes
    // the second is due after 30, not 40.
    const due = new Date(new Date(run.started_at).getTime() + action.delay_minutes * 60_000);
    if (due > new Date()) {
      // Clearing `working_since` gives the run back. Otherwise the call that finds it due might
      // still have to wait for the ten minutes of the claim to pass.
      return asService('update private.automation_runs set due_at = $2, working_since = null where id = $1', [
        run.id,
        due.toISOString(),
      ]);
    }
    // Read anew for each action, since an earlier one may have changed it: a notice after an
    // assignment goes to the new person.
    const subject = await subjectOf(context, run);
    if (!subject) return finish('skipped', 'O registro não existe mais');
    // Counted before it is done: better left out after a crash than done twice.
    await keepProgress(completed.length + 1);
    try {
      completed.push({ ...action, given_to: await act(context, run, subject, action) });
    } catch (error) {
      // The actions after a failed one are left out. `done` stays one ahead in the database, which
      // has no effect on a finished run.
      return finish('error', error instanceof Error ? error.message : String(error));
    }
    // The next step's id is made from this number, so it must rise before the loop goes on.
    run.done += 1;
    await keepProgress(completed.length);
  }
  // A run whose rule has no actions ends as skipped.
  return finish(completed.length > 0 ? 'success' : 'skipped');
}

/** Called by the server itself every few seconds. */
const runAutomations: EdgeFunction = async (_request, context) => {
  if (context.claims.role !== 'service_role')
    return Response.json({ error: 'Acesso negado' }, { status: 403 });
  await resumeCampaigns(context);
  await context.asService('select private.begin_timed_automations()');
  // `skip locked` keeps calls that overlap from claiming the same run. A claim older than ten
  // minutes counts as abandoned and may be taken over. The inner order picks which runs are taken;
  // the outer one is needed as well, because `returning` promises none.
  const runs = await context.asService<Run>(
    `with taken as (
       update private.automation_runs set working_since = now() where id in (
         select id from private.automation_runs
         where finished_at is null and due_at <= now()
           and (working_since is null or working_since < now() - interval '10 minutes')
         order by due_at, id limit ${RUNS_AT_ONCE} for update skip locked)
       returning *)
     select t.*, a.company_id, a.name, a.is_active, c.tenant_id
     from taken t join crm_automations a on a.id = t.automation_id join crm_companies c on c.id = a.company_id
     order by t.started_at`,
  );
  for (const run of runs) await work(context, run);
  return Response.json({ runs: runs.length });
};
export default runAutomations;
