/*
 * Draws a sales presentation onto a jsPDF document, in millimetres: a cover, an index, one page
 * per module and a closing page. The helpers inside drawPresentation close over the same pdf and
 * work on whichever page is current. Text goes through write, which answers its line count so that
 * drawModule can place what follows. Later drawing covers earlier drawing, so backgrounds come
 * first on a page. Nothing is handed back: the result is the state of the pdf that the caller
 * passed in.
 */
import type { jsPDF } from 'jspdf';
import { formatDate } from '@/shared/dates';
import { printableText } from '@/shared/printableText';
import {
  type PresentationModule,
  presentationHighlightCount,
  presentationModules,
} from '../rules/presentationModules';
import type { LoadedPicture } from './loadImageAsDataUrl';

type Colour = readonly [red: number, green: number, blue: number];

const NAVY: Colour = [8, 18, 38];
const GOLD: Colour = [198, 161, 91];
const DARK: Colour = [30, 35, 48];
const GREY: Colour = [110, 118, 135];
const FRAME: Colour = [225, 225, 230];
const SHADOW: Colour = [220, 222, 230];
const PALE: Colour = [245, 246, 250];
const WHITE: Colour = [255, 255, 255];
const ON_NAVY: Colour = [220, 225, 235];
const ON_NAVY_QUIET: Colour = [160, 170, 190];
const PANEL_SUBTITLE: Colour = [200, 210, 225];
const PANEL_TEXT: Colour = [180, 188, 205];
const PANEL_BENEFIT: Colour = [220, 226, 238];

const PAGE = { width: 297, height: 210 };
const LEFT = 18;
const PANEL_WIDTH = 95;
/**
 * Starting at LEFT, 18, the text reaches 77, which leaves the same 18 mm up to the edge of the
 * panel at 95.
 */
const PANEL_TEXT_WIDTH = 59;
const METRIC_GAP = 1.5;
const PICTURE_MARGIN = 14;
const PICTURE_GAP = 8;

const NEXT_STEPS = [
  'Implantação rápida com suporte dedicado',
  'Integração nativa com ERP (Mobiletec, Conta Azul, custom)',
  'Treinamento da equipe comercial',
  'Customização de playbooks e KPIs',
];

type Place = { x: number; y: number; width: number; height: number };
/**
 * size is in points, width in millimetres. Without a width the text stays on one line, however
 * long; with align 'right', x is where the text ends.
 */
type Words = { size: number; colour: Colour; bold?: boolean; width?: number; align?: 'right' };

/** The built-in font has no arrow. */
const inFont = (text: string) => printableText(text.replaceAll('→', '›'));

