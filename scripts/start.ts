/*
 * Starts the app on this machine, either with Vite's development server or as a served production
 * build, and starts the sample backend first unless a hosted project is configured. The backend
 * has to come first because its address and key reach Vite through process.env. Whatever has
 * started leaves a closing function in a list that is run backwards, both when a later step fails
 * and when a signal asks for the end. Problems with a known cause are thrown as StartProblem with
 * a sentence for the terminal.
 */
import { once } from 'node:events';
import { createServer as createProbe } from 'node:net';
import { join, relative, resolve } from 'node:path';
import { fileURLToPath } from 'node:url';
import { parseArgs } from 'node:util';
import { build, createServer, loadEnv } from 'vite';
import { samplePassword } from '../local-backend/sample/index.ts';
import { DataFolderError } from '../local-backend/server/folderLock.ts';
import { sampleServices, startSampleBackend } from './sampleBackend.ts';
import { createSiteServer } from './siteServer.ts';

const root = fileURLToPath(new URL('..', import.meta.url));

/**
 * The message must be complete by itself: start.mjs shows only that for an explained error, while
 * any other error is logged whole.
 */
class StartProblem extends Error {}

/** Some problems are told in a sentence for the person at the terminal; any other one is a fault of ours. */
export const isExplained = (error: unknown) =>
  error instanceof StartProblem || error instanceof DataFolderError;

const LOGINS = [
  ['vendedor@exemplo.com.br', 'vendedor'],
  ['lider@exemplo.com.br', 'líder de equipe'],
  ['admin@exemplo.com.br', 'administrador'],
  ['cliente@exemplo.com.br', 'cliente B2B, com sua loja na internet'],
  ['loja@exemplo.com.br', 'cliente B2B que ainda vai abrir a sua'],
  ['admin@outra.com.br', 'administrador de outra empresa'],
  ['admin@nova.com.br', 'administradora de uma empresa vazia'],
] as const;

const HELP = `npm start                inicia o aplicativo com a empresa de exemplo
npm start -- --fresh     recomeça com dados novos
npm start -- --preview   gera e serve a versão de produção

PORT (5173), BACKEND_PORT (54321) e DATA_DIR (.data) aceitam outros valores, para rodar vários lado a lado.
Com VITE_SUPABASE_URL e VITE_SUPABASE_ANON_KEY definidas, só o aplicativo inicia, ligado a esse projeto.`;

/**
 * parseArgs is strict by default, so an unknown flag or a stray word throws; here that becomes the
 * help text.
 */
function readOptions(args: string[]) {
  try {
    const flag = { type: 'boolean', default: false } as const;
    return parseArgs({ args, options: { fresh: flag, preview: flag, help: flag } }).values;
  } catch {
    throw new StartProblem(`Opção desconhecida: ${args.join(' ')}\n\n${HELP}`);
  }
}

/**
 * An unset or empty variable gives the usual port. "abc" turns into NaN and "80.5" is no integer,
 * so both are refused, and so is "0", which is a non-empty string and does not fall back.
 */
function readPort(name: 'PORT' | 'BACKEND_PORT', usual: number): number {
  const port = Number(process.env[name] || usual);
  if (Number.isInteger(port) && port > 0 && port < 65_536) return port;
  throw new StartProblem(`${name}=${process.env[name]} não é uma porta. Use um número entre 1 e 65535.`);
}

/**
 * Tries to listen on both loopback addresses, since another program may hold the port on only one
 * of them. Passing means that the port was free at that moment; nothing is reserved.
 */
async function checkPort(name: 'PORT' | 'BACKEND_PORT', port: number): Promise<void> {
  for (const host of ['127.0.0.1', '::1']) {
    const probe = createProbe();
    try {
      // listen reports a failure as an event, so the race turns whichever event comes first into a
      // result or a rejection.
      await Promise.race([
        once(probe.listen(port, host), 'listening'),
        once(probe, 'error').then(([error]) => Promise.reject(error)),
      ]);
      // The probe has to be gone before the real server asks for the same port.
      await new Promise((done) => probe.close(done));
    } catch (error) {
      const { code } = error as NodeJS.ErrnoException;
      if (code === 'EACCES')
        throw new StartProblem(`A porta ${port} (${name}) não é permitida neste sistema.`);
      if (code !== 'EADDRINUSE') continue; // This machine lacks one of the two kinds of address.
      throw new StartProblem(
        `A porta ${port} já está em uso. Encerre o outro programa ou escolha outra: ${name}=${port + 1} npm start`,
      );
    }
  }
}

/**
 * Starts the development server when buildFolder is null, otherwise builds into that folder and
 * serves it. Either way the result is the function that stops the server.
 */
