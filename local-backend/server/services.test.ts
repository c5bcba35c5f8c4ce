/*
 * Drives the running backend through the real supabase-js client, and through plain fetch and ws
 * where the client would hide the answer. beforeAll creates two users, each the member of a
 * company of their own, and starts the server on a free port with a temporary folder for edge
 * functions. The tests share this database and server, so what one of them changes stays for the
 * next unless it is put back. Most of them compare what ana may do with what rui may do to the
 * same rows or files.
 */
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { createServer } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { createClient, type FunctionsHttpError, type SupabaseClient } from '@supabase/supabase-js';
import { afterAll, beforeAll, describe, expect, test, vi } from 'vitest';
import ws from 'ws';
import { createBackend } from './app';
import { type Database, withClaims } from './database';
import { createLogin } from './logins';
import { serveBackend } from './serveBackend';
import { createTestDatabase } from './testDatabase';
import { signToken } from './tokens';

const PASSWORD = 'exemplo123';
/**
 * Chosen beforehand because the tests build file paths and expected answers from them.
 */
const companies = { ana: crypto.randomUUID(), rui: crypto.randomUUID() };
const ids = { ana: crypto.randomUUID(), rui: crypto.randomUUID() };
const functions = mkdtempSync(join(tmpdir(), 'functions-'));

let db: Database;
let url: string;
let anonKey: string;
let close: () => Promise<void>;

/**
 * Sessions stay in memory, so several signed-in clients live side by side in one process, and no
 * timer renews a token in the middle of a test.
 */
const newClient = () =>
  createClient(url, anonKey, {
    auth: { persistSession: false, autoRefreshToken: false },
    realtime: { transport: ws as unknown as typeof WebSocket },
  });

async function signedIn(name: keyof typeof ids): Promise<SupabaseClient> {
  const client = newClient();
  const { error } = await client.auth.signInWithPassword({
    email: `${name}@exemplo.com`,
    password: PASSWORD,
  });
  if (error) throw error;
  return client;
}

/**
 * The port must be known before the backend is created, since it is part of publicUrl. Port 0 lets
 * the system choose one, and the probe is closed before the number is handed on so that the server
 * can bind it.
 */
const freePort = () =>
  new Promise<number>((resolve) => {
    const probe = createServer().listen(0, '127.0.0.1', () => {
      const { port } = probe.address() as { port: number };
      probe.close(() => resolve(port));
    });
  });

beforeAll(async () => {
  db = await createTestDatabase();
  for (const name of ['ana', 'rui'] as const) {
    await createLogin(db, { id: ids[name], email: `${name}@exemplo.com`, password: PASSWORD });
    await db.query('insert into tenants (id, name) values ($1, $2)', [companies[name], name]);
    await db.query('insert into tenant_members (tenant_id, user_id) values ($1, $2)', [
      companies[name],
      ids[name],
    ]);
  }
  // Reaches the profiles that exist at this moment. The login made later by the sign-up test still
  // shows aprovado false.
  await db.exec('update profiles set aprovado = true');
  const port = await freePort();
  url = `http://127.0.0.1:${port}`;
  const backend = await createBackend({ db, secret: 's'.repeat(32), publicUrl: url, functions });
  anonKey = backend.context.anonKey;
  ({ close } = await serveBackend(backend, port));
});

afterAll(async () => {
  // The server goes first, because its requests and its realtime service use the database.
  await close();
  await db.close();
  rmSync(functions, { recursive: true });
});

