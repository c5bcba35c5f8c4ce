/*
 * Builds the sales presentation as a PDF in the browser and passes it to saveFile, reporting
 * progress and outcome through notices. loadPictures fills a map keyed by module id, which
 * drawPresentation receives together with the open document. A main picture that fails is counted
 * instead of stopping the export, and the count ends up in the success notice. Errors from loading
 * jsPDF, drawing or saving are caught here, so a caller learns of them through the notice alone.
 */
import { notice } from '@/shared/notices';
import { saveFile } from '@/shared/saveFile';
import { presentationModules } from '../rules/presentationModules';
import { drawPresentation } from './drawPresentation';
import { type LoadedPicture, loadImageAsDataUrl } from './loadImageAsDataUrl';

/**
 * Shared by the three notices, so that the outcome can take the place of the progress one, which
 * has no end of its own.
 */
const NOTICE = { id: 'apresentacao-pdf' };

/** A picture that cannot be had leaves its place empty: the presentation is worth more than one of them. */
async function loadPictures() {
  const pictures = new Map<string, LoadedPicture>();
  let missing = 0;
  for (const { id, image, imageSecondary } of presentationModules) {
    try {
      pictures.set(id, await loadImageAsDataUrl(image));
    } catch (error) {
      missing += 1;
      console.warn(`Failed image ${id}`, error);
    }
    if (!imageSecondary) continue;
    // The main one then fills the page alone.
    const second = await loadImageAsDataUrl(imageSecondary).catch(() => null);
    // A module with two pictures has two keys, such as 'roteirizacao' and 'roteirizacao_2'. A
    // second picture that fails is not counted as missing.
    if (second) pictures.set(`${id}_2`, second);
  }
  return { pictures, missing };
}

const missingText = (count: number) =>
  count === 1 ? '1 imagem não pôde ser carregada' : `${count} imagens não puderam ser carregadas`;

export async function exportPresentationPdf() {
  notice.info('Gerando apresentação PDF...', { ...NOTICE, duration: Number.POSITIVE_INFINITY });
  try {
    const { jsPDF } = await import('jspdf');
    const { pictures, missing } = await loadPictures();
    const pdf = new jsPDF({ orientation: 'landscape', format: 'a4', unit: 'mm', compress: true });
    pdf.setProperties({ title: 'Korvalo · Apresentação Comercial' });
    await drawPresentation(pdf, pictures);
    await saveFile(pdf.output('blob'), 'Korvalo_Apresentacao_Comercial.pdf');
    notice.success('PDF gerado com sucesso!', {
      ...NOTICE,
      description: missing > 0 ? missingText(missing) : undefined,
    });
  } catch (error) {
    console.error('Error generating PDF:', error);
    notice.error('Erro ao gerar PDF', NOTICE);
  }
}
