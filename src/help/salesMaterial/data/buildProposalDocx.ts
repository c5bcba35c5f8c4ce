/*
 * Turns the texts and prices of rules/proposal into a Word document and hands it to saveFile.
 * buildProposalDocx cleans the client name, takes the current time once and passes both to
 * contents, which lists the paragraphs and tables in reading order. Small builders such as
 * heading, body and bullet go through paragraph and run, which set the font and turn points into
 * the units of docx. Both tables come from one table function that is given columns and rows. The
 * builders share nothing but constants, and each call makes new docx objects.
 */
import {
  AlignmentType,
  convertMillimetersToTwip,
  Document,
  type IParagraphOptions,
  type IRunOptions,
  Packer,
  Paragraph,
  ShadingType,
  Table,
  TableCell,
  TableRow,
  TextRun,
  WidthType,
} from 'docx';
import { todayKey } from '@/shared/dates';
import { saveFile } from '@/shared/saveFile';
import {
  aboutPlatform,
  generalConditions,
  INCLUDED,
  type ProposalModule,
  proposalFileName,
  proposalModules,
  sellingPoints,
  setupSteps,
} from '../rules/proposal';

const BLUE = '1a56db';
const ROW_GREY = 'f3f4f6';
const WHITE = 'ffffff';
const MUTED = '6b7280';
const DARK = '374151';
const GREEN = '16a34a';
const DIVIDER = 'd1d5db';

const FONT = 'Calibri';
/** Between the margins of the page, in twentieths of a point. */
const TEXT_WIDTH = 9026;

/**
 * Sizes are given in points, 11 when left out, and run doubles them because docx counts in
 * half-points: 10 becomes 20. Text, size and font are omitted here so that the options spread in
 * last can't overwrite what run sets.
 */
type Run = Omit<IRunOptions, 'text' | 'size' | 'font'> & { points?: number };
/**
 * In points, which paragraph multiplies by 20 to get twentieths: 6 becomes 120. A value left out
 * stays undefined and sets no spacing.
 */
type Spacing = { before?: number; after?: number };

/** An amount is never torn from its "R$". */
const run = (text: string, { points = 11, ...look }: Run = {}) =>
  new TextRun({ text: text.replaceAll('R$ ', 'R$\u00a0'), font: FONT, size: points * 2, ...look });

/** Spaces are in points. */
const paragraph = (
  children: TextRun | readonly TextRun[],
  { before, after }: Spacing = {},
  options: Omit<IParagraphOptions, 'children' | 'spacing'> = {},
) =>
  new Paragraph({
    children: [children].flat(),
    spacing: { before: before && before * 20, after: after && after * 20 },
    ...options,
  });

/**
 * Makes a new Paragraph on each call, so that no two places in the document share one object.
 */
const empty = () => new Paragraph({});
const centred = { alignment: AlignmentType.CENTER };
/** A heading never stands alone at the foot of a page. */
const withNext = { keepNext: true };

const heading = (text: string) =>
  paragraph(run(text, { bold: true, points: 14, color: BLUE }), { before: 20, after: 10 }, withNext);
const body = (text: string, italics = false) => paragraph(run(text, { italics }), { after: 6 });
/**
 * The bullet is a plain character in the text, not a Word list, so the left indent of 8 mm applies
 * to the first line and to wrapped lines alike.
 */
const bullet = (text: string) =>
  paragraph(run(`• ${text}`), { after: 3 }, { indent: { left: convertMillimetersToTwip(8) } });

/**
 * Title and both subheadings are tied to the paragraph after them, so that a page break doesn't
 * part them from their text. The divider is text too, 80 dashes at 8 points, so a larger size or a
 * narrower page may wrap it onto a second line. contents flattens the blocks of the modules into
 * one list.
 */
