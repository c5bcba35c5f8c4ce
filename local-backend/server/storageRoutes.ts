/*
 * Answers the storage calls of the Supabase client. Names and metadata are rows in
 * storage.objects, while the bytes lie in a file store under the row's id. The public and the
 * signed address are served ahead of the token check; the routes after it touch objects with the
 * caller's claims and role, so the row policies decide who may read, write, list, move or delete.
 * An upload passes the checks of name, size, type and content before its row and bytes are
 * written. Failures meet in onError, which turns database codes and refusals into the JSON that
 * the client reads.
 */
import { createHash } from 'node:crypto';
import { type Context as Call, Hono } from 'hono';
import { jwtVerify, SignJWT } from 'jose';
import { pictureTypeOf } from '../../src/shared/pictures';
import type { BackendEnv, Context } from './context';
import { type Transaction, withClaims } from './database';
import type { FileStore } from './fileStore';
import { checkTokens } from './tokens';

type FileCall = Call<BackendEnv>;
type Bucket = {
  id: string;
  public: boolean;
  /**
   * Null sets no limit, and neither does 0, since checkFits tests for truth.
   */
  file_size_limit: number | null;
  /**
   * Null takes any type; an empty list would take none.
   */
  allowed_mime_types: string[] | null;
};
type StoredObject = {
  id: string;
  name: string;
  metadata: { size: number; mimetype: string; cacheControl: string };
};
/**
 * `own` is what the uploader attached as metadata, not yet joined with the fields that the server
 * sets.
 */
type Upload = { content: Uint8Array; mimetype: string; cacheControl: string; own: object };

/** The client library reads the number from the body; the hosted service answers nearly all with a plain 400. */
class StorageRefused extends Error {
  constructor(
    readonly statusCode: '400' | '403' | '404' | '409' | '413' | '415',
    readonly reason: string,
    message: string,
  ) {
    super(message);
  }
}

const notFound = () => new StorageRefused('404', 'not_found', 'Object not found');

/** Everything behind the bucket; the client library sends names as they are, browsers escape them. */
function objectName(c: FileCall, prefix: string): string {
  const path = new URL(c.req.url).pathname;
  // Traced with the prefix '/object/sign/': '/storage/v1/object/sign/fotos/a%20b.png' leaves
  // 'fotos/a%20b.png', decoding gives 'fotos/a b.png', and the cut after the first slash 'a
  // b.png'. Decoding comes before the check, so an escaped '%2e%2e%2f' is seen as '../' and
  // refused.
  const raw = path.slice(path.indexOf(prefix) + prefix.length).replace(/^\/+/, '');
  let name = raw;
  try {
    name = decodeURIComponent(raw);
  } catch {
    // A bare percent sign belongs to the name itself.
  }
  return checkedName(name.slice(name.indexOf('/') + 1));
}

/**
 * Takes unknown because a name may come straight from a JSON body. Empty parts are refused, which
 * rules out '', '/a', 'a/' and 'a//b'; so are '.' and '..' as whole parts, while 'a..b' may pass.
 */
function checkedName(name: unknown): string {
  const isSound =
    typeof name === 'string' &&
    name.length <= 1024 &&
    name.split('/').every((part) => part !== '' && part !== '.' && part !== '..') &&
    // biome-ignore lint/suspicious/noControlCharactersInRegex: they are what must not get in.
    !/[\u0000-\u001f]/.test(name);
  if (!isSound) throw new StorageRefused('400', 'InvalidKey', `Invalid key: ${name}`);
  return name;
}

