/*
 * Builds an order's PDF and delivers it: as a file, as a stored copy with a signed link, or within
 * a WhatsApp message. Each way starts with buildOrderPdf, which reads the data, lays out and
 * draws. For a message the PDF is uploaded first, because the text contains its link. Failures in
 * reading or storing reject the whole deed, so no chat opens without a document.
 */
import { supabase } from '@/backend/client';
import { uploadFile } from '@/backend/uploads';
import { customerNameOf } from '@/customers/rules/customerNameOf';
import { storedPortalDiscount } from '@/orders/entry/rules/formulas/storedPortalDiscount';
import { openPage } from '@/shared/device';
import { errorMessageOf } from '@/shared/errors';
import { type Handover, saveFile } from '@/shared/saveFile';
import { layOutOrder } from '../rules/orderPdf';
import { calcOrderTotalsComImpostos, numericCodesOf } from '../rules/orderTotals';
import { orderMessage, whatsAppLink } from '../rules/whatsApp';
import { drawPdf } from './drawPdf';
import { loadImageAsDataUrl } from './loadImageAsDataUrl';
import { fetchTaxesOf, readCompany, readLines, readOrder } from './orderReads';

/** Loaded when one of its deeds is first wanted: the PDF library is heavy. */

const BUCKET = 'pedidos-pdf';
/**
 * 604,800, as createSignedUrl counts in seconds.
 */
const LINK_SECONDS = 7 * 24 * 60 * 60;

async function buildOrderPdf(orderId: string) {
  const [order, company] = await Promise.all([readOrder(orderId), readCompany()]);
  const lines = await readLines(orderId);
  // Taxes depend on the customer and on the product codes of the lines, so they wait for both
  // reads; the logo can load alongside.
  const [taxes, logo] = await Promise.all([
    fetchTaxesOf(order.cliente, numericCodesOf(lines)),
    company?.logo_url ? loadImageAsDataUrl(company.logo_url) : null,
  ]);
  const blob = drawPdf(
    (measure) => layOutOrder({ order, company, logo, lines, taxes }, measure),
    `Pedido ${order.numero}`,
    logo,
  );
  // The data goes out with the blob, so callers can compute from what was printed without reading
  // again.
  return { blob, numero: order.numero, order, lines, taxes };
}

/** Hands the order's document to the user. */
export async function generateOrderPDF(orderId: string): Promise<Handover> {
  const { blob, numero } = await buildOrderPdf(orderId);
  return saveFile(blob, `pedido-${numero}.pdf`, `Pedido ${numero}`);
}

async function storePdf({ blob, numero, order }: Awaited<ReturnType<typeof buildOrderPdf>>): Promise<string> {
  // The tenant is the first folder of the stored path, so an order without one is turned away
  // before anything is uploaded.
  if (!order.tenant_id) throw new Error('Erro ao identificar tenant do pedido: tenant_id ausente');
  // The time in the name gives a later upload its own file, so links sent earlier keep showing the
  // document they were made for.
  const name = `${numero}-${Date.now()}.pdf`;
  const path = await uploadFile(BUCKET, [order.tenant_id, name], blob, {
    contentType: 'application/pdf',
    upsert: true,
  }).catch((cause) => {
    throw new Error(`Erro ao fazer upload do PDF: ${errorMessageOf(cause)}`, { cause });
  });
  const { data, error } = await supabase.storage.from(BUCKET).createSignedUrl(path, LINK_SECONDS);
  // Checking the address itself also catches an answer that has neither a link nor an error.
  if (!data?.signedUrl) {
    throw new Error(`Erro ao gerar URL assinada do PDF: ${error?.message ?? 'desconhecido'}`);
  }
  return data.signedUrl;
}

/** Stores the order's document; the address that it gives opens it for seven days. */
export const uploadOrderPDF = async (orderId: string, _numero: string): Promise<string> =>
  storePdf(await buildOrderPdf(orderId));

/** The text with which a customer gets the order, and the link that opens the chat with it. */
export async function prepareWhatsAppMessage(orderId: string, telefone?: string) {
  // Built once for both uses: the total in the text and the one in the PDF rest on the same rows.
  const built = await buildOrderPdf(orderId);
  const { order, lines, taxes } = built;
  const pdfUrl = await storePdf(built);
  const message = orderMessage({
    numero: order.numero,
    cliente: customerNameOf(order.cliente),
    data: order.data_pedido,
    total: calcOrderTotalsComImpostos(lines, taxes).totalComImpostos - storedPortalDiscount(order, lines),
    condicao: order.condicao?.descricao ?? '',
    pdfUrl,
  });
  // An empty string falls through to the customer's own number as well; with neither, the link
  // carries no number.
  const phone = telefone || order.cliente?.telefone || '';
  return { message, pdfUrl, telefone: phone, whatsappUrl: whatsAppLink(message, phone) };
}

export const openWhatsApp = (link: string) => void openPage(link);

export async function shareOrderViaWhatsApp(orderId: string, telefone?: string) {
  openWhatsApp((await prepareWhatsAppMessage(orderId, telefone)).whatsappUrl);
}
