import type { EdgeFunction } from '../server/functionRoutes';
import { SendRefused, sendForMember } from './shared/whatsApp';

const TYPES = ['image', 'document', 'audio', 'video'] as const;

/** Sends a file that was stored in the talk's own folder. */
const sendMedia: EdgeFunction = (request, context) =>
  sendForMember(request, context, ({ conversation_id, media_type, media_url, caption, file_name }) => {
    const type = TYPES.find((known) => known === media_type);
    // Colleagues will open the address: it leads to the company's files and nowhere else.
    const folder = `${context.publicUrl}/storage/v1/object/sign/crm-chat-attachments/${conversation_id}/`;
    if (!type || typeof media_url !== 'string' || !URL.parse(media_url)?.href.startsWith(folder)) {
      throw new SendRefused('Este arquivo não pode ser enviado.');
    }
    return {
      media: {
        type,
        url: media_url,
        caption: typeof caption === 'string' ? caption : undefined,
        fileName: typeof file_name === 'string' ? file_name : undefined,
      },
    };
  });
export default sendMedia;
