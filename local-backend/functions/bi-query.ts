/*
 * Lists tables and columns, previews a table or runs a typed query, depending on the action in the
 * body. The lists come from private.queryable_columns, while preview and query both hand SQL text
 * to readTypedQuery. What an action throws becomes success false with an explanation.
 */
import type { EdgeFunction } from '../server/functionRoutes';
import { quoteName } from '../server/rest/sql';
import { bodyOf } from './shared/bodyOf';
import { refuseOutsider } from './shared/ownCompany';
import { explainQueryError, MOST_ROWS, readTypedQuery } from './shared/readTypedQuery';
import { QueryRefused } from './shared/typedQuery';

const biQuery: EdgeFunction = async (request, context) => {
  const refusal = await refuseOutsider(context, null);
  if (refusal) return refusal;
  const body = await bodyOf(request);
  const { action, table, limit, query } = body as Record<string, unknown>;
  try {
    // The await has to stand inside the try: a promise returned without it would reject past the
    // catch.
    return Response.json({ success: true, ...(await answer()) });
  } catch (error) {
    // Words for whoever typed the query: a status of failure would hide them.
    return Response.json({ success: false, error: explainQueryError(error) });
  }

  async function answer(): Promise<object> {
    switch (action) {
      case 'tables':
        return {
          data: await context.asService(
            'select distinct table_name from private.queryable_columns() order by table_name',
          ),
        };
      case 'columns':
        return {
          data: await context.asService(
            'select column_name, data_type from private.queryable_columns() where table_name = $1 order by place',
            [String(table)],
          ),
        };
      case 'preview': {
        // A missing, unreadable or zero limit becomes 100, -5 becomes 1 and 7.9 becomes 7; nothing
        // exceeds MOST_ROWS.
        const most = Math.min(Math.max(Math.trunc(Number(limit ?? 100)) || 100, 1), MOST_ROWS);
        // The table name comes from the caller, so it goes into the SQL only through quoteName.
        return readTypedQuery(context, `select * from ${quoteName(String(table))} limit ${most}`, most);
      }
      case 'query':
        return readTypedQuery(context, String(query ?? ''), MOST_ROWS);
      default:
        throw new QueryRefused('Ação desconhecida');
    }
  }
};

export default biQuery;
