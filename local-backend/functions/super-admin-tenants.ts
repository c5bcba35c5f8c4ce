/*
 * Lists, creates, changes and deletes companies for the platform's operator, one HTTP method each.
 * create and update both draw their values from changesIn, which picks the columns it knows;
 * jsonb_populate_record then casts them to the table's types. Refusals are thrown, and a clash of
 * slugs reported by the database is turned into one at the end of the handler.
 */
import { groupBy } from '../../src/shared/groupBy';
import { Refusal } from './shared/companyAdmins';
import { type ConsoleCall, forOperator, refuseMissing, requiredId } from './shared/platformConsole';

export const isOpen = true;

const columns = [
  ...[
    'name',
    'slug',
    'razao_social',
    'cnpj',
    'plano',
    'max_usuarios',
    'max_vendedores',
    'modulos_permitidos',
  ],
] as const;

/**
 * "Água & Pão São João" becomes agua-pao-sao-joao: NFD splits off the accents, each run of other
 * characters becomes one hyphen, and hyphens at the ends go. A name of nothing but signs gives
 * empresa.
 */
const slugOf = (name: string) =>
  name
    .normalize('NFD')
    .replace(/[\u0300-\u036f]/g, '')
    .toLowerCase()
    .replace(/[^a-z0-9]+/g, '-')
    .replace(/^-+|-+$/g, '') || 'empresa';

/** What the request changes, named as in the table; an empty list leaves everything as it is. */
function changesIn(body: Record<string, unknown>) {
  // Only undefined means left alone: null counts as a change, except for name, which must hold
  // text.
  const changed = columns.filter((name) => body[name] !== undefined);
  if (changed.includes('name') && !String(body.name ?? '').trim()) {
    throw new Refusal(400, 'Informe o nome da empresa.');
  }
  const values = Object.fromEntries(changed.map((name) => [name, body[name]]));
  // People type it when they join: what a form did not bring into its shape is brought here.
  if (values.slug) values.slug = slugOf(String(values.slug));
  return { changed, values };
}

/**
 * With outra and outra-2 taken, the name Outra gives outra-3. The search by prefix also brings in
 * slugs such as outra-loja, so isTaken compares whole ones.
 */
async function freeSlug({ asService }: ConsoleCall, name: string) {
  const wanted = slugOf(name);
  const taken = await asService<{ slug: string }>('select slug from tenants where starts_with(slug, $1)', [
    wanted,
  ]);
  const isTaken = (slug: string) => taken.some((other) => other.slug === slug);
  let slug = wanted;
  for (let place = 2; isTaken(slug); place++) slug = `${wanted}-${place}`;
  return slug;
}

/** With its settings, from which its branch and its operation follow: orders name both. */
async function create(call: ConsoleCall) {
  const { changed, values } = changesIn(call.body);
  if (!changed.includes('name')) throw new Refusal(400, 'Informe o nome da empresa.');
  const slug = values.slug || (await freeSlug(call, String(call.body.name)));
  // A repeated request with the same id inserts no company, so the company part is empty and no
  // second row of settings follows.
  await call.asService(
    `with given as (select * from jsonb_populate_record(null::tenants, $2)), company as (
       insert into tenants (id, name, slug, razao_social, cnpj, plano, max_usuarios, max_vendedores)
       select $1, trim(name), $3, razao_social, cnpj, coalesce(plano, 'basic'), coalesce(max_usuarios, 10),
         coalesce(max_vendedores, 5)
       from given
       on conflict (id) do nothing
       returning *)
     insert into empresa_configuracoes (tenant_id, nome_fantasia, razao_social, cnpj)
     select id, name, razao_social, cnpj from company`,
    [requiredId(call.body.id ?? crypto.randomUUID()), values, slug],
  );
}

async function update({ asService, body, query }: ConsoleCall) {
  const { changed, values } = changesIn(body);
  // Column names go into the text of the statement, but they come from the columns list and not
  // from the request; the values travel as a parameter. Without changes only updated_at is set.
  const written = await asService(
    `update tenants t set ${['updated_at = now()', ...changed.map((name) => `${name} = given.${name}`)].join(', ')}
     from jsonb_populate_record(null::tenants, $2) given where t.id = $1 returning t.id`,
    [requiredId(query.get('id')), values],
  );
  refuseMissing(written);
}

type StoredFile = { bucket_id: string; name: string };

/** How many files the storage deletes in one request. */
const FILES_AT_ONCE = 500;

async function remove({ asService, query, publicUrl, serviceRoleKey }: ConsoleCall) {
  const id = requiredId(query.get('id'));
  refuseMissing(await asService('select id from tenants where id = $1', [id]));
  // The database goes first and hands back where the files lie; the storage is then emptied bucket
  // by bucket. 1200 files in one bucket take requests of 500, 500 and 200.
  const files = await asService<StoredFile>('select * from private.remove_company($1)', [id]);
  for (const [bucket, own] of groupBy(files, ({ bucket_id }) => bucket_id)) {
    for (let from = 0; from < own.length; from += FILES_AT_ONCE) {
      const answer = await fetch(`${publicUrl}/storage/v1/object/${bucket}`, {
        method: 'DELETE',
        headers: {
          'Content-Type': 'application/json',
          apikey: serviceRoleKey,
          Authorization: `Bearer ${serviceRoleKey}`,
        },
        body: JSON.stringify({ prefixes: own.slice(from, from + FILES_AT_ONCE).map(({ name }) => name) }),
      });
      if (!answer.ok) throw new Error('A empresa foi excluída, mas parte dos seus arquivos ficou.');
    }
  }
}

/**
 * The constraint's name tells this clash from other database errors, which are passed on
 * unchanged.
 */
const isTakenSlug = (error: unknown) => (error as { constraint?: string }).constraint === 'tenants_slug_key';

/** The companies of the platform. */
export default forOperator(async (call) => {
  const { asService, request } = call;
  if (request.method === 'GET') {
    return asService(
      `select id, name, slug, razao_social, cnpj, logo_url, plano, ativo, max_usuarios, max_vendedores,
         modulos_permitidos, created_at, updated_at
       from tenants order by lower(name), id`,
    );
  }
  try {
    if (request.method === 'POST') await create(call);
    else if (request.method === 'PUT') await update(call);
    else if (request.method === 'DELETE') await remove(call);
    else throw new Refusal(400, 'Pedido inválido.');
  } catch (error) {
    if (isTakenSlug(error)) throw new Refusal(400, 'Já existe uma empresa com este código.');
    throw error;
  }
  return { success: true };
});
