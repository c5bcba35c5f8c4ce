/*
 * Starts the functions server for a hosted project from environment variables or the `.env` file,
 * and exits with code 1 if a required setting is missing or the start fails.
 */
import { existsSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { serveFunctions } from './hosted/functionsServer';

// Days are those of the people who use the app.
process.env.TZ = 'America/Sao_Paulo';
const settings = fileURLToPath(new URL('../.env', import.meta.url));
// `loadEnvFile` leaves variables that are already set as they are, so the environment wins over
// the file, and so does the time zone above.
if (existsSync(settings)) process.loadEnvFile(settings);

const names = ['VITE_SUPABASE_URL', 'VITE_SUPABASE_ANON_KEY', 'SUPABASE_SERVICE_ROLE_KEY', 'DATABASE_URL'];
const missing = names.filter((name) => !process.env[name]);
if (missing.length > 0) {
  console.error(`Defina ${missing.join(', ')} no ambiente ou no arquivo .env (veja docs/hosted-project.md).`);
  process.exit(1);
}
/**
 * Taken by position, so the order of `names` must match.
 */
const [url = '', anonKey = '', serviceRoleKey = '', databaseUrl = ''] = names.map(
  (name) => process.env[name],
);
const port = Number(process.env.PORT || 8787);
const { SMTP_URL: mailServer, EMAIL_FROM: mailSender, INTERNAL_DATABASES = '' } = process.env;
try {
  const project = {
    url: url.replace(/\/$/, ''),
    anonKey,
    serviceRoleKey,
    databaseUrl,
    mailServer,
    mailSender,
    internalDatabases: INTERNAL_DATABASES.toLowerCase()
      .split(/[,\s]+/)
      .filter(Boolean),
  };
  const { close } = await serveFunctions(project, port);
  console.log(`Funções de ${url} prontas na porta ${port}.`);
  for (const signal of ['SIGINT', 'SIGTERM'] as const)
    process.once(signal, () => close().then(() => process.exit(0)));
} catch (error) {
  console.error(`As funções não puderam iniciar: ${(error as Error).message}`);
  process.exit(1);
}
