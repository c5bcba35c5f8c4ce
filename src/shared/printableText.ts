import { withoutAccents } from './text';

const PICTOGRAPHS = /(?![©®™])\p{Extended_Pictographic}[\uFE0F\u200D]*\s?/gu;
/** What stands outside the fonts that every reader of documents has. */
const FOREIGN = /[^\n\t -~\u00A0-\u00FF€‚ƒ„…†‡ˆ‰Š‹ŒŽ‘’“”•–—˜™š›œžŸ]/gu;

function nearest(sign: string): string {
  if (/\s/u.test(sign)) return ' ';
  const plain = withoutAccents(sign);
  return plain.replace(/[\p{M}\p{Cf}]/gu, '').replace(FOREIGN, '?');
}

/** For printed documents: one sign that the font lacks would turn its whole line into gibberish. */
export const printableText = (text: string) =>
  text.normalize('NFC').replace(PICTOGRAPHS, '').replace(FOREIGN, nearest);
