type Row = Record<string, unknown>;

/** Never a colleague's work: what a row is found by, whose it is, and when it was written. */
const OWN = /^(id|tenant_id|company_id|updated_at)$/;

/**
 * Columns that may go out although they were read with the same value.
 * A new reason needs its line here; whatever else is sent back unchanged could undo what a colleague has saved meanwhile.
 */
const EXPECTED: { table: string; columns: RegExp; reason: string }[] = [
  {
    table: 'vendedores',
    columns: /^base_/,
    reason: 'an address and the position found for it belong together',
  },
  { table: 'clientes_vendedores', columns: /^ativo$/, reason: 'a link that ended is taken up again' },
  {
    table: 'hierarquia_comercial',
    columns: /^(ativo|data_inicio|data_fim|tipo_vinculo)$/,
    reason: 'a link that ended is taken up again',
  },
  {
    table: 'clientes_prospeccao',
    columns: /^(status|aprovado_por|motivo_rejeicao)$/,
    reason: 'a decision is written whole, and only while nobody else has decided',
  },
  {
    table: 'crm_conversations',
    columns: /^unread_count$/,
    reason: 'whoever ends a talk has read it, also what came in that moment',
  },
];

const isSame = (one: unknown, other: unknown) => JSON.stringify(one) === JSON.stringify(other);

/** Finds writes that carry a column with the very value that was read: the form then sends what nobody has changed. */
export function watchRepeats() {
  const rows = new Map<string, Row>();
  /** What was sent from here to make a row, and to change one: tried again after a failure, it undoes nothing. */
  const made = new Map<string, Row>();
  const changed = new Map<string, Row>();

  function keep(value: unknown) {
    if (typeof value !== 'object' || value === null) return;
    if (Array.isArray(value)) {
      for (const one of value) keep(one);
      return;
    }
    const row = value as Row;
    if (row.id) rows.set(String(row.id), { ...rows.get(String(row.id)), ...row });
    for (const part of Object.values(row)) keep(part);
  }

  const rowOf = (given: Row, keys: readonly string[]) =>
    [...rows.values()].find(
      (row) =>
        keys.every((key) => row[key] !== undefined && row[key] === given[key]) &&
        Object.keys(given).every((name) => name in row),
    );

  /** The columns of one row that are sent back as they were read. */
  function repeatedIn(id: string | null, given: Row, keys: readonly string[]) {
    const stored = (id && rows.get(id)) || (keys.length > 0 && rowOf(given, keys));
    const own = (id && changed.get(id)) || {};
    if (!stored) return [];
    return Object.entries(given).filter(
      ([name, value]) => name in stored && isSame(stored[name], value) && !isSame(own[name], value),
    );
  }

  return {
    read: keep,
    /** What a request repeats, in words for the one who has to mend it. */
    repeatsOf(method: string, address: string, body: unknown): string[] {
      const { pathname, searchParams } = new URL(address);
      const [, table] = /\/rest\/v1\/(\w+)$/.exec(pathname) ?? [];
      if (!table || (method !== 'PATCH' && method !== 'POST')) return [];
      const keys = searchParams.get('on_conflict')?.split(',') ?? [];
      const isExpected = (name: string) =>
        OWN.test(name) ||
        keys.includes(name) ||
        // Written only while it still holds what was read.
        searchParams.has(name) ||
        EXPECTED.some((one) => one.table === table && one.columns.test(name));
      return (Array.isArray(body) ? body : [body]).flatMap((given: Row) => {
        const id =
          /^eq\.(.+)$/.exec(searchParams.get('id') ?? '')?.[1] ?? (given.id ? String(given.id) : null);
        const before = id === null ? undefined : made.get(id);
        if (method === 'POST') {
          if (id) made.set(id, given);
          if (before || keys.length === 0) return [];
        } else if (before && Object.entries(given).every(([name, value]) => isSame(before[name], value)))
          return [];
        const repeated = repeatedIn(id, given, keys).filter(([name]) => !isExpected(name));
        if (id) changed.set(id, { ...changed.get(id), ...given });
        return repeated.length > 0 ? [`${table}: ${repeated.map(([name]) => name).join(', ')}`] : [];
      });
    },
  };
}
