/*
 * Answers a typed question with the SQL that writeSql makes of it and doesn't run it here;
 * outsiders are turned away first, and a prompt that gives no SQL gets a hint instead.
 */
import type { EdgeFunction } from '../server/functionRoutes';
import { bodyOf } from './shared/bodyOf';
import { refuseOutsider } from './shared/ownCompany';
import { writeSql } from './shared/writeSql';

const generateBiSql: EdgeFunction = async (request, context) => {
  const refusal = await refuseOutsider(context, null);
  if (refusal) return refusal;
  const { prompt } = await bodyOf<{ prompt?: unknown }>(request);
  const sql = typeof prompt === 'string' ? writeSql(prompt) : null;
  return Response.json(
    sql
      ? { sql }
      : { error: 'Não entendi a pergunta. Fale de vendas, pedidos, clientes ou produtos, e de um período.' },
  );
};

export default generateBiSql;
