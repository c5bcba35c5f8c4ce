import { parse, type SqlError } from 'libpg-query';

/** What a person may query, by name. */
export type Queryable = {
  tables: ReadonlySet<string>;
  /** Every other relation that a bare name could reach. */
  hidden: ReadonlySet<string>;
  /**
   * Functions of one argument that do more than compute: `(value).some_function` calls them without a bracket, and a
   * row or a text may be that value.
   */
  fieldFunctions: ReadonlySet<string>;
};

/** Told to whoever typed the query, as it stands. */
export class QueryRefused extends Error {}

const words = (text: string) => new Set(text.trim().split(/\s+/));

/** Closed by default: whatever else the grammar knows, now or in a later version, is refused. */
const allowedNodes = words(`
  SelectStmt RangeVar RangeSubselect RangeFunction JoinExpr ResTarget ColumnRef A_Expr A_Const TypeCast FuncCall
  BoolExpr NullTest BooleanTest SubLink CaseExpr CaseWhen CoalesceExpr MinMaxExpr A_ArrayExpr A_Indirection A_Indices
  SortBy WindowDef CommonTableExpr GroupingSet GroupingFunc RowExpr SQLValueFunction List String Integer Float A_Star`);

/** What statements that change rows are made of besides. */
const changingNodes = words('InsertStmt UpdateStmt DeleteStmt IndexElem SetToDefault MultiAssignRef');

const refusedFields: Record<string, string> = {
  intoClause: 'A consulta não pode criar tabelas (INTO)',
  lockingClause: 'A consulta não pode bloquear registros (FOR UPDATE ou FOR SHARE)',
  recursive: 'Consultas recursivas (WITH RECURSIVE) não são permitidas',
};

const allowedTypes = words(`
  text varchar bpchar char bool int2 int4 int8 float4 float8 numeric date time timetz timestamp timestamptz interval
  uuid json jsonb`);

const allowedMoments = words(`
  SVFOP_CURRENT_DATE SVFOP_CURRENT_TIME SVFOP_CURRENT_TIME_N SVFOP_CURRENT_TIMESTAMP SVFOP_CURRENT_TIMESTAMP_N
  SVFOP_LOCALTIME SVFOP_LOCALTIME_N SVFOP_LOCALTIMESTAMP SVFOP_LOCALTIMESTAMP_N`);

/** They only compute. None reads settings, files or catalogs, none builds long texts from short ones. */
export const allowedFunctions = words(`
  count sum avg min max bool_and bool_or every array_agg string_agg json_agg jsonb_agg json_object_agg jsonb_object_agg
  stddev stddev_pop stddev_samp variance var_pop var_samp corr mode percentile_cont percentile_disc
  row_number rank dense_rank percent_rank cume_dist ntile lag lead first_value last_value nth_value
  abs ceil ceiling floor round trunc mod div power sqrt exp ln log sign greatest least width_bucket random
  lower upper initcap length char_length character_length btrim ltrim rtrim trim left right substr substring position
  strpos replace translate concat concat_ws split_part reverse regexp_replace regexp_match starts_with md5 chr ascii
  unaccent to_char to_date to_number to_timestamp
  now date_trunc date_part extract age make_date make_interval make_timestamp timezone justify_days justify_hours
  justify_interval isfinite date_bin overlaps similar_to_escape like_escape
  array_length cardinality array_position array_to_string unnest generate_series
  to_json to_jsonb json_build_object jsonb_build_object json_build_array jsonb_build_array jsonb_array_length
  jsonb_array_elements jsonb_array_elements_text json_array_elements json_array_elements_text json_array_length
  jsonb_typeof jsonb_object_keys json_object_keys jsonb_each jsonb_each_text
  jsonb_extract_path jsonb_extract_path_text`);

/** Each joins texts to a longer one: nested, a short word grows to gigabytes. */
const joiningFunctions = words('concat concat_ws replace regexp_replace');
const MOST_GROWTH = 10_000;
/** Numbers of hundreds of digits take seconds to reckon with. */
const MOST_DIGITS = 60;

type Node = Record<string, unknown>;
const isNode = (value: unknown): value is Node => typeof value === 'object' && value !== null;

const namesIn = (list: unknown): string[] =>
  (Array.isArray(list) ? list : []).map((item) => String((item as { String?: Node }).String?.sval ?? ''));

/**
 * A query that a person typed, judged by the database's own grammar: one `select` over tables that he may query,
 * calling only functions from the list. Answers that one statement; row security does the rest.
 */
