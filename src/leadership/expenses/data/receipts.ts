/*
 * Uploads receipt photos, records them as attachments of an expense and removes them again. An
 * upload stores the file, inserts the row that points to it and then asks a server function to
 * check the receipt, whose verdict only chooses the notice. The sync on top runs removals before
 * uploads and remembers what is done, so that calling it again repeats no finished step.
 */
import { useState } from 'react';
import { useTenant } from '@/access/data/TenantProvider';
import { callFunction } from '@/backend/callFunction';
import { deleteRow, insertRow } from '@/backend/rowWrites';
import { useWrite } from '@/backend/useWrite';
import { storeEvidence } from '@/leadership/evidence/data/evidence';
import { notice } from '@/shared/notices';
import { sanitizeReceiptFileName } from '../rules/expense';
import type { ReceiptAnalysis } from '../rules/receipt';

/** Taken on the device and not yet sent; its id becomes that of the stored receipt. */
export type ReceiptPhoto = { id: string; file: File; preview: string };

const WARNING_MS = 5_000;

export function useUploadExpenseAttachment() {
  const { tenantId } = useTenant();
  return useWrite({
    write: async ({ expenseId, photo: { id, file } }: { expenseId: string; photo: ReceiptPhoto }) => {
      // The time in front keeps two photos with the same file name apart within one expense, which
      // matters because upsert is off. The row keeps the original name for display.
      const name = `${Date.now()}-${sanitizeReceiptFileName(file.name)}`;
      const fileUrl = await storeEvidence([expenseId, name], file, { upsert: false, cacheControl: '3600' });
      const row = await insertRow('expense_attachments', {
        id,
        expense_id: expenseId,
        file_url: fileUrl,
        file_name: file.name,
        mime_type: file.type,
        size_bytes: file.size,
        upload_status: 'uploaded',
      });
      // The check comes after the insert because it refers to the attachment by its id.
      const check = callFunction<{ analysis?: ReceiptAnalysis }>('validate-expense-receipt', {
        attachment_id: id,
        image_url: fileUrl,
        tenant_id: tenantId,
        expense_id: expenseId,
      });
      // The receipt is stored; what the check thinks of it is a help, not a condition.
      const validationResult = await check.catch((error) => {
        console.error('Error validating receipt:', error);
        return null;
      });
      const analysis = validationResult?.analysis;
      // No analysis, after a failed call or an answer without one, gives the general warning. Only
      // an explicit false counts as not passed; a missing validation_passed ends in the success
      // notice.
      if (!analysis) notice.warning('Comprovante anexado, mas não conferido', { duration: WARNING_MS });
      else if (analysis.validation_passed === false) {
        notice.warning(analysis.validation_message || 'Confira o comprovante', { duration: WARNING_MS });
      } else notice.success('Comprovante anexado');
      return { ...row, validationResult };
    },
    failure: 'Erro ao anexar comprovante',
    changes: ['expense_attachments', 'supervisor_expenses'],
  });
}

const useRemoveExpenseAttachment = () =>
  useWrite({
    write: ({ attachmentId }: { attachmentId: string }) => deleteRow('expense_attachments', attachmentId),
    success: 'Comprovante removido',
    failure: 'Erro ao remover comprovante',
    changes: ['expense_attachments', 'supervisor_expenses'],
  });

/** Brings the stored receipts to what the form shows; after a failure the next try goes on where it stopped. */
export function useReceiptSync(expenseId: string) {
  const upload = useUploadExpenseAttachment();
  const remove = useRemoveExpenseAttachment();
  // Kept in state for the sake of one lasting Set per mounted form, not for rendering: adding to
  // it draws nothing anew. The Sets are lost when the component unmounts.
  const [sent] = useState(() => new Set<string>());
  const [removed] = useState(() => new Set<string>());

  return async (photos: readonly ReceiptPhoto[], toRemove: readonly string[] = []) => {
    // Photos uploaded by an earlier try that the user has since dropped from the form. If a and b
    // were sent and the form now holds b and c, a is removed, b is skipped and c is uploaded.
    const takenBack = [...sent].filter((id) => !photos.some((photo) => photo.id === id));
    for (const attachmentId of [...toRemove, ...takenBack]) {
      if (removed.has(attachmentId)) continue;
      await remove.mutateAsync({ attachmentId });
      // Noted only after the removal succeeded: an error leaves the loop before this line, and the
      // next call tries the same id again. It also skips an id that is listed twice.
      removed.add(attachmentId);
    }
    // One at a time: on a weak connection parallel uploads all time out.
    for (const photo of photos) {
      if (sent.has(photo.id)) continue;
      await upload.mutateAsync({ expenseId, photo });
      sent.add(photo.id);
    }
  };
}