export const proposalModuleBlock = (module: ProposalModule): Paragraph[] => [
  paragraph(
    [
      run(module.isCore ? `⭐ ${module.nome} (Módulo Core)` : module.nome, {
        bold: true,
        points: 13,
        color: BLUE,
      }),
      run(`    ${module.precoMensal}`, { bold: true, color: module.isCore ? GREEN : DARK }),
    ],
    { before: 18, after: 6 },
    withNext,
  ),
  body(module.descricao),
  paragraph(run('Principais Funcionalidades:', { bold: true }), { before: 8, after: 4 }, withNext),
  ...module.funcionalidades.map(bullet),
  paragraph(run('Benefícios:', { bold: true, color: GREEN }), { before: 8, after: 4 }, withNext),
  ...module.beneficios.map((benefit) => bullet(`✅ ${benefit}`)),
  paragraph(run('─'.repeat(80), { points: 8, color: DIVIDER }), { before: 10, after: 5 }),
];

/**
 * The percents of one table should add up to 100, as they set both the cell widths and the column
 * widths.
 */
type Column = { title: string; percent: number; isCentred?: boolean };

/**
 * Each row must hold one cell per column, in the same order, since a cell finds its width and
 * alignment by its place; one cell too many would throw. The row of titles is marked as a header,
 * which Word repeats on each page the table reaches, and cantSplit keeps a row whole on one page.
 */
function table(columns: readonly Column[], rows: readonly (readonly TextRun[])[]) {
  const row = (cells: readonly TextRun[], fill: string, tableHeader = false) =>
    new TableRow({
      tableHeader,
      cantSplit: true,
      children: cells.map((cell, place) => {
        const { percent, isCentred } = columns[place]!;
        return new TableCell({
          children: [paragraph(cell, {}, isCentred ? centred : {})],
          width: { size: percent, type: WidthType.PERCENTAGE },
          shading: { type: ShadingType.CLEAR, color: 'auto', fill },
          margins: { top: 60, bottom: 60, left: 100, right: 100 },
        });
      }),
    });
  const titles = columns.map(({ title }) => run(title, { bold: true, color: WHITE }));
  // Percents become twentieths of a point for columnWidths: of 9026, 60 percent gives 5416 and 40
  // percent gives 3610, together the full width again. Data rows alternate, starting with grey at
  // place 0.
  return new Table({
    width: { size: 100, type: WidthType.PERCENTAGE },
    // Some programs go by these alone.
    columnWidths: columns.map(({ percent }) => Math.round((TEXT_WIDTH * percent) / 100)),
    rows: [
      row(titles, BLUE, true),
      ...rows.map((cells, place) => row(cells, place % 2 === 0 ? ROW_GREY : WHITE)),
    ],
  });
}

/**
 * Rows keep the order of proposalModules, whereas the chapters on the modules put the core ones
 * first.
 */
const investmentTable = () =>
  table(
    [
      { title: 'Módulo', percent: 60 },
      { title: 'Investimento', percent: 40, isCentred: true },
    ],
    proposalModules.map(({ nome, precoMensal, isCore }) => [
      isCore ? run(`⭐ ${nome} (Core)`, { bold: true }) : run(nome),
      run(precoMensal, { bold: true, color: isCore ? GREEN : DARK }),
    ]),
  );

/**
 * Green depends on valor being exactly INCLUDED, so a step with a merely similar wording would
 * show in the dark colour.
 */
const setupTable = () =>
  table(
    [
      { title: 'Etapa', percent: 35 },
      { title: 'Descrição', percent: 45 },
      { title: 'Investimento', percent: 20, isCentred: true },
    ],
    setupSteps.map(({ titulo, descricao, valor }) => [
      run(titulo, { bold: true }),
      run(descricao, { points: 10, color: DARK }),
      run(valor, { bold: true, color: valor === INCLUDED ? GREEN : DARK }),
    ]),
  );

/**
 * The day follows the time zone of the machine, with the month written out in Portuguese.
 */
const longDate = (day: Date) =>
  day.toLocaleDateString('pt-BR', { day: '2-digit', month: 'long', year: 'numeric' });

