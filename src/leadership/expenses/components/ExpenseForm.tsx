/*
 * Collects everything about an expense, for a new one or a stored one, and hands it to `onSave` in
 * one piece. Nothing is written from here before the save button is pressed: typed fields, new
 * photos and the ids of removed receipts live in local state until then. The photo picker reports
 * its work through `FilesUnderWay`, which holds back the save button while a picture is being
 * prepared. Cancelling goes through `useAskBeforeLeaving`, told whether anything has been changed.
 */
import { ActionIcon, Button, Text, Textarea, TextInput } from '@mantine/core';
import { IconX } from '@tabler/icons-react';
import { type ReactNode, useState } from 'react';
import { useAskBeforeLeaving } from '@/kit/dialogs/useAskBeforeLeaving';
import { FilesUnderWay, useFilesUnderWay } from '@/kit/fields/filesUnderWay';
import { NumericKeypadDialog } from '@/kit/fields/NumericKeypadDialog';
import { ActionBar } from '@/kit/page/ActionBar';
import { Section } from '@/kit/page/Section';
import { EvidencePicture } from '@/leadership/evidence/components/EvidencePicture';
import { formatMoney } from '@/shared/money';
import type { ReceiptPhoto } from '../data/receipts';
import {
  canSaveExpense,
  type ExpenseAttachment,
  type ExpenseCategory,
  type ExpenseFields,
} from '../rules/expense';
import { iconOfCategory, paymentMethodOptions } from './expenseIcons';
import styles from './expenses.module.css';
import { IconChoice } from './IconChoice';
import { ReceiptPhotoPicker } from './ReceiptPhotoPicker';

/**
 * Kept and new receipts share this limit: with 2 stored ones kept, the picker may hold 3 new
 * photos, and removing a stored one makes room for a fourth.
 */
const MOST_RECEIPTS = 5;

/**
 * `photos` holds just the new pictures and `removedReceipts` the ids of stored attachments to
 * drop; receipts that stay untouched are not mentioned at all.
 */
export type FilledExpense = { fields: ExpenseFields; photos: ReceiptPhoto[]; removedReceipts: string[] };

type Props = {
  categories: readonly ExpenseCategory[];
  /**
   * Read into state on the first render and afterwards compared by identity, so the parent must
   * pass the same object on each render. A fresh object, even with equal content, would count as a
   * change, and its values would not reach the fields.
   */
  initial: ExpenseFields;
  /**
   * Being given at all, even as an empty list, is what turns on the wording for an existing
   * expense: the plural title and the heading above the picker.
   */
  stored?: readonly ExpenseAttachment[];
  submitLabel: string;
  submitDisabled?: boolean;
  cancelTo: string;
  /** Failures are told by the writes; everything typed stays, and a further press goes on. */
  onSave: (filled: FilledExpense) => Promise<void>;
  children?: ReactNode;
};

