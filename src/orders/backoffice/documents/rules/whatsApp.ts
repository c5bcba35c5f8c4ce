import { formatDate } from '@/shared/dates';
import { digitsOf } from '@/shared/documents';
import { formatMoney } from '@/shared/money';
import { withoutAccents } from '@/shared/text';

const CLICK_TO_CHAT = 'https://wa.me';

type OrderMessage = {
  numero: string;
  cliente: string;
  data: string;
  total: number;
  condicao: string;
  pdfUrl: string;
};

/** Some phones garble accents in a text that comes by a link. */
const toAscii = (text: string) =>
  withoutAccents(text)
    .replace(/\u00a0/g, ' ')
    // biome-ignore lint/suspicious/noControlCharactersInRegex: line feeds stay
    .replace(/[^\u0000-\u007f]/g, '');

export const orderMessage = ({ numero, cliente, data, total, condicao, pdfUrl }: OrderMessage) =>
  toAscii(
    [
      `*Pedido ${numero}*`,
      '',
      `Cliente: ${cliente}`,
      `Data: ${formatDate(data)}`,
      `Total: ${formatMoney(total)}`,
      ...(condicao ? [`Condicao de Pagamento: ${condicao}`] : []),
      '',
      'PDF do pedido:',
      pdfUrl,
      '',
      'Obrigado pela preferencia!',
    ].join('\n'),
  );

/** Without a number the customer is chosen in the chat app. */
export function whatsAppLink(message: string, phone: string): string {
  const digits = digitsOf(phone);
  const number = digits === '' || digits.startsWith('55') ? digits : `55${digits}`;
  return `${CLICK_TO_CHAT}/${number}?text=${encodeURIComponent(message)}`;
}