describe('sign-in', () => {
  test('a new login gets a session, a profile from its metadata, and an address of its own', async () => {
    const client = newClient();
    const credentials = { email: 'Nova@Exemplo.com', password: PASSWORD };
    const { data } = await client.auth.signUp({ ...credentials, options: { data: { nome: 'Nova' } } });
    // The address comes back in lower case, whatever case it was typed in.
    expect(data.session?.user).toMatchObject({ email: 'nova@exemplo.com', user_metadata: { nome: 'Nova' } });
    const profile = await db.query('select nome, aprovado from profiles where id = $1', [data.user?.id]);
    expect(profile.rows).toEqual([{ nome: 'Nova', aprovado: false }]);

    expect((await newClient().auth.signUp(credentials)).error?.message).toBe('User already registered');
    const weak = await newClient().auth.signUp({ email: 'x@exemplo.com', password: '123' });
    expect(weak.error?.code).toBe('weak_password');
  });

  // A wrong password and an unknown address get the same answer, so nobody can find out by it
  // which addresses have a login.
  test.each([
    ['ana@exemplo.com', 'errada'],
    ['ninguem@exemplo.com', PASSWORD],
  ])('%s with %s is refused', async (email, password) => {
    const { error } = await newClient().auth.signInWithPassword({ email, password });
    expect(error).toMatchObject({ message: 'Invalid login credentials', status: 400 });
  });

  test('a refresh token may be repeated by a second tab or after a lost answer, not by a thief', async () => {
    const client = await signedIn('ana');
    const first = (await client.auth.getSession()).data.session!.refresh_token;
    // Each refresh runs in a new client, like another tab, so the outcome depends on the token
    // alone and not on a session in memory.
    const refresh = (refresh_token: string) => newClient().auth.refreshSession({ refresh_token });
    const [tab, otherTab] = await Promise.all([refresh(first), refresh(first)]);
    expect([tab.error, otherTab.error]).toEqual([null, null]);

    // Moves the stored times back instead of waiting. The hour puts the next use of the token well
    // after its first one.
    const anHourPasses = () =>
      db.exec(`update auth.refresh_tokens
               set used_at = used_at - interval '1 hour', created_at = created_at - interval '1 hour'`);
    await anHourPasses();
    // Still accepted after an hour, because none of the tokens handed out in exchange for it has
    // been used so far.
    const afterLostAnswer = await refresh(first);
    expect(afterLostAnswer.error).toBeNull();

    // Using the successor proves that the answer arrived. From here on a late repetition of the
    // first token counts as theft.
    await refresh(afterLostAnswer.data.session!.refresh_token);
    await anHourPasses();
    expect((await refresh(first)).error?.code).toBe('refresh_token_already_used');
    // The refused repetition has ended the whole session, so the client that signed in at the
    // start is out, too.
    expect((await client.auth.getUser()).error?.name).toBe('AuthSessionMissingError');
  });

  test('a changed password ends the other sessions; signing out can leave them', async () => {
    const [here, there] = [await signedIn('rui'), await signedIn('rui')];
    // With scope 'local' only this session ends; the next line checks that the other one of the
    // same user lives on.
    await there.auth.signOut({ scope: 'local' });
    expect((await here.auth.getUser()).data.user?.id).toBe(ids.rui);

    // A fresh second session, since the one before has just been signed out. It must fall when the
    // password changes, while the session that changed it stays.
    const other = await signedIn('rui');
    const changed = await here.auth.updateUser({ password: 'outra-senha', data: { cor: 'azul' } });
    expect(changed.data.user?.user_metadata).toEqual({ cor: 'azul' });
    expect((await here.auth.getUser()).error).toBeNull();
    expect((await other.auth.getUser()).error?.name).toBe('AuthSessionMissingError');
    // Puts the shared password back, because later tests sign rui in with it.
    expect((await here.auth.updateUser({ password: PASSWORD })).error).toBeNull();
    // Nobody has confirmed that it is his, and a salesperson's record goes by the address.
    expect((await here.auth.updateUser({ email: 'diretora@exemplo.com' })).error?.status).toBe(422);
  });
});

