import { Hono } from 'hono';
import type { BackendEnv, Context } from './context';
import { checkTokens } from './tokens';

export function restRoutes(context: Context) {
  const routes = new Hono<BackendEnv>();
  routes.use(checkTokens(context));
  routes.get('/', (c) => c.json({}));
  return routes;
}
