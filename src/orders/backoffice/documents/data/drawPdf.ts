import { jsPDF } from 'jspdf';
import { printableText } from '@/shared/printableText';
import type { MeasureText, PdfColour, PdfPage } from '../rules/pdfPages';

const MM_PER_POINT = 25.4 / 72;
/** The library knows widths in hundredths, cut off: a full line would leave its margin. */
const WIDER_THAN_MEASURED = 1.011;
const colours = {
  ink: [28, 38, 41],
  quiet: [91, 100, 102],
  accent: [10, 92, 130],
  line: [214, 210, 202],
} satisfies Record<string, PdfColour>;
const colourOf = (tone: keyof typeof colours | PdfColour): PdfColour =>
  typeof tone === 'string' ? colours[tone] : tone;

export type Logo = { dataUrl: string; width: number; height: number };

/** `layOut` gets the measure of the font in which its pages will be drawn. */
export function drawPdf(layOut: (measure: MeasureText) => PdfPage[], title: string, logo: Logo | null): Blob {
  const pdf = new jsPDF({ format: 'a4', unit: 'mm', compress: true });
  pdf.setProperties({ title });
  const measure: MeasureText = (text, size, bold) => {
    pdf.setFont('helvetica', bold ? 'bold' : 'normal');
    // Letters are drawn without the font's closer pairs, so they are measured without them.
    return pdf.getStringUnitWidth(text, { doKerning: false }) * size * MM_PER_POINT * WIDER_THAN_MEASURED;
  };
  for (const [index, page] of layOut(measure).entries()) {
    if (index > 0) pdf.addPage();
    for (const mark of page) {
      switch (mark.kind) {
        case 'text':
          pdf.setFont('helvetica', mark.bold ? 'bold' : 'normal');
          pdf.setFontSize(mark.size);
          pdf.setTextColor(...colourOf(mark.tone));
          pdf.text(printableText(mark.text), mark.x, mark.y, { align: mark.align });
          break;
        case 'rule':
          pdf.setLineWidth(mark.width);
          pdf.setDrawColor(...colourOf(mark.tone));
          pdf.line(mark.from, mark.y, mark.to, mark.y);
          break;
        case 'band':
          pdf.setFillColor(240, 240, 240);
          pdf.rect(mark.x, mark.y, mark.width, mark.height, 'F');
          break;
        case 'logo':
          if (logo) pdf.addImage(logo.dataUrl, mark.x, mark.y, mark.width, mark.height);
      }
    }
  }
  return pdf.output('blob');
}