/** Old files may have other names; new ones get only what the hosted service takes. */
function storableName(name: string): string {
  // \w covers ASCII letters only: 'pedido (1).pdf' passes, 'peça.pdf' does not. Dots and slashes
  // pass as well, so this check does not replace checkedName but follows it.
  if (/^[\w/!\-.*'() &$@=;:+,?]+$/.test(name)) return name;
  throw new StorageRefused('400', 'InvalidKey', `Invalid key: ${name}`);
}

async function readUpload(c: FileCall): Promise<Upload> {
  // A form carries the file and its settings as fields; otherwise the body is the file itself and
  // the settings come as headers. Broken JSON in the metadata throws a SyntaxError, which onError
  // answers with 400.
  const type = c.req.header('content-type') ?? 'application/octet-stream';
  if (!type.startsWith('multipart/form-data')) {
    const own = c.req.header('x-metadata');
    return {
      content: new Uint8Array(await c.req.arrayBuffer()),
      mimetype: type,
      cacheControl: c.req.header('cache-control') ?? 'no-cache',
      own: own ? JSON.parse(Buffer.from(own, 'base64').toString('utf8')) : {},
    };
  }
  const form = await c.req.raw.formData();
  // The first file in the form counts, whatever its field is called.
  const file = [...form.values()].find((value) => value instanceof Blob);
  if (!file) throw new StorageRefused('400', 'InvalidRequest', 'No file provided');
  const seconds = form.get('cacheControl');
  const own = form.get('metadata');
  // The form gives bare seconds, so '3600' becomes 'max-age=3600'; the header of the other branch
  // is a complete directive already.
  return {
    content: new Uint8Array(await file.arrayBuffer()),
    mimetype: file.type || 'application/octet-stream',
    cacheControl: typeof seconds === 'string' ? `max-age=${seconds}` : 'no-cache',
    own: typeof own === 'string' ? JSON.parse(own) : {},
  };
}

function checkFits({ file_size_limit, allowed_mime_types }: Bucket, size: number, mimetype: string) {
  if (file_size_limit && size > file_size_limit) {
    throw new StorageRefused('413', 'Payload too large', 'The object exceeded the maximum allowed size');
  }
  const plainType = mimetype.split(';')[0]!;
  const fits = (type: string) => type === plainType || type === plainType.replace(/\/.*/, '/*');
  if (allowed_mime_types && !allowed_mime_types.some(fits)) {
    throw new StorageRefused('415', 'invalid_mime_type', `mime type ${plainType} is not supported`);
  }
}

export function storageRoutes(context: Context, files: FileStore) {
  const { db, secret } = context;
  const routes = new Hono<BackendEnv>();

  const asCaller = <T>(c: FileCall, run: (tx: Transaction) => Promise<T>) =>
    withClaims(db, c.var.claims, c.var.claims.role, run);

  // Asks without the caller's claims: the public route has none, and the limits of a bucket hold
  // for everyone.
  async function findBucket(id: string): Promise<Bucket> {
    const { rows } = await db.query<Bucket>(
      'select id, public, file_size_limit, allowed_mime_types from storage.buckets where id = $1',
      [id],
    );
    if (!rows[0]) throw new StorageRefused('404', 'Bucket not found', 'Bucket not found');
    return rows[0];
  }

  // Whoever passes `query` decides whose eyes look. With a caller's transaction, a row hidden by
  // the policies counts as missing, so the answer does not tell the two apart.
  const findObject = async (query: Pick<Transaction, 'query'>, bucket: string, name: string) => {
    const { rows } = await query.query<StoredObject>(
      'select id, name, metadata from storage.objects where bucket_id = $1 and name = $2',
      [bucket, name],
    );
    if (!rows[0]) throw notFound();
    return rows[0];
  };

  async function send(c: FileCall, object: StoredObject) {
    // A row whose bytes are gone gives the same 404 as no row at all.
    const content = await files.read(object.id);
    if (!content) throw notFound();
    const { mimetype, cacheControl } = object.metadata;
    const headers: Record<string, string> = {
      'content-type': mimetype,
      'content-length': String(content.length),
      'cache-control': cacheControl,
      'x-content-type-options': 'nosniff',
    };
    // Pages and drawings can carry scripts: opened on their own they must not run here.
    if (/html|xml|svg/i.test(mimetype)) headers['content-security-policy'] = 'sandbox';
    const download = c.req.query('download');
    if (download !== undefined) {
      // '?download' without a name falls back to the last part of the object's name,
      // 'velhos/1.pdf' to '1.pdf'. The name is percent-encoded because the filename* form of the
      // header requires it.
      const fileName = download || object.name.split('/').pop()!;
      headers['content-disposition'] = `attachment; filename*=UTF-8''${encodeURIComponent(fileName)}`;
    }
    return c.body(new Uint8Array(content), 200, headers);
  }

  async function store(c: FileCall, mode: 'insert' | 'upsert' | 'update') {
    const bucket = await findBucket(c.req.param('bucket')!);
    // The name is refused before the body is read.
    const name = storableName(objectName(c, '/object/'));
    const { content, mimetype, cacheControl, own } = await readUpload(c);
    checkFits(bucket, content.length, mimetype);
    const allowed = bucket.allowed_mime_types;
    const isForPictures = allowed?.every((type) => type.startsWith('image/'));
    // The declared type is only a claim. Where a bucket lists nothing but image types, the type
    // found in the bytes must be on the list, too: a script sent as image/png passes checkFits and
    // stops here. With a list of null the test is skipped.
    if (isForPictures && !allowed?.includes(pictureTypeOf(content) ?? '')) {
      throw new StorageRefused('415', 'invalid_mime_type', 'The content is not a picture');
    }
    // The uploader's own fields come first so that they cannot replace the ones below, from which
    // send makes its headers and move its checks.
    const metadata = {
      ...own,
      eTag: `"${createHash('md5').update(content).digest('hex')}"`,
      size: content.length,
      mimetype,
      cacheControl,
      lastModified: new Date().toISOString(),
    };
    // On a conflict the existing row keeps its id, so the new bytes replace the old ones in the
    // file store. Without the clause a second upload breaks the unique key and ends as 409.
    const onConflict =
      mode === 'upsert'
        ? 'on conflict (bucket_id, name) do update set metadata = excluded.metadata, updated_at = now()'
        : '';
    const id = await asCaller(c, async (tx) => {
      const { rows } =
        mode === 'update'
          ? await tx.query<{ id: string }>(
              `update storage.objects set metadata = $3, updated_at = now()
               where bucket_id = $1 and name = $2 returning id`,
              [bucket.id, name, metadata],
            )
          : await tx.query<{ id: string }>(
              `insert into storage.objects (bucket_id, name, metadata, owner, owner_id)
               values ($1, $2, $3, auth.uid(), auth.uid()::text) ${onConflict} returning id`,
              [bucket.id, name, metadata],
            );
      // An update that finds no row, or none that the caller may change, ends here before any
      // bytes are written.
      if (!rows[0]) throw notFound();
      // Inside the transaction: a full disk takes the row back.
      await files.write(rows[0].id, content);
      return rows[0].id;
    });
    return c.json({ Id: id, Key: `${bucket.id}/${name}` });
  }

  // The token holds bucket and name unescaped, e.g. 'fotos/a b.png', because the signed route
  // compares it with the decoded name. The expiry is a point in time in whole seconds, not a
  // duration.
  const sign = (path: string, seconds: number) =>
    new SignJWT({ url: path })
      .setProtectedHeader({ alg: 'HS256' })
      .setIssuedAt()
      .setExpirationTime(Math.floor(Date.now() / 1000) + seconds)
      .sign(secret);

  // Open to everyone who has the address.
  routes.get('/object/public/:bucket/*', async (c) => {
    const bucket = await findBucket(c.req.param('bucket'));
    // A private bucket answers exactly like one that does not exist.
    if (!bucket.public) throw new StorageRefused('404', 'Bucket not found', 'Bucket not found');
    return send(c, await findObject(db, bucket.id, objectName(c, '/object/public/')));
  });
  routes.get('/object/sign/:bucket/*', async (c) => {
    const bucket = c.req.param('bucket');
    const name = objectName(c, '/object/sign/');
    // A missing, altered or expired token becomes null and fails the comparison below, so all of
    // them get one answer. Comparing the whole path ties a token to a single file.
    const token = await jwtVerify(c.req.query('token') ?? '', secret, { algorithms: ['HS256'] }).catch(
      () => null,
    );
    if (token?.payload.url !== `${bucket}/${name}`) {
      throw new StorageRefused('400', 'InvalidJWT', 'The signed address is not valid or has expired');
    }
    // Read without a caller: the right to the file was checked when the address was signed, and
    // the token stands for it until it expires.
    return send(c, await findObject(db, bucket, name));
  });

  // Hono runs handlers in the order of their registration. The two routes above answer before this
  // check, and those below rely on the claims being there; a new route belongs on the side that
  // fits it.
  routes.use(checkTokens(context));

  routes.post('/object/sign/:bucket', async (c) => {
    const bucket = c.req.param('bucket');
    const { expiresIn, paths } = await c.req.json<{ expiresIn: number; paths: string[] }>();
    const found = await asCaller(c, (tx) =>
      tx.query<{ name: string }>(
        'select name from storage.objects where bucket_id = $1 and name = any ($2)',
        [bucket, paths],
      ),
    );
    // The answer follows `paths` in order and number. A path that was not found, or that the
    // caller may not read, gets an error entry instead of failing the others.
    const readable = new Set(found.rows.map(({ name }) => name));
    return c.json(
      await Promise.all(
        paths.map(async (path) =>
          readable.has(path)
            ? {
                path,
                error: null,
                signedURL: `/object/sign/${bucket}/${path}?token=${await sign(`${bucket}/${path}`, expiresIn)}`,
              }
            : {
                path,
                error: 'Either the object does not exist or you do not have access to it',
                signedURL: null,
              },
        ),
      ),
    );
  });
  routes.post('/object/sign/:bucket/*', async (c) => {
    const bucket = c.req.param('bucket');
    const { expiresIn } = await c.req.json<{ expiresIn: number }>();
    // Looked up as the caller, so nobody can sign an address for a file they cannot read
    // themselves.
    const { name } = await asCaller(c, (tx) => findObject(tx, bucket, objectName(c, '/object/sign/')));
    const token = await sign(`${bucket}/${name}`, expiresIn);
    return c.json({ signedURL: `/object/sign/${bucket}/${name}?token=${token}` });
  });

  routes.post('/object/list/:bucket', async (c) => {
    const {
      prefix = '',
      search = '',
      limit = 100,
      offset = 0,
      sortBy,
    } = await c.req.json<{
      prefix?: string;
      search?: string;
      limit?: number;
      offset?: number;
      sortBy?: { column: string; order: string };
    }>();
    // A column cannot be a parameter and goes into the SQL text, so it is picked from this list;
    // anything else falls back to name. The direction is likewise one of two fixed words.
    const column = ['name', 'created_at', 'updated_at', 'last_accessed_at'].find((x) => x === sortBy?.column);
    // '/c1/' becomes 'c1' and goes into the query as 'c1/', so that 'c10/x.pdf' does not match.
    // For 'c1/velhos/1.pdf' the rest is then 'velhos/1.pdf', shown as the folder 'velhos'; asked
    // with 'c1/velhos', the same file shows as '1.pdf' with its id.
    const folder = prefix.replace(/^\/+|\/+$/g, '');
    // What lies deeper shows as one folder entry without an id.
    const { rows } = await asCaller(c, (tx) =>
      tx.query(
        `with entries as (
           select substr(name, length($2) + 1) as rest, * from storage.objects
           where bucket_id = $1 and starts_with(name, $2))
         select * from (
           select rest as name, id, created_at, updated_at, last_accessed_at, metadata
           from entries where rest not like '%/%'
           union all
           select distinct split_part(rest, '/', 1), null::uuid, null::timestamptz, null::timestamptz,
             null::timestamptz, null::jsonb
           from entries where rest like '%/%') level
         where name ilike '%' || $3 || '%'
         order by ${column ?? 'name'} ${sortBy?.order === 'desc' ? 'desc' : 'asc'}, name
         limit $4 offset $5`,
        [c.req.param('bucket'), folder && `${folder}/`, search, limit, offset],
      ),
    );
    return c.json(rows);
  });

  routes.post('/object/move', async (c) => {
    const { bucketId, sourceKey, destinationKey, destinationBucket } = await c.req.json<{
      bucketId: string;
      sourceKey: string;
      destinationKey: string;
      destinationBucket?: string;
    }>();
    const moved = await asCaller(c, (tx) => findObject(tx, bucketId, sourceKey));
    // Size and type are checked against the bucket the file goes to, from the metadata saved at
    // upload.
    const target = await findBucket(destinationBucket ?? bucketId);
    checkFits(target, moved.metadata.size, moved.metadata.mimetype);
    // Only the row changes: the bytes lie under its id, which stays the same. The new name comes
    // from the JSON body and has not passed objectName, hence both checks. A name already taken
    // breaks the unique key and ends as 409.
    const { rows } = await asCaller(c, (tx) =>
      tx.query(
        `update storage.objects set bucket_id = $3, name = $4, updated_at = now()
         where bucket_id = $1 and name = $2 returning id`,
        [bucketId, sourceKey, destinationBucket ?? bucketId, storableName(checkedName(destinationKey))],
      ),
    );
    if (!rows[0]) throw notFound();
    return c.json({ message: 'Successfully moved' });
  });

  routes.delete('/object/:bucket', async (c) => {
    const { prefixes } = await c.req.json<{ prefixes: string[] }>();
    const { rows } = await asCaller(c, (tx) =>
      tx.query<StoredObject>(
        'delete from storage.objects where bucket_id = $1 and name = any ($2) returning *',
        [c.req.param('bucket'), prefixes],
      ),
    );
    // Bytes go after the rows, and only for rows that the policies let the caller delete. Names
    // that matched nothing are simply absent from the answer.
    for (const { id } of rows) await files.remove(id);
    return c.json(rows);
  });

  const download = async (c: FileCall, prefix: string) =>
    send(c, await asCaller(c, (tx) => findObject(tx, c.req.param('bucket')!, objectName(c, prefix))));
  routes.get('/object/authenticated/:bucket/*', (c) => download(c, '/object/authenticated/'));
  routes.get('/object/:bucket/*', (c) => download(c, '/object/'));
  routes.post('/object/:bucket/*', (c) =>
    store(c, c.req.header('x-upsert') === 'true' ? 'upsert' : 'insert'),
  );
  // Replaces an existing file; unlike the upsert it does not create one.
  routes.put('/object/:bucket/*', (c) => store(c, 'update'));

  routes.onError((thrown, c) => {
    // Database errors carry an SQLSTATE: 23505 is a broken unique key, 42501 a denied right, and
    // class 22 a value that does not fit its type, such as a malformed uuid.
    const code = (thrown as { code?: string }).code;
    const error =
      code === '23505'
        ? new StorageRefused('409', 'Duplicate', 'The resource already exists')
        : code === '42501'
          ? new StorageRefused('403', 'Unauthorized', 'new row violates row-level security policy')
          : thrown instanceof SyntaxError || code?.startsWith('22')
            ? new StorageRefused('400', 'InvalidRequest', thrown.message)
            : thrown;
    if (error instanceof StorageRefused) {
      return c.json({ statusCode: error.statusCode, error: error.reason, message: error.message }, 400);
    }
    // Expected refusals have returned by now, so the log holds just the failures that nothing
    // above accounts for.
    console.error(thrown);
    return c.json({ statusCode: '500', error: 'Internal', message: thrown.message }, 500);
  });
  return routes;
}