export function ExpenseForm({
  categories,
  initial,
  stored,
  submitLabel,
  submitDisabled,
  cancelTo,
  onSave,
  children,
}: Props) {
  // Starts as the very object in `initial`; the first `change` replaces it with a copy, which is
  // how edits are noticed.
  const [fields, setFields] = useState(initial);
  const [photos, setPhotos] = useState<ReceiptPhoto[]>([]);
  // Only ids are gathered here. The stored receipt vanishes from the form at once, but its removal
  // is left to `onSave`.
  const [removedReceipts, setRemovedReceipts] = useState<string[]>([]);
  // What is saved first comes back from the backend while the rest is on its way.
  const [opening] = useState(stored ?? []);
  const [isTyping, setIsTyping] = useState(false);
  const [isSaving, setIsSaving] = useState(false);
  const photosUnderWay = useFilesUnderWay();
  // Merges into the latest state instead of the rendered one, so two changes in a row do not undo
  // each other.
  const change = (changes: Partial<ExpenseFields>) => setFields((before) => ({ ...before, ...changes }));
  // Worked out from the list frozen at opening, so receipts uploaded by a half-finished save do
  // not show up here next to their own photos.
  const kept = opening.filter(({ id }) => !removedReceipts.includes(id));
  // What `canSaveExpense` is given as the number of receipts: 2 stored minus 1 removed plus 1 new
  // photo makes 2.
  const receipts = kept.length + photos.length;
  // Typing a value and then restoring it still counts as changed, because each `change` makes a
  // new object and the comparison looks at identity, not content.
  const leave = useAskBeforeLeaving(
    fields !== initial || photos.length > 0 || removedReceipts.length > 0,
    cancelTo,
  );

  // Does not clear the fields or leave the page; what follows a successful save is up to the
  // parent's `onSave`.
  async function save() {
    setIsSaving(true);
    // The catch turns a rejection into a log entry, so the next line runs either way. Without it a
    // failed save would leave the buttons locked and the press could not be repeated.
    await onSave({ fields, photos, removedReceipts }).catch(console.error);
    setIsSaving(false);
  }

  return (
    <>
      {children}
      <Section title="Categoria">
        <IconChoice
          label="Categoria"
          options={categories.map(({ id, nome, icone }) => ({
            value: id,
            label: nome,
            icon: iconOfCategory(icone),
          }))}
          value={fields.category?.id ?? null}
          onChange={(id) => change({ category: categories.find((one) => one.id === id)! })}
        />
      </Section>
      <Section title="Valor">
        <button type="button" className={styles.amount} onClick={() => setIsTyping(true)}>
          <strong>{formatMoney(fields.amount)}</strong>
          Toque para editar
        </button>
        <NumericKeypadDialog
          open={isTyping}
          onOpenChange={setIsTyping}
          title="Digite o valor"
          currencyMode
          value={fields.amount}
          onConfirm={(amount) => change({ amount })}
        />
      </Section>
      <Section
        title={stored ? 'Comprovantes' : 'Comprovante'}
        description={fields.category?.requires_receipt ? 'Obrigatório para esta categoria' : 'Opcional'}
      >
        {kept.length > 0 && (
          <>
            <Text fw={600} mb="xs">
              Comprovantes existentes
            </Text>
            <ul className={styles.photos}>
              {kept.map((receipt) => (
                <li key={receipt.id} className={styles.photo}>
                  <EvidencePicture kept={receipt.file_url} alt="Comprovante" width="100%" height="100%" />
                  <ActionIcon
                    aria-label="Remover"
                    disabled={isSaving}
                    onClick={() => setRemovedReceipts([...removedReceipts, receipt.id])}
                  >
                    <IconX size={18} aria-hidden />
                  </ActionIcon>
                </li>
              ))}
            </ul>
          </>
        )}
        {stored && (
          <Text fw={600} my="xs">
            Adicionar novos comprovantes
          </Text>
        )}
        <FilesUnderWay value={photosUnderWay.tell}>
          <ReceiptPhotoPicker
            photos={photos}
            onPhotosChange={setPhotos}
            maxPhotos={MOST_RECEIPTS - kept.length}
            disabled={isSaving}
          />
        </FilesUnderWay>
      </Section>
      <Section title="Forma de pagamento">
        <IconChoice
          label="Forma de pagamento"
          options={paymentMethodOptions}
          value={fields.paymentMethod}
          onChange={(paymentMethod) => change({ paymentMethod })}
        />
      </Section>
      <Section>
        <TextInput
          label="Fornecedor (opcional)"
          placeholder="Nome do estabelecimento"
          value={fields.supplier}
          onChange={(event) => change({ supplier: event.currentTarget.value })}
        />
        <Textarea
          label="Observações (opcional)"
          placeholder="Detalhes adicionais..."
          rows={3}
          mt="md"
          value={fields.notes}
          onChange={(event) => change({ notes: event.currentTarget.value })}
        />
      </Section>
      <ActionBar>
        <Button variant="default" px="xs" disabled={isSaving} onClick={() => leave()}>
          Cancelar
        </Button>
        <Button
          px="xs"
          loading={isSaving}
          disabled={submitDisabled || photosUnderWay.isWaiting || !canSaveExpense(fields, receipts)}
          onClick={save}
        >
          {photosUnderWay.isWaiting ? 'Preparando foto...' : submitLabel}
        </Button>
      </ActionBar>
    </>
  );
}
