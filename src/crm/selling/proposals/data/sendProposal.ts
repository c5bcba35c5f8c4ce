/*
 * Draws a proposal as a PDF and either saves it on the user's device or sends it to the contact by
 * WhatsApp or e-mail. Sending runs in a fixed order: the file is drawn, handed to the chosen
 * channel, and marked as sent in the database last. Both channels signal failure by throwing,
 * which is what keeps the marking from being reached. One message id runs through the upload, the
 * message and the marking, and ties them together.
 */
import { useCrmCompany } from '@/access/data/CrmCompanyProvider';
import { callFunction } from '@/backend/callFunction';
import { dataOrThrow, supabase } from '@/backend/client';
import { uploadFile } from '@/backend/uploads';
import { useWrite } from '@/backend/useWrite';
import { escapeHtml, withBreaks } from '@/crm/mail/rules/emailText';
import { readAsDataUrl, saveFile } from '@/shared/saveFile';
import type { Proposal } from './proposals';

const BUCKET = 'crm-chat-attachments';
const LINK_SECONDS = 7 * 24 * 60 * 60;

/**
 * The first eight characters of the id keep the name short: an id that starts with 1f2e3d4c-77
 * gives proposta-1f2e3d4c.pdf.
 */
const fileNameOf = ({ id }: Pick<Proposal, 'id'>) => `proposta-${id.slice(0, 8)}.pdf`;

/**
 * Imported on demand, so the drawing code is loaded when a document is first needed and not along
 * with the screen.
 */
const draw = async (proposal: Proposal, company: string | undefined) =>
  (await import('./proposalFile')).drawProposal(proposal, company);

export function useSaveProposalPdf() {
  const { company } = useCrmCompany();
  return useWrite({
    write: async (proposal: Proposal) => saveFile(await draw(proposal, company?.name), fileNameOf(proposal)),
    success: 'PDF gerado com sucesso!',
    failure: 'Erro ao gerar PDF',
    changes: [],
  });
}

/**
 * Finds the conversation of this contact or begins one. Postgres answers 23505 when a unique key
 * is already taken; the second search then picks up the row that won. If it finds nothing,
 * dataOrThrow gets the failed insert.
 */
async function talkWith(companyId: string, contactId: string): Promise<string> {
  const find = async () =>
    dataOrThrow(
      await supabase
        .from('crm_conversations')
        .select('id')
        .eq('company_id', companyId)
        .eq('contact_id', contactId)
        .maybeSingle(),
    );
  const known = await find();
  if (known) return known.id;
  const begun = await supabase
    .from('crm_conversations')
    .insert({ company_id: companyId, contact_id: contactId })
    .select('id')
    .single();
  // Somebody else has begun it in the meantime.
  return ((begun.error?.code === '23505' && (await find())) || dataOrThrow(begun)).id;
}

type Sending = { proposal: Proposal; via: 'whatsapp' | 'email'; text: string };
type Parcel = Sending & { companyId: string; file: Blob; messageId: string };

async function sendByWhatsApp({ proposal, text, companyId, file, messageId }: Parcel) {
  // Checked before the conversation and the upload, so that a company without a gateway leaves
  // neither behind.
  const gateway = dataOrThrow(
    await supabase.from('crm_evolution_status').select('id').eq('company_id', companyId).maybeSingle(),
  );
  // The talk would keep the file, but nobody would get it.
  if (!gateway) throw new Error('O WhatsApp da empresa ainda não está configurado.');
  const talk = await talkWith(companyId, proposal.contact_id as string);
  // Named after the message, and with upsert a second upload under the same id replaces the file.
  const path = await uploadFile(BUCKET, [talk, `${messageId}.pdf`], file, { upsert: true });
  const { signedUrl } = dataOrThrow(await supabase.storage.from(BUCKET).createSignedUrl(path, LINK_SECONDS));
  await callFunction('evolution-send-media', {
    conversation_id: talk,
    message_id: messageId,
    media_type: 'document',
    media_url: signedUrl,
    file_name: fileNameOf(proposal),
    ...(text && { caption: text }),
  });
}

async function sendByEmail({ proposal, text, companyId, file, messageId }: Parcel) {
  const dataUrl = await readAsDataUrl(file, 'Falha ao ler o arquivo gerado');
  const answer = await callFunction<{ success?: boolean }>('send-crm-email', {
    company_id: companyId,
    message_id: messageId,
    to_email: proposal.contact?.email,
    subject: proposal.title,
    body_html: withBreaks(escapeHtml(text || 'Segue a nossa proposta em anexo.')),
    contact_id: proposal.contact_id,
    ...(proposal.account_id && { account_id: proposal.account_id }),
    ...(proposal.opportunity_id && { opportunity_id: proposal.opportunity_id }),
    attachments: [{ filename: fileNameOf(proposal), content: dataUrl.slice(dataUrl.indexOf(',') + 1) }],
  });
  // An answer without an explicit true counts as a failure too.
  if (answer?.success !== true) throw new Error('O e-mail não foi enviado.');
}

/** Brings the document to the contact; only what has left is marked as sent. */
export function useSendProposal() {
  const { company } = useCrmCompany();
  return useWrite({
    write: async (sending: Sending, ids) => {
      if (!company) throw new Error('Empresa não encontrada');
      const { proposal, via } = sending;
      const parcel = {
        ...sending,
        companyId: company.id,
        file: await draw(proposal, company.name),
        messageId: ids(),
      };
      await (via === 'whatsapp' ? sendByWhatsApp(parcel) : sendByEmail(parcel));
      dataOrThrow(
        await supabase.rpc('mark_crm_proposal_sent', {
          p_proposal_id: proposal.id,
          p_message_id: parcel.messageId,
        }),
      );
    },
    success: 'Proposta enviada!',
    failure: 'Erro ao enviar proposta',
    changes: ['crm_proposals', 'crm_conversations', 'crm_messages', 'crm_emails'],
  });
}