/** Pictures go by the id of their module, second ones by the id followed by "_2"; those that are missing stay out. */
export async function drawPresentation(
  pdf: jsPDF,
  pictures: ReadonlyMap<string, LoadedPicture>,
  now = new Date(),
) {
  const fill = (x: number, y: number, width: number, height: number, colour: Colour) =>
    pdf.setFillColor(...colour).rect(x, y, width, height, 'F');
  const rule = (y: number, to: number) =>
    pdf
      .setDrawColor(...GOLD)
      .setLineWidth(0.3)
      .line(LEFT, y, to, y);
  // Has to run before any measuring, since jsPDF splits and measures text by the font and size set
  // at that moment.
  const use = ({ size, bold }: Pick<Words, 'size' | 'bold'>) =>
    pdf.setFont('helvetica', bold ? 'bold' : 'normal').setFontSize(size);

  /** Answers how many lines it took. */
  function write(text: string, x: number, y: number, words: Words): number {
    use(words).setTextColor(...words.colour);
    const lines: string[] = words.width ? pdf.splitTextToSize(inFont(text), words.width) : [inFont(text)];
    pdf.text(lines, x, y, { align: words.align });
    return lines.length;
  }

  function drawCover() {
    fill(0, 0, PAGE.width, PAGE.height, NAVY);
    fill(LEFT, 30, 60, 1.2, GOLD);
    write('APRESENTAÇÃO COMERCIAL · 2026', LEFT, 26, { size: 10, colour: GOLD });
    write('Korvalo', LEFT, 90, { size: 64, bold: true, colour: WHITE });
    write('Plataforma de Automação de Força de Vendas', LEFT, 105, { size: 18, colour: ON_NAVY });
    write(
      'Roteirização inteligente, playbooks guiados, cockpit de liderança, pedido inteligente com IA e integração nativa com ERP em uma única plataforma para equipes comerciais de alta performance.',
      LEFT,
      120,
      { size: 12, colour: ON_NAVY_QUIET, width: 160 },
    );
    rule(186, PAGE.width - LEFT);
    write(`Gerado em ${formatDate(now)}`, LEFT, 194, { size: 9, colour: ON_NAVY_QUIET });
    write(
      `${presentationModules.length} módulos · ${presentationHighlightCount} novidades`,
      PAGE.width - LEFT,
      194,
      { size: 9, colour: ON_NAVY_QUIET, align: 'right' },
    );
  }

  function drawIndex() {
    write('ÍNDICE', LEFT, 18, { size: 9, colour: GREY });
    fill(LEFT, 22, 40, 1, GOLD);
    write('Módulos da plataforma', LEFT, 34, { size: 22, bold: true, colour: DARK });
    // An odd number gives the left column one more. With 15 modules inFirst is 8: place 7 ends the
    // left column at y 113, and place 8 starts the right one at 50 again.
    const inFirst = Math.ceil(presentationModules.length / 2);
    for (const [place, { chapter, title, subtitle }] of presentationModules.entries()) {
      const x = place < inFirst ? LEFT : 153.5;
      const y = 50 + 9 * (place % inFirst);
      write(chapter, x, y, { size: 9, bold: true, colour: GOLD });
      write(title, x + 12, y, { size: 9, bold: true, colour: DARK });
      write(subtitle, x + 12, y + 4, { size: 9, colour: GREY });
    }
  }

  function drawPicture({ data, width, height }: LoadedPicture, box: Place) {
    // The smaller ratio fits the whole picture into the box without cropping or distortion, and
    // enlarges small ones too. In a box of 174 by 182, a picture of 1740 by 1000 gets scale 0.1
    // and becomes 174 by 100, with 41 mm free above and below.
    const scale = Math.min(box.width / width, box.height / height);
    const [w, h] = [width * scale, height * scale];
    const x = box.x + (box.width - w) / 2;
    const y = box.y + (box.height - h) / 2;
    // The shadow goes under the picture and sticks out 1.5 mm to the right and below; the frame
    // comes last so that the picture doesn't cover it.
    fill(x + 1.5, y + 1.5, w, h, SHADOW);
    pdf.addImage(data, 'PNG', x, y, w, h, undefined, 'FAST');
    pdf
      .setDrawColor(...FRAME)
      .setLineWidth(0.2)
      .rect(x, y, w, h);
  }

  // A second picture shows only along with a main one: without the main one the right side stays
  // plain, even if the "_2" entry exists.
  function drawPictures(id: string) {
    const main = pictures.get(id);
    if (!main) return;
    const box = {
      x: PANEL_WIDTH + PICTURE_MARGIN,
      y: PICTURE_MARGIN,
      width: PAGE.width - PANEL_WIDTH - 2 * PICTURE_MARGIN,
      height: PAGE.height - 2 * PICTURE_MARGIN,
    };
    const second = pictures.get(`${id}_2`);
    if (!second) return drawPicture(main, box);
    // Of 182 mm, each picture gets 87 after the gap of 8. The second box starts at 109 and ends at
    // 196, the lower margin.
    const height = (box.height - PICTURE_GAP) / 2;
    drawPicture(main, { ...box, height });
    drawPicture(second, { ...box, y: box.y + height + PICTURE_GAP, height });
  }

  function drawMetrics(metrics: NonNullable<PresentationModule['metrics']>) {
    rule(177, LEFT + PANEL_TEXT_WIDTH);
    // Three metrics get 19.67 mm each, of which 18.17 may hold text.
    const step = PANEL_TEXT_WIDTH / metrics.length;
    const width = step - METRIC_GAP;
    // Wider than its column, a word would run into the next figure.
    const longest = Math.max(
      ...metrics
        .flatMap(({ label }) => label.toUpperCase().split(' '))
        .map((word) => use({ size: 7 }).getTextWidth(inFont(word))),
    );
    // Text width grows in step with font size, so the ratio of column to longest word gives the
    // size that fits, never above 7. A longest word of 22 mm in a column of 18.17 gives about
    // 5.73. The extra 0.2 keeps that word a little narrower than the column, so that it isn't
    // split. All labels share this size, while the values stay at 11 points.
    const size = 7 * Math.min(1, width / (longest + 0.2));
    for (const [place, { value, label }] of metrics.entries()) {
      const x = LEFT + place * step;
      write(value, x, 182, { size: 11, bold: true, colour: GOLD });
      write(label.toUpperCase(), x, 186, { size, colour: PANEL_TEXT, width });
    }
  }

  function drawModule(module: PresentationModule) {
    fill(PANEL_WIDTH, 0, PAGE.width - PANEL_WIDTH, PAGE.height, PALE);
    fill(0, 0, PANEL_WIDTH, PAGE.height, NAVY);
    const width = PANEL_TEXT_WIDTH;
    write(module.category, LEFT, 24, { size: 8, bold: true, colour: GOLD });
    fill(LEFT, 28, 24, 0.8, GOLD);
    write(module.chapter, LEFT, 50, { size: 40, bold: true, colour: WHITE });
    // Two title lines put the subtitle at 78, three at 85. With three title lines and two subtitle
    // lines the description starts at 96.4; shorter ones leave it at 92, so that most pages line
    // up.
    const below = 64 + 7 * write(module.title, LEFT, 64, { size: 18, bold: true, colour: WHITE, width });
    const subtitleLines = write(module.subtitle, LEFT, below, { size: 10, colour: PANEL_SUBTITLE, width });
    // Long titles push the text down.
    const textY = Math.max(92, below + 4.2 * subtitleLines + 3);
    const textLines = write(module.description, LEFT, textY, { size: 9, colour: PANEL_TEXT, width });
    // Five lines of description from 92 put the list heading at 121 and the first benefit at 126.
    // A benefit of two lines then moves y on by 9.5. The texts of a module have to end above the
    // metrics, whose place is fixed from 177 down; the test compares the words of each page.
    const listY = textY + 4.2 * textLines + 8;
    write('DIFERENCIAIS', LEFT, listY, { size: 8, bold: true, colour: GOLD });
    let y = listY + 5;
    for (const benefit of module.benefits) {
      y += 4 * write(`›  ${benefit}`, LEFT, y, { size: 8.5, colour: PANEL_BENEFIT, width }) + 1.5;
    }
    if (module.metrics) drawMetrics(module.metrics);
    write('Korvalo · Apresentação Comercial', LEFT, 202, { size: 7, colour: ON_NAVY_QUIET });
    drawPictures(module.id);
  }

  function drawClosing() {
    fill(0, 0, PAGE.width, PAGE.height, NAVY);
    fill(LEFT, 30, 60, 1.2, GOLD);
    write('PRÓXIMOS PASSOS', LEFT, 26, { size: 10, colour: GOLD });
    write('Vamos conversar.', LEFT, 80, { size: 42, bold: true, colour: WHITE });
    write('Agende uma demonstração personalizada da plataforma.', LEFT, 95, { size: 14, colour: ON_NAVY });
    for (const [place, step] of NEXT_STEPS.entries()) {
      write('›', LEFT, 120 + 9 * place, { size: 11, colour: GOLD });
      write(step, 24, 120 + 9 * place, { size: 11, colour: PANEL_SUBTITLE });
    }
  }

  // A new jsPDF document already has its first page, so the cover goes there without addPage. The
  // caller should pass a fresh document and leave it alone until the promise settles, because
  // drawing goes to the current page.
  drawCover();
  for (const draw of [
    drawIndex,
    ...presentationModules.map((module) => () => drawModule(module)),
    drawClosing,
  ]) {
    // Pictures take their time: between two pages the screen answers.
    await new Promise((resolve) => setTimeout(resolve));
    // The new page becomes the current one, so this has to come before draw. An error in draw
    // rejects the promise and leaves the pages drawn so far in the pdf.
    pdf.addPage();
    draw();
  }
}
