export const quoteName = (name: string) => `"${name.replaceAll('"', '""')}"`;

/** Collects the values of a statement. All travel as text and are read by PostgreSQL as the type they meet. */
export class Values {
  readonly list: (string | null)[] = [];

  add(value: string): string {
    this.list.push(value);
    return `$${this.list.length}::text`;
  }

  addAs(value: string, type: string): string {
    return `(${this.add(value)})::${type}`;
  }
}

/** The text form of a PostgreSQL array. */
export function arrayText(values: string[]): string {
  return `{${values.map((value) => `"${value.replace(/["\\]/g, '\\$&')}"`).join(',')}}`;
}
