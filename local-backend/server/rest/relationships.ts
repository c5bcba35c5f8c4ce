import type { Catalog, ForeignKey, Table } from './catalog';
import { RequestError } from './requestError';
import type { Embed } from './syntax';

export type Relationship = { table: Table; isToOne: boolean; pairs: { parent: string; child: string }[] };

type Candidate = { key: ForeignKey; isForward: boolean };

/** The foreign key that an embedded read follows, in either direction. */
export function findRelationship(catalog: Catalog, parent: Table, embed: Embed): Relationship {
  const { target, hint } = embed;
  const candidates: Candidate[] = [];
  for (const key of catalog.foreignKeys) {
    if (key.table === parent.name) {
      const names = [key.target, key.constraint, ...(key.columns.length === 1 ? key.columns : [])];
      if (names.includes(target) && fits(key, hint)) candidates.push({ key, isForward: true });
    }
    if (key.target === parent.name && [key.table, key.constraint].includes(target) && fits(key, hint)) {
      candidates.push({ key, isForward: false });
    }
  }

  // A table that points to itself offers each key both ways; a named key means the row it points to.
  const isNamed = Boolean(hint) || target !== parent.name;
  const chosen =
    isNamed && candidates.some(({ isForward }) => isForward)
      ? candidates.filter(({ key, isForward }) => isForward || key.table !== key.target)
      : candidates;
  if (chosen.length === 0) throw noRelationship(parent, embed);
  if (chosen.length > 1) throw severalRelationships(parent, embed, chosen);

  const { key, isForward } = chosen[0]!;
  return {
    table: catalog.tables.get(isForward ? key.target : key.table)!,
    isToOne: isForward || key.isUnique,
    pairs: key.columns.map((column, index) => {
      const other = key.targetColumns[index]!;
      return isForward ? { parent: column, child: other } : { parent: other, child: column };
    }),
  };
}

function fits(key: ForeignKey, hint: string | undefined): boolean {
  return !hint || hint === key.constraint || (key.columns.length === 1 && hint === key.columns[0]);
}

function noRelationship(parent: Table, { target, hint }: Embed): RequestError {
  const using = hint ? ` using the hint '${hint}'` : '';
  return new RequestError(
    400,
    'PGRST200',
    `Could not find a relationship between '${parent.name}' and '${target}' in the schema cache`,
    {
      details: `Searched for a foreign key relationship between '${parent.name}' and '${target}'${using} in the schema 'public', but no matches were found.`,
    },
  );
}

function severalRelationships(parent: Table, { target }: Embed, candidates: Candidate[]): RequestError {
  const names = candidates.map(({ key }) => `'${target}!${key.constraint}'`);
  return new RequestError(
    300,
    'PGRST201',
    `Could not embed because more than one relationship was found for '${parent.name}' and '${target}'`,
    {
      details: candidates.map(({ key, isForward }) => ({
        cardinality: isForward ? 'many-to-one' : key.isUnique ? 'one-to-one' : 'one-to-many',
        embedding: `${parent.name} with ${isForward ? key.target : key.table}`,
        relationship: `${key.constraint} using ${key.table}(${key.columns.join(', ')}) and ${key.target}(${key.targetColumns.join(', ')})`,
      })),
      hint: `Try changing '${target}' to one of the following: ${names.join(', ')}. Find the desired relationship in the 'details' key.`,
    },
  );
}
