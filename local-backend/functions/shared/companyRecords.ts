/*
 * Builds the list, save and delete actions for four kinds of records that a company keeps, from
 * one description of each. `actionsFor` turns a description into three actions, and `save` serves
 * as both insert and update. Table and column names enter the SQL from these descriptions alone,
 * while values and the company's id travel as parameters. Connections to an external database get
 * a save of their own, which prepares the data and then calls the common one.
 */
import { Refusal } from './companyAdmins';
import { refuseMissing, requiredId } from './platformConsole';
import { done, type WorkspaceActions, type WorkspaceCall } from './workspaceCall';

type Records = {
  /** What an action calls one of them, and several. */
  names: readonly [one: string, all: string];
  /**
   * Written into the SQL text as it stands, so it has to remain a constant from `kinds`.
   */
  table: string;
  /** What the console reads; keys and tokens stay where they are. */
  list: string;
  /** What the console decides. Counters, tokens and all that others keep stay as they are stored. */
  columns: readonly string[];
  /**
   * A kind needs at least one of these, also named in `columns`: otherwise an insert could end up
   * with an empty column list.
   */
  required: readonly (readonly [column: string, label: string])[];
};

const nome = ['nome', 'nome'] as const;

const kinds: readonly Records[] = [
  {
    names: ['external_db', 'external_db'],
    table: 'external_db_config',
    list: 'select * from external_db_config_safe where tenant_id = $1 order by created_at desc, id',
    columns: ['nome', 'host', 'port', 'database_name', 'username', 'password', 'ssl_mode', 'ativo'],
    required: [nome, ['host', 'host'], ['database_name', 'banco'], ['username', 'usuário']],
  },
  {
    names: ['custom_sql', 'custom_sqls'],
    table: 'custom_sqls',
    list: 'select id, name, sql from custom_sqls where tenant_id = $1 order by lower(name), id',
    columns: ['name', 'sql'],
    required: [
      ['name', 'nome'],
      ['sql', 'SQL'],
    ],
  },
  {
    names: ['api_source', 'api_sources'],
    table: 'api_data_sources',
    list: `select id, nome, url, method, target_table, auth_type, ativo from api_data_sources
           where tenant_id = $1 order by lower(nome), id`,
    columns: ['nome', 'url', 'method', 'auth_type', 'ativo'],
    required: [nome, ['url', 'endereço']],
  },
  {
    names: ['webhook', 'webhooks'],
    table: 'webhook_data_sources',
    list: `select id, nome, target_table, last_received_at, ativo from webhook_data_sources
           where tenant_id = $1 order by lower(nome), id`,
    columns: ['nome', 'target_table', 'ativo'],
    required: [nome],
  },
];

/** One without an id is new; or it carries `is_new` beside its id, so that sent twice it is still one record. */
const isNewRecord = ({ id, is_new }: WorkspaceCall['data']) => is_new === true || id === undefined;

async function save({ asService, tenantId, data }: WorkspaceCall, { table, columns, required }: Records) {
  const isNew = isNewRecord(data);
  for (const [column, label] of required) {
    // A new record needs all of them, a change only those it carries. For a webhook, an id with
    // `ativo` alone passes, while an id with a `nome` of " " is refused.
    if ((isNew || column in data) && !String(data[column] ?? '').trim()) {
      throw new Refusal(400, `Preencha o campo ${label}.`);
    }
  }
  // Filtering the fixed list, and not the keys of the request, keeps foreign names out of the SQL.
  // From `name`, `sql` and `tenant_id` sent for a `custom_sql`, only `name` and `sql` remain.
  const given = columns.filter((column) => column in data);
  const values = [requiredId(data.id ?? crypto.randomUUID()), tenantId, data];
  if (isNew) {
    // An id that is already taken leaves the stored row as it is, and the caller hears the same as
    // the first time.
    await asService(
      `insert into ${table} (id, tenant_id, ${given.join(', ')})
       select $1, $2, ${given.join(', ')} from jsonb_populate_record(null::${table}, $3) on conflict (id) do nothing`,
      values,
    );
    return;
  }
  const changes = given.map((column) => `${column} = given.${column}`);
  // With no column given, `id = t.id` keeps the statement valid and still returns the row, so a
  // missing record is noticed all the same.
  refuseMissing(
    await asService(
      `update ${table} t set ${changes.join(', ') || 'id = t.id'}
       from jsonb_populate_record(null::${table}, $3) given where t.id = $1 and t.tenant_id = $2 returning t.id`,
      values,
    ),
  );
}

const actionsFor = (records: Records): WorkspaceActions => {
  const { table, list, names } = records;
  const [one, all] = names;
  return {
    // For the webhooks this gives `list_webhooks`, `save_webhook` and `delete_webhook`. All kinds
    // end up in one object, so two with the same name would overwrite each other.
    [`list_${all}`]: ({ asService, tenantId }) => asService(list, [tenantId]),
    [`save_${one}`]: async (call) => {
      await save(call, records);
      return done;
    },
    [`delete_${one}`]: async ({ asService, tenantId, data }) => {
      refuseMissing(
        await asService(`delete from ${table} where id = $1 and tenant_id = $2 returning id`, [
          requiredId(data.id),
          tenantId,
        ]),
      );
      return done;
    },
  };
};

const all: WorkspaceActions = Object.assign({}, ...kinds.map(actionsFor));

export const companyRecords: WorkspaceActions = {
  ...all,
  save_external_db: async (call) => {
    // An empty password is left out altogether, so that saving a connection without typing it
    // again keeps the stored one.
    const { password, ...data } = call.data;
    // The console has no button that takes a connection into use: the company's first one is.
    const [used] = await call.asService('select from external_db_config where tenant_id = $1 and ativo', [
      call.tenantId,
    ]);
    return all.save_external_db!({
      ...call,
      data: {
        ...data,
        ...(password ? { password } : {}),
        ...(isNewRecord(data) && { ativo: !used }),
      },
    });
  },
};