export async function judgeQuery(typed: string, queryable: Queryable): Promise<string> {
  if (typed.length > 50_000) throw new QueryRefused('A consulta é longa demais');
  const [only, ...others] = await statementsOf(typed);
  if (!only) throw new QueryRefused('Digite uma consulta');
  if (others.length > 0) throw new QueryRefused('Execute uma consulta por vez');
  if (!('SelectStmt' in only.tree)) throw new QueryRefused('Apenas consultas SELECT são permitidas');
  judgeTree(only.tree, queryable);
  return only.text;
}

/**
 * Statements that change rows, judged in the same way. Only tables in `changeable` may be written; whose rows is up to
 * row security, so run each with a person's rights.
 */
export async function judgeChanges(
  typed: string,
  queryable: Queryable,
  changeable: ReadonlySet<string>,
): Promise<string[]> {
  if (typed.length > 50_000) throw new QueryRefused('O SQL é longo demais');
  return (await statementsOf(typed)).map(({ tree, text }) => {
    if (!/^(Insert|Update|Delete)Stmt$/.test(Object.keys(tree)[0] ?? ''))
      throw new QueryRefused('Apenas UPDATE, INSERT e DELETE são permitidos');
    judgeTree(tree, queryable, changeable);
    return text;
  });
}

async function statementsOf(typed: string): Promise<{ tree: Node; text: string }[]> {
  const { stmts = [] } = await parse(typed).catch((error: SqlError) => {
    throw new QueryRefused(error.message);
  });
  const bytes = Buffer.from(typed);
  return stmts.map(({ stmt, stmt_location: start = 0, stmt_len }) => ({
    tree: (stmt ?? {}) as Node,
    text: bytes.subarray(start, stmt_len ? start + stmt_len : undefined).toString(),
  }));
}

function judgeTree(tree: Node, queryable: Queryable, changeable?: ReadonlySet<string>) {
  const commonTables = new Set<string>();
  visit(tree, (name, node) => {
    if (name === 'CommonTableExpr') commonTables.add(String(node.ctename));
  });
  // Outside of its own statement such a name would mean the hidden relation again.
  for (const name of commonTables)
    if (name.startsWith('pg_') || queryable.hidden.has(name))
      throw new QueryRefused(`Escolha outro nome para a subconsulta "${name}"`);
  visit(tree, (name, node) => judgeNode(name, node, queryable, commonTables, changeable));
  if (growthOf(tree) > MOST_GROWTH) throw new QueryRefused('A consulta junta textos vezes demais');
}

/** How many times the length of a text may be multiplied: what one query joins, the next one around it joins again. */
function growthOf(tree: Node): number {
  let growth = 1;
  const count = (value: unknown): number => {
    if (Array.isArray(value)) return value.reduce((sum: number, item) => sum + count(item), 0);
    if (!isNode(value)) return 0;
    return Object.entries(value).reduce((sum, [key, child]) => {
      const joined = count(child);
      if (key === 'SelectStmt') {
        growth *= 1 + joined;
        return sum;
      }
      const { name, funcname } = isNode(child) ? child : {};
      const isJoin =
        (key === 'A_Expr' && namesIn(name).at(-1) === '||') ||
        (key === 'FuncCall' && joiningFunctions.has(namesIn(funcname).at(-1) ?? ''));
      return sum + joined + Number(isJoin);
    }, 0);
  };
  const outside = count(tree);
  return growth * (1 + outside);
}

/** Calls `judge` with each node of the tree. Those in a field of a fixed type come without their name. */
function visit(value: unknown, judge: (name: string, node: Node) => void): void {
  if (Array.isArray(value)) for (const item of value) visit(item, judge);
  if (Array.isArray(value) || !isNode(value)) return;
  for (const [key, child] of Object.entries(value)) {
    if (isNode(child) && !Array.isArray(child)) judge(key, child);
    else if (key in refusedFields) judge(key, {});
    visit(child, judge);
  }
}

