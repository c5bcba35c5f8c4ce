/*
 * Writes the script built by `hostedSchema` to `.data/hosted-schema.sql`, one level above this
 * folder, replacing any earlier copy.
 */
import { mkdirSync, writeFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { hostedSchema } from './hosted/hostedSchema';

const folder = fileURLToPath(new URL('../.data', import.meta.url));
mkdirSync(folder, { recursive: true });
writeFileSync(`${folder}/hosted-schema.sql`, hostedSchema());
console.log('.data/hosted-schema.sql');