describe('files', () => {
  test('a private file opens for its company and by a signed address, for nobody else', async () => {
    const [ana, rui] = [await signedIn('ana'), await signedIn('rui')];
    // The first folder is the company's id, which sets ana's files apart from rui's. The space
    // makes the plain name differ from its escaped form, so the routes have to decode it.
    const path = `${companies.ana}/pedido (1).pdf`;
    const bucket = 'pedidos-pdf';
    const content = new Blob(['um'], { type: 'application/pdf' });
    expect((await ana.storage.from(bucket).upload(path, content)).error).toBeNull();
    expect((await ana.storage.from(bucket).upload(path, content)).error).toMatchObject({ statusCode: '409' });
    // Bytes instead of a Blob: the client sends these as the bare body with headers, not as a
    // form, which takes the other branch of readUpload. The cacheControl of '0' shows up further
    // down as max-age=0.
    const raw = new TextEncoder().encode('dois');
    const replaced = await ana.storage
      .from(bucket)
      .upload(path, raw, { upsert: true, contentType: 'application/pdf', cacheControl: '0' });
    expect(replaced.error).toBeNull();
    expect(await (await ana.storage.from(bucket).download(path)).data?.text()).toBe('dois');

    // The row policies hide ana's row from rui, so reading fails as if the file did not exist,
    // while listing and removing just find nothing and report no error.
    expect((await rui.storage.from(bucket).download(path)).error).toMatchObject({ statusCode: '404' });
    expect((await rui.storage.from(bucket).createSignedUrl(path, 60)).data).toBeNull();
    expect((await rui.storage.from(bucket).list(companies.ana)).data).toEqual([]);
    expect((await rui.storage.from(bucket).remove([path])).data).toEqual([]);
    // In both modes the policy speaks before the unique key: rui gets 403, not the 409 that ana
    // got for the same path, and so does not learn that the file exists.
    for (const upsert of [true, false]) {
      const intrusion = await rui.storage.from(bucket).upload(path, content, { upsert });
      expect(intrusion.error).toMatchObject({ statusCode: '403' });
    }
    // The HTTP status is 400 for any refusal; the 404 for a bucket that is not public stands in
    // the body.
    expect((await fetch(ana.storage.from(bucket).getPublicUrl(path).data.publicUrl)).status).toBe(400);

    const { data } = await ana.storage.from(bucket).createSignedUrl(path, 60);
    const answer = await fetch(data!.signedUrl, { headers: { origin: 'http://localhost:5173' } });
    expect(await answer.text()).toBe('dois');
    expect(answer.headers.get('cache-control')).toBe('max-age=0');
    expect(answer.headers.get('access-control-allow-origin')).toBe('*');
    // replace changes the first match, which lies in the bucket's name: pedidos-pdf becomes
    // outros-pdf, and the token no longer fits the address.
    expect((await fetch(data!.signedUrl.replace('pedido', 'outro'))).status).toBe(400);
    // One missing file does not spoil the batch: it gets a null address in its own place.
    const many = await ana.storage.from(bucket).createSignedUrls([path, 'nada.pdf'], 60);
    expect(many.data?.map(({ signedUrl }) => signedUrl !== null)).toEqual([true, false]);

    const moved = `${companies.ana}/velhos/1.pdf`;
    expect((await ana.storage.from(bucket).move(path, moved)).error).toBeNull();
    // Another bucket's rules hold for what comes in by a move, too.
    const toPictures = { destinationBucket: 'trade-fotos' };
    const intruder = await ana.storage.from(bucket).move(moved, moved, toPictures);
    expect(intruder.error).toMatchObject({ statusCode: '415' });
    const folder = await ana.storage.from(bucket).list(companies.ana);
    // The file now lies one folder deeper, so the company's folder shows a single entry without an
    // id, and the old name is gone.
    expect(folder.data).toMatchObject([{ name: 'velhos', id: null }]);
    expect((await ana.storage.from(bucket).remove([moved])).data).toHaveLength(1);
  });

  test('a public address needs no sign-in, and no name leads out of the bucket', async () => {
    const ana = await signedIn('ana');
    const pictures = ana.storage.from('produtos-imagens');
    // The signature alone is enough to count as a picture here. latin1 writes \x89 as one byte,
    // where UTF-8 would make two of it.
    const png = new Blob(
      ['\x89PNG\r\n\x1a\n'].map((text) => Buffer.from(text, 'latin1')),
      { type: 'image/png' },
    );
    expect((await pictures.upload('a.png', png)).error).toBeNull();
    const answer = await fetch(pictures.getPublicUrl('a.png').data.publicUrl);
    expect(answer.headers.get('content-type')).toBe('image/png');
    const headers = { apikey: anonKey, authorization: `Bearer ${anonKey}` };
    // With the slashes escaped, too, fetch does not resolve the dots itself, and the name reaches
    // the server as written. There it decodes to ../../x and is refused.
    const outside = await fetch(`${url}/storage/v1/object/produtos-imagens/%2e%2e%2f%2e%2e%2fx`, {
      method: 'POST',
      body: 'x',
      headers,
    });
    expect(await outside.json()).toMatchObject({ error: 'InvalidKey' });
  });

  test.each([
    ['a page called a picture', 'produtos-imagens', 'a.png', '<script>alert(1)</script>', 'image/png', '415'],
    ['a drawing, which may carry code', 'produtos-imagens', 'a.svg', '<svg/>', 'image/svg+xml', '415'],
    ['a name that the hosted service refuses', 'pedidos-pdf', 'a|b.pdf', 'x', 'application/pdf', '400'],
    ['a name with an accent', 'pedidos-pdf', 'peça.pdf', 'x', 'application/pdf', '400'],
  ])('%s is not stored', async (_, bucket, name, content, type, statusCode) => {
    const ana = await signedIn('ana');
    // Under ana's own company folder, so that nothing but the name itself stands in the way of the
    // last two uploads.
    const path = bucket === 'pedidos-pdf' ? `${companies.ana}/${name}` : name;
    const { error } = await ana.storage.from(bucket).upload(path, new Blob([content], { type }));
    expect(error).toMatchObject({ statusCode });
  });
});

