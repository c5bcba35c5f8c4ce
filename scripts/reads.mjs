// Follows each query and each write through the code, and compares the tables it meets with those it names. No
// answer of the backend may be used without a look at its error, and no change without a look at its rows.
import { existsSync, readdirSync, readFileSync } from 'node:fs';
import { dirname, join } from 'node:path/posix';
import { register } from 'tsx/esm/api';
import { parseSync } from 'vite';

// Has to come before the two imports below: they load TypeScript, which needs this loader. Written
// as plain `import` statements they would be loaded first.
register();
const { procedureReads, tablesReadBy } = await import('../src/backend/procedureReads.ts');
const { procedures, tablesChangedBy } = await import('../src/backend/tableEffects.ts');

const types = readFileSync('src/backend/types.ts', 'utf8');
/**
 * Cuts out the text between two markers and takes the names that stand exactly six spaces deep. A
 * line `orders: {` at that depth gives "orders", while a `Row: {` two spaces deeper gives nothing.
 * The result therefore hangs on the indentation of the types file.
 */
const namesIn = (from, to) =>
  [
    ...types
      .split(from)[1]
      .split(to)[0]
      .matchAll(/^ {6}(\w+): \{/gm),
  ].map((m) => m[1]);
const TABLES = new Set(namesIn('    Tables: {', '    Views: {'));

const WRITES = new Set(['insert', 'update', 'upsert', 'delete']);
/**
 * Helpers that take the name of the table as their first argument, unlike the methods above, which
 * find it at the start of their chain.
 */
const ROW_WRITES = new Set([
  'insertRow',
  'updateRow',
  'upsertRow',
  'deleteRow',
  'retireRow',
  'changeRows',
  'updateMatching',
]);

/**
 * Each file is parsed once. That saves time, and it also keeps the nodes the same objects, on
 * which the `seen` set in `effectsOf` relies.
 */
const modules = new Map();
function moduleAt(path) {
  if (modules.has(path)) return modules.get(path);
  const text = readFileSync(path, 'utf8');
  const { program } = parseSync(path, text);
  const module = { path, text, program, names: new Map() };
  modules.set(path, module);
  for (const statement of program.body) {
    if (statement.type === 'ImportDeclaration') {
      const target = fileOf(path, statement.source.value);
      if (!target) continue;
      for (const { local, imported } of statement.specifiers) {
        // Only notes where the name comes from; the other file is parsed when `find` needs it.
        // Default and namespace imports have no `imported` and are not followed.
        if (imported) module.names.set(local.name, { target, name: imported.name });
      }
      continue;
    }
    // An `export` wraps the declaration, so it is unwrapped first. Only names declared at the top
    // of the file get into the map.
    const declared = statement.declaration ?? statement;
    if (declared.id) module.names.set(declared.id.name, { node: declared });
    for (const { id, init } of declared.declarations ?? []) {
      if (id.type === 'Identifier' && init) module.names.set(id.name, { node: init });
    }
  }
  return module;
}

/**
 * Turns `@/backend/types` into `src/backend/types.ts`, or into the `.tsx` or `index.ts` that
 * exists. A package has no such path, so it gives a falsy answer and its imports are left out.
 */
function fileOf(from, name) {
  const base = name.startsWith('@/')
    ? `src/${name.slice(2)}`
    : name.startsWith('.') && join(dirname(from), name);
  return base && [`${base}.ts`, `${base}.tsx`, `${base}/index.ts`].find((path) => existsSync(path));
}

/** Where a name was declared, through imports. */
function find(module, name) {
  const found = module.names.get(name);
  if (!found?.target) return found && { module, node: found.node };
  return find(moduleAt(found.target), found.name);
}

function childrenOf(node) {
  const children = [];
  for (const [key, value] of Object.entries(node)) {
    // Types do nothing, and names of members are no variables.
    if (
      key === 'typeAnnotation' ||
      key === 'typeArguments' ||
      key === 'typeParameters' ||
      key === 'returnType'
    )
      continue;
    if (key === 'property' && !node.computed) continue;
    if (key === 'key' && !node.computed) continue;
    // A field may hold one node, a list of them or a plain value; whatever has a `type` counts as
    // a node.
    for (const child of Array.isArray(value) ? value : [value]) if (child?.type) children.push(child);
  }
  return children;
}

const textOf = (node) =>
  node?.type === 'Literal' && typeof node.value === 'string' ? node.value : undefined;
const methodOf = (call) => (call.type === 'CallExpression' ? call.callee.property?.name : undefined);

/** The `from('…')` at the start of a chain of calls. */
function startOf(call) {
  let node = call;
  while (node) {
    if (methodOf(node) === 'from') return node;
    // Goes from a call to its callee and from a member to its object. In
    // `supabase.from('orders').update(x).eq('id', 1)`, seen from `update`, two steps lead to
    // `from('orders')`. A chain without `from` runs out and gives `undefined`.
    node = node.type === 'CallExpression' ? node.callee : node.object;
  }
}

/** What a piece of code reads and writes, with all that it calls. */
function effectsOf(module, start) {
  const effects = { reads: new Set(), writes: new Set(), procedures: new Set() };
  const seen = new Set();
  const written = new Set();
  const visit = (module, node) => {
    // Functions that call each other, or themselves, would otherwise be followed without end.
    if (seen.has(node)) return;
    seen.add(node);
    const method = methodOf(node);
    const first = textOf(node.arguments?.[0]);
    if (WRITES.has(method)) {
      const origin = startOf(node);
      const table = textOf(origin?.arguments[0]);
      if (TABLES.has(table)) {
        // The outer call is visited before the `from` inside it, so the mark is there in time:
        // `from('orders').update(x)` counts as a write of "orders" and not also as a read.
        written.add(origin);
        effects.writes.add(table);
      }
    }
    // `storage.from('…')` names a bucket of files, not a table.
    if (method === 'from' && node.callee.object.property?.name !== 'storage' && !written.has(node)) {
      if (TABLES.has(first)) effects.reads.add(first);
    }
    if (method === 'rpc' && first) effects.procedures.add(first);
    if (node.type === 'CallExpression' && ROW_WRITES.has(node.callee.name) && TABLES.has(first)) {
      effects.writes.add(first);
    }
    const text = textOf(node) ?? (node.type === 'TemplateElement' ? node.value.raw : '');
    // Finds tables joined within a selection: `id, customers!inner(name)` adds "customers" to the
    // reads. Other words before a bracket drop out because they are no tables.
    for (const [, embedded] of text.matchAll(/(\w+)(?:!\w+)*\(/g)) {
      if (TABLES.has(embedded)) effects.reads.add(embedded);
    }
    // This is how called functions come in: any name that leads to a declaration is followed,
    // whether it is called or just passed on, and is read in the module that declares it.
    if (node.type === 'Identifier') {
      const found = find(module, node.name);
      // The outbox tells by itself what has changed once it has sent.
      if (found?.node && !found.module.path.startsWith('src/offline/outbox/'))
        visit(found.module, found.node);
    }
    for (const child of childrenOf(node)) visit(module, child);
  };
  visit(module, start);
  return effects;
}

/** The names in a list; `null` where they are known only when it runs. */
function listed(module, node) {
  if (node?.type === 'TSAsExpression' || node?.type === 'TSSatisfiesExpression')
    return listed(module, node.expression);
  if (node?.type === 'Identifier') {
    const found = find(module, node.name);
    return found ? listed(found.module, found.node) : null;
  }
  if (node?.type !== 'ArrayExpression') return null;
  // With `BASE = ['items']`, the list `[...BASE, 'orders']` becomes "items", "orders". One element
  // that cannot be read makes the whole answer `null`, as a partial list would raise false alarms.
  const names = node.elements.map((element) =>
    element.type === 'SpreadElement'
      ? listed(module, element.argument)
      : textOf(element)
        ? [textOf(element)]
        : null,
  );
  return names.includes(null) ? null : names.flat();
}

/** Takes the rows of an answer without its error: a failed read then looks like an empty one. */
function dropsError(node, text) {
  const asks = (value) =>
    /^(Await|Conditional)Expression$/.test(value?.type) &&
    /\bawait\s[^;]*\bsupabase\s*\.\s*(from|rpc)\b/.test(text.slice(value.start, value.end));
  const names = (pattern) => pattern?.properties?.map(({ key }) => key?.name) ?? [];
  if (node.type === 'MemberExpression') return node.property.name === 'data' && asks(node.object);
  if (node.type !== 'VariableDeclarator' || !asks(node.init)) return false;
  if (node.id.type === 'Identifier') {
    // Only an answer that comes straight from the client is judged by its later uses; the result
    // of a `Promise.all`, kept under one name, is not.
    if (!/(^|\? )await\s+supabase\b/.test(text.slice(node.init.start, node.init.end))) return false;
    // Searches the text of the whole file, so a use of the same name in another function counts as
    // well.
    const uses = (member) => new RegExp(`\\b${node.id.name}\\??\\.${member}\\b`).test(text);
    return uses('data') && !uses('error');
  }
  // In `const [{ data }, { data: rows, error }] = await Promise.all([…])` the first pattern lacks
  // `error`, which is enough for a fault. Keys are compared, so renaming `data` to `rows` changes
  // nothing.
  const patterns = node.id.type === 'ArrayPattern' ? node.id.elements : [node.id];
  return patterns.some((pattern) => names(pattern).includes('data') && !names(pattern).includes('error'));
}

/** Catches a read that failed and goes on with nothing: no screen could tell it from the truth any more. */
function hidesFailure(module, node) {
  if (methodOf(node) !== 'catch' || !/\/data\//.test(module.path)) return false;
  const [handler] = node.arguments;
  const { body } = handler ?? {};
  const isNothing =
    (body?.type === 'ArrayExpression' && body.elements.length === 0) ||
    (body?.type === 'Literal' && !body.value);
  // Looks only at what `catch` hangs on, not at its handler: `fetchOrders().catch(() => [])` is a
  // fault.
  const { start, end } = node.callee.object;
  return isNothing && /\b(fetch[A-Z]\w*\(|supabase\b)/.test(module.text.slice(start, end));
}

/** Files that count the rows by themselves: the writes of one row, the queue of all tables, and the wipe of whole ones. */
const COUNTS_ROWS = new Set([
  'src/backend/rowWrites.ts',
  'src/backend/writeOverSeen.ts',
  'src/offline/outbox/mutationQueue.ts',
  'src/integration/database/data/wipeTables.ts',
]);
/** Sets and maps delete what they are given; the client's query only then chooses its rows. */
const changesRows = (node) =>
  (methodOf(node) === 'delete' && node.arguments.length === 0) ||
  (methodOf(node) === 'update' && node.arguments.length > 0);

/**
 * Collected rather than thrown, so that one run tells them all.
 */
const faults = [];
/**
 * `isCounted` is handed down the tree: it starts from the file and stays true below a call that
 * looks at the rows.
 */
function check(module, node, isCounted = COUNTS_ROWS.has(module.path)) {
  const part = (name) => node.properties?.find(({ key }) => key?.name === name)?.value;
  const tell = (text) =>
    faults.push(`${module.path}:${module.text.slice(0, node.start).split('\n').length}: ${text}`);
  if (dropsError(node, module.text)) tell('use dataOrThrow(…): uma leitura que falhou não é uma lista vazia');
  if (hidesFailure(module, node)) {
    tell('use readOrNone(…) se o que falta não engana ninguém; senão deixe a leitura falhar');
  }
  // With `await` the expression would be an `AwaitExpression` without a callee, so only a bare
  // call gets here.
  if (node.type === 'ExpressionStatement' && ROW_WRITES.has(node.expression.callee?.name)) {
    tell('falta "await": ninguém saberia que a gravação falhou');
  }
  if (!isCounted && changesRows(node)) {
    tell('use changeRows(…): o servidor responde "feito" também quando nenhuma linha mudou');
  }
  // A list that cannot be read gives `null` and nothing is compared. An empty list is still
  // compared, and every table found is then missing from it.
  const reads = node.type === 'ObjectExpression' && part('queryFn') && listed(module, part('reads'));
  if (reads) {
    const effects = effectsOf(module, part('queryFn'));
    const known = new Set(tablesReadBy(reads));
    const missing = [...effects.reads].filter((table) => !known.has(table));
    for (const name of effects.procedures) {
      // Procedures listed as changing tables are no matter for `reads`. One found in neither list
      // has to be declared first, as its tables cannot be seen from here.
      if (name in procedures) continue;
      if (!(name in procedureReads)) tell(`diga em src/backend/procedureReads.ts que tabelas "${name}" lê`);
      else if (!procedureReads[name].every((table) => known.has(table))) missing.push(name);
    }
    if (missing.length > 0) tell(`acrescente a "reads": ${missing.map((name) => `'${name}'`).join(', ')}`);
  }
  // The same comparison for writes, with the roles of the two lists of procedures exchanged.
  // Tables that `write` merely reads are not asked for.
  const changes = node.type === 'ObjectExpression' && part('write') && listed(module, part('changes'));
  if (changes) {
    const effects = effectsOf(module, part('write'));
    const known = tablesChangedBy(changes);
    const missing = [...effects.writes].filter((table) => !known.has(table));
    for (const name of effects.procedures) {
      if (name in procedureReads) continue;
      if (!(name in procedures)) tell(`diga em src/backend/tableEffects.ts que tabelas "${name}" altera`);
      else if (!procedures[name].every((table) => known.has(table))) missing.push(name);
    }
    if (missing.length > 0) tell(`acrescente a "changes": ${missing.map((name) => `'${name}'`).join(', ')}`);
  }
  // Within `changeRows(supabase.from('orders').update(x))` the inner `update` is accepted, because
  // the flag is set on the way down.
  const isLookedAt = isCounted || node.callee?.name === 'changeRows';
  for (const child of childrenOf(node)) check(module, child, isLookedAt);
}

for (const file of readdirSync('src', { recursive: true })) {
  // Windows lists paths with backslashes, while the patterns and `COUNTS_ROWS` expect forward
  // ones.
  const path = `src/${file.replaceAll('\\', '/')}`;
  if (!/\.tsx?$/.test(path) || /\.test\.|^src\/(backend\/types\.ts|offline\/faults\/)/.test(path)) continue;
  const module = moduleAt(path);
  check(module, module.program);
}

if (faults.length > 0) {
  console.error(
    `${faults.join('\n')}\n\nDo que está em "reads" e "changes" depende que as telas mostrem dados novos.`,
  );
  // The exit code makes a command that is chained to this one stop.
  process.exit(1);
}