function cover(client: string, now: Date) {
  return [
    empty(),
    empty(),
    paragraph(run('PROPOSTA COMERCIAL', { bold: true, points: 24, color: BLUE }), { after: 10 }, centred),
    paragraph(
      run('Plataforma de Gestão Comercial Inteligente', { points: 14, color: MUTED }),
      { after: 20 },
      centred,
    ),
    paragraph(
      [
        run('Preparada para: ', { points: 12, color: DARK }),
        run(client, { bold: true, points: 12, color: BLUE }),
      ],
      { after: 5 },
      centred,
    ),
    paragraph(run(longDate(now), { color: MUTED }), { after: 30 }, centred),
  ];
}

/**
 * Two filters keep the order of proposalModules within each group.
 */
const modulesWithCoreFirst = () => [
  ...proposalModules.filter(({ isCore }) => isCore),
  ...proposalModules.filter(({ isCore }) => !isCore),
];

/**
 * Section numbers are typed into the headings, so adding or moving a section means renumbering the
 * ones after it by hand. Builders that give a list are spread, the others stand as single items.
 */
const contents = (client: string, now: Date) => [
  ...cover(client, now),
  heading('1. SOBRE A PLATAFORMA'),
  body(aboutPlatform[0]),
  empty(),
  body(aboutPlatform[1]),
  heading('2. POR QUE CONTRATAR?'),
  ...sellingPoints.map(([claim, explanation]) => bullet(`${claim} — ${explanation}`)),
  empty(),
  heading('3. MÓDULOS DISPONÍVEIS'),
  body('Conheça a seguir cada módulo, com suas principais funcionalidades e benefícios.', true),
  ...modulesWithCoreFirst().flatMap(proposalModuleBlock),
  heading('4. RESUMO DE INVESTIMENTO'),
  investmentTable(),
  empty(),
  body('* Valores por empresa (CNPJ). Condições especiais a partir de três módulos.', true),
  heading('5. SETUP E CUSTOMIZAÇÃO'),
  body(
    'A implantação é um projeto dedicado à sua empresa: começa por entender os seus processos e termina com a equipe trabalhando na plataforma.',
  ),
  empty(),
  setupTable(),
  empty(),
  body(
    '* Os valores de setup e integração são estimativas iniciais, a confirmar depois do mapeamento de processos.',
    true,
  ),
  body('* Projetos com muita customização podem ser divididos em fases.', true),
  heading('6. CONDIÇÕES GERAIS'),
  ...generalConditions.map(bullet),
  empty(),
  paragraph(
    run('Pronto para transformar sua operação comercial?', { bold: true, points: 13, color: BLUE }),
    { before: 20, after: 10 },
    { ...centred, ...withNext },
  ),
  paragraph(
    run('Entre em contato conosco para agendar uma demonstração personalizada.', { color: MUTED }),
    { after: 20 },
    centred,
  ),
];

/**
 * A missing or empty name falls back to the placeholder, which then shows on the cover and goes
 * into proposalFileName. One now serves both dates, so that a call around midnight can't give the
 * cover and the file name different days. The promise rejects when packing or saving fails.
 */
export async function buildProposalDocx(clientName?: string) {
  const now = new Date();
  // A pasted control character would make a file that no program opens.
  const client = clientName?.replace(/\p{Cc}/gu, ' ') || '[Nome do Cliente]';
  // Size 22 is in half-points, the same 11 points that run takes by default; it applies where no
  // run sets its own, as in the empty paragraphs.
  const document = new Document({
    title: 'Proposta Comercial',
    creator: 'Korvalo',
    lastModifiedBy: 'Korvalo',
    styles: { default: { document: { run: { font: FONT, size: 22 } } } },
    sections: [{ children: contents(client, now) }],
  });
  await saveFile(await Packer.toBlob(document), proposalFileName(client, todayKey(now)));
}