function judgeNode(
  name: string,
  node: Node,
  queryable: Queryable,
  commonTables: ReadonlySet<string>,
  changeable?: ReadonlySet<string>,
) {
  const refusal = refusedFields[name];
  if (refusal) throw new QueryRefused(refusal);
  if (/^[A-Z]/.test(name) && !allowedNodes.has(name) && !(changeable && changingNodes.has(name)))
    throw new QueryRefused(
      /Stmt$/.test(name)
        ? 'Apenas consultas SELECT são permitidas'
        : `Este recurso de SQL não é permitido aqui: ${name}`,
    );

  if (name === 'RangeVar') {
    const table = String(node.relname);
    const isCommon = !node.schemaname && commonTables.has(table);
    const isOpen = (!node.schemaname || node.schemaname === 'public') && queryable.tables.has(table);
    if (node.catalogname || !(isCommon || isOpen))
      throw new QueryRefused(
        `A tabela "${[node.schemaname, table].filter(Boolean).join('.')}" não está disponível`,
      );
  } else if (name === 'relation') {
    const table = String(node.relname);
    if (node.catalogname || (node.schemaname && node.schemaname !== 'public') || !changeable?.has(table))
      throw new QueryRefused(`A tabela "${table}" não pode ser alterada por SQL`);
  } else if (name === 'FuncCall') {
    const path = namesIn(node.funcname);
    const called = path.at(-1) ?? '';
    const isOwn = path.length === 1 || (path.length === 2 && path[0] === 'pg_catalog');
    if (!isOwn || !allowedFunctions.has(called))
      throw new QueryRefused(`A função "${path.join('.')}" não é permitida`);
    if (called === 'generate_series') judgeSeries(node);
    // The second value may be a place in the text as well.
    if (/^(regexp_\w+|substring)$/.test(called))
      judgePattern((node.args as unknown[] | undefined)?.[1], called === 'substring');
  } else if (name === 'A_Expr' && /^!?~\*?$/.test(namesIn(node.name).at(-1) ?? '')) {
    judgePattern(node.rexpr);
  } else if (name === 'typeName') {
    const path = namesIn(node.names);
    if (
      path.length > 2 ||
      (path.length === 2 && path[0] !== 'pg_catalog') ||
      !allowedTypes.has(path.at(-1) ?? '')
    )
      throw new QueryRefused(`O tipo "${path.join('.')}" não é permitido`);
    const digits = /"ival":(\d+)/.exec(JSON.stringify(node.typmods ?? null))?.[1];
    if (path.at(-1) === 'numeric' && Number(digits) > MOST_DIGITS)
      throw new QueryRefused(`Números têm até ${MOST_DIGITS} algarismos`);
  } else if (name === 'fval' && String(node.fval).length > MOST_DIGITS) {
    throw new QueryRefused(`Números têm até ${MOST_DIGITS} algarismos`);
  } else if (name === 'SQLValueFunction' && !allowedMoments.has(String(node.op))) {
    throw new QueryRefused('A consulta não pode perguntar pelo usuário do banco');
  } else if (name === 'ColumnRef' || name === 'A_Indirection') {
    const path = namesIn(name === 'ColumnRef' ? node.fields : node.indirection);
    const called = path
      .slice(name === 'ColumnRef' ? 1 : 0)
      .find(
        (field) =>
          queryable.fieldFunctions.has(field) && !allowedFunctions.has(field) && !allowedTypes.has(field),
      );
    if (called) throw new QueryRefused(`A função "${called}" não é permitida`);
  }
}

/**
 * A pattern that refers back to what it has found may take hours over one line. One that is put together from data could
 * do so, too.
 */
function judgePattern(pattern: unknown, mayBeComputed = false) {
  let isPlain = !/\\\\[1-9]/.test(JSON.stringify(pattern ?? null));
  visit(mayBeComputed ? null : pattern, (name, node) => {
    if (name === 'FuncCall') isPlain &&= namesIn(node.funcname).at(-1) === 'similar_to_escape';
    else if (/^(ColumnRef|SubLink|A_Expr)$/.test(name)) isPlain = false;
  });
  if (!isPlain)
    throw new QueryRefused('O padrão de busca precisa ser um texto fixo, sem referências como \\1');
}

/** The planner foresees only a series with fixed ends; one that data or a tiny step draws out could run for hours. */
function judgeSeries({ args }: Node) {
  const [first, last, step] = (args ?? []) as Node[];
  const isWhole = (arg: Node | undefined) => isNode(arg?.A_Const) && 'ival' in arg.A_Const;
  const stepText = JSON.stringify(step ?? null).match(/"sval":"([^"]*)"/)?.[1];
  const isByDays =
    isNode(step?.TypeCast) &&
    /^[1-9]\d* (day|week|month|year)s?$/i.test(stepText ?? '') &&
    isFixed([first, last]);
  if (!isByDays && ![first, last, step].every((arg) => !arg || isWhole(arg)))
    throw new QueryRefused(
      "generate_series aceita números inteiros, ou datas fixas com um passo como interval '1 day'",
    );
}

function isFixed(value: unknown): boolean {
  let fixed = true;
  visit(value, (name) => {
    if (name === 'ColumnRef' || name === 'SubLink') fixed = false;
  });
  return fixed;
}