async function startApp(port: number, buildFolder: string | null): Promise<() => Promise<unknown>> {
  // createServer below is given no port, so this variable is how the number is passed on to the
  // development server's side.
  process.env.PORT = String(port);
  if (!buildFolder) {
    const server = await createServer({
      root,
      logLevel: 'warn',
      clearScreen: false,
      // The database writes there all the time.
      server: { watch: { ignored: ['**/.data/**'] } },
    });
    await server.listen();
    return () => server.close();
  }
  // Vite does not empty an output folder outside the project by itself, and DATA_DIR may lie
  // there; without emptyOutDir, files of earlier builds would stay.
  await build({ root, logLevel: 'warn', build: { outDir: buildFolder, emptyOutDir: true } });
  const server = createSiteServer(buildFolder, { compressed: true });
  await once(server.listen(port, 'localhost'), 'listening');
  return async () => {
    // close waits for open connections to end, so a browser in the middle of a request would hold
    // up the shutdown.
    server.closeAllConnections();
    await new Promise((done) => server.close(done));
  };
}

/**
 * Resolves once everything runs; the servers then keep the process alive until a signal arrives.
 */
export async function start(args: string[]): Promise<void> {
  const { fresh, preview, help } = readOptions(args);
  if (help) return console.log(HELP);
  // Makes a relative DATA_DIR, and the usual .data, mean the same folder wherever the command was
  // called.
  process.chdir(root);

  const port = readPort('PORT', 5173);
  // Spread last, the process environment wins over values from .env files.
  const given = { ...loadEnv('development', root, 'VITE_SUPABASE_'), ...process.env };
  const isHosted = Boolean(given.VITE_SUPABASE_URL && given.VITE_SUPABASE_ANON_KEY);
  if (!isHosted && (given.VITE_SUPABASE_URL || given.VITE_SUPABASE_ANON_KEY)) {
    throw new StartProblem(
      'VITE_SUPABASE_URL e VITE_SUPABASE_ANON_KEY só valem juntas: defina as duas, ou nenhuma para usar a empresa de exemplo.',
    );
  }
  const folder = resolve(process.env.DATA_DIR || '.data');
  // Filled in starting order and closed in reverse, so the app stops before the backend that it
  // uses.
  const closers: (() => Promise<unknown>)[] = [];
  let isClosing = false;
  const closeAll = async () => {
    isClosing = true;
    // reverse() reorders the list in place, so closeAll counts on running once; the isClosing
    // check in the signal handler sees to that.
    for (const close of closers.reverse()) await close();
  };

  await checkPort('PORT', port);
  try {
    if (!isHosted) {
      const backendPort = readPort('BACKEND_PORT', 54321);
      // checkPort would not notice this, because its first probe has already let go of the port.
      if (backendPort === port) throw new StartProblem('PORT e BACKEND_PORT precisam ser diferentes.');
      await checkPort('BACKEND_PORT', backendPort);
      const backend = await startSampleBackend({ folder, port: backendPort, fresh, say: console.log });
      closers.push(backend.close);
      // These must be set before startApp, as Vite takes VITE_ variables from the environment when
      // it starts or builds.
      process.env.VITE_SUPABASE_URL = backend.url;
      process.env.VITE_SUPABASE_ANON_KEY = backend.anonKey;
      process.env.VITE_SAMPLE_UNTIL = backend.lastsUntil.toISOString();
      // ||= keeps an address that the person has already set and fills in only missing or empty
      // ones.
      for (const [name, address] of Object.entries(sampleServices(backend.url)))
        process.env[name] ||= address;
    }
    // Not into dist/: that build may hold the address of a hosted project.
    closers.push(await startApp(port, preview ? join(folder, 'site') : null));
  } catch (error) {
    // If the app fails to start, the backend may already be running with the data folder open.
    await closeAll();
    throw error;
  }

  // A closed terminal must not keep the data from being closed.
  process.stdout.on('error', () => undefined);
  // The development server would end the process at once, in the middle of closing the data.
  process.removeAllListeners('SIGTERM');
  for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP'] as const) {
    process.on(signal, async () => {
      if (isClosing) process.exit(1); // Asked twice: somebody does not want to wait.
      console.log('\nEncerrando…');
      await closeAll();
      process.exit(0);
    });
  }

  console.log(`\nAplicativo pronto: http://localhost:${port}\n`);
  // The accounts listed below belong to the sample company, so a hosted project ends here.
  if (isHosted) return console.log(`Ligado a ${given.VITE_SUPABASE_URL}\n`);
  console.log(`Entre com um destes e-mails e a senha ${samplePassword}:`);
  // The longest address has 23 characters, so a width of 25 lines up the roles.
  for (const [email, role] of LOGINS) console.log(`  ${email.padEnd(25)} ${role}`);
  console.log(`\nConsole da plataforma: http://localhost:${port}/super-admin`);
  console.log(`  senha master: ${process.env.SUPER_ADMIN_PASSWORD}`);
  // root ends with a separator, because the URL ".." does, so a sibling folder with a similar name
  // is not taken for one inside. The usual folder is shown as .data.
  const place = folder.startsWith(root) ? relative(root, folder) : folder;
  console.log(`\nOs dados ficam em ${place}. Ctrl+C encerra.\n`);
}
