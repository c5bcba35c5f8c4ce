// Holds the subjects in one direction: a file imports from its own subject or from one that stands before it.
import { readdirSync, readFileSync } from 'node:fs';
import { dirname, join } from 'node:path/posix';

/** From the ground up. The longest entry that fits a file counts, so that a part of a subject can stand apart. */
const ORDER = [
  'shared',
  'access/rules',
  'customers/rules', // A customer's name and address are written in one way everywhere.
  'calls', // Opens from anywhere what is mounted once, above everything.
  'kit',
  'backend/env',
  'offline/connection',
  'backend',
  'kit/gallery',
  'offline',
  'access',
  'offline/sync', // What is prepared on a device depends on who uses it.
  'offline/components',
  'catalog/rules',
  'catalog/flex', // The menu asks whether the company works with a discount budget.
  'shell',
  'offline/screens',
  'offline/routes.ts',
  'access/people/screens',
  'access/routes.ts',
  'catalog',
  'mix',
  'customers',
  'orders',
  'offline/faults',
  'visits',
  'flex',
  'help/components', // Tutorials stand on the pages that they explain, too.
  'pricing',
  'reports',
  'mix/analysis', // Screens about customers and their orders; what an order shows of the mix stands in `mix`.
  'leadership',
  'guided', // The deal, the inbox and the leads show its run and the customer's panel.
  'crm/core',
  'crm/messaging',
  'crm/leads',
  'crm/mail',
  'crm/automations',
  'crm/selling',
  'sql', // Runs and edits what people query, for all that stands above it.
  'bi',
  'b2b',
  'shop',
  'integration',
  'help',
  'help/components/centre',
  'admin', // Its sections come from every subject.
  'superadmin',
  'home',
  'worker',
  'app',
];

const IMPORT = /(?:\bfrom|\bimport)\s*\(?\s*'([^']+)'/g;

const placeOf = (path) =>
  ORDER.reduce(
    (best, entry, place) =>
      (path === entry || path.startsWith(`${entry}/`)) && entry.length > (ORDER[best]?.length ?? 0)
        ? place
        : best,
    -1,
  );

const faults = [];
for (const file of readdirSync('src', { recursive: true })) {
  const path = file.replaceAll('\\', '/');
  // Tests may reach for whatever shows the fault; files at the top belong to no subject.
  if (!/\.tsx?$/.test(path) || /\.test\./.test(path) || !path.includes('/')) continue;
  const place = placeOf(path);
  if (place < 0) faults.push(`src/${path}: o assunto falta na ordem em scripts/subjects.mjs`);
  for (const [, name] of readFileSync(join('src', path), 'utf8').matchAll(IMPORT)) {
    const target = name.startsWith('@/') ? name.slice(2) : name.startsWith('.') && join(dirname(path), name);
    if (!target || target.startsWith('..')) continue;
    const needed = placeOf(target);
    if (needed > place) faults.push(`src/${path}: ${ORDER[place]} não pode usar ${ORDER[needed]} (${name})`);
  }
}

if (faults.length > 0) {
  console.error(`${faults.join('\n')}\n\nA ordem dos assuntos está em scripts/subjects.mjs.`);
  process.exit(1);
}
