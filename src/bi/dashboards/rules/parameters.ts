import { dayKeyOf, todayKey } from '@/shared/dates';
import type { BiDashboardParameter } from './records';

export type BiDateRange = { start?: string; end?: string };
export type BiParameterValue = string | number | BiDateRange | readonly string[] | null | undefined;
/** What the viewer has chosen, by the parameter's name. */
export type BiParameterValues = { readonly [name: string]: BiParameterValue };

/** A moment counts as its calendar day where the viewer is: in the evening the world's day is tomorrow already. */
function textOf(value: unknown): string {
  if (value === null || value === undefined) return '';
  const text = String(value);
  if (/^\d{4}-\d\d-\d\dT\d\d:\d\d/.test(text)) {
    const moment = new Date(text);
    if (!Number.isNaN(moment.getTime())) return dayKeyOf(moment);
  }
  return /^\d{4}-\d\d-\d\d/.test(text) ? text.split('T')[0]! : text;
}

type Inserted = { texts: string[]; isBare?: boolean };

const isRange = (value: BiParameterValue): value is BiDateRange =>
  typeof value === 'object' &&
  value !== null &&
  !Array.isArray(value) &&
  ('start' in value || 'end' in value);

/** Every placeholder that the values fill, each with its texts; none of them means NULL. */
function fillingsOf(values: BiParameterValues): Map<string, Inserted> {
  const found = new Map<string, Inserted>();
  const put = (name: string, ...texts: unknown[]) =>
    found.set(name, { texts: texts.map(textOf).filter(Boolean) });
  for (const [name, value] of Object.entries(values)) {
    if (isRange(value)) {
      put(`${name}_start`, value.start);
      put(`${name}_end`, value.end);
      put(name, value.start);
    } else if (Array.isArray(value)) {
      put(name, ...value);
      found.set(`${name}__has_values`, {
        texts: [found.get(name)!.texts.length > 0 ? 'true' : 'false'],
        isBare: true,
      });
    } else if (typeof value === 'number' && Number.isFinite(value)) {
      found.set(name, { texts: [String(value)], isBare: true });
    } else put(name, value);
  }
  return found;
}

const quoted = (text: string) => `'${text.replaceAll("'", "''")}'`;

/**
 * The parts of a statement in which a placeholder means something else: comments, names and texts. A text between
 * dollar signs or with backslashes has rules of its own and can't carry what a viewer types.
 */
const PARTS =
  /--[^\n]*|\/\*[\s\S]*?(?:\*\/|$)|"(?:[^"]|"")*"|\$(\w*)\$[\s\S]*?\$\1\$|\b[eE]'(?:[^'\\]|''|\\[\s\S])*'|'(?:[^']|'')*'|{{(.+?)}}/g;

/**
 * Puts the viewer's values into a widget's SQL, in one pass over what its author wrote: a value is never looked
 * through for placeholders, and never leaves the text that it stands in. Null where the widget has to wait for a date.
 */
export function substituteBiParameters(sql: string, values: BiParameterValues): string | null {
  const fillings = fillingsOf(values);
  let mustWait = false;

  function insert(placeholder: string, name: string): string {
    const filling = fillings.get(name);
    if (!filling) {
      if (!/^\w+$/.test(name)) return placeholder;
      return name.endsWith('__has_values') ? 'false' : 'NULL';
    }
    if (filling.texts.length === 0) return 'NULL';
    return filling.isBare ? filling.texts[0]! : filling.texts.map(quoted).join(',');
  }

  const filled = sql.replace(PARTS, (part, _tag, name?: string) => {
    if (name !== undefined) return insert(part, name);
    if (!part.startsWith("'")) return part;
    const [, only] = /^'{{([^{}]+)}}'$/.exec(part) ?? [];
    if (only === undefined)
      return part.replace(/{{([^{}]+)}}/g, (placeholder, inside: string) => {
        const filling = fillings.get(inside);
        if (!filling && !/^\w+$/.test(inside)) return placeholder;
        return (filling?.texts ?? []).join(',').replaceAll("'", "''");
      });
    if (!fillings.has(only) && (only === 'data_inicio' || only === 'data_fim')) mustWait = true;
    return insert(part, only);
  });
  return mustWait ? null : filled;
}

const firstOfMonth = (now: Date) => dayKeyOf(new Date(now.getFullYear(), now.getMonth(), 1));

/** A date that begins something starts on the first of the month, any other one today. */
export const defaultDateParameterValue = (name: string, now = new Date()) =>
  /inicio|start|de/.test(name.toLowerCase()) ? firstOfMonth(now) : todayKey(now);

/** The values with a first one for each parameter that has none yet; the same object where all have one. */
export function withDefaults(
  parameters: readonly Pick<BiDashboardParameter, 'name' | 'type' | 'default_value'>[],
  values: BiParameterValues,
  now = new Date(),
): BiParameterValues {
  const added: Record<string, BiParameterValue> = {};
  for (const { name, type, default_value } of parameters) {
    if (name in values) continue;
    if (default_value) added[name] = default_value;
    else if (type === 'date') added[name] = defaultDateParameterValue(name, now);
    else if (type === 'daterange') added[name] = { start: firstOfMonth(now), end: todayKey(now) };
  }
  return Object.keys(added).length > 0 ? { ...values, ...added } : values;
}