describe('edge functions', () => {
  // The functions are written while the server is already running, so it has to find them when
  // they are called.
  const write = (name: string, text: string) => writeFileSync(join(functions, `${name}.ts`), text);

  test('see their caller, answer in pieces, and tell what went wrong', async () => {
    write(
      'quem-sou',
      `export default async (request, { claims, asCaller, asService }) => Response.json({
         sub: claims.sub, sent: await request.json(),
         own: (await asCaller('select id from tenants')).length,
         all: (await asService('select id from tenants')).length });`,
    );
    // The pause keeps the two pieces apart. An answer collected first and sent at the end would
    // arrive as one piece and fail the comparison.
    write(
      'aos-poucos',
      `export default () => new Response(new ReadableStream({ async start(out) {
         for (const piece of ['data: a\\n\\n', 'data: b\\n\\n']) {
           out.enqueue(new TextEncoder().encode(piece));
           await new Promise((done) => setTimeout(done, 50));
         }
         out.close(); } }), { headers: { 'content-type': 'text/event-stream' } });`,
    );
    write('quebrada', `export default () => { throw new Error('Sem estoque'); };`);
    // isOpen lets a call without a token through; quem-sou does not export it and answers 401 to
    // the same call.
    write(
      'aberta',
      `export const isOpen = true; export default (_, { claims }) => new Response(claims.sub ?? 'ninguém');`,
    );
    const ana = await signedIn('ana');

    const { data } = await ana.functions.invoke('quem-sou', { body: { a: 1 } });
    // As the caller, ana sees her own company; as the service, the function sees both that
    // beforeAll inserted.
    expect(data).toEqual({ sub: ids.ana, sent: { a: 1 }, own: 1, all: 2 });

    const stream = (await ana.functions.invoke('aos-poucos')).data as Response;
    const pieces: string[] = [];
    for await (const piece of stream.body!.pipeThrough(new TextDecoderStream())) pieces.push(piece);
    expect(pieces).toEqual(['data: a\n\n', 'data: b\n\n']);

    // Keeps the expected failure out of the test output and counts that it was logged once.
    const log = vi.spyOn(console, 'error').mockImplementation(() => undefined);
    const broken = (await ana.functions.invoke('quebrada')).error as FunctionsHttpError;
    expect(await broken.context.json()).toEqual({ error: 'Sem estoque' });
    expect(log).toHaveBeenCalledOnce();
    log.mockRestore();
    expect((await ana.functions.invoke('nenhuma')).response?.status).toBe(404);

    expect((await fetch(`${url}/functions/v1/quem-sou`)).status).toBe(401);
    expect(await (await fetch(`${url}/functions/v1/aberta`)).text()).toBe('ninguém');
    expect((await ana.functions.invoke('aberta')).data).toBe(ids.ana);
  });
});

