import type { EdgeFunction } from '../server/functionRoutes';
import { SendRefused, sendForMember } from './shared/whatsApp';

/** Sends a text to the person of a talk. */
const sendText: EdgeFunction = (request, context) =>
  sendForMember(request, context, ({ content }) => {
    const text = typeof content === 'string' ? content.trim() : '';
    if (!text) throw new SendRefused('Escreva uma mensagem.');
    return { text };
  });
export default sendText;
