/** Where everything stands on the pages of a document, in millimetres from the upper left corner. */
export type PdfColour = readonly [red: number, green: number, blue: number];
/** A document with a look of its own names its colours itself. */
export type PdfTone = 'ink' | 'quiet' | 'accent' | PdfColour;
export type PdfMark =
  | {
      kind: 'text';
      text: string;
      x: number;
      /** Of the line on which the letters stand. */
      y: number;
      /** In points. */
      size: number;
      bold: boolean;
      align: 'left' | 'center' | 'right';
      tone: PdfTone;
    }
  | { kind: 'rule'; y: number; from: number; to: number; width: number; tone: 'ink' | 'line' | PdfColour }
  | { kind: 'band'; x: number; y: number; width: number; height: number }
  | { kind: 'logo'; x: number; y: number; width: number; height: number };
export type PdfPage = PdfMark[];

/** Width of a text in millimetres. */
export type MeasureText = (text: string, size: number, bold: boolean) => number;
export type TextStyle = Partial<Pick<Extract<PdfMark, { kind: 'text' }>, 'size' | 'bold' | 'align' | 'tone'>>;

const signsWithTwin: Record<string, string> = {
  '“': '"',
  '”': '"',
  '‘': "'",
  '’': "'",
  '–': '-',
  '—': '-',
  '−': '-',
  '…': '...',
  '•': '-',
  '€': 'EUR',
};

/** The document's font knows Western European letters; one other sign would garble the whole text. */
export const printable = (text: string) =>
  text
    .normalize('NFC')
    .replace(/[“”‘’–—−…•€]/g, (sign) => signsWithTwin[sign]!)
    .replace(/\t/g, ' ')
    .replace(/[^\n\u0020-\u007e\u00a0-\u00ff]/g, '');

/** Words longer than the line are cut where it ends. */
export function wrapText(
  text: string,
  width: number,
  fits: (line: string, width: number) => boolean,
): string[] {
  const lines: string[] = [];
  for (const paragraph of text.split('\n')) {
    let line = '';
    for (const word of paragraph.split(' ')) {
      const longer = line ? `${line} ${word}` : word;
      if (fits(longer, width)) {
        line = longer;
        continue;
      }
      if (line) lines.push(line);
      line = word;
      while (!fits(line, width) && line.length > 1) {
        let end = line.length - 1;
        while (end > 1 && !fits(line.slice(0, end), width)) end -= 1;
        lines.push(line.slice(0, end));
        line = line.slice(end);
      }
    }
    lines.push(line);
  }
  return lines;
}
