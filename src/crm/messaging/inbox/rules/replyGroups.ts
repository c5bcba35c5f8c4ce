/**
 * Sorts ready texts into groups with a heading each, for quick replies and for templates.
 * groupReplies collects the texts by their lower-cased category, orders the groups by the given
 * list of headings, and makes up a heading for a code the list lacks.
 */
export type ReadyText = { id: string; name: string; content: string; category: string | null };
/** In their order; what is not among them follows by the alphabet, and the last one takes what has no category. */
export type ReplyHeadings = readonly (readonly [code: string, heading: string])[];

export const quickReplyHeadings: ReplyHeadings = [
  ['saudacao', '👋 Saudação'],
  ['vendas', '💰 Vendas'],
  ['informacao', 'ℹ️ Informação'],
  ['suporte', '🛠️ Suporte'],
  ['despedida', '🙏 Despedida'],
  ['outro', '📁 Outro'],
];

export const templateHeadings: ReplyHeadings = [
  ['boas_vindas', '👋 Boas-vindas'],
  ['cobranca', '💰 Cobrança'],
  ['followup', '📞 Follow-up'],
  ['promocao', '🎯 Promoção'],
  ['suporte', '🛠️ Suporte'],
  ['geral', '📋 Geral'],
];

export function groupReplies(texts: readonly ReadyText[], headings: ReplyHeadings) {
  // The list must not be empty; for quick replies this is "outro". An empty category lands there
  // just like null.
  const without = headings.at(-1)![0];
  const groups = new Map<string, ReadyText[]>();
  for (const text of texts) {
    const code = text.category?.toLowerCase() || without;
    groups.set(code, [...(groups.get(code) ?? []), text]);
  }
  const placeOf = (code: string) => {
    const place = headings.findIndex(([known]) => known === code);
    // Unknown codes all get the place after the last heading, so the alphabet decides among them.
    return place < 0 ? headings.length : place;
  };
  return [...groups]
    .sort(([a], [b]) => placeOf(a) - placeOf(b) || a.localeCompare(b))
    .map(([code, members]) => ({
      heading:
        headings.find(([known]) => known === code)?.[1] ??
        `📁 ${code.charAt(0).toUpperCase()}${code.slice(1)}`,
      members,
    }));
}