test('a query that a user wrote cannot take another role', async () => {
  // The third argument limits the setting to the transaction, the very place where withClaims has
  // put the caller's role. If this worked, a query could shed the row policies.
  const query = "select set_config('role', 'postgres', true)";
  const asked = withClaims(db, { sub: ids.ana }, 'authenticated', (tx) => tx.query(query));
  await expect(asked).rejects.toThrow('permission denied');
});

describe('changes', () => {
  test('reach those who asked for the row and may read it', async () => {
    const [ana, rui] = [await signedIn('ana'), await signedIn('rui')];
    const seen: string[] = [];
    // Resolves once the server has confirmed the subscription, so writes made afterwards cannot
    // come too early. A status that arrives later, such as the closing of the channel, no longer
    // changes the promise.
    const listen = (client: SupabaseClient, who: string, filter?: string) =>
      new Promise<void>((resolve, reject) =>
        client
          .channel(`vendedores-${who}`)
          .on('postgres_changes', { event: '*', schema: 'public', table: 'vendedores', filter }, (change) => {
            const row = change.eventType === 'DELETE' ? change.old : change.new;
            // A deleted row arrives without codigo, so the names of its columns are noted instead,
            // which gives 'ana DELETE id'.
            seen.push(`${who} ${change.eventType} ${row.codigo ?? Object.keys(row)}`);
          })
          .subscribe((status, error) => (status === 'SUBSCRIBED' ? resolve() : reject(error ?? status))),
      );
    // The table is not in the publication yet: the subscription must fail openly instead of
    // staying silent.
    await expect(listen(ana, 'cedo')).rejects.toThrow('publication');
    await db.exec('alter publication supabase_realtime add table vendedores');
    await listen(ana, 'ana');
    // The quotes keep the comma inside the second value, so the list holds V2 and 'V,3', of which
    // only V2 is ever written.
    await listen(ana, 'ana-v2', 'codigo=in.(V2,"V,3")');
    await listen(rui, 'rui');
    await expect(listen(rui, 'engano', 'tenant_id=eq.undefined')).rejects.toThrow('uuid');

    // In one statement, the way a procedure writes.
    await db.query(
      `insert into vendedores (tenant_id, codigo, nome) values ($1, 'V1', 'a'), ($1, 'V2', 'b'), ($2, 'R1', 'c')`,
      [companies.ana, companies.rui],
    );
    await db.exec(
      `update vendedores set nome = 'x' where codigo = 'V1'; delete from vendedores where codigo = 'V2'`,
    );
    // rui hears nothing of ana's rows, not even the deletion, and the filter keeps V1 from ana-v2.
    const expected = [
      'ana INSERT V1',
      'ana INSERT V2',
      'ana-v2 INSERT V2',
      'rui INSERT R1',
      'ana UPDATE V1',
      'ana DELETE id',
      'ana-v2 DELETE id',
    ];
    await vi.waitFor(() => expect(seen).toHaveLength(expected.length));
    // Sorted, because the order between different subscribers is not fixed.
    expect(seen.sort()).toEqual(expected.sort());

    await ana.removeAllChannels();
    await db.exec(`update vendedores set nome = 'y'`);
    await vi.waitFor(() => expect(seen.at(-1)).toBe('rui UPDATE R1'));
    // One more than before: the update touched V1 as well, but ana's channels are gone. A surplus
    // message from the earlier steps would show here, too.
    expect(seen).toHaveLength(expected.length + 1);
    await rui.removeAllChannels();
  });

  test('a stranger gets no socket', async () => {
    // Well formed and with a known role, but signed with a secret other than the backend's.
    const key = await signToken(new TextEncoder().encode('other'.repeat(8)), { role: 'anon' });
    const socket = new ws(`${url.replace('http', 'ws')}/realtime/v1/websocket?apikey=${key}`);
    const error = await new Promise<Error>((resolve) => socket.on('error', resolve));
    expect(error.message).toContain('401');
  });
});
